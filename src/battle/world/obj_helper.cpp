// Relations, looks, and what the battle's rules say.
#include "battle/world/obj_helper.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/path_finding_helper.h"
#include "config/tables/tab_altar_drop_data.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/define/point_type.h"

namespace client::ObjHelper {

namespace {

// Sides are seen from the local player, so they differ from client to client; only what is neutral is so for
// all. The relations that follow are what the asker's own player sees.
struct Relation {
    // Boils both sides down to four facts, so the two forms of IsTargetType differ only in how
    // they combine them. Ownership is plain equality of the guids.
    Relation(TeamType selfTeam, ForceType selfForce, uint64_t selfGuid, TeamType targetTeam,
             ForceType targetForce, uint64_t targetGuid)
        : isSameOwner(selfGuid == targetGuid), isSelfNeutral(selfForce == ForceType::NEUTRAL),
          isTargetNeutral(targetForce == ForceType::NEUTRAL), isSameTeam(selfTeam == targetTeam) {}

    // A neutral on either side makes the teams meaningless, even when their values are equal.
    bool HasSides() const { return !isSelfNeutral && !isTargetNeutral; }

    bool isSameOwner, isSelfNeutral, isTargetNeutral, isSameTeam;
};

} // namespace

// A dead target is not ruled out, and the asker may be its own target: it is then OWN, and FRIEND
// too if it isn't neutral.
bool IsTargetType(const Obj_Character* objChar, TargetType nCompareType, const Obj_Character* targetObj) {
    if (!objChar || objChar->IsDie() || !targetObj)
        return false;
    const Relation relation(objChar->GetTeamType(), objChar->GetForceType(), objChar->OwnerTribeGuid(),
                            targetObj->GetTeamType(), targetObj->GetForceType(), targetObj->OwnerTribeGuid());
    const bool isEachAgainstAll = CombatUtil::IsCurrentModePK();
    switch (nCompareType) {
    case TargetType::OWN:
        return relation.isSameOwner;
    case TargetType::FRIEND:
        // When each fights all, team mates stop being friends and only what has the same owner is
        // left.
        return isEachAgainstAll ? relation.isSameOwner : relation.HasSides() && relation.isSameTeam;
    case TargetType::ENEMY:
        // The condition covers both terms before the question mark. A neutral asker thus has
        // everything of another owner as its enemy, other neutrals included. The reverse doesn't
        // hold: outside each-against-all, an asker with a side finds a neutral target neither
        // friend nor enemy.
        return isEachAgainstAll || relation.isSelfNeutral ? !relation.isSameOwner
                                                          : relation.HasSides() && !relation.isSameTeam;
    case TargetType::ANY:
        return true;
    case TargetType::NOTOWN:
        return !relation.isSameOwner;
    }
    return false;
}

// Works on bare values, so it can't tell whether the asker is alive; that is left to the caller.
bool IsTargetType(TeamType nSelfTeamType, ForceType nSelfForceType, uint64_t nSelfOwnerGuid,
                  TeamType nTargetTeamType, ForceType nTargetForceType, uint64_t nTargetOwnerGuid,
                  TargetType nCompareType) {
    const Relation relation(nSelfTeamType, nSelfForceType, nSelfOwnerGuid, nTargetTeamType, nTargetForceType,
                            nTargetOwnerGuid);
    const bool isEachAgainstAll = CombatUtil::IsCurrentModePK();
    switch (nCompareType) {
    case TargetType::OWN:
        // Outside each-against-all, neutrals count as one owner: two neutrals with guids 5 and 9
        // are OWN here, while the first form, which compares guids, says no.
        return !isEachAgainstAll && relation.isSelfNeutral ? relation.isTargetNeutral : relation.isSameOwner;
    case TargetType::FRIEND:
        return isEachAgainstAll ? relation.isSameOwner : relation.HasSides() && relation.isSameTeam;
    case TargetType::ENEMY:
        // A neutral asker has no enemies here unless each fights all, since HasSides fails for it.
        return isEachAgainstAll ? !relation.isSameOwner : relation.HasSides() && !relation.isSameTeam;
    default:
        return false;
    }
}

bool IsObjMainPlayerByGuid(uint64_t lGuid) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // False as long as there is no main player, whatever the guid.
    return player && player->Guid() == lGuid;
}

