/*
 * Finds nodes within open panels by panel and sub-path, and changes how they show, where they
 * stand and what touches they take. What names a part goes through FindSubPathObj, which logs a
 * failed search, so its callers just stop on null. Following is only set up here; the
 * UITargetFollower put on the node does the moving from then on. The touch functions add to and
 * remove from the events of the node's UIEventListener.
 */
#include "ui/framework/ui_tools.h"

#include "core/log_util.h"
#include "engine/animation/value_tween.h"
#include "engine/scene/collider.h"
#include "ui/framework/ui_manager.h"
#include "ui/framework/ui_target_follower.h"
#include "ui/toolkit/ui_event_listener.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_panel.h"

namespace client {

namespace {

constexpr int32_t LIFTED_DEPTH = 490; // above all panels but the guide's

} // namespace

// ---- parts of panels

Node* UITools::FindSubPathObj(std::string_view strUIDefinePath, std::string_view subObjPath) {
    // A closed panel and a missing part give the same null but different log lines, which tells
    // the two cases apart.
    const UIManager* manager = UIManager::Instance();
    const Node* panel = manager ? manager->GetUIObjByPath(UIPathData::NameOf(strUIDefinePath)) : nullptr;
    if (!panel) {
        LogUtil::ErrorLog("SetTransSameWithUIPathPos find uiObj failed, UIDefinePath {0}", strUIDefinePath);
        return nullptr;
    }
    Node* part = panel->Find(subObjPath);
    if (!part)
        LogUtil::ErrorLog("SetTransSameWithUIPathPos find subTrans failed, UIDefinePath {0}, subObjPath {1}",
                          strUIDefinePath, subObjPath);
    return part;
}

void UITools::EnableShow(std::string_view strUIDefinePath, std::string_view subObjPath, bool isShow) {
    Node* part = FindSubPathObj(strUIDefinePath, subObjPath);
    if (part && !isShow)
        part->SetActive(false);
    // The climb doesn't end at the panel: every parent up to the top of the tree is switched on.
    // Hiding touches the part alone, so hiding after showing doesn't bring back the earlier state
    // of the parents.
    for (Node* node = part; node && isShow; node = node->Parent())
        node->SetActive(true);
}

void UITools::EnableUIRenderOverOtherPanelExceptGuide(bool isEnable, std::string_view strUIDefinePath,
                                                      std::string_view subObjPath) {
    Node* part = FindSubPathObj(strUIDefinePath, subObjPath);
    if (!part)
        return;
    // The part gets a panel of its own, as depth is set per panel; one it already has is reused.
    // Switching off destroys whichever UIPanel the part carries, so this suits parts that have
    // none of their own.
    if (isEnable)
        part->EnsureComponent<UIPanel>()->SetDepth(LIFTED_DEPTH);
    else if (auto* panel = part->GetComponent<UIPanel>())
        panel->DestroyNow(); // its widgets go back to the panel around it
}

// ---- places

void UITools::SetTransSameWithUIPathPos(bool isFollow, Node* selfTrans, std::string_view strUIDefinePath,
                                        std::string_view subObjPath) {
    // The part is looked up even to stop following, so that call, too, needs the panel to be open.
    Node* part = FindSubPathObj(strUIDefinePath, subObjPath);
    if (part && selfTrans)
        selfTrans->EnsureComponent<UITargetFollower>()->FollowTarget(
            isFollow, part, UITargetFollower::FollowType::UI_FOLLOW_UI_POS);
}

void UITools::SetUITransformSameWithWorldPos(bool isFollow, Node* selfTrans, Node* targetTrans) {
    if (selfTrans)
        selfTrans->EnsureComponent<UITargetFollower>()->FollowTarget(
            isFollow, targetTrans, UITargetFollower::FollowType::UI_FOLLOW_WORLD_POS);
}

void UITools::MakeUITransformDoTweenMove(Node* selfTrans, Node* originTrans, const Vector3& targetPos,
                                         float fDuringTime) {
    if (!selfTrans || !originTrans)
        return;
    selfTrans->SetPosition(originTrans->Position());
    ValueTween::MoveLocal(selfTrans, targetPos, fDuringTime);
}

// Puts one box on each side of the origin, its inner edge half the excluded size away. With
// boxSize 1000 and excludeSizeX 200 the right box is centred 600 from the origin and spans 100 to
// 1100; the left one mirrors it, which leaves 200 free. The corners stay closed only while boxSize
// is no smaller than either excluded size.
void UITools::CreateDynamicBoxColliders(Node* bindTrans, Node* orginTrans, float boxSize, float excludeSizeX,
                                        float exludeSizeY) {
    constexpr Vector2 WAYS[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};
    if (!bindTrans || !orginTrans)
        return;
    std::vector<BoxCollider*> boxes;
    for (Component* component : bindTrans->Components()) {
        if (auto box = dynamic_cast<BoxCollider*>(component))
            boxes.push_back(box);
    }
    // With four boxes or more the first four are moved, so repeated calls don't pile up colliders.
    // With fewer, all are replaced. They were gathered in a list first, so that none is destroyed
    // or added while the node's components are being walked.
    if (boxes.size() < std::size(WAYS)) {
        for (BoxCollider* box : boxes)
            box->DestroyNow();
        boxes.clear();
        for (size_t i = 0; i < std::size(WAYS); ++i)
            boxes.push_back(bindTrans->AddComponent<BoxCollider>());
    }
    const Vector3 origin = orginTrans->LocalPosition();
    for (size_t i = 0; i < std::size(WAYS); ++i) {
        boxes[i]->m_Center = {origin.x + (boxSize + excludeSizeX) * 0.5f * WAYS[i].x,
                              origin.y + (boxSize + exludeSizeY) * 0.5f * WAYS[i].y, 0};
        boxes[i]->m_Size = {boxSize, boxSize, 0};
    }
}

// ---- widgets

void UITools::SetSpritesGrey(Node* root, bool isGrey) {
    if (!root)
        return;
    for (UISprite* sprite : root->GetComponentsBelow<UISprite>())
        sprite->SetGrey(isGrey);
}

void UITools::EnableAnchorUpdateMode(UIWidget* uiWidget) {
    // Lets the anchor go on updating after its first run. A null widget, or one without an anchor,
    // is left as it is.
    if (auto anchor = uiWidget ? uiWidget->GetComponent<UIAnchor>() : nullptr)
        anchor->m_RunsOnce = false;
}

// ---- touches

void UITools::AddListenClickEvent(Node* obj, const TouchAction& vd) {
    UIEventListener::Get(obj)->m_OnClick.Add(vd);
}
// Pass the same action that was added; a newly made one with the same body is not the one
// registered.
void UITools::RemoveListenClickEvent(Node* obj, const TouchAction& vd) {
    UIEventListener::Get(obj)->m_OnClick.Remove(vd);
}
void UITools::AddListenDragEndEvent(Node* obj, const TouchAction& vd) {
    UIEventListener::Get(obj)->m_OnDragEnd.Add(vd);
}
void UITools::RemoveListenDragEndEvent(Node* obj, const TouchAction& vd) {
    UIEventListener::Get(obj)->m_OnDragEnd.Remove(vd);
}
void UITools::AddListenPressEvent(Node* obj, const PressAction& bd) {
    UIEventListener::Get(obj)->m_OnPress.Add(bd);
}
void UITools::RemoveListenPressEvent(Node* obj, const PressAction& bd) {
    UIEventListener::Get(obj)->m_OnPress.Remove(bd);
}

} // namespace client
