// The best tribe or NPC around.
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/scratch.h"
#include "battle/world/best_choice.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/path_finding_helper.h"
#include "core/math/int_math.h"
#include "core/math/utils_geometry.h"

namespace client::ObjHelper {

namespace {

// An opening this wide or wider switches the direction test off in IsInCone.
constexpr int32_t FULL_TURN = 360; // degrees

// Passing true brings in the tribes made in this turn, and with them the rule of ObjRange that no
// second such range may begin inside the loop.
ObjRange<Obj_Tribe> Tribes(bool isFindAddObj = false) {
    return ObjRange<Obj_Tribe>(isFindAddObj);
}

// Within the cone of that opening around `forward`.
bool IsInCone(MyInt3 apex, MyInt3 forward, MyFactor fAngle, MyInt3 position) {
    // The angle is measured from the middle line, hence half the opening: 90 lets in whatever is
    // up to 45 degrees to either side. For a full turn the angle is not computed at all, so a
    // position equal to the apex, which has no direction, passes too.
    return fAngle >= FULL_TURN ||
           MyInt3::AngleInt(position - apex, forward) * IntMath::Rad2Deg <= fAngle * MyFactor::half;
}

// A tribe stands for itself, and another character for its owner. Null takes the first branch,
// where the cast leaves it null, so callers need one test for both no asker and no owner.
const Obj_Tribe* TribeOf(const Obj_Character* obj) {
    if (!obj || IsObjTribeType(obj->GetObjType()))
        return static_cast<const Obj_Tribe*>(obj);
    return obj->GetOwnerTribeObj();
}

// Whom an asker can aim at, by its own side and by what its tribe sees.
bool CanAimAt(const Obj_Tribe& tribe, TargetType targetType, const Obj_Character& selfObj,
              const Obj_Tribe& selfTribe) {
    // The ids compared are those of tribes, so an asker that is not itself a tribe cannot aim at
    // its owner tribe either, unless the target type is OWN.
    return !tribe.IsDie() && (targetType == TargetType::OWN || tribe.ObjID() != selfTribe.ObjID()) &&
           IsTargetType(selfObj.GetTeamType(), selfObj.GetForceType(), selfObj.OwnerTribeGuid(),
                        tribe.GetTeamType(), tribe.GetForceType(), tribe.Guid(), targetType) &&
           tribe.CanSeeMe(&selfTribe);
}

// In PK mode every other living tribe is an enemy, even one of the same team; otherwise the teams
// must differ. Sight and distance are left to the callers.
bool IsLivingEnemy(const Obj_Tribe& tribe, const Obj_Tribe& self) {
    return !tribe.IsDie() && tribe.ObjID() != self.ObjID() &&
           (CombatUtil::IsCurrentModePK() || tribe.GetTeamType() != self.GetTeamType());
}

// Calls the function with every enemy in sight within the radius and its distance, until that returns false.
template <typename Function>
void ForEachEnemy(const Obj_Tribe* self, MyFactor fRadius, bool isOnlySelectRealPlayer,
                  const Function& function) {
    // Without an asker the function is never called, so the searches built on this find nothing.
    if (!self)
        return;
    for (Obj_Tribe* tribe : Tribes()) {
        if (!IsLivingEnemy(*tribe, *self) || (isOnlySelectRealPlayer && tribe->IsAI()))
            continue;
        const MyFactor distance = Utils::GetHorizontalDistance(self->Position(), tribe->Position());
        // Only a false from the function ends the walk. A tribe that is too far or out of sight
        // makes the condition false earlier, and the loop goes on to the next one.
        if (distance <= fRadius && tribe->CanSeeMe(self) && !function(tribe, distance))
            return;
    }
}

// Calls the function with every NPC within the radius that can be attacked, and its distance.
template <typename Function>
void ForEachNpc(MyInt3 originPos, MyFactor fRadius, const Function& function) {
    const QuadTree* tree = CollisionManager::Instance().NpcQuadTree();
    if (!tree)
        return;
    Scratch<std::vector<ICollisionObject*>> found;
    tree->Query(originPos, fRadius, *found);
    for (const ICollisionObject* shape : found) {
        Obj_Npc* npc =
            ObjManager::Instance().Find<Obj_Npc>(static_cast<const MyCollisionShape*>(shape)->ObjId());
        if (!npc || npc->MaxHp() < 1 || npc->IsDie())
            continue;
        // The tree answers for a square, so the horizontal distance cuts off its corners here, and
        // the callers need no radius test of their own.
        const MyFactor distance = Utils::GetHorizontalDistance(originPos, npc->Position());
        if (distance <= fRadius)
            function(npc, distance);
    }
}

} // namespace

// Picks the tribe whose distance is nearest to fNormalDistance, not the one nearest to the asker.
// With a normal distance of 5 and tribes at 2 and 7, the differences are 3 and 2, so the one at 7
// is chosen. Beyond fMaxDistance nobody is considered.
Obj_Tribe* GetClosetAimTribe(TargetType targetType, const Obj_Character* selfObj, MyFactor fNormalDistance,
                             MyFactor fMaxDistance, MyFactor fAngle) {
    const Obj_Tribe* selfTribe = TribeOf(selfObj);
    if (!selfTribe)
        return nullptr;
    BestChoice<Obj_Tribe> best;
    for (Obj_Tribe* tribe : Tribes()) {
        const MyFactor distance = Utils::GetHorizontalDistance(selfObj->Position(), tribe->Position());
        if (distance <= fMaxDistance && CanAimAt(*tribe, targetType, *selfObj, *selfTribe) &&
            IsInCone(selfObj->Position(), selfObj->Forward(), fAngle, tribe->Position()))
            best.OfferLeast(tribe, IntMath::abs(distance - fNormalDistance));
    }
    return best.Choice();
}

// Distance and cone are taken from originPos and forward, which need not be the asker's own. The
// asker supplies its side, and its tribe the sight; without a tribe the result is null.
Obj_Tribe* GetClosetTribe(TargetType targetType, const Obj_Character* selfObj, MyInt3 originPos,
                          MyFactor fRadius, MyInt3 forward, MyFactor fAngle, bool isFindAddObj) {
    const Obj_Tribe* selfTribe = TribeOf(selfObj);
    if (!selfTribe)
        return nullptr;
    BestChoice<Obj_Tribe> best;
    for (Obj_Tribe* tribe : Tribes(isFindAddObj)) {
        const MyFactor distance = Utils::GetHorizontalDistance(originPos, tribe->Position());
        if (distance <= fRadius && CanAimAt(*tribe, targetType, *selfObj, *selfTribe) &&
            IsInCone(originPos, forward, fAngle, tribe->Position()))
            best.OfferLeast(tribe, distance);
    }
    return best.Choice();
}

Obj_Tribe* GetClosetDisatanceEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius,
                                        bool isOnlySelectRealPlayer) {
    BestChoice<Obj_Tribe> best;
    ForEachEnemy(selfObjTribe, fRadius, isOnlySelectRealPlayer, [&](Obj_Tribe* tribe, MyFactor distance) {
        best.OfferLeast(tribe, distance);
        // True keeps the walk going, since a closer tribe may still follow.
        return true;
    });
    return best.Choice();
}

