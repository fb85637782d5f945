#pragma once

#include "battle/objects/obj_character.h"
#include "battle/objects/tribe/attr_logic.h"
#include "battle/skills/skill/skill_define.h"
#include "core/define/tip_type.h"
#include "event/time_event_pool.h"

namespace client {

class ICollisionObject;
class OwnSkillData;
enum class MemoryCmdType : int32_t;
struct Tab_CommunicationCard;
struct Tab_ObjExp;
struct Tab_ObjTribeBaseAttr;
struct Tab_ObjTribeLvAttr;
struct Tab_SkillTribeStage;

// Who the tribe is and how far it has come.
struct TribeProgress {
    const Tab_ObjTribeBaseAttr* m_tribeBaseAttr = nullptr; // none when the table lacks it
    bool m_isAI = false;
    int32_t m_CurCoinNum = 0;
    MyFactor m_CurExp = MyFactor::zero; // within the level
    std::vector<int32_t> m_Clothes;
    int32_t m_nCampsiteConfigId = -1;
    int32_t m_nDodgeSkillId = -1;
    int32_t m_nTauntId = -1;
    int32_t m_nAIRuleId = -1;
    int32_t m_InitImpactId = -1;
    OrderedMap<int32_t, const Tab_CommunicationCard*> m_CommunicationCardDict; // social cards by index
    bool m_bIsBirthIdle = true;
    bool m_bIsFirstFrameTick = false; // the first turn is still to come
    bool m_bIsTopPlayer = false;
    MyInt3 m_LastMoveTimePos; // when the way was last reported
    TickTimeAccumulator m_MoveTTA;
    uint32_t m_RecordStandTime = 0; // milliseconds not reported yet

    STATE_MEMBERS(m_tribeBaseAttr, m_isAI, m_CurCoinNum, m_CurExp, m_Clothes, m_nCampsiteConfigId,
                  m_nDodgeSkillId, m_nTauntId, m_nAIRuleId, m_InitImpactId, m_CommunicationCardDict,
                  m_bIsBirthIdle, m_bIsFirstFrameTick, m_bIsTopPlayer, m_LastMoveTimePos, m_MoveTTA,
                  m_RecordStandTime)
};

// Deaths, kills, and what is kept for the next life.
struct TribeFate {
    bool m_bIsDieOver = false; // this life's death is done
    bool m_IsAutoRevive = false;
    bool m_bIsReviveOver = true;
    bool m_bIsEliminated = false;  // out of the battle for good
    int32_t m_nRefugeObjId = -1;   // which revives the tribe
    int32_t m_ContineDieCount = 0; // in a row; one more than it tells, as is the next
    int32_t m_ContineKillCount = 0;
    int32_t m_nKillerObjId = -1;
    int32_t m_nKillerNameId = -1;
    int32_t m_nKillerTechCardlId = -1;
    std::vector<int32_t> m_DeadImpactTabIdList;
    std::vector<int32_t> m_RecoverImpactTabIdList;
    int32_t m_nDeadMeatLimit = 0;
    int32_t m_nRedCount = 0;
    int32_t m_nYellowCount = 0;
    int32_t m_nDeadWeaponItemId = -1;

    bool m_bIsGhost = false;
    int32_t m_nGhostEffectId = -1;
    int32_t m_nGhostTime = 0; // milliseconds
    int32_t m_nGhostSunshineValue = 0;
    int32_t m_nGhostInSunshineTime = 0;

    STATE_MEMBERS(m_bIsDieOver, m_IsAutoRevive, m_bIsReviveOver, m_bIsEliminated, m_nRefugeObjId,
                  m_ContineDieCount, m_ContineKillCount, m_nKillerObjId, m_nKillerNameId,
                  m_nKillerTechCardlId, m_DeadImpactTabIdList, m_RecoverImpactTabIdList, m_nDeadMeatLimit,
                  m_nRedCount, m_nYellowCount, m_nDeadWeaponItemId, m_bIsGhost, m_nGhostEffectId,
                  m_nGhostTime, m_nGhostSunshineValue, m_nGhostInSunshineTime)
};

// The mercenaries and their places, which are offsets from the leader.
struct TribeBand {
    std::vector<int32_t> m_MercenaryIDList;      // as they joined
    std::vector<int32_t> m_LeaveMercenaryIDList; // left behind; they may return
    TribeShapeType m_CurShapeType = TribeShapeType::NORMAL;
    std::vector<MyInt3> m_CurMersPosList;
    MyFactor m_fMerRadius{-1, 1}; // half the distance between neighbours