int32_t GetTeamEffectId(int32_t tribeId) {
    const Obj_Tribe* tribe = ObjManager::Instance().Find<Obj_Tribe>(tribeId);
    // A missing tribe gives no row either, so the one check below covers both, and the tribe can
    // be used after it.
    const Tab_ObjTribeBaseAttr* row = tribe ? tribe->ObjTribeBaseAttr() : nullptr;
    if (!row)
        return -1;
    // Asked first, so the own side keeps its model in every mode.
    if (tribe->GetForceType() == ForceType::OWN)
        return row->OwnCharModelID;
    // When each fights all, friends get the enemy model. Neutrals get it in every mode, as there
    // is no model of their own here.
    const bool isFriend = tribe->GetForceType() == ForceType::FRIEND && !CombatUtil::IsCurrentModePK();
    return isFriend ? row->FriendCharModelID : row->EnemyCharModelID;
}

// The view points at text held elsewhere and keeps no copy, so it must not outlive the table row
// it came from.
std::string_view GetAltarRequireIcon(const Tab_AltarDropData* data) {
    if (!data)
        return {};
    switch (static_cast<AltarRequireType>(data->RequireType)) {
    case AltarRequireType::ART_RES: {
        // A resource has its icon in the scene item table, under the id in RequireResType; without
        // such a row the result is empty. The hearts below carry theirs in the altar's own row.
        const Tab_ObjSceneItemBaseAttr* item =
            TableManager::GetObjSceneItemBaseAttrByID(data->RequireResType, 0);
        return item ? std::string_view(item->Icon) : std::string_view();
    }
    case AltarRequireType::ART_RED_HEART:
    case AltarRequireType::ART_GOLD_HEART:
        return data->RequireIcon;
    default:
        return {};
    }
}

void ResetPosToTerrain(Obj& obj) {
    obj.SetPosition(PathFindingHelper::GetGroundPosition(obj.Position()));
}

int32_t GetSceneItemCount() {
    return ObjManager::Instance().GetAllSceneItemNum();
}

// This and the functions below hand their arguments to CombatUtil and return its answer unchanged,
// so the rules are to be changed there.
bool CheckInSunshineArea(MyInt3 pos, MyFactor radius) {
    return CombatUtil::CheckInSunshineArea(pos, radius);
}

bool CheckInCurSafeArea(MyInt3 pos, MyFactor radius) {
    return CombatUtil::CheckInCurSafeArea(pos, radius);
}

bool CheckInEndCollapseSafeArea(MyInt3 pos, MyFactor radius) {
    return CombatUtil::CheckInEndCollapseSafeArea(pos, radius);
}

int32_t GetPlayerPoisonMaxValue(uint64_t uGuid) {
    return CombatUtil::GetPlayerPoisonMaxValue(uGuid);
}

int32_t GetAddPoisonDeltaTime() {
    return CombatUtil::GetAddPoisonDeltaTime();
}

int32_t GetAddPoisonValue() {
    return CombatUtil::GetAddPoisonValue();
}

int32_t GetPlayerSunshineMaxValue(uint64_t uGuid) {
    return CombatUtil::GetPlayerSunshineMaxValue(uGuid);
}

int32_t GetAddSunshineDeltaTime() {
    return CombatUtil::GetAddSunshineDeltaTime();
}

int32_t GetAddSunshineValue() {
    return CombatUtil::GetAddSunshineValue();
}

// The ghost's sunshine values go by the name of sun revive in CombatUtil, and are asked for
// separately from the sunshine values above.
int32_t GetGhostAddSunshineDeltaTime() {
    return CombatUtil::GetAddSunReviveDeltaTime();
}

int32_t GetGhostAddSunshineValue() {
    return CombatUtil::GetAddSunReviveValue();
}

// What is returned is the sun revive maximum, not an amount added at a time as in the function
// before.
int32_t GetGhostReviveSunshineValue() {
    return CombatUtil::GetSunReviveMaxValue();
}

int32_t GetGhostEliminateTime() {
    return CombatUtil::GetGhostEliminateTime();
}

} // namespace client::ObjHelper
