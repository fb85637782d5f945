/*
 * Runs an NPC that strikes back from its post: a blow makes it ready, and it then attacks the
 * nearest living tribe found around its birthplace, with random intervals between the strikes.
 * TryAttackTarget is the one gate to NS_ATTACK; OnSkillEnd asks it when a skill ends, and Tick
 * when the interval runs out. If it refuses, OnSkillEnd falls back to NS_IDLE. Recovery is checked
 * in each Tick, apart from the attack.
 */
#include "battle/ai/ai_logic_npc_003.h"

#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_info.h"
#include "battle/skills/skill/skill_logic_npc.h"
#include "battle/world/obj_helper.h"
#include "config/tables/tab_npc_ai_rule.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

constexpr int32_t IDLE_ANIM = 0;

} // namespace

void AILogic_Npc_003::ReadState(StateReader& reader) const {
    AILogic_Npc_Base::ReadState(reader);
    reader.Read<MonsterAIState>(*this);
}

void AILogic_Npc_003::Tick(uint32_t uDeltaTimeMS) {
    // Taken before the base adds time, so that the attempt below falls in the tick in which the
    // interval runs out. With an interval of 3000 and steps of 1000 the third step tries, and a
    // fourth would not. While m_IsHeldBack is set this stays false, so that the next tick can try
    // again.
    const bool wasOver = IntervalTimeOver() && !m_IsHeldBack;
    AILogic_Npc_Base::Tick(uDeltaTimeMS);
    if (m_bIsReadyToAttack && IntervalTimeOver() && !wasOver && m_curAINpcState != AINpcState::NS_ATTACK)
        TryAttackTarget(true);
    TickRecovery();
}

void AILogic_Npc_003::TickRecovery() {
    if (!m_TabAIRule || m_TabAIRule->NoEnemyAddBuffRange <= 0 || m_TabAIRule->NoEnemyAddBuffId == -1 ||
        m_OwnObjNpc->MaxHp() < 1 || m_OwnObjNpc->CurHp() >= m_OwnObjNpc->MaxHp())
        return;
    // One living tribe in range of the birthplace stops the recovery. Otherwise the impact is
    // given anew in each tick until CurHp reaches MaxHp.
    for (const auto& [objId, tribe] : TribesAtHome(m_TabAIRule->NoEnemyAddBuffRange))
        if (!tribe->IsDie())
            return;
    m_OwnObjNpc->ReceiveImpact(ImpactInfo::Create(m_TabAIRule->NoEnemyAddBuffId, nullptr, -1, -1, 0, true),
                               true);
}

// Returns one shared buffer that the next call clears and refills, so a caller must be done with
// it by then.
const OrderedMap<int32_t, Obj_Tribe*>& AILogic_Npc_003::TribesAtHome(float range) {
    m_CacheTribeList.Clear();
    ObjHelper::GetTargetTribeInCircle(m_OwnObjNpc->BornPosition(), MyFactor(range), false, -1, false,
                                      m_CacheTribeList);
    return m_CacheTribeList;
}

void AILogic_Npc_003::TryChangeTarget() {
    m_Target = nullptr;
    if (!m_TabAIRule)
        return;
    MyFactor closest = MyFactor::zero;
    for (const auto& [objId, tribe] : TribesAtHome(m_TabAIRule->AttackRange)) {
        if (tribe->IsDie())
            continue;
        const MyFactor distance = Utils::GetHorizontalDistance(m_OwnObjNpc->Position(), tribe->Position());
        // The birthplace decides who can be a target, but the present position decides who is
        // chosen: of two tribes 6 and 4 away the one at 4 wins. At equal distance the first in the
        // list stays.
        if (!m_Target || distance < closest) {
            m_Target = tribe;
            closest = distance;
        }
    }
}

