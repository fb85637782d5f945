// What scripts can do with a summoned unit's skill.
#include "battle/skills/skill/skill_action_summoned.h"
#include "battle/skills/skill/skill_script_action.h"

namespace client {

namespace {

// Orders what no skill can do, which is logged.
void FilterMerTrigger(SkillAction_Summoned& action, uint32_t nDelayTime, bool isFilter) {
    // Goes through PushEvent with its delay, like an order that can be carried out. The table
    // below has no SKILL_ACTION row with this name, so the event has no operation there to run.
    // The flag still travels with it as the event's argument.
    action.PushEvent(nDelayTime, "SetFilterMerTrigger", isFilter);
}

// The empty body gives ScriptSetEffectBySkillIndicatorPos something to call: a script that uses it
// finds the member, and the call changes nothing.
void SetEffectBySkillIndicatorPos(SkillAction_Summoned&, uint32_t /*nDelayTime*/, int32_t /*effectId*/) {}

} // namespace

// Ties the names that scripts use to the code behind them. Being nested, it may name private
// members of SkillAction_Summoned, which a free table could not. It stands after the two functions
// above because its rows take their addresses, and before NamedActions and Expose because both
// read MEMBERS.
struct SkillAction_Summoned::Scripts {
    using C = SkillAction_Summoned;

