#pragma once

#include "battle/battle_types.h"
#include "battle/skills/skill/skill_target_data.h"

namespace client {

struct Tab_SkillSum;

struct SkillTriggerState {
    const Tab_SkillSum* m_TabSkillSum = nullptr;
    SkillTargetDic
        m_SkillTriggerTargetDic; // tribes with those of their mercenaries, and NPCs, reported so far
    // Touched in this turn.
    std::vector<int32_t> m_TriggerMercenaryIdListInSmoothTick;
    std::vector<int32_t> m_TriggerNpcIdListInSmoothTick;
    std::vector<int32_t> m_TriggerSummonedIdListInSmoothTick;
    int32_t m_nTriggerTerrainCountInSmoothTick = 0;
    int32_t m_nTriggerWallCountInSmoothTick = 0;
    // In all.
    int32_t m_nTriggerWallCount = 0;
    int32_t m_nTriggerTerrainCount = 0;
    int32_t m_nTriggerMerCount = 0;

    STATE_MEMBERS(m_TabSkillSum, m_SkillTriggerTargetDic, m_TriggerMercenaryIdListInSmoothTick,
                  m_TriggerNpcIdListInSmoothTick, m_TriggerSummonedIdListInSmoothTick,
                  m_nTriggerTerrainCountInSmoothTick, m_nTriggerWallCountInSmoothTick, m_nTriggerWallCount,
                  m_nTriggerTerrainCount, m_nTriggerMerCount)
};

// Decides which touches of a summoned unit's shape its skill feels. Touches arrive in the collision step; in
// the late tick of the same turn the skill hears of them, of each mercenary and NPC once.
class SkillActionTriggerControl : SkillTriggerState {
public:
    // Forgets everything that was touched.
    void Init(const Tab_SkillSum* tabSkillSum);

    // `activatedTime` is how long the skill has been active, in milliseconds.
    void TriggerSkillCollision(int32_t nCollisionObjId, int32_t nCollisionTriggerType, uint32_t activatedTime,
                               const Obj_Character& selfObj);
    void ProcessSkillCollisionTrigger(SkillAction& skillAction, const Obj_Character& selfObj);
    void ForgetMercenaries(); // so that they can be hit again

    int32_t TriggerWallCount() const { return m_nTriggerWallCount; }
    int32_t TriggerTerrainCount() const { return m_nTriggerTerrainCount; }
    int32_t TriggerMerCount() const { return m_nTriggerMerCount; }
    const SkillTriggerState& State() const { return *this; }

private:
    bool IsTimeValid(uint32_t activatedTime) const;
    void TouchMercenary(int32_t objId, const Obj_Character& selfObj);
    void TouchNpc(int32_t objId, uint32_t activatedTime, const Obj_Character& selfObj);
    bool CountMercenary(const Obj_Mercenary& objMercenary);
    void ProcessNormalTriggerMerSkill(SkillAction& skillAction, const std::vector<int32_t>& touched);
    void ProcessAllTriggerMerSkill(SkillAction& skillAction, const Obj_Character& selfObj, int32_t touchedId);
    void ProcessTriggerNpcSkill(SkillAction& skillAction, const std::vector<int32_t>& touched);
};

} // namespace client
