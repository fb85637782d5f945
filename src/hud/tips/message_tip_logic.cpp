#include "hud/tips/message_tip_logic.h"

#include "event/lockstep_view.h"
#include "hud/tips/battle_event_tip.h"
#include "hud/tips/battle_kill_tip.h"
#include "hud/tips/battle_result_tip.h"
#include "hud/tips/battle_stage_tip.h"
#include "hud/tips/combat_open_tip.h"
#include "hud/tips/talent_tips.h"
#include "hud/tips/text_tips.h"
#include "ui/framework/ui_manager.h"

namespace client {

namespace {

// Opens the panel and has its controller told. One whose panel went meanwhile is not.
template <typename Controller, typename F>
void Request(const UIPathData& panel, F tell) {
    QueueShow(Show::UiShow{panel.name, [tell](bool, const Value&) {
                               if (Controller* controller = Controller::Instance())
                                   tell(*controller);
                           }});
}

template <typename Controller, typename F>
void RequestNow(const UIPathData& panel, F tell) {
    const LockstepView& battle = LockstepView::Get();
    if (!battle.IsOnReplaying() && !battle.Reconnecting() && !battle.SceneLoading())
        Request<Controller>(panel, tell);
}

void Close(const UIPathData& panel) {
    QueueShow(Show::UiClose{panel.name});
}

} // namespace

void MessageTipLogic::ShowBattleStageTip(const std::string& message, float duration,
                                         BattleStageTipType type) {
    ShowBattleStageTip(duration, type, std::vector{message});
}
void MessageTipLogic::ShowBattleStageTip(float duration, BattleStageTipType type,
                                         const std::vector<std::string>& message) {
    RequestNow<BattleStageTipManager>(UIDefine::BattleStageTip,
                                      [=](auto& panel) { panel.ShowMessage(message, duration, type); });
}
void MessageTipLogic::CloseBattleStageTip() {
    Close(UIDefine::BattleStageTip);
}

void MessageTipLogic::ShowCombatOpenTip(const std::string& tip, float closeTime, bool playSpecialEffect) {
    RequestNow<CombatOpenTipManager>(UIDefine::CombatOpenTip,
                                     [=](auto& panel) { panel.ShowTip(tip, closeTime, playSpecialEffect); });
}

void MessageTipLogic::ShowBattleEventTip(TipIconType type, const std::string& message,
                                         const std::string& iconName) {
    RequestNow<BattleEventTipManager>(UIDefine::BattleEventTip,
                                      [=](auto& panel) { panel.ShowMessage(type, message, iconName); });
}
void MessageTipLogic::CloseBattleEventTip() {
    Close(UIDefine::BattleEventTip);
}

void MessageTipLogic::ShowBattleKillTip(BattleKillTipType type, int32_t nKillerObjId, int32_t nDeadObjId,
                                        int32_t nWeaponId, bool bIsEliminated, bool bIsGhost) {
    RequestNow<BattleKillTipManager>(UIDefine::BattleKillTip, [=](auto& panel) {
        panel.RequestShowMessage({type, nKillerObjId, nDeadObjId, nWeaponId, bIsEliminated, bIsGhost});
    });
}

void MessageTipLogic::ShowBattleNoticeTip(int32_t msgTabId, const ValueList& args) {
    RequestNow<BattleNoticeTipManager>(UIDefine::BattleNoticeTip,
                                       [=](auto& panel) { panel.ShowMessage(msgTabId, args); });
}
void MessageTipLogic::ShowPlayerOperationTip(int32_t msgTabId, const ValueList& args) {
    RequestNow<PlayerOperationTipManager>(UIDefine::PlayerOperationTip,
                                          [=](auto& panel) { panel.ShowMessage(msgTabId, args); });
}
void MessageTipLogic::ShowTalentUnlockTipManager(int32_t msgTabId, const ValueList& args) {
    RequestNow<TalentUnlockTipManager>(UIDefine::TalentUnLockTip,
                                       [=](auto& panel) { panel.ShowMessage(msgTabId, args); });
}
void MessageTipLogic::ShowTalentQuickChangeTip(int32_t talentCardId) {
    RequestNow<TalentQuickChangeTipManager>(UIDefine::TalentQuickChangeTip,
                                            [=](auto& panel) { panel.RequestShowMessage(talentCardId); });
}

// It tells how things stand, so it waits until the battle has caught up.
void MessageTipLogic::ShowBattleResultTip(bool showSuccess, bool canRevive) {
    Request<BattleResultTipManager>(UIDefine::BattleResultTip,
                                    [=](auto& panel) { panel.RequestShowMessage(showSuccess, canRevive); });
}
void MessageTipLogic::CloseBattleResultTip() {
    Close(UIDefine::BattleResultTip);
}

} // namespace client
