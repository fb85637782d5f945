#pragma once

#include "battle/battle_types.h"
#include "battle/skills/skill/operate_skill_data.h"
#include "battle/skills/skill/skill_target_data.h"
#include "core/define/obj_type.h"
#include "core/define/team_type.h"
#include "event/game_event_dispatch.h"
#include "event/time_event_pool.h"

namespace client {

class AttrValue;

struct SkillActionState {
    int32_t m_SkillId = -1;
    std::string_view m_strLuaScriptName; // in the skill's row
    SkillIndex m_SkillIndex = SkillIndex::INVALID;
    Obj_Character* m_SenderObj = nullptr;     // whose skill it is; lasts longer than the skill
    TeamType m_nTeamType = TeamType::INVALID; // the sender's when it last used the skill
    SummonSlotType m_nSumSlotType = SummonSlotType::SKILL_MAIN_WEAPON;
    int32_t m_nTalentCardId = -1;                               // which the skill came from
    TargetType m_TargetForceType = static_cast<TargetType>(-1); // whom it hits; nobody
    int32_t m_MaxCalcTribeCount = -1;                           // no limit, as in the next
    int32_t m_MaxCalcMerCount = -1;
    int32_t m_nSkillContinueTime = 0; // -1 for one that only ends when something ends it

    SkillStatus m_CurSkillStatus = SkillStatus::STATUS_UNACTIVATE;
    SkillStage m_CurSkillStage = SkillStage::STAGE_ZERO;
    OperateSkillData m_OperateSkillData;
    MyInt3 m_ActivateSkillPos;
    uint32_t m_uAccumulatorTickTime = 0; // since it became active
    uint32_t m_uSkillFreqTickTime = 0;
    SkillTargetDic m_SkillCalTargetDic;
    std::vector<int32_t> m_AddImpactTargets; // who received an impact, in turn
    bool m_bIsRecordHitCount = false;        // a hit on a single target was counted in this use
    int32_t m_nHitCount = 0;
    bool m_bEventBreakSkill = false;
    bool m_bIsEnableRemove = false;

    STATE_MEMBERS(m_SkillId, m_strLuaScriptName, m_SkillIndex, m_SenderObj, m_nTeamType, m_nSumSlotType,
                  m_nTalentCardId, m_TargetForceType, m_MaxCalcTribeCount, m_MaxCalcMerCount,
                  m_nSkillContinueTime, m_CurSkillStatus, m_CurSkillStage, m_OperateSkillData,
                  m_ActivateSkillPos, m_uAccumulatorTickTime, m_uSkillFreqTickTime, m_SkillCalTargetDic,
                  m_AddImpactTargets, m_bIsRecordHitCount, m_nHitCount, m_bEventBreakSkill, m_bIsEnableRemove)
};

struct SkillActionView {
    ForceType m_nForceType = ForceType::NEUTRAL; // as m_nTeamType
};

// The integers with which named actions travel.
using SkillActionParams = std::span<const int32_t, TIME_EVENT_PARAMS>;

// What a skill's script can order by name; skill_script_action.h shows how they are described.
struct NamedSkillAction {
    std::string_view name;
    TimeEventAction<int32_t> (*bind)(SkillAction& action);
};

// One skill of one character: it is prepared (aimed), becomes active and ends. What it does meanwhile is up
// to its script, which hears of each step and orders named actions, at once or later. Scripts may end the
// skill, or its sender, in the middle of anything: look at IsValid() after each call that can reach them.
class SkillAction : public Pooled<SkillActionView, Pooled<SkillActionState>> {
public:
    ~SkillAction() override;
    void Alloc() override;
    virtual void Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId);
    virtual void ReadState(StateReader& reader) const;

