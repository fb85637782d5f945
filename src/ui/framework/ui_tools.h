#pragma once

#include "core/my_action.h"
#include "engine/math/vector.h"

#include <string_view>

namespace client {

class BoxCollider;
class Node;
class UIWidget;

// Reaches into open panels, for the guide, the show actions and the scripts. A part is named by its panel, by
// path or name, and by its path within that.
class UITools {
public:
    static Node* FindSubPathObj(std::string_view strUIDefinePath, std::string_view subObjPath);
    // Showing also switches on all that the part lies in.
    static void EnableShow(std::string_view strUIDefinePath, std::string_view subObjPath, bool isShow);
    static void EnableUIRenderOverOtherPanelExceptGuide(bool isEnable, std::string_view strUIDefinePath,
                                                        std::string_view subObjPath);

    // Keep `selfTrans` where the part, or a thing in the scene, shows.
    static void SetTransSameWithUIPathPos(bool isFollow, Node* selfTrans, std::string_view strUIDefinePath,
                                          std::string_view subObjPath);
    static void SetUITransformSameWithWorldPos(bool isFollow, Node* selfTrans, Node* targetTrans);
    // From the origin's place to one relative to the own parent.
    static void MakeUITransformDoTweenMove(Node* selfTrans, Node* originTrans, const Vector3& targetPos,
                                           float fDuringTime);

    // Four boxes that take all touches but those in a rectangle around the origin.
    static void CreateDynamicBoxColliders(Node* bindTrans, Node* orginTrans, float boxSize,
                                          float excludeSizeX, float exludeSizeY);
    static void SetSpritesGrey(Node* root, bool isGrey);
    static void EnableAnchorUpdateMode(UIWidget* uiWidget);

    using TouchAction = MyAction<Node*>;
    using PressAction = MyAction<Node*, bool /*isPressed*/>;
    static void AddListenClickEvent(Node* obj, const TouchAction& vd);
    static void RemoveListenClickEvent(Node* obj, const TouchAction& vd);
    static void AddListenDragEndEvent(Node* obj, const TouchAction& vd);
    static void RemoveListenDragEndEvent(Node* obj, const TouchAction& vd);
    static void AddListenPressEvent(Node* obj, const PressAction& bd);
    static void RemoveListenPressEvent(Node* obj, const PressAction& bd);
};

} // namespace client