    STATE_MEMBERS(m_MercenaryIDList, m_LeaveMercenaryIDList, m_CurShapeType, m_CurMersPosList, m_fMerRadius)
};

// Poison and sunshine. Times are milliseconds since the last gain or loss.
struct TribeAreas {
    bool m_bIsInPoison = false;
    int32_t m_nPoisonMaxValueCache = 0; // of the last turn
    int32_t m_nInScenePoisonTime = 0;
    int32_t m_nMerCountPoisonTime = 0;
    int32_t m_nMerCountPoisonSpeedMulti = 1;
    int32_t m_nCurFrameAddPoisonValue = 0; // in this turn, as is the next
    int32_t m_nCurFrameAddSunshineValue = 0;

    STATE_MEMBERS(m_bIsInPoison, m_nPoisonMaxValueCache, m_nInScenePoisonTime, m_nMerCountPoisonTime,
                  m_nMerCountPoisonSpeedMulti, m_nCurFrameAddPoisonValue, m_nCurFrameAddSunshineValue)
};

// What a death ends, besides the band.
struct TribeLife {
    int32_t m_nCurLv = 1;
    bool m_bCanAddContineDieCount = false;
    int32_t m_nTimeContineKillCount = 0; // in quick succession
    uint32_t m_uLastKillTick = 0;
    uint32_t m_uLastHarmTick = 0; // when it last hurt another band
    int32_t m_nCurPoisonValue = 0;
    int32_t m_nInPoisonTime = 0; // milliseconds since the last gain or loss, as are the next two
    int32_t m_nInSafeAreaTime = 0;
    int32_t m_nInSunshineTime = 0;
    int32_t m_nCurSunshineValue = 0;
    std::vector<int32_t> m_ResAreaIdList;
    std::vector<int32_t> m_ResAreaTypeList; // each once

    int32_t m_nHealFriendGraveObjId = -1;
    MyInt3 m_HealFriendGravePos;
    MyFactor m_fHealFriendGraveSafeRadius = MyFactor::zero; // the healer stays within it

    STATE_MEMBERS(m_nCurLv, m_bCanAddContineDieCount, m_nTimeContineKillCount, m_uLastKillTick,
                  m_uLastHarmTick, m_nCurPoisonValue, m_nInPoisonTime, m_nInSafeAreaTime, m_nInSunshineTime,
                  m_nCurSunshineValue, m_ResAreaIdList, m_ResAreaTypeList, m_nHealFriendGraveObjId,
                  m_HealFriendGravePos, m_fHealFriendGraveSafeRadius)
};

// Hiding in grass, and sensing others.
struct TribeSight {
    bool m_isInGrass = false;
    TickTimeAccumulator m_GrassTTA;
    bool m_bIsPosForwardDirtyForGrass = true; // since the last look at the grass
    bool m_bLastImmune = false;               // when the turn began
    TickTimeAccumulator m_ApperceiveTTA;
    std::vector<int32_t> m_ApperceiveSummondIdList; // summoned units that lend their senses
    std::vector<int32_t> m_ApperceiveTribeIdList;   // tribes that this one traces
    std::vector<int32_t> m_TraceMeTribeIdList;

    STATE_MEMBERS(m_isInGrass, m_GrassTTA, m_bIsPosForwardDirtyForGrass, m_bLastImmune, m_ApperceiveTTA,
                  m_ApperceiveSummondIdList, m_ApperceiveTribeIdList, m_TraceMeTribeIdList)
};

// What the tribe may do.
struct TribePermits {
    bool m_bIsEnableUseSkill = true;
    bool m_bIsDisableUseSkillExceptAtk = false; // only the weapons work
    bool m_bIsEnableCampsite = false;
    bool m_bIsEnableChangeTalentCard = true;

