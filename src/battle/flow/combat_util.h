#pragma once

#include "battle/battle_types.h"
#include "battle/flow/battle_define.h"
#include "core/math/my_int3.h"
#include "core/ordered_map.h"

#include <string>

// What everybody asks about the running battle without knowing its kind. Answers about something that this
// kind of battle doesn't have are neutral ones. Making things is in objects/creation/creation.h.
namespace client {

class CombatLogic_Coin;
class CombatLogic_Poison;
class CombatLogic_SunShine;
enum class SunshineActionType : int32_t;
struct Tab_CampsiteResConsume;
struct Tab_CopySceneEvent;
struct Tab_CopyScenePoint;

namespace CombatUtil {

// The battle.
BattleType GetCurChooseBattle();
BattleType GetCurBattleType();
int32_t GetCurBattleCopySceneId();
bool IsNeedOnLine();
void SetIsNeedOnLine(bool isNeeded);
// Whether other clients compute this battle, too, so that nothing may change on this one alone.
bool IsShared();
bool IsCurrentModePK(); // every player for himself
std::string GetVoiceRoomName();
void CountBattleOver(int32_t rank, BattleType battleType, uint32_t battleTime); // for the analytics

// How far it is.
bool IsStatusEnter();
bool IsStatusOpen(); // from its opening on, also after its end
bool IsStatusEnd();
bool IsCanOperate();
int32_t GetCombatEndCDTime(); // milliseconds, -1 without a battle
int32_t GetCurPlayerCount();
int32_t GetCurNpcCount();

// Its places.
MyInt3 GetMainPlayerBornPos();
MyInt3 GetRandomRevivePos();
bool CheckPointSubType(int32_t subType, const Tab_CopyScenePoint* point);
bool CheckPointInSafeArea(const Tab_CopyScenePoint* point);
int32_t RandomSafeAreaPointId(const Tab_CopySceneEvent* event); // -1 for none
bool HasRefuge();

// How many of an item there may be at once.
bool IsSceneItemOverLimit(int32_t itemId, int32_t addCount);
int32_t GetSceneItemRemainCount(int32_t itemId);
void UpdateSceneItemLimits(const OrderedMap<int32_t, int32_t>& limits);

// The next step of a campsite's offer that lies above the value, and the last one.
void GetCampsiteConsumeByType(int32_t type, int32_t value, const Tab_CampsiteResConsume*& result,
                              const Tab_CampsiteResConsume*& max);

// The poison and the safe area. `radius` is the asker's own, in world units.
CombatLogic_Poison* GetPoisonCombatLogic();
bool IsHaveSafeArea();
bool IsSafeAreaCollapsing();
MyInt3 GetSafeAreaCenterPosition();
MyFactor GetSafeAreaRadius();
MyInt3 GetEndCollapseSafeAreaCenterPosition(); // what it shrinks to, or is
MyFactor GetEndCollapseSafeAreaRadius();
bool CheckInCurSafeArea(MyInt3 pos, MyFactor radius);
bool CheckInEndCollapseSafeArea(MyInt3 pos, MyFactor radius);
bool CheckTargetFarFromSafeDistance(MyInt3 safeCenter, MyInt3 originPos, MyInt3 targetPos,
                                    MyFactor offsetDistance);
int32_t GetAddPoisonDeltaTime();
int32_t GetAddPoisonValue();
int32_t GetPlayerPoisonMaxValue(uint64_t uGuid);
bool IsPoisonDamageMeat();
bool HasScenePoison(); // everywhere, beside that outside of the safe area
int32_t GetScenePoisonDeltaTime();
int32_t GetScenePoisonValue();

// The sunshine.
CombatLogic_SunShine* GetSunShineCombatLogic();
bool IsHaveSunshineArea();
bool IsSunshineCollapsing();
bool IsSunshineMoving();
bool IsSunshineDelay();
MyInt3 GetSunshineAreaCenterPosition();
MyFactor GetSunshineAreaRadius();
MyInt3 GetBeginSunshineAreaCenterPosition();
MyInt3 GetTargetSunshineAreaCenterPosition();
MyFactor GetTargetSunshineAreaRadius();
bool CheckInSunshineArea(MyInt3 pos, MyFactor radius);
int32_t GetPlayerSunshineMaxValue(uint64_t uGuid);
int32_t GetAddSunshineDeltaTime();
int32_t GetAddSunshineValue();
int32_t GetSunshineAddItemId();
int32_t GetSunshineCollapseReamainSec();
int32_t GetSunshineNextActionRemainSecond();
SunshineActionType GetSunshineNextActionType();
bool HasSunRevive(); // the dead become ghosts
int32_t GetAddSunReviveDeltaTime();
int32_t GetAddSunReviveValue();
int32_t GetSunReviveMaxValue();
int32_t GetGhostEliminateTime();
int32_t GetGhostReviveImpactId();

// Coins.
CombatLogic_Coin* GetCoinCombatLogic();
int32_t GetTotalGold(); // of all tribes that live
int32_t GetCurBattleWinCoinCount();
int32_t GetCurBattleTipCoinCount();
bool CanCurBattleShowCoinProgress();
float CurBattleCoinProgressValue(); // from 0 to 1
int32_t CurBattleWinnerTribeId();

// A text over the defender, for the players whom the type (a BodyTipType) means.
void ShowBodyTip(int32_t type, const Obj_Tribe* attacker, const Obj_Tribe* defender, int32_t textId);

} // namespace CombatUtil

} // namespace client
