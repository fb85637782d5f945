#pragma once

#include "battle/skills/skill/skill_define.h"
#include "battle/state.h"

namespace client {

// One use of a skill: which, from where, in which direction and how far. Distances are world units.
struct OperateSkillData {
    int32_t SkillId = -1;
    int32_t TargetId = -1; // the object aimed at, -1 for none
    MyInt3 SkillDir = MyInt3::one;
    MyFactor SkillDistanceParam = MyFactor::zero; // to the aimed point, along the direction
    SkillIndex OpSkillIndex = SkillIndex::MAX;    // the tribe's slot
    MyFactor SkillDamageRadius = MyFactor::zero;
    MyFactor MaxOperateDistance = MyFactor::zero;

    void CleanUp() { *this = OperateSkillData(); }

    STATE_MEMBERS(SkillId, TargetId, SkillDir, SkillDistanceParam, OpSkillIndex, SkillDamageRadius,
                  MaxOperateDistance)
};

} // namespace client
