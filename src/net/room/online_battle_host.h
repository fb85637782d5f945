#pragma once

#include "battle/battle_host.h"

namespace client {

// Brings what a battle asks of the servers onto the connections, and tells it who plays.
class OnlineBattleHost : public BattleHost {
public:
    LocalPlayer GetLocalPlayer() const override;
    bool IsOpenPublicChannel() const override;
    bool IsOnBattleScene() const override;

    void SendSingleLockStepAction(uint32_t turnId, int32_t cmdType, int32_t objId,
                                  std::span<const int32_t> params) override;
    void SendReconnectLockstep(uint32_t curReceiveTurnId) override;
    void SendClientData(uint32_t turnId, int32_t totalGold) override;
    void SendPlayerCombatEliminated(int32_t objId, bool isTeamAllEliminated) override;
    void SendCombatOver(bool isRealPlayerWin, bool isCombatOver, int32_t battleMode) override;
    void SendRequestBattleSettlement(int32_t battleMode, bool isCombatOver) override;
    void SendRequestCombatResult() override;
};

} // namespace client
