#include "ui/toolkit/ui_root.h"

#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIRoot, m_ManualHeight)
CLIENT_COMPONENT_FIELDS(UIViewport, m_SourceCamera, m_TopLeft, m_BottomRight)

float UIRoot::ActiveWidth() const {
    return float(m_ManualHeight) * float(Screen::Width()) / float(Screen::Height());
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
    Vector3 scale = ONES * (height / float(std::max(m_ManualHeight, 1)));
    if (!(GetNode()->LocalScale() == scale))
        GetNode()->SetLocalScale(scale);
}

void UIViewport::LateUpdate() {
    auto camera = GetComponent<Camera>();
    if (!camera || !m_SourceCamera || !m_TopLeft || !m_BottomRight)
        return;
    Vector3 topLeft = m_SourceCamera->WorldToScreen(m_TopLeft->Position()),
            bottomRight = m_SourceCamera->WorldToScreen(m_BottomRight->Position());
    auto width = float(Screen::Width()), height = float(Screen::Height());
    camera->m_Viewport = {topLeft.x / width, bottomRight.y / height,
                          std::max(bottomRight.x - topLeft.x, 0.0f) / width,
                          std::max(topLeft.y - bottomRight.y, 0.0f) / height};
}

} // namespace client
