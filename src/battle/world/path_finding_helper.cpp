/*
 * Answers questions about walking from the mesh that ObstacleManager holds at the time of the
 * call, so the cuts of obstacles count too.
 */
#include "battle/world/path_finding_helper.h"

#include "battle/world/obstacle_manager.h"
#include "config/settings/global_config.h"
#include "core/math/utils_geometry.h"

namespace client::PathFindingHelper {

namespace {

constexpr int32_t TRIES = 18;
constexpr int32_t DEGREES = 10;
constexpr int32_t SHORT_REACH = 3; // world units

const NavMesh& Mesh() {
    return ObstacleManager::Instance().Mesh();
}

} // namespace

MyInt3 GetGroundPosition(MyInt3 orgPosition) {
    const int32_t node = Mesh().GetNearest(orgPosition);
    return Mesh().IsWalkable(node) ? Mesh().ClosestPoint(node, orgPosition) : orgPosition;
}

MyInt3 GetGroundPosition(MyFactor orgPositionX, MyFactor orgPositionY, MyFactor orgPositionZ) {
    return GetGroundPosition(MyInt3(orgPositionX.single(), orgPositionY.single(), orgPositionZ.single()));
}

MyFactor GetGroundHeight(MyInt3 orgPosition) {
    const int32_t node = Mesh().GetNearest(orgPosition);
    // Positions are in thousandths of a unit, so a y of 1500 gives a height of 1.5.
    return Mesh().IsWalkable(node) ? MyFactor(Mesh().ClosestPoint(node, orgPosition).y, 1000)
                                   : MyFactor::zero;
}

bool IsReachable(MyInt3 originPos, MyInt3 targetPos) {
    static NavPath s_Path;
    // A search that finds no path counts as reachable. Otherwise the last point of the path
    // decides, which may lie up to SHORT_REACH from the target.
    return !ObstacleManager::Instance().Mesh().FindPath(originPos, targetPos, s_Path) ||
           Utils::GetHorizontalDistance(s_Path.points.back(), targetPos) <= SHORT_REACH;
}

MyInt3 GetMaxPathPos(int32_t, MyInt3 originPos, MyInt3 targetPos) {
    const int32_t limit = GlobalConfig::MaxPathFindDistance();
    if (Utils::GetHorizontalDistance(targetPos, originPos) <= limit)
        return targetPos;
    return originPos + (targetPos - originPos).Normalize() * limit;
}

MyInt3 TryGetWalkablePos(int32_t graphNode, MyInt3 originPos, MyInt3 targetPos) {
    if (Mesh().IsEmpty())
        return targetPos;
    MyInt3 candidate;
    for (int32_t i = 1; i <= TRIES; ++i) {
        // Each try turns the original direction, not the last candidate, and the sides alternate:
        // 10, -20, 30, -40 and so on to -180. The straight way itself isn't tried.
        const int32_t degrees = i % 2 == 1 ? i * DEGREES : -i * DEGREES;
        candidate = originPos + (targetPos - originPos).RotateY(degrees, true);
        if (NavHit hit; !Mesh().Linecast(originPos, candidate, graphNode, hit))
            break;
    }
    // If all tries are blocked this is the last one, turned by -180 degrees, so the result doesn't
    // prove that the way is free.
    return candidate;
}

} // namespace client::PathFindingHelper
