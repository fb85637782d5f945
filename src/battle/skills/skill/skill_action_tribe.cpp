/*
 * Takes a tribe's skill from preparation through use to its end, and carries out what scripts ask
 * of the tribe meanwhile. Init and OnSkillPrepare load the table rows that set the skill's limits,
 * and activation prepares first if nothing has been summoned yet. The two breaks and
 * OnSkillUnactivate end mercenary skills first and then share EndUse, which removes summoned
 * objects and gives back movement and animation. Many orders act on the tribe and then repeat the
 * same step for its mercenaries.
 */
#include "battle/skills/skill/skill_action_tribe.h"

#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/mercenary_walk.h"
#include "battle/skills/skill/skill_logic_mercenary.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/obj_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

void SkillAction_Tribe::Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) {
    SkillAction::Init(obj, nSkillIndex, nSkillId);
    m_TabSkillTribeBase = TableManager::GetSkillTribeBaseByID(nSkillId, 0);
    if (m_TabSkillTribeBase) {
        m_strLuaScriptName = m_TabSkillTribeBase->FileName;
        m_TargetForceType = static_cast<TargetType>(m_TabSkillTribeBase->TargetType);
    }
    // Has to follow the lookup above, because the stage's id comes from the base row. Without that
    // row the script name and target type stay as they were.
    UpdateSkillStageInfo(m_CurSkillStage);
    TakeSideOfSender();
    OnSkillStart();
}

void SkillAction_Tribe::ReadState(StateReader& reader) const {
    SkillAction::ReadState(reader);
    // Only TribeSkillState is added to the base's part; the preview fields of TribeSkillView are
    // left out.
    reader.Read<TribeSkillState>(*this);
}

Obj_Tribe& SkillAction_Tribe::Tribe() const {
    return *static_cast<Obj_Tribe*>(m_SenderObj); // only tribes have such skills
}

// A stage without a row keeps the limits of the one before.
void SkillAction_Tribe::UpdateSkillStageInfo(SkillStage skillStage) {
    m_CurSkillStage = skillStage;
    const int32_t stageId =
        m_TabSkillTribeBase ? m_TabSkillTribeBase->GetSkillExStagebyIndex(GetSkillStage()) : -1;
    m_TabSkillTribeStage = TableManager::GetSkillTribeStageByID(stageId, 0);
    // The row pointer is already null here although time and counts keep their old values, so
    // ScriptGetParamValue answers 0 for such a stage.
    if (!m_TabSkillTribeStage)
        return;
    m_nSkillContinueTime = m_TabSkillTribeStage->SkillContinueTime;
    m_MaxCalcTribeCount = m_TabSkillTribeStage->MaxCalculateTribeCount;
    m_MaxCalcMerCount = m_TabSkillTribeStage->MaxCalculateMerCount;
}

void SkillAction_Tribe::OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) {
    // Comes before the base's preparation, so that this already works with the new stage's time
    // and counts.
    UpdateSkillStageInfo(skillStage);
    SkillAction::OnSkillPrepare(nSkillData, skillStage);
}

void SkillAction_Tribe::OnSkillActivate(const OperateSkillData& nSkillData) {
    const OperateSkillData data = nSkillData; // which may be this skill's own
    OnPreShowBreak();
    // How far a skill was charged counts only for what it has summoned by then.
    if (Tribe().GetSummonedObjList(m_nSumSlotType).empty())
        OnSkillPrepare(data, SkillStage::STAGE_ZERO);
    TakeSideOfSender();
    // The rate is read at activation and handed over before the base activates, so the objects
    // have it by then. The list is fetched again because OnSkillPrepare may have filled it since
    // the check above.
    const MyFactor rate = Tribe().GetAttrValue(AttrType::DAMAGEREDOUBLE, AttrDataType::TOTAL).FactorValue();
    for (Obj_Summoned* summoned : Tribe().GetSummonedObjList(m_nSumSlotType))
        summoned->SetDamageRedoubleRate(rate);
    SkillAction::OnSkillActivate(data);
}