    STATE_MEMBERS(m_bIsEnableUseSkill, m_bIsDisableUseSkillExceptAtk, m_bIsEnableCampsite,
                  m_bIsEnableChangeTalentCard)
};

struct TribeState : TribeProgress, TribeFate, TribeBand, TribeLife, TribeAreas, TribeSight, TribePermits {};

struct TribeView {
    std::vector<int32_t> m_ApperceiveEnemyList; // enemies sensed; made anew each second
    int32_t showRingMeshTime = 0;               // milliseconds until the ring at the tribe's feet shows
    bool m_bIsOpenPublicChannel = false;        // of the voice chat, as is the next
    bool m_bIsSpeaking = false;
    bool m_bIsRefreshIndicatorPos = true;
};

// A player's tribe: a leader, which is this object, and its band of mercenaries. The band's number follows
// from the tribe's hit points, and without a band the tribe is dead. Then it may revive, wander as a ghost,
// or be eliminated.
//
// Each subject has a source of its own: obj_tribe_band.cpp and its like.
class Obj_Tribe : public Pooled<TribeView, Pooled<TribeState, Obj_Character>> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void LateInit() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override;
    void ReadState(StateReader& reader) const override;

    AttrLogic* ObjAttrLogic() const { return &m_objAttrLogic; } // always there
    // These are none before Init, and some of them after a death.
    SkillLogic_Tribe* ObjSkillLogic() const { return m_objSkillLogic; }
    TalentLogic* ObjTalentLogic() const { return m_objTalentLogic; }
    CampsiteLogic* ObjCampsiteLogic() const { return m_objCampsiteLogic; }
    MemoryLogic* ObjMemoryLogic() const { return m_objMemoryLogic; }

    bool IsMainPlayer() const { return m_ObjType == ObjType::OBJ_MAIN_PLAYER; }
    bool IsOwnOrFriend() const { return m_ForceType == ForceType::OWN || m_ForceType == ForceType::FRIEND; }
    // Receives the impact as if from nowhere, with all mercenaries that can be hit.
    void ReceiveOwnImpact(int32_t impactId);

    // Attributes.
    AttrValue GetAttrValue(AttrType id, AttrDataType type = AttrDataType::TOTAL) const {
        return m_objAttrLogic.GetAttrValue(id, type);
    }
    AttrValue SetAttrValue(AttrType id, int32_t value, AttrDataType type, bool isCalculation) {
        return m_objAttrLogic.SetAttrValue(id, value, type, isCalculation);
    }
    AttrValue SetAttrValue(AttrType id, MyFactor value, AttrDataType type, bool isCalculation) {
        return m_objAttrLogic.SetAttrValue(id, value, type, isCalculation);
    }
    AttrValue AddAttrValue(AttrType id, int32_t value, AttrDataType type, bool isCalculation) {
        return m_objAttrLogic.AddAttrValue(id, value, type, isCalculation);
    }
    AttrValue AddAttrValue(AttrType id, MyFactor value, AttrDataType type, bool isCalculation) {
        return m_objAttrLogic.AddAttrValue(id, value, type, isCalculation);
    }