    const Obj_Character* Sender() const { return m_SenderObj; }
    int32_t SkillId() const { return m_SkillId; }
    int32_t TalentCardId() const { return m_nTalentCardId; }
    OperateSkillData GetOperateSkillData() const { return m_OperateSkillData; }
    MyInt3 ActivateSkillPos() const { return m_ActivateSkillPos; }
    SkillStatus CurSkillStatus() const { return m_CurSkillStatus; }
    bool IsEnableRemove() const { return m_bIsEnableRemove; }
    bool EventBreakSkill() const { return m_bEventBreakSkill; } // whether an event ended it last
    void SetEventBreakSkill(bool isByEvent) { m_bEventBreakSkill = isByEvent; }
    void SetSkillContinueTime(int32_t nTime) { m_nSkillContinueTime = nTime; }

    SkillIndex GetSkillIndex() const { return m_SkillIndex; }
    int32_t GetSkillStage() const { return static_cast<int32_t>(m_CurSkillStage); }
    bool IsSkillDodgeType() const { return m_SkillIndex == SkillIndex::SI_DODGE; }
    bool IsSkillAttackType() const;
    bool IsTauntType() const { return m_SkillIndex == SkillIndex::SI_TAUNT; }
    bool IsSkillActivate() const { return m_CurSkillStatus == SkillStatus::STATUS_ACTIVATE; }
    bool IsSkillPrepare() const { return m_CurSkillStatus == SkillStatus::STATUS_PREPARE; }
    bool IsSkillUnactive() const { return m_CurSkillStatus == SkillStatus::STATUS_UNACTIVATE; }
    uint32_t GetHaveActivatedTime() const { return m_uAccumulatorTickTime; }
    bool IsSkillActivateEnoughTime(int32_t nMinSkillActivateTimeMS) const; // yes for negative times

    // The steps of a use.
    virtual bool OnCheckCanPrepare() const { return !IsSkillPrepare(); }
    virtual bool OnCheckCanActivate(const OperateSkillData&) const { return true; }
    void OnSkillStart() { m_CurSkillStatus = SkillStatus::STATUS_UNACTIVATE; }
    virtual void OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage);
    virtual void OnSkillActivate(const OperateSkillData& nSkillData);
    virtual void OnSkillTick(uint32_t uDeltaTimeMS);
    virtual void OnSkillLateTick(uint32_t) {}
    virtual void OnSkillPrepareBreak(bool isDrop);
    virtual void OnSkillActivateBreak();
    virtual void OnSkillUnactivate();
    virtual void OnPreShowBreak() {}
    virtual bool IsResetSkillStage() const { return true; } // whether it is over when it ends
    void CleanUp();                                         // drops what is ordered for later

    // What the skill's script hears of.
    void OnSkillMoveTrailOver(int32_t nMoveTrailId);
    void OnSkillByTriggerTerrain();
    void OnSkillByTriggerWall();
    void OnSkillByTriggerObjMer(int32_t mercenaryObjID);
    void OnSkillByTriggerObjMerList(const std::vector<int32_t>& merIdList);
    void OnSkillByTriggerObjNpc(int32_t npcObjId, int32_t npcTableID);
    void OnSkillByTriggerObjSum(int32_t summondObjID, int32_t summondTableID);
    void OnSkillByImpactFadeOut(int32_t impactId);

    // Orders a named action with up to eleven values. Short delays, in milliseconds, count as none: then it
    // is done before this returns.
    template <typename... P>
    void PushEvent(uint32_t nDelayTime, std::string_view eventKey, P... params) {
        Params all = TimeEvent<int32_t>::NoParams();
        size_t count = 0;
        ((all[count++] = GetConvertIntParam(params)), ...);
        PushEventWith(nDelayTime, eventKey, all);
    }

    // Values as they travel: fractions in thousandths.
    static constexpr int32_t GetConvertIntParam(int32_t param) { return param; }
    static constexpr int32_t GetConvertIntParam(bool boolParam) { return boolParam ? 1 : 0; }
    static constexpr int32_t GetConvertIntParam(float floatParam) {
        return PortableMath::TruncateToInt(floatParam * 1000.0f);
    }
    static constexpr bool GetInvertBoolParam(int32_t intParam) { return intParam == 1; }
    static constexpr float GetInvertFloatParam(int32_t intParam) {
        return static_cast<float>(intParam) * 0.001f;
    }
    static constexpr MyFactor GetInvertFactorParam(int32_t intParam) { return {intParam, 1000}; }

