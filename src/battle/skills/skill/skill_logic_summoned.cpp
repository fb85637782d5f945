/*
 * Runs the single skill of a summoned unit, which Init builds from the unit's row. PrepareSkill
 * and the automatic start call the action directly with data that points forward, while
 * TryStartSkillPrepare and UseSkill take the caller's data through the base class. The direct
 * calls don't set m_IsOnActivate, so the tick overrides here ignore that flag and reach the action
 * in whatever state it is. Touches are passed on only while the skill is active.
 */
#include "battle/skills/skill/skill_logic_summoned.h"

#include "battle/objects/obj_summoned.h"
#include "battle/skills/skill/skill_action_summoned.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_obj_sum_base_attr.h"
#include "config/tables/table_manager.h"

namespace client {

namespace {

// Ties the skill to the slot the unit was summoned from. Other slot types give MAX, which is one
// past the last real slot.
SkillIndex SlotTypeToSkillIndex(SummonSlotType slotType) {
    switch (slotType) {
    case SummonSlotType::SKILL_MAIN_WEAPON:
        return SkillIndex::SI_MAIN_WEAPON;
    case SummonSlotType::SKILL_SUB_WEAPON:
        return SkillIndex::SI_SUB_WEAPON;
    case SummonSlotType::SKILL_DODGE:
        return SkillIndex::SI_DODGE;
    case SummonSlotType::SKILL_SOCIAL:
        return SkillIndex::SI_SOCIAL;
    case SummonSlotType::SKILL_TAUNT:
        return SkillIndex::SI_TAUNT;
    default:
        return SkillIndex::MAX;
    }
}

} // namespace

void SkillLogic_Summoned::Init(Obj_Summoned* obj, SummonSlotType slotType) {
    SkillLogic_Base::Init(obj);
    const int32_t skillId = obj->Row() ? obj->Row()->SkillID : -1;
    if (TableManager::GetSkillSumByID(skillId, 0))
        AddSkillAction<SkillAction_Summoned>(SlotTypeToSkillIndex(slotType), skillId);
}

SkillAction_Summoned* SkillLogic_Summoned::Action() const {
    return m_SkillActionList.empty() ? nullptr
                                     : static_cast<SkillAction_Summoned*>(m_SkillActionList.front());
}

OperateSkillData SkillLogic_Summoned::DataAhead(const SkillAction_Summoned& skillAction) const {
    return SkillTool::CreateOperateSkillData(*m_OwnerObj, skillAction.SkillId(), m_OwnerObj->Forward());
}

// Starting comes before ticking, so a skill that starts by itself gets its first tick in the same
// turn. If it has become inactive again by a later tick, it is started anew.
void SkillLogic_Summoned::Tick(uint32_t uDeltaTimeMS) {
    TryAutoActivateSkill();
    TickSkillAction(uDeltaTimeMS);
}

void SkillLogic_Summoned::TryAutoActivateSkill() {
    SkillAction_Summoned* action = Action();
    if (action && action->IsAutoActivate() && action->IsSkillUnactive())
        action->OnSkillActivate(DataAhead(*action));
}

void SkillLogic_Summoned::TickSkillAction(uint32_t uDeltaTimeMS) {
    if (SkillAction* action = Action())
        action->OnSkillTick(uDeltaTimeMS);
}

void SkillLogic_Summoned::LateTickSkillAction(uint32_t uDeltaTimeMS) {
    if (SkillAction* action = Action())
        action->OnSkillLateTick(uDeltaTimeMS);
}

void SkillLogic_Summoned::OnSkillCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType) {
    // FeelsCollisions is true only if there is an action, so Action() needs no further test.
    if (FeelsCollisions())
        Action()->OnSkillCollisionTrigger(nCollisionObjId, nCollisionTriggerType);
}

bool SkillLogic_Summoned::FeelsCollisions() const {
    const SkillAction_Summoned* action = Action();
    return action && action->IsSkillActivate();
}

void SkillLogic_Summoned::PrepareSkill(SkillStage skillStage) {
    // A skill that is already prepared or active is left alone. The caller chooses the stage here,
    // whereas PrepareSkillAction starts at STAGE_ZERO.
    if (SkillAction_Summoned* action = Action(); action && action->IsSkillUnactive())
        action->OnSkillPrepare(DataAhead(*action), skillStage);
}

void SkillLogic_Summoned::TryStartSkillPrepare(const OperateSkillData& operateSkillData) {
    // The action is found by the id in the data; with another id nothing happens.
    PrepareSkillAction(operateSkillData);
}

void SkillLogic_Summoned::TryBreakSkillPrepare() {
    // Goes straight to the action, without asking the break rules or calling OnSkillBreaked.
    if (SkillAction* action = Action())
        action->OnSkillPrepareBreak(true);
}

bool SkillLogic_Summoned::UseSkill(const OperateSkillData& nSkillData) {
    return ActivateSkillAction(nSkillData);
}

} // namespace client
