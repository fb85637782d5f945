#pragma once

#include "event/listening.h"
#include "hud/controls/joy_stick_bar_base.h"

namespace client {

// Takes the place of the weapons while the tribe camps: it looks around.
class ViewBarItem : public JoyStickBarBase {
    CLIENT_COMPONENT(ViewBarItem, JoyStickBarBase)
public:
    void Awake() override { Listen(); }
    void Start() override;
    void Update() override;

protected:
    void SendJoyStickDirection(JoyStickMoveStatus status) override;

private:
    void Listen();
    void Open(int32_t) { GetNode()->SetActive(true); }
    void Close();
    Listening m_Listening;
};

// A surface that moves the view by as much as it is dragged.
class CameraDragModify : public Component, public TouchReceiver {
    CLIENT_COMPONENT(CameraDragModify, Component)
public:
    void OnDrag(Vector2 delta) override;
};

} // namespace client
