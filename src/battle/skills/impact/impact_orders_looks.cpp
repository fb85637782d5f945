// Scripts: how the owner looks and sounds, the player's camera and the interface. Nothing here changes the
// battle.
#include "battle/flow/combat_util.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/impact/impact_orders.h"
#include "core/log_util.h"
#include "event/event_define.h"
#include "event/show_actions.h"

namespace client {

namespace {

using C = ImpactAction;

// Calls a member function on the owner, dead or alive, and does nothing without one. Orders that
// must not reach a dead owner need their own test, as in PlayEffect.
template <auto Method, typename... P>
void OnOwner(C& impact, P... params) {
    if (impact.Owner())
        std::invoke(Method, impact.Owner(), params...);
}

// The owner tribe with the mercenaries that follow it.
template <auto Method, typename... P>
void OnBand(C& impact, P... params) {
    Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe)
        return;
    // The method has to be one that tribes and mercenaries share, since the same pointer is
    // invoked on both. Mercenaries outside the tribe's control are left alone, unlike in the
    // orders that use Band.
    std::invoke(Method, tribe, params...);
    for (Obj_Mercenary* mercenary : ImpactOrders::Followers(*tribe))
        std::invoke(Method, mercenary, params...);
}

// These are the mercenaries that the hit touched, which need not belong to the owner.
void MerPlayAnim(C& impact, int32_t animationId) {
    for (Obj_Mercenary* mercenary : ImpactOrders::HitMercenaries(impact))
        mercenary->PlayAnimation(animationId);
}

void PlayAnim(C& impact, int32_t animationId) {
    OnOwner<&Obj::PlayAnimation>(impact, animationId);
    MerPlayAnim(impact, animationId);
}

// Reaches the same objects as PlayAnim, the owner and the mercenaries that were hit, so that one
// can end what the other began.
void StopAnim(C& impact) {
    OnOwner<&Obj_Character::ResetMoveAnim>(impact);
    for (Obj_Mercenary* mercenary : ImpactOrders::HitMercenaries(impact))
        mercenary->ResetMoveAnim();
}

void PlayEffect(C& impact, int32_t nEffectId) {
    // A dead owner gets no new effect. StopEffect has no such test, so an effect that began in
    // life can still be ended after death.
    if (impact.Owner() && !impact.Owner()->IsDie())
        impact.Owner()->PlayEffect(nEffectId);
}

void StopEffect(C& impact, int32_t nEffectId) {
    OnOwner<&Obj::StopEffect>(impact, nEffectId, true);
}

void PlaySound(C& impact, int32_t nSoundId) {
    OnOwner<&Obj::PlaySound>(impact, nSoundId, true);
}

void AddDelayEffect(C& impact, int32_t nEffectId, int32_t nDuration) {
    if (Obj_Tribe* tribe = impact.AliveOwnerTribe())
        tribe->PushDelayEffect(nEffectId, nDuration);
}

// Plays on the tribe that exerted the impact, not on the one that bears it, and only while that
// tribe lives.
void ExertTribePlayEffect(C& impact, int32_t effectId) {
    if (Obj_Tribe* tribe = impact.AliveExertOwnerTribe())
        tribe->PlayEffect(effectId);
}

// Uses Band and not Followers, so mercenaries that do not follow the tribe at the moment get their
// models back too.
void EnableModelShow(C& impact) {
    if (const Obj_Tribe* tribe = impact.OwnerTribe())
        for (Obj_Mercenary* mercenary : ImpactOrders::Band(*tribe))
            mercenary->EnableModelShow();
}

void ChangeInvincibleMaterial(C& impact) {
    const Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe)
        return;
    for (Obj_Mercenary* mercenary : ImpactOrders::Band(*tribe)) {
        // Dead mercenaries keep the look they have. For the living ones the material and the
        // immunity check are set together.
        if (mercenary->IsDie())
            continue;
        mercenary->SetInvincibleMaterial();
        mercenary->SetNeedCheckImmune(true);
    }
}

