#include "core/collision/my_collision_cylinder_sector.h"

#include "core/collision/my_collision_sphere.h"
#include "core/math/int_math.h"

namespace client {

void MyCollisionCylinderSector::SetDegree(int32_t newDegree) {
    degree = static_cast<int32_t>(IntMath::Clamp(newDegree, 1, 360));
}

void MyCollisionCylinderSector::UpdateShape(MyInt3 location, MyInt3 forward) {
    worldPos = MyCollisionSphere::UpdatePosition(localPos, location, forward);
    MyInt3 dir = rotation == 0 ? forward : forward.RotateY(rotation, true);

    MyFactor s, c; // of half the opening
    IntMath::Sincos(s, c, degree * 314, 36000);
    int64_t d = c.den * s.den, cn = c.nom * s.den, sn = s.nom * c.den;
    auto turned = [&](int64_t sine) {
        MyInt3 edge(static_cast<int32_t>(IntMath::Divide(dir.x * cn + dir.z * sine, d)), 0,
                    static_cast<int32_t>(IntMath::Divide(dir.z * cn - dir.x * sine, d)));
        edge.Normalize();
        return edge;
    };
    rightDir = turned(sn);
    leftDir = turned(-sn);
}

bool MyCollisionCylinderSector::Intersects(const MyCollisionSphere& s) const {
    MyInt3 p = s.WorldPos();
    int32_t r = s.WorldRadius();
    int32_t bottom = worldPos.y - (height >> 1), top = worldPos.y + (height >> 1);
    if (p.y + r <= bottom || p.y - r >= top)
        return false;

    // Beyond an end face only the sphere's section by that face reaches the rim.
    int32_t section = r;
    if (p.y > top || p.y < bottom) {
        int32_t beyond = p.y > top ? p.y - top : bottom - p.y;
        section = IntMath::Sqrt(r * r - beyond * beyond);
    }
    int64_t reach = radius + section;
    if ((worldPos - p).sqrMagnitudeLong2D() >= reach * reach)
        return false;

    for (MyInt3 edge : {leftDir, rightDir}) {
        if ((ClosestPoint(p, worldPos, edge, radius) - p).sqrMagnitudeLong2D() <= r * r)
            return true;
    }

    // The centre must lie on the inner side of both edges, or of one when the opening is wider than half a
    // turn.
    bool isInsideLeft = CalcSide(p, worldPos, leftDir) <= 0;
    if (isInsideLeft != (degree <= 180))
        return isInsideLeft;
    return CalcSide(p, worldPos, rightDir) >= 0;
}

// On the segment of that length from `lineStart` along the unit direction, seen from above.
MyInt3 MyCollisionCylinderSector::ClosestPoint(MyInt3 point, MyInt3 lineStart, MyInt3 lineDir,
                                               int32_t lineLen) {
    int64_t along = MyInt3::DotXZLong(lineDir, point - lineStart);
    return lineStart + IntMath::Divide(lineDir, IntMath::Clamp(along, 0, lineLen * 1000), 1000000);
}

// Positive to the left of the line, seen from above with x to the right and z ahead.
int32_t MyCollisionCylinderSector::CalcSide(MyInt3 point, MyInt3 lineStart, MyInt3 lineDir) {
    return (point.z - lineStart.z) * lineDir.x - (point.x - lineStart.x) * lineDir.z;
}

} // namespace client
