#pragma once

#include "battle/battle_types.h"
#include "battle/state.h"
#include "core/define/obj_type.h"
#include "core/pooled_obj.h"

namespace client {

struct Tab_ObjSceneItemBaseAttr;

struct PickItemState {
    Ref<Obj_Tribe> m_OwnerTribe;
    OrderedMap<int32_t, int32_t> m_SceneItemIdNumDict;            // items held, by their id
    OrderedMap<SceneItemResType, int32_t> m_SceneItemTypeNumDict; // what they are worth together, by type

    STATE_MEMBERS(m_OwnerTribe, m_SceneItemIdNumDict, m_SceneItemTypeNumDict)
};

// What a tribe carries: coins, meat and weapon items.
class PickItemLogic final : public Pooled<PickItemState> {
public:
    void Init(Obj_Character* owner);
    void ReadState(StateReader& reader) const;

    // Every gain and loss (`nChangeNum` below 1) comes this way. Meat beyond the limit is left behind.
    void AddSceneItem(int32_t nResId, int32_t nChangeNum, ChangeSceneItemSource source);

    int32_t GetSceneItemNumById(int32_t nResId) const;
    int32_t GetResNumByBype(SceneItemResType resType) const;
    int32_t GetMeatLimit() const; // 0 and below for none
    bool IsMeatFull() const;
    float GetHungerPercent() const; // 1 when the tribe has all that it can carry, or more

private:
    void Lose(const Tab_ObjSceneItemBaseAttr& row, int32_t nChangeNum, ChangeSceneItemSource source);
    void Gain(const Tab_ObjSceneItemBaseAttr& row, int32_t nChangeNum, ChangeSceneItemSource source);
    int32_t WithSunshineBonus(int32_t nChangeNum) const;
    void AddSceneItemNumById(const Tab_ObjSceneItemBaseAttr& row, int32_t nChangeNum);
};

} // namespace client
