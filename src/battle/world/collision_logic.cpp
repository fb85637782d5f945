/*
 * Gives a battle object up to two collision shapes, built from rows of the model-collider table,
 * and moves them along with it. Init has to name the owner first, since InitCollisionById does
 * nothing without one. The owner's kind decides under which type a shape is listed in the
 * CollisionManager, and it must be removed under the same type, so the owner has to stay set until
 * OnRelease has unregistered both. Tick moves the shapes when the owner is marked as moved, and
 * EnableCollision catches up on what a disabled shape has missed.
 */
#include "battle/world/collision_logic.h"

#include "battle/objects/obj.h"
#include "battle/world/scene_objects/obj_grass.h"
#include "config/tables/tab_model_collider.h"
#include "config/tables/table_manager.h"
#include "core/collision/my_collision_tool.h"

namespace client {

namespace {

// A sphere's radius, or a box's edges.
MyInt3 SizeOf(const Tab_ModelCollider& row, MyFactor fScale) {
    if (row.ColliderType == static_cast<int32_t>(ColliderType::CT_SPHERE))
        return MyInt3::one * (MyFactor(row.GetSizeParambyIndex(0)) * fScale);
    return MyInt3(row.GetSizeParambyIndex(0), row.GetSizeParambyIndex(1), row.GetSizeParambyIndex(2)) *
           fScale;
}

} // namespace

void CollisionLogic::Init(Obj* obj) {
    m_OwnerObj = obj;
}

void CollisionLogic::OnRelease() {
    // Comes before the base's release, because Unregister asks the owner's kind for the list to
    // remove from.
    Unregister(m_CollisionShape, false);
    Unregister(m_CollisionForWallShape, true);
    Pooled::OnRelease();
}

void CollisionLogic::InitCollisionById(int32_t nIndex, int32_t nModelColliderId, MyFactor fScale,
                                       const OnMyCollisionEnter& callBack, bool isForWall) {
    if (!m_OwnerObj || nIndex != 0)
        return;
    const Tab_ModelCollider* row = TableManager::GetModelColliderByID(nModelColliderId, 0);
    MyCollisionShape*& place = isForWall ? m_CollisionForWallShape : m_CollisionShape;
    // The old shape goes even if the new id has no row, so such a call leaves the object without
    // this shape.
    Unregister(place, isForWall);
    // UpdateCollisionScale looks up this row again. The wall shape's id isn't kept, so it can't be
    // scaled later.
    if (!isForWall)
        m_ModelColliderId = nModelColliderId;
    if (!row)
        return;
    // Grass gives its ordinary shape an id of its own, which CheckInGrass reports. The test of the
    // kind is also what makes the cast below valid.
    const bool isGrass = !isForWall && m_OwnerObj->GetObjType() == ObjType::OBJ_GRASS;
    place = CreateCollision(*row, fScale, callBack,
                            isGrass ? static_cast<Obj_Grass&>(*m_OwnerObj).GetGrassCollisionId() : -1);
    if (place)
        Register(place, isForWall);
}

MyCollisionShape* CollisionLogic::CreateCollision(const Tab_ModelCollider& row, MyFactor fScale,
                                                  const OnMyCollisionEnter& callBack,
                                                  int32_t collisionId) const {
    const auto type = static_cast<ColliderType>(row.ColliderType);
    // Other collider types get no shape, and the caller then registers nothing.
    if (type != ColliderType::CT_SPHERE && type != ColliderType::CT_BOX)
        return nullptr;
    // The row's value tilts the owner's direction up or down before it is normalized.
    const MyInt3 forward = (m_OwnerObj->Forward() + MyInt3(0.0f, row.Forward, 0.0f)).Normalize();
    return MyCollisionTool::CreateCollisionByData(
        m_OwnerObj->Position(), forward,
        type == ColliderType::CT_SPHERE ? MyCollisionShapeType::Sphere : MyCollisionShapeType::Box,
        {row.CenterOffsetX, row.CenterOffsetY, row.CenterOffsetZ}, SizeOf(row, fScale), callBack,
        m_OwnerObj->ObjID(), collisionId);
}

// `isForWall` changes the type but not the mask, so both shapes of an object start with the same
// mask.
void CollisionLogic::Register(MyCollisionShape* shape, bool isForWall) const {
    const CollisionTriggerType type = GetObjCollisionTriggerType(isForWall);
    shape->SetCollisionMask(GetObjCollisionMask());
    shape->SetCollisionType(BitOf(type));
    CollisionManager::Instance().AddCollision(type, shape);
}

void CollisionLogic::Unregister(MyCollisionShape*& shape, bool isForWall) const {
    if (!shape)
        return;
    // Removal comes first, since the manager keeps plain pointers. Clearing the caller's pointer
    // makes a second call do nothing.
    CollisionManager::Instance().RemoveCollision(GetObjCollisionTriggerType(isForWall), shape);
    std::exchange(shape, nullptr)->Release();
}

void CollisionLogic::Tick(uint32_t) {
    // The exchange stands first, so the first tick with an owner clears the flag and places the
    // shapes even if the owner hasn't moved.
    if (m_OwnerObj && (std::exchange(m_IsNew, false) || m_OwnerObj->IsPosForwardDirty()))
        FollowOwner();
}

void CollisionLogic::FollowOwner() const {
    for (MyCollisionShape* shape : {m_CollisionShape, m_CollisionForWallShape})
        if (shape && shape->IsEnabled())
            shape->UpdateShape(m_OwnerObj->Position(), m_OwnerObj->Forward());
}

void CollisionLogic::UpdateCollisionScale(MyFactor fScale) {
    const Tab_ModelCollider* row = TableManager::GetModelColliderByID(m_ModelColliderId, 0);
    // Starts from the row's size each time, so scales don't pile up: 2 and then 1.5 gives 1.5
    // times the row, not 3 times.
    if (m_CollisionShape && row)
        MyCollisionTool::UpdateCollisionScale(*m_CollisionShape, SizeOf(*row, fScale));
}

// Clearing the bit on this side is enough, because a contact needs the masks of both shapes.
void CollisionLogic::DisableCollisionWithType(CollisionTriggerType type) {
    for (MyCollisionShape* shape : {m_CollisionShape, m_CollisionForWallShape})
        if (shape)
            shape->SetCollisionMask(shape->CollisionMask() & ~BitOf(type));
}

void CollisionLogic::DisableCollision() {
    if (m_CollisionShape)
        m_CollisionShape->SetIsEnabled(false);
}

void CollisionLogic::EnableCollision() {
    if (!m_CollisionShape || m_CollisionShape->IsEnabled())
        return;
    m_CollisionShape->SetIsEnabled(true);
    FollowOwner(); // who may have gone elsewhere since it was off, and may not move again
}

CollisionTriggerType CollisionLogic::GetObjCollisionTriggerType(bool isForWall) const {
    using enum CollisionTriggerType;
    switch (m_OwnerObj ? m_OwnerObj->GetObjType() : ObjType::INVALID) {
    case ObjType::OBJ_MAIN_PLAYER:
    case ObjType::OBJ_OTHER_PLAYER:
        return TRIBE;
    case ObjType::OBJ_MERCENARY:
        return MER;
    case ObjType::OBJ_SUMMONED:
        return isForWall ? NORMALSUMFORWALL : NORMALSUM;
    case ObjType::OBJ_NPC:
        return NPC;
    case ObjType::OBJ_PEDESTAL:
        return PEDESTAL;
    case ObjType::OBJ_SCENE_ITEM:
        return SCENEITEM;
    case ObjType::OBJ_GRASS:
        return DYNAMIC_GRASS;
    default:
        return INVALID;
    }
}

// The kinds that the owner's shapes want to meet. The other side must want it too: a mercenary
// names PEDESTAL and a pedestal names MER, so they meet. Players get 0 and take part in no
// contact.
int32_t CollisionLogic::GetObjCollisionMask() const {
    using enum CollisionTriggerType;
    switch (m_OwnerObj ? m_OwnerObj->GetObjType() : ObjType::INVALID) {
    case ObjType::OBJ_MERCENARY:
        return BitOf(NORMALSUM) | BitOf(BLOODPACK) | BitOf(PEDESTAL);
    case ObjType::OBJ_SUMMONED:
        // Both shapes of a unit carry WALL and PATH. It is the masks of the map's shapes that let
        // walls meet the wall shape and terrain the ordinary one.
        return BitOf(NORMALSUM) | BitOf(MER) | BitOf(NPC) | BitOf(WALL) | BitOf(PATH);
    case ObjType::OBJ_NPC:
        return BitOf(NORMALSUM) | BitOf(BLOODPACK);
    case ObjType::OBJ_PEDESTAL:
        return BitOf(MER);
    case ObjType::OBJ_SCENE_ITEM:
        return BitOf(WALL) | BitOf(PATH);
    default:
        return 0;
    }
}

int32_t CollisionLogic::CheckInGrass() const {
    return CollisionManager::Instance().CheckInGrass(m_CollisionShape);
}

int32_t CollisionLogic::CheckOnPedestal() const {
    return CollisionManager::Instance().CheckOnPedestal(m_CollisionShape);
}

} // namespace client
