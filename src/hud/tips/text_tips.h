#pragma once

#include "hud/tips/message_tip_queue.h"
#include "ui/toolkit/ui_label.h"

namespace client {

// What happens in the whole battle, such as a beast that wakes.
class BattleNoticeTipManager : public UIMessageTipBase<BattleNoticeTipManager> {
    CLIENT_COMPONENT(BattleNoticeTipManager, UIMessageTipBase<BattleNoticeTipManager>)
public:
    Ref<UILabel> m_wordLabel;
    void Awake() override;
};

// What the player can or can't do now.
class PlayerOperationTipManager : public UIMessageTipBase<PlayerOperationTipManager> {
    CLIENT_COMPONENT(PlayerOperationTipManager, UIMessageTipBase<PlayerOperationTipManager>)
public:
    Ref<UILabel> m_wordLabel;
    void Awake() override;
};

} // namespace client
