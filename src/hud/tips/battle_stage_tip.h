#pragma once

#include "event/event_records.h"
#include "ui/framework/ui_controller_base.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_progress_bar.h"

namespace client {

// Announces a stage of the battle, or counts down to one. A new announcement takes the place of the former.
class BattleStageTipManager : public UIControllerBase<BattleStageTipManager> {
    CLIENT_COMPONENT(BattleStageTipManager, UIControllerBase<BattleStageTipManager>)
public:
    // One group for each way to show it.
    Ref<Node> m_onlyWord, m_wordAndSlider, m_wordAndTimer, m_wordTimerEffect;
    Ref<UILabel> m_wordLabel, m_sliderLabel, m_timerWord, m_timerLabel, m_effectWord, m_effectTimer;
    Ref<UIProgressBar> m_slider;

    void ShowMessage(const Events::BattleStage& stage);

private:
    Routine ShowFor(float duration);
    Routine RunSlider(float duration);
};

} // namespace client
