#pragma once

#include "battle/flow/modes/combat_logic_base.h"

namespace client {

struct CoinState {
    int32_t m_nCombatEndCoinNum = -1; // that win
    int32_t m_nCombatTipCoinNum = -1; // from which on the interface tells of it
    int32_t m_nWinWaitTime = 0;       // how long they must be held, in milliseconds
    int32_t m_nWinTickTime = 0;       // how long they have been

    STATE_MEMBERS(m_nCombatEndCoinNum, m_nCombatTipCoinNum, m_nWinWaitTime, m_nWinTickTime)
};

// Who holds enough coins for long enough wins. The dead always come back.
class CombatLogic_Coin final : public CombatLogic_Base, protected CoinState {
public:
    CombatLogic_Coin();
    void ReadState(StateReader& reader) const override;
    void OnCombatStart() override;
    void OnCombatTribeDie(Obj_Tribe& objTribe, bool bForceEliminate) override;

    int32_t CombatEndCoinNum() const { return m_nCombatEndCoinNum; }
    int32_t CombatTipCoinNum() const { return m_nCombatTipCoinNum; }
    bool IsBeingWon() const; // by the leader, who lies dead only if all do
    int32_t WinWaitTime() const { return m_nWinWaitTime; }
    int32_t WinTickTime() const { return m_nWinTickTime; }

protected:
    void OnCombatEndCDTimeUpdate() override;
    void TickCombatStatusOpen(uint32_t uDeltaTimeMS) override;
    void ShowLastSeconds(int32_t time) override;
    void OnStatusEnd() override;
};

} // namespace client
