/*
 * Turns touches into the place of a knob held within a ring, and tells the derived class of it
 * through SendJoyStickDirection. A press goes through JoyStickBeginMove, which brings the ring
 * towards the thumb; that method and OnDrag both end in JoyStickInMoving, which works out the
 * knob. A release reports END_MOVE while the knob's last place is still stored, and clears it
 * afterwards. The rest positions read in Start are what each reset returns to.
 */
#include "hud/controls/joy_stick_bar_base.h"

#include "battle/objects/obj_manager.h"
#include "ui/toolkit/utils_widgets.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(JoyStickBarBase, m_IsChangeAlpha, m_MoveRootTrans, m_NormalMoveSprite,
                        m_NormalMoveRootBg, m_HoverMoveSprite, m_HoverMoveRootBg, m_MaxRootMoveLength,
                        m_MaxSpriteMoveRadius, m_MinSpriteMoveRadius)

void JoyStickBarBase::Start() {
    const Vector3 root = m_MoveRootTrans->LocalPosition(),
                  knob = m_HoverMoveSprite->GetNode()->LocalPosition();
    m_MoveRootOriginPos = {root.x, root.y, 0};
    m_MoveSpriteOriginPos = {knob.x, knob.y, 0};
    m_IsStarted = true;
    ResetUIShow(false);
}

// Does nothing before Start: OnDisable can release a stick whose rest is still unknown, and the
// nodes would jump to zero.
void JoyStickBarBase::ResetUIShow(bool isHeld) {
    if (!m_IsStarted || !ResetChangeUI())
        return;
    constexpr float ALPHA = 0.5f;
    if (m_IsChangeAlpha) {
        m_HoverMoveSprite->SetAlpha(ALPHA);
        m_HoverMoveRootBg->SetAlpha(ALPHA);
    } else {
        m_HoverMoveSprite->GetNode()->SetActive(isHeld);
        m_HoverMoveRootBg->GetNode()->SetActive(isHeld);
        for (UISprite* resting : {m_NormalMoveSprite.Get(), m_NormalMoveRootBg.Get()})
            if (resting != nullptr)
                resting->GetNode()->SetActive(!isHeld);
    }
    m_HoverMoveSprite->GetNode()->SetLocalPosition(m_MoveSpriteOriginPos);
    m_MoveRootTrans->SetLocalPosition(m_MoveRootOriginPos);
}

void JoyStickBarBase::OnPress(bool isPressed) {
    if (!isPressed)
        ReleaseJoyStick();
    else if (IsActiveAndEnabled() && ObjManager::Instance().MainPlayer() != nullptr)
        JoyStickBeginMove();
}

void JoyStickBarBase::OnDrag(Vector2) {
    if (!IsHeld() || !IsActiveAndEnabled() || ObjManager::Instance().MainPlayer() == nullptr)
        return;
    m_CurMoveStatus = JoyStickMoveStatus::MOVING;
    JoyStickInMoving(Utils::GetTouchPosInverseToTransPos(m_HoverMoveSprite->GetNode()));
}

void JoyStickBarBase::JoyStickBeginMove() {
    m_CurMoveStatus = JoyStickMoveStatus::BEGIN_MOVE;
    ResetUIShow(true);
    const Vector3 touch = Utils::GetTouchPosInverseToTransPos(m_MoveRootTrans);
    // Each axis is clamped by itself. With a rest of 0 and a limit of 100, a touch at (250, -30)
    // puts the ring at (100, -30).
    const auto near = [&](float wished, float rest) {
        return std::clamp(wished, rest - m_MaxRootMoveLength, rest + m_MaxRootMoveLength);
    };
    if (ResetChangeUI())
        m_MoveRootTrans->SetLocalPosition(
            {near(touch.x, m_MoveRootOriginPos.x), near(touch.y, m_MoveRootOriginPos.y), 0});
    // The touch is converted again because the knob lies below the ring, which may just have
    // moved.
    JoyStickInMoving(Utils::GetTouchPosInverseToTransPos(m_HoverMoveSprite->GetNode()));
}

void JoyStickBarBase::JoyStickInMoving(const Vector3& touchPos) {
    const Vector2 rest{m_MoveSpriteOriginPos.x, m_MoveSpriteOriginPos.y}, touch{touchPos.x, touchPos.y};
    const Vector2 knob = Utils::HeldWithin(touch, rest, m_MaxSpriteMoveRadius);
    // Judged by the touch itself, not by the clamped knob. The border counts as centre, so a
    // minimum of 0 leaves only the exact rest point.
    m_IsOnCenter = Distance(touch, rest) <= m_MinSpriteMoveRadius;
    m_CurMovePos = {knob.x, knob.y, 0};
    if (ResetChangeUI())
        m_HoverMoveSprite->GetNode()->SetLocalPosition(m_CurMovePos);
    SendJoyStickDirection(m_CurMoveStatus);
}

void JoyStickBarBase::ReleaseJoyStick() {
    m_CurMoveStatus = JoyStickMoveStatus::END_MOVE;
    ResetUIShow(false);
    SendJoyStickDirection(JoyStickMoveStatus::END_MOVE); // a wheel chooses by where the finger was lifted
    // Has to follow the sending, since it overwrites the position and the centre flag that an
    // override reads. ResetUIShow above moved only the nodes.
    ForgetMove();
}

void JoyStickBarBase::ForgetMove() {
    m_CurMoveStatus = JoyStickMoveStatus::END_MOVE;
    m_CurMovePos = m_MoveSpriteOriginPos;
    m_IsOnCenter = true;
    ResetUIShow(false);
}

} // namespace client
