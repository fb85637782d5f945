#pragma once

#include "battle/battle_types.h"
#include "core/define/obj_type.h"
#include "core/define/team_type.h"
#include "core/math/my_int3.h"
#include "core/ordered_map.h"

#include <string_view>
#include <vector>

// What battle logic asks about the objects around. Distances are world units and mostly horizontal, angles
// are the whole opening in degrees, and edges count as inside. Candidates come in the order of their table or
// tree, which is part of the game. Lists are cleared first, and objects that were released are never found.
namespace client {

struct Tab_AltarDropData;

namespace ObjHelper {

// Everybody in an area. Tribes stand where their first mercenary stands; a unit that is carried stands
// nowhere.
void GetTargetMerInCircle(MyInt3 originPos, MyFactor fRadius, std::vector<Obj_Mercenary*>& objMerList);
void GetTargetNpcInCircle(MyInt3 originPos, MyFactor fRadius, bool ignoreCanNotAimByAI,
                          std::vector<Obj_Npc*>& objNpcList);
void GetTargetSumInCircle(MyInt3 originPos, MyFactor fRadius, std::vector<Obj_Summoned*>& objSumList);
// Adds those that the map doesn't have yet. -1 ignores nobody; the last flag leaves out friends.
void GetTargetTribeInCircle(MyInt3 originPos, MyFactor fRadius, bool bCheckAlive, int32_t nIgnoreObjId,
                            bool bCheckForceType, OrderedMap<int32_t, Obj_Tribe*>& objDict);

// With `bCenterPosInSector` the sector begins one radius behind the origin.
void GetTargetNpcInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                 bool bCenterPosInSector, std::vector<Obj_Npc*>& objNpcList);
void GetTargetMerInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                 bool bCenterPosInSector, std::vector<Obj_Mercenary*>& objMerList);
void GetTargetSumInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                 bool bCenterPosInSector, std::vector<Obj_Summoned*>& objSumList);
void GetTargetTribeInForwardSector(MyInt3 originPos, MyInt3 forwardDir, MyFactor fRadius, MyFactor fAngles,
                                   bool bCenterPosInSector, std::vector<Obj_Tribe*>& objTribeList);

// Reaches fLength ahead and fWidth to each side.
void GetTargetNpcInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                   std::vector<Obj_Npc*>& objNpcList);
void GetTargetMerInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                   std::vector<Obj_Mercenary*>& objMerList);
void GetTargetSumInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                   std::vector<Obj_Summoned*>& objSumList);
void GetTargetTribeInForwardRecangle(MyInt3 originPos, MyInt3 forwardDir, MyFactor fWidth, MyFactor fLength,
                                     std::vector<Obj_Tribe*>& objTribeList);

// Whether the position lies in the model's first shape, seen from above.
bool IsInModelShape(int32_t modelId, MyInt3 center, MyInt3 forward, MyInt3 position, bool isInWithoutShape);

// Whether the target is to the asker what `nCompareType` says. The two forms differ on purpose: only the
// first knows ANY and NOTOWN, and enemies of neutral askers. It denies everything to a dead asker.
bool IsTargetType(const Obj_Character* objChar, TargetType nCompareType, const Obj_Character* targetObj);
bool IsTargetType(TeamType nSelfTeamType, ForceType nSelfForceType, uint64_t nSelfOwnerGuid,
                  TeamType nTargetTeamType, ForceType nTargetForceType, uint64_t nTargetOwnerGuid,
                  TargetType nCompareType);

// The best tribe around; none when there is none. A tribe that the asker can't see doesn't count.
Obj_Tribe* GetClosetAimTribe(TargetType targetType, const Obj_Character* selfObj, MyFactor fNormalDistance,
                             MyFactor fMaxDistance, MyFactor fAngle); // nearest to the normal distance
Obj_Tribe* GetClosetTribe(TargetType targetType, const Obj_Character* selfObj, MyInt3 originPos,
                          MyFactor fRadius, MyInt3 forward, MyFactor fAngle, bool isFindAddObj);
Obj_Tribe* GetClosetDisatanceEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius,
                                        bool isOnlySelectRealPlayer);
Obj_Tribe* GetMinMerEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius, bool isOnlySelectRealPlayer);
Obj_Tribe* GetMaxCoinEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius, bool isOnlySelectRealPlayer);
Obj_Tribe* GetMinHPPercentFriendTribe(const Obj* selfObj, MyFactor fRadius, bool isOnlySelectRealPlayer);
bool CheckIsHaveEnemyTribe(const Obj_Tribe* selfObjTribe, MyFactor fRadius);
// The nearest enemy, also one whom nobody sees, when only five or fewer live. Who prefers players gets a bot
// only when none of them is left.
const Obj_Tribe* GetLastRival(const Obj_Tribe& self, bool isPlayerPreferred);
bool IsPlayerLeftAgainst(const Obj_Tribe& self);    // who may lie dead, but can come back
int32_t GetCloseMagnetTribeObjId(MyInt3 originPos); // whose magnet reaches the place, or -1
// The first living tribe of the team whose circle reaches into this one, or -1.
int32_t CheckTeamAliveMemberInCircle(MyInt3 originPos, MyFactor fRadius, TeamType teamType);

