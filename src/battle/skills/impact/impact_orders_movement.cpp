// Scripts: pulls, knocks and turns. What begins here goes on when the impact has ended.
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "battle/skills/impact/impact_orders.h"
#include "battle/world/obj_helper.h"
#include "core/math/int_math.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

using C = ImpactAction;

// The running move is stopped first, so that the tween starts from rest. The goal is the position
// recorded in the impact, not where the sender stands now, and the sign of the speed is dropped.
void MoveToExertObj(C& impact, float fSpeed) {
    Obj_Character* owner = impact.Owner();
    if (!owner)
        return;
    owner->StopMove();
    owner->TweenMove(impact.GetImpactInfo().ExertObjPos, IntMath::abs(MyFactor(fSpeed)), {}, true);
}

void OnTweenMoveOver(C& impact) {
    if (impact.Owner())
        impact.Owner()->OnTweenMoveOver();
}

void NormalAtkMoveStop(C& impact) {
    if (Obj_Tribe* tribe = impact.OwnerTribe())
        tribe->StopMove();
}

// The push goes along the tribe's own Forward. As the speed loses its sign, only a negative
// nContineTime turns the push round.
void NormalAtkRepulse(C& impact, float fSpeed, int32_t nContineTime) {
    Obj_Tribe* tribe = impact.OwnerTribe();
    if (!tribe)
        return;
    tribe->StopMove();
    const MyFactor speed = IntMath::abs(MyFactor(fSpeed));
    // The time is in milliseconds: at a speed of 5, 400 ms give 5 * 400 / 1000 = 2 units.
    const MyInt3 offset = tribe->Forward() * speed * nContineTime / 1000.0f;
    tribe->TweenMove(tribe->Position() + offset, speed, {}, true);
}

// Ends a trail that a script started with a direction. Only the tribe's own trail is stopped here,
// and a dead tribe is left alone.
void EndTrail(Obj_Tribe* tribe, int32_t /*trailId*/) {
    if (!tribe->IsDie())
        tribe->StopMoveTrail();
}

// Ends a knock, for a dead tribe too. The trail has to stop before the tribe is set on the
// terrain, or it could go on moving it. The followers are looked up anew, so these are the ones at
// the end of the knock, not at its start.
void EndKnock(Obj_Tribe* tribe, int32_t /*trailId*/) {
    tribe->StopMoveTrail();
    ObjHelper::ResetPosToTerrain(*tribe);
    for (Obj_Mercenary* mercenary : ImpactOrders::Followers(*tribe))
        mercenary->StopMoveTrail();
}

// Only the tribe carries onOver, so the end is handled once for the whole band.
void StartBandTrail(Obj_Tribe& tribe, int32_t trailId, MyInt3 direction, const MyAction<int32_t>& onOver) {
    tribe.StartMoveTrail(trailId, direction, onOver);
    for (Obj_Mercenary* mercenary : ImpactOrders::Followers(tribe))
        mercenary->StartMoveTrail(trailId, direction, {});
}

// Knocks away whom the hit touched, all in the owner's direction.
void StartMoveTrail(C& impact, int32_t trailId) {
    if (!impact.Owner())
        return;
    // Points from the recorded position to the owner: from (0, 0, 0) to an owner at (3, 0, 4) it
    // is (3, 0, 4). It isn't normalized here.
    const MyInt3 direction = impact.Owner()->Position() - impact.GetImpactInfo().ExertObjPos;
    for (Obj_Npc* npc : ImpactOrders::HitNpcs(impact))
        npc->StartMoveTrail(trailId, direction, {});
    if (Obj_Tribe* tribe = ImpactOrders::HitTribe(impact))
        StartBandTrail(*tribe, trailId, direction, MyAction<int32_t>::Of<&EndKnock>(tribe));
}

void StartMoveTrailWithDirection(C& impact, int32_t trailId, MyInt3 dir) {
    if (Obj_Tribe* tribe = impact.AliveOwnerTribe())
        StartBandTrail(*tribe, trailId, dir, MyAction<int32_t>::Of<&EndTrail>(tribe));
}

// Throws the tribe backwards, against its own Forward, wherever the sender is.
void StartMoveTrailNew(C& impact, int32_t trailId) {
    if (const Obj_Tribe* tribe = impact.AliveOwnerTribe())
        StartMoveTrailWithDirection(impact, trailId, -tribe->Forward());
}

