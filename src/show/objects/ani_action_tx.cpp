/*
 * Switches a node on and off for the clips' events, and plays a show that gives way to an idle
 * clip after AniTime seconds.
 */
#include "show/objects/ani_action_tx.h"

namespace client {

CLIENT_COMPONENT_FIELDS(AniActionTx, AniObj, ObjAni, AniTime, MatchTime)
CLIENT_COMPONENT_METHODS(AniActionTx, EventTx1, EventTx2, ChangeAniState, AniShowIdle, ChangeMatchAniState)

void AniActionTx::EventTx1(int32_t /*id*/) {
    if (AniObj)
        AniObj->SetActive(true);
}

void AniActionTx::EventTx2(int32_t /*id*/) {
    if (AniObj)
        AniObj->SetActive(false);
}

void AniActionTx::ChangeAniState() {
    // A wait left over from the last show would otherwise cut this one short.
    StopRoutines("Idle");
    StartRoutine(ShowThenIdle(), "Idle");
}

Routine AniActionTx::ShowThenIdle() {
    if (ObjAni)
        ObjAni->Play("Show");
    co_await Seconds(AniTime);
    if (ObjAni)
        ObjAni->Play("ShowIdle");
}

void AniActionTx::AniShowIdle() {
    if (ObjAni)
        ObjAni->CrossFade("ShowIdle");
}

void AniActionTx::ChangeMatchAniState() {
    // Otherwise a waiting ShowThenIdle would still put its idle clip over this one.
    StopAllRoutines();
    if (ObjAni)
        ObjAni->CrossFade("MathingIdle");
}

} // namespace client
