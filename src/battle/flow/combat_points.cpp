/*
 * Loads the points of a battle's map by sub type and draws from them at random.
 * CreateBattlePointCache reads the item, energy and building points, and InitPointList the heap
 * points; a draw finds nothing before its points are loaded. A drawn heap point is one object
 * shared by m_HeapPointList and m_UsedHeapPointList, where it is ticked until ReleaseHeapPoint
 * frees it. Draws of scene points keep no such record: they work on the map that the caller hands
 * in, and may shrink it.
 */
#include "battle/flow/combat_points.h"

#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/events/combat_event.h"
#include "battle/flow/scene_points.h"
#include "battle/random_pick.h"
#include "config/tables/tab_copy_scene_event.h"
#include "core/log_util.h"

namespace client {

namespace {

// Looks only at the first row of each event, and one match for the current scene is enough. The
// scene id must be set before this is asked.
bool HasResBuildings() {
    for (const auto& [id, rows] : TableManager::GetCopySceneEvent())
        if (rows[0]->CopySceneId == CombatManager::Instance().CurBattleCopySceneId() &&
            rows[0]->EventType == static_cast<int32_t>(CombatEventType::EVENT_CREATE_RES_BUILDING))
            return true;
    return false;
}

} // namespace

// Rebuilds three of the dictionaries from nothing, so it can run again for another map. The heap
// points aren't touched here.
void CombatPoints::CreateBattlePointCache() {
    m_SceneItemPointDict.Clear();
    m_SceneEnergyPointDict.Clear();
    m_BattleResAreaDict.Clear();
    // Asked once ahead of the loop, because the answer takes a walk through the event table and is
    // the same for each point.
    const bool hasResBuildings = HasResBuildings();
    for (const Tab_CopyScenePoint* point : ScenePoints()) {
        switch (static_cast<PointType>(point->PointType)) {
        case PointType::POINT_RESOURCE:
            LoadScenePointToCache(*point, m_SceneItemPointDict);
            break;
        case PointType::POINT_SUNSHINE_ENERGY:
            LoadScenePointToCache(*point, m_SceneEnergyPointDict);
            break;
        case PointType::POINT_RES_BUILDING:
            if (hasResBuildings)
                RollResBuilding(*point);
            break;
        default:
            break;
        }
    }
}

void CombatPoints::LoadScenePointToCache(const Tab_CopyScenePoint& point, ScenePointsBySubType& points) {
    for (int32_t subType : point.m_PointSubType) {
        // -1 marks an empty slot and is tested first, so that the index operator never creates a
        // map for it. A row that names one sub type twice ends in the warning.
        if (subType != -1 && !points[subType].Add(point.Id, {point.Id, ScenePoints::PositionOf(point)}))
            LogUtil::WarningLog("init point warning same id {0} in type {1} sub type {2}", point.Id,
                                point.PointType, subType);
    }
}

// Settles at load time which building a point gets. No result leaves the point without an entry;
// with several, the warning is logged and the first one still counts.
void CombatPoints::RollResBuilding(const Tab_CopyScenePoint& point) {
    const DropResultList& results = DropManager::Instance().GetDropResultByDropDataId(point.DataID);
    if (results.size() != 1)
        LogUtil::WarningLog("create resource building warning by point id {0} result count {1}", point.Id,
                            results.size());
    if (results.empty())
        return;
    const DropResult& first = results.front();
    if (first.resultType == static_cast<int32_t>(DropItemType::DIT_RES_BUILDING))
        m_BattleResAreaDict.Add(point.Id, first.resultId);
    else
        LogUtil::ErrorLog("create resource building error because random result type {0} is not RES_BUILDING "
                          "2 please check drop data by ID {1} or point by ID {2}",
                          first.resultType, point.DataID, point.Id);
}

// Appends without clearing, so a second call needs CleanUpPoints before it, or each point would be
// listed twice.
void CombatPoints::InitPointList() {
    for (const Tab_CopyScenePoint* point : ScenePoints(PointType::POINT_RES_HEAP)) {
        for (int32_t subType : point->m_PointSubType) {
            if (subType == -1)
                continue;
            // Each sub type of a point gets an object of its own, so a point with two sub types
            // has two that share a PointId.
            auto heapPoint = std::make_shared<ResHeapPointInfo>();
            heapPoint->PointId = point->Id;
            heapPoint->Pos = ScenePoints::PositionOf(*point);
            m_HeapPointList[subType].push_back(std::move(heapPoint));
        }
    }
}

// Gives fewer points than asked for when too few are free, and none for a count of 0 or less;
// unlike in RandomScenePointsBySubType, a negative count doesn't mean all.
void CombatPoints::RandomHeapPointBySubType(int32_t subType, int32_t count, int32_t time, int32_t dropDataId,
                                            OrderedMap<int32_t, int32_t>& result) {
    result.Clear();
    const HeapPointList* points = m_HeapPointList.Find(subType);
    if (!points) {
        LogUtil::ErrorLog("can not random heap point by subType {0}", subType);
        return;
    }
    m_CacheRandomResList.clear();
    // In a battle without a safe area CheckInCurSafeArea is true everywhere, so that only CanUse
    // decides.
    for (const auto& point : *points)
        if (point->CanUse() && CombatUtil::CheckInCurSafeArea(point->Pos, MyFactor::zero))
            m_CacheRandomResList.push_back(point);
    for (int32_t i = 0; i < count && !m_CacheRandomResList.empty(); ++i) {
        const std::shared_ptr<ResHeapPointInfo> point = TakeRandom(m_CacheRandomResList);
        // Has to come before DataId is read for the result, which should hold the heap drawn just
        // now.
        point->RandomData(dropDataId);
        point->StartCountDown(time);
        result.Add(point->PointId, point->DataId);
        m_UsedHeapPointList.push_back(point);
        point->RefreshIcon();
    }
    m_CacheRandomResList.clear();
}

// Stores a copy that no list in m_HeapPointList shares. ReleaseHeapPoint can therefore find it
// only by its HeapObjId, with a pointId of -1.
void CombatPoints::AddUsedHeapPoint(const ResHeapPointInfo& heapPoint) {
    m_UsedHeapPointList.push_back(std::make_shared<ResHeapPointInfo>(heapPoint));
}

void CombatPoints::TickUsedHeapPoints(uint32_t uDeltaTimeMS) {
    for (size_t i = 0; i < m_UsedHeapPointList.size(); ++i)
        m_UsedHeapPointList[i]->CutTime(uDeltaTimeMS);
}

// A pointId of -1 stands for an entry that is known by its heap object alone; the first match is
// dropped without a Refresh. Other ids belong to the map's own points, which are refreshed for the
// next draw.
void CombatPoints::ReleaseHeapPoint(int32_t pointId, int32_t heapObjId) {
    if (pointId == -1) {
        const auto point = std::find_if(m_UsedHeapPointList.begin(), m_UsedHeapPointList.end(),
                                        [&](const auto& each) { return each->HeapObjId == heapObjId; });
        if (point != m_UsedHeapPointList.end())
            m_UsedHeapPointList.erase(point);
        return;
    }
    // Goes on after a match, since the same PointId can turn up under several sub types. The erase
    // compares pointers, not ids.
    for (auto& [subType, points] : m_HeapPointList)
        for (const auto& point : points)
            if (point->PointId == pointId) {
                point->Refresh();
                std::erase(m_UsedHeapPointList, point);
            }
}

void CombatPoints::RandomScenePointsBySubType(int32_t subType, int32_t count, ScenePointsBySubType& points,
                                              bool ignoreOutSafeArea, ScenePointMap& result) {
    result.Clear();
    ScenePointMap* candidates = points.Find(subType);
    if (!candidates) {
        LogUtil::ErrorLog("refresh scene item faild because no point in sub type {0}", subType);
        return;
    }
    // Must run before the keys are collected, or Find could return null for a key whose point is
    // gone.
    if (ignoreOutSafeArea && CombatUtil::IsHaveSafeArea())
        RemovePointInPoisonArea(*candidates);
    // The radius is zero in other kinds of battle. Without this test CheckInSunshineArea, which is
    // false there, would rule out every point. Unlit points stay in the map for later draws.
    const bool isLitOnly = ignoreOutSafeArea && CombatUtil::GetSunshineAreaRadius() > 0;
    m_RandomKeysCacheList.clear();
    for (const auto& [id, point] : *candidates)
        if (!isLitOnly || CombatUtil::CheckInSunshineArea(point.Pos, MyFactor::zero))
            m_RandomKeysCacheList.push_back(id);
    // With 4 keys, a count of -1, 4 or 9 gives all 4 without drawing, and a count of 2 draws two.
    if (count < 0 || count >= std::ssize(m_RandomKeysCacheList)) {
        for (int32_t id : m_RandomKeysCacheList)
            result.Add(id, *candidates->Find(id));
        return;
    }
    for (int32_t i = 0; i < count; ++i) {
        const int32_t id = TakeRandom(m_RandomKeysCacheList);
        result.Add(id, *candidates->Find(id));
    }
}

void CombatPoints::RemovePointInPoisonArea(ScenePointMap& points) {
    for (const auto& [id, point] : points)
        if (!CombatUtil::CheckInCurSafeArea(point.Pos, MyFactor::zero))
            points.Remove(id);
}

} // namespace client