void SkillAction_Tribe::OnSkillPrepareBreak(bool isDrop) {
    OnPreShowBreak();
    for (Obj_Mercenary* mercenary : TargetMercenaries(Tribe()))
        if (SkillLogic_Mercenary* skills = mercenary->ObjSkillLogic())
            skills->TryBreakPrepareSkill(SkillBreakType::TYPE_SKILL, -1);
    EndUse(UnsummonType::UT_BREAK_SKILL_PREPARE, isDrop);
    // On a campsite the mercenaries keep their formation; OnSkillActivateBreak has no such
    // exception.
    if (!Tribe().IsOnCampsite())
        MersChangeToShapeNormal();
    SkillAction::OnSkillPrepareBreak(false);
}

void SkillAction_Tribe::OnSkillActivateBreak() {
    OnPreShowBreak();
    for (Obj_Mercenary* mercenary : TargetMercenaries(Tribe()))
        if (SkillLogic_Mercenary* skills = mercenary->ObjSkillLogic())
            skills->TryBreakActivateSkill(SkillBreakType::TYPE_SKILL, -1);
    EndUse(UnsummonType::UT_BREAK_SKILL_ACTIVATE, true);
    MersChangeToShapeNormal();
    StopMoveTrail();
    SkillAction::OnSkillActivateBreak();
}

void SkillAction_Tribe::OnSkillUnactivate() {
    OnPreShowBreak();
    // Either phase may be running when a skill is taken away, so both kinds of break are tried on
    // each mercenary that passes the checks.
    for (Obj_Mercenary* mercenary : MercenaryWalk(Tribe(), &Obj_Mercenary::IsOnValidSkillState)) {
        SkillLogic_Mercenary* skills = mercenary->ObjSkillLogic();
        if (!skills || !mercenary->IsOnValidCalTargetState())
            continue;
        skills->TryBreakPrepareSkill(SkillBreakType::TYPE_SKILL, -1);
        skills->TryBreakActivateSkill(SkillBreakType::TYPE_SKILL, -1);
    }
    EndUse(UnsummonType::UT_BREAK_SKILL_PREPARE, true);
    StopMoveTrail();
    SkillAction::OnSkillUnactivate();
}

void SkillAction_Tribe::EndUse(UnsummonType uType, bool isDrop) {
    // A break caused by an event overrides the caller's reason: with m_bEventBreakSkill set, even
    // UT_BREAK_SKILL_PREPARE is reported as UT_EVENT_BREAK_SKILL.
    UnSummonAllSummonedObj(m_bEventBreakSkill ? UnsummonType::UT_EVENT_BREAK_SKILL : uType, isDrop);
    EnableSkillMove();
    // Skill control is given up before ResetMoveAnim, so the reset meets characters that are no
    // longer marked as controlled.
    SkillControlAnim(false);
    ResetMoveAnim();
}

void SkillAction_Tribe::UnSummonAllSummonedObj(UnsummonType uType, bool isDrop) {
    // The tribe clears this skill's slot, but its mercenaries clear SKILL_MAIN_WEAPON whatever
    // that slot is.
    Tribe().RemoveSummonedObj(true, uType, m_nSumSlotType, isDrop);
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->RemoveSummonedObj(true, uType, SummonSlotType::SKILL_MAIN_WEAPON, isDrop);
}

bool SkillAction_Tribe::ScriptCheckIsMerCountEnough(int32_t nCount) const {
    return Tribe().GetValidCalTargetMercenaryCount() >= nCount;
}

bool SkillAction_Tribe::ScriptCheckIsMerCountEqual(int32_t nCount) const {
    return Tribe().GetValidCalTargetMercenaryCount() == nCount;
}

bool SkillAction_Tribe::ScriptCanFindSummonObj() {
    const Obj_Summoned* found = ObjHelper::FindSceneSummoned(Tribe().Position(), Tribe().Radius());
    // A miss stores -1, so an object found earlier is forgotten.
    m_nFindSumObjId = found ? found->ObjID() : -1;
    return found != nullptr;
}

int32_t SkillAction_Tribe::ScriptGetTagEffectId(int32_t tag) const {
    return Tribe().GetTagEffectId(tag);
}

bool SkillAction_Tribe::ScriptHadImpact(int32_t impactId) const {
    return Tribe().HasImpact(impactId, false);
}

float SkillAction_Tribe::ScriptGetParamValue(int32_t index) const {
    return m_TabSkillTribeStage ? m_TabSkillTribeStage->GetParamValuebyIndex(index) : 0;
}

