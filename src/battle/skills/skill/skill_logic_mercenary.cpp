/*
 * Holds at most one skill for a mercenary, swaps its action when a different id arrives, and
 * leaves preparation and use to the base class.
 */
#include "battle/skills/skill/skill_logic_mercenary.h"

#include "battle/skills/skill/skill_action_mercenary.h"

namespace client {

void SkillLogic_Mercenary::UpdateSkillAction(int32_t skillId) {
    // An id below 1 keeps the current skill, and the same id leaves its action running
    // undisturbed.
    if (skillId < 1 || GetSkillIdByIndex(0) == skillId)
        return;
    RemoveSkillActionById(GetSkillIdByIndex(0));
    AddSkillAction<SkillAction_Mercenary>(SkillIndex::SI_MAIN_WEAPON, skillId);
}

void SkillLogic_Mercenary::PrepareSkill(const OperateSkillData& operateSkillData) {
    PrepareSkillAction(operateSkillData);
}

bool SkillLogic_Mercenary::UseSkill(const OperateSkillData& operateSkillData) {
    return ActivateSkillAction(operateSkillData);
}

int32_t SkillLogic_Mercenary::GetSkillIdByIndex(int32_t nSkillIndex) const {
    // The sign is tested before the cast to size_t, which would turn -1 into a huge index.
    const bool isThere = nSkillIndex >= 0 && std::cmp_less(nSkillIndex, m_SkillActionList.size());
    return isThere ? m_SkillActionList[static_cast<size_t>(nSkillIndex)]->SkillId() : -1;
}

} // namespace client