// Goes by the object type of the owner, whereas OwnTribe goes by the force of the owner's tribe.
// Shakes, the skill mark and the buff bar use this test, the camera zoom uses the other. An order
// and the one that undoes it should keep to the same test, or one of them could act alone.
bool IsMainPlayer(const C& impact) {
    return impact.Owner() && impact.Owner()->GetObjType() == ObjType::OBJ_MAIN_PLAYER;
}

// Gives the tribe back and not just a yes or no, because ResetCamera has to call it. It is null
// for owners that are no tribe and for tribes of other forces.
Obj_Tribe* OwnTribe(const C& impact) {
    Obj_Tribe* tribe = impact.OwnerTribe();
    return tribe && tribe->GetForceType() == ForceType::OWN ? tribe : nullptr;
}

void OpenCameraShake(C& impact, int32_t nShakeId) {
    if (IsMainPlayer(impact))
        QueueShow(Show::OpenCameraShake{nShakeId});
}

void CloseCameraShake(C& impact) {
    if (IsMainPlayer(impact))
        QueueShow(Show::CloseCameraShake{});
}

void CameraDoZoom(C& impact, float cameraX, float cameraY, float cameraZ, float time, float lookAtZ) {
    // The tribe serves only as a condition here. The three camera values travel as one offset, and
    // the zoom is queued, not carried out on the spot.
    if (OwnTribe(impact))
        QueueShow(Show::CameraDoZoom{
            .OriginTargetOffset = {cameraX, cameraY, cameraZ}, .MoveTime = time, .LookAtZ = lookAtZ});
}

void ResetCamera(C& impact) {
    // No earlier zoom is remembered. The tribe sets the zoom by its number of mercenaries, so the
    // view after a reset can differ from the one before CameraDoZoom.
    if (Obj_Tribe* tribe = OwnTribe(impact))
        tribe->ChangeCameraZoomByMerCount();
}

void SkillMark(C& impact, bool isOpen) {
    // Both events have the same type, so the condition picks the event object itself and Enqueue
    // is called on the one picked.
    if (IsMainPlayer(impact))
        (isOpen ? CCEventDefine::UI_BattleEvent_OpenSkillMark : CCEventDefine::UI_BattleEvent_CloseSkillMark)
            .Enqueue();
}

// The bar of buff icons.
template <const std::string_view& EVENT, typename... P>
void TellBuffBar(C& impact, P... params) {
    // The impact goes first among the arguments, ahead of what the script passes, so that the
    // receiver can tell which impact is meant.
    if (IsMainPlayer(impact))
        Singleton<AsyncShowCenter>::GetInstance()->EnqueueC2LEventAction(EVENT, {&impact, params...});
}

// Shown unless the script says otherwise, as for an impact that does nothing yet.
void ShowIcon(C& impact, bool isShown) {
    // The script says whether the icon is shown, while the impact stores whether it is hidden,
    // hence the negation.
    impact.SetIsIconHidden(!isShown);
}

void ShowBodyTip(C& impact, int32_t type, int32_t textId) {
    // Here -1 means that there is no text: the call is logged and nothing is shown. Any other id
    // is passed on as it is.
    if (textId == -1)
        return LogUtil::ErrorLog("show body tip error text id {0}", textId);
    CombatUtil::ShowBodyTip(type, impact.GetExertOwnerTribeObj(), impact.OwnerTribe(), textId);
}

// Scripts may call these; the game has no use for them any more.
template <typename... P>
void DoNothing(C&, P...) {}

// The answer stays 0 whatever a script has added before, as ScriptAddCoin leads to DoNothing.
int32_t GetCoinNum(C&) {
    return 0;
}

} // namespace

