/*
 * Declares the tutorial battle's mode, a final class that overrides only the opening and a tribe's
 * death.
 */
#pragma once

#include "battle/flow/modes/combat_logic_base.h"

namespace client {

// The tutorial's battle.
class CombatLogic_Guide final : public CombatLogic_Base {
public:
    CombatLogic_Guide() : CombatLogic_Base(BattleType::GUIDE) {}
    void OnCombatOpen() override;
    void OnCombatTribeDie(Obj_Tribe& objTribe, bool bForceEliminate) override;
};

} // namespace client
