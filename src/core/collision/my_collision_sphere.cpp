/*
 * Places a sphere in its owner's frame and compares it with spheres and points by squared distance
 * on the ground, while boxes and sectors do their own tests.
 */
#include "core/collision/my_collision_sphere.h"

#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_cylinder_sector.h"
#include "core/math/int_math.h"

namespace client {

MyInt3 MyCollisionSphere::UpdatePosition(MyInt3 localPos, MyInt3 location, MyInt3 forward) {
    // Turning about the vertical axis leaves such an offset as it is, so the facing isn't needed
    // and nothing is rounded.
    if (localPos.x == 0 && localPos.z == 0)
        return location + localPos;
    return IntMath::Transform(localPos, MyInt3::Cross(MyInt3::up, forward), MyInt3::up, forward, location);
}

void MyCollisionSphere::UpdateShape(MyInt3 location, MyInt3 forward) {
    worldPos = UpdatePosition(localPos, location, forward);
    worldRadius = localRadius;
    UpdateBounds(worldPos, worldRadius, worldRadius);
}

bool MyCollisionSphere::Intersects(const MyCollisionSphere& s) const {
    // Squares save the root. Radii of 500 each and centres 1000 apart count as a contact.
    int64_t reach = worldRadius + s.worldRadius;
    return (worldPos - s.worldPos).sqrMagnitudeLong2D() <= reach * reach;
}

bool MyCollisionSphere::Intersects(const MyCollisionBox& obb) const {
    return obb.Intersects(*this);
}

bool MyCollisionSphere::Intersects(const MyCollisionCylinderSector& cs) const {
    return cs.Intersects(*this);
}

bool MyCollisionSphere::Intersects(MyInt3 point) const {
    int64_t reach = worldRadius;
    return (worldPos - point).sqrMagnitudeLong2D() <= reach * reach;
}

} // namespace client
