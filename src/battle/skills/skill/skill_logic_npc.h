#pragma once

#include "battle/skills/skill/skill_logic_base.h"

namespace client {

struct Tab_SkillNpc;

// The one skill of an NPC, if its row names one.
class SkillLogic_Npc final : public SkillLogic_Base {
public:
    void Init(Obj_Npc* obj);
    void Tick(uint32_t uDeltaTimeMS) { TickSkillAction(uDeltaTimeMS); }
    bool UseSkill(int32_t skillId, MyInt3 skillDir);
    bool UseSkill(const OperateSkillData& operateSkillData);
    const Tab_SkillNpc* GetCanActivateSkillTab() const; // the skill to attack with, or none
    bool IsHeld() const;                                // by an impact, as in a trap

protected:
    void LateTickSkillAction(uint32_t) override {}
};

} // namespace client
