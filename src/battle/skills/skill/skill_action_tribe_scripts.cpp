// What scripts can do with a tribe's skills.
#include "battle/skills/skill/skill_action_tribe.h"
#include "battle/skills/skill/skill_orders.h"
#include "battle/skills/skill/skill_script_action.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"

namespace client {

namespace {

// The plain form: arrangement is off and no interval is pushed, so CreateSummonObj has to supply
// its own default for it. The event is pushed by name, and that name must stay equal to the string
// given for CreateSummonObj in MEMBERS.
void SummonObjs(SkillAction_Tribe& action, uint32_t nDelayTime, int32_t nSummonBaseAttrId, int32_t nCount,
                bool bIsAllMerSummon) {
    action.PushEvent(nDelayTime, "CreateSummonObj", nSummonBaseAttrId, nCount, bIsAllMerSummon, false);
}
// The full form, with a spacing for the arrangement. CreateSummonObj arranges only what the tribe
// itself summons, so with bIsAllMerSummon true both bIsArrange and interval have no effect.
void SummonArrangedObjs(SkillAction_Tribe& action, uint32_t nDelayTime, int32_t nSummonBaseAttrId,
                        int32_t nCount, bool bIsAllMerSummon, bool bIsArrange, float interval) {
    action.PushEvent(nDelayTime, "CreateSummonObj", nSummonBaseAttrId, nCount, bIsAllMerSummon, bIsArrange,
                     interval);
}
// The last parameter is part of the signature scripts call and changes nothing here. It is a bool
// where SummonArrangedObjs takes a float, and no interval is pushed, so an arrangement uses the
// default spacing.
void SummonItems(SkillAction_Tribe& action, uint32_t nDelayTime, int32_t nSummonBaseAttrId, int32_t nCount,
                 bool bIsAllMerSummon, bool bIsArrange, bool /*bIsItem*/) {
    action.PushEvent(nDelayTime, "CreateSummonObj", nSummonBaseAttrId, nCount, bIsAllMerSummon, bIsArrange);
}

// Passes true for the last argument, which makes ActivateSummonObjSkill break the running preview
// before it launches the objects. A script that wants to keep the preview needs the form with
// bIsDelSummonedIdList.
void LaunchSummonObjs(SkillAction_Tribe& action, uint32_t nDelayTime, bool bCalculateRandomPosInCircle,
                      bool bCalculateTargetId) {
    action.PushEvent(nDelayTime, "ActivateSummonObjSkill", bCalculateRandomPosInCircle, bCalculateTargetId,
                     true);
}
// Lets the caller decide on bIsDelSummonedIdList: true acts like the shorter form, false launches
// the objects and leaves the preview running. The stage is accepted but does not influence the
// launch.
void LaunchSummonObjsOfStage(SkillAction_Tribe& action, uint32_t nDelayTime, bool bCalculateRandomPosInCircle,
                             bool bCalculateTargetId, bool bIsDelSummonedIdList, int32_t /*stage*/) {
    action.PushEvent(nDelayTime, "ActivateSummonObjSkill", bCalculateRandomPosInCircle, bCalculateTargetId,
                     bIsDelSummonedIdList);
}

// These order what no skill can do, which is logged.
void PickupBaseSummonObj(SkillAction_Tribe& action, uint32_t nDelayTime) {
    // MEMBERS lists this function as a script extension and gives no action under the pushed name.
    // The action called PickupSummonObj is a different one and is not reached from here.
    action.PushEvent(nDelayTime, "PickupBaseSummonObj");
}
void ClearBaseSummonObj(SkillAction_Tribe& action, uint32_t nDelayTime) {
    action.PushEvent(nDelayTime, "OnClearBaseSummonObj");
}

} // namespace

// The one place that ties script names to what the class does. As a nested type it may use the
// private members of SkillAction_Tribe, so the methods in the table need not be public.
struct SkillAction_Tribe::Scripts {
    using C = SkillAction_Tribe;