    // Progress.
    const Tab_ObjTribeBaseAttr* ObjTribeBaseAttr() const { return m_tribeBaseAttr; }
    bool IsAI() const { return m_isAI; }
    void SetIsAI(bool isAI) { m_isAI = isAI; }
    int32_t CurCoinNum() const { return m_CurCoinNum; }
    void SetCurCoinNum(int32_t count) { m_CurCoinNum = count; }
    int32_t CurLv() const { return m_nCurLv; }
    void SetCurLv(int32_t level) { m_nCurLv = level; }
    MyFactor CurExp() const { return m_CurExp; }
    void SetCurExp(MyFactor exp) { m_CurExp = exp; }
    MyFactor CurExpPercent() const; // of what the next level needs
    int32_t GetLevelUpNeedExp(int32_t lv) const;
    static const Tab_ObjExp* GetObjExpTable(int32_t lv); // of this kind of battle, or none
    // Applies the level's attributes. The band gets room for `maxMerCount` red mercenaries, but a revived
    // tribe keeps the room it had, unless `isReset`.
    void UpdateTribeAttr(bool isReset, bool isRevive, int32_t maxMerCount, int32_t curMerCount, bool isClear);
    bool IsTopPlayer() const { return m_bIsTopPlayer; }
    void SetIsTopPlayer(bool isTop);
    const std::vector<int32_t>& Clothes() const { return m_Clothes; }
    int32_t CampsiteConfigId() const { return m_nCampsiteConfigId; }
    int32_t AIRuleId() const { return m_nAIRuleId; }
    bool IsBirthIdle() const { return m_bIsBirthIdle; }
    void SetIsBirthIdle(bool isIdle) { m_bIsBirthIdle = isIdle; }
    void TryEndRecordStandTime(); // reports how long the tribe stood
    bool IsOpenPublicChannel() const { return m_bIsOpenPublicChannel; }
    void SetIsOpenPublicChannel(bool isOpen) { m_bIsOpenPublicChannel = isOpen; }
    bool IsSpeaking() const { return m_bIsSpeaking; }
    void SetIsSpeaking(bool isSpeaking) { m_bIsSpeaking = isSpeaking; }

    // Death, revival, ghosts.
    bool OnDie() override; // once in each life
    bool OnRevive() override;
    virtual void OnBecameGhost();
    virtual void OnEliminated();
    virtual void OnGhostInSunshineArea(uint32_t uDeltaTimeMS);
    void KillSelf();
    void ReviveMe(); // a ghost
    bool IsAutoRevive() const { return m_IsAutoRevive; }
    void SetIsAutoRevive(bool isAuto) { m_IsAutoRevive = isAuto; }
    bool IsReviveOver() const { return m_bIsReviveOver; }
    void SetIsReviveOver(bool isOver) { m_bIsReviveOver = isOver; }
    bool IsEliminated() const { return m_bIsEliminated; }
    void SetIsEliminated(bool isEliminated);
    bool IsGhost() const { return m_bIsGhost; }
    void SetIsGhost(bool isGhost);
    float GhostRevivePercent() const; // from 0 to 1
    bool CanGhostRevive() const;
    int32_t GhostReviveRemainSec() const; // until the ghost is eliminated
    int32_t RefugeObjId() const { return m_nRefugeObjId; }
    void SetRefugeObjId(int32_t objId) { m_nRefugeObjId = objId; }
    bool IsInRefuge() const { return m_nRefugeObjId != -1; }
    bool IsDown() const { return IsDie() && !IsInRefuge() && !IsGhost(); } // only others can help him up
    void MoveToRefuge(MyInt3 pos);
    bool CanAddContineDieCount() const { return m_bCanAddContineDieCount; }
    void SetCanAddContineDieCount(bool canAdd) { m_bCanAddContineDieCount = canAdd; }
    int32_t ContineDieCount() const;
    void SetContineDieCount(int32_t count) { m_ContineDieCount = count; }
    int32_t ContineKillCount() const;
    void SetContineKillCount(int32_t count) { m_ContineKillCount = count; }
    int32_t TimeContineKillCount() const { return m_nTimeContineKillCount; }
    void KeepHarmTime();                         // it has just hurt another band
    int32_t PeacefulSeconds() const;             // since then, or since the battle opened
    void SetTimeContineKillCount(int32_t count); // at a kill; starts anew when the last one is too long ago
    int32_t KillerObjId() const { return m_nKillerObjId; }
    void SetKillerObjId(int32_t objId) { m_nKillerObjId = objId; }
    int32_t KillerNameId() const { return m_nKillerNameId; }
    void SetKillerNameId(int32_t nameId) { m_nKillerNameId = nameId; }
    int32_t KillerTechCardId() const { return m_nKillerTechCardlId; }
    void SetKillerTechCardId(int32_t cardId) { m_nKillerTechCardlId = cardId; }
    // Kept from the last life.
    const std::vector<int32_t>& DeadImpactTabIdList() const { return m_DeadImpactTabIdList; }
    int32_t DeadMeatLimit() const { return m_nDeadMeatLimit; }
    int32_t DeadWeaponItemId() const { return m_nDeadWeaponItemId; }
    int32_t RedCount() const { return m_nRedCount; }
    int32_t YellowCount() const { return m_nYellowCount; }

