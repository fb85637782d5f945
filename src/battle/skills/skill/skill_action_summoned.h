#pragma once

#include "battle/skills/skill/skill_action.h"
#include "battle/skills/skill/skill_action_trigger_control.h"

namespace client {

struct SummonedSkillState {
    const Tab_SkillSum* m_TabSkillSum = nullptr;
    STATE_MEMBERS(m_TabSkillSum)
};

// The skill of a summoned unit: what a thrown weapon, a trap or a helper does. It hears of what the unit's
// shape touches, and can be used again as long as the unit has uses left.
class SkillAction_Summoned final : public Pooled<SummonedSkillState, SkillAction> {
public:
    static void Expose(); // to the scripts

    void Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) override;
    void ReadState(StateReader& reader) const override;

    void OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) override;
    void OnSkillActivate(const OperateSkillData& nSkillData) override;
    void OnSkillLateTick(uint32_t uDeltaTimeMS) override;
    bool IsResetSkillStage() const override;
    void OnSkillCollisionTrigger(int32_t nCollisionObjId, int32_t nCollisionTriggerType);
    bool IsAutoActivate() const;

    int32_t TriggerWallCount() const { return m_TriggerControl.TriggerWallCount(); }
    int32_t TriggerTerrainCount() const { return m_TriggerControl.TriggerTerrainCount(); }
    int32_t TriggerMerCount() const { return m_TriggerControl.TriggerMerCount(); }

    // What scripts ask or have done at once.
    bool ScriptIsNpcCanAddHp(int32_t npcObjID) const;
    bool ScriptIsTribeMerFull(int32_t mercenaryObjID) const;
    bool ScriptIsMerInTargetTribe(int32_t mercenaryObjID) const;
    bool ScriptIsMerInOwnerTribe(int32_t mercenaryObjID) const;
    bool ScriptIsMerImmune(int32_t mercenaryObjID) const;
    bool ScriptIsFlying() const;
    bool ScriptIsOwnSummond(int32_t summondObjId) const;
    int32_t ScriptGetOwnerTribeObjId() const;
    int32_t ScriptGetKillerTribeObjId() const; // whose prey the unit is, -1 for nobody who lives
    int32_t ScriptGetSummonedObjId() const;    // the first that the unit summoned itself, -1 for none
    bool ScriptIsMaxUseCount() const;
    int32_t ScriptGetTargetTribeAttr(int32_t merId, int32_t id) const;
    float ScriptGetTargetFloatTribeAttr(int32_t merId, int32_t id) const;
    float ScriptGetSkillAimDistance() const; // negative when no target was found
    float ScriptGetAngelOfAimToSelf(int32_t merId) const;
    void ScriptGetOwenrActiveSkillOp();
    void ScriptDisableCollisionWithWall();
    void ScriptSetRedOutLineMaterial();
    void ScriptRecordGameblerPointHitCount(int32_t point);
    void ScriptAdsorbSummonObj(int32_t nMoveTrailId);

private:
    struct Scripts; // what they can order, each with its operation
    std::span<const NamedSkillAction> NamedActions() const override;
    void OnSkillFreqTick(uint32_t uDeltaTimeMS) override;

    Obj_Summoned& Unit() const;
    Obj_Tribe* OwnerTribe() const;
    int32_t CreateSummonObj(int32_t nSummonBaseAttrId);
    Obj_Character* FindTarget(bool bEnemy, MyFactor findRange, bool ignoreCanNotAimByAI);

    // Named actions of the unit and its owner.
    void ActivateObstacle();
    void Disappear();
    void OwnerObjDisappear();
    void AddImpactToLiftOwner(int32_t nImpactId);
    void StopImpactOnLiftOwner(int32_t nImpactId);
    void OwnerPlayAnim(int32_t nAnimId);
    void CreateLineEffect(int32_t effectId);
    void UnableLineEffect() {}
    void OwnerOverCDById(int32_t nskillId);
    void SetObjTickEnable(bool enable);
    void ChangeAttrForOwner(int32_t nAttrId, int32_t nValue, bool bIsPercent);
    void StopImpactById(int32_t nImpactId);
    void OpenOwnCameraShake(int32_t shakeId);
    void OpenCameraShakeByMerId(int32_t shakeId, int32_t merId);
    void OpenCameraShakeWithRange(int32_t shakeId, int32_t range); // world units
    void AddApperceRange(int32_t range);                           // hundredths of a world unit
    void SetInGrassMaterial();
    void SetNormalMaterial();

    // Of its flight and aim.
    void Lift();
    void StartMoveTrail(int32_t nMoveTrailId, bool bIsNeedCalculateTarget, bool bIsNeedColliderAlongTerrain,
                        int32_t nTargetObjId);
    void StartMoveTrailToOwner(int32_t nMoveTrailId, bool bIsNeedColliderAlongTerrain);
    void StartTraceAI(MyFactor /*pursueRange*/, MyFactor /*pursueSpeed*/, int32_t /*internalTickTime*/,
                      int32_t /*pursueTime*/, int32_t /*idleTime*/) {}
    void StopTraceAI() {}
    void FindTargetToAssignSkillDir(bool bEnemy, MyFactor findRange, bool ignoreCanNotAimByAI);
    void FaceToRandomDir();
    void SetRandomDirAndDistance(MyFactor fMinDistance, MyFactor fMaxDistance);
    void SetRandomDistance(MyFactor fMinDistance, MyFactor fMaxDistance);
    void SetPosAndScaleWithTribeObj(int32_t nMerObjID, MyFactor fNormalScale);
    void ChangeSkillDir(MyFactor angle);
    void SetOnGround();
    void OnBindTransToTargetObjPoint(int32_t nTargetObjId, int32_t nTargetModelPointId, float fPosX,
                                     float fPosY, float fPosZ, float fRotX, float fRotY, float fRotZ,
                                     float fScale);

    // Of what it summons itself.
    void CreateSummonObjAtCurPos(int32_t nSummonBaseAttrId) { CreateSummonObj(nSummonBaseAttrId); }
    void CreateSummonObjInRange(int32_t nSummonBaseAttrId, int32_t nCount, MyFactor fMinRange,
                                MyFactor fMaxRange);
    void CreateSummonObjWithArrange(int32_t nSummonBaseAttrId, int32_t count, int32_t interval);
    void DisappearSummonObj();
    void CreateResHeapObj(int32_t nHeapResBaseId);
    void CreateGrassObj(int32_t nGrassBaseId);
    void ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId);
    void UnSummonSummonedObj();
    void BreakChildSumBind();

    SkillActionTriggerControl m_TriggerControl;
};

} // namespace client
