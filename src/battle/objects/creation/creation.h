#pragma once

#include "battle/battle_types.h"
#include "core/define/obj_type.h"
#include "core/define/team_type.h"
#include "core/math/my_int3.h"
#include "core/my_action.h"
#include "core/ordered_map.h"

#include <vector>

// Makes the battle's objects from their table rows. Each call draws a guid and then an id, so their order is
// part of the game. The result is the new object's id, or -1 when a row is missing. Positions are world
// units, directions degrees, and a point is one of the map.
namespace client {

struct TribeChooseData;

// Whose a new object is.
struct ObjOwner {
    int32_t ObjId = -1;
    int32_t TribeObjId = -1;
    uint64_t TribeGuid = 0;
    client::ForceType ForceType = client::ForceType::NEUTRAL;
    client::TeamType TeamType = client::TeamType::INVALID;
    int32_t KillerTribeObjId = -1; // for whose death it came

    static ObjOwner Of(const Obj_Character& character);
};

struct ObjPlace {
    MyFactor X = MyFactor::zero;
    MyFactor Y = MyFactor::zero;
    MyFactor Z = MyFactor::zero;
    MyFactor Dir = MyFactor::zero;

    static ObjPlace At(MyInt3 position, MyInt3 forward = MyInt3::forward);
    static ObjPlace OnGround(MyInt3 position, MyInt3 forward = MyInt3::forward); // whatever its height
};

// Coins of three sizes, which are summoned units: their ids, and what they are worth.
struct MixCoins {
    int32_t SmallId, MiddleId, BigId;
    int32_t SmallValue, MiddleValue, BigValue;

