#pragma once

#include "core/collision/my_collision_shape.h"

namespace client {

struct MyCollisionSphereState {
    MyInt3 localPos;
    int32_t localRadius = 500;
    MyInt3 worldPos;
    int32_t worldRadius = 500;
};

// Two spheres, or a sphere and a point, are compared as circles on the ground: heights don't count. A box
// compares in three dimensions.
class MyCollisionSphere : public Pooled<MyCollisionSphereState, MyCollisionShape> {
public:
    using MyCollisionShape::Intersects;

    // Both take effect with the next UpdateShape.
    MyInt3 Pos() const { return localPos; } // in the owner's frame
    void SetPos(MyInt3 pos) { localPos = pos; }
    int32_t Radius() const { return localRadius; }
    void SetRadius(int32_t radius) { localRadius = radius; }

    MyInt3 WorldPos() const override { return worldPos; }
    int32_t WorldRadius() const { return worldRadius; }
    int32_t AvgCollisionRadius() const override { return worldRadius; }
    MyCollisionShapeType GetShapeType() const override { return MyCollisionShapeType::Sphere; }

    // Where a point of the owner's frame lies in the world.
    static MyInt3 UpdatePosition(MyInt3 localPos, MyInt3 location, MyInt3 forward);
    void UpdateShape(MyInt3 location, MyInt3 forward) override;

    bool Intersects(const MyCollisionBox& obb) const override;
    bool Intersects(const MyCollisionSphere& s) const override;
    bool Intersects(const MyCollisionCylinderSector& cs) const override;
    bool Intersects(MyInt3 point) const override;
};

} // namespace client