// Searches anew each time, so m_Target changes even when the answer is false. If nobody is found,
// resetReadyAttack ends the readiness until the next blow; without it the monster stays ready for
// a later try.
bool AILogic_Npc_003::TryAttackTarget(bool resetReadyAttack) {
    TryChangeTarget();
    const SkillLogic_Npc* skills = m_OwnObjNpc->ObjSkillLogic();
    const bool isDue = m_Target && IntervalTimeOver();
    m_IsHeldBack = isDue && skills && skills->IsHeld();
    if (isDue && !m_IsHeldBack) {
        ChangeAIState(AINpcState::NS_ATTACK);
        return true;
    }
    if (!m_Target && resetReadyAttack)
        m_bIsReadyToAttack = false;
    return false;
}

void AILogic_Npc_003::LoadState(AINpcState state) {
    switch (state) {
    case AINpcState::NS_APPEAR:
        if (HasSkill(NpcAnimationType::NAT_APPEAR)) {
            UseSkill(NpcAnimationType::NAT_APPEAR);
            InitRandomIntervalTime();
        }
        break;
    case AINpcState::NS_IDLE:
        m_OwnObjNpc->StopMove();
        m_OwnObjNpc->PlayAnimation(IDLE_ANIM);
        break;
    case AINpcState::NS_ATTACK:
        if (!HasSkill(NpcAnimationType::NAT_ATTACK))
            break;
        if (const Obj_Tribe* target = m_Target) {
            m_OwnObjNpc->FaceTo(target->Position());
            AILogic_Npc_Base::UseSkill(SkillIdOf(NpcAnimationType::NAT_ATTACK), *target);
        }
        // The clock restarts with the strike, so the time the attack takes counts towards the next
        // interval.
        GenerateRandomIntervalTime();
        break;
    case AINpcState::NS_BE_HIT:
        if (HasSkill(NpcAnimationType::NAT_BE_HIT))
            UseSkill(NpcAnimationType::NAT_BE_HIT);
        break;
    case AINpcState::NS_CORPSE:
        if (HasSkill(NpcAnimationType::NAT_DEAD))
            UseSkill(NpcAnimationType::NAT_DEAD);
        break;
    default:
        break;
    }
}

void AILogic_Npc_003::OnSkillEnd(int32_t nSkillId) {
    AILogic_Npc_Base::OnSkillEnd(nSkillId);
    if (nSkillId == SkillIdOf(NpcAnimationType::NAT_APPEAR)) {
        if (!m_bIsReadyToAttack || !TryAttackTarget(false))
            ChangeAIState(AINpcState::NS_IDLE);
    } else if (nSkillId == SkillIdOf(NpcAnimationType::NAT_BE_HIT)) {
        if (!m_OwnObjNpc->IsDie() && !TryAttackTarget(true))
            ChangeAIState(AINpcState::NS_IDLE);
    } else if (nSkillId == SkillIdOf(NpcAnimationType::NAT_ATTACK)) {
        if (!m_OwnObjNpc->IsDie() && !TryAttackTarget(false))
            ChangeAIState(AINpcState::NS_IDLE);
    } else if (nSkillId == SkillIdOf(NpcAnimationType::NAT_DEAD)) {
        ChangeAIState(AINpcState::NS_DEATH);
        m_OwnObjNpc->OnDie(); // releases this, too
    }
}

void AILogic_Npc_003::TriggerBeHitAI(int32_t /*nLastHp*/, int32_t nCurHp, Obj_Character* /*attacker*/) {
    m_bIsEnableTick = true;
    if (nCurHp < 1)
        return;
    m_bIsReadyToAttack = true;
    // Only an idle monster shows the blow. One that is appearing or attacking just becomes ready,
    // and OnSkillEnd tries the attack afterwards.
    if (m_curAINpcState == AINpcState::NS_IDLE)
        ChangeAIState(AINpcState::NS_BE_HIT);
}

void AILogic_Npc_003::TriggerUseCorpseAI() {
    m_bIsEnableTick = true;
    ChangeAIState(AINpcState::NS_CORPSE);
}

} // namespace client
