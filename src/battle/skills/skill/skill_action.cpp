/*
 * Drives one use of a skill through its statuses and tells the script, found by its table name,
 * about each step. Scripts answer with orders by name: PushEventWith looks the name up in the list
 * that the derived class supplies and puts the bound action in the time event pool, which
 * OnSkillTick advances. Status, target cache, operating data and elapsed time are shared by all
 * these steps, so where a step clears them relative to its script event decides what the script
 * can still read or order. Alloc must come first, then Init, which sets the sender that later
 * steps use unchecked.
 */
#include "battle/skills/skill/skill_action.h"

#include "battle/flow/scene_logic_manager.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/skill/own_skill_data.h"
#include "core/log_util.h"
#include "core/pooled_tool.h"
#include "event/event_define.h"

#include <algorithm>

namespace client {

// One that was made ahead and never used still has its events.
SkillAction::~SkillAction() {
    PooledTool::Release(m_TimeEventPool);
}

// The pool is made only if there is none yet, and orders left in an existing one are dropped
// before the object is used.
void SkillAction::Alloc() {
    Pooled::Alloc();
    if (!m_TimeEventPool)
        m_TimeEventPool = PooledTool::Create<TimeEventPool<int32_t>>();
    CleanUp();
}

void SkillAction::OnRelease() {
    // The pointer is emptied before the pool is released, so CleanUp and PushEventWith, which test
    // it, do nothing from here on. OnSkillTick does not test it and may only run between Alloc and
    // this point.
    std::exchange(m_TimeEventPool, nullptr)->Release();
    Pooled::OnRelease();
}

void SkillAction::Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) {
    CleanUpSkillCacheData(true, false);
    m_SkillId = nSkillId;
    m_SenderObj = obj;
    m_SkillIndex = nSkillIndex;
    switch (nSkillIndex) {
    case SkillIndex::SI_MAIN_WEAPON:
        m_nSumSlotType = SummonSlotType::SKILL_MAIN_WEAPON;
        break;
    case SkillIndex::SI_SUB_WEAPON:
        m_nSumSlotType = SummonSlotType::SKILL_SUB_WEAPON;
        break;
    case SkillIndex::SI_DODGE:
        m_nSumSlotType = SummonSlotType::SKILL_DODGE;
        break;
    case SkillIndex::SI_SOCIAL:
        m_nSumSlotType = SummonSlotType::SKILL_SOCIAL;
        break;
    case SkillIndex::SI_TAUNT:
        m_nSumSlotType = SummonSlotType::SKILL_TAUNT;
        break;
    // Other indexes leave the slot type as it was, which by default is the main weapon's.
    default:
        break;
    }
    // The lookup uses the slot type, so it has to follow the switch. Without a tribe or data for
    // the slot the card id is left alone.
    const Obj_Tribe* tribe = obj->GetOwnerTribeObj();
    if (const OwnSkillData* data = tribe ? tribe->GetSkillDataBySlotType(m_nSumSlotType) : nullptr)
        m_nTalentCardId = data->TalentCardId();
}

// Copies both sides, so a later change of the sender's side does not show here until this is
// called again.
void SkillAction::TakeSideOfSender() {
    m_nForceType = m_SenderObj->GetForceType();
    m_nTeamType = m_SenderObj->GetTeamType();
}

void SkillAction::ReadState(StateReader& reader) const {
    reader.Read<SkillActionState>(*this);
}

bool SkillAction::IsSkillAttackType() const {
    return m_SkillIndex == SkillIndex::SI_MAIN_WEAPON || m_SkillIndex == SkillIndex::SI_SUB_WEAPON;
}

// With a minimum of 500, an elapsed 499 fails and 500 passes. The elapsed time is not cleared by a
// normal end, so until the next cleanup it still tells how long the last use ran.
bool SkillAction::IsSkillActivateEnoughTime(int32_t nMinSkillActivateTimeMS) const {
    return nMinSkillActivateTimeMS < 0 ||
           std::cmp_greater_equal(m_uAccumulatorTickTime, nMinSkillActivateTimeMS);
}

void SkillAction::CleanUp() {
    if (m_TimeEventPool)
        m_TimeEventPool->RecycleAllActionEvents();
}

// Pending orders, elapsed time and activation position go in any case; the flags decide only about
// the targets and the operating data.
void SkillAction::CleanUpSkillCacheData(bool bCleanUpTargetDic, bool bCleanUpSkillData) {
    CleanUp();
    if (bCleanUpTargetDic)
        m_SkillCalTargetDic.Clear();
    if (bCleanUpSkillData)
        m_OperateSkillData.CleanUp();
    m_uAccumulatorTickTime = 0;
    m_ActivateSkillPos = MyInt3::zero;
}

// Preparing again while prepared changes the stage alone: the first operating data stays and the
// script hears nothing.
void SkillAction::OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) {
    m_CurSkillStage = skillStage;
    if (IsSkillPrepare())
        return;
    m_CurSkillStatus = SkillStatus::STATUS_PREPARE;
    m_OperateSkillData = nSkillData;
    SendToScript(CLEventDefine::Skill_OnSkillPrepare);
}

// Activating an active skill only repeats the script event; its time, data, position and pending
// orders carry on.
void SkillAction::OnSkillActivate(const OperateSkillData& nSkillData) {
    if (!IsSkillActivate()) {
        const OperateSkillData data = nSkillData; // which may be this skill's own
        m_CurSkillStatus = SkillStatus::STATUS_ACTIVATE;
        m_bIsRecordHitCount = false; // the last use may have been broken
        // Drops what was ordered during preparation but keeps the targets found then. It must come
        // before the script event, or it would drop the orders made in answer to it, and before
        // the next two lines, whose values it would wipe.
        CleanUpSkillCacheData(false, true);
        m_OperateSkillData = data;
        m_ActivateSkillPos = m_SenderObj->Position();
    }
    SendToScript(CLEventDefine::Skill_OnSkillActivate);
}