    // The band.
    const std::vector<int32_t>& MercenaryIDList() const { return m_MercenaryIDList; }
    const std::vector<int32_t>& LeaveMercenaryIDList() const { return m_LeaveMercenaryIDList; }
    int32_t GetCurRedMerUpperLimit() const { return m_objAttrLogic.GetTotal(AttrType::REDMERCOUNT); }
    int32_t GetCurYellowMerUpperLimit() const { return m_objAttrLogic.GetTotal(AttrType::MERCOUNTMAX); }
    int32_t GetMaxMercenryCount() const { return GetCurYellowMerUpperLimit() + GetCurRedMerUpperLimit(); }
    int32_t GetAliveMercenryCount() const { return m_objAttrLogic.MerCount(); }
    int32_t GetCurHpMerCount() const; // whole mercenaries' worth of hit points
    bool IsRedMerMaxCount() const;
    bool IsMercenaryFull() const;
    bool IsMercenaryEmpty() const { return GetValidCalTargetMercenaryCount() == 0; }
    int32_t GetValidCalTargetMercenaryCount() const; // that may be aimed at
    void GetValidCalTargetMercenaryIdList(std::vector<int32_t>& mercenaryIdList) const;
    Obj_Mercenary* GetFirstMer() const;
    void RefreshMercenaryList(); // forgets those that are gone
    void ChangeCurRedMer(int32_t num, bool mainTip);
    void ChangeCurYellowMer(int32_t num, bool mainTip);
    void AddPassiveMer(int32_t nCount, bool isAddTeam);
    void RemovePassiveMer(int32_t nCount, const HpChange& change);
    bool AddMercenary(int32_t objId);
    void RemoveMercenary(int32_t objId, bool bIsNeedDistributePos, bool isLeave);
    bool CanCreateMer() const;
    void ChangeCameraZoomByMerCount();
    void TriggerMersCampsiteAI();
    void TriggerMersAdjustAbsorbedAI();

    // The formation. Results are offsets from the leader.
    void ChangeMersPositionByOtherShape(TribeShapeType nShapeType, MyFactor fCloseMerRadius);
    void ChangeMersPositionByNormalShape();
    MyInt3 GetNewBornMerAbsorbedPosition();
    MyInt3 GetNewBornMerRandomAbsorbedPosition(MyFactor innerRadius, MyFactor outRadius);
    float GetFootCircleMinRadius() const override;

    // Movement.
    void SetIsMoving(bool isMoving) override;
    MyFactor GetAttrMoveSpeed() const override;
    void SetAttrMoveSpeed(MyFactor fSpeed) override;
    void ResetSpeed() override;
    void ReSetMoveBase();
    void UpdateMoveSpeed();
    void UpdateSpeedWithMerCountCorner();
    void MoveTo(MyInt3 targetPos, const MyAction<>& myAction) override;
    void MoveTo(int32_t targetObjId, ObjType objType, const MyAction<>& myAction) override;
    void MoveToDirection(MyInt3 direction) override;
    void OnTweenMoveOver() override;

    // Poison, sunshine, resource areas.
    bool IsInPoison() const { return m_bIsInPoison; }
    void SetIsInPoison(bool isInPoison) { m_bIsInPoison = isInPoison; }
    int32_t CurPoisonValue() const { return m_nCurPoisonValue; }
    int32_t CurSunshineValue() const { return m_nCurSunshineValue; }
    int32_t MerCountPoisonSpeedMulti() const { return m_nMerCountPoisonSpeedMulti; }
    void OnEnterResArea(int32_t nObjId); // a building's
    void OnExitResArea(int32_t nObjId);
    bool IsInResArea(int32_t nObjId) const;
    bool IsInResAreaByType(int32_t nResAreaType) const;

