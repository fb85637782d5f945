#pragma once

#include "engine/render/scene_renderer.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

// Stretches a background over the whole screen and a little beyond.
class UIFullScreenBgAdapter : public Component {
    CLIENT_COMPONENT(UIFullScreenBgAdapter, Component)
public:
    Ref<UIWidget> m_UIWidget; // none: the one beside this
    Ref<UIAnchor> m_UIAnchor;

    void Start() override;
    void Update() override;
};

// Says that the widget beside it lets nothing through: while it fills the screen and isn't fading, the world
// behind the interface isn't drawn.
class UIWorldCover : public Component, public ScreenCover {
    CLIENT_COMPONENT(UIWorldCover, Component)
public:
    bool HidesAllBefore(const Camera& camera) const override;
    void OnEnable() override { SceneRenderer::Add(this); }
    void OnDisable() override { SceneRenderer::Remove(this); }
};

// Gives the interface's root beside it the height in units that suits the screen.
class UIRootAdapter : public Component {
    CLIENT_COMPONENT(UIRootAdapter, Component)
public:
    static int32_t GetLogicHeight();
    static int32_t GetLogicWidth();

    void OnEnable() override;
};

class UpdateLoadingBar : public Component {
    CLIENT_COMPONENT(UpdateLoadingBar, Component)
public:
    Ref<UILabel> LabelState;

    void SetStateString(const std::string& strState) { LabelState->SetText(strState); }
    void SetLoadingPrecent(float /*percent*/) {} // no bar shows it
};

} // namespace client