Obj_Tribe* GetMinMerEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius, bool isOnlySelectRealPlayer) {
    BestChoice<Obj_Tribe, int32_t> best;
    ForEachEnemy(selfObjTribe, fRadius, isOnlySelectRealPlayer, [&](Obj_Tribe* tribe, MyFactor) {
        // The distance has done its work in the radius test; from here the fewest valid
        // mercenaries win, however far away the tribe is. Of equal counts the first in the table
        // stays.
        best.OfferLeast(tribe, tribe->GetValidCalTargetMercenaryCount());
        return true;
    });
    return best.Choice();
}

Obj_Tribe* GetMaxCoinEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius,
                                bool isOnlySelectRealPlayer) {
    BestChoice<Obj_Tribe, int32_t> best;
    ForEachEnemy(selfObjTribe, fRadius, isOnlySelectRealPlayer, [&](Obj_Tribe* tribe, MyFactor) {
        // The choice keeps the least value, so the coins are negated: 30 and 50 are offered as -30
        // and -50, and the tribe with 50 wins. Tribes without coins are not offered, so the result
        // is null if nobody in reach has any.
        if (tribe->CurCoinNum() > 0)
            best.OfferLeast(tribe, -tribe->CurCoinNum());
        return true;
    });
    return best.Choice();
}

bool CheckIsHaveEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius) {
    bool isFound = false;
    ForEachEnemy(selfObjTribe, fRadius, false, [&](Obj_Tribe*, MyFactor) {
        isFound = true;
        // One enemy is enough, so false stops the walk at once. AI tribes count too, as the flag
        // for real players is false.
        return false;
    });
    return isFound;
}

// Gives the nearest living enemy once few are left, regardless of sight and radius. With five
// enemies left the nearest is returned, with six the result is null, as it is with none.
const Obj_Tribe* GetLastRival(const Obj_Tribe& self, bool isPlayerPreferred) {
    constexpr int32_t LAST = 5;
    int32_t count = 0;
    BestChoice<const Obj_Tribe> nearest, nearestPlayer;
    for (const Obj_Tribe* tribe : Tribes()) {
        if (!IsLivingEnemy(*tribe, self))
            continue;
        ++count;
        const MyFactor distance = Utils::GetHorizontalDistance(self.Position(), tribe->Position());
        nearest.OfferLeast(tribe, distance);
        if (!tribe->IsAI())
            nearestPlayer.OfferLeast(tribe, distance);
    }
    // This can be judged only after the loop, as the count has to be complete.
    if (count > LAST)
        return nullptr;
    // The preference is no condition: if no living enemy is a player, the nearest AI tribe is
    // returned.
    return isPlayerPreferred && nearestPlayer.Choice() ? nearestPlayer.Choice() : nearest.Choice();
}

