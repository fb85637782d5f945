#pragma once

#include "battle/skills/skill/skill_logic_base.h"

namespace client {

// The skill of a single mercenary, which is given to it later, if at all.
class SkillLogic_Mercenary final : public SkillLogic_Base {
public:
    void Tick(uint32_t uDeltaTimeMS) { TickSkillAction(uDeltaTimeMS); }
    void UpdateSkillAction(int32_t skillId);
    void PrepareSkill(const OperateSkillData& operateSkillData);
    bool UseSkill(const OperateSkillData& operateSkillData);
    int32_t GetSkillIdByIndex(int32_t nSkillIndex) const; // -1 for none
};

} // namespace client
