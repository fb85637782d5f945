#pragma once

#include "config/rows/sound_id.h"
#include "engine/scene/callback.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_widget.h"

namespace client {

// Can be clicked, and shows by its colour whether it is pressed or can't be.
class UIButton : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIButton, Component)
public:
    Callbacks m_OnClick;
    Ref<UIWidget> m_TweenTarget; // what changes its colour; none: the widget beside this
    Color m_PressedColor{0.72f, 0.64f, 0.48f, 1},
        m_DisabledColor{0.5f, 0.5f, 0.5f, 1}; // times the widget's own
    float m_Duration = 0.12f;                 // of the change, in seconds
    int32_t m_SoundId = SoundId::PRESS;       // -1: none

    // One that can't be clicked lets nothing through either.
    bool IsClickable() const { return m_IsClickable; }
    void SetClickable(bool isClickable) { m_IsClickable = isClickable; }

    void OnPress(bool isPressed) override { m_IsPressed = isPressed; }
    void OnClick() override;
    void OnEnable() override;
    void OnDisable() override;
    void Animate() override;

private:
    bool m_IsClickable = true;
    bool m_IsPressed = false;
    Color m_OwnColor, m_Tint{1, 1, 1, 1};
};

// On or off. Of a group only one is on.
class UIToggle : public Component, public TouchReceiver {
    CLIENT_COMPONENT(UIToggle, Component)
public:
    int32_t m_Group = 0;          // 0: none
    Ref<UIWidget> m_ActiveSprite; // shows only while it is on
    bool m_CanAllBeOff = false;   // in its group
    Callbacks m_OnChange;

    bool Value() const { return m_Value; }
    void SetValue(bool isOn);

    void OnClick() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Show();
    bool m_Value = false;
};

} // namespace client
