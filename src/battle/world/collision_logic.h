#pragma once

#include "battle/battle_types.h"
#include "battle/world/collision_manager.h"

namespace client {

struct Tab_ModelCollider;

struct CollisionLogicState {
    Ref<Obj> m_OwnerObj;
    int32_t m_ModelColliderId = -1;
    MyCollisionShape* m_CollisionShape = nullptr; // owned, as is the next
    MyCollisionShape* m_CollisionForWallShape = nullptr;
    bool m_IsNew = true; // its owner gets his place after his shapes
};

// The collision shapes of one battle object: an ordinary one, and for summoned units another that only meets
// walls. They follow the object's position and direction.
class CollisionLogic final : public Pooled<CollisionLogicState> {
public:
    void Init(Obj* obj);
    void Tick(uint32_t uDeltaTimeMS);

    // Makes a shape from its row of the model-collider table. An object has one ordinary shape, the first:
    // other indexes are ignored.
    void InitCollisionById(int32_t nIndex, int32_t nModelColliderId, MyFactor fScale,
                           const OnMyCollisionEnter& callBack, bool isForWall);
    void UpdateCollisionScale(MyFactor fScale); // from the next move on; not of the wall shape

    void DisableCollisionWithType(CollisionTriggerType type); // of both shapes
    void DisableCollisionWithWall() { DisableCollisionWithType(CollisionTriggerType::WALL); }
    void DisableCollisionWithTerrain() { DisableCollisionWithType(CollisionTriggerType::PATH); }
    void DisableCollision(); // not of the wall shape, as is the next
    void EnableCollision();

    CollisionTriggerType GetObjCollisionTriggerType(bool isForWall) const;
    int32_t GetObjCollisionMask() const;

    bool CheckIsGrassChanged() const { return CollisionManager::Instance().IsGrassLastChanged(); }
    int32_t CheckInGrass() const;    // the grass's id, or -1
    int32_t CheckOnPedestal() const; // the pedestal's object id, or -1

    MyCollisionShape* GetCollisionShape() const { return m_CollisionShape; } // none without a row for it
    MyCollisionShape* GetCollisionForWallShape() const { return m_CollisionForWallShape; }

protected:
    void OnRelease() override;

private:
    void FollowOwner() const;
    MyCollisionShape* CreateCollision(const Tab_ModelCollider& row, MyFactor fScale,
                                      const OnMyCollisionEnter& callBack, int32_t collisionId) const;
    void Register(MyCollisionShape* shape, bool isForWall) const;
    void Unregister(MyCollisionShape*& shape, bool isForWall) const;
};

} // namespace client
