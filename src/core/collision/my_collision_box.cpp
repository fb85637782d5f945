/*
 * Places a turned box in the world and tests it against other shapes in whole thousandths.
 * UpdateShape turns the local position and size into the centre, half edges, axes and enclosing
 * radius that the tests read, so a changed position or size counts only after it has run. Tests
 * against boxes and spheres compare the enclosing spheres first and project onto the axes
 * afterwards. The axes are 1000 long, which has to be divided out of the dot products again.
 */
#include "core/collision/my_collision_box.h"

#include "core/collision/my_collision_cylinder_sector.h"
#include "core/collision/my_collision_sphere.h"
#include "core/math/int_math.h"

namespace client {

namespace {

int32_t Abs(int32_t value) {
    return value < 0 ? -value : value;
}

// Too far apart for the spheres around two shapes to meet. Also keeps the products below within 32 bits.
bool IsOutOfReach(MyInt3 a, MyInt3 b, int32_t radii) {
    return (a - b).sqrMagnitudeLong() > static_cast<int64_t>(radii) * radii;
}

} // namespace

// axis[2] is set first because axis[0] is its product with axis[1], which stays upright. The
// bounds come last: setting them calls the handlers, which should find the box complete.
void MyCollisionBox::UpdateShape(MyInt3 location, MyInt3 forward) {
    axis[2] = forward;
    axis[0] = MyInt3::Cross(axis[1], axis[2]);
    worldPos = IntMath::Transform(localPos, axis[0], axis[1], axis[2], location);
    worldExtends = size;
    worldExtends.DivBy2();
    worldRadius = worldExtends.magnitude();
    UpdateBounds(worldPos, worldExtends.x, worldExtends.z);
}

// Looks for an axis on which the boxes' shadows don't meet: the three of each box, then every product of two.
bool MyCollisionBox::IntersectsOBB(const MyCollisionBox& b) const {
    if (IsOutOfReach(worldPos, b.worldPos, worldRadius + b.worldRadius))
        return false;

    int32_t r[3][3], abs[3][3], t[3];
    MyInt3 offset = b.worldPos - worldPos;
    for (int32_t i = 0; i < 3; ++i) {
        t[i] = IntMath::Divide(MyInt3::Dot(axis[i], offset), 1000);
        for (int32_t j = 0; j < 3; ++j) {
            // The cosine between the two axes in thousandths: at 60 degrees 500000 / 1000 = 500.
            r[i][j] = IntMath::Divide(MyInt3::Dot(axis[i], b.axis[j]), 1000);
            abs[i][j] = Abs(r[i][j]);
        }
    }

    MyInt3 ea = worldExtends, eb = b.worldExtends;
    for (int32_t i = 0; i < 3; ++i) {
        // Both sides carry a factor of 1000. Two aligned boxes with half edges of 500 and centres
        // 1000 apart give 1000000 > 500000 + 500000, which is false, so boxes that just touch
        // still meet.
        if (Abs(1000 * t[i]) > 1000 * ea[i] + eb.x * abs[i][0] + eb.y * abs[i][1] + eb.z * abs[i][2])
            return false;
    }
    for (int32_t j = 0; j < 3; ++j) {
        if (Abs(t[0] * r[0][j] + t[1] * r[1][j] + t[2] * r[2][j]) >
            ea.x * abs[0][j] + ea.y * abs[1][j] + ea.z * abs[2][j] + 1000 * eb[j])
            return false;
    }
    for (int32_t i = 0; i < 3; ++i) {
        int32_t i1 = (i + 1) % 3, i2 = (i + 2) % 3;
        for (int32_t j = 0; j < 3; ++j) {
            int32_t j1 = (j + 1) % 3, j2 = (j + 2) % 3;
            // For parallel edges both sides are 0, so such a pair never parts the boxes.
            if (Abs(t[i2] * r[i1][j] - t[i1] * r[i2][j]) >
                ea[i1] * abs[i2][j] + ea[i2] * abs[i1][j] + eb[j1] * abs[i][j2] + eb[j2] * abs[i][j1])
                return false;
        }
    }
    return true;
}

bool MyCollisionBox::Intersects(const MyCollisionSphere& s) const {
    if (IsOutOfReach(worldPos, s.WorldPos(), worldRadius + s.WorldRadius()))
        return false;
    int64_t radius = s.WorldRadius();
    return (s.WorldPos() - ClosestPoint(s.WorldPos())).sqrMagnitudeLong() <= radius * radius;
}

bool MyCollisionBox::Intersects(const MyCollisionCylinderSector& cs) const {
    return cs.Intersects(*this);
}

bool MyCollisionBox::Intersects(MyInt3 point) const {
    MyInt3 offset = point - worldPos;
    for (int32_t i = 0; i < 3; ++i) {
        int32_t along = IntMath::Divide(MyInt3::Dot(axis[i], offset), 1000);
        if (1000 * Abs(along) > 1000 * worldExtends[i])
            return false;
    }
    return true;
}

MyInt3 MyCollisionBox::ClosestPoint(MyInt3 targetPoint) const {
    MyInt3 offset = targetPoint - worldPos;
    MyInt3 closest = worldPos;
    for (int32_t i = 0; i < 3; ++i) {
        // The dot product is 1000 times the distance. With a half edge of 500, a target 800 along
        // the axis gives 800000, is cut to 500000 and moves the result by 500.
        int64_t along =
            IntMath::Clamp(MyInt3::Dot(axis[i], offset), -1000 * worldExtends[i], 1000 * worldExtends[i]);
        closest += IntMath::Divide(axis[i], along, 1000000);
    }
    return closest;
}

std::array<Vector3, 8> MyCollisionBox::GetPoints() const {
    // Each row of four runs around its face, and corner i + 4 lies below corner i.
    constexpr float SIGNS[8][3] = {{-1, 1, -1},  {1, 1, -1},  {1, 1, 1},  {-1, 1, 1},
                                   {-1, -1, -1}, {1, -1, -1}, {1, -1, 1}, {-1, -1, 1}};
    Vector3 e = worldExtends.vec3(), centre = worldPos.vec3();
    Vector3 x = axis[0].vec3(), y = axis[1].vec3(), z = axis[2].vec3();
    std::array<Vector3, 8> points;
    for (size_t i = 0; i < points.size(); ++i) {
        float sx = e.x * SIGNS[i][0], sy = e.y * SIGNS[i][1], sz = e.z * SIGNS[i][2];
        points[i] = {((x.x * sx + y.x * sy) + z.x * sz) + centre.x,
                     ((x.y * sx + y.y * sy) + z.y * sz) + centre.y,
                     ((x.z * sx + y.z * sy) + z.z * sz) + centre.z};
    }
    return points;
}

} // namespace client
