/*
 * Runs a tribe's skill slots through aiming, use, cancelling and breaking, together with their
 * cooldowns, charges and filling. A slot leads to a skill id, and the id to the action in the base
 * class's list. PrepareSkill begins the filling of a slot; UseSkill activates the skill, then ends
 * the filling and spends cooldown and charge. The CheckCanBreak overrides hold the rules by which
 * the base class lets one skill, a move or an impact end another.
 */
#include "battle/skills/skill/skill_logic_tribe.h"

#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_tool.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/table_manager.h"

namespace client {

void SkillLogic_Tribe::Init(Obj_Character* obj) {
    SkillLogic_Base::Init(obj);
    SwitchSkillDir(false, MyInt3::zero);
    // Clearing first makes resize build fresh entries; resize alone would keep the old data. MAX
    // is 5, so slots 0 to 4 have an entry.
    m_SkillDataArr.clear();
    m_SkillDataArr.resize(static_cast<size_t>(SkillIndex::MAX));
}

Obj_Tribe& SkillLogic_Tribe::Tribe() const {
    return *static_cast<Obj_Tribe*>(m_OwnerObj); // only tribes have this component
}

void SkillLogic_Tribe::ReadState(StateReader& reader) const {
    SkillLogic_Base::ReadState(reader);
    reader.Read<TribeSkillLogicState>(*this);
}

void SkillLogic_Tribe::Tick(uint32_t uDeltaTimeMS) {
    // The timers have had this turn's time before the actions tick.
    TickSkillCDTime(uDeltaTimeMS);
    TickSkillChargeCDTime(uDeltaTimeMS);
    TickSkillFillingTime(uDeltaTimeMS);
    TickSkillAction(uDeltaTimeMS);
}

SkillAction_Tribe* SkillLogic_Tribe::GetTribeActionByIndex(SkillIndex skillIndex) const {
    return static_cast<SkillAction_Tribe*>(GetSkillActionById(GetSkillIdByIndex(skillIndex)));
}

// Changes nothing, so previews can ask it too. Charges matter only if the skill has a maximum:
// with a maximum of 0 the current count is ignored, with a maximum of 3 and a count of 0 the skill
// is refused.
bool SkillLogic_Tribe::CheckCanUseSkill(int32_t skillId, bool isNeedCheckPrepare) const {
    const OwnSkillData* data = GetSkillDataById(skillId);
    if (!data || data->CDTime() > 0 || (data->TabMaxChargeCount() > 0 && data->CurChargeCount() < 1))
        return false;
    const SkillAction* prepared = GetPrepareSkillAction();
    if (isNeedCheckPrepare && (!prepared || prepared->SkillId() != skillId))
        return false;
    return CheckCanBreakCurActivateSkill(SkillBreakType::TYPE_SKILL, skillId);
}

bool SkillLogic_Tribe::PrepareSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    const int32_t skillId = GetSkillIdByIndex(skillIndex);
    if (!GetSkillActionById(skillId))
        return false;
    // Breaking must come before the new filling begins, because OnSkillBreaked ends the filling
    // and would wipe it. Aiming the skill that is already prepared doesn't break it: the check
    // refuses its own id, and the result is true all the same.
    TryBreakPrepareSkill(SkillBreakType::TYPE_SKILL, skillId);
    if (!TryBreakActivateSkill(SkillBreakType::TYPE_SKILL, skillId))
        return false;
    // Aiming anew also fills anew.
    m_CurFillingSkill = skillIndex;
    if (OwnSkillData* data = GetSkillDataByIndex(skillIndex))
        data->CleanUpFillingInfo();
    PrepareSkillAction(SkillTool::CreateOperateSkillData(Tribe(), skillIndex, skillDir));
    return true;
}

// Another slot's aim goes on: the player may have begun it before this one's end arrived.
void SkillLogic_Tribe::CancelSkill(SkillIndex skillIndex) {
    if (!IsAlreadyPrepareSkill(skillIndex))
        return;
    // IsAlreadyPrepareSkill has just found a prepared skill, so this isn't null.
    GetPrepareSkillAction()->OnSkillPrepareBreak(true);
    EndFilling();
}

bool SkillLogic_Tribe::UseSkill(SkillIndex skillIndex, MyInt3 skillDir) {
    const int32_t skillId = GetSkillIdByIndex(skillIndex);
    const Tab_SkillTribeBase* row = TableManager::GetSkillTribeBaseByID(skillId, 0);
    // While the aim is redirected, the given direction is replaced by the way from the tribe to
    // the aimed position: from (100, 0, 50) to (500, 0, 200) it is (400, 0, 150). A skill without
    // a row is redirected as well.
    if (m_IsNeedChangeSkillDir && (!row || !row->IgnoreDirChange))
        skillDir = m_AimPosition - Tribe().Position();
    // Cooldown and charge are spent only once the activation has succeeded. They aren't checked
    // here; CheckCanUseSkill does that for callers who ask.
    if (!ActivateSkillAction(SkillTool::CreateOperateSkillData(Tribe(), skillIndex, skillDir)))
        return false;
    EndFilling();
    StartSkillCD(skillId);
    UseSkillChargeCount(skillId);
    return true;
}

