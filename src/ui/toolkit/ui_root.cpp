/*
 * Works out how many units the screen shows and scales the root's node to match the camera's view.
 * The scale is checked on enabling and in each LateUpdate, so a changed screen or camera size is
 * picked up.
 */
#include "ui/toolkit/ui_root.h"

#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIRoot, m_ManualHeight, m_LeastWidth)

int32_t UIRoot::ActiveHeight() const {
    // A screen of 1000 by 2000 with a least width of 500 needs 1000 units of height, more than a
    // manual 750; ActiveWidth then gives 500.
    return std::max(m_ManualHeight, m_LeastWidth * Screen::Height() / std::max(Screen::Width(), 1));
}

float UIRoot::ActiveWidth() const {
    return float(ActiveHeight()) * float(Screen::Width()) / float(Screen::Height());
}

Vector2 UIRoot::ActiveSizeOf(const Node* node) {
    auto root = node->GetComponentAbove<UIRoot>();
    return root ? Vector2{root->ActiveWidth(), float(root->ActiveHeight())}
                : Vector2{float(Screen::Width()), float(Screen::Height())};
}

void UIRoot::LateUpdate() {
    if (!m_Camera)
        m_Camera = GetNode()->GetComponentBelow<Camera>(true);
    if (!m_Camera)
        m_Camera = UITouchCamera::CurrentCamera(); // a scene's own panels show beside all others
    float height = m_Camera ? m_Camera->m_OrthographicSize * 2 : 2;
    Vector3 scale = ONES * (height / float(std::max(ActiveHeight(), 1)));
    // The scale is written only when it differs, which leaves the node untouched in ordinary
    // frames.
    if (!(GetNode()->LocalScale() == scale))
        GetNode()->SetLocalScale(scale);
}

} // namespace client
