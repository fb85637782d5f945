/*
 * Keeps a character's skill actions in one owned list and passes ticks, preparation, use and
 * breaking on to them. The flag m_IsOnActivate gates the ticks here: preparing or activating sets
 * it, and a tick that finds no action in use clears it. Activation first ends what is prepared,
 * then what is active, asking the virtual CheckCanBreak methods for leave, and then starts the new
 * action. An action's callbacks may change the list, so the loops that tick or release walk a
 * scratch vector made from it.
 */
#include "battle/skills/skill/skill_logic_base.h"

#include "battle/objects/obj_character.h"
#include "battle/scratch.h"
#include "battle/skills/skill/skill_action.h"

#include <algorithm>

namespace client {

namespace {

// Goes by list order, so the earliest match wins. Null stands for no match, which lets callers
// test the result as a bool.
template <typename Test>
SkillAction* FirstOf(const std::vector<SkillAction*>& actions, const Test& test) {
    const auto found = std::find_if(actions.begin(), actions.end(), test);
    return found == actions.end() ? nullptr : *found;
}

} // namespace

// The list owns its actions, so they are released before the pointers are dropped, and the pooled
// base comes last.
void SkillLogic_Base::OnRelease() {
    const Scratch<std::vector<SkillAction*>> actions(m_SkillActionList);
    for (SkillAction* action : actions)
        action->Release();
    m_SkillActionList.clear();
    Pooled::OnRelease();
}

void SkillLogic_Base::ReadState(StateReader& reader) const {
    reader.Read<SkillLogicState>(*this);
    for (const SkillAction* action : m_SkillActionList)
        action->ReadState(reader);
}

SkillAction* SkillLogic_Base::GetSkillActionById(int32_t nSkillId) const {
    return FirstOf(m_SkillActionList, [=](const SkillAction* each) { return each->SkillId() == nSkillId; });
}

SkillAction* SkillLogic_Base::GetPrepareSkillAction() const {
    return FirstOf(m_SkillActionList, [](const SkillAction* each) { return each->IsSkillPrepare(); });
}

SkillAction* SkillLogic_Base::GetActivateSkillAction() const {
    return FirstOf(m_SkillActionList, [](const SkillAction* each) { return each->IsSkillActivate(); });
}

SkillAction* SkillLogic_Base::GetSkillActionByHaveBaseSummon() const {
    return FirstOf(m_SkillActionList, [](const SkillAction* each) { return !each->IsResetSkillStage(); });
}

bool SkillLogic_Base::IsHaveFillingSkill() const {
    return FirstOf(m_SkillActionList, [](const SkillAction* each) { return !each->IsSkillUnactive(); });
}

void SkillLogic_Base::TickSkillAction(uint32_t uDeltaTimeMS) {
    if (!m_IsOnActivate)
        return;
    const Scratch<std::vector<SkillAction*>> actions(m_SkillActionList);
    bool isOneTicked = false;
    for (SkillAction* action : actions) {
        // The tick of an earlier action may have removed this one from the list while the scratch
        // vector still holds it, so validity is asked before anything else.
        if (!action->IsValid() || action->IsSkillUnactive())
            continue;
        action->OnSkillTick(uDeltaTimeMS);
        isOneTicked = true;
    }
    // An action that ends during its own tick still counts as ticked. The flag therefore stays set
    // for this turn's late tick, and the next tick, finding nothing in use, clears it.
    m_IsOnActivate = isOneTicked;
}

void SkillLogic_Base::LateTickSkillAction(uint32_t uDeltaTimeMS) {
    if (!m_IsOnActivate)
        return;
    const Scratch<std::vector<SkillAction*>> actions(m_SkillActionList);
    for (SkillAction* action : actions)
        if (action->IsValid() && !action->IsSkillUnactive())
            action->OnSkillLateTick(uDeltaTimeMS);
}

void SkillLogic_Base::PrepareSkillAction(const OperateSkillData& operateSkillData) {
    SkillAction* action = GetSkillActionById(operateSkillData.SkillId);
    if (!action)
        return;
    // Without the flag TickSkillAction would return at once and the prepared skill would get no
    // time.
    m_IsOnActivate = true;
    action->OnSkillPrepare(operateSkillData, SkillStage::STAGE_ZERO);
}

bool SkillLogic_Base::ActivateSkillAction(const OperateSkillData& operateSkillData) {
    const int32_t skillId = operateSkillData.SkillId;
    if (!GetSkillActionById(skillId))
        return false;
    // A social skill gets in nobody's way.
    if (operateSkillData.OpSkillIndex != SkillIndex::SI_SOCIAL) {
        // The result can be ignored, as it is true on each path. If the active skill then refuses
        // to break, the method returns false although the prepared one may have ended already.
        TryBreakPrepareSkill(SkillBreakType::TYPE_SKILL, skillId);
        if (!TryBreakActivateSkill(SkillBreakType::TYPE_SKILL, skillId))
            return false;
    }
    SkillAction* action = GetSkillActionById(skillId);
    if (!action)
        return false; // the scripts of what ended have changed the skills
    m_IsOnActivate = true;
    action->OnSkillActivate(operateSkillData);
    return true;
}

void SkillLogic_Base::RemoveSkillActionById(int32_t skillId) {
    // Loops because the same id may be in the list more than once, for instance in two slots.
    while (SkillAction* action = GetSkillActionById(skillId)) {
        action->OnPreShowBreak();
        if (!action->IsSkillUnactive())
            ForceBreakCurSkill(true, true, false);
        // Taken off the list before its release, so that no lookup can find a released action.
        std::erase(m_SkillActionList, action);
        action->Release();
    }
}

void SkillLogic_Base::CleanUpAllSkillAction() {
    for (SkillAction* action : m_SkillActionList)
        action->CleanUp();
}

bool SkillLogic_Base::TryBreakPrepareSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId) {
    SkillAction* action = GetPrepareSkillAction();
    if (!action || !CheckCanBreakCurPrepareSkill(nSkillBreakType, nNextSkillId))
        return true;
    // The id is read before the break: the scripts that run when a skill ends may change the list,
    // and the hook below needs no more than the id.
    const int32_t skillId = action->SkillId();
    action->OnSkillPrepareBreak(true);
    OnSkillBreaked(nSkillBreakType, skillId);
    return true;
}

bool SkillLogic_Base::TryBreakActivateSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId) {
    // The rules are asked even when nothing is active; it is up to the override to allow that
    // case.
    if (!CheckCanBreakCurActivateSkill(nSkillBreakType, nNextSkillId))
        return false;
    if (SkillAction* action = GetActivateSkillAction()) {
        const int32_t skillId = action->SkillId();
        action->OnSkillActivateBreak();
        OnSkillBreaked(nSkillBreakType, skillId);
    }
    return true;
}

} // namespace client
