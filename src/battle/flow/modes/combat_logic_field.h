#pragma once

#include "battle/flow/modes/combat_logic_base.h"

namespace client {

// A battle in the open field. A fallen player leaves a grave at which his team can revive him; he is out when
// nobody of it is left.
class CombatLogic_Field : public CombatLogic_Base {
public:
    using CombatLogic_Base::CombatLogic_Base;
    void OnCombatTribeDie(Obj_Tribe& objTribe, bool bForceEliminate) override;
};

class CombatLogic_Casual final : public CombatLogic_Field {
public:
    CombatLogic_Casual() : CombatLogic_Field(BattleType::CASUAL) {}
};

} // namespace client
