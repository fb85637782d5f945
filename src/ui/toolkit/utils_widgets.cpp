/*
 * Copies templates under a parent, restacks the copies' widgets, sizes textures and carries
 * positions into the interface's space. BindObjToParent hands the template and its fresh copy to
 * ResetBindDepth, which lends two temporary lists to ResetBindDepthNoGC for the real work. The two
 * position functions both end in ScreenToWorld of the camera that UITouchCamera holds at that
 * moment, so their results hold for that camera alone.
 */
#include "ui/toolkit/utils_widgets.h"

#include "engine/render/scene_cameras.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <algorithm>

namespace client::Utils {

Node* BindObjToParent(const Node* resObject, Node* parentObject, std::optional<std::string> name,
                      int32_t resetUIDepth) {
    if (!resObject || !parentObject)
        return nullptr;
    Node* copy = Node::Copy(resObject);
    copy->SetParent(parentObject);
    copy->SetLocalPosition({});
    copy->SetLocalScale(ONES);
    if (name)
        copy->SetName(std::move(*name));
    if (resetUIDepth != 0)
        ResetBindDepth(resObject, copy, resetUIDepth);
    return copy;
}

void ResetBindDepth(const Node* resObject, const Node* newObj, int32_t offsetDepth) {
    std::vector<UIWidget*> resChildren, objChildren;
    ResetBindDepthNoGC(resObject, newObj, offsetDepth, resChildren, objChildren);
}

void ResetBindDepthNoGC(const Node* resObject, const Node* newObj, int32_t offsetDepth,
                        std::vector<UIWidget*>& resChildren, std::vector<UIWidget*>& objChildren) {
    const UIWidget* resWidget = resObject ? resObject->GetComponent<UIWidget>() : nullptr;
    UIWidget* objWidget = newObj ? newObj->GetComponent<UIWidget>() : nullptr;
    if (!resWidget || !objWidget)
        return;
    // Counts from the template's depth and not from the copy's own, so a repeated call doesn't add
    // up: depth 3 with an offset of 10 gives 13 each time.
    objWidget->SetDepth(resWidget->Depth() + offsetDepth);
    resObject->GetComponentsBelow(resChildren, true);
    newObj->GetComponentsBelow(objChildren, true);
    // Widgets are paired by their index alone, so lists of unequal length can't be matched. The
    // copy's own widget has its new depth by now.
    if (resChildren.size() != objChildren.size())
        return;
    for (size_t i = 0; i < resChildren.size(); ++i)
        objChildren[i]->SetDepth(resChildren[i]->Depth() + offsetDepth);
}

void UpdateTextureSize(UITexture& textureComponent, int32_t width, int32_t height, int32_t texWidth,
                       int32_t texHeight, bool fitTexture, Vector2 fitTextureMinSize) {
    // Both sizes serve as divisors below; without them the widget keeps the size it has.
    if (texWidth <= 0 || texHeight <= 0)
        return;
    bool isOwnSize = false;
    if (fitTexture && texWidth <= width && texHeight <= height) {
        int32_t minWidth = static_cast<int32_t>(fitTextureMinSize.x);
        int32_t minHeight = static_cast<int32_t>(fitTextureMinSize.y);
        // A picture that fits but is below the minimum goes on to the scaling, with the enlarged
        // space set below. With a minimum of 50 by 10, one of 40 by 20 gets a width of 50 and then
        // a height of 20 * 50 / 40 = 25.
        isOwnSize = texWidth >= minWidth && texHeight >= minHeight;
        width = std::max(minWidth, texWidth);
        height = std::max(minHeight, texHeight);
    }
    if (!isOwnSize) {
        // The ratio is taken in floats, since 100 / 400 in whole numbers would be 0. The result
        // drops its fraction.
        auto scale = [](int32_t size, int32_t to, int32_t from) {
            return static_cast<int32_t>(float(size) * (float(to) / float(from)));
        };
        if (texWidth < texHeight)
            width = scale(texWidth, height, texHeight);
        else
            height = scale(texHeight, width, texWidth);
    }
    textureComponent.SetWidth(width);
    textureComponent.SetHeight(height);
}

Vector3 WorldPosToUIPos(const Vector3& origin) {
    const Camera* scene = SceneCameras::Host() ? SceneCameras::Host()->MainCamera() : nullptr;
    const Camera* shown = UITouchCamera::CurrentCamera();
    // The screen is what both cameras share: the scene's camera projects onto it and the
    // interface's camera leads back from it.
    return scene && shown ? shown->ScreenToWorld(scene->WorldToScreen(origin)) : Vector3();
}

Vector3 GetTouchPosInverseToTransPos(const Node* trans) {
    const Camera* shown = UITouchCamera::CurrentCamera();
    if (!trans || !UITouchCamera::s_CurrentTouch || !shown)
        return {};
    const Vector2& touch = UITouchCamera::s_CurrentTouch->position;
    Vector3 point = shown->ScreenToWorld({touch.x, touch.y, 0});
    // The matrix gives the offset from the node's own origin, and adding its position leads to the
    // parent's space: 30 beside a node at 100 gives 130.
    return trans->WorldToLocal().Point(point) + trans->LocalPosition();
}

} // namespace client::Utils
