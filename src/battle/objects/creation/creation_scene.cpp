// What stands on the map, and what NPCs and dead tribes leave there.
#include "battle/flow/drop_manager.h"
#include "battle/objects/creation/creation.h"
#include "battle/objects/creation/creation_frame.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_altar_base_attr.h"
#include "config/tables/tab_obj_energy_point_base_attr.h"
#include "config/tables/tab_obj_grass_base_attr.h"
#include "config/tables/tab_obj_grave.h"
#include "config/tables/tab_obj_mer_base_attr.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/tab_obj_pedestal_base_attr.h"
#include "config/tables/tab_obj_refuge_base_attr.h"
#include "config/tables/tab_obj_res_building_base_attr.h"
#include "config/tables/tab_obj_res_heap_base_attr.h"
#include "config/tables/tab_obj_scene_block_base_attr.h"
#include "config/tables/tab_obj_scene_item_base_attr.h"
#include "config/tables/tab_obj_scene_model_base_attr.h"
#include "config/tables/tab_obj_talent_card_item_base_attr.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "core/log_util.h"
#include "core/math/utils_geometry.h"

namespace client {

namespace {

// Records hold a direction as an angle, not as a vector. It is measured in degrees from
// MyInt3::forward, so that vector itself gives 0.
MyFactor DirectionOf(MyInt3 forward) {
    return Utils::CalculateHorizontalDegAngle(MyInt3::forward, forward);
}

// The base id is passed separately from the point because altars, buildings and heaps take their
// row from elsewhere than the point's DataID. A missing point or row gives -1 before any id is
// drawn. Callers may therefore pass null and leave the check to this function.
template <typename Row>
int32_t CreateOnPoint(ObjType kind, ObjInitType type, int32_t sceneEventId, const Tab_CopyScenePoint* point,
                      int32_t baseId, const Row* row) {
    if (!point || !row)
        return -1;
    Obj_Init_Data data = NewInitData(type, baseId, row->CharModelID);
    PlaceAt(data, sceneEventId, *point);
    data.PointId = point->Id;
    return Create(kind, data);
}

// For the kinds whose point names the row itself.
template <typename Lookup>
int32_t CreateOnPoint(ObjType kind, ObjInitType type, int32_t sceneEventId, int32_t pointId,
                      const Lookup& lookup) {
    // The row can only be looked up once the point is known, since its DataID is the key.
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(pointId, 0);
    // Passing the point itself and not its id selects the overload above. Without a point it gets
    // null for both and returns -1.
    return CreateOnPoint(kind, type, sceneEventId, point, point ? point->DataID : -1,
                         point ? lookup(point->DataID) : nullptr);
}

// Their object id is older than their guid, and used up in any case.
template <typename Lookup>
int32_t CreateWithFirstId(ObjType kind, int32_t sceneEventId, int32_t pointId, const Lookup& lookup,
                          const MyAction<int32_t>& deadCallback = {}, int32_t firstWayPointId = -1) {
    // Drawn ahead of both look-ups, so the sequence of ids does not depend on whether the tables
    // have the entries.
    const int32_t objId = IDGenerator::GenerateObjID();
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(pointId, 0);
    const auto* row = point ? lookup(point->DataID) : nullptr;
    // The drawn id is returned here as well, although no object carries it. A caller cannot
    // recognise the failure by -1, as it can with CreateOnPoint.
    if (!row)
        return objId;
    // Filled by hand, because NewInitData would draw a second object id.
    Obj_Init_Data data;
    data.Guid = IDGenerator::GenerateGuid();
    data.ObjID = objId;
    data.DataType = ObjInitType::TOTEM;
    data.BaseAttrID = point->DataID;
    data.ObjModelID = row->CharModelID;
    PlaceAt(data, sceneEventId, *point);
    data.DeadCallback = deadCallback;
    data.AIFirstPointId = firstWayPointId;
    // Decided at compile time, so that the same template also accepts rows that have no MoveSpeed;
    // their records keep the default speed.
    if constexpr (requires { row->MoveSpeed; })
        data.MoveSpeed = MyFactor(static_cast<float>(row->MoveSpeed));
    return Create(kind, data);
}

} // namespace

// Of the creators that use CreateWithFirstId, this one alone passes a callback for the death and a
// first way point. The others leave them at an empty callback and -1.
int32_t CombatUtil::CreatePointNpc(int32_t nSceneEventId, int32_t nScenePointId,
                                   const MyAction<int32_t>& deadCallback, int32_t nAIFirstPointId) {
    return CreateWithFirstId(
        ObjType::OBJ_NPC, nSceneEventId, nScenePointId,
        [](int32_t id) { return TableManager::GetObjNpcBaseAttrByID(id, 0); }, deadCallback, nAIFirstPointId);
}

// The item's id is the DataID of the point. Neither an owner nor drop distances are set, unlike
// for an item from CreateResource.
int32_t CombatUtil::CreatePointSceneItem(int32_t nSceneEventId, int32_t nScenePointId) {
    return CreateWithFirstId(ObjType::OBJ_SCENE_ITEM, nSceneEventId, nScenePointId,
                             [](int32_t id) { return TableManager::GetObjSceneItemBaseAttrByID(id, 0); });
}

// The card looks where the point faces and has no owner, whereas CreateTalentCardItem draws a
// direction and enters an owner.
int32_t CombatUtil::CreatePointTalentCardItem(int32_t nSceneEventId, int32_t nScenePointId) {
    return CreateWithFirstId(ObjType::OBJ_TALENT_CARD_ITEM, nSceneEventId, nScenePointId, [](int32_t id) {
        return TableManager::GetObjTalentCardItemBaseAttrByID(id, 0);
    });
}

// Makes the same kind of record as CreatePointNpc, but without a scene event, since no point is
// involved. An unknown id gives -1 here, while CreatePointNpc returns the id it has drawn.
int32_t CombatUtil::CreateNpcById(int32_t nNpcId, MyFactor fPosX, MyFactor fPosZ, MyFactor fDir,
                                  int32_t nAIFirstPointId, const MyAction<int32_t>& deadCallback) {
    const Tab_ObjNpcBaseAttr* row = TableManager::GetObjNpcBaseAttrByID(nNpcId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::TOTEM, nNpcId, row->CharModelID);
    data.PosX = fPosX;
    data.PosZ = fPosZ;
    data.Dir = fDir;
    data.MoveSpeed = MyFactor(static_cast<float>(row->MoveSpeed));
    data.AIFirstPointId = nAIFirstPointId;
    data.DeadCallback = deadCallback;
    return Create(ObjType::OBJ_NPC, data);
}

// Behaves exactly like CreateNpcById, so a change there applies to these NPCs, too.
int32_t CombatUtil::CreateEnergyPointNpc(int32_t nNpcId, MyFactor fPosX, MyFactor fPosZ, MyFactor fDir,
                                         int32_t nAIFirstPointId, const MyAction<int32_t>& deadCallback) {
    return CreateNpcById(nNpcId, fPosX, fPosZ, fDir, nAIFirstPointId, deadCallback);
}

// Takes the direction as a vector and stores it as an angle; height and owner keep their defaults.
int32_t CombatUtil::CreateSceneModel(int32_t nSceneModelId, MyFactor posX, MyFactor posZ, MyInt3 forward) {
    const Tab_ObjSceneModelBaseAttr* row = TableManager::GetObjSceneModelBaseAttrByID(nSceneModelId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::SCENE_MODEL, nSceneModelId, row->CharModelID);
    data.PosX = posX;
    data.PosZ = posZ;
    data.Dir = DirectionOf(forward);
    return Create(ObjType::OBJ_SCENE_MODEL, data);
}

int32_t CombatUtil::CreateSceneBlock(int32_t nSceneEventId, int32_t nScenePointId) {
    return CreateOnPoint(ObjType::OBJ_SCENE_BLOCK, ObjInitType::SCENE_BLOCK, nSceneEventId, nScenePointId,
                         [](int32_t id) { return TableManager::GetObjSceneBlockBaseAttrByID(id, 0); });
}

// The point's DataID names drop data and not an altar: the drop decides which altar appears. That
// is why the row is found here and passed on with the id of the result, and why the overload that
// looks up by DataID does not fit.
int32_t CombatUtil::CreateAltar(int32_t nSceneEventId, int32_t nScenePointId) {
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(nScenePointId, 0);
    if (!point)
        return -1;
    const DropResultList& results = DropManager::Instance().GetDropResultByDropDataId(point->DataID);
    // Has to come before the first result is read below.
    if (results.empty())
        return -1;
    // Several results do not stop the creation. With three of them the log shows 3 and the first
    // one is used.
    if (results.size() > 1)
        LogUtil::ErrorLog("create altar building warning random result count {0}", results.size());
    const DropResult result = results[0];
    // The result id is only a key for the altar table if the type says so; with another type it
    // could hit an unrelated row.
    if (result.resultType != static_cast<int32_t>(DropItemType::DIT_ALTAR_BUILDING)) {
        LogUtil::ErrorLog("error to create altar by drop result type {0}", result.resultType);
        return -1;
    }
    const Tab_ObjAltarBaseAttr* row = TableManager::GetObjAltarBaseAttrByID(result.resultId, 0);
    // Only logged, with no return: CreateOnPoint gets the null row and answers -1.
    if (!row)
        LogUtil::ErrorLog("create altar faild by base attr id {0}", result.resultId);
    return CreateOnPoint(ObjType::OBJ_ALTAR, ObjInitType::ALTAR, nSceneEventId, point, result.resultId, row);
}

int32_t CombatUtil::CreateRefuge(int32_t nSceneEventId, int32_t nScenePointId) {
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(nScenePointId, 0);
    // This look-up serves the log alone, as CreateOnPoint repeats it and returns -1 for a missing
    // row. A missing point gives -1 without a message.
    if (point && !TableManager::GetObjRefugeBaseAttrByID(point->DataID, 0))
        LogUtil::ErrorLog("create refuge faild by base attr id {0}", point->DataID);
    return CreateOnPoint(ObjType::OBJ_REFUGE, ObjInitType::REFUGE, nSceneEventId, nScenePointId,
                         [](int32_t id) { return TableManager::GetObjRefugeBaseAttrByID(id, 0); });
}

// Creates the energy point itself from its own table; the NPC from CreateEnergyPointNpc is a
// separate object.
int32_t CombatUtil::CreateEnergyPoint(int32_t nSceneEventId, int32_t nScenePointId) {
    return CreateOnPoint(ObjType::OBJ_ENERGY_POINT, ObjInitType::ENERGY_POINT, nSceneEventId, nScenePointId,
                         [](int32_t id) { return TableManager::GetObjEnergyPointBaseAttrByID(id, 0); });
}

int32_t CombatUtil::CreatePedestal(int32_t nSceneEventId, int32_t nScenePointId) {
    return CreateOnPoint(ObjType::OBJ_PEDESTAL, ObjInitType::PEDESTAL, nSceneEventId, nScenePointId,
                         [](int32_t id) { return TableManager::GetObjPedestalBaseAttrByID(id, 0); });
}

// The point gives only the place, and the caller names the building, so the same point can hold
// different buildings. The point's DataID is not used.
int32_t CombatUtil::CreateResBuilding(int32_t nSceneEventId, int32_t nScenePointId, int32_t nBuildingBaseId) {
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(nScenePointId, 0);
    const Tab_ObjResBuildingBaseAttr* row = TableManager::GetObjResBuildingBaseAttrByID(nBuildingBaseId, 0);
    // Logs a missing row only if the point exists; in both cases CreateOnPoint returns -1.
    if (point && !row)
        LogUtil::ErrorLog("create res area faild by base attr id {0}", nBuildingBaseId);
    return CreateOnPoint(ObjType::OBJ_RES_BUILDING, ObjInitType::RES_BUILDING, nSceneEventId, point,
                         nBuildingBaseId, row);
}

// As with buildings, the heap's id comes from the caller and the point gives only the place. A
// missing point or row ends in -1 without a message.
int32_t CombatUtil::CreateSceneResHeap(int32_t nSceneEventId, int32_t nScenePointId, int32_t heapBaseId) {
    return CreateOnPoint(ObjType::OBJ_RES_HEAP, ObjInitType::RES_HEAP, nSceneEventId,
                         TableManager::GetCopyScenePointByID(nScenePointId, 0), heapBaseId,
                         TableManager::GetObjResHeapBaseAttrByID(heapBaseId, 0));
}

// For a heap away from scene points: place and owner come from the caller, height included. No
// scene event or point id is entered.
int32_t CombatUtil::CreateSceneResHeap(int32_t heapBaseId, const ObjPlace& place, const ObjOwner& owner) {
    const Tab_ObjResHeapBaseAttr* row = TableManager::GetObjResHeapBaseAttrByID(heapBaseId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::RES_HEAP, heapBaseId, row->CharModelID);
    // This overload copies the values unchanged, because an ObjPlace is already in units and holds
    // its direction as an angle.
    PlaceAt(data, place);
    SetOwner(data, owner);
    return Create(ObjType::OBJ_RES_HEAP, data);
}

// The age selects the kind of heap through the global settings, so an age whose id has no row
// leaves no heap and returns -1.
int32_t CombatUtil::CreatePlayerDeadResHeap(int32_t nObjId, uint64_t lGuid, int32_t age, ForceType forceType,
                                            MyFactor posX, MyFactor posZ, MyFactor dir) {
    const int32_t heapBaseId = GlobalConfig::GetPlayerDeadResHeapIdByAge(age);
    const Tab_ObjResHeapBaseAttr* row = TableManager::GetObjResHeapBaseAttrByID(heapBaseId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::RES_HEAP, heapBaseId, row->CharModelID);
    data.PosX = posX;
    data.PosZ = posZ;
    data.Dir = dir;
    data.ForceType = forceType;
    // A tribe belongs to itself, so its object id is entered both as the owner and as the owning
    // tribe.
    data.OwnerObjID = data.OwnerTribeObjID = nObjId;
    data.OwnerTribeGuid = lGuid;
    data.CreatResByDropList = false; // but what the tribe carried
    return Create(ObjType::OBJ_RES_HEAP, data);
}

// Sets nothing but the place on the ground plane, so the direction and the owner stay at the
// record's defaults.
int32_t CombatUtil::CreateGrass(int32_t nGrassId, MyFactor posX, MyFactor posZ) {
    const Tab_ObjGrassBaseAttr* row = TableManager::GetObjGrassBaseAttrByID(nGrassId, 0);
    if (!row)
        return -1;
    Obj_Init_Data data = NewInitData(ObjInitType::GRASS, nGrassId, row->CharModelID);
    data.PosX = posX;
    data.PosZ = posZ;
    return Create(ObjType::OBJ_GRASS, data);
}

// Each look-up needs the one before it, and a null is handed down the chain. The single test below
// thus also covers a missing tribe, and the tribe and its row may be used after it.
int32_t CombatUtil::CreateGrave(const Obj_Tribe* tribe) {
    const Tab_ObjTribeBaseAttr* kind =
        tribe ? TableManager::GetObjTribeBaseAttrByID(tribe->BaseAttrID(), 0) : nullptr;
    // The tribe's first mercenary must have a row even if the grave has a model of its own;
    // without it there is no grave.
    const Tab_ObjMerBaseAttr* mercenary =
        kind ? TableManager::GetObjMerBaseAttrByID(kind->GetMerDataIDbyIndex(0), 0) : nullptr;
    const Tab_ObjGrave* grave = kind ? TableManager::GetObjGraveByID(kind->GraveId, 0) : nullptr;
    if (!mercenary || !grave)
        return -1;
    // A grave model of -1 borrows the model of that mercenary: with -1 and 57 the grave gets 57,
    // with 80 and 57 it keeps 80.
    Obj_Init_Data data = NewInitData(ObjInitType::GRAVE, kind->GraveId,
                                     grave->CharModelID == -1 ? mercenary->CharModelID : grave->CharModelID);
    // Takes over x and z only, so the grave does not inherit the height at which the tribe stood.
    PlaceAt(data, tribe->Position());
    data.Dir = DirectionOf(tribe->Forward());
    data.ForceType = tribe->GetForceType();
    data.TeamType = tribe->GetTeamType();
    data.OwnerObjID = data.OwnerTribeObjID = tribe->ObjID();
    data.OwnerTribeGuid = tribe->Guid();
    data.Clothes = tribe->Clothes();
    return Create(ObjType::OBJ_GRAVE, data);
}

} // namespace client
