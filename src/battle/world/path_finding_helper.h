#pragma once

#include "core/math/my_int3.h"

// Questions to the ground of the running battle. Without any ground, and where nobody can walk, positions
// stay as they are. `graphNode` is a node of the navigation mesh on which the asker stands, as far as known.
namespace client::PathFindingHelper {

MyInt3 GetGroundPosition(MyInt3 orgPosition);
MyInt3 GetGroundPosition(MyFactor orgPositionX, MyFactor orgPositionY, MyFactor orgPositionZ);
MyFactor GetGroundHeight(MyInt3 orgPosition); // 0 where nobody can walk

// Whether one can walk there, or as near as a short weapon reaches.
bool IsReachable(MyInt3 originPos, MyInt3 targetPos);

// The target, or the farthest point towards it that paths may be asked for.
MyInt3 GetMaxPathPos(int32_t graphNode, MyInt3 originPos, MyInt3 targetPos);
// The target turned about the origin until the straight way there is free, at first by little.
MyInt3 TryGetWalkablePos(int32_t graphNode, MyInt3 originPos, MyInt3 targetPos);

} // namespace client::PathFindingHelper
