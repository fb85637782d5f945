#pragma once

#include "engine/scene/callback.h"
#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

CLIENT_ENUM(UIBarDirection, LEFT_TO_RIGHT, RIGHT_TO_LEFT, BOTTOM_TO_TOP, TOP_TO_BOTTOM);

// Shows a value from 0 to 1 by how far a picture is filled or how long it is.
class UIProgressBar : public Component {
    CLIENT_COMPONENT(UIProgressBar, Component)
public:
    Ref<UIPicture> m_Foreground;
    Ref<Node> m_Thumb; // stands at the value's end
    UIBarDirection m_Direction = UIBarDirection::LEFT_TO_RIGHT;
    int32_t m_StepCount = 0; // values it can take; 0: all
    Callbacks m_OnChange;

    float Value() const { return m_Value; }
    void SetValue(float value);
    void OnEnable() override;
    void OnFieldsChanged() override { Show(); }

protected:
    bool IsFlat() const { return m_Direction <= UIBarDirection::RIGHT_TO_LEFT; }
    bool IsBackwards() const {
        return m_Direction == UIBarDirection::RIGHT_TO_LEFT || m_Direction == UIBarDirection::TOP_TO_BOTTOM;
    }
    Vector2 m_FullLow, m_FullHigh; // the full foreground, relative to this node

private:
    void Show();

    float m_Value = 1;
    bool m_HasSize = false;
    int32_t m_FullWidth = 0, m_FullHeight = 0;
};

// The player chooses the value by pressing and dragging.
class UISlider : public UIProgressBar, public TouchReceiver {
    CLIENT_COMPONENT(UISlider, UIProgressBar)
public:
    Callbacks m_OnDragFinished;

    void OnPress(bool isPressed) override;
    void OnDrag(Vector2 delta) override;

private:
    void Follow();
};

} // namespace client
