/*
 * Fits the interface to the screen: stretches backgrounds, tells whether a widget hides the world,
 * and chooses the root's logical height.
 */
#include "ui/framework/screen_adapters.h"

#include "config/running_scene.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "ui/toolkit/ui_root.h"

namespace client {

CLIENT_COMPONENT_FIELDS(UIFullScreenBgAdapter, m_UIWidget, m_UIAnchor)
CLIENT_COMPONENT_FIELDS(UIWorldCover)
CLIENT_COMPONENT_FIELDS(UIRootAdapter)
CLIENT_COMPONENT_FIELDS(UpdateLoadingBar, LabelState)

void UIFullScreenBgAdapter::Start() {
    if (!m_UIWidget)
        m_UIWidget = GetComponent<UIWidget>();
    if (!m_UIAnchor)
        m_UIAnchor = GetNode()->EnsureComponent<UIAnchor>();
    if (!m_UIWidget)
        return;
    m_UIAnchor->m_RunsOnce = false;
    m_UIAnchor->m_Side = UISide::CENTER;
    GetNode()->SetLocalPosition({});
    // Sized at once rather than at the next update.
    Update();
}

void UIFullScreenBgAdapter::Update() {
    if (!m_UIWidget)
        return;
    const Vector2 screen = UIRoot::ActiveSizeOf(GetNode()); // of a window that may grow
    // The widget is centred, so two units more are one beyond each edge: 750 becomes 752.
    m_UIWidget->SetHeight(int32_t(screen.y) + 2);
    m_UIWidget->SetWidth(int32_t(screen.x) + 2);
}

bool UIWorldCover::HidesAllBefore(const Camera& camera) const {
    const auto widget = GetComponent<UIWidget>();
    // In its first frame nothing has been drawn of it yet.
    if (!widget || !widget->DrawCall() || widget->FinalAlpha() < 1 ||
        !(camera.m_CullingMask >> GetNode()->Layer() & 1))
        return false;
    const std::array<Vector3, 4> corners = widget->WorldCorners();
    const Vector3 low = camera.WorldToViewport(corners[0]), high = camera.WorldToViewport(corners[2]);
    // Opposite corners suffice; the viewport runs from 0 to 1 both ways.
    return low.x <= 0 && low.y <= 0 && high.x >= 1 && high.y >= 1;
}

void UIRootAdapter::OnEnable() {
    if (auto root = GetComponent<UIRoot>())
        root->m_ManualHeight = GetLogicHeight();
}

int32_t UIRootAdapter::GetLogicHeight() {
    // Outside battles a height of 1500 gives 640, while 1080 gives 750.
    return Screen::Height() % 750 == 0 && !RunningScene::Current().IsOnBattleScene() ? 640 : 750;
}

int32_t UIRootAdapter::GetLogicWidth() {
    // Multiplied first, since these are integers: 1920 * 750 / 1080 gives 1333.
    return Screen::Width() * GetLogicHeight() / Screen::Height();
}

} // namespace client
