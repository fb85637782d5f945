#pragma once

#include "battle/skills/skill/skill_action.h"

namespace client {

// A skill that one mercenary performs by itself. No table describes it, so its script has no name, and it
// ends in its first turn unless it is given a time.
class SkillAction_Mercenary final : public SkillAction {
public:
    static void Expose(); // to the scripts

    void Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) override;
    void OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) override;
    void OnSkillActivate(const OperateSkillData& nSkillData) override;
    void OnSkillPrepareBreak(bool isDrop) override;
    void OnSkillActivateBreak() override;
    void OnSkillUnactivate() override;

private:
    struct Scripts; // what they can order, each with its operation
    std::span<const NamedSkillAction> NamedActions() const override;

    Obj_Mercenary& Mercenary() const;
    void ReturnToBand();

    void StartMoveTrail(int32_t nMoveTrailId);
    void AddImpactToSelf(int32_t nImpactId);
    void ActivateImpactCollider();
    void CreateSummonObj(int32_t nSummonBaseAttrId, int32_t nCount);
    void UnSummonObj();
    void ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId,
                                bool bChangeSkillDir);
    void Disappear();
};

} // namespace client