// Stays in force until the next call, since UseSkill reads it without resetting it.
void SkillLogic_Tribe::SwitchSkillDir(bool needChange, MyInt3 position) {
    m_IsNeedChangeSkillDir = needChange;
    m_AimPosition = position;
}

void SkillLogic_Tribe::ForceBreakCurSkill(bool isDrop, bool needBreakUI, bool bIsEventBreak) {
    if (SkillAction* action = GetPrepareSkillAction()) {
        // Set before the break, so that the action already knows the cause when it ends.
        action->SetEventBreakSkill(bIsEventBreak);
        action->OnSkillPrepareBreak(isDrop);
        if (needBreakUI)
            BreakSkillUIAndIndicator(action->SkillId());
    }
    // Looked up only after the prepared skill has ended, so it reflects whatever that break
    // changed.
    if (SkillAction* action = GetActivateSkillAction()) {
        action->SetEventBreakSkill(bIsEventBreak);
        action->OnSkillActivateBreak();
        if (needBreakUI)
            BreakSkillUIAndIndicator(action->SkillId());
    }
    EndFilling();
}

bool SkillLogic_Tribe::CheckCanBreakCurPrepareSkill(SkillBreakType nSkillBreakType,
                                                    int32_t nNextSkillId) const {
    const auto* action = static_cast<SkillAction_Tribe*>(GetPrepareSkillAction());
    if (!action)
        return true;
    // A skill doesn't break its own preparation, which lets it be prepared again or go on to its
    // use. -1 means that no skill is asking.
    if (nNextSkillId != -1 && nNextSkillId == action->SkillId())
        return false;
    const Tab_SkillTribeBase* row = action->TabSkillTribeBase();
    // Only an impact needs the row's leave. A move or another skill ends the preparation in any
    // case, and so does an impact when there is no row.
    return nSkillBreakType != SkillBreakType::TYPE_IMPACT || !row || row->IsCanBreakByAttack;
}

bool SkillLogic_Tribe::CheckCanBreakCurActivateSkill(SkillBreakType nSkillBreakType,
                                                     int32_t nNextSkillId) const {
    const auto* action = static_cast<SkillAction_Tribe*>(GetActivateSkillAction());
    if (!action)
        return true;
    // A dodge can't cut itself short. Other skills used again while active fall through to the
    // rules of their row.
    if (nNextSkillId != -1 && action->IsSkillDodgeType() && nNextSkillId == action->SkillId())
        return false;
    const Tab_SkillTribeBase* row = action->TabSkillTribeBase();
    if (!row)
        return true;
    switch (nSkillBreakType) {
    case SkillBreakType::TYPE_IMPACT:
        return row->IsCanBreakByAttack;
    case SkillBreakType::TYPE_SKILL: {
        const Tab_SkillTribeBase* next = TableManager::GetSkillTribeBaseByID(nNextSkillId, 0);
        // Either the next skill may break others, and then the time doesn't matter, or the active
        // one allows it and has run for its MinSkillBreakTime. An unknown next id leaves just the
        // second way.
        return (next && next->IsCanBreakOtherSkill) ||
               (row->IsCanBreakBySkill && action->IsSkillActivateEnoughTime(row->MinSkillBreakTime));
    }
    case SkillBreakType::TYPE_MOVE:
        return row->IsCanBreakByMove && action->IsSkillActivateEnoughTime(row->MinMoveBreakTime);
    case SkillBreakType::NONE:
        return true;
    }
    return true;
}

void SkillLogic_Tribe::OnSkillBreaked(SkillBreakType nSkillBreakType, int32_t breakedSkillId) {
    // A break by moving leaves the filling and the interface as they are.
    if (nSkillBreakType == SkillBreakType::TYPE_MOVE)
        return;
    EndFilling();
    BreakSkillUIAndIndicator(breakedSkillId);
}

SkillAction* SkillLogic_Tribe::GetCurUseSkillAction() const {
    SkillAction* prepared = GetPrepareSkillAction();
    // The prepared skill goes first, as one can be aimed while another is still active.
    return prepared ? prepared : GetActivateSkillAction();
}

SkillIndex SkillLogic_Tribe::GetCurPrepareSkillIndex() const {
    const SkillAction* prepared = GetPrepareSkillAction();
    // MAX stands for none, so callers must test for it before using the result as a slot.
    return prepared ? prepared->GetSkillIndex() : SkillIndex::MAX;
}

bool SkillLogic_Tribe::IsAlreadyPrepareSkill(SkillIndex skillIndex) const {
    const SkillAction* prepared = GetPrepareSkillAction();
    return prepared && prepared->GetSkillIndex() == skillIndex;
}

bool SkillLogic_Tribe::IsOnDodgeIndex() const {
    const SkillAction* active = GetActivateSkillAction();
    return active && active->IsSkillDodgeType();
}

bool SkillLogic_Tribe::IsOnTauntIndex() const {
    const SkillAction* active = GetActivateSkillAction();
    return active && active->IsTauntType();
}

} // namespace client
