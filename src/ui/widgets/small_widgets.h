#pragma once

#include "engine/scene/collider.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

// A bar that a moving clip region uncovers, with something that rides on its end. It only grows.
class ClipSlider : public Component {
    CLIENT_COMPONENT(ClipSlider, Component)
public:
    Ref<UIPanel> m_LoadingSliderPanel;
    Ref<Node> m_LoadingEffect;
    float m_clipStartPos = 0, m_clipEndPos = 0; // the region's middle at either end
    float m_effectStartPos = 0;

    void SetProgress(float value); // at once
    void SetNextProgress(float value) { m_nextProgressValue = value; }

    void Start() override;
    void Update() override;

private:
    Vector4 m_vecClipRange;
    Vector3 m_vecEffectPos;
    float m_nextProgressValue = 0, m_curProgressValue = 0;
};

// Rides on the end of a ring that fills, and turns with it.
class FilledSpriteHead : public Component {
    CLIENT_COMPONENT(FilledSpriteHead, Component)
public:
    Ref<UISprite> m_filledSprite;
    float m_radiusOffset = 0;   // units from the ring's edge inwards
    float m_rotationOffset = 0; // degrees

    void Start() override;
    void LateUpdate() override;

private:
    float m_radius = 0;
    std::vector<UISprite*> m_sprites;
};

// Buttons of which only one can be held at a time.
class ButtonExclusionControl : public Component {
    CLIENT_COMPONENT(ButtonExclusionControl, Component)
public:
    std::vector<Ref<Node>> listButton;

    void ButtonOnPress(Node* go, bool state);

    void Awake() override;
    void Update() override;

private:
    Ref<Node> m_curPressGo;
    bool m_IsPressed = false;
};

// Settings of a grid.
class UITopGrid : public Component {
    CLIENT_COMPONENT(UITopGrid, Component)
public:
    float springStrength = 8, cellSize = 50;
    bool IsResetOnEnable = false, IsRecenterOnDragFinished = true, recenterTopNow = false,
         IsTopOnDragWhenCellNoFull = false;
};

} // namespace client
