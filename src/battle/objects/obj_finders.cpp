// How everybody finds battle objects.
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/obj_other_player.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_energy_point.h"
#include "battle/world/scene_objects/obj_grass.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_scene_model.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"

namespace client {

namespace {

// Being in a table is not enough: a released object stays there until ApplyRemovals runs, and
// IsValid hides it until then. Entries are dereferenced unchecked, so a table must not hold null.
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
    // All tribe kinds lead to one table, so asking for OBJ_MAIN_PLAYER can also return another
    // player. Use Find with a class when the exact kind matters.
    const ObjDic* table = TableOf(type);
    return table ? FindValid(*table, objId) : nullptr;
}

// For callers who do not know the kind: walks every table in the order of ObjType, so it costs
// more than the typed lookup above.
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

// The class fixes the range of tables to search. Obj_Npc needs one; Obj_Character runs from the
// tribe table to that of OBJ_NPC. A player class starts at OBJ_TRIBE, because GetConvertObjType
// files players there.
template <typename T>
T* ObjManager::Find(int32_t objId) const {
    if (objId == -1)
        return nullptr;
    constexpr ObjKinds KINDS = KINDS_OF<T>;
    Obj* found = m_AddObjPoolsDic.IsEmpty() ? nullptr : FindValid(m_AddObjPoolsDic, objId);
    for (auto kind = static_cast<size_t>(GetConvertObjType(KINDS.First));
         !found && kind <= static_cast<size_t>(KINDS.Last); ++kind)
        found = FindValid(m_AliveObjPoolsDic[kind], objId);
    // The object may still be null or of another kind here, since both the additions and the tribe
    // table mix classes.
    return ObjCast<T>(found);
}

// The template's body is in this source file, so each class used elsewhere needs an instantiation
// here. The list covers the concrete kinds; the two base classes follow by hand.
#define KIND(Type, Class, Rate) template Class* ObjManager::Find<Class>(int32_t objId) const;
BATTLE_OBJ_KINDS(KIND)
#undef KIND
template Obj_Tribe* ObjManager::Find<Obj_Tribe>(int32_t objId) const;
template Obj_Character* ObjManager::Find<Obj_Character>(int32_t objId) const;

// Sees filed tribes only: one made in this turn is not found before the next Tick.
Obj_Tribe* ObjManager::FindAliveAITribeObjInScene() const {
    for (const auto& [id, obj] : *TableOf(ObjType::OBJ_TRIBE))
        if (auto* tribe = static_cast<Obj_Tribe*>(obj); tribe->IsValid() && tribe->IsAI() && !tribe->IsDie())
            return tribe;
    return nullptr;
}

// The cast holds because AddPoolObj sets this reference only for OBJ_MAIN_PLAYER.
Obj_MainPlayer* ObjManager::MainPlayer() const {
    return static_cast<Obj_MainPlayer*>(m_MainPlayer.Get());
}

// Returns either the live table or, with isFindAddObj, a shared copy that the next such call
// overwrites. Neither leaves out objects that are released but not yet removed.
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

// Leaves out this turn's additions, while the count over all kinds below includes them.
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
