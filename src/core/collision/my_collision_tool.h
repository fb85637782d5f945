#pragma once

#include "core/collision/my_collision_shape.h"

namespace client {

// What the engine reports of the first collider on a scene node. The node's scale is not in it.
struct ColliderRecord {
    enum class Kind { BOX, CAPSULE, SPHERE, OTHER };

    Kind kind = Kind::OTHER;
    Vector3 center;
    Vector3 size;     // of a box
    float radius = 0; // of a capsule or sphere
    AnyRef node;
};

// Makes and resizes shapes. What it returns belongs to the caller, who gives it back with Release.
//
// paramVec is a box's size; a sphere's radius in x; a sector's radius, height and rotation in degrees.
class MyCollisionTool {
public:
    // Not placed yet: bounds and position come with the first UpdateShape. A capsule becomes the sphere of
    // its radius. None for a missing collider and for one of another kind.
    static MyCollisionShape* CreateCollisionFromCollider(const ColliderRecord* collider,
                                                         const OnMyCollisionEnter& enterCallBack,
                                                         int32_t objId, int32_t collisionId);

    // None for an unknown kind.
    static MyCollisionShape* CreateCollisionByData(MyInt3 location, MyInt3 forward,
                                                   MyCollisionShapeType collisionShapeType, MyInt3 centerPos,
                                                   MyInt3 paramVec, const OnMyCollisionEnter& enterCallBack,
                                                   int32_t objId, int32_t collisionId);

    // Takes effect with the next UpdateShape.
    static void UpdateCollisionScale(MyCollisionShape& collisionShape, MyInt3 paramVec);
};

} // namespace client