    // Items and the campsite.
    void ChangeSceneItemResNum(int32_t nResId, int32_t nChangeNum, ChangeSceneItemSource source);
    void ChangeSceneItemResNum(const OrderedMap<int32_t, int32_t>& changeDic, ChangeSceneItemSource source);
    int32_t GetSceneItemResNumById(int32_t resId) const;
    virtual void AddMeatLimit(int32_t addValue, AttrDataType dataType);
    virtual void CutMeatLimit(int32_t cutValue, AttrDataType dataType);
    bool IsOnCampsite() const;
    bool IsCampsiteIdle() const;
    bool IsCampsiteDestroy() const;
    bool IsCampsiteRecoverResEnough() const;
    void BeginCampsite(bool isForce);
    void EndCampsite(bool bIsCheckBreakTime, bool bIsImpactTrigger);
    void CampsiteResConsume(CampsiteResBtnType type, int32_t tabId);

    // Reviving a friend at its grave, whose radius times `fFactor` the tribe then shouldn't leave.
    void SetHealFriendGrave(const Obj_Grave* objGrave, MyFactor fFactor);
    bool IsHealingFriend() const { return m_nHealFriendGraveObjId != -1; }
    bool IsLeftHealRadius() const;
    void MoveToHealTarget();

    // Sight.
    bool IsInGrass() const { return m_isInGrass; }
    void AddViewTime(int32_t nObjId, int32_t nViewTime); // that object sees this tribe for so long
    void AddTeamViewTime(TeamType teamType, int32_t nViewTime);
    bool CanSeeMe(const Obj* selfObj) const; // whether that object sees this tribe
    bool MainPlayerCanSeeMe() const;
    int32_t GetApperceiveRange() const; // hundredths of a world unit
    bool IsSensingAll() const;          // wherever they are, in tall grass, too
    const std::vector<int32_t>& ApperceiveEnemyList() const { return m_ApperceiveEnemyList; }
    bool CanApperceiveTribe(const Obj_Tribe* tribe, bool bCheckTeamMember) const;
    const std::vector<int32_t>& ApperceiveSummondIdList() const { return m_ApperceiveSummondIdList; }
    void AddApperceiveSummond(int32_t objId) { m_ApperceiveSummondIdList.push_back(objId); }
    void SetTracedBy(Obj_Tribe& tribe, bool isTraced); // that tribe senses this one wherever it is

    // Skills.
    bool IsEnableUseSkill() const { return m_bIsEnableUseSkill; }
    bool IsDisableUseSkillExceptAtk() const { return m_bIsDisableUseSkillExceptAtk; }
    void EnableUseSkill();
    virtual void DisableUseSkill();
    void DisableUseSkillExceptAtk() { m_bIsDisableUseSkillExceptAtk = true; }
    bool IsEnableCampsite() const { return m_bIsEnableCampsite; }
    void EnableCampsite() { m_bIsEnableCampsite = true; }
    void DisableCampsite();
    bool IsEnableChangeTalentCard() const { return m_bIsEnableChangeTalentCard; }
    void EnableChangeTalentCard() { m_bIsEnableChangeTalentCard = true; }
    void DisableChangeTalentCard() { m_bIsEnableChangeTalentCard = false; }

