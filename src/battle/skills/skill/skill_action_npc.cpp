/*
 * Runs the skills of NPCs: Init takes duration, script and target limits from the skill's table
 * row, and the overridden steps refresh the side or free the animation around the base steps. A
 * script's orders reach the private operations through Scripts::MEMBERS, which serves both the
 * lookup by name and the exposure to scripts. Most operations pass on to the NPC or to CombatUtil,
 * adding the slot type that ties created objects to this skill. An order may release the NPC
 * itself, so callers have to check validity afterwards.
 */
#include "battle/skills/skill/skill_action_npc.h"

#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_logic_npc.h"
#include "battle/skills/skill/skill_orders.h"
#include "battle/skills/skill/skill_script_action.h"
#include "battle/world/obj_helper.h"
#include "config/tables/tab_skill_npc.h"
#include "config/tables/table_manager.h"

namespace client {

void SkillAction_Npc::Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) {
    SkillAction::Init(obj, nSkillIndex, nSkillId);
    // Without a row these fields keep what they held. By default that is no script name, no target
    // type and a duration of 0, which ends the skill in the first turn that adds time.
    if (const Tab_SkillNpc* row = TableManager::GetSkillNpcByID(nSkillId, 0)) {
        m_nSkillContinueTime = row->SkillContinueTime;
        // The name is held as a view, not a copy, so the row's text must outlast the skill.
        m_strLuaScriptName = row->FileName;
        m_TargetForceType = static_cast<TargetType>(row->TargetType);
        m_MaxCalcTribeCount = row->MaxCalculateTribeCount;
        m_MaxCalcMerCount = row->MaxCalculateMerCount;
    }
    // Needs the sender set by the base Init. The status is then put to inactive, whatever it was
    // before.
    TakeSideOfSender();
    OnSkillStart();
}

// An unchecked cast: Init must have been given an NPC before anything here is called.
Obj_Npc& SkillAction_Npc::Npc() const {
    return *static_cast<Obj_Npc*>(m_SenderObj); // only NPCs have such skills
}

void SkillAction_Npc::OnSkillActivate(const OperateSkillData& nSkillData) {
    // Taken anew for each activation and before the script event, so an NPC that changed sides
    // since Init acts for its present one.
    TakeSideOfSender();
    SkillAction::OnSkillActivate(nSkillData);
}

void SkillAction_Npc::OnSkillPrepareBreak(bool isDrop) {
    // Freed before the base step, whose script event may start a new animation that has to stay.
    // The other two ways of ending keep the same order.
    FreeAnimation();
    SkillAction::OnSkillPrepareBreak(isDrop);
}

void SkillAction_Npc::OnSkillActivateBreak() {
    FreeAnimation();
    SkillAction::OnSkillActivateBreak();
}

void SkillAction_Npc::OnSkillUnactivate() {
    FreeAnimation();
    SkillAction::OnSkillUnactivate();
}

// Gives up the skill's control of the animation first, then stops what is playing. Both breaks and
// the normal end come through here, so the NPC is not left under a finished skill's control.
void SkillAction_Npc::FreeAnimation() {
    SkillControlAnim(false);
    StopAnim();
}

// A question rather than an order: the script gets the answer at once and nothing enters the event
// pool.
int32_t SkillAction_Npc::GetAnimationTimeByType(int32_t nAnimType) const {
    return Npc().GetAnimationTimeByType(nAnimType);
}

// Concerns the objects of this skill's slot, the same slot that the creating operations pass on.
void SkillAction_Npc::DiscardSummonObj() {
    Npc().RemoveSummonedObj(true, UnsummonType::UT_LUA, m_nSumSlotType, false);
}

// While the NPC is held, its prepared objects are removed instead of launched. Otherwise they are
// launched with bChangeSkillDir fixed to true, a choice that mercenary scripts make themselves.
void SkillAction_Npc::ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId) {
    if (Npc().ObjSkillLogic()->IsHeld())
        DiscardSummonObj(); // its blow was under way
    else
        LaunchSummonedObjs(true, bCalculateRandomPosInCircle, bCalculateTargetId, true);
}

// The second parameter has no effect, but it keeps its place because ordered values are matched by
// position: without it the terrain flag would be read from the wrong one.
void SkillAction_Npc::StartMoveTrail(int32_t nMoveTrailId, bool /*bIsNeedCalculateTarget*/,
                                     bool bIsNeedColliderAlongTerrain) {
    Npc().StartMoveTrail(nMoveTrailId, m_OperateSkillData, bIsNeedColliderAlongTerrain, MoveOverDelegate());
}

