/*
 * Brings NPCs, scattered items, resource heaps and talent cards onto the map. Items take two
 * rounds of choosing points; each point's drop list is then rolled, and the results land as
 * delayed resources on random ground around it. Heaps take two steps: the tick chooses them ahead
 * of time and locks the choice, and the activation creates them from it and, for a repeating
 * event, unlocks it.
 */
#include "battle/flow/events/refresh_events.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/scene_points.h"
#include "battle/objects/creation/creation.h"
#include "battle/scratch.h"
#include "battle/world/path_finding_helper.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene_event.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "core/math/seed_random.h"
#include "core/math/utils_geometry.h"

namespace client {

void RefreshNpcEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    // The base activation has run by now, so a point outside the safe area skips just the
    // creation, and m_nObjId keeps its former value.
    if (!CombatUtil::CheckPointInSafeArea(m_TabCopyScenePoint))
        return;
    // Only a positive parameter is passed on: 3 stays 3, while 0 and -5 both become -1.
    m_nObjId = CombatUtil::CreatePointNpc(CopySceneEventId(), CopyScenePointId(), nullptr,
                                          IntParam(0) > 0 ? IntParam(0) : -1);
}

void RefreshSceneItemEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    CombatManager& manager = CombatManager::Instance();
    const auto choose = [&](int32_t count, ScenePointMap& points) {
        manager.RandomScenePointsBySubType(m_TabCopySceneEvent->PointSubType, count,
                                           manager.SceneItemPointDict(), true, points);
    };
    // The room left for meat decides how many points this first round asks for. On these points
    // meat may drop along with everything else.
    choose(CombatUtil::GetSceneItemRemainCount(manager.MeatItemId()), m_Points);
    // The counts start anew with each activation but run on through both rounds, so the second one
    // sees what the first has placed.
    m_ItemCount.Clear();
    for (const auto& [pointId, point] : m_Points)
        PlaceAround(pointId, true);
    // Where there is no room for more meat, there may be for all else.
    choose(-1, m_AllPoints);
    // Points of the first round are left out, or their drop lists would be rolled a second time.
    for (const auto& [pointId, point] : m_AllPoints)
        if (!m_Points.Find(pointId))
            PlaceAround(pointId, false);
}

void RefreshSceneItemEvent::PlaceAround(int32_t pointId, bool isMeatDue) {
    const Tab_CopyScenePoint* point = TableManager::GetCopyScenePointByID(pointId, 0);
    if (!point)
        return;
    Scratch<DropResultList> results;
    DropManager::Instance().GetDropResultByDropListId(point->DataID, *results);
    for (const DropResult& result : results) {
        // Meat is dropped from the results of second-round points, since the first round has
        // already used the room for it.
        if (!result.IsSceneItem() ||
            (!isMeatDue && result.resultId == CombatManager::Instance().MeatItemId()))
            continue;
        // A result is placed whole, also when it goes past the limit.
        int32_t& placed = m_ItemCount[result.resultId];
        if (CombatUtil::IsSceneItemOverLimit(result.resultId, placed))
            continue;
        // Counted at once, though the items themselves come with a delay. If 2 are placed and this
        // result has 3, the next check for the same item sees 5.
        placed += result.resultNum;
        for (int32_t i = 0; i < result.resultNum; ++i)
            Place(result.resultId, ScenePoints::PositionOf(*point));
    }
}

void RefreshSceneItemEvent::Place(int32_t itemId, MyInt3 center) const {
    // The generator is shared and seeded, so adding, leaving out or reordering a draw changes what
    // later draws give.
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    const MyFactor distance = random.Range(MyFactor(GlobalConfig::ResItemRefreshMinR()),
                                           MyFactor(GlobalConfig::ResItemRefreshMaxR()));
    const MyInt3 direction = Utils::GetRandomMyInt3PosExpectOrigin();
    const MyInt3 position = PathFindingHelper::GetGroundPosition(center + direction * distance);
    const int32_t minDelay = IntParam(2), maxDelay = IntParam(3);
    // Equal bounds are used as they are and take no draw from the generator.
    const int32_t delay = minDelay == maxDelay ? minDelay : random.Range(minDelay, maxDelay);
    CombatUtil::CreateDelayResource(itemId, -1, position.x, position.z,
                                    MyFactor(m_TabCopySceneEvent->GetParambyIndex(0)),
                                    MyFactor(m_TabCopySceneEvent->GetParambyIndex(1)), delay);
}

void RefreshResourceHeap::ReadState(StateReader& reader) const {
    CombatEvent::ReadState(reader);
    reader.Read<RefreshResourceHeapState>(*this);
}

void RefreshResourceHeap::OnEventTick(uint32_t uDeltaTimeMS) {
    CombatEvent::OnEventTick(uDeltaTimeMS);
    const int32_t countDown = GetActivateCountDown();
    const int32_t tipTime = IntParam(1);
    // The choice waits until the countdown has come down to the tip time: with 5000, a countdown
    // of 5001 is too early and 5000 is not.
    if (IsWaitingForCombat() || !m_bCanRefreshPoint || tipTime < countDown || IsOverWithin(countDown))
        return;
    CombatManager::Instance().RandomHeapPointBySubType(m_TabCopySceneEvent->PointSubType, IntParam(0),
                                                       countDown, IntParam(2), m_NextRefreshPointList);
    // Locks the choice. Otherwise each later tick within the tip time would choose again, and the
    // heaps that come could differ from those announced.
    m_bCanRefreshPoint = false;
}

// What would come after the event's end never comes, so it isn't announced either.
bool RefreshResourceHeap::IsOverWithin(int32_t countDown) const {
    const int32_t finishTime = m_TabCopySceneEvent->FinishTime;
    const int32_t seconds = (countDown + 999) / 1000; // events look at their clocks once a second
    // The countdown is rounded up to whole seconds, so 1500 counts as 2. With a run time of 58000
    // and a finish time of 60000, 58000 + 2000 reaches the end and nothing is chosen. A negative
    // finish time means no end.
    return m_bHasActivate && finishTime >= 0 && m_nRunTime + seconds * 1000 >= finishTime;
}

void RefreshResourceHeap::OnEventActivate() {
    CombatEvent::OnEventActivate();
    for (const auto& [pointId, heapId] : m_NextRefreshPointList)
        if (TableManager::GetCopyScenePointByID(pointId, 0))
            CombatUtil::CreateSceneResHeap(CopySceneEventId(), pointId, heapId);
    // A one-time event keeps the lock, so it chooses no further heaps after this.
    if (!m_TabCopySceneEvent->IsOnceEvent)
        m_bCanRefreshPoint = true;
}

void CreateTalentCardItemEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    for (const Tab_CopyScenePoint* point : ScenePoints(m_TabCopySceneEvent->ActivatePointType))
        if (point->WaveCount == m_TabCopySceneEvent->WaveCount)
            CombatUtil::CreatePointTalentCardItem(CopySceneEventId(), point->Id);
}

} // namespace client
