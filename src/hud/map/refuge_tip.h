#pragma once

#include "event/event_records.h"
#include "event/listening.h"
#include "ui/toolkit/ui_label.h"

namespace client {

class Tweener;

// Beside the small map: what the refuge nearby is for, and how often it still helps the player. Altars and
// weapons tell of themselves, over where they lie.
class RefugeTip : public Component {
    CLIENT_COMPONENT(RefugeTip, Component)
public:
    Ref<Node> m_BattleTipPanel; // its tweens show and hide it
    Ref<UILabel> m_BattleTipNameLabel, m_BattleTipDesc, m_BattleTipRemarkLabel;

    void Awake() override;

private:
    void Listen();
    void ShowBattleTip(Events::BattleTip tip);
    void CloseBattleTip();
    void Slide(bool isIn) const;
    Listening m_Listening;
};

} // namespace client