    // SKILL_ACTION rows hold a script's name, an event name and the operation for that event;
    // ScriptHeightOffset, for example, leads to "SetOffsetHeight" and SetOffsetHeight. In these
    // rows the event name equals the operation's name, while the script's name may differ, as
    // ScriptUnSumonSumonedObj does. SCRIPT_EXTENSION rows use free functions that get the skill as
    // their first argument. SCRIPT_METHOD and SCRIPT_GETTER rows name a member alone, with no
    // event. Odd spellings are part of the names, so correcting one here means correcting its
    // users too. A new order needs its row here before its event name can be found.
    static constexpr SkillScriptMember MEMBERS[] = {
        SKILL_ACTION(C, ScriptCleanUpEvents, "CleanUpActionEvent", CleanUpActionEvent),
        SKILL_ACTION(C, ScriptCleanUpTargetDicCache, "CleanUpTargetDicCache", CleanUpTargetDicCache),
        SKILL_ACTION(C, ScriptSkillControlAnim, "SkillControlAnim", SkillControlAnim),
        SKILL_ACTION(C, ScriptPlayAnim, "PlayAnim", PlayAnim),
        SKILL_ACTION(C, ScriptStopAnim, "StopAnim", StopAnim),
        SKILL_ACTION(C, ScriptPlayEffect, "PlayEffect", PlayEffect),
        SKILL_ACTION(C, ScriptStopEffect, "StopEffect", StopEffect),
        SKILL_ACTION(C, ScriptPlaySound, "PlaySound", PlaySound),
        SKILL_ACTION(C, ScriptStopSound, "StopSound", StopSound),
        SKILL_ACTION(C, ScriptLift, "Lift", Lift),
        SKILL_ACTION(C, ScriptSetOffsetPosByForward, "SetOffsetPosByForward", SetOffsetPosByForward),
        SKILL_ACTION(C, ScriptHeightOffset, "SetOffsetHeight", SetOffsetHeight),
        SKILL_ACTION(C, ScriptStartMoveTrail, "StartMoveTrail", StartMoveTrail),
        SKILL_ACTION(C, ScriptStartMoveTrailToOwner, "StartMoveTrailToOwner", StartMoveTrailToOwner),
        SKILL_ACTION(C, ScriptStopMoveTrail, "StopMoveTrail", StopMoveTrail),
        SKILL_ACTION(C, ScriptStartTraceAI, "StartTraceAI", StartTraceAI),
        SKILL_ACTION(C, ScriptStopTraceAI, "StopTraceAI", StopTraceAI),
        SKILL_ACTION(C, ScriptFindTargetToAssignSkillDir, "FindTargetToAssignSkillDir",
                     FindTargetToAssignSkillDir),
        SKILL_ACTION(C, ScriptCreateSummonObjAtCurPos, "CreateSummonObjAtCurPos", CreateSummonObjAtCurPos),
        SKILL_ACTION(C, ScriptCreateSummonObjInRange, "CreateSummonObjInRange", CreateSummonObjInRange),
        SKILL_ACTION(C, ScriptCreateSummonObjWithArrange, "CreateSummonObjWithArrange",
                     CreateSummonObjWithArrange),
        SKILL_ACTION(C, ScriptDisappearSummonObj, "DisappearSummonObj", DisappearSummonObj),
        SKILL_ACTION(C, ScriptCreateResHeapObj, "CreateResHeapObj", CreateResHeapObj),
        SKILL_ACTION(C, ScriptCreateGrassObj, "CreateGrassObj", CreateGrassObj),
        SKILL_ACTION(C, ScriptActivateSummonObjSkill, "ActivateSummonObjSkill", ActivateSummonObjSkill),
        SKILL_ACTION(C, ScriptAddImapctWithCalculateTarget, "AddImapctWithCalculateTarget",
                     AddImapctWithCalculateTarget),
        SKILL_ACTION(C, ScriptAddImpactWithoutCalculateTarget, "AddImpactWithoutCalculateTarget",
                     AddImpactWithoutCalculateTarget),
        SKILL_ACTION(C, ScriptFaceToSkillDir, "FaceToSkillDir", FaceToSkillDir),
        SKILL_ACTION(C, ScriptFaceToRandomDir, "FaceToRandomDir", FaceToRandomDir),
        SKILL_ACTION(C, ScriptSetRandomDirAndDistance, "SetRandomDirAndDistance", SetRandomDirAndDistance),
        SKILL_ACTION(C, ScriptSetRandomDistance, "SetRandomDistance", SetRandomDistance),
        SKILL_ACTION(C, ScriptSetPosAndScaleWithTribeObj, "SetPosAndScaleWithTribeObj",
                     SetPosAndScaleWithTribeObj),
        SKILL_ACTION(C, ScriptChangeModel, "ChangeModel", ChangeModel),
        SKILL_ACTION(C, ScriptActivateObstacle, "ActivateObstacle", ActivateObstacle),
        SKILL_ACTION(C, ScriptDisappear, "Disappear", Disappear),
        SKILL_ACTION(C, ScriptOwnerObjDisappear, "OwnerObjDisappear", OwnerObjDisappear),
        SKILL_ACTION(C, ScriptAddImpactToSelf, "AddImpactToSelf", AddImpactToSelf),
        SKILL_ACTION(C, ScriptAddImpactToLiftOwner, "AddImpactToLiftOwner", AddImpactToLiftOwner),
        SKILL_ACTION(C, ScriptStopImpactOnLiftOwner, "StopImpactOnLiftOwner", StopImpactOnLiftOwner),
        SKILL_ACTION(C, ScriptOwnerPlayAnim, "OwnerPlayAnim", OwnerPlayAnim),
        SKILL_ACTION(C, ScriptCreateLineEffectToOwner, "CreateLineEffect", CreateLineEffect),
        SKILL_ACTION(C, ScriptUnableLineEffect, "UnableLineEffect", UnableLineEffect),
        SKILL_ACTION(C, ScriptOwnerOverCDById, "OwnerOverCDById", OwnerOverCDById),
        SKILL_ACTION(C, ScriptChangeSkillDir, "ChangeSkillDir", ChangeSkillDir),
        SKILL_ACTION(C, ScriptSetOnGround, "SetOnGround", SetOnGround),
        SKILL_ACTION(C, ScriptSetObjTickEnable, "SetObjTickEnable", SetObjTickEnable),
        SKILL_ACTION(C, ScriptUnSumonSumonedObj, "UnSummonSummonedObj", UnSummonSummonedObj),
        SKILL_ACTION(C, ScriptBindTransToTargetObjPoint, "OnBindTransToTargetObjPoint",
                     OnBindTransToTargetObjPoint),
        SKILL_ACTION(C, ScriptChangeAttrForOwner, "ChangeAttrForOwner", ChangeAttrForOwner),
        SKILL_ACTION(C, ScriptBreakChildSumBind, "BreakChildSumBind", BreakChildSumBind),
        SKILL_ACTION(C, ScriptStopImpactById, "StopImpactById", StopImpactById),
        SKILL_ACTION(C, ScriptOpenOwnCameraShake, "OpenOwnCameraShake", OpenOwnCameraShake),
        SKILL_ACTION(C, ScriptOpenCameraShakeByMerId, "OpenCameraShakeByMerId", OpenCameraShakeByMerId),
        SKILL_ACTION(C, ScriptOpenCameraShakeWithRange, "OpenCameraShakeWithRange", OpenCameraShakeWithRange),
        SKILL_ACTION(C, ScriptAddApperceRange, "AddApperceRange", AddApperceRange),
        SKILL_ACTION(C, ScriptSetInGrassMaterial, "SetInGrassMaterial", SetInGrassMaterial),
        SKILL_ACTION(C, ScriptSetNormalMaterial, "SetNormalMaterial", SetNormalMaterial),
        {SCRIPT_EXTENSION(C, ScriptSetFilterMerTrigger, &FilterMerTrigger)},
        {SCRIPT_EXTENSION(C, ScriptSetEffectBySkillIndicatorPos, &SetEffectBySkillIndicatorPos)},

        {SCRIPT_METHOD(C, ScriptIsNpcCanAddHp)},
        {SCRIPT_METHOD(C, ScriptCheckIsFriendWithMainPlayer)},
        {SCRIPT_METHOD(C, ScriptCheckIsOwn)},
        {SCRIPT_METHOD(C, ScriptIsTribeMerFull)},
        {SCRIPT_METHOD(C, ScriptIsMerInTargetTribe)},
        {SCRIPT_METHOD(C, ScriptIsMerInOwnerTribe)},
        {SCRIPT_METHOD(C, ScriptIsMerImmune)},
        {SCRIPT_METHOD(C, ScriptIsFlying)},
        {SCRIPT_METHOD(C, ScriptIsOwnSummond)},
        {SCRIPT_METHOD(C, ScriptGetOwnerTribeObjId)},
        {SCRIPT_METHOD(C, ScriptGetKillerTribeObjId)},
        {SCRIPT_METHOD(C, ScriptGetOwnTribeId)},
        {SCRIPT_METHOD(C, ScriptGetSummonedObjId)},
        {SCRIPT_METHOD(C, ScriptIsMaxUseCount)},
        {SCRIPT_METHOD(C, ScriptGetTribeAttr)},
        {SCRIPT_METHOD(C, ScriptGetFloatTribeAttr)},
        {SCRIPT_METHOD(C, ScriptIsTribePercenteAttr)},
        {SCRIPT_METHOD(C, ScriptGetTargetTribeAttr)},
        {SCRIPT_METHOD(C, ScriptGetTargetFloatTribeAttr)},
        {SCRIPT_METHOD(C, ScriptGetSkillAimDistance)},
        {SCRIPT_METHOD(C, ScriptGetAngelOfAimToSelf)},
        {SCRIPT_METHOD(C, ScriptGetOwenrActiveSkillOp)},
        {SCRIPT_METHOD(C, ScriptDisableCollisionWithWall)},
        {SCRIPT_METHOD(C, ScriptSetRedOutLineMaterial)},
        {SCRIPT_METHOD(C, ScriptRecordGameblerPointHitCount)},
        {SCRIPT_METHOD(C, ScriptAdsorbSummonObj)},
        {SCRIPT_METHOD(C, OnSkillCollisionTrigger)},
        {SCRIPT_METHOD(C, IsAutoActivate)},
        {SCRIPT_GETTER(C, TriggerWallCount)},
        {SCRIPT_GETTER(C, TriggerTerrainCount)},
        {SCRIPT_GETTER(C, TriggerMerCount)},
    };
};

// Offers the named operations from the same table that Expose reads, so one row serves both the
// script's call and the event it leads to. The two cannot drift apart as long as rows are changed
// only in MEMBERS.
std::span<const NamedSkillAction> SkillAction_Summoned::NamedActions() const {
    // Must stay static: the returned span only points at this object, and a plain local would be
    // gone once the method returns. Being constexpr, it is built at compile time, so a row that
    // cannot be evaluated then stops the build rather than a battle.
    static constexpr auto actions = NamedActionsOf(Scripts::MEMBERS);
    // Converts to a span, which views the entries without copying them. Callers may keep it, since
    // the entries last as long as the program.
    return actions;
}

// Makes the class known to scripts. It is static and needs no skill to exist, and it has to run
// before a script first uses the type.
void SkillAction_Summoned::Expose() {
    // Built from the whole table, so the questions and getters are included here as well as the
    // orders.
    static constexpr auto members = ScriptMembersOf(Scripts::MEMBERS);
    // The qualifier is needed: inside this method a bare Expose would find the method itself,
    // which hides the function of the same name in the namespace. The template arguments name the
    // class and its base SkillAction. The quoted text is the type's name on the script side, so
    // changing it breaks scripts that refer to it by that name.
    client::Expose<SkillAction_Summoned, SkillAction>("Game.Logic.Skill.SkillAction_Summoned", members);
}

} // namespace client