// Creates one object per round and none for a count of zero or less.
void SkillAction_Npc::CreateSummonObj(int32_t nSummonBaseAttrId, int32_t nCount) {
    for (int32_t i = 0; i < nCount; ++i)
        CombatUtil::CreateBindSummoned(nSummonBaseAttrId, ObjOwner::Of(Npc()), m_nSumSlotType);
}

// The NPC's own id is passed as the owner of the new objects.
void SkillAction_Npc::CreateSummonObjInRange(int32_t nSummonBaseAttrId, int32_t nCount, MyFactor fMinRange,
                                             MyFactor fMaxRange) {
    CreateSummonedObjsInRange(nSummonBaseAttrId, nCount, fMinRange, fMaxRange, Npc().ObjID());
}

// Takes nine values, within the eleven that PushEvent allows. Fractions travel in thousandths, so
// a float range of 1.5 is sent as 1500. The three ids come before the three values, each from
// small to big, and the braces below rely on that order.
void SkillAction_Npc::CreateMixCoinInRange(int32_t nCount, int32_t nSmallId, int32_t nMiddleId,
                                           int32_t nBigId, int32_t nSmallValue, int32_t nMiddleValue,
                                           int32_t nBigValue, MyFactor fMinRange, MyFactor fMaxRange) {
    CombatUtil::CreateMixCoinInRange(Npc(), nCount,
                                     {nSmallId, nMiddleId, nBigId, nSmallValue, nMiddleValue, nBigValue},
                                     fMinRange, fMaxRange, m_nSumSlotType);
}

void SkillAction_Npc::Disappear() {
    // The sender may be gone after this, so nothing that uses it may follow. When the order comes
    // from the pool, OnSkillTick asks IsValid() before it goes on.
    Npc().Release();
}

void SkillAction_Npc::PlayTransprent(int32_t nChangeTime) {
    Npc().PlayTransparentChange(nChangeTime, true);
}

// Every tribe ahead, whatever its side.
void SkillAction_Npc::NpcAttackSector(MyFactor fRadius, MyFactor fAngle, int32_t impactId) {
    // The list is borrowed for this call, so nothing may keep a pointer to it. Neither the row's
    // target type nor its count limits are used in this search.
    Scratch<std::vector<Obj_Tribe*>> tribes;
    ObjHelper::GetTargetTribeInForwardSector(Npc().Position(), Npc().Forward(), fRadius, fAngle, false,
                                             *tribes);
    // Each tribe is checked just before its turn, since an impact on an earlier one may have
    // changed those after it. Each gets an ImpactInfo of its own, with -1 as talent card instead
    // of the skill's.
    for (Obj_Tribe* tribe : tribes)
        if (tribe->IsValid() && !tribe->IsDie() && !tribe->IsImmune())
            tribe->ReceiveImpact(ImpactInfo::Create(impactId, &Npc(), m_SkillId, -1, 0, false), true);
}

void SkillAction_Npc::SetVisible(bool bVisible) {
    Npc().SetBehaviourVisible(bVisible);
}

namespace {

// The script form takes no delay. Zero counts as none, so the action is done before this returns.
void RemoveCurSkillAction(SkillAction_Npc& action) {
    action.PushEvent(0, "RemoveCurSkillAction");
}

} // namespace

struct SkillAction_Npc::Scripts {
    using C = SkillAction_Npc;

