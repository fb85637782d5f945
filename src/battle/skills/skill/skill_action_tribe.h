#pragma once

#include "battle/skills/skill/skill_action.h"

#include <string>

namespace client {

struct Tab_SkillTribeBase;
struct Tab_SkillTribeStage;

struct TribeSkillState {
    const Tab_SkillTribeBase* m_TabSkillTribeBase = nullptr;
    const Tab_SkillTribeStage* m_TabSkillTribeStage = nullptr; // of the current stage
    int32_t m_nFindSumObjId = -1;                              // the summoned object that it could pick up
    OrderedMap<std::string, int32_t> m_CacheLuaDefineIntValue; // what the script keeps from use to use

    STATE_MEMBERS(m_TabSkillTribeBase, m_TabSkillTribeStage, m_nFindSumObjId, m_CacheLuaDefineIntValue)
};

struct TribeSkillView {
    bool m_bIsOnPreShow = false;
    bool m_bIsUseOnPreShow = false; // and not only the aim
    OperateSkillData m_CurPreShowOSData;
};

// A skill in one of a tribe's slots. It moves the whole band, and its summoned objects do the harm.
//
// The main player's skills are also previewed: what the player does shows at once and ends when the turn
// comes that really does it. A preview changes nothing but what is shown.
class SkillAction_Tribe final : public Pooled<TribeSkillView, Pooled<TribeSkillState, SkillAction>> {
public:
    static void Expose(); // to the scripts

    void Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) override;
    void ReadState(StateReader& reader) const override;

    void OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) override;
    void OnSkillActivate(const OperateSkillData& nSkillData) override;
    void OnSkillPrepareBreak(bool isDrop) override;
    void OnSkillActivateBreak() override;
    void OnSkillUnactivate() override;

    void OnPreShowPrepare(const OperateSkillData& nSkillData);
    void OnPreShowActivate(const OperateSkillData& nSkillData);
    void OnPreShowBreak() override; // also drops what other skills' previews still had to show
    bool IsOnPreShow() const { return m_bIsOnPreShow; }
    bool IsUseOnPreShow() const { return m_bIsUseOnPreShow; }
    void TakeBackPreShow(); // the battle refuses it: who has begun returns to what he did
    bool IsMainPlayer() const;

    const Tab_SkillTribeBase* TabSkillTribeBase() const { return m_TabSkillTribeBase; }
    const Tab_SkillTribeStage* TabSkillTribeStage() const { return m_TabSkillTribeStage; }
    int32_t FindSumObjId() const { return m_nFindSumObjId; }
    void SetFindSumObjId(int32_t objId) { m_nFindSumObjId = objId; }

    // Questions of scripts, answered at once.
    bool ScriptCheckIsMerCountEnough(int32_t nCount) const;
    bool ScriptCheckIsMerCountEqual(int32_t nCount) const;
    bool ScriptCanFindSummonObj();
    int32_t ScriptGetTagEffectId(int32_t tag) const;
    bool ScriptHadImpact(int32_t impactId) const;
    float ScriptGetParamValue(int32_t index) const;
    bool ScriptSubResNum(int32_t resId, int32_t num);
    void ScriptSetUserDefineIntValue(const std::string& key, int32_t value);
    int32_t ScriptGetUserDefineIntValue(const std::string& key) const; // -1 for a key that was never set

private:
    struct Scripts; // what they can order, each with its operation
    std::span<const NamedSkillAction> NamedActions() const override;

    Obj_Tribe& Tribe() const;
    void UpdateSkillStageInfo(SkillStage skillStage);
    void UnSummonAllSummonedObj(UnsummonType uType, bool isDrop);
    void EndUse(UnsummonType uType, bool isDrop);

    // Named actions of the tribe and its band.
    void SetBaseAnimIdGroup(int32_t nStandAnimId, int32_t nRunAnimId);
    void StopMove();
    void SkillControlAnim(bool isControl);
    void PlayAnim(int32_t nAnimId, bool bForce);
    void ResetMoveAnim();
    void PlayEffect(int32_t nEffectId, bool bIsAllMerPlay);
    void PlayTagEffect(int32_t tag, int32_t nEffectId);
    void PlayDistanceSound(int32_t nSoundId, float nDistance);
    void DisableObstacle() {}
    void EnableObstacle() {}
    void Sprint(int32_t nSprintSpeed, int32_t nSprintTime);
    void StartMoveTrail(int32_t nMoveTrailId);
    void TriggerStartSkillCD();
    void OpenCameraShake(int32_t shakeId);
    void CloseCameraShake();
    void SendTeamMessage(int32_t textId, int32_t soundId, int32_t duration);
    void ShowEmotion(int32_t emotionId);

    // Of its mercenaries.
    void FaceToSkillDir(bool bIsAll);
    void MersFaceToTribeForward();
    void MersFaceToOneTargetPos();
    void MersFaceBackToOneTargetPos(MyFactor fBackDistance);
    void MersFaceToRandomTargetID();
    void MersFaceToCloseTargetID();
    void MersFaceToRandomTargetPos();
    void MersFaceToCenterPos();
    void MersFaceWithAI();
    void MersMoveShapeLine(MyFactor fUnitDistance);
    void MersChangeToShapeNormal();
    void PrepareMercenarySkill(int32_t nMerSkillIndex, int32_t nCount);
    void ActivateAllMercenarySkill();
    void UseOneRandomMercenarySkill(bool bIsCalculateRandomTargetPos, int32_t nMerSkillIndex);
    void CastOneMercenary(int32_t trailId, int32_t animId);
    OperateSkillData DataFor(const Obj_Mercenary& mercenary, int32_t skillId,
                             bool bIsCalculateRandomTargetPos, bool bChangeSkillDir) const;

    // Of its summoned objects.
    void CreateSummonObj(int32_t nSummonBaseAttrId, int32_t nCount, bool bIsAllMerSummon, bool bIsArrange,
                         float interval);
    void ResetSummonObjPostion();
    void PickupSummonObj();
    void LuaDiscardSummonObj();
    void ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId,
                                bool bIsDelSummonedIdList);

    // Of previews.
    void BeginPreShow(const OperateSkillData& nSkillData, std::string_view eventName);
    void PreShowSkillControlAnim(bool isControl);
    void PreShowPlayAnim(int32_t nAnimId) { PlayAnim(nAnimId, false); }
    void PreShowSetAnimSpeed(float speedParam);
    void PreShowStartMoveTrail(int32_t nMoveTrailId);
    void PreShowCreateAndBindSumObj(int32_t nBaseAttrId);
    void PreShowDestroySumObj(int32_t nBaseAttrId);
    void PreShowDisableMove(bool isDisabled);
};

} // namespace client
