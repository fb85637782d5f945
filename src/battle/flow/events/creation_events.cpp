/*
 * Furnishes a map when its events activate and fades scene blocks out again. The creating handlers
 * run the base activation first, then pick scene points with the help of the event's table row and
 * pass each point's id, along with the event's own id, to a creation function. Altars and refuges
 * draw one point per sub type, energy points are drawn by the manager, and the rest go over all
 * points that match. Blocks are stamped with a number at creation, and the removing event finds
 * them by it.
 */
#include "battle/flow/events/creation_events.h"

#include "battle/flow/scene_points.h"
#include "battle/objects/creation/creation.h"
#include "battle/random_pick.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "config/tables/tab_copy_scene_event.h"
#include "core/log_util.h"

namespace client {

namespace {

// Calls the function with one point of each sub type. A point that has several may serve each of them.
template <typename Function>
void ForOnePointOfEachSubType(int32_t pointType, const Function& create) {
    // With point 5 in sub types 1 and 2 and point 6 in 2, the groups are 1: {5} and 2: {5, 6}. Two
    // draws follow, and point 5 can win both. A sub type of -1 is an empty slot and makes no
    // group.
    OrderedMap<int32_t, std::vector<int32_t>> pointsBySubType;
    for (const Tab_CopyScenePoint* point : ScenePoints(pointType))
        for (int32_t subType : point->m_PointSubType)
            if (subType != -1)
                pointsBySubType[subType].push_back(point->Id);
    // A group comes into being only with its first point, so the size given to DrawIndex is at
    // least 1. Without points nothing is created.
    for (const auto& [subType, points] : pointsBySubType)
        create(points[DrawIndex(points.size())]);
}

} // namespace

void CreateAltarEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    ForOnePointOfEachSubType(m_TabCopySceneEvent->ActivatePointType, [this](int32_t pointId) {
        CombatUtil::CreateAltar(CopySceneEventId(), pointId);
    });
}

void CreateRefugeEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    ForOnePointOfEachSubType(m_TabCopySceneEvent->ActivatePointType, [this](int32_t pointId) {
        CombatUtil::CreateRefuge(CopySceneEventId(), pointId);
    });
}

void CreateResourceBuildingEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    // Says which building belongs on which point. A matching point without an entry here stays
    // empty.
    const OrderedMap<int32_t, int32_t>& buildings = CombatManager::Instance().BattleResAreaDict();
    for (const Tab_CopyScenePoint* point :
         ScenePoints(m_TabCopySceneEvent->ActivatePointType, m_TabCopySceneEvent->PointSubType))
        if (const int32_t* buildingId = buildings.Find(point->Id))
            CombatUtil::CreateResBuilding(CopySceneEventId(), point->Id, *buildingId);
}

void CreatePedestalEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    for (const Tab_CopyScenePoint* point :
         ScenePoints(m_TabCopySceneEvent->ActivatePointType, m_TabCopySceneEvent->PointSubType))
        CombatUtil::CreatePedestal(CopySceneEventId(), point->Id);
}

void CreateSceneBlockEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    for (const Tab_CopyScenePoint* point :
         ScenePoints(m_TabCopySceneEvent->ActivatePointType, m_TabCopySceneEvent->PointSubType)) {
        const int32_t objId = CombatUtil::CreateSceneBlock(CopySceneEventId(), point->Id);
        // RemoveSceneBlockEvent compares this number with its own row's PointSubType, so the
        // creating and the removing row must carry the same value.
        if (Obj_SceneBlock* block = ObjManager::Instance().Find<Obj_SceneBlock>(objId))
            block->SetCreateIndex(m_TabCopySceneEvent->PointSubType);
        else
            LogUtil::ErrorLog("create scene block error on point id {0}", point->Id);
    }
}

// A removing row with PointSubType 3 fades out the blocks that were stamped with 3 and leaves
// those with 4 standing.
void RemoveSceneBlockEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    for (Obj_SceneBlock* block : ObjRange<Obj_SceneBlock>())
        if (block->CreateIndex() == m_TabCopySceneEvent->PointSubType)
            block->StartFadeOut();
}

void RemoveSceneBlockEvent::OnEventStop() {
    CombatEvent::OnEventStop();
    CombatManager::Instance().UpdateRemoveSceneBlockEvent();
}

// The wave narrows down the points here: a row with WaveCount 2 fills the points of its type whose
// WaveCount is also 2.
void CreateSceneItemEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    for (const Tab_CopyScenePoint* point : ScenePoints(m_TabCopySceneEvent->ActivatePointType))
        if (point->WaveCount == m_TabCopySceneEvent->WaveCount)
            CombatUtil::CreatePointSceneItem(CopySceneEventId(), point->Id);
}

void CreateEnergyPointEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    CombatManager& manager = CombatManager::Instance();
    // IntParam(0) is the number of points asked for. The chosen ones arrive in m_Points, which the
    // loop below reads.
    manager.RandomScenePointsBySubType(m_TabCopySceneEvent->PointSubType, IntParam(0),
                                       manager.SceneEnergyPointDict(), false, m_Points);
    for (const auto& [pointId, point] : m_Points)
        CombatUtil::CreateEnergyPoint(CopySceneEventId(), pointId);
}

} // namespace client