    // What can't be done yet is remembered and tried again, but counts as not done.
    virtual bool AimSkillTargetStart(SkillIndex skillIndex, MyInt3 skillDir);
    virtual void AimSkillTargetCancel(SkillIndex skillIndex, MyInt3 skillDir);
    virtual bool UseSkill(SkillIndex skillIndex, MyInt3 skillDir);
    void UseSocialSkill(int32_t nSkillId, int32_t communicationCardId);
    void UseTauntSkill();
    bool CheckCanActivateSkill(SkillIndex nSkillIndex, bool isNeedCheckPrepare) const;
    bool CanUseSocialSkill() const;
    bool CanUseTauntSkill() const;
    // False when the skill goes on and is in the way.
    bool TryBreakCurPrepareSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId);
    bool TryBreakCurActivateSkill(SkillBreakType nSkillBreakType, int32_t nNextSkillId);
    void ForceBreakCurSkill(bool isDrop, bool needBreakUI);
    void ResetAllSkill();
    void SwitchSkillDir(bool needChange, MyInt3 position);

    bool IsOnTauntSkill() const;
    bool IsOnWeaponIndex() const;
    bool CheckIsOnSkillCD(SkillIndex skillIndex) const;
    float GetSocialCDPercent() const;
    float GetTauntCDPercent() const;
    OwnSkillData* GetSkillDataBySlotType(SummonSlotType slotType) const;
    MyFactor GetSkillTotalFillingProgressByIndex(SkillIndex skillIndex) const;
    const Tab_SkillTribeStage* GetCurSkillStageById(int32_t skillId) const;
    int32_t GetSkillAutoSelectTargetObjId(SkillIndex skillIndex) const; // -1 for none
    MyFactor GetSkillAutoNormalAimRange(SkillIndex skillIndex) const;
    bool IsSkillAimForward(SkillIndex skillIndex) const;
    // Whether the skill reaches that place, and the distances: least, most and its own. The second form asks
    // for the weapon that is aimed or in use.
    bool CheckCanSkillCoverPos(SkillIndex skillIndex, MyInt3 targetPos, MyFactor& minDistance,
                               MyFactor& maxDistance, MyFactor& distance) const;
    bool CheckCanSkillCoverPos(bool isAimStatus, MyInt3 targetPos, MyFactor& minDistance,
                               MyFactor& maxDistance, MyFactor& distance) const;
    bool IsRefreshIndicatorPos() const { return m_bIsRefreshIndicatorPos; }
    void SetIsRefreshIndicatorPos(bool isRefreshed) { m_bIsRefreshIndicatorPos = isRefreshed; }

    // Weapons and carried units.
    void UpdateTalentInfo(const OrderedMap<int32_t, int32_t>& talentInfo);
    void PickWeapon(int32_t weaponBaseAttrId);
    int32_t DropRandomWeapon(); // the item's id, or -1
    void UpdateSkillDataBySkillId(SkillIndex skillIndex, int32_t skillId, int32_t talentCardId);
    void ArrageSummondsShape(MyFactor interval, const std::vector<int32_t>& sumList);
    Obj_Summoned* GetLiftSummoned(SummonSlotType slotType); // the first that came from the scene
    bool IsLiftSceneSummoned(SummonSlotType slotType) { return GetLiftSummoned(slotType) != nullptr; }
    int32_t GetWeaponRemainCount(SummonSlotType slotType);

    // Social cards.
    void UpdateSocialInfo(const OrderedMap<int32_t, int32_t>& cards); // their ids by index
    const Tab_CommunicationCard* GetCommunicationCardByIndex(int32_t nIndex) const;
    int32_t GetSocialSkillIdByIndex(int32_t nIndex) const; // -1 for none

    // The looks and animations of the whole band.
    void SetVisible(bool bVisible) override;
    void SetInGrassMaterial() override;
    void SetInvincibleMaterial() override;
    void SetNormalMaterial() override;
    void SetMaterialInitColor() override;
    void SetMaterialColor(float red, float green, float blue) override;
    void SetAnimSpeedWithParam(float speedParam) override;
    void CalculateAndSetAnimSpeed() override;
    void PauseAnim() override;
    void PlayAnimByResetSpeed() override;
    void TryOpenCameraShake(int32_t shakeId); // only for the local player, as is the next
    void TryCloseCameraShake();
    void SendTeamMessage(int32_t nTextId, int32_t nSoundId, int32_t duration);
    void PlayDistanceSound(int32_t nSoundId, MyFactor distance);

