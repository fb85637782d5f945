#pragma once

#include "event/event_define.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// How many flints the player has, lit while an altar beside him or his camp asks for them.
class FlintCount : public Component {
    CLIENT_COMPONENT(FlintCount, Component)
public:
    Ref<UILabel> m_Count;
    Ref<Node> m_Asked;

    void Awake() override;
    void Update() override;

private:
    void OnShowTip(Events::BattleTip tip);
    void OnCloseTip() { m_IsAltarAsking = false; }

    bool m_IsAltarAsking = false;
    Listening m_Listening;
};

} // namespace client
