/*
 * Shows an announcement in the group of nodes that fits its type and closes the panel when its
 * time is over. ShowMessage fills the group and starts one routine, RunSlider for a type with a
 * bar and ShowFor for the others. Both end by closing the panel.
 */
#include "hud/tips/battle_stage_tip.h"

#include "battle/flow/combat_util.h"
#include "engine/engine.h"
#include "ui/framework/ui_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(BattleStageTipManager, m_onlyWord, m_wordAndSlider, m_wordAndTimer, m_wordTimerEffect,
                        m_wordLabel, m_sliderLabel, m_timerWord, m_timerLabel, m_effectWord, m_effectTimer,
                        m_slider)

void BattleStageTipManager::ShowMessage(const Events::BattleStage& stage) {
    if (CombatUtil::GetCoinCombatLogic() != nullptr) // CoinScoreBar counts there
        return UIManager::CloseUI(UIDefine::BattleStageTip);
    struct Way {
        BattleStageTipType type;
        Node* group;
        UILabel *word, *time;
    };
    const Way ways[] = {
        {BattleStageTipType::WORD, m_onlyWord, m_wordLabel, nullptr},
        {BattleStageTipType::SLIDERWORD, m_wordAndSlider, m_sliderLabel, nullptr},
        {BattleStageTipType::TIMER, m_wordAndTimer, m_timerWord, m_timerLabel},
        {BattleStageTipType::EFFECT, m_wordTimerEffect, m_effectWord, m_effectTimer},
    };
    // The former announcement's routine would otherwise close the panel while this one still
    // stands.
    StopAllRoutines();
    bool isKnown = false;
    for (const Way& way : ways) {
        if (way.group)
            way.group->SetActive(way.type == stage.Type);
        if (way.type != stage.Type)
            continue;
        isKnown = true;
        if (way.word)
            way.word->SetText(stage.Text);
        if (way.time)
            way.time->SetText(stage.Time);
    }
    // With a type that isn't in the table all groups are hidden now, so an empty panel would stay
    // open. A SLIDERWORD without a slider still gets its time through ShowFor.
    if (!isKnown)
        UIManager::CloseUI(UIDefine::BattleStageTip);
    else if (stage.Type == BattleStageTipType::SLIDERWORD && m_slider)
        StartRoutine(RunSlider(stage.Duration));
    else
        StartRoutine(ShowFor(stage.Duration));
}

Routine BattleStageTipManager::ShowFor(float duration) {
    co_await Seconds(duration);
    UIManager::CloseUI(UIDefine::BattleStageTip);
}

Routine BattleStageTipManager::RunSlider(float duration) {
    // The bar falls from 1 by an equal share each fixed step: a step of 0.02 and a duration of 4
    // would take off 0.005. A duration of 0 fails the condition before the division is reached, so
    // the panel closes at once.
    for (float value = 1; value > 0 && duration > 0; value -= Engine::FIXED_STEP / duration) {
        m_slider->SetValue(value);
        co_await FixedStep();
    }
    m_slider->SetValue(0);
    UIManager::CloseUI(UIDefine::BattleStageTip);
}

} // namespace client