Obj_Npc* GetClosetAimEnemyNpc(MyInt3 originPos, MyInt3 forward, MyFactor fNormalDistance,
                              MyFactor fMaxDistance, MyFactor fAngle, bool ignoreCanNotAimByAI);
Obj_Npc* GetClosetEnemyNpc(MyInt3 originPos, MyFactor fRadius, MyInt3 forward, MyFactor fAngle,
                           bool ignoreCanNotAimByAI, bool isFindAddObj);
Obj_Npc* GetClosetDisatanceEnemyNpc(const Obj_Tribe* selfObjTribe, MyFactor fRadius, bool ignoreCanNotAimByAI,
                                    bool ingoreMonster);

// The closest altar without a colour. All that pass go into the list, when there is one; the flags tell of
// which sorts they are and are never cleared.
Obj_Altar* GetClosetAltar(const Obj_Tribe* tribe, MyInt3 originPos, MyFactor curRadius, bool bInSafeArea,
                          MyFactor safeOffsetDistance, bool bInSunshineArea, bool bIgnoreCD, bool bIgnoreHave,
                          bool bIgnoreLimit, bool bCheckCanOpen, std::vector<Obj_Altar*>* list, bool& hasBase,
                          bool& hasColor);
Obj_Altar* GetColorAltar(const Obj_Tribe* tribe, int32_t color, const std::vector<Obj_Altar*>* list,
                         Obj_Altar* nullResult);

// Things to fetch. Random choices draw only when there are several. Full distances.
Obj_ResourceHeap* GetRandomResHeap(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea,
                                   bool bInSunshineArea);
Obj_TalentCardItem* GetRandomTalentCardItem(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea,
                                            bool bInSunshineArea);
Obj_SceneItem* GetRandomRes(MyInt3 originPos, MyFactor fRadius, bool bInSafeArea, bool bInSunshineArea,
                            const std::vector<int32_t>* ignoreObjIdList);
Obj_SceneItem* GetCloseRes(MyInt3 originPos, MyFactor fRadius, bool bIsCreatedByTribe, bool bInSafeArea,
                           bool bInSunshineArea, const std::vector<int32_t>* ignoreObjIdList);
Obj_SceneItem* GetCloseRes(MyInt3 originPos);
Obj_TalentCardItem* GetCloseTalentCardItem(MyInt3 originPos);
Obj_Grave* GetCloseGrave(MyInt3 originPos, MyFactor fRadius);
Obj_Refuge* GetCloseRefuge(const Obj_Tribe* tribe); // that may still revive the tribe
Obj_Pedestal* GetCanPickPedestal(int32_t nTribeObjId);
Obj_Pedestal* GetCloseFreePedestal(MyInt3 originPos, MyFactor fRadius); // out of the mist
Obj_Summoned* FindSceneSummoned(MyInt3 originPos, MyFactor curRadius);  // within a tribe's reach

// Kinds, colours, looks.
constexpr bool IsObjMainPlayer(ObjType objType) {
    return objType == ObjType::OBJ_MAIN_PLAYER;
}
constexpr bool IsObjTribeType(ObjType objType) {
    return objType == ObjType::OBJ_MAIN_PLAYER || objType == ObjType::OBJ_OTHER_PLAYER;
}
constexpr bool isObjNeedGroundPos(ObjType objType) {
    return objType != ObjType::OBJ_RES_BUILDING;
}
constexpr TeamColor GetTeamColorByTeamType(TeamType teamType) {
    const auto team = static_cast<int32_t>(teamType);
    return team >= 0 && team < static_cast<int32_t>(TeamColor::MAX) ? static_cast<TeamColor>(team)
                                                                    : TeamColor::MAX;
}
constexpr int32_t GetNpcKey(int32_t nResAreaObjId, int32_t nNpcIndex) {
    return nResAreaObjId * 100 + nNpcIndex;
}
bool IsObjMainPlayerByGuid(uint64_t lGuid);
int32_t GetTeamEffectId(int32_t tribeId); // the model of the tribe's side, or -1
std::string_view GetAltarRequireIcon(const Tab_AltarDropData* data);
void ResetPosToTerrain(Obj& obj);
int32_t GetSceneItemCount();

// The battle's areas, and the values of the kind of battle that has them; 0 in others.
constexpr bool CheckInHealArea(MyFactor fDistance, MyFactor fSaveRadius, MyFactor fTribeRadius) {
    return fDistance <= fSaveRadius + fTribeRadius;
}
bool CheckInSunshineArea(MyInt3 pos, MyFactor radius);
bool CheckInCurSafeArea(MyInt3 pos, MyFactor radius);
bool CheckInEndCollapseSafeArea(MyInt3 pos, MyFactor radius);
int32_t GetPlayerPoisonMaxValue(uint64_t uGuid);
int32_t GetAddPoisonDeltaTime();
int32_t GetAddPoisonValue();
int32_t GetPlayerSunshineMaxValue(uint64_t uGuid);
int32_t GetAddSunshineDeltaTime();
int32_t GetAddSunshineValue();
int32_t GetGhostAddSunshineDeltaTime();
int32_t GetGhostAddSunshineValue();
int32_t GetGhostReviveSunshineValue();
int32_t GetGhostEliminateTime();

} // namespace ObjHelper

} // namespace client
