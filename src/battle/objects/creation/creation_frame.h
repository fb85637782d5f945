/*
 * Builds and registers the records from which battle objects are made. NewInitData starts a
 * record, the PlaceAt overloads and SetOwner fill in parts of it, and Create hands it to the
 * ObjManager and gives back its ObjID. A creator has to finish the record before it calls Create,
 * since that call passes it on.
 */
#pragma once

#include "battle/objects/creation/creation.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/table_manager.h"
#include "core/id_generator.h"

namespace client {

// The steps that the creation of every object shares: a record with new ids, its place, and the registry.
inline Obj_Init_Data NewInitData(ObjInitType type, int32_t baseAttrId, int32_t modelId) {
    Obj_Init_Data data;
    data.Guid = IDGenerator::GenerateGuid();
    data.ObjID = IDGenerator::GenerateObjID();
    data.DataType = type;
    data.BaseAttrID = baseAttrId;
    data.ObjModelID = modelId;
    return data;
}

// The coordinates are whole thousandths, so an x of 1500 becomes 1.5. Height and direction stay as
// they were in the record.
inline void PlaceAt(Obj_Init_Data& data, MyInt3 position) {
    data.PosX = MyFactor(position.x, 1000);
    data.PosZ = MyFactor(position.z, 1000);
}

// Table coordinates are taken as they are, without the division by 1000.
inline void PlaceAt(Obj_Init_Data& data, int32_t sceneEventId, const Tab_CopyScenePoint& point) {
    data.SceneEventId = sceneEventId;
    data.PosX = MyFactor(point.PosX);
    data.PosZ = MyFactor(point.PosZ);
    data.Dir = MyFactor(point.FaceDirection);
}

inline void PlaceAt(Obj_Init_Data& data, const ObjPlace& place) {
    data.PosX = place.X;
    data.PosY = place.Y;
    data.PosZ = place.Z;
    data.Dir = place.Dir;
}

inline void SetOwner(Obj_Init_Data& data, const ObjOwner& owner) {
    data.OwnerObjID = owner.ObjId;
    data.OwnerTribeObjID = owner.TribeObjId;
    data.OwnerTribeGuid = owner.TribeGuid;
    data.ForceType = owner.ForceType;
    data.TeamType = owner.TeamType;
    data.KillerTribeObjId = owner.KillerTribeObjId;
}

// The id comes from the record, so it does not tell what CreateNewObj answered.
inline int32_t Create(ObjType type, const Obj_Init_Data& data) {
    ObjManager::Instance().CreateNewObj(type, data);
    return data.ObjID;
}

} // namespace client
