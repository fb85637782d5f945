// The tutorial's line of marks between the player and a target.
#include "battle/objects/obj_character.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obstacle_manager.h"
#include "core/math/utils_geometry.h"
#include "event/game_event_dispatch.h"
#include "event/show_actions.h"

namespace client {

namespace {

// Multiplies a normalized direction, whose length stands for one world unit.
constexpr int32_t MARK_DISTANCE = 5; // world units
constexpr float MARK_HEIGHT = 0.2f;

} // namespace

void MovementLogic::ShowGuideLineToTarget(MyInt3 targetPos, int32_t lineEffectId,
                                          std::string_view strFinishEvent,
                                          MyFactor guideMaxDistanceToTargetInRange) {
    StartGuideLine(targetPos, nullptr, lineEffectId, strFinishEvent, guideMaxDistanceToTargetInRange);
}

void MovementLogic::ShowGuideLineToTarget(const Obj& targetObj, int32_t lineEffectId,
                                          std::string_view strFinishEvent,
                                          MyFactor guideMaxDistanceToTargetInRange) {
    StartGuideLine(targetObj.Position(), &targetObj, lineEffectId, strFinishEvent,
                   guideMaxDistanceToTargetInRange);
}

void MovementLogic::StartGuideLine(MyInt3 targetPos, const Obj* targetObj, int32_t lineEffectId,
                                   std::string_view strFinishEvent,
                                   MyFactor guideMaxDistanceToTargetInRange) {
    // The path search and TickGuideLine both read the owner's position without asking for null.
    if (!m_OwnerObj)
        return;
    m_IsOnGuide = true;
    m_LastGuideTargetPos = targetPos;
    m_GuideTargetObj = targetObj;
    m_GuideEffectLineId = lineEffectId;
    m_GuideFinishEvent = strFinishEvent;
    m_GuideMaxDistanceToTargetInRange = guideMaxDistanceToTargetInRange;
    // Shows the line at once instead of waiting for the next check.
    FindGuidePath(targetPos);
}

void MovementLogic::CloseGuideLine(int32_t lineEffectId) {
    m_IsOnGuide = false;
    m_GuideTargetObj = nullptr;
    m_LastGuideSelfPos = MyInt3::zero;
    // The caller names the effect to stop; the id kept by StartGuideLine is not consulted.
    QueueShow(Show::StopSceneEffect{lineEffectId});
}

void MovementLogic::TickGuideLine(uint32_t uDeltaTimeMS) {
    if (!m_GuideLineTTA.CheckCanTickAfterAccu(uDeltaTimeMS))
        return;
    const MyInt3 target = m_GuideTargetObj ? m_GuideTargetObj->Position() : m_LastGuideTargetPos;
    // With the player still and the target where it was at the start, a search would give the same
    // line, so it is spared.
    if (m_OwnerObj->Position() != m_LastGuideSelfPos || target != m_LastGuideTargetPos)
        FindGuidePath(target);
    // An empty event name turns the report off. Sending it does not close the guide, so it goes
    // out again at each check within range.
    if (!m_GuideFinishEvent.empty() &&
        Utils::GetHorizontalDistance(m_OwnerObj->Position(), target) <= m_GuideMaxDistanceToTargetInRange)
        GameEventDispatch::DispatchEventToCGuide(std::string(m_GuideFinishEvent), {});
}

void MovementLogic::FindGuidePath(MyInt3 targetPos) {
    // Noted even if the search fails, in which case the line already shown stays.
    m_LastGuideSelfPos = m_OwnerObj->Position();
    if (NavPath path; ObstacleManager::Instance().Mesh().FindPath(targetPos, m_LastGuideSelfPos, path))
        OnShowGuidePathLine(path.points);
}

// Marks at even distances, each pointing to the next one.
void MovementLogic::OnShowGuidePathLine(const std::vector<MyInt3>& points) const {
    // Needs at least one point. Distances run on across corners, measured straight from the last
    // mark: points at 0, 12 and 16 on a level line give marks at 0, 5, 10 and 15. The path's end
    // gets no mark of its own.
    std::vector<MyInt3> marks{points.front()};
    for (const MyInt3 point : points)
        while (Utils::GetHorizontalDistance(marks.back(), point) > MARK_DISTANCE)
            marks.push_back(marks.back() + (point - marks.back()).Normalize() * MARK_DISTANCE);

    // The former marks go first, or the new ones would be added to them.
    QueueShow(Show::StopSceneEffect{m_GuideEffectLineId});
    // Lives outside the loop so that the last mark, which has no next one, keeps the heading of
    // the mark before. If there are just two marks, the heading comes from the first to the
    // second.
    Vector3 rotation; // degrees
    // Mark 0 is the path's first point; it serves for measuring and is not shown.
    for (size_t i = 1; i < marks.size(); ++i) {
        if (i + 1 < marks.size())
            rotation.y =
                Utils::CalculateHorizontalDegAngle(MyInt3::forward, marks[i + 1] - marks[i]).single();
        else if (marks.size() == 2)
            rotation.y = Utils::CalculateHorizontalDegAngle(MyInt3::forward, marks[1] - marks[0]).single();
        Vector3 position = marks[i].vec3();
        position.y += MARK_HEIGHT;
        QueueShow(Show::PlaySceneEffect{m_GuideEffectLineId, position, rotation});
    }
}

} // namespace client
