#pragma once

#include "battle/battle_types.h"
#include "battle/objects/tick_time_accumulator.h"
#include "core/define/obj_type.h"
#include "core/game_component.h"
#include "core/ref.h"
#include "core/singleton.h"

namespace client {

using ObjDic = OrderedMap<int32_t, Obj*>;

// Every object of the battle, by kind and id. Objects come and go only at fixed points of a turn: what is
// made during a turn is found at once but ticks from the next turn on; what is released is found no more and
// leaves the tables before the next pass over them. The order of the tables is part of the game.
class ObjManager final : public IGameLogicComponent {
public:
    static ObjManager& Instance() { return *Singleton<ObjManager>::GetInstance(); }

    void Init() override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS);
    void Release() override;
    void ClearData();

    bool CreateNewObj(ObjType type, Obj_Init_Data initData);
    void RevivePlayer(const Obj_Init_Data& initData);
    void RemoveObj(Obj* obj, int32_t objId, ObjType type); // for objects that release themselves

    // The object with that id as one of the class, such as Find<Obj_Altar>(id). None for an id that isn't
    // there, and for an object of another class.
    template <typename T>
    T* Find(int32_t objId) const;
    // Older names for the same.
    Obj_Character* FindCharacterInScene(int32_t objId) const { return Find<Obj_Character>(objId); }
    Obj_Tribe* FindTribeObjInScene(int32_t objId) const { return Find<Obj_Tribe>(objId); }
    Obj_Mercenary* FindMercenaryObjInScene(int32_t objId) const { return Find<Obj_Mercenary>(objId); }
    Obj_Npc* FindNpcObjInScene(int32_t objId) const { return Find<Obj_Npc>(objId); }
    Obj* FindObjInScene(int32_t objId, ObjType type) const;
    Obj* FindObjInScene(int32_t objId) const;
    Obj_Tribe* FindAliveAITribeObjInScene() const;
    Obj_MainPlayer* MainPlayer() const; // none in a battle without a local player

    // All objects of a kind. Those released in this turn are still among them: skip what IsValid() denies.
    // With `isFindAddObj` also those made in this turn, in a table that lasts until the next call. None for a
    // kind that has no table.
    const ObjDic* GetObjDicByType(ObjType type, bool isFindAddObj = false);
    const ObjDic& AddObjPoolsDic() const { return m_AddObjPoolsDic; }
    int32_t GetObjCount(ObjType type) const;
    int32_t GetObjCount() const;

    // The kind that an object is filed under: both kinds of player are tribes.
    static ObjType GetConvertObjType(ObjType type);
    static bool IsCharacterObjType(int32_t type);

    void AddSceneItemCount(int32_t itemBaseId, int32_t count);
    void SubSceneItemCount(int32_t itemBaseId, int32_t count);
    int32_t GetSceneItemNum(int32_t itemBaseId) const;
    int32_t GetAllSceneItemNum() const;

    const std::vector<int32_t>* GetNpcGroup(int32_t nGroupId) const;
    void RefreshGroupCd(int32_t nGroupId, int32_t nObjId);
    void StopResHeapProgress(int32_t tribeObjId);
    void StopAltarProgress(int32_t tribeObjId);

    bool IsInited() const { return m_IsInited; }
    bool EnableAllTick() const { return m_bEnableAllTick; }
    void SetEnableAllTick(bool isEnabled) { m_bEnableAllTick = isEnabled; }

    // For the developers' tools to show and toggle; nothing else heeds them.
    bool TickSceneItem = true;
    bool TickResBuilding = true;
    bool TickNpc = true;

private:
    static constexpr size_t KIND_COUNT = static_cast<size_t>(ObjType::MAX);

    bool CanAdd(const Obj_Init_Data& initData) const;
    void AddPoolObj(Obj* obj, const Obj_Init_Data& initData);
    ObjDic* TableOf(ObjType type);
    const ObjDic* TableOf(ObjType type) const { return const_cast<ObjManager*>(this)->TableOf(type); }
    void ApplyAdditions();
    void ApplyRemovals();
    // Calls the function with every object that is due in this turn, and the time that has passed for it.
    template <typename Function>
    void ForEachDue(uint32_t uDeltaTimeMS, const Function& function);

    bool m_IsInited = false;
    ObjDic m_AliveObjPoolsDic[KIND_COUNT]; // by filing kind
    ObjDic m_AddObjPoolsDic;
    OrderedMap<int32_t, ObjType> m_RemoveObjPoolsDic;
    ObjDic m_FindObjDic;
    AnyRef m_MainPlayer;
    OrderedMap<int32_t, std::vector<int32_t>> m_NpcGroupDict;
    OrderedMap<int32_t, int32_t> m_SceneItemCount; // by base id
    bool m_bEnableAllTick = true;
    bool m_bIsCombatOver = false;
    bool m_bIsCanLazyObjTick = true; // for this turn
    TickTimeAccumulator m_LazyObjTTA;
};

} // namespace client
