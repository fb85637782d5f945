#pragma once

#include "battle/ai/ai_logic_npc_base.h"
#include "core/ref.h"

namespace client {

struct MonsterAIState {
    Ref<Obj_Tribe> m_Target;
    bool m_bIsReadyToAttack = false; // since it was hit, until nobody is near
    bool m_IsHeldBack = false;       // it would have struck, and does once it is free

    STATE_MEMBERS(m_Target, m_bIsReadyToAttack, m_IsHeldBack)
};

// A monster: it stays at its post until it is hit, and then attacks whoever comes near its birthplace. When
// nobody is there it recovers.
class AILogic_Npc_003 final : public Pooled<MonsterAIState, AILogic_Npc_Base> {
public:
    void Tick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    void TriggerBeHitAI(int32_t nLastHp, int32_t nCurHp, Obj_Character* attacker) override;
    void TriggerUseCorpseAI() override;

protected:
    void OnAIStart() override { m_bIsReadyToAttack = false; }
    void LoadState(AINpcState state) override;
    void OnSkillEnd(int32_t nSkillId) override;

private:
    void TryChangeTarget();
    bool TryAttackTarget(bool resetReadyAttack);
    void TickRecovery();
    const OrderedMap<int32_t, Obj_Tribe*>& TribesAtHome(float range);

    OrderedMap<int32_t, Obj_Tribe*> m_CacheTribeList; // of TribesAtHome
};

} // namespace client
