#pragma once

#include "ui/toolkit/touch_receiver.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

enum class JoyStickMoveStatus : int32_t { BEGIN_MOVE = 0, MOVING = 1, END_MOVE = 2 };

// A ring and a knob: the ring comes to the thumb, the knob follows it within the ring. Templates fill its
// members in.
class JoyStickBarBase : public Component, public TouchReceiver {
    CLIENT_COMPONENT(JoyStickBarBase, Component)
public:
    bool m_IsChangeAlpha = true;                          // else other pictures show that it is held
    Ref<Node> m_MoveRootTrans;                            // the ring, which the knob lies below
    Ref<UISprite> m_NormalMoveSprite, m_NormalMoveRootBg; // while it rests; may be missing
    Ref<UISprite> m_HoverMoveSprite, m_HoverMoveRootBg;   // while it is held
    float m_MaxRootMoveLength = 100;  // how far the ring comes, along each axis, in the interface's units
    float m_MaxSpriteMoveRadius = 80; // of the knob
    float m_MinSpriteMoveRadius = 0;  // within which the knob counts as resting: thumbs tremble

    void Start() override;
    void OnDisable() override { ReleaseJoyStick(); }
    void OnPress(bool isPressed) override;
    bool IsStick() const override { return true; }
    void OnDrag(Vector2 delta) override;

    void ReleaseJoyStick();
    bool IsHeld() const { return m_CurMoveStatus != JoyStickMoveStatus::END_MOVE; }

protected:
    virtual void SendJoyStickDirection(JoyStickMoveStatus /*status*/) {}
    virtual bool ResetChangeUI() { return true; } // false: ring and knob stay as they are

    const Vector3& CurMovePos() const { return m_CurMovePos; } // of the knob, beside its ring
    bool IsOnCenter() const { return m_IsOnCenter; }
    void JoyStickBeginMove(); // at the current touch
    void ForgetMove();        // puts ring and knob back and tells nobody

private:
    void JoyStickInMoving(const Vector3& touchPos);
    void ResetUIShow(bool isHeld);

    Vector3 m_MoveRootOriginPos, m_MoveSpriteOriginPos;
    Vector3 m_CurMovePos;
    bool m_IsOnCenter = true;
    bool m_IsStarted = false; // its rest is known
    JoyStickMoveStatus m_CurMoveStatus = JoyStickMoveStatus::END_MOVE;
};

} // namespace client
