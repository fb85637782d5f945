/*
 * Declares the skill action that an NPC runs. The public overrides hook it into the life cycle
 * that SkillAction drives, from Init() through activation to a break or the end. The private
 * methods are the work behind it, much of it on summoned objects, and NamedActions() hands the
 * base the table of orders that scripts can give by name.
 */
#pragma once

#include "battle/skills/skill/skill_action.h"

namespace client {

// The skill of an NPC.
class SkillAction_Npc final : public SkillAction {
public:
    static void Expose(); // to the scripts

    void Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) override;
    void OnSkillActivate(const OperateSkillData& nSkillData) override;
    void OnSkillPrepareBreak(bool isDrop) override;
    void OnSkillActivateBreak() override;
    void OnSkillUnactivate() override;

    int32_t GetAnimationTimeByType(int32_t nAnimType) const; // milliseconds; an NpcAnimationType

private:
    struct Scripts; // what they can order, each with its operation
    // The span does not own its entries, so the table behind it must outlive the returned value.
    std::span<const NamedSkillAction> NamedActions() const override;

    Obj_Npc& Npc() const;
    void FreeAnimation();

    // Only raises a flag and removes nothing by itself, so the action still exists for the rest of
    // the call that ordered it.
    void RemoveCurSkillAction() { m_bIsEnableRemove = true; }
    void DiscardSummonObj();
    void ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId);
    void StartMoveTrail(int32_t nMoveTrailId, bool bIsNeedCalculateTarget, bool bIsNeedColliderAlongTerrain);
    void CreateSummonObj(int32_t nSummonBaseAttrId, int32_t nCount);
    void CreateSummonObjInRange(int32_t nSummonBaseAttrId, int32_t nCount, MyFactor fMinRange,
                                MyFactor fMaxRange);
    void CreateMixCoinInRange(int32_t nCount, int32_t nSmallId, int32_t nMiddleId, int32_t nBigId,
                              int32_t nSmallValue, int32_t nMiddleValue, int32_t nBigValue,
                              MyFactor fMinRange, MyFactor fMaxRange);
    void Disappear();
    void PlayTransprent(int32_t nChangeTime);
    void NpcAttackSector(MyFactor fRadius, MyFactor fAngle, int32_t impactId);
    void SetVisible(bool bVisible);
};

} // namespace client
