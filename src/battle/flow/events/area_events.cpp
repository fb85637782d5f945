/*
 * Passes numbers from the table row of an event to the battle's poison or sunshine logic, if there
 * is one, after the base activation has run. Safe areas go in steps: one event chooses centres and
 * radii for the poison logic, another has the first area created, and a third starts a collapse
 * and schedules the return of the displayed countdown.
 */
#include "battle/flow/events/area_events.h"

#include "battle/flow/combat_util.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "battle/flow/scene_logic_manager.h"
#include "battle/flow/scene_points.h"
#include "battle/random_pick.h"
#include "config/tables/tab_copy_scene_event.h"
#include "core/log_util.h"
#include "core/math/utils_geometry.h"
#include "core/text.h"

#include <algorithm>

namespace client {

namespace {

// Runs when the scheduled time is over and has the displayed collapse countdown updated. The
// parameters are unused and only fit the signature.
void OnCollapseOver(std::span<const int32_t, TIME_EVENT_PARAMS>) {
    CombatManager::Instance().UpdateCurSafeAreaCollapseEvent();
}

} // namespace

void InitSafeAreaEvent::OnEventActivate() {
    // The base marks the event as activated; without that each later tick would activate it again.
    CombatEvent::OnEventActivate();
    std::vector<MyFactor> radii;
    if (!ReadRadii(radii))
        return;
    std::vector<MyInt3> points;
    for (const Tab_CopyScenePoint* point :
         ScenePoints(m_TabCopySceneEvent->ActivatePointType, m_TabCopySceneEvent->PointSubType))
        points.push_back(ScenePoints::PositionOf(*point));
    if (points.empty()) {
        LogUtil::ErrorLog("battle event {0} has no points for the safe area", CopySceneEventId());
        return;
    }

    // From the smallest to the largest. The two smallest share their centre, and so do the two largest.
    std::vector<SafeAreaData> areas(radii.size());
    // Goes from the last index down, because an area can take its centre from the one after it.
    // With five radii, index 4 draws a point, 3 copies it, and 0 copies 1. A single radius only
    // draws.
    for (size_t i = areas.size(); i-- > 0;) {
        areas[i].Radius = radii[i];
        if (i + 1 == areas.size())
            areas[i].CenterPos = points[DrawIndex(points.size())];
        else if (i == 0 || i + 2 == areas.size())
            areas[i].CenterPos = areas[i + 1].CenterPos;
        else
            areas[i].CenterPos = RandomPos(points, areas[i + 1].CenterPos, radii[i] - radii[i + 1]);
    }
    // The draws above are made even without poison logic, so the random source moves on in the
    // same way.
    if (CombatLogic_Poison* logic = CombatUtil::GetPoisonCombatLogic())
        for (const SafeAreaData& area : areas)
            logic->AddSafeAreaData(area.CenterPos, area.Radius);
}

// One unreadable number fails the whole list. Radii read before it stay in the vector, so the
// caller must not use it after false.
bool InitSafeAreaEvent::ReadRadii(std::vector<MyFactor>& radii) const {
    try {
        for (std::string_view radius : Text::Split(Text::Trim(m_TabCopySceneEvent->StrParam, "\""), ','))
            radii.emplace_back(Text::ToFloat(radius));
        return true;
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog("battle event {0} has bad radii for the safe area: {1}", CopySceneEventId(),
                          error.what());
        return false;
    }
}

// Filters the points by horizontal distance, limit included, and draws once among those left. If
// none is left, it returns the given centre without a draw.
MyInt3 InitSafeAreaEvent::RandomPos(const std::vector<MyInt3>& points, MyInt3 center, MyFactor maxDistance) {
    std::vector<MyInt3> candidates;
    std::copy_if(points.begin(), points.end(), std::back_inserter(candidates),
                 [&](MyInt3 point) { return Utils::GetHorizontalDistance(center, point) <= maxDistance; });
    if (!candidates.empty())
        return candidates[DrawIndex(candidates.size())];
    const Vector3 position = center.vec3();
    LogUtil::ErrorLog("cannot find point on center ({0:F3}, {1:F3}, {2:F3}) r {3}", position.x, position.y,
                      position.z, maxDistance.single());
    return center;
}

void CreateSafeAreaEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    if (CombatLogic_Poison* logic = CombatUtil::GetPoisonCombatLogic())
        logic->CreateFirstSafeArea();
}

void SafeAreaCollapseEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    const int32_t time = IntParam(0);
    if (CombatLogic_Poison* logic = CombatUtil::GetPoisonCombatLogic())
        logic->StartSafeAreaCollapse(time);
    // The interface counts down to the next collapse only when this one is over.
    CombatManager::Instance().CleanCurSafeAreaCollapseEvent();
    // A negative time becomes 0, since the cast would turn -1 into 4294967295. This is scheduled
    // even without poison logic, because the countdown was cleaned in that case too.
    SceneLogicManager::Instance().PushEvent(static_cast<uint32_t>(std::max(time, 0)), 1, -1,
                                            TimeEventAction<int32_t>::Of<&OnCollapseOver>());
}

void UpdatePoisonDamage::OnEventActivate() {
    CombatEvent::OnEventActivate();
    if (CombatLogic_Poison* logic = CombatUtil::GetPoisonCombatLogic())
        logic->SetAddPoison(IntParam(0), IntParam(1));
}

// Differs from UpdatePoisonDamage only in the setter that receives the two numbers.
void UpdateScenePoisonDamage::OnEventActivate() {
    CombatEvent::OnEventActivate();
    if (CombatLogic_Poison* logic = CombatUtil::GetPoisonCombatLogic())
        logic->SetScenePoison(IntParam(0), IntParam(1));
}

void CreateSunshineAreaEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    std::vector<const Tab_CopyScenePoint*> points;
    // Chosen by type alone, without the subtype that the safe areas also use.
    for (const Tab_CopyScenePoint* point : ScenePoints(m_TabCopySceneEvent->ActivatePointType))
        points.push_back(point);
    if (points.empty())
        LogUtil::ErrorLog("create sunshine area faild. have no init point");
    // Without points no index is drawn, and the logic is still called, with a null start.
    const Tab_CopyScenePoint* start = points.empty() ? nullptr : points[DrawIndex(points.size())];
    if (CombatLogic_SunShine* logic = CombatUtil::GetSunShineCombatLogic())
        logic->CreateSunshineAreaAt(start, IntParam(1));
}

void UpdateSunshineValueEvent::OnEventActivate() {
    CombatEvent::OnEventActivate();
    if (CombatLogic_SunShine* logic = CombatUtil::GetSunShineCombatLogic())
        logic->SetAddSunshine(IntParam(0), IntParam(1));
}

} // namespace client