bool IsPlayerLeftAgainst(const Obj_Tribe& self) {
    // Tests IsEliminated where IsLivingEnemy tests IsDie, so a player who is dead but not
    // eliminated still counts as left.
    for (const Obj_Tribe* tribe : Tribes())
        if (!tribe->IsAI() && !tribe->IsEliminated() && tribe->ObjID() != self.ObjID() &&
            (CombatUtil::IsCurrentModePK() || tribe->GetTeamType() != self.GetTeamType()))
            return true;
    return false;
}

Obj_Tribe* GetMinHPPercentFriendTribe(const Obj* selfObj, MyFactor fRadius, bool isOnlySelectRealPlayer) {
    // PK mode has no friends, as IsLivingEnemy treats every other tribe as an enemy there.
    if (!selfObj || CombatUtil::IsCurrentModePK())
        return nullptr;
    BestChoice<Obj_Tribe> best;
    // There is no test of ids, so a tribe that asks may be chosen itself. The least health in
    // percent wins, so 40 of 100 goes before 50 of 1000 only if that were the smaller share: 40
    // percent loses to 5.
    for (Obj_Tribe* tribe : Tribes())
        if (!tribe->IsDie() && !(isOnlySelectRealPlayer && tribe->IsAI()) &&
            tribe->GetTeamType() == selfObj->GetTeamType() &&
            Utils::GetHorizontalDistance(selfObj->Position(), tribe->Position()) <= fRadius &&
            tribe->CanSeeMe(selfObj))
            best.OfferLeast(tribe, tribe->ObjAttrLogic()->CurHpPercent());
    return best.Choice();
}

// Each tribe is measured against its own magnet range, so the nearest may be passed over: one 3
// away with range 2 is out, while one 4 away with range 5 is taken. Returns -1 when none reaches
// the place.
int32_t GetCloseMagnetTribeObjId(MyInt3 originPos) {
    BestChoice<Obj_Tribe> best;
    for (Obj_Tribe* tribe : Tribes()) {
        const MyFactor distance = Utils::GetHorizontalDistance(originPos, tribe->Position());
        if (!tribe->IsDie() && distance <= tribe->MagnetRange())
            best.OfferLeast(tribe, distance);
    }
    return best.Choice() ? best.Choice()->ObjID() : -1;
}

// Returns the object id of the first match in table order, not of the closest, or -1. The tribe's
// own radius goes into the test besides the distance.
int32_t CheckTeamAliveMemberInCircle(MyInt3 originPos, MyFactor fRadius, TeamType teamType) {
    for (const Obj_Tribe* tribe : Tribes())
        if (!tribe->IsDie() && tribe->GetTeamType() == teamType &&
            CheckInHealArea(Utils::GetHorizontalDistance(originPos, tribe->Position()), fRadius,
                            tribe->Radius()))
            return tribe->ObjID();
    return -1;
}

// Takes the distances in single precision, which makes some equal; the first of these is chosen.
Obj_Npc* GetClosetAimEnemyNpc(MyInt3 originPos, MyInt3 forward, MyFactor fNormalDistance,
                              MyFactor fMaxDistance, MyFactor fAngle, bool) {
    BestChoice<Obj_Npc, float> best;
    ForEachNpc(originPos, fMaxDistance, [&](Obj_Npc* npc, MyFactor distance) {
        // NPCs that the AI cannot aim at are left out here without a flag, unlike in
        // GetClosetEnemyNpc.
        if (npc->CanAimByAI() && IsInCone(originPos, forward, fAngle, npc->Position()))
            best.OfferLeast(npc, IntMath::abs(distance - fNormalDistance).single());
    });
    return best.Choice();
}

Obj_Npc* GetClosetEnemyNpc(MyInt3 originPos, MyFactor fRadius, MyInt3 forward, MyFactor fAngle,
                           bool ignoreCanNotAimByAI, bool) {
    BestChoice<Obj_Npc> best;
    ForEachNpc(originPos, fRadius, [&](Obj_Npc* npc, MyFactor distance) {
        if ((!ignoreCanNotAimByAI || npc->CanAimByAI()) &&
            IsInCone(originPos, forward, fAngle, npc->Position()))
            best.OfferLeast(npc, distance);
    });
    return best.Choice();
}

Obj_Npc* GetClosetDisatanceEnemyNpc(const Obj_Tribe* selfObjTribe, MyFactor fRadius, bool ignoreCanNotAimByAI,
                                    bool ingoreMonster) {
    if (!selfObjTribe)
        return nullptr;
    const MyInt3 own = selfObjTribe->Position();
    BestChoice<Obj_Npc> best; // a closed gate may stand before the closest
    ForEachNpc(own, fRadius, [&](Obj_Npc* npc, MyFactor distance) {
        // Reachability is tested last, and only for an NPC that would beat the best so far, which
        // spares path searches. If NPCs come at distances 4, 6 and 9 and the first cannot be
        // reached, 4 is refused, 6 is taken and 9 is not searched for. A refused NPC is not
        // offered, so it does not block those farther off.
        if ((!ignoreCanNotAimByAI || npc->CanAimByAI()) && (!ingoreMonster || !npc->IsMonster()) &&
            best.IsLess(distance) && PathFindingHelper::IsReachable(own, npc->Position()))
            best.OfferLeast(npc, distance);
    });
    return best.Choice();
}

} // namespace client::ObjHelper
