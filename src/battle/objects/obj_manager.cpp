/*
 * Makes battle objects by kind, files them in tables by id and ticks them until they are removed.
 * A new object waits in m_AddObjPoolsDic, where lookups by id already see it, and moves to the
 * table of its kind at the start of the next Tick. RemoveObj only notes a removal, which Tick and
 * LateTick carry out before they walk the tables, so the tables stay unchanged during the walk.
 * All tribe kinds share the table of OBJ_TRIBE. Init has to come first and pairs with Release,
 * which also ends the holding back of released objects in PooledTool.
 */
#include "battle/objects/obj_manager.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_kinds.h"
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
#include "core/log_util.h"
#include "core/pooled_tool.h"
#include "event/event_define.h"

#include <array>

namespace client {

namespace {

// Both are in milliseconds, like the tick deltas. The period is also what ForEachDue reports as
// elapsed time to the slow kinds.
constexpr uint32_t LAZY_DELAY = 250;
constexpr uint32_t LAZY_PERIOD = 1000;

struct Kind {
    Obj* (*Make)() = nullptr; // none for kinds that only name several
    ObjTickRate Rate = ObjTickRate::EACH_TURN;
};
// Built at compile time and indexed by the value of ObjType. A kind missing from the list keeps a
// null Make, so CreateNewObj refuses it.
constexpr auto KINDS = [] {
    std::array<Kind, static_cast<size_t>(ObjType::MAX)> kinds{};
#define KIND(Type, Class, Rate)                                                                              \
    kinds[static_cast<size_t>(ObjType::Type)] = {[]() -> Obj* { return PooledTool::Create<Class>(); },       \
                                                 ObjTickRate::Rate};
    BATTLE_OBJ_KINDS(KIND)
#undef KIND
    return kinds;
}();

// Once the battle is over nobody moves, falls or rises any more.
constexpr bool EndsWithCombat(ObjType type) {
    // ForEachDue passes the index of a table, so OBJ_TRIBE stands for every player here.
    return type == ObjType::OBJ_TRIBE || type == ObjType::OBJ_GRAVE || type == ObjType::OBJ_REFUGE;
}

} // namespace

void ObjManager::Init() {
    ClearData();
    m_IsInited = true;
    m_AddObjPoolsDic.Reserve(64);
    m_RemoveObjPoolsDic.Reserve(32);
    m_FindObjDic.Reserve(700);
    m_SceneItemCount.Clear();
    m_SceneItemCount.Reserve(20);
    m_bEnableAllTick = TickSceneItem = TickResBuilding = TickNpc = true;
    m_bIsCombatOver = false;
    m_bIsCanLazyObjTick = true;
    m_LazyObjTTA.Init(LAZY_DELAY, LAZY_PERIOD);
    // Objects are released while the tables that hold them are walked.
    PooledTool::HoldReleased(true);
}

// The flag drops first, which turns a second call into a no-op and makes GetObjDicByType answer
// null during the teardown.
void ObjManager::Release() {
    if (!std::exchange(m_IsInited, false))
        return;
    // Objects still waiting are in no table yet, so they need their own loop. A RemoveObj call
    // during these loops only adds a note, which leaves the walk intact, and ClearData then
    // discards it.
    for (auto& [id, obj] : m_AddObjPoolsDic)
        obj->Release();
    for (ObjDic& table : m_AliveObjPoolsDic)
        for (auto& [id, obj] : table)
            obj->Release();
    ClearData();
    // Comes after ClearData, so that nothing becomes reusable while a table still names it.
    PooledTool::HoldReleased(false);
}

// Only forgets the pointers. Objects have to be released beforehand, as Release does.
void ObjManager::ClearData() {
    for (ObjDic& table : m_AliveObjPoolsDic)
        table.Clear();
    m_AddObjPoolsDic.Clear();
    m_RemoveObjPoolsDic.Clear();
    m_FindObjDic.Clear();
    m_NpcGroupDict.Clear();
    m_MainPlayer = {};
}

// The data is taken by value, so writing the kind into it leaves the caller's copy alone. The
// result says whether the kind can be made: it is true even when CanAdd turns down a duplicate id.
bool ObjManager::CreateNewObj(ObjType type, Obj_Init_Data initData) {
    const auto kind = static_cast<uint32_t>(type);
    // The unsigned cast lets one comparison cover both ends: -1 becomes 4294967295 and fails it.
    if (kind >= KIND_COUNT || !KINDS[kind].Make)
        return false;
    initData.ObjType = type;
    if (CanAdd(initData))
        AddPoolObj(KINDS[kind].Make(), initData);
    return true;
}

// An id is taken if it is in the table of the same kind or among the additions of any kind.
// Validity is not asked, so a released object blocks its id until its removal is applied.
bool ObjManager::CanAdd(const Obj_Init_Data& initData) const {
    const ObjType kind = GetConvertObjType(initData.ObjType);
    const ObjDic* table = TableOf(kind);
    if (Obj* const* existing = table ? table->Find(initData.ObjID) : nullptr) {
        LogUtil::ErrorLog("Recreate Obj newObjId: {0} objType :{1} existedObjType :{2}  Reason: "
                          "m_AliveObjPoolsDic Contains Key",
                          initData.ObjID, EnumName(kind), EnumName((*existing)->GetObjType()));
        return false;
    }
    if (Obj* const* existing = m_AddObjPoolsDic.Find(initData.ObjID)) {
        LogUtil::ErrorLog("Recreate Obj newObjId: {0} objType :{1} existedObjType :{2}  Reason: "
                          "m_AddObjPoolsDic Contains Key",
                          initData.ObjID, EnumName(kind), EnumName((*existing)->GetObjType()));
        return false;
    }
    return true;
}

void ObjManager::AddPoolObj(Obj* obj, const Obj_Init_Data& initData) {
    try {
        if (initData.ObjType == ObjType::OBJ_MAIN_PLAYER)
            m_MainPlayer = AnyRef(obj);
        else if (initData.ObjType == ObjType::OBJ_SCENE_ITEM)
            AddSceneItemCount(initData.BaseAttrID, 1);
        // Filed before Init, so that code called from Init or LateInit can look the object up once
        // it counts as valid.
        m_AddObjPoolsDic.Add(initData.ObjID, obj);
        obj->Init(initData);
        obj->LateInit();
        if (LogUtil::IsSyncLogOn())
            LogUtil::TextLog("Enter CreateObj ObjId: {0} objtype {1} stack {2}", obj->ObjID(),
                             EnumName(GetConvertObjType(obj->GetObjType())), LogUtil::CallStack());
    } catch (const std::exception& error) {
        // What was done stays done: the object takes part as far as it was made.
        LogUtil::ErrorLog("ObjManager AddPoolObj ObjID: {0} , Error: {1}", initData.ObjID, error.what());
    }
}

// Brings back the same dead object under its old id instead of making another, so pointers and
// table entries stay good. An unknown or living tribe is ignored.
void ObjManager::RevivePlayer(const Obj_Init_Data& initData) {
    Obj_Tribe* tribe = Find<Obj_Tribe>(initData.ObjID);
    if (!tribe || !tribe->IsDie())
        return;
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog("RevivePlayer ObjId:{0} stack:{1}", initData.ObjID, LogUtil::CallStack());
    // LateInit and OnRevive follow only if Init succeeds.
    if (tribe->Init(initData)) {
        tribe->LateInit();
        tribe->OnRevive();
    }
}

// The object stays in its table until ApplyRemovals. The id and type come separately because obj
// may be null; the scene item tally is then left as it is.
void ObjManager::RemoveObj(Obj* obj, int32_t objId, ObjType type) {
    const ObjType kind = GetConvertObjType(type);
    m_RemoveObjPoolsDic.Add(objId, kind);
    if (obj && type == ObjType::OBJ_SCENE_ITEM)
        SubSceneItemCount(obj->BaseAttrID(), 1);
    if (LogUtil::IsSyncLogOn())
        LogUtil::TextLog("Enter RemoveObj ObjId: {0} objtype {1} stack {2}", objId, EnumName(kind),
                         LogUtil::CallStack());
}

// Goes by the object's own type, not by the one that was asked for at its creation.
void ObjManager::ApplyAdditions() {
    for (auto& [id, obj] : m_AddObjPoolsDic)
        if (ObjDic* table = TableOf(obj->GetObjType()))
            table->Add(id, obj);
    m_AddObjPoolsDic.Clear();
}

// Removes by id and kind together, so an object of another kind with the same id keeps its place.
// An addition is dropped only if it is no longer valid.
void ObjManager::ApplyRemovals() {
    for (const auto& [id, kind] : m_RemoveObjPoolsDic) {
        if (ObjDic* table = TableOf(kind))
            table->Remove(id);
        // Made and released within one turn.
        if (Obj* const* added = m_AddObjPoolsDic.Find(id); added && !(*added)->IsValid())
            m_AddObjPoolsDic.Remove(id);
    }
    m_RemoveObjPoolsDic.Clear();
    PooledTool::ReuseReleased(); // now that no table names them
}

// Walks the kinds in the order of ObjType, so tribes tick before summoned objects, and those
// before NPCs.
template <typename Function>
void ObjManager::ForEachDue(uint32_t uDeltaTimeMS, const Function& function) {
    for (size_t kind = 0; kind < KIND_COUNT; ++kind) {
        const auto type = static_cast<ObjType>(kind);
        const bool isLazy = KINDS[kind].Rate == ObjTickRate::EACH_SECOND;
        if (isLazy && !m_bIsCanLazyObjTick)
            continue;
        if (m_bIsCombatOver && EndsWithCombat(type))
            continue;
        // Slow kinds get the whole period: in a turn of 50 ms they are told 1000, since they were
        // not called in the turns between.
        const uint32_t elapsed = isLazy ? LAZY_PERIOD : uDeltaTimeMS;
        for (auto& [id, obj] : m_AliveObjPoolsDic[kind]) {
            // Checked at each visit rather than beforehand, because an object ticked earlier in
            // the same walk may have released this one.
            if (!obj->IsValid() ||
                (type == ObjType::OBJ_TRIBE && static_cast<Obj_Tribe*>(obj)->IsEliminated()))
                continue;
            function(*obj, elapsed);
        }
    }
}

void ObjManager::Tick(uint32_t uDeltaTimeMS) {
    // Read once a turn and kept, so Tick and LateTick leave out the same kinds even if the battle
    // ends in between.
    m_bIsCombatOver = CombatUtil::IsStatusEnd();
    // Additions go first: an object made and released since the last turn is filed and then taken
    // out again, before anything ticks it.
    ApplyAdditions();
    ApplyRemovals();
    // Even with ticking switched off, additions and removals have been applied by now, so the
    // tables stay current.
    if (!m_bEnableAllTick)
        return;
    // Asked only here, because it adds up time. LateTick reuses the answer, so a slow kind gets
    // both calls in the same turn.
    m_bIsCanLazyObjTick = m_LazyObjTTA.CheckCanTickAfterAccu(uDeltaTimeMS);
    ForEachDue(uDeltaTimeMS, [](Obj& obj, uint32_t elapsed) { obj.Tick(elapsed); });
}

// Clears out what Tick released, but leaves new objects waiting: their first call is a Tick, not a
// LateTick.
void ObjManager::LateTick(uint32_t uDeltaTimeMS) {
    ApplyRemovals();
    if (!m_bEnableAllTick)
        return;
    ForEachDue(uDeltaTimeMS, [](Obj& obj, uint32_t elapsed) {
        // The pair runs object by object, so LateTickOver cannot count on the LateTick of objects
        // further on.
        obj.LateTick(elapsed);
        obj.LateTickOver();
    });
}

// OBJ_TRIBE is let through by name, since it has a table but no Make. Kinds outside the range or
// the list give null.
ObjDic* ObjManager::TableOf(ObjType type) {
    const auto kind = static_cast<size_t>(GetConvertObjType(type));
    const bool hasTable =
        kind < KIND_COUNT && (kind == static_cast<size_t>(ObjType::OBJ_TRIBE) || KINDS[kind].Make);
    return hasTable ? &m_AliveObjPoolsDic[kind] : nullptr;
}

// Converting twice changes nothing, as OBJ_TRIBE maps to itself; CanAdd relies on this when it
// passes a converted kind to TableOf.
ObjType ObjManager::GetConvertObjType(ObjType type) {
    return KINDS_OF<Obj_Tribe>.Has(type) ? ObjType::OBJ_TRIBE : type;
}

bool ObjManager::IsCharacterObjType(int32_t type) {
    return KINDS_OF<Obj_Character>.Has(static_cast<ObjType>(type));
}

void ObjManager::AddSceneItemCount(int32_t itemBaseId, int32_t count) {
    m_SceneItemCount[itemBaseId] += count;
}

// An unknown item is logged and left alone. A count that falls below zero is logged too, but kept
// as it is.
void ObjManager::SubSceneItemCount(int32_t itemBaseId, int32_t count) {
    int32_t* current = m_SceneItemCount.Find(itemBaseId);
    if (!current) {
        LogUtil::ErrorLog("can not sub scene item {0} not find any obj", itemBaseId);
        return;
    }
    *current -= count;
    if (*current < 0)
        LogUtil::ErrorLog("item {0} sub {1} final count error {2}", itemBaseId, count, *current);
}

int32_t ObjManager::GetSceneItemNum(int32_t itemBaseId) const {
    const int32_t* count = m_SceneItemCount.Find(itemBaseId);
    return count ? *count : 0;
}

int32_t ObjManager::GetAllSceneItemNum() const {
    int32_t sum = 0;
    for (const auto& [itemBaseId, count] : m_SceneItemCount)
        sum += count;
    return sum;
}

// Null for an unknown group, so check it. The pointer leads into the dictionary itself and is not
// a copy.
const std::vector<int32_t>* ObjManager::GetNpcGroup(int32_t nGroupId) const {
    const std::vector<int32_t>* group = m_NpcGroupDict.Find(nGroupId);
    if (!group)
        LogUtil::ErrorLog("can not find npc group with group id {0}", nGroupId);
    return group;
}

// Acts once the last NPC of a group is gone. With ids 4, 5 and 6 and nObjId 5, a living 4 or 6
// ends the call; otherwise all three ids are dispatched. nObjId is skipped because it counts as
// gone whatever its state.
void ObjManager::RefreshGroupCd(int32_t nGroupId, int32_t nObjId) {
    std::vector<int32_t>* group = nGroupId == -1 ? nullptr : m_NpcGroupDict.Find(nGroupId);
    if (!group)
        return;
    for (int32_t id : *group)
        if (const Obj_Npc* npc = id == nObjId ? nullptr : Find<Obj_Npc>(id); npc && !npc->IsDie())
            return;
    // The group is emptied before the first dispatch, so a handler can fill it again without
    // disturbing this loop, and a repeated call sends nothing twice.
    for (int32_t id : std::exchange(*group, {}))
        CCEventDefine::CombatResetRefreshEventDataCD.Dispatch(id, std::nullopt);
}

// TableOf cannot be null here, as the kind is in the list. Heaps made in this turn are not
// reached.
void ObjManager::StopResHeapProgress(int32_t tribeObjId) {
    for (auto& [id, obj] : *TableOf(ObjType::OBJ_RES_HEAP))
        static_cast<Obj_ResourceHeap*>(obj)->StopProgressOf(tribeObjId);
}

void ObjManager::StopAltarProgress(int32_t tribeObjId) {
    for (auto& [id, obj] : *TableOf(ObjType::OBJ_ALTAR))
        static_cast<Obj_Altar*>(obj)->StopProgressOf(tribeObjId);
}

} // namespace client
