// How everybody finds battle objects.
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"

namespace client {

namespace {

Obj* FindValid(const ObjDic& table, int32_t objId) {
    Obj* const* found = table.Find(objId);
    return found && (*found)->IsValid() ? *found : nullptr;
}

} // namespace

Obj* ObjManager::FindObjInScene(int32_t objId, ObjType type) const {
    if (objId == -1)
        return nullptr;
    // What is made in this turn counts whatever its kind.
    if (Obj* added = m_AddObjPoolsDic.IsEmpty() ? nullptr : FindValid(m_AddObjPoolsDic, objId))
        return added;
    const ObjDic* table = TableOf(type);
    return table ? FindValid(*table, objId) : nullptr;
}

Obj* ObjManager::FindObjInScene(int32_t objId) const {
    if (objId == -1)
        return nullptr;
    if (Obj* added = FindValid(m_AddObjPoolsDic, objId))
        return added;
    for (const ObjDic& table : m_AliveObjPoolsDic)
        if (Obj* found = FindValid(table, objId))
            return found;
    return nullptr;
}

Obj_Character* ObjManager::FindCharacterInScene(int32_t objId) const {
    if (objId == -1)
        return nullptr;
    Obj* found = FindValid(m_AddObjPoolsDic, objId);
    for (size_t kind = static_cast<size_t>(ObjType::OBJ_TRIBE);
         !found && kind <= static_cast<size_t>(ObjType::OBJ_NPC); ++kind)
        found = FindValid(m_AliveObjPoolsDic[kind], objId);
    const bool isCharacter = found && IsCharacterObjType(static_cast<int32_t>(found->GetObjType()));
    return isCharacter ? static_cast<Obj_Character*>(found) : nullptr;
}

Obj_Tribe* ObjManager::FindTribeObjInScene(int32_t objId) const {
    Obj* found = FindObjInScene(objId, ObjType::OBJ_TRIBE);
    const bool isTribe = found && GetConvertObjType(found->GetObjType()) == ObjType::OBJ_TRIBE;
    return isTribe ? static_cast<Obj_Tribe*>(found) : nullptr;
}

template <typename T>
T* ObjManager::FindExactly(int32_t objId, ObjType type) const {
    Obj* found = FindObjInScene(objId, type);
    return found && found->GetObjType() == type ? static_cast<T*>(found) : nullptr;
}

Obj_Mercenary* ObjManager::FindMercenaryObjInScene(int32_t objId) const {
    return FindExactly<Obj_Mercenary>(objId, ObjType::OBJ_MERCENARY);
}

Obj_Summoned* ObjManager::FindSummonedObjInScene(int32_t objId) const {
    return FindExactly<Obj_Summoned>(objId, ObjType::OBJ_SUMMONED);
}

Obj_Npc* ObjManager::FindNpcObjInScene(int32_t objId) const {
    return FindExactly<Obj_Npc>(objId, ObjType::OBJ_NPC);
}

Obj_Pedestal* ObjManager::FindPedestalObjInScene(int32_t objId) const {
    return FindExactly<Obj_Pedestal>(objId, ObjType::OBJ_PEDESTAL);
}

Obj_SceneItem* ObjManager::FindResObjInScene(int32_t objId) const {
    return FindExactly<Obj_SceneItem>(objId, ObjType::OBJ_SCENE_ITEM);
}

Obj_ResourceBuilding* ObjManager::FindResAreaObjInScene(int32_t objId) const {
    return FindExactly<Obj_ResourceBuilding>(objId, ObjType::OBJ_RES_BUILDING);
}

Obj_ResourceHeap* ObjManager::FindResHeap(int32_t objId) const {
    return FindExactly<Obj_ResourceHeap>(objId, ObjType::OBJ_RES_HEAP);
}

Obj_SceneBlock* ObjManager::FindSceneBlockObjInScene(int32_t objId) const {
    return FindExactly<Obj_SceneBlock>(objId, ObjType::OBJ_SCENE_BLOCK);
}

Obj_Grave* ObjManager::FindGraveInScene(int32_t objId) const {
    return FindExactly<Obj_Grave>(objId, ObjType::OBJ_GRAVE);
}

Obj_Altar* ObjManager::FindAltar(int32_t objId) const {
    return FindExactly<Obj_Altar>(objId, ObjType::OBJ_ALTAR);
}

Obj_TalentCardItem* ObjManager::FindWeapon(int32_t objId) const {
    return FindExactly<Obj_TalentCardItem>(objId, ObjType::OBJ_TALENT_CARD_ITEM);
}

Obj_Tribe* ObjManager::FindAliveAITribeObjInScene() const {
    for (const auto& [id, obj] : *TableOf(ObjType::OBJ_TRIBE))
        if (auto* tribe = static_cast<Obj_Tribe*>(obj); tribe->IsValid() && tribe->IsAI() && !tribe->IsDie())
            return tribe;
    return nullptr;
}

Obj_MainPlayer* ObjManager::MainPlayer() const {
    return static_cast<Obj_MainPlayer*>(m_MainPlayer.Get());
}

const ObjDic* ObjManager::GetObjDicByType(ObjType type, bool isFindAddObj) {
    const ObjDic* table = m_IsInited ? TableOf(type) : nullptr;
    if (!table || !isFindAddObj)
        return table;
    m_FindObjDic.Clear();
    for (const auto& [id, obj] : *table)
        m_FindObjDic.Add(id, obj);
    for (const auto& [id, obj] : m_AddObjPoolsDic)
        if (GetConvertObjType(obj->GetObjType()) == GetConvertObjType(type))
            m_FindObjDic.Add(id, obj);
    return &m_FindObjDic;
}

int32_t ObjManager::GetObjCount(ObjType type) const {
    const ObjDic* table = TableOf(type);
    return table ? static_cast<int32_t>(table->Size()) : 0;
}

int32_t ObjManager::GetObjCount() const {
    size_t count = m_AddObjPoolsDic.Size();
    for (const ObjDic& table : m_AliveObjPoolsDic)
        count += table.Size();
    return static_cast<int32_t>(count);
}

} // namespace client
