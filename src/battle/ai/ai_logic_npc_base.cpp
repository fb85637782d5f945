/*
 * Holds what the NPC logics share: a guarded change of state, skills shown from the NPC's table
 * row, and a clock for random intervals. The first Tick enters NS_APPEAR. A derived LoadState
 * calls UseSkill, the end comes back through the virtual OnSkillEnd, at once or by a timed event,
 * and there the derived class chooses the next state. Init must come first, as it sets the owner
 * and the rows that the rest reads.
 */
#include "battle/ai/ai_logic_npc_base.h"

#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_npc_ai_rule.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/log_util.h"
#include "core/math/seed_random.h"

namespace client {

namespace {

// What a state's skill shows.
struct StateSkill {
    int32_t Tab_ObjNpcBaseAttr::* skillId;
    int32_t Tab_ObjNpcBaseAttr::* animId;
    int32_t Tab_ObjNpcBaseAttr::* animTime;
    int32_t Tab_ObjNpcBaseAttr::* soundId;
    int32_t Tab_ObjNpcBaseAttr::* effectId;
};
#define STATE_SKILL(Name)                                                                                    \
    {&Tab_ObjNpcBaseAttr::Name##SkillId, &Tab_ObjNpcBaseAttr::Name##AnimId,                                  \
     &Tab_ObjNpcBaseAttr::Name##AnimTime, &Tab_ObjNpcBaseAttr::Name##SoundId,                                \
     &Tab_ObjNpcBaseAttr::Name##EffectId}
// The enum's value is the index, so the order here must follow the enum. Attack has no entry: its
// id comes from SkillID, and it goes through the UseSkill that takes a target.
constexpr StateSkill STATE_SKILLS[] = { // by NpcAnimationType
    STATE_SKILL(Appear), STATE_SKILL(BeHit), STATE_SKILL(Scare), STATE_SKILL(Disappear), STATE_SKILL(Dead)};
#undef STATE_SKILL

} // namespace

void AILogic_Npc_Base::Init(Obj_Character* owner) {
    m_OwnObjNpc = static_cast<Obj_Npc*>(owner);
    m_Row = m_OwnObjNpc->Row();
    m_TabAIRule = m_Row ? TableManager::GetNpcAIRuleByID(m_Row->AIRuleID, 0) : nullptr;
}

void AILogic_Npc_Base::ReadState(StateReader& reader) const {
    reader.Read<NpcAIState>(*this);
}

void AILogic_Npc_Base::Tick(uint32_t uDeltaTimeMS) {
    if (std::exchange(m_bIsFirstFrame, false)) {
        // Loaded before OnAIStart, so what OnAIStart sets has the last word over LoadState.
        ChangeAIState(AINpcState::NS_APPEAR);
        OnAIStart();
    }
    if (m_bIsEnableTick)
        m_uAccumulatorTickTime += uDeltaTimeMS;
}

void AILogic_Npc_Base::ChangeAIState(AINpcState toState) {
    // Death is final and a corpse can only go on to death. Other requests are dropped without a
    // sign, such as one from a skill that ends late.
    if (m_curAINpcState == AINpcState::NS_DEATH ||
        (m_curAINpcState == AINpcState::NS_CORPSE && toState != AINpcState::NS_DEATH))
        return;
    // Set before LoadState, which may change the state again from within: an appear skill with a
    // time of 0 ends inside UseSkill, and the state that follows must not be overwritten on the
    // way back.
    m_curAINpcState = toState;
    LoadState(toState);
}

int32_t AILogic_Npc_Base::SkillIdOf(NpcAnimationType type) const {
    if (!m_Row)
        return -1;
    return type == NpcAnimationType::NAT_ATTACK ? m_Row->SkillID
                                                : m_Row->*STATE_SKILLS[static_cast<size_t>(type)].skillId;
}

void AILogic_Npc_Base::UseSkill(NpcAnimationType type) {
    // Without a row nothing is shown and no end follows, so OnSkillEnd does not move the state on.
    if (!m_Row) {
        LogUtil::ErrorLog("npc {0} use skill type {1} error can not find tab by base id {2}",
                          m_OwnObjNpc->ObjID(), EnumName(type), m_OwnObjNpc->BaseAttrID());
        return;
    }
    const StateSkill& skill = STATE_SKILLS[static_cast<size_t>(type)];
    if (m_Row->*skill.animId != -1)
        m_OwnObjNpc->PlayAnimation(m_Row->*skill.animId);
    if (m_Row->*skill.soundId != -1)
        m_OwnObjNpc->PlaySound(m_Row->*skill.soundId, true);
    if (m_Row->*skill.effectId != -1)
        m_OwnObjNpc->PlayEffect(m_Row->*skill.effectId);
    if (type == NpcAnimationType::NAT_DEAD && m_Row->ReplaceDeadAnimByEffect)
        m_OwnObjNpc->SetBehaviourVisible(false);

    const int32_t skillId = m_Row->*skill.skillId;
    const int32_t time = m_Row->*skill.animTime;
    if (time <= 0)
        OnSkillEnd(skillId);
    else
        SceneLogicManager::Instance().PushEvent(
            static_cast<uint32_t>(time), 1, -1,
            TimeEventAction<int32_t>::Of<&AILogic_Npc_Base::OnSkillTimeOver>(this), skillId);
}

void AILogic_Npc_Base::OnSkillTimeOver(std::span<const int32_t, TIME_EVENT_PARAMS> params) {
    OnSkillEnd(params[0]);
}

void AILogic_Npc_Base::UseSkill(int32_t nSkillId, const Obj_Tribe& target) {
    if (TableManager::GetSkillNpcByID(nSkillId, 0))
        m_OwnObjNpc->UseSkill(SkillTool::CreateOperateSkillData(*m_OwnObjNpc, nSkillId, target.ObjID(),
                                                                target.Position(), m_OwnObjNpc->Position()));
}

void AILogic_Npc_Base::OnSkillEnd(int32_t /*nSkillId*/) {
    m_OwnObjNpc->ResetMoveAnim();
}

void AILogic_Npc_Base::GenerateRandomIntervalTime() {
    InitRandomIntervalTime();
    if (!m_TabAIRule)
        return;
    // Takes the limits in either order: 5000 and 2000 still give a draw between 2000 and 5000.
    const auto [least, most] = std::minmax(m_TabAIRule->MinIntervalTime, m_TabAIRule->MaxIntervalTime);
    m_nIntervalTime = Singleton<SeedRandom>::GetInstance()->Range(least, most);
}

void AILogic_Npc_Base::InitRandomIntervalTime() {
    m_nIntervalTime = 0;
    m_uAccumulatorTickTime = 0;
}

bool AILogic_Npc_Base::IntervalTimeOver() const {
    // The negative case is tested first, because the cast would turn -1 into 4294967295 and the
    // wait would last for weeks.
    return m_nIntervalTime < 0 || m_uAccumulatorTickTime >= static_cast<uint32_t>(m_nIntervalTime);
}

} // namespace client
