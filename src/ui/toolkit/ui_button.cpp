/*
 * Gives buttons their sound, click and tint, and lets one toggle of a group put off the others. A
 * press only sets a flag; Animate moves the tint towards what the flags ask for and multiplies it
 * onto the widget's own colour, which OnDisable puts back. Enabled toggles stand in one shared
 * list, through which SetValue reaches the rest of its group.
 */
#include "ui/toolkit/ui_button.h"

#include "core/clock.h"
#include "sound/sound_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(UIButton, m_OnClick, m_TweenTarget, m_PressedColor, m_DisabledColor, m_Duration,
                        m_SoundId, m_IsClickable)
CLIENT_COMPONENT_FIELDS(UIToggle, m_Group, m_ActiveSprite, m_CanAllBeOff, m_OnChange, m_Value)

void UIButton::OnClick() {
    if (m_SoundId >= 0)
        SoundManager::Instance().PlaySoundEffect(m_IsClickable ? m_SoundId : SoundId::REFUSED);
    if (m_IsClickable)
        m_OnClick();
}

void UIButton::OnEnable() {
    if (!m_TweenTarget)
        m_TweenTarget = GetComponent<UIWidget>();
    m_IsPressed = false;
    m_Tint = {1, 1, 1, 1};
    if (m_TweenTarget)
        m_OwnColor = m_TweenTarget->GetColor();
}

void UIButton::OnDisable() {
    if (m_TweenTarget && m_Tint != Color{1, 1, 1, 1})
        m_TweenTarget->SetColor(m_OwnColor);
}

void UIButton::Animate() {
    Color wanted = !m_IsClickable ? m_DisabledColor : m_IsPressed ? m_PressedColor : Color{1, 1, 1, 1};
    if (!m_TweenTarget || m_Tint == wanted)
        return;
    if (m_Tint == Color{1, 1, 1, 1})
        m_OwnColor = m_TweenTarget->GetColor(); // it may have been given another one meanwhile
    // With 0.12 seconds and a frame of 0.03 each channel moves by up to 0.25; a duration of 0
    // changes all at once.
    float step = m_Duration > 0 ? Clock::DeltaTime() / m_Duration : 1;
    m_Tint = {MoveTowards(m_Tint.r, wanted.r, step), MoveTowards(m_Tint.g, wanted.g, step),
              MoveTowards(m_Tint.b, wanted.b, step), MoveTowards(m_Tint.a, wanted.a, step)};
    m_TweenTarget->SetColor(m_OwnColor * m_Tint);
}

// ---- toggles

static std::vector<UIToggle*> s_Toggles;

void UIToggle::OnEnable() {
    s_Toggles.push_back(this);
    Show();
}
void UIToggle::OnDisable() {
    std::erase(s_Toggles, this);
}

void UIToggle::Show() {
    if (m_ActiveSprite)
        m_ActiveSprite->SetAlpha(m_Value ? 1 : 0);
}

void UIToggle::OnClick() {
    if (!m_Value || m_Group == 0 || m_CanAllBeOff)
        SetValue(!m_Value);
}

void UIToggle::SetValue(bool isOn) {
    if (std::exchange(m_Value, isOn) == isOn)
        return;
    Show();
    if (isOn && m_Group != 0) {
        // Over a copy, since m_OnChange of another toggle may enable or disable some and so change
        // the list. The others are told before this one.
        for (UIToggle* other : std::vector<UIToggle*>(s_Toggles)) {
            if (other != this && other->m_Group == m_Group)
                other->SetValue(false);
        }
    }
    m_OnChange();
}

} // namespace client