protected:
    void OnRelease() override;

    void LetAIPlay();
    void InitAttrLogic() override;
    void TickSkillLogic(uint32_t uDeltaTimeMS) override;
    void LateTickSkillLogic(uint32_t uDeltaTimeMS) override;
    void TickMovementLogic(uint32_t uDeltaTimeMS) override;
    void TickMoveTrailLogic(uint32_t uDeltaTimeMS) override;

    void OnEnterSafeArea() override;
    void OnExitSafeArea() override;
    void OnStayInSafeArea(uint32_t uDeltaTimeMS) override;
    void OnStayInPoisonArea(uint32_t uDeltaTimeMS) override;
    void OnEnterSunshineArea() override;
    void OnExitSunshineArea() override;
    void OnStayInSunshineArea(uint32_t uDeltaTimeMS) override;
    // With what the turn added to both; they cancel each other.
    virtual void OnPoisonSunshineValueChanged(int32_t poisonAddValue, int32_t sunshineAddValue);
    virtual bool OnSunshineAddItem(int32_t addCount, int32_t maxSunshineValue);

    int32_t SkillIdOf(SkillIndex skillIndex) const; // -1 for none

    mutable AttrLogic m_objAttrLogic{*this};
    SkillLogic_Tribe* m_objSkillLogic = nullptr; // owned, as are the next
    TalentLogic* m_objTalentLogic = nullptr;
    CampsiteLogic* m_objCampsiteLogic = nullptr;
    MemoryLogic* m_objMemoryLogic = nullptr;

private:
    static constexpr MyFactor CAMPSITE_RADIUS{3, 1};

    void InitClocks();
    void InitSkillLogic();
    void InitCampsiteLogic();
    void InitTalentLogic();
    void InitMemoryLogic();
    void OnBirthOut(std::span<const int32_t, TIME_EVENT_PARAMS>);
    void TickMoveLogic(uint32_t uDeltaTimeMS);
    void TickShowFootRingMesh(uint32_t uDeltaTimeMS);

    void KeepForRevive();
    void OnKillTribe();
    void EndLife();
    void TickGhost(uint32_t uDeltaTimeMS);

    static Obj_Mercenary* FindMer(int32_t objId);
    bool IsInBand(int32_t objId) const;
    void ChangeMerCapacity(AttrType type, int32_t num, bool isUpdated, bool mainTip,
                           const std::string& tipIcon);
    void TakeOutMer(Obj_Mercenary& mercenary, const HpChange& change);
    void FallOrRestore();
    void TickLeaveMerLogic();

    MyFactor CalculateAllMersFillingPos(MyFactor fMerRadius, int32_t nMerNum);
    void FillRing(MyFactor fRadius, MyFactor step, int32_t count, int32_t firstSide);
    MyFactor FillLine(MyFactor distance, int32_t count);
    void DistributePosToReadyAbsorbedMers();
    void RefillPlaces(MyFactor fMerRadius, int32_t count);
    void AdjustTribeScale();

    static int32_t CountIntervals(int32_t& time, uint32_t uDeltaTimeMS, int32_t interval);
    static void LogBadSunshineInterval(int32_t interval);
    void TickScenePoison(uint32_t uDeltaTimeMS);
    void OnPoisonDamage(int32_t damageCount, int32_t maxPoisonValue);
    int32_t PayWithMeat(int32_t damageCount);
    int32_t GetPlayerMeat() const;
    void TickMagnetLogic();
    void MagnetCallBack(ICollisionObject* objA, ICollisionObject* objB);
    void TickHealFriend();
    void CleanHealInfo();

    void TickGrass(uint32_t uDeltaTimeMS);
    void OnGrassChecked(int32_t lastGrassId);
    bool IsTargetInSameGrassEveryTeamMember(const Obj_Tribe& target) const;
    void TickApperceiveEnemy(uint32_t uDeltaTimeMS);
    void ApperceiveAround(MyInt3 position, int32_t range);

    MyFactor GetSpeedFromCorner() const;
    bool CanStartMove();
    bool TryLeaveForMove();
    void AddMemoryCmd(MemoryCmdType mcType, MyInt3 direction, SkillIndex index = SkillIndex::INVALID);
    void RemoveMemoryCmd(MemoryCmdType mcType);

    OwnSkillData* SkillDataOf(SkillIndex skillIndex) const;
    bool IsUnderWay(int32_t skillId) const;
    bool IsUsable(SkillIndex skillIndex) const;
    void ReportSkillUse(SkillIndex skillIndex);

    OrderedMap<int32_t, Obj_Tribe*> m_CacheTribeDict; // for the time of one call
};

} // namespace client