    // Both times count from now.
    static void DisablePreShowMove(C& action, uint32_t nDelayTime, uint32_t nContinueTime) {
        using Operation = SkillOperation<&C::PreShowDisableMove, C>;
        // True disables, since PreShowDisableMove negates its argument. With nDelayTime 200 and
        // nContinueTime 1500, movement stops at 200 and returns at 1500, a pause of 1300 and not
        // of 1500. nContinueTime must therefore be the larger of the two, or the release comes
        // first and the block stays.
        Operation::Preview(action, nDelayTime, true);
        Operation::Preview(action, nContinueTime, false);
    }

    // The quoted names are what events are pushed under, so odd spellings such as
    // AddImapctWithCalculateTarget and ResetSummonObjPostion have to change everywhere at once or
    // not at all. Script name and method can differ: ScriptStopAnim runs ResetMoveAnim, and
    // ScriptMersFaceToOwnerPos runs MersFaceToCenterPos. Rows that repeat a script name, as for
    // ScriptCreateSummonObj, add further signatures to it. Some previews share the method of the
    // real skill, as PlayEffect, PlaySound and SetBaseAnimIdGroup do, so a change to one of these
    // shows in both.
    static constexpr SkillScriptMember MEMBERS[] = {
        SKILL_ACTION(C, ScriptCleanUpEvents, "CleanUpActionEvent", CleanUpActionEvent),
        SKILL_ACTION(C, ScriptSetBaseAnimIdGroup, "SetBaseAnimIdGroup", SetBaseAnimIdGroup),
        SKILL_ACTION(C, ScriptStopMove, "StopMove", StopMove),
        SKILL_ACTION_BY(C, ScriptDisableSkillMove, "DisableSkillMove", DisableSkillMove,
                        &SkillOrders::DisableSkillMove),
        SKILL_ACTION(C, ScriptEnableSkillMove, "EnableSkillMove", EnableSkillMove),
        SKILL_ACTION(C, ScriptSkillControlAnim, "SkillControlAnim", SkillControlAnim),
        SKILL_ACTION(C, ScriptPlayAnim, "PlayAnim", PlayAnim),
        SKILL_ACTION(C, ScriptStopAnim, "ResetMoveAnim", ResetMoveAnim),
        SKILL_ACTION(C, ScriptPlayEffect, "PlayEffect", PlayEffect),
        SKILL_ACTION(C, ScriptStopEffect, "StopEffect", StopEffect),
        SKILL_ACTION(C, ScriptPlayTagEffect, "PlayTagEffect", PlayTagEffect),
        SKILL_ACTION(C, ScriptPlaySound, "PlaySound", PlaySound),
        SKILL_ACTION(C, ScriptStopSound, "StopSound", StopSound),
        SKILL_ACTION(C, ScriptPlayDistanceSound, "PlayDistanceSound", PlayDistanceSound),
        SKILL_ACTION_BY(C, ScriptCreateSummonObj, "CreateSummonObj", CreateSummonObj, &SummonObjs),
        {SCRIPT_EXTENSION(C, ScriptCreateSummonObj, &SummonArrangedObjs)},
        {SCRIPT_EXTENSION(C, ScriptCreateSummonObj, &SummonItems)},
        SKILL_ACTION_BY(C, ScriptCreateMixCoin, "CreateMixCoin", CreateMixCoin, &SkillOrders::MixCoin),
        {SCRIPT_EXTENSION(C, ScriptCreateMixCoin, &SkillOrders::MixCoinOfValues)},
        SKILL_ACTION(C, ScriptResetSummonObjPosition, "ResetSummonObjPostion", ResetSummonObjPostion),
        SKILL_ACTION(C, ScriptPickupSummonObj, "PickupSummonObj", PickupSummonObj),
        {SCRIPT_EXTENSION(C, ScriptPickupBaseSummonObj, &PickupBaseSummonObj)},
        {SCRIPT_EXTENSION(C, ScriptClearBaseSummonObj, &ClearBaseSummonObj)},
        SKILL_ACTION(C, ScriptDiscardSummonObj, "LuaDiscardSummonObj", LuaDiscardSummonObj),
        SKILL_ACTION_BY(C, ScriptActivateSummonObjSkill, "ActivateSummonObjSkill", ActivateSummonObjSkill,
                        &LaunchSummonObjs),
        {SCRIPT_EXTENSION(C, ScriptActivateSummonObjSkill, &LaunchSummonObjsOfStage)},
        SKILL_ACTION(C, ScriptAddImapctWithCalculateTarget, "AddImapctWithCalculateTarget",
                     AddImapctWithCalculateTarget),
        SKILL_ACTION(C, ScriptAddImpactWithoutCalculateTarget, "AddImpactWithoutCalculateTarget",
                     AddImpactWithoutCalculateTarget),
        SKILL_ACTION(C, ScriptFaceToSkillDir, "FaceToSkillDir", FaceToSkillDir),
        SKILL_ACTION(C, ScriptMersFaceToTribeForward, "MersFaceToTribeForward", MersFaceToTribeForward),
        SKILL_ACTION(C, ScriptMersFaceToOneTargetPos, "MersFaceToOneTargetPos", MersFaceToOneTargetPos),
        SKILL_ACTION(C, ScriptMersFaceBackToOneTargetPos, "MersFaceBackToOneTargetPos",
                     MersFaceBackToOneTargetPos),
        SKILL_ACTION(C, ScriptMersFaceToRandomTargetID, "MersFaceToRandomTargetID", MersFaceToRandomTargetID),
        SKILL_ACTION(C, ScriptMersFaceToCloseTargetID, "MersFaceToCloseTargetID", MersFaceToCloseTargetID),
        SKILL_ACTION(C, ScriptMersFaceToRandomTargetPos, "MersFaceToRandomTargetPos",
                     MersFaceToRandomTargetPos),
        SKILL_ACTION(C, ScriptMersFaceToOwnerPos, "MersFaceToCenterPos", MersFaceToCenterPos),
        SKILL_ACTION(C, ScriptMersFaceWithAI, "MersFaceWithAI", MersFaceWithAI),
        SKILL_ACTION(C, ScriptMersMoveShapeLine, "MersMoveShapeLine", MersMoveShapeLine),
        SKILL_ACTION(C, ScriptMersChangeToShapeNormal, "MersChangeToShapeNormal", MersChangeToShapeNormal),
        SKILL_ACTION(C, ScriptDisableObstacle, "DisableObstacle", DisableObstacle),
        SKILL_ACTION(C, ScriptEnableObstacle, "EnableObstacle", EnableObstacle),
        SKILL_ACTION(C, ScriptAddImpactToSelf, "AddImpactToSelf", AddImpactToSelf),
        SKILL_ACTION(C, ScriptPrepareMercenarySkill, "PrepareMercenarySkill", PrepareMercenarySkill),
        SKILL_ACTION(C, ScriptActivateAllMercenarySkill, "ActivateAllMercenarySkill",
                     ActivateAllMercenarySkill),
        SKILL_ACTION(C, ScriptUseOneRandomMercenarySkill, "UseOneRandomMercenarySkill",
                     UseOneRandomMercenarySkill),
        SKILL_ACTION(C, ScriptSprint, "Sprint", Sprint),
        SKILL_ACTION(C, ScriptStartMoveTrail, "StartMoveTrail", StartMoveTrail),
        SKILL_ACTION(C, ScriptStopMoveTrail, "StopMoveTrail", StopMoveTrail),
        SKILL_ACTION(C, ScriptSkillControlSumObjAnim, "SkillControlSumObjAnim", SkillControlSumObjAnim),
        SKILL_ACTION(C, ScriptPlaySumObjAnim, "PlaySumObjAnimation", PlaySumObjAnimation),
        SKILL_ACTION(C, ScriptPlaySumObjBaseAnim, "PlaySumObjBaseAnimation", PlaySumObjBaseAnimation),
        SKILL_ACTION(C, ScriptTriggerStartSkillCD, "TriggerStartSkillCD", TriggerStartSkillCD),
        SKILL_ACTION(C, ScriptOpenCameraShake, "OpenCameraShake", OpenCameraShake),
        SKILL_ACTION(C, ScriptCloseCameraShake, "CloseCameraShake", CloseCameraShake),
        SKILL_ACTION(C, ScriptCastOneMercenary, "CastOneMercenary", CastOneMercenary),
        SKILL_ACTION(C, ScriptSendTeamMessage, "SendTeamMessage", SendTeamMessage),
        SKILL_ACTION(C, ScriptShowEmotion, "ShowEmotion", ShowEmotion),

        {SCRIPT_METHOD(C, ScriptCheckIsFriendWithMainPlayer)},
        {SCRIPT_METHOD(C, ScriptCheckIsOwn)},
        {SCRIPT_METHOD(C, ScriptCheckIsMerCountEnough)},
        {SCRIPT_METHOD(C, ScriptCheckIsMerCountEqual)},
        {SCRIPT_METHOD(C, ScriptCanFindSummonObj)},
        {SCRIPT_METHOD(C, ScriptGetTagEffectId)},
        {SCRIPT_METHOD(C, ScriptGetFloatTribeAttr)},
        {SCRIPT_METHOD(C, ScriptGetTribeAttr)},
        {SCRIPT_METHOD(C, ScriptIsTribePercenteAttr)},
        {SCRIPT_METHOD(C, ScriptHadImpact)},
        {SCRIPT_METHOD(C, ScriptGetOwnTribeId)},
        {SCRIPT_METHOD(C, ScriptGetParamValue)},
        {SCRIPT_METHOD(C, ScriptSubResNum)},
        {SCRIPT_METHOD(C, ScriptSetUserDefineIntValue)},
        {SCRIPT_METHOD(C, ScriptGetUserDefineIntValue)},
        {SCRIPT_PROPERTY(C, FindSumObjId, SetFindSumObjId)},
        {SCRIPT_GETTER(C, TabSkillTribeBase)},
        {SCRIPT_GETTER(C, TabSkillTribeStage)},

        {SCRIPT_METHOD(C, OnPreShowPrepare)},
        {SCRIPT_METHOD(C, OnPreShowActivate)},
        {SCRIPT_METHOD(C, IsOnPreShow)},
        SKILL_PREVIEW(C, ScriptPreShowSkillControlAnim, PreShowSkillControlAnim),
        SKILL_PREVIEW(C, ScriptPreShowSetBaseAnimIdGroup, SetBaseAnimIdGroup),
        SKILL_PREVIEW(C, ScriptPreShowPlayAnim, PreShowPlayAnim),
        SKILL_PREVIEW(C, ScriptPreShowSetAnimSpeed, PreShowSetAnimSpeed),
        SKILL_PREVIEW(C, ScriptPreShowPlayEffect, PlayEffect),
        SKILL_PREVIEW(C, ScriptPreShowPlaySound, PlaySound),
        SKILL_PREVIEW(C, ScriptPreShowStartMoveTrail, PreShowStartMoveTrail),
        SKILL_PREVIEW(C, ScriptPreShowCreateAndBindSumObj, PreShowCreateAndBindSumObj),
        SKILL_PREVIEW(C, ScriptPreShowDestroySumObj, PreShowDestroySumObj),
        {SCRIPT_EXTENSION(C, ScriptPreShowDisableMove, &DisablePreShowMove)},
    };
};

// Gives the named actions of this class, through which an event pushed by name can find its
// method. They are derived from the same table as the script members, so an action is added by a
// row in MEMBERS and not here.
std::span<const NamedSkillAction> SkillAction_Tribe::NamedActions() const {
    // Must be static: the returned span owns nothing and merely points into this array, which
    // would be gone after the return if it were an ordinary local. Being constexpr, it is built at
    // compile time and needs no set-up order.
    static constexpr auto actions = NamedActionsOf(Scripts::MEMBERS);
    return actions;
}

// Makes the members known to scripts under the class name given below, with SkillAction as the
// base. Scripts address the class by that string, so renaming the C++ class must not alter it.
void SkillAction_Tribe::Expose() {
    // Static storage again, so the list outlives this call whether or not the registration keeps a
    // reference to it.
    static constexpr auto members = ScriptMembersOf(Scripts::MEMBERS);
    // The namespace has to be written out. Inside this method a plain Expose finds the member of
    // the same name first, which hides the free function template.
    client::Expose<SkillAction_Tribe, SkillAction>("Game.Logic.Skill.SkillAction_Tribe", members);
}

} // namespace client
