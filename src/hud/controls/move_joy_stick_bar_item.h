#pragma once

#include "event/listening.h"
#include "hud/controls/joy_stick_bar_base.h"

namespace client {

// The left thumb's stick: it walks.
class MoveJoyStickBarItem : public JoyStickBarBase {
    CLIENT_COMPONENT(MoveJoyStickBarItem, JoyStickBarBase)
public:
    Ref<Node>
        m_Window; // what is shown and hidden with it; it stays in the world itself to hear of the battle

    void Awake() override { Listen(); }
    void Start() override;

protected:
    void SendJoyStickDirection(JoyStickMoveStatus status) override;

private:
    void Listen();
    void Open() { m_Window->SetActive(true); }
    void Close();
    void OnDie();
    void OnPreEnter();
    void Release() { ReleaseJoyStick(); }
    Listening m_Listening;
};

} // namespace client