void FaceToSender(C& impact) {
    Obj_Character* owner = impact.Owner();
    if (!owner)
        return;
    MyInt3 direction = impact.GetImpactInfo().ExertObjPos - owner->Position();
    direction.Normalize();
    owner->FaceToDir(direction, false);
    for (Obj_Npc* npc : ImpactOrders::HitNpcs(impact))
        npc->FaceToDir(direction, false);
    // Band is asked here instead of Followers, with a check that leaves out the dead, so the turn
    // isn't limited to the followers.
    if (const Obj_Tribe* tribe = ImpactOrders::HitTribe(impact))
        for (Obj_Mercenary* mercenary : ImpactOrders::Band(*tribe))
            if (!mercenary->IsDie())
                mercenary->FaceToDir(direction, false);
}

void Disappear(C& impact) {
    if (impact.Owner())
        impact.Owner()->Release();
}

MyInt3 GetSenderFaceDir(C& impact) {
    return impact.GetImpactInfo().SenderFaceDir;
}

// Taken from the impact's own record, so it needs no sender that still exists.
MyInt3 GetSenderPosition(C& impact) {
    return impact.GetImpactInfo().ExertObjPos;
}

} // namespace

// Pulls the owner one step of the way and ends the impact on arrival. TO_SENDER follows the living
// sender tribe, TO_FIRST_PLACE goes to the stored position. For a speed below 1, another type or a
// missing sender nothing happens, and the impact isn't ended either.
void ImpactAction::MoveToSender(int32_t speed, int32_t type, int32_t distance) {
    constexpr int32_t TO_SENDER = 0, TO_FIRST_PLACE = 1;
    constexpr int32_t FIRST_PULLS = 2, PULLED_IN = 999;
    Obj_Character* owner = Owner();
    if (speed < 1 || !owner)
        return;
    const Obj_Tribe* sender = AliveExertOwnerTribe();
    if (type != TO_FIRST_PLACE && (type != TO_SENDER || !sender))
        return;
    const MyInt3 target = type == TO_SENDER ? sender->Position() : m_ExertOwnerTribeObjPos;
    // Height doesn't count, and an owner at exactly the given distance has arrived.
    const bool isFar = Utils::GetHorizontalDistance(target, owner->Position()) > distance;
    // Near its goal, a pull to the sender ends at once. A pull to the first place ends only when
    // the count has reached 2: from 0, two near calls still pull and the third one ends it.
    if (!isFar && (type == TO_SENDER || m_nMoveCount >= FIRST_PULLS))
        return OnImpactFadeOut();
    // A far call sets the count to 999, so the next near call ends the pull without the extra
    // rounds.
    if (type == TO_FIRST_PLACE)
        m_nMoveCount = isFar ? PULLED_IN : m_nMoveCount + 1;
    // Nothing is called when this tween is over, so arrival shows only at the next call of this
    // method.
    owner->TweenMove(target, speed, {});
}

std::span<const ScriptMember> ImpactOrders::Movement() {
    // The array is static, so the returned span stays valid after the call.
    static constexpr ScriptMember members[] = {
        SCRIPT_EXTENSION(C, ScriptGetSenderFaceDir, &GetSenderFaceDir),
        SCRIPT_EXTENSION(C, ScriptGetSenderPosition, &GetSenderPosition),
        ScriptBinder<&C::MoveToSender, C>::Method("ScriptMoveToSender"),
        SCRIPT_EXTENSION(C, ScriptMoveToExertObj, &MoveToExertObj),
        SCRIPT_EXTENSION(C, ScriptOnTweenMoveOver, &OnTweenMoveOver),
        SCRIPT_EXTENSION(C, ScriptNormalAtkMoveStop, &NormalAtkMoveStop),
        SCRIPT_EXTENSION(C, ScriptNormalAtkRepulse, &NormalAtkRepulse),
        SCRIPT_EXTENSION(C, ScriptStartMoveTrail, &StartMoveTrail),
        SCRIPT_EXTENSION(C, ScriptStartMoveTrailNew, &StartMoveTrailNew),
        SCRIPT_EXTENSION(C, ScriptStartMoveTrailWithDirection, &StartMoveTrailWithDirection),
        SCRIPT_EXTENSION(C, ScriptFaceToSender, &FaceToSender),
        SCRIPT_EXTENSION(C, ScriptDisappear, &Disappear),
    };
    return members;
}

} // namespace client
