// The sunshine's way over the map, drawn when it appears.
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "battle/flow/scene_points.h"
#include "battle/random_pick.h"
#include "battle/world/best_choice.h"
#include "config/tables/tab_sunshine.h"
#include "core/log_util.h"
#include "core/math/int_math.h"
#include "core/math/utils_geometry.h"

namespace client {

// Writes the whole plan as a list of steps before the first one starts. The pencil holds the
// circle at which the last step ended, and each table row goes on from there with its moves and
// then a collapse. Both early returns come before the old list is cleared, so a failed call leaves
// the earlier plan and its remaining time as they were.
void CombatLogic_SunShine::CreateSunshineAreaAt(const Tab_CopyScenePoint* tabCopyScenePoint,
                                                int32_t pointType) {
    if (!tabCopyScenePoint) {
        LogUtil::ErrorLog("create sunshine area faild point is null");
        return;
    }
    std::vector<MyInt3> movePosList;
    for (const Tab_CopyScenePoint* point : ScenePoints(pointType))
        movePosList.push_back(ScenePoints::PositionOf(*point));
    if (movePosList.empty()) {
        LogUtil::ErrorLog("create sunshine area faild move pos list is null");
        return;
    }
    // Time and list are emptied before the rows are planned: AddStep sums onto the time, and takes
    // an empty list as the sign that the first delay is due.
    m_nSunshineCollapseRemainTime = 0;
    m_SunshineDataList.clear();
    Pencil pencil{ScenePoints::PositionOf(*tabCopyScenePoint), m_SunshineInitRange};
    for (const auto& [id, rows] : TableManager::GetSunshine())
        PlanRow(*rows[0], movePosList, pencil);
    StartSunshineAction(0);
}

void CombatLogic_SunShine::PlanRow(const Tab_Sunshine& row, const std::vector<MyInt3>& movePosList,
                                   Pencil& pencil) {
    const MyFactor range(row.CollapseRange);
    // A negative range skips the row before the random draw, so it uses up no random number and
    // leaves the pencil alone. A range of 0 is valid and closes the circle.
    if (range < 0)
        return;
    // The draw counts the moves of the whole plan, not those of the row.
    const int32_t moves = Singleton<SeedRandom>::GetInstance()->Range(row.MoveMinCount, row.MoveMaxCount);
    // The count lives in the pencil and so carries over from row to row. If it stands at 2 and
    // this row draws 3, one move is added; if the row draws 2 or less, only its collapse is.
    for (; pencil.moves < moves; ++pencil.moves) {
        const MyInt3 target = GetSunshineMovePos(pencil.center, MyFactor(row.MoveMinDistance),
                                                 MyFactor(row.MoveMaxDistance), movePosList);
        AddStep(SunshineActionType::SAT_MOVE, target, pencil.radius, row.MoveTime, row.MoveOverWaitTime,
                pencil);
        m_nSunshineCollapseRemainTime += row.MoveOverWaitTime;
    }
    AddStep(SunshineActionType::SAT_COLLAPSE, pencil.center, range, row.CollapseTime,
            row.CollapseOverWatiTime, pencil);
    // When the circle shrinks to nothing, the wait after it is left out of the remaining time,
    // though the step still carries it.
    if (range > 0)
        m_nSunshineCollapseRemainTime += row.CollapseOverWatiTime;
}

void CombatLogic_SunShine::AddStep(SunshineActionType type, MyInt3 endCenter, MyFactor endRadius,
                                   int32_t time, int32_t overWaitTime, Pencil& pencil) {
    // Just the first step of a plan waits for the initial delay. With a delay of 5000 and a time
    // of 3000 it adds 8000 to the remaining time; the wait after a step is added by PlanRow.
    const int32_t delay = m_SunshineDataList.empty() ? m_nSunshineFirstDelayTime : 0;
    m_SunshineDataList.push_back(
        {type, pencil.center, endCenter, pencil.radius, endRadius, delay, time, overWaitTime});
    m_nSunshineCollapseRemainTime += delay + time;
    pencil.center = endCenter;
    pencil.radius = endRadius;
}

// Chooses among the points whose distance lies in the range, both limits included. If none fits,
// it logs an error and takes the point whose distance is nearest to the maximum: for a range of 10
// to 20 and points at 4 and 27, the differences are 16 and 7, so the second wins. The list must
// not be empty, or there is no choice to dereference; CreateSunshineAreaAt checks that.
MyInt3 CombatLogic_SunShine::GetSunshineMovePos(MyInt3 center, MyFactor minRange, MyFactor maxRange,
                                                const std::vector<MyInt3>& posList) {
    std::vector<MyInt3> candidates;
    BestChoice<const MyInt3> closest; // to the longest way
    for (const MyInt3& position : posList) {
        const MyFactor distance = Utils::GetHorizontalDistance(center, position);
        if (minRange <= distance && distance <= maxRange)
            candidates.push_back(position);
        closest.OfferLeast(&position, IntMath::abs(distance - maxRange));
    }
    if (!candidates.empty())
        return candidates[DrawIndex(candidates.size())];
    LogUtil::ErrorLog("get sunshine move pos faild range [{0},{1}] has no fit point", minRange.single(),
                      maxRange.single());
    return *closest.Choice();
}

} // namespace client
