/*
 * Lets a single mercenary carry out a skill, adding its AI, animation and summoned objects to the
 * steps of the base class. The overridden steps do their own part and call the base step, which
 * changes the status and tells the script. Scripts::MEMBERS is the one list of what a script can
 * order: NamedActions offers it to PushEvent for lookup by name, and Expose offers it to the
 * scripts. The operations work on the sender and on the slot type that Init settled.
 */
#include "battle/skills/skill/skill_action_mercenary.h"

#include "battle/ai/ai_logic_mercenary.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/skill/skill_script_action.h"

namespace client {

void SkillAction_Mercenary::Init(Obj_Character* obj, SkillIndex nSkillIndex, int32_t nSkillId) {
    SkillAction::Init(obj, nSkillIndex, nSkillId);
    // Reads the sender, so it must follow the base Init that sets it.
    TakeSideOfSender();
    OnSkillStart();
}

// The cast is not checked and the pointer is dereferenced at once, so Init must have run, and with
// a mercenary.
Obj_Mercenary& SkillAction_Mercenary::Mercenary() const {
    return *static_cast<Obj_Mercenary*>(m_SenderObj); // only mercenaries have such skills
}

void SkillAction_Mercenary::OnSkillPrepare(const OperateSkillData& nSkillData, SkillStage skillStage) {
    Mercenary().GetAIMercenary()->TriggerAbsorbedNorSkillAI();
    SkillAction::OnSkillPrepare(nSkillData, skillStage);
    // Runs even if the skill was prepared already, because the base step then returns early
    // without telling its caller.
    PrepareSummonedObjs();
}

void SkillAction_Mercenary::OnSkillActivate(const OperateSkillData& nSkillData) {
    // The side may have changed since Init. It is taken before the base step sends the script
    // event, so that orders done at once use the current one.
    TakeSideOfSender();
    Mercenary().GetAIMercenary()->TriggerAbsorbedAI();
    SkillAction::OnSkillActivate(nSkillData);
}

void SkillAction_Mercenary::OnSkillPrepareBreak(bool isDrop) {
    // Done before the base step tells the script, so an animation that the script starts in answer
    // is not undone.
    ReturnToBand();
    SkillAction::OnSkillPrepareBreak(isDrop);
}

void SkillAction_Mercenary::OnSkillActivateBreak() {
    ReturnToBand();
    SkillAction::OnSkillActivateBreak();
}

// Shared by both breaks. A normal end gives up the animation too, but leaves the AI alone.
void SkillAction_Mercenary::ReturnToBand() {
    SkillControlAnim(false);
    Mercenary().GetAIMercenary()->TriggerAbsorbedAI();
}

void SkillAction_Mercenary::OnSkillUnactivate() {
    SkillControlAnim(false);
    SkillAction::OnSkillUnactivate();
}

// Uses the operating data of the current use, which the base step stores before the script hears
// of the activation. The delegate reports back to OnSkillMoveTrailOver, which passes the trail's
// id to the script.
void SkillAction_Mercenary::StartMoveTrail(int32_t nMoveTrailId) {
    Mercenary().StartMoveTrail(nMoveTrailId, m_OperateSkillData, false, MoveOverDelegate());
}

// The tribe receives it, for this one mercenary.
void SkillAction_Mercenary::AddImpactToSelf(int32_t nImpactId) {
    // This hides the base method of the same name, which is not virtual: a call through a
    // SkillAction reference reaches the base one instead.
    ImpactInfo info = ImpactInfo::Create(nImpactId, m_SenderObj, m_SkillId, m_nTalentCardId, 0, true);
    info.MercenryIdList().push_back(Mercenary().ObjID());
    // A mercenary without an owner has nobody to receive the impact, and the order does nothing.
    if (Obj_Tribe* tribe = Mercenary().OwnerPlayer())
        tribe->ReceiveImpact(info, true);
}

void SkillAction_Mercenary::ActivateImpactCollider() {
    Mercenary().EnableCollision();
}

// A count of zero or less creates nothing. The objects are tied to this skill's slot, which is how
// UnSummonObj names them later.
void SkillAction_Mercenary::CreateSummonObj(int32_t nSummonBaseAttrId, int32_t nCount) {
    for (int32_t i = 0; i < nCount; ++i)
        CombatUtil::CreateBindSummoned(nSummonBaseAttrId, ObjOwner::Of(Mercenary()), m_nSumSlotType);
}

void SkillAction_Mercenary::UnSummonObj() {
    Mercenary().RemoveSummonedObj(true, UnsummonType::UT_LUA, m_nSumSlotType, false);
}

// Scripts choose three of the four settings; the first one, isUseCounted, is fixed to true for
// mercenaries.
void SkillAction_Mercenary::ActivateSummonObjSkill(bool bCalculateRandomPosInCircle, bool bCalculateTargetId,
                                                   bool bChangeSkillDir) {
    LaunchSummonedObjs(true, bCalculateRandomPosInCircle, bCalculateTargetId, bChangeSkillDir);
}

// Corpse first, then death. The skill's own status is not touched here.
void SkillAction_Mercenary::Disappear() {
    Obj_Mercenary& mercenary = Mercenary();
    mercenary.OnCorpse();
    mercenary.OnDie();
}

namespace {

// Scripts leave out bIsAll, and false is filled in at its place. The values travel by position, so
// they must keep the order of the method's parameters: impact 7 on object 42 at stage 1 goes as 7,
// 42, 0, 1.
void AddImpactToTarget(SkillAction_Mercenary& action, uint32_t nDelayTime, int32_t nImpactId, int32_t nObjID,
                       int32_t stage) {
    action.PushEvent(nDelayTime, "AddImpactWithoutCalculateTarget", nImpactId, nObjID, false, stage);
}

} // namespace

struct SkillAction_Mercenary::Scripts {
    using C = SkillAction_Mercenary;