    static MixCoins FromSettings();
};

namespace CombatUtil {

// Tribes and their mercenaries. A guid of 0 is replaced; a new object id is drawn when `forceObjId` is -1.
int32_t CreatePlayer(const TribeChooseData& tribe, uint64_t& guid, int32_t nSceneEventId, int32_t nImpactId,
                     int32_t forceObjId);
// In place, when it is dead.
void RevivePlayer(const TribeChooseData& tribe, uint64_t guid, int32_t objId, int32_t nSceneEventId,
                  int32_t nImpactId, MyFactor posX, MyFactor posZ);
// 0 when there is no such mercenary, or no room for it.
int32_t CreateMercenary(int32_t tabBaseAttrDataID, uint64_t ownerGuid, int32_t ownerObjID,
                        ForceType forceType, MyFactor fDir, int32_t index, bool isAddTeam);

// What stands on the map. These draw an object id also when they fail, and return it.
int32_t CreatePointNpc(int32_t nSceneEventId, int32_t nScenePointId, const MyAction<int32_t>& deadCallback,
                       int32_t nAIFirstPointId = -1);
int32_t CreatePointSceneItem(int32_t nSceneEventId, int32_t nScenePointId);
int32_t CreatePointTalentCardItem(int32_t nSceneEventId, int32_t nScenePointId);

int32_t CreateNpcById(int32_t nNpcId, MyFactor fPosX, MyFactor fPosZ, MyFactor fDir, int32_t nAIFirstPointId,
                      const MyAction<int32_t>& deadCallback); // which gets the NPC's id when it is released
int32_t CreateEnergyPointNpc(int32_t nNpcId, MyFactor fPosX, MyFactor fPosZ, MyFactor fDir,
                             int32_t nAIFirstPointId, const MyAction<int32_t>& deadCallback);
int32_t CreateSceneModel(int32_t nSceneModelId, MyFactor posX, MyFactor posZ, MyInt3 forward);
int32_t CreateSceneBlock(int32_t nSceneEventId, int32_t nScenePointId);
int32_t CreateAltar(int32_t nSceneEventId, int32_t nScenePointId); // a kind drawn by the point's drop data
int32_t CreateRefuge(int32_t nSceneEventId, int32_t nScenePointId);
int32_t CreateEnergyPoint(int32_t nSceneEventId, int32_t nScenePointId);
int32_t CreatePedestal(int32_t nSceneEventId, int32_t nScenePointId);
int32_t CreateResBuilding(int32_t nSceneEventId, int32_t nScenePointId, int32_t nBuildingBaseId);
int32_t CreateSceneResHeap(int32_t nSceneEventId, int32_t nScenePointId, int32_t heapBaseId);
int32_t CreateSceneResHeap(int32_t heapBaseId, const ObjPlace& place, const ObjOwner& owner);
// What a dead player leaves; the heap depends on how far the tribe had come.
int32_t CreatePlayerDeadResHeap(int32_t nObjId, uint64_t lGuid, int32_t age, ForceType forceType,
                                MyFactor posX, MyFactor posZ, MyFactor dir);
int32_t CreateGrass(int32_t nGrassId, MyFactor posX, MyFactor posZ);
int32_t CreateGrave(const Obj_Tribe* tribe);

// Summoned units: carried by the owner, set down beside it, or somewhere on a ring around a character.
int32_t CreateBindSummoned(int32_t sumItemAttrId, const ObjOwner& owner, SummonSlotType slotType);
int32_t CreateBindSummoned(int32_t sumItemAttrId, const ObjOwner& owner, const ObjPlace& place,
                           SummonSlotType slotType);
int32_t CreateSummonedOnPosition(int32_t sumItemAttrId, const ObjOwner& owner, const ObjPlace& place,
                                 SummonSlotType slotType);
void createSummonInRamge(const Obj_Character& objChar, int32_t nSummonedId, MyFactor fMinRange,
                         MyFactor fMaxRange, SummonSlotType sumSlotType);
int32_t CreatePointSummoned(int32_t nSceneEventId, int32_t nScenePointId, int32_t stage);

// Items to pick up. Integer positions are thousandths of a world unit, times milliseconds.
int32_t CreateResource(int32_t nItemId, int32_t ownerObjId, int32_t posX, int32_t posZ,
                       MyFactor dropMinDistance, MyFactor dropMaxDistance);
int32_t CreateDelayResource(int32_t nItemId, int32_t ownerObjId, int32_t posX, int32_t posZ,
                            MyFactor dropMinDistance, MyFactor dropMaxDistance, int32_t delayTime);
bool CreateKillResource(int32_t nItemId, int32_t count, const Obj_Tribe* attacker, const Obj_Tribe* defender,
                        MyInt3 pos);
int32_t CreateTalentCardItem(int32_t weaponItemId, MyFactor posX, MyFactor posZ, ForceType nForceType,
                             TeamType nTeamType, int32_t ownerObjId, int32_t ownerTribeObjId,
                             uint64_t ownerTribeGuid);
MyInt3 RandomCirclePos(MyInt3 pos, MyFactor minR, MyFactor maxR);

// A sum as coins, dropped at the character or on a ring around it.
void GetMixCoinNum(int32_t nTotal, const MixCoins& coins, int32_t& nSmallCount, int32_t& nMiddleCount,
                   int32_t& nBigCount);
void CreateMixCoin(const Obj_Character& objChar, int32_t nCount, const MixCoins& coins,
                   SummonSlotType sumSlotType = SummonSlotType::DEFAULT, int32_t nKillerObjId = -1);
void CreateMixCoinInRange(const Obj_Character& objChar, int32_t nCount, const MixCoins& coins,
                          MyFactor fMinRange, MyFactor fMaxRange, SummonSlotType sumSlotType);

// What a dead tribe leaves: adds what it carried, what the drop list gives, and the card, to the items and
// buffs. The last two keep their values when the tribe is gone.
void CreateTribeItems(int32_t ownerTribeObjID, uint64_t ownerTribeGuid, int32_t dropListId, int32_t cardId,
                      int32_t cardCount, OrderedMap<int32_t, int32_t>& items, std::vector<int32_t>& buffs,
                      int32_t& tribeMeatLimit, int32_t& weaponItemId);
void DropItemToTribe(Obj_Tribe& objTribe, const OrderedMap<int32_t, int32_t>& items,
                     const std::vector<int32_t>& buffs, int32_t tribeMeatLimit, bool addItems);
int32_t GetItemTotalCount(const OrderedMap<int32_t, int32_t>& items);
bool HasAllOf(const Obj_Tribe& tribe, int32_t impactId); // as much of a gift as it can have
void GiveBuff(Obj_Tribe& objTribe, int32_t impactId);    // of what is new to him the local player gets a tip

} // namespace CombatUtil

} // namespace client