    // Rows made with SKILL_ACTION_BY use a separate function as the script's form, where that
    // differs from the operation. The SCRIPT_EXTENSION rows add further forms of the coin orders
    // under the same script name. RemoveCurSkillAction needs its qualification, because the plain
    // name would find the member of the class.
    static constexpr SkillScriptMember MEMBERS[] = {
        SKILL_ACTION(C, ScriptCleanUpEvents, "CleanUpActionEvent", CleanUpActionEvent),
        SKILL_ACTION_BY(C, ScriptRemoveCurSkillAction, "RemoveCurSkillAction", RemoveCurSkillAction,
                        &client::RemoveCurSkillAction),
        SKILL_ACTION(C, ScriptSetBaseAnimIdGroup, "SetBaseAnimIdGroup", SetBaseAnimIdGroup),
        SKILL_ACTION(C, ScriptSkillControlAnim, "SkillControlAnim", SkillControlAnim),
        SKILL_ACTION(C, ScriptPlayAnim, "PlayAnim", PlayAnim),
        SKILL_ACTION(C, ScriptStopAnim, "StopAnim", StopAnim),
        SKILL_ACTION(C, ScriptPlayEffect, "PlayEffect", PlayEffect),
        SKILL_ACTION(C, ScriptStopEffect, "StopEffect", StopEffect),
        SKILL_ACTION(C, ScriptPlaySound, "PlaySound", PlaySound),
        SKILL_ACTION(C, ScriptStopSound, "StopSound", StopSound),
        SKILL_ACTION(C, ScriptSetOffsetPosByForward, "SetOffsetPosByForward", SetOffsetPosByForward),
        SKILL_ACTION(C, ScriptHeightOffset, "SetOffsetHeight", SetOffsetHeight),
        SKILL_ACTION(C, ScriptDiscardSummonObj, "DiscardSummonObj", DiscardSummonObj),
        SKILL_ACTION(C, ScriptActivateSummonObjSkill, "ActivateSummonObjSkill", ActivateSummonObjSkill),
        SKILL_ACTION(C, ScriptStartMoveTrail, "StartMoveTrail", StartMoveTrail),
        SKILL_ACTION(C, ScriptStopMoveTrail, "StopMoveTrail", StopMoveTrail),
        SKILL_ACTION(C, ScriptCreateSummonObj, "CreateSummonObj", CreateSummonObj),
        SKILL_ACTION(C, ScriptCreateSummonObjInRange, "CreateSummonObjInRange", CreateSummonObjInRange),
        SKILL_ACTION_BY(C, ScriptCreateMixCoin, "CreateMixCoin", CreateMixCoin, &SkillOrders::MixCoin),
        {SCRIPT_EXTENSION(C, ScriptCreateMixCoin, &SkillOrders::MixCoinOfIds)},
        {SCRIPT_EXTENSION(C, ScriptCreateMixCoin, &SkillOrders::MixCoinOfValues)},
        SKILL_ACTION_BY(C, ScriptCreateMixCoinInRange, "CreateMixCoinInRange", CreateMixCoinInRange,
                        &SkillOrders::MixCoinInRange),
        {SCRIPT_EXTENSION(C, ScriptCreateMixCoinInRange, &SkillOrders::MixCoinOfIdsInRange)},
        {SCRIPT_EXTENSION(C, ScriptCreateMixCoinInRange, &SkillOrders::MixCoinOfValuesInRange)},
        SKILL_ACTION(C, ScriptAddImapctWithCalculateTarget, "AddImapctWithCalculateTarget",
                     AddImapctWithCalculateTarget),
        SKILL_ACTION(C, ScriptAddImpactWithoutCalculateTarget, "AddImpactWithoutCalculateTarget",
                     AddImpactWithoutCalculateTarget),
        SKILL_ACTION(C, ScriptFaceToSkillDir, "FaceToSkillDir", FaceToSkillDir),
        SKILL_ACTION(C, ScriptChangeModel, "ChangeModel", ChangeModel),
        SKILL_ACTION(C, ScriptDisappear, "Disappear", Disappear),
        SKILL_ACTION(C, ScriptPlayTransparent, "PlayTransprent", PlayTransprent),
        SKILL_ACTION(C, ScriptNpcAttackSector, "NpcAttackSector", NpcAttackSector),
        SKILL_ACTION_BY(C, ScriptDisableSkillMove, "DisableSkillMove", DisableSkillMove,
                        &SkillOrders::DisableSkillMove),
        SKILL_ACTION(C, ScriptEnableSkillMove, "EnableSkillMove", EnableSkillMove),
        SKILL_ACTION(C, ScriptSetVisible, "SetVisible", SetVisible),

        {SCRIPT_METHOD(C, ScriptCheckIsFriendWithMainPlayer)},
        {SCRIPT_METHOD(C, GetAnimationTimeByType)},
    };
};

std::span<const NamedSkillAction> SkillAction_Npc::NamedActions() const {
    // The list is fixed at compile time and static, so an order costs only the search through it,
    // and the span stays good after the return.
    static constexpr auto actions = NamedActionsOf(Scripts::MEMBERS);
    return actions;
}

void SkillAction_Npc::Expose() {
    // Built from the same rows as the named actions, so one new row serves both the script's
    // method and the name it orders.
    static constexpr auto members = ScriptMembersOf(Scripts::MEMBERS);
    client::Expose<SkillAction_Npc, SkillAction>("Game.Logic.Skill.SkillAction_Npc", members);
}

} // namespace client
