#pragma once

#include "battle/world/scene_objects/obj_trigger.h"

namespace client {

struct Tab_ObjResBuildingBaseAttr;

struct ResourceBuildingState {
    const Tab_ObjResBuildingBaseAttr* m_TabBuilding = nullptr; // none when the table lacks it
    int32_t m_nPointId = -1;
    MyFactor m_fInitDir = MyFactor::zero; // degrees
    std::vector<int32_t> m_ObstacleList;
    int32_t m_nCurCDTime = 0;                 // milliseconds, as is the next
    int32_t m_nRefreshNpcCd = 0;              // until the next group comes
    bool m_bStartRefreshNpcCd = false;        // it is counting
    OrderedMap<int32_t, int32_t> m_NpcIdDict; // those of the last group that are left, with their slots
    TickTimeAccumulator m_RefreshNpcTTA;

    STATE_MEMBERS(m_TabBuilding, m_nPointId, m_fInitDir, m_ObstacleList, m_nCurCDTime, m_nRefreshNpcCd,
                  m_bStartRefreshNpcCd, m_NpcIdDict, m_RefreshNpcTTA)
};

// A fixed structure of the map that marks a resource area, as large as its model's shape, blocks the ground
// it stands on, and keeps a group of NPCs around it: when the last one is gone, it waits and brings a new
// group.
class Obj_ResourceBuilding final : public Pooled<ResourceBuildingState, Obj_Trigger> {
public:
    bool Init(const Obj_Init_Data& initData) override;
    void Tick(uint32_t uDeltaTimeMS) override;
    void LateTick(uint32_t uDeltaTimeMS) override; // once a second
    void ReadState(StateReader& reader) const override;

    int32_t ResAreaType() const;
    bool HasNpcs() const { return !m_NpcIdDict.IsEmpty(); }
    bool IsAround(int32_t npcObjId) const { return m_NpcIdDict.Find(npcObjId) != nullptr; }

protected:
    void OnRelease() override;

private:
    MyInt3 PlaceAt(float offsetX, float offsetZ) const;
    void PlaceObstacles();
    void TickCDTime(uint32_t uDeltaTimeMS);
    void RefreshNpc();
    int32_t RollNpcId(int32_t slot) const; // -1 for none
    void CreateNpc(int32_t npcId, int32_t slot);
    void OnNpcReleased(int32_t objId);
};

} // namespace client
