#pragma once

#include "battle/flow/res_heap_point_info.h"

#include <memory>

namespace client {

struct Tab_CopyScenePoint;

using ScenePointMap = OrderedMap<int32_t, ScenePointInfo>;       // by id
using ScenePointsBySubType = OrderedMap<int32_t, ScenePointMap>; // a point lies under each of its sub types
using HeapPointList = std::vector<std::shared_ptr<ResHeapPointInfo>>;

struct CombatPointsState {
    ScenePointsBySubType m_SceneItemPointDict;
    ScenePointsBySubType m_SceneEnergyPointDict;
    OrderedMap<int32_t, int32_t> m_BattleResAreaDict;   // the building of each building point
    OrderedMap<int32_t, HeapPointList> m_HeapPointList; // by sub type
    HeapPointList m_UsedHeapPointList;                  // of these and of dead players, whatever isn't free

    STATE_MEMBERS(m_SceneItemPointDict, m_SceneEnergyPointDict, m_BattleResAreaDict, m_HeapPointList,
                  m_UsedHeapPointList)
};

// The places of a battle's map where things appear, and which of them are taken.
class CombatPoints : protected CombatPointsState {
public:
    ScenePointsBySubType& SceneItemPointDict() { return m_SceneItemPointDict; }
    ScenePointsBySubType& SceneEnergyPointDict() { return m_SceneEnergyPointDict; }
    const OrderedMap<int32_t, int32_t>& BattleResAreaDict() const { return m_BattleResAreaDict; }
    const HeapPointList& UsedHeapPointList() const { return m_UsedHeapPointList; }

    // Draws so many points of a sub type; all of them for a negative count. With `ignoreOutSafeArea` those
    // that lie in the poison are forgotten for good, and while the sun shines only lit ones are drawn.
    void RandomScenePointsBySubType(int32_t subType, int32_t count, ScenePointsBySubType& points,
                                    bool ignoreOutSafeArea, ScenePointMap& result);
    // Draws free heap points of a sub type and a heap for each, and begins their countdown. Gives the heaps
    // by point.
    void RandomHeapPointBySubType(int32_t subType, int32_t count, int32_t time, int32_t dropDataId,
                                  OrderedMap<int32_t, int32_t>& result);
    void AddUsedHeapPoint(const ResHeapPointInfo& heapPoint);

protected:
    void CleanUpPoints() { static_cast<CombatPointsState&>(*this) = {}; }
    void CreateBattlePointCache();
    void InitPointList();
    void TickUsedHeapPoints(uint32_t uDeltaTimeMS);
    void ReleaseHeapPoint(int32_t pointId, int32_t heapObjId);

private:
    static void LoadScenePointToCache(const Tab_CopyScenePoint& point, ScenePointsBySubType& points);
    void RollResBuilding(const Tab_CopyScenePoint& point);
    static void RemovePointInPoisonArea(ScenePointMap& points);

    HeapPointList m_CacheRandomResList; // of one draw, as is the next
    std::vector<int32_t> m_RandomKeysCacheList;
};

} // namespace client
