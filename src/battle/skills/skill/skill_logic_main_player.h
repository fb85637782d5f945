#pragma once

#include "battle/skills/skill/skill_logic_tribe.h"

namespace client {

// The skills of the local player's tribe. It keeps the interface informed, and previews what the player does
// before the turn comes in which it is done.
class SkillLogic_MainPlayer final : public SkillLogic_Tribe {
public:
    void PreShowAimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir);
    void PreShowAimSkillTargetCancel(SkillIndex skillIndex);
    void PreShowUseSkill(SkillIndex skillIndex, MyInt3 skillDir);

protected:
    void UpdateSkillShowData(SkillIndex skillIndex, OwnSkillData& skillData) override;
    void BreakSkillUIAndIndicator(int32_t skillId) override;

private:
    bool CanPreShow(const SkillAction_Tribe& skillAction) const;
};

} // namespace client