protected:
    void OnRelease() override;
    virtual std::span<const NamedSkillAction> NamedActions() const = 0;
    virtual void OnSkillFreqTick(uint32_t uDeltaTimeMS) { m_uSkillFreqTickTime += uDeltaTimeMS; }

    template <typename... P>
    void SendToScript(std::string_view eventName, const P&... params) {
        GameEventDispatch::DispatchEventToLWithLuaTabName(m_strLuaScriptName, eventName, this, params...);
    }
    MyAction<int32_t> MoveOverDelegate() {
        return MyAction<int32_t>::Of<&SkillAction::OnSkillMoveTrailOver>(this);
    }
    void TakeSideOfSender();
    void CalculateTargets(int32_t targetObjType);                // into m_SkillCalTargetDic
    static AttrValue AttrOf(const Obj_Tribe* tribe, int32_t id); // zero without a tribe

    // Named actions that several kinds of skills have. They concern the sender alone.
    void CleanUpActionEvent() { CleanUp(); }
    void CleanUpTargetDicCache() { m_SkillCalTargetDic.Clear(); }
    void AddImpactWithoutCalculateTarget(int32_t nImpactId, int32_t nObjID, bool bIsAll, int32_t stage);
    void AddImapctWithCalculateTarget(int32_t nImapactId, bool bIsCalBigRange, int32_t stage,
                                      int32_t targetObjType);
    void AddImpactToSelf(int32_t nImpactId);
    void SetBaseAnimIdGroup(int32_t nStandAnimId, int32_t nRunAnimId);
    void SkillControlAnim(bool isControl);
    void PlayAnim(int32_t nAnimId);
    void StopAnim();
    void PlayEffect(int32_t nEffectId);
    void StopEffect(int32_t nEffectId);
    void PlaySound(int32_t nSoundId);
    void StopSound(int32_t nSoundId);
    void ChangeModel(int32_t nObjModelID);
    void FaceToSkillDir();
    void SetOffsetPosByForward(MyFactor fDistance);
    void SetOffsetHeight(MyFactor fHeight);
    void StopMoveTrail();
    void EnableSkillMove();
    void DisableSkillMove();
    void SkillControlSumObjAnim(bool isControl);
    void PlaySumObjAnimation(int32_t animId);
    void PlaySumObjBaseAnimation() {}

    // The sender's summoned objects of the skill's slot.
    void PrepareSummonedObjs();
    void LaunchSummonedObjs(bool isUseCounted, bool bCalculateRandomPosInCircle, bool bCalculateTargetId,
                            bool bChangeSkillDir);
    void CreateMixCoin(int32_t nCount, int32_t nSmallId, int32_t nMiddleId, int32_t nBigId,
                       int32_t nSmallValue, int32_t nMiddleValue, int32_t nBigValue); // around the sender
    void CreateSummonedObjsInRange(int32_t nSummonBaseAttrId, int32_t nCount, MyFactor fMinRange,
                                   MyFactor fMaxRange, int32_t ownerObjId);

public:
    // Questions of scripts, answered at once.
    bool ScriptCheckIsFriendWithMainPlayer() const;
    bool ScriptCheckIsOwn() const;
    int32_t ScriptGetOwnTribeId() const; // the kind of tribe, 0 for none
    int32_t ScriptGetTribeAttr(int32_t id) const;
    float ScriptGetFloatTribeAttr(int32_t id) const;
    bool ScriptIsTribePercenteAttr(int32_t id) const;

private:
    using Params = TimeEvent<int32_t>::Params;
    void PushEventWith(uint32_t nDelayTime, std::string_view eventKey, const Params& params);
    void CleanUpSkillCacheData(bool bCleanUpTargetDic, bool bCleanUpSkillData);
    void ApplyImpact(Obj_Character& target, const ImpactInfo& info);
    void CountHits(int32_t count);
    bool IsMainPlayerOfType(TargetType type) const;

    TimeEventPool<int32_t>* m_TimeEventPool = nullptr; // owned
};

} // namespace client
