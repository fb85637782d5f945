#pragma once

#include "battle/skills/skill/skill_logic_base.h"
#include "core/define/obj_type.h"

namespace client {

class SkillAction_Summoned;

// The one skill of a summoned unit, if its row names one. Some start by themselves, others when whoever
// summoned the unit uses it.
class SkillLogic_Summoned final : public SkillLogic_Base {
public:
    void Init(Obj_Summoned* obj, SummonSlotType slotType);
    void Tick(uint32_t uDeltaTimeMS);
    void OnSkillCollisionEnter(int32_t nCollisionObjId, int32_t nCollisionTriggerType) override;
    bool FeelsCollisions() const; // else it ignores them

    void PrepareSkill(SkillStage skillStage);
    void TryStartSkillPrepare(const OperateSkillData& operateSkillData);
    void TryBreakSkillPrepare();
    void TryAutoActivateSkill();
    bool UseSkill(const OperateSkillData& nSkillData);

protected:
    // Also while it isn't in use.
    void TickSkillAction(uint32_t uDeltaTimeMS) override;
    void LateTickSkillAction(uint32_t uDeltaTimeMS) override;

private:
    SkillAction_Summoned* Action() const;
    OperateSkillData DataAhead(const SkillAction_Summoned& skillAction) const;
};

} // namespace client