// The pool advances in any status, so orders made while preparing, or left after a normal end,
// still come due.
void SkillAction::OnSkillTick(uint32_t uDeltaTimeMS) {
    try {
        m_TimeEventPool->Tick(uDeltaTimeMS);
    } catch (const std::exception& error) { // ends the order, not everybody's turn
        LogUtil::ErrorLog("an order of {0} failed: {1}", m_strLuaScriptName, error.what());
    }
    // An order just carried out may have released or ended the skill, so both are asked again.
    if (!IsValid() || !IsSkillActivate())
        return;
    m_uAccumulatorTickTime += uDeltaTimeMS;
    // The limit itself still counts as active: with 1000 and turns of 100, the tenth turn reaches
    // 1000 and goes on, the eleventh ends it at 1100. The test for -1 comes first because -1 is
    // less than any elapsed time.
    if (m_nSkillContinueTime != -1 && std::cmp_less(m_nSkillContinueTime, m_uAccumulatorTickTime))
        OnSkillUnactivate();
    // This also runs in the turn that ended the skill, as long as the object is still valid.
    if (IsValid())
        OnSkillFreqTick(uDeltaTimeMS);
}

// Unlike the two breaks, a normal end leaves pending orders in the pool, so effects set for later
// can still happen.
void SkillAction::OnSkillUnactivate() {
    m_CurSkillStatus = SkillStatus::STATUS_UNACTIVATE;
    SendToScript(CLEventDefine::Skill_OnSkillUnactivate);
    m_bIsRecordHitCount = false;
    if (auto* npc = ObjCast<Obj_Npc>(m_SenderObj))
        npc->NotifyAISkillEnd(m_SkillId);
    // Cleared after the script event, so the script can still use the targets while it handles the
    // end.
    m_SkillCalTargetDic.Clear();
    const auto* summoned = ObjCast<Obj_Summoned>(m_SenderObj);
    // Such a skill goes back to prepared instead of inactive, so the default OnCheckCanPrepare
    // refuses it and it can be activated again directly.
    if ((summoned && summoned->SkillOverRelease()) || !IsResetSkillStage())
        m_CurSkillStatus = SkillStatus::STATUS_PREPARE;
}

void SkillAction::OnSkillPrepareBreak(bool /*isDrop*/) {
    m_CurSkillStatus = SkillStatus::STATUS_UNACTIVATE;
    // Cleaning before the event lets orders that the script makes in answer survive. The operating
    // data is kept.
    CleanUpSkillCacheData(true, false);
    SendToScript(CLEventDefine::Skill_OnSkillPrepareBreak);
}

void SkillAction::OnSkillActivateBreak() {
    m_CurSkillStatus = SkillStatus::STATUS_UNACTIVATE;
    SendToScript(CLEventDefine::Skill_OnSkillActivateBreak);
    // Here the script hears first, while data, targets and position are still there; delayed
    // orders it makes in answer are dropped with the rest.
    CleanUpSkillCacheData(true, true);
}

void SkillAction::OnSkillMoveTrailOver(int32_t nMoveTrailId) {
    SendToScript(CLEventDefine::Skill_OnSkillMoveTrailOver, nMoveTrailId);
}

void SkillAction::OnSkillByTriggerTerrain() {
    SendToScript(CLEventDefine::Skill_OnSkillByTriggerTerrain);
}

void SkillAction::OnSkillByTriggerWall() {
    SendToScript(CLEventDefine::Skill_OnSkillByTriggerWall);
}

void SkillAction::OnSkillByTriggerObjMer(int32_t mercenaryObjID) {
    SendToScript(CLEventDefine::Skill_OnSkillByTriggerObjMer, mercenaryObjID);
}

void SkillAction::OnSkillByTriggerObjMerList(const std::vector<int32_t>& merIdList) {
    SendToScript(CLEventDefine::Skill_OnSkillByTriggerObjMerList, merIdList);
}

void SkillAction::OnSkillByTriggerObjNpc(int32_t npcObjId, int32_t npcTableID) {
    SendToScript(CLEventDefine::Skill_OnSkillByTriggerObjNpc, npcObjId, npcTableID);
}

void SkillAction::OnSkillByTriggerObjSum(int32_t summondObjID, int32_t summondTableID) {
    SendToScript(CLEventDefine::Skill_OnSkillByTriggerObjSum, summondObjID, summondTableID);
}

void SkillAction::OnSkillByImpactFadeOut(int32_t impactId) {
    SendToScript(CLEventDefine::Skill_OnSkillByImpactFadeOut, impactId);
}

// Without a pool the order is dropped silently; an unknown name is logged and dropped. If a name
// were listed twice, the first entry would win.
void SkillAction::PushEventWith(uint32_t nDelayTime, std::string_view eventKey, const Params& params) {
    if (!m_TimeEventPool)
        return;
    const auto actions = NamedActions();
    const auto action = std::find_if(actions.begin(), actions.end(),
                                     [&](const NamedSkillAction& each) { return each.name == eventKey; });
    if (action == actions.end()) {
        LogUtil::ErrorLog("skill pushEvent failed for not contains key {0}", eventKey);
        return;
    }
    // Spreads the fixed array into separate arguments, so the pool gets the full count of values
    // however few were ordered.
    std::apply(
        [&](auto... each) {
            m_TimeEventPool->PushEvent(SceneLogicManager::DelayOf(nDelayTime), 1, -1, action->bind(*this),
                                       each...);
        },
        params);
}

} // namespace client
