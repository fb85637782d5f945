#pragma once

#include "core/collision/my_collision_shape.h"

namespace client {

struct MyCollisionCylinderSectorState {
    MyInt3 localPos;
    int32_t radius = 500;
    int32_t degree = 90;
    int32_t rotation = 0;
    int32_t height = 500;
    MyInt3 worldPos;
    MyInt3 rightDir = MyInt3::forward; // the opening's edges
    MyInt3 leftDir = MyInt3::forward;
};

// A wedge of an upright cylinder that opens around its owner's facing. It meets spheres only: against boxes,
// points and its like it answers false. It keeps no bounds, so no index can find it.
class MyCollisionCylinderSector : public Pooled<MyCollisionCylinderSectorState, MyCollisionShape> {
public:
    using MyCollisionShape::Intersects;

    // These take effect with the next UpdateShape, but for radius and height, which tests read at once.
    MyInt3 Pos() const { return localPos; } // the apex at half height, in the owner's frame
    void SetPos(MyInt3 pos) { localPos = pos; }
    int32_t Radius() const { return radius; }
    void SetRadius(int32_t newRadius) { radius = newRadius; }
    int32_t Degree() const { return degree; } // the whole opening, 1 to 360
    void SetDegree(int32_t newDegree);
    int32_t Rotation() const { return rotation; } // degrees away from the owner's facing
    void SetRotation(int32_t newRotation) { rotation = newRotation; }
    int32_t Height() const { return height; }
    void SetHeight(int32_t newHeight) { height = newHeight > 0 ? newHeight : 0; }

    MyInt3 WorldPos() const override { return worldPos; }
    int32_t AvgCollisionRadius() const override { return radius; }
    MyCollisionShapeType GetShapeType() const override { return MyCollisionShapeType::CylinderSector; }

    void UpdateShape(MyInt3 location, MyInt3 forward) override;

    bool Intersects(const MyCollisionBox&) const override { return false; }
    bool Intersects(const MyCollisionSphere& s) const override;
    bool Intersects(const MyCollisionCylinderSector&) const override { return false; }
    bool Intersects(MyInt3) const override { return false; }

private:
    static MyInt3 ClosestPoint(MyInt3 point, MyInt3 lineStart, MyInt3 lineDir, int32_t lineLen);
    static int32_t CalcSide(MyInt3 point, MyInt3 lineStart, MyInt3 lineDir);
};

} // namespace client
