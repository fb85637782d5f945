/*
 * Drives an NPC that walks a chain of path points, takes blows, spreads fright and at last leaves
 * the battle. A change of state makes the base call LoadState, which starts a skill, and
 * OnSkillEnd picks the next state when that skill ends. The walk runs beside this: BeginLive sets
 * out for the first point, and Tick calls GoOn to get from one point to the next. Corpse and
 * disappear both end in Die, after which no member may be touched.
 */
#include "battle/ai/ai_logic_npc_001.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "config/tables/tab_npc_ai_rule.h"
#include "config/tables/tab_obj_ai_path.h"
#include "config/tables/table_manager.h"
#include "core/math/utils_geometry.h"

#include <algorithm>

namespace client {

namespace {

bool IsLeaving(AINpcState state) {
    return state == AINpcState::NS_DISAPPEAR || state == AINpcState::NS_CORPSE ||
           state == AINpcState::NS_DEATH;
}

} // namespace

void AILogic_Npc_001::ReadState(StateReader& reader) const {
    AILogic_Npc_Base::ReadState(reader);
    reader.Read<BoxAIState>(*this);
}

void AILogic_Npc_001::Tick(uint32_t uDeltaTimeMS) {
    AILogic_Npc_Base::Tick(uDeltaTimeMS);
    // The walk hangs on m_onPath and not on the AI state, so a box that was hit or frightened is
    // still steered to its next point.
    if (m_onPath && !m_OwnObjNpc->IsDie())
        GoOn();
}

// Adds one rule to those of the base. The end of the scare skill changes nothing, and an NS_LIVE
// that comes late from the appear skill is dropped here.
void AILogic_Npc_001::ChangeAIState(AINpcState toState) {
    // A fright ends only in the next blow.
    if (m_curAINpcState == AINpcState::NS_SCARE && toState != AINpcState::NS_BE_HIT && !IsLeaving(toState))
        return;
    AILogic_Npc_Base::ChangeAIState(toState);
}

void AILogic_Npc_001::LoadState(AINpcState state) {
    switch (state) {
    case AINpcState::NS_APPEAR:
        if (HasSkill(NpcAnimationType::NAT_APPEAR))
            UseSkill(NpcAnimationType::NAT_APPEAR);
        break;
    case AINpcState::NS_LIVE:
        BeginLive();
        break;
    case AINpcState::NS_BE_HIT:
        if (HasSkill(NpcAnimationType::NAT_BE_HIT))
            UseSkill(NpcAnimationType::NAT_BE_HIT);
        else
            GoOnAfterHit();
        break;
    case AINpcState::NS_SCARE:
        if (HasSkill(NpcAnimationType::NAT_SCARE))
            UseSkill(NpcAnimationType::NAT_SCARE);
        break;
    case AINpcState::NS_DISAPPEAR:
        BeginDisappear();
        break;
    case AINpcState::NS_CORPSE:
        if (HasSkill(NpcAnimationType::NAT_DEAD))
            UseSkill(NpcAnimationType::NAT_DEAD);
        else
            Die();
        break;
    default:
        break;
    }
}

void AILogic_Npc_001::BeginLive() {
    if (!std::exchange(m_bFirstInLive, false))
        return;
    // FirstActivateAI gives an interval of zero, which counts as over at once; otherwise the wait
    // is drawn from the rule.
    if (m_TabAIRule && m_TabAIRule->FirstActivateAI)
        InitRandomIntervalTime();
    else
        GenerateRandomIntervalTime();
    BuildPathWithId(m_OwnObjNpc->AIFirstPointId());
}

void AILogic_Npc_001::BeginDisappear() {
    if (HasSkill(NpcAnimationType::NAT_DISAPPEAR))
        UseSkill(NpcAnimationType::NAT_DISAPPEAR);
    if (!m_bIsSummonedOver)
        for (int32_t objId : m_SummonedNpcObjIdList)
            if (Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(objId); npc && !npc->IsDie())
                npc->OnCorpse();
    // Without the skill there is no end of one to wait for. Die comes last, as it releases the
    // object whose list the loop reads.
    if (!HasSkill(NpcAnimationType::NAT_DISAPPEAR))
        Die();
}

void AILogic_Npc_001::GoOnAfterHit() {
    if (!m_OwnObjNpc->IsDie())
        ChangeAIState(HasSkill(NpcAnimationType::NAT_SCARE) ? AINpcState::NS_SCARE : AINpcState::NS_LIVE);
}

// Releases the NPC and this with it.
void AILogic_Npc_001::Die() {
    ChangeAIState(AINpcState::NS_DEATH);
    m_OwnObjNpc->OnDie();
}

void AILogic_Npc_001::BuildPathWithId(int32_t pointId) {
    const Tab_ObjAIPath* point = TableManager::GetObjAIPathByID(pointId, 0);
    // An unknown id starts nothing. GoOn has cleared m_onPath by then, so the walk ends there.
    if (!point)
        return;
    m_targetPos = {point->PosX, m_OwnObjNpc->Position().vec3().y, point->PosZ};
    m_OwnObjNpc->MoveTo(m_targetPos, {});
    m_OwnObjNpc->SetEnableMovingRotation(true);
    m_onPath = true;
    m_curAIPointId = pointId;
}

// Turns to the next point just before it would stand still.
void AILogic_Npc_001::GoOn() {
    // With a move speed of 2 the bound is 2.5: with 4 left to go it walks on, with 2.5 or less it
    // turns to the next point.
    if (Utils::GetHorizontalDistance(m_OwnObjNpc->Position(), m_targetPos) >
        m_OwnObjNpc->GetAttrMoveSpeed() + MyFactor::half) {
        if (!m_OwnObjNpc->IsMoving()) // something held it up
            m_OwnObjNpc->MoveTo(m_targetPos, {});
        return;
    }
    m_onPath = false;
    const Tab_ObjAIPath* point = TableManager::GetObjAIPathByID(m_curAIPointId, 0);
    // If row 7 leads to 8 and row 8 to -1, the box walks to 7, then to 8, and there it leaves or
    // stays.
    if (point && point->NextId != -1)
        BuildPathWithId(point->NextId);
    else if (HasSkill(NpcAnimationType::NAT_DISAPPEAR))
        m_OwnObjNpc->OnCorpse();
}

void AILogic_Npc_001::OnSkillEnd(int32_t nSkillId) {
    AILogic_Npc_Base::OnSkillEnd(nSkillId);
    if (nSkillId == SkillIdOf(NpcAnimationType::NAT_APPEAR))
        ChangeAIState(AINpcState::NS_LIVE);
    else if (nSkillId == SkillIdOf(NpcAnimationType::NAT_BE_HIT))
        GoOnAfterHit();
    else if (nSkillId == SkillIdOf(NpcAnimationType::NAT_DISAPPEAR) ||
             nSkillId == SkillIdOf(NpcAnimationType::NAT_DEAD))
        Die();
}

void AILogic_Npc_001::TriggerBeHitAI(int32_t /*nLastHp*/, int32_t nCurHp, Obj_Character* /*attacker*/) {
    m_bIsEnableTick = true;
    if (nCurHp > 0)
        ChangeAIState(AINpcState::NS_BE_HIT);
    if (m_OwnObjNpc->GroupId() != -1)
        m_OwnObjNpc->NotifyGroupScare(m_OwnObjNpc->ObjID());
}

void AILogic_Npc_001::TriggerScareAI(int32_t nSourceObjId, std::vector<int32_t>& notifyList) {
    const int32_t objId = m_OwnObjNpc->ObjID();
    const bool isTold = std::find(notifyList.begin(), notifyList.end(), objId) != notifyList.end();
    if (nSourceObjId == objId || isTold || m_curAINpcState == AINpcState::NS_SCARE ||
        IsLeaving(m_curAINpcState))
        return;
    // Noted before the change of state, so that a second notice with the same list is turned away
    // above. The source gets its own fright from GoOnAfterHit.
    notifyList.push_back(objId);
    ChangeAIState(AINpcState::NS_SCARE);
}

void AILogic_Npc_001::TriggerUseCorpseAI() {
    m_bIsEnableTick = true;
    ChangeAIState(AINpcState::NS_CORPSE);
}

void AILogic_Npc_001::TriggerUseDisappearAI() {
    m_bIsEnableTick = true;
    ChangeAIState(AINpcState::NS_DISAPPEAR);
}

MyFactor AILogic_Npc_001::GetSummonedNpcPercent() const {
    if (m_curAINpcState == AINpcState::NS_APPEAR)
        return MyFactor::zero;
    // An interval of zero or less counts as over, so the division below cannot meet a zero. With
    // 1000 of 4000 passed the result is a quarter.
    if (IsLeaving(m_curAINpcState) || m_nCurSummondNpcIndex >= m_OwnObjNpc->SummonNpcWaveCount() ||
        IntervalTimeOver())
        return MyFactor::one;
    return MyFactor(m_uAccumulatorTickTime, 1) / m_nIntervalTime;
}

} // namespace client