std::span<const ScriptMember> ImpactOrders::Looks() {
    // Two names stand twice, with functions that take different parameters: ScriptOpenCameraShake
    // opens a shake when given its id and closes it when given nothing. ScriptStopAnim and
    // ScriptResetMoveAnim both end in ResetMoveAnim, but the first reaches the owner and those
    // that were hit, the second the owner's tribe and its followers. The template arguments of
    // DoNothing spell out the parameters that scripts pass, so they must stay for those calls to
    // fit.
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, ScriptPlayAnim, &PlayAnim),
        SCRIPT_EXTENSION(C, ScriptPlayAnim, &OnOwner<&Obj::PlayAnimByResetSpeed>),
        SCRIPT_EXTENSION(C, ScriptPauseAnim, &OnOwner<&Obj::PauseAnim>),
        SCRIPT_EXTENSION(C, ScriptStopAnim, &StopAnim),
        SCRIPT_EXTENSION(C, ScriptMerPlayAnim, &MerPlayAnim),
        SCRIPT_EXTENSION(C, ScriptSetBaseAnimIDGroup, (&OnBand<&Obj::SetBaseAnimIDGroup, int32_t, int32_t>)),
        SCRIPT_EXTENSION(C, ScriptResetMoveAnim, &OnBand<&Obj_Character::ResetMoveAnim>),
        SCRIPT_EXTENSION(C, ScriptPlayEffect, &PlayEffect),
        SCRIPT_EXTENSION(C, ScriptStopEffect, &StopEffect),
        SCRIPT_EXTENSION(C, ScriptPlaySound, &PlaySound),
        SCRIPT_EXTENSION(C, ScriptAddDelayEffect, &AddDelayEffect),
        SCRIPT_EXTENSION(C, ScriptExertTribePlayEffect, &ExertTribePlayEffect),
        SCRIPT_EXTENSION(C, ScriptEnableModelShow, &EnableModelShow),
        SCRIPT_EXTENSION(C, ScriptSetMaterialColor, (&OnOwner<&Obj::SetMaterialColor, float, float, float>)),
        SCRIPT_EXTENSION(C, ScriptChangeInvincibleMaterial, &ChangeInvincibleMaterial),
        SCRIPT_EXTENSION(C, ScriptSetDizziness, (&OnOwner<&Obj_Character::SetIsDizziness, bool>)),

        SCRIPT_EXTENSION(C, ScriptOpenCameraShake, &OpenCameraShake),
        SCRIPT_EXTENSION(C, ScriptOpenCameraShake, &CloseCameraShake),
        SCRIPT_EXTENSION(C, ScriptCameraDoZoom, &CameraDoZoom),
        SCRIPT_EXTENSION(C, ScriptResetCamera, &ResetCamera),
        SCRIPT_EXTENSION(C, ScriptSkillMark, &SkillMark),
        SCRIPT_EXTENSION(C, ScriptShowLv, (&TellBuffBar<CLEventDefine::UI_BuffIconBarRoot_ShowLv, int32_t>)),
        SCRIPT_EXTENSION(C, ScriptCloseLv, &TellBuffBar<CLEventDefine::UI_BuffIconBarRoot_CloseLv>),
        SCRIPT_EXTENSION(C, ScriptShowAnim, &TellBuffBar<CLEventDefine::UI_BuffIconBarRoot_ShowAnim>),
        SCRIPT_EXTENSION(C, ScriptShowIcon, &ShowIcon),
        SCRIPT_EXTENSION(C, ScriptShowBodyTip, &ShowBodyTip),

        SCRIPT_EXTENSION(C, ScriptGetCoinNum, &GetCoinNum),
        SCRIPT_EXTENSION(C, ScriptAddCoin, &DoNothing<int32_t>),
        SCRIPT_EXTENSION(C, ScriptAddTribeEnergy, &DoNothing<int32_t>),
        SCRIPT_EXTENSION(C, ScriptAddBuffEffect, (&DoNothing<int32_t, float>)),
        SCRIPT_EXTENSION(C, ScriptRemoveBuffEffect, &DoNothing<int32_t>),
        SCRIPT_EXTENSION(C, ScriptAddSceneItemBuff, (&DoNothing<int32_t, int32_t, int32_t>)),
        SCRIPT_EXTENSION(C, ScriptRemoveSceneItemBuff, &DoNothing<>),
    };
    return members;
}

} // namespace client