    // The quoted names are what PushEvent looks for, letter by letter, so odd spellings have to
    // match those in the orders. AddImpactWithoutCalculateTarget goes through the helper above
    // because its script form has one value less.
    static constexpr SkillScriptMember MEMBERS[] = {
        SKILL_ACTION(C, ScriptCleanUpEvents, "CleanUpActionEvent", CleanUpActionEvent),
        SKILL_ACTION(C, ScriptSkillControlAnim, "SkillControlAnim", SkillControlAnim),
        SKILL_ACTION(C, ScriptPlayAnim, "PlayAnim", PlayAnim),
        SKILL_ACTION(C, ScriptStopAnim, "StopAnim", StopAnim),
        SKILL_ACTION(C, ScriptSetBaseAnimIdGroup, "SetBaseAnimIdGroup", SetBaseAnimIdGroup),
        SKILL_ACTION(C, ScriptPlayEffect, "PlayEffect", PlayEffect),
        SKILL_ACTION(C, ScriptStopEffect, "StopEffect", StopEffect),
        SKILL_ACTION(C, ScriptPlaySound, "PlaySound", PlaySound),
        SKILL_ACTION(C, ScriptStopSound, "StopSound", StopSound),
        SKILL_ACTION(C, ScriptFaceToSkillDir, "FaceToSkillDir", FaceToSkillDir),
        SKILL_ACTION(C, ScriptStartMoveTrail, "StartMoveTrail", StartMoveTrail),
        SKILL_ACTION(C, ScriptStopMoveTrail, "StopMoveTrail", StopMoveTrail),
        SKILL_ACTION(C, ScriptChangeModel, "ChangeModel", ChangeModel),
        SKILL_ACTION(C, ScriptAddImapctWithCalculateTarget, "AddImapctWithCalculateTarget",
                     AddImapctWithCalculateTarget),
        SKILL_ACTION_BY(C, ScriptAddImpactWithoutCalculateTarget, "AddImpactWithoutCalculateTarget",
                        AddImpactWithoutCalculateTarget, &AddImpactToTarget),
        SKILL_ACTION(C, ScriptAddImpactToSelf, "AddImpactToSelf", AddImpactToSelf),
        SKILL_ACTION(C, ScriptMerActivateImpactCollider, "ActivateImpactCollider", ActivateImpactCollider),
        SKILL_ACTION(C, ScriptCreateSummonObj, "CreateSummonObj", CreateSummonObj),
        SKILL_ACTION(C, ScriptUnSummonObj, "UnSummonObj", UnSummonObj),
        SKILL_ACTION(C, ScriptActivateSummonObjSkill, "ActivateSummonObjSkill", ActivateSummonObjSkill),
        SKILL_ACTION(C, ScriptSkillControlSumObjAnim, "SkillControlSumObjAnim", SkillControlSumObjAnim),
        SKILL_ACTION(C, ScriptPlaySumObjAnim, "PlaySumObjAnimation", PlaySumObjAnimation),
        SKILL_ACTION(C, ScriptPlaySumObjBaseAnim, "PlaySumObjBaseAnimation", PlaySumObjBaseAnimation),
        SKILL_ACTION(C, ScriptDisappear, "Disappear", Disappear),

        {SCRIPT_METHOD(C, ScriptCheckIsFriendWithMainPlayer)},
    };
};

std::span<const NamedSkillAction> SkillAction_Mercenary::NamedActions() const {
    // Static, so that the returned span still points at living entries after the return.
    static constexpr auto actions = NamedActionsOf(Scripts::MEMBERS);
    return actions;
}

void SkillAction_Mercenary::Expose() {
    static constexpr auto members = ScriptMembersOf(Scripts::MEMBERS);
    // The qualification is needed: inside the class the plain name finds this member, not the
    // function of the namespace.
    client::Expose<SkillAction_Mercenary, SkillAction>("Game.Logic.Skill.SkillAction_Mercenary", members);
}

} // namespace client
