#pragma once

#include "battle/skills/skill/skill_logic_tribe.h"

namespace client {

// The skills of the local player's tribe. It keeps the interface informed, and previews what the player does
// before the turn comes in which it is done.
class SkillLogic_MainPlayer final : public SkillLogic_Tribe {
public:
    void PreShowAimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir);
    void PreShowUseSkill(SkillIndex skillIndex, MyInt3 skillDir);   // unless it is prepared
    void PreShowAimedSkill(SkillIndex skillIndex, MyInt3 skillDir); // the use of one that is
    void TakeBackPreShow(SkillIndex skillIndex);                    // if it is still on
    void TakeBackPreShows();
    bool IsOnPreShow(SkillIndex skillIndex) const;

protected:
    void UpdateSkillShowData(SkillIndex skillIndex, OwnSkillData& skillData) override;
    void BreakSkillUIAndIndicator(int32_t skillId) override;

private:
    bool CanPreShow(const SkillAction_Tribe& skillAction) const;
};

} // namespace client
