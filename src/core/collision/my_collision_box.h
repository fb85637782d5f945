#pragma once

#include "core/collision/my_collision_shape.h"

#include <array>

namespace client {

struct MyCollisionBoxState {
    MyInt3 localPos;
    MyInt3 size = MyInt3::one;
    MyInt3 worldPos;
    MyInt3 worldExtends = MyInt3::half;
    int32_t worldRadius = 0;                                       // of the sphere around the box
    MyInt3 axis[3] = {MyInt3::right, MyInt3::up, MyInt3::forward}; // in the world, each 1000 long
};

// A box that turns about the vertical axis only.
class MyCollisionBox : public Pooled<MyCollisionBoxState, MyCollisionShape> {
public:
    using MyCollisionShape::Intersects;

    // Both take effect with the next UpdateShape.
    MyInt3 Pos() const { return localPos; } // the centre in the owner's frame
    void SetPos(MyInt3 pos) { localPos = pos; }
    MyInt3 Size() const { return size; } // whole edges
    void SetSize(MyInt3 newSize) { size = newSize; }

    MyInt3 WorldPos() const override { return worldPos; }
    MyInt3 WorldExtends() const { return worldExtends; } // half edges
    MyInt3 AxisX() const { return axis[0]; }
    MyInt3 AxisY() const { return axis[1]; }
    MyInt3 AxisZ() const { return axis[2]; }
    int32_t AvgCollisionRadius() const override { return worldRadius >> 1; }
    MyCollisionShapeType GetShapeType() const override { return MyCollisionShapeType::Box; }

    // The bounds take no notice of how the box is turned.
    void UpdateShape(MyInt3 location, MyInt3 forward) override;

    bool Intersects(const MyCollisionBox& obb) const override { return IntersectsOBB(obb); }
    bool Intersects(const MyCollisionSphere& s) const override;
    bool Intersects(const MyCollisionCylinderSector& cs) const override;
    bool Intersects(MyInt3 point) const override;
    bool IntersectsOBB(const MyCollisionBox& b) const;

    MyInt3 ClosestPoint(MyInt3 targetPoint) const;

    // The corners in world units, for drawing: the upper four, then the lower four.
    std::array<Vector3, 8> GetPoints() const;
};

} // namespace client
