/*
 * Turns a press, its drags and its release into the opening of a wheel, a stream of directions and
 * the closing. A press opens the wheel only if CheckCanPress allows it, and m_IsPressed remembers
 * that until the release. The panel isn't called directly: it gets each direction through
 * UI_JoyStickArrowChange, and the last one carries the end flag that makes it take the choice.
 * Abandon closes the wheel without that flag.
 */
#include "hud/controls/wheel_joy_stick_button.h"

#include "config/rows/sound_id.h"
#include "core/math/utils_geometry.h"
#include "core/math/utils_stick_angle.h"
#include "event/event_define.h"
#include "sound/sound_manager.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

CLIENT_COMPONENT_FIELDS(WheelJoyStickButton, m_SkillCDSprite, m_HoverMoveAreaSpriteArr, m_IsCDSpriteFull,
                        m_IsSubWeaponUnlock)

// The wheel waits hidden: who knows it has chosen before it could load.
void WheelJoyStickButton::Start() {
    JoyStickBarBase::Start();
    if (WheelPanel() != nullptr)
        UIManager::ShowUI(*WheelPanel(), {}, {}, false);
}

void WheelJoyStickButton::OnPress(bool isPressed) {
    // A call or another window took the finger: the player chose nothing.
    if (!isPressed && UITouchCamera::s_CurrentTouch &&
        UITouchCamera::s_CurrentTouch->phase == TouchPhase::CANCELED) {
        Abandon();
        return;
    }
    m_LastTouch = UITouchCamera::s_CurrentTouch;
    // This has to come before the base handles the release, while m_IsPressed still tells whether
    // this press opened the wheel.
    if (!isPressed && !m_IsPressed)
        SoundManager::Instance().PlaySoundEffect(SoundId::REFUSED);
    JoyStickBarBase::OnPress(isPressed);
}

void WheelJoyStickButton::OnDrag(Vector2 delta) {
    m_LastTouch = UITouchCamera::s_CurrentTouch;
    JoyStickBarBase::OnDrag(delta);
}

void WheelJoyStickButton::Update() {
    // For a finger that was already down when the button became usable. Its touch, kept by OnPress
    // and OnDrag, is lent to the base for this one call and then removed. CheckHover is false
    // unless a derived class overrides it.
    if (CheckHover() && IsHeld() && !m_IsPressed && CheckCanPress()) {
        UITouchCamera::s_CurrentTouch = m_LastTouch; // as if it came only now
        JoyStickBeginMove();
        UITouchCamera::s_CurrentTouch.reset();
    }
    ShowCD();
}

void WheelJoyStickButton::ShowCD() {
    if (!m_IsSubWeaponUnlock || !m_SkillCDSprite)
        return;
    const float left = GetCDFillAmount();
    // A wait at 0.25 is drawn as it is. With nothing waiting, the sprite covers the whole button
    // if m_IsCDSpriteFull is set and is hidden otherwise.
    const float shown = left <= 0 && m_IsCDSpriteFull ? 1 : left;
    m_SkillCDSprite->SetFillAmount(shown);
    m_SkillCDSprite->GetNode()->SetActive(shown > 0);
}

void WheelJoyStickButton::SendJoyStickDirection(JoyStickMoveStatus status) {
    if (status == JoyStickMoveStatus::BEGIN_MOVE && CheckCanPress())
        OnStartPress();
    ShowSector();
    OnDragDirection(status); // at the end the panel takes its choice, before it is closed
    if (status == JoyStickMoveStatus::END_MOVE)
        OnRelease();
}

void WheelJoyStickButton::ShowSector() {
    const auto count = static_cast<int32_t>(m_HoverMoveAreaSpriteArr.size());
    const int32_t sector = m_IsPressed && !IsOnCenter() && count > 0
                               ? Utils::GetAngleAreaIndex(CurMovePos().y, CurMovePos().x,
                                                          Utils::FULL_TURN / static_cast<float>(count))
                               : -1;
    for (int32_t i = 0; i < count; ++i)
        m_HoverMoveAreaSpriteArr[static_cast<size_t>(i)]->GetNode()->SetActive(i == sector);
}

void WheelJoyStickButton::OnDragDirection(JoyStickMoveStatus status) {
    if (WheelPanel() == nullptr)
        return;
    // Small offsets inside the centre become an exact zero, which the panel reads as no choice;
    // otherwise they would still point at one.
    const Vector3 way = IsOnCenter() ? Vector3() : CurMovePos();
    CCEventDefine::UI_JoyStickArrowChange.Dispatch(way.y, way.x, status == JoyStickMoveStatus::END_MOVE,
                                                   WheelData(), GetWheelType());
}

void WheelJoyStickButton::OnStartPress() {
    m_IsPressed = true;
    if (WheelPanel() != nullptr)
        UIManager::ShowUI(*WheelPanel());
}

void WheelJoyStickButton::OnRelease() {
    if (WheelPanel() != nullptr)
        UIManager::CloseUI(*WheelPanel());
    m_IsPressed = false;
}

void WheelJoyStickButton::Abandon() {
    // m_IsPressed is still set when ShowSector runs, so the sectors go dark only if the move has
    // been forgotten before.
    ForgetMove();
    ShowSector();
    OnRelease();
}

} // namespace client