bool SkillAction_Tribe::ScriptSubResNum(int32_t resId, int32_t num) {
    // Checked before anything is taken, so a refusal changes nothing: with 5 in stock, asking for
    // 5 succeeds and asking for 6 fails.
    if (Tribe().IsDie() || Tribe().GetSceneItemResNumById(resId) < num)
        return false;
    Tribe().ChangeSceneItemResNum(resId, -num, ChangeSceneItemSource::Skill);
    return true;
}

void SkillAction_Tribe::ScriptSetUserDefineIntValue(const std::string& key, int32_t value) {
    m_CacheLuaDefineIntValue[key] = value;
}

int32_t SkillAction_Tribe::ScriptGetUserDefineIntValue(const std::string& key) const {
    const int32_t* value = m_CacheLuaDefineIntValue.Find(key);
    return value ? *value : -1;
}

void SkillAction_Tribe::SetBaseAnimIdGroup(int32_t nStandAnimId, int32_t nRunAnimId) {
    Tribe().SetBaseAnimIDGroup(nStandAnimId, nRunAnimId);
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->SetBaseAnimIDGroup(nStandAnimId, nRunAnimId);
}

void SkillAction_Tribe::StopMove() {
    Tribe().StopMove();
}

void SkillAction_Tribe::SkillControlAnim(bool isControl) {
    Tribe().SetAnimSkillCtrl(isControl);
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->SetAnimSkillCtrl(isControl);
}

void SkillAction_Tribe::PlayAnim(int32_t nAnimId, bool bForce) {
    Tribe().PlayAnimation(nAnimId);
    // bForce drops the state check for mercenaries; the tribe itself plays the animation either
    // way.
    for (Obj_Mercenary* mercenary :
         MercenaryWalk(Tribe(), bForce ? nullptr : &Obj_Mercenary::IsOnValidTribeCtrledState))
        mercenary->PlayAnimation(nAnimId);
}

void SkillAction_Tribe::ResetMoveAnim() {
    Tribe().ResetMoveAnim();
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->ResetMoveAnim();
}

void SkillAction_Tribe::PlayEffect(int32_t nEffectId, bool bIsAllMerPlay) {
    // The effect plays on the tribe or on its mercenaries, not on both.
    if (!bIsAllMerPlay) {
        Tribe().PlayEffect(nEffectId);
        return;
    }
    for (Obj_Mercenary* mercenary : FollowingMercenaries(Tribe()))
        mercenary->PlayEffect(nEffectId);
}

void SkillAction_Tribe::PlayTagEffect(int32_t tag, int32_t nEffectId) {
    Tribe().PlayerTagEffect(tag, nEffectId);
}

void SkillAction_Tribe::PlayDistanceSound(int32_t nSoundId, float nDistance) {
    Tribe().PlayDistanceSound(nSoundId, MyFactor(nDistance));
}

void SkillAction_Tribe::Sprint(int32_t nSprintSpeed, int32_t nSprintTime) {
    // Dividing by 1000 treats the time as milliseconds: speed 4000 for 500 gives Forward() times
    // 2000.
    const MyInt3 offset = Tribe().Forward() * nSprintSpeed * nSprintTime / 1000.0f;
    Tribe().TweenMove(Tribe().Position() + offset, nSprintSpeed, nullptr);
}

void SkillAction_Tribe::StartMoveTrail(int32_t nMoveTrailId) {
    Tribe().StartMoveTrail(nMoveTrailId, m_OperateSkillData, true, MoveOverDelegate());
}

void SkillAction_Tribe::TriggerStartSkillCD() {
    Tribe().ObjSkillLogic()->StartSkillCD(m_SkillId);
}

void SkillAction_Tribe::OpenCameraShake(int32_t shakeId) {
    Tribe().TryOpenCameraShake(shakeId);
}

void SkillAction_Tribe::CloseCameraShake() {
    Tribe().TryCloseCameraShake();
}

void SkillAction_Tribe::SendTeamMessage(int32_t textId, int32_t soundId, int32_t duration) {
    Tribe().SendTeamMessage(textId, soundId, duration);
}

void SkillAction_Tribe::ShowEmotion(int32_t emotionId) {
    // Only queued here, under the tribe's id. The duration comes from the global settings, so
    // scripts choose the emotion but not how long it shows.
    CCEventDefine::UI_Emotion.Enqueue(
        {.ObjId = Tribe().ObjID(), .EmotionId = emotionId, .Duration = GlobalConfig::EmotionDuration()});
}

} // namespace client
