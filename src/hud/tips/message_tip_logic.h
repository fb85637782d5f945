#pragma once

#include "battle/battle_host.h"
#include "core/value.h"

namespace client {

// The way into all battle tips. A request becomes a show action, so that it reaches its panel after the turns
// and in order. What is asked for while a battle catches up is dropped: who comes back doesn't get everything
// at once.
class MessageTipLogic {
public:
    static void ShowBattleStageTip(const std::string& message, float duration, BattleStageTipType type);
    static void ShowBattleStageTip(float duration, BattleStageTipType type,
                                   const std::vector<std::string>& message);
    static void CloseBattleStageTip();
    static void ShowCombatOpenTip(const std::string& tip, float closeTime, bool playSpecialEffect);
    static void ShowBattleEventTip(TipIconType type, const std::string& message, const std::string& iconName);
    static void CloseBattleEventTip();
    static void ShowBattleKillTip(BattleKillTipType type, int32_t nKillerObjId, int32_t nDeadObjId,
                                  int32_t nWeaponId, bool bIsEliminated, bool bIsGhost);
    static void ShowBattleEliminateTip(const std::string& /*msgText*/) {} // nobody is told so far
    // Messages are rows of the message table.
    static void ShowBattleNoticeTip(int32_t msgTabId, const ValueList& args);
    static void ShowPlayerOperationTip(int32_t msgTabId, const ValueList& args);
    static void ShowTalentUnlockTipManager(int32_t msgTabId, const ValueList& args);
    static void ShowTalentQuickChangeTip(int32_t talentCardId);
    static void ShowBattleResultTip(bool showSuccess, bool canRevive);
    static void CloseBattleResultTip();
};

} // namespace client
