/*
 * Builds pooled shapes from a scene collider or from plain numbers and resizes them later. Both
 * ways share the small creators below and then call Init. They differ in the end: a shape made
 * from data is also placed, while one made from a collider waits for its owner to call
 * UpdateShape.
 */
#include "core/collision/my_collision_tool.h"

#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_cylinder_sector.h"
#include "core/collision/my_collision_sphere.h"
#include "core/pooled_tool.h"

namespace client {

namespace {

MyCollisionShape* CreateBox(MyInt3 centre, MyInt3 size) {
    MyCollisionBox* box = PooledTool::Create<MyCollisionBox>();
    box->SetPos(centre);
    box->SetSize(size);
    return box;
}

MyCollisionShape* CreateSphere(MyInt3 centre, int32_t radius) {
    MyCollisionSphere* sphere = PooledTool::Create<MyCollisionSphere>();
    sphere->SetPos(centre);
    sphere->SetRadius(radius);
    return sphere;
}

MyCollisionShape* CreateSector(MyInt3 apex, MyInt3 paramVec) {
    MyCollisionCylinderSector* sector = PooledTool::Create<MyCollisionCylinderSector>();
    sector->SetPos(apex);
    // A new sector opens by 90 degrees only, and paramVec has no room for the opening, so the full
    // turn is set here.
    sector->SetDegree(360);
    // Leaves the layout of paramVec to one method: (3000, 2000, 45) becomes radius 3000, height
    // 2000 and rotation 45.
    MyCollisionTool::UpdateCollisionScale(*sector, paramVec);
    return sector;
}

} // namespace

MyCollisionShape* MyCollisionTool::CreateCollisionFromCollider(const ColliderRecord* collider,
                                                               const OnMyCollisionEnter& enterCallBack,
                                                               int32_t objId, int32_t collisionId) {
    // With the other kinds gone, whatever isn't a box below is a capsule or a sphere and has a
    // radius.
    if (!collider || collider->kind == ColliderRecord::Kind::OTHER)
        return nullptr;
    MyInt3 centre(collider->center);
    MyCollisionShape* shape = collider->kind == ColliderRecord::Kind::BOX
                                  ? CreateBox(centre, MyInt3(collider->size))
                                  : CreateSphere(centre, MyInt(collider->radius).i);
    shape->Init(collider->node, enterCallBack, objId, collisionId);
    return shape;
}

MyCollisionShape* MyCollisionTool::CreateCollisionByData(MyInt3 location, MyInt3 forward,
                                                         MyCollisionShapeType collisionShapeType,
                                                         MyInt3 centerPos, MyInt3 paramVec,
                                                         const OnMyCollisionEnter& enterCallBack,
                                                         int32_t objId, int32_t collisionId) {
    // Stays null for a value outside the enum, and then nothing is initialised or placed.
    MyCollisionShape* shape = nullptr;
    switch (collisionShapeType) {
    case MyCollisionShapeType::Box:
        shape = CreateBox(centerPos, paramVec);
        break;
    case MyCollisionShapeType::CylinderSector:
        shape = CreateSector(centerPos, paramVec);
        break;
    case MyCollisionShapeType::Sphere:
    case MyCollisionShapeType::Capsule:
        // Only x counts; a capsule's other measures are dropped.
        shape = CreateSphere(centerPos, paramVec.x);
        break;
    }
    if (shape) {
        // There is no scene node behind plain data, so the owner reference stays empty.
        shape->Init({}, enterCallBack, objId, collisionId);
        shape->UpdateShape(location, forward);
    }
    return shape;
}

void MyCollisionTool::UpdateCollisionScale(MyCollisionShape& collisionShape, MyInt3 paramVec) {
    // The type that the shape reports decides the cast, so it has to match the shape's real class.
    switch (collisionShape.GetShapeType()) {
    case MyCollisionShapeType::Box:
        static_cast<MyCollisionBox&>(collisionShape).SetSize(paramVec);
        break;
    case MyCollisionShapeType::CylinderSector: {
        auto& sector = static_cast<MyCollisionCylinderSector&>(collisionShape);
        // The sector's test reads radius and height directly, so these two count at once and only
        // the rotation waits for UpdateShape. The opening is left alone.
        sector.SetRadius(paramVec.x);
        sector.SetHeight(paramVec.y);
        sector.SetRotation(paramVec.z);
        break;
    }
    case MyCollisionShapeType::Sphere:
    case MyCollisionShapeType::Capsule:
        static_cast<MyCollisionSphere&>(collisionShape).SetRadius(paramVec.x);
        break;
    }
}

} // namespace client
