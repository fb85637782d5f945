/*
 * Ties the battle's news to the panels that tell it. Start registers a handler for each piece of
 * news, and the handlers don't touch the UI themselves but queue an action that shows or closes a
 * panel. Tell also passes the event's arguments to a method of the panel's controller, once the
 * queued action calls back. The handlers last as long as m_Listening holds them, until Release or
 * the next Start.
 */
#include "hud/tips/message_tip_logic.h"

#include "event/event_define.h"
#include "event/lockstep_view.h"
#include "event/show_actions.h"
#include "hud/tips/battle_event_tip.h"
#include "hud/tips/battle_kill_tip.h"
#include "hud/tips/battle_result_tip.h"
#include "hud/tips/battle_stage_tip.h"
#include "hud/tips/combat_open_tip.h"
#include "hud/tips/talent_tips.h"
#include "hud/tips/text_tips.h"

namespace client {

// What happened, which panel tells it, and the operation of its controller that does.
void MessageTipLogic::Start() {
    using News = CCEventDefine;
    using Panel = UIDefine;
    // Start can be called again; without this the earlier handlers would stay beside the new ones,
    // and a kill could be told twice.
    m_Listening.End();
    Tell<&BattleEventTipManager::ShowMessage>(News::ShowBattleEventTip, Panel::BattleEventTip);
    Tell<&BattleKillTipManager::RequestShowMessage>(News::ShowBattleKillTip, Panel::BattleKillTip);
    Tell<&BattleStageTipManager::ShowMessage>(News::ShowBattleStageTip, Panel::BattleStageTip);
    Tell<&CombatOpenTipManager::ShowTip>(News::ShowCombatOpenTip, Panel::CombatOpenTip);
    Tell<&BattleNoticeTipManager::ShowMessage>(News::ShowBattleNoticeTip, Panel::BattleNoticeTip);
    Tell<&PlayerOperationTipManager::ShowMessage>(News::ShowPlayerOperationTip, Panel::PlayerOperationTip);
    Tell<&TalentUnlockTipManager::ShowMessage>(News::ShowTalentUnlockTip, Panel::TalentUnLockTip);
    Tell<&TalentQuickChangeTipManager::RequestShowMessage>(News::ShowTalentQuickChangeTip,
                                                           Panel::TalentQuickChangeTip);
    // A win or a fall still holds after a reconnect, while a kill line from that time would be
    // stale, so this one passes the check in Tell.
    Tell<&BattleResultTipManager::RequestShowMessage>(News::ShowBattleResultTip, Panel::BattleResultTip,
                                                      When::ALSO_LATER);
    Open(News::UI_CombatEnter, Panel::ShowMainWeaponRoot);
    Open(News::UI_MainPlayerBecameGhost, Panel::GhostBarRoot);
    Close(News::CloseBattleEventTip, Panel::BattleEventTip);
    Close(News::CloseBattleStageTip, Panel::BattleStageTip);
    Close(News::CloseBattleResultTip, Panel::BattleResultTip);
    Show(News::ShowDeathBar, Panel::DeathBarRoot);
    Show(News::ShowEliminateLook, Panel::EliminateLookPanel);
}

MessageTipLogic& MessageTipLogic::Instance() {
    static MessageTipLogic s_Instance;
    return s_Instance;
}

// The pointer serves only to deduce the class and is not called: from
// &BattleKillTipManager::RequestShowMessage, T becomes BattleKillTipManager. So Start names the
// method and needn't name the controller as well.
template <typename T, typename... A>
static T* ControllerOf(void (T::*)(A...)) {
    return T::Instance();
}

// A panel that went meanwhile is told nothing.
template <auto Method, typename Signature>
void MessageTipLogic::Tell(const Event<Signature>& news, const UIPathData& panel, When when) {
    // The handler keeps the panel by reference, so the path data passed in must outlive
    // m_Listening. The same goes for Open, Close and Show.
    m_Listening.To(news.Name(), EventHandler([&panel, when](Args args) {
                       const LockstepView& battle = LockstepView::Get();
                       // Judged when the news arrives, not when the queued action runs: what was
                       // dropped here doesn't come back after the catch-up.
                       if (when == When::NOW &&
                           (battle.IsOnReplaying() || battle.Reconnecting() || battle.SceneLoading()))
                           return;
                       // Copied, because the callback runs later from the queue, when the event's
                       // own arguments may be gone.
                       const ValueList values(args.begin(), args.end());
                       // The controller is looked up inside the callback, since its panel may not
                       // exist before this action has shown it. HandlerOf turns the values back
                       // into the typed arguments of the signature, two bools for a battle result.
                       QueueShow(Show::UiShow{panel.name, [values](bool, const Value&) {
                                                  if (auto* controller = ControllerOf(Method))
                                                      Event<Signature>::template HandlerOf<Method>(
                                                          controller)(values);
                                              }});
                   }));
}

void MessageTipLogic::Open(const Event<void()>& news, const UIPathData& panel) {
    m_Listening.To(news.Name(), EventHandler([&panel](Args) { QueueShow(Show::UiShow{panel.name}); }));
}

void MessageTipLogic::Close(const Event<void()>& news, const UIPathData& panel) {
    m_Listening.To(news.Name(), EventHandler([&panel](Args) { QueueShow(Show::UiClose{panel.name}); }));
}

// One piece of news serves both ways, true to show and false to close, so its panels need no Close
// entry in Start.
void MessageTipLogic::Show(const Event<void(bool)>& news, const UIPathData& panel) {
    m_Listening.To(news.Name(), EventHandler([&panel](Args args) {
                       if (args.Get<bool>(0))
                           QueueShow(Show::UiShow{panel.name});
                       else
                           QueueShow(Show::UiClose{panel.name});
                   }));
}

} // namespace client
