#pragma once

#include "hud/tips/message_tip_queue.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_layout.h"

namespace client {

// What happens in the whole battle, such as a beast that wakes.
class BattleNoticeTipManager : public UIMessageTipBase<BattleNoticeTipManager> {
    CLIENT_COMPONENT(BattleNoticeTipManager, UIMessageTipBase<BattleNoticeTipManager>)
public:
    Ref<UILabel> m_wordLabel;
    Ref<UIAnchor> m_Place;
    Vector2 m_BesideMap; // its offset while the big map is open

    void Awake() override;
    void Update() override;

private:
    Vector2 m_Offset; // else
};

// What the player can or can't do now.
class PlayerOperationTipManager : public UIMessageTipBase<PlayerOperationTipManager> {
    CLIENT_COMPONENT(PlayerOperationTipManager, UIMessageTipBase<PlayerOperationTipManager>)
public:
    Ref<UILabel> m_wordLabel;
    void Awake() override;
};

} // namespace client
