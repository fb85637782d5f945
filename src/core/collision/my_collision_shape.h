#pragma once

#include "core/collision/my_bounds2d.h"
#include "core/math/my_int3.h"
#include "core/my_action.h"
#include "core/pooled_obj.h"

#include <vector>

namespace client {

class ICollisionObject;
class MyCollisionBox;
class MyCollisionCylinderSector;
class MyCollisionShape;
class MyCollisionSphere;

enum class MyCollisionShapeType : int32_t { Box = 0, CylinderSector = 1, Sphere = 2, Capsule = 3 };

using BoundsChangedHandler = MyAction<ICollisionObject*>;

// Called on the shape that was hit; the arguments tell of the other one: its owner's object id, its collision
// type and the shape itself.
using OnMyCollisionEnter = MyAction<int32_t, int32_t, MyCollisionShape*>;

// What a spatial index holds.
class ICollisionObject {
public:
    virtual ~ICollisionObject() = default;

    // The same rectangle for the object's whole life.
    virtual const MyBounds2D& Bounds() const = 0;

    // Handlers are called in the order in which they came; removing takes out the last equal one.
    virtual void AddBoundsChanged(const BoundsChangedHandler& handler) = 0;
    virtual void RemoveBoundsChanged(const BoundsChangedHandler& handler) = 0;
};

struct MyCollisionShapeState {
    AnyRef m_objTrans;
    OnMyCollisionEnter m_collisionEnterCallBack;
    bool m_IsOwnerPosDirty = true;
    int32_t m_CollisionId = -1;
    int32_t m_objId = -1;
    int32_t m_CollisionMask = 0;
    int32_t m_CollisionType = 0;
    bool m_IsEnabled = true;
};

// Base of the battle's shapes. They come from PooledTool, are placed by UpdateShape whenever their owner
// moves and are tested against each other in integers, so that every client finds the same contacts. The
// collision world reads type and mask; the shapes don't. An index must let a shape go before it is released.
class MyCollisionShape : public Pooled<MyCollisionShapeState>, public ICollisionObject {
public:
    void Init(const AnyRef& objTrans, const OnMyCollisionEnter& enterCallBack, int32_t objId,
              int32_t collisionId);

    int32_t CollisionId() const { return m_CollisionId; } // the owner's name for the shape, or -1
    int32_t ObjId() const { return m_objId; }             // the owner, or -1
    int32_t CollisionMask() const { return m_CollisionMask; }
    void SetCollisionMask(int32_t mask) { m_CollisionMask = mask; }
    int32_t CollisionType() const { return m_CollisionType; }
    void SetCollisionType(int32_t type) { m_CollisionType = type; }
    bool IsEnabled() const { return m_IsEnabled; }
    void SetIsEnabled(bool isEnabled) { m_IsEnabled = isEnabled; }
    void SetIsOwnerPosDirty(bool isDirty) { m_IsOwnerPosDirty = isDirty; }

    const MyBounds2D& Bounds() const override { return m_Bounds; }
    void AddBoundsChanged(const BoundsChangedHandler& handler) override;
    void RemoveBoundsChanged(const BoundsChangedHandler& handler) override;

    virtual MyInt3 WorldPos() const = 0;
    virtual int32_t AvgCollisionRadius() const = 0;
    virtual MyCollisionShapeType GetShapeType() const = 0;

    // Places the shape for an owner that stands at `location` and faces `forward`.
    virtual void UpdateShape(MyInt3 location, MyInt3 forward) = 0;

    // Each class tests in its own way, so a.Intersects(b) and b.Intersects(a) may differ. False for none.
    bool Intersects(const MyCollisionShape* shape) const;
    virtual bool Intersects(const MyCollisionBox& obb) const = 0;
    virtual bool Intersects(const MyCollisionSphere& s) const = 0;
    virtual bool Intersects(const MyCollisionCylinderSector& cs) const = 0;
    virtual bool Intersects(MyInt3 point) const = 0;

    void TriggerCollision(int32_t nTargetObjId, int32_t nTargetType, MyCollisionShape* collisionShape) {
        // The receiver may release the shape, and the callback with it.
        OnMyCollisionEnter callBack = m_collisionEnterCallBack;
        callBack(nTargetObjId, nTargetType, collisionShape);
    }

protected:
    void OnRelease() override { m_collisionEnterCallBack = nullptr; }
    void RaiseBoundsChanged();
    // The centre plus and minus half sizes, all in thousandths.
    void UpdateBounds(MyInt3 centre, int32_t halfX, int32_t halfZ);

private:
    // Both outlive a release: an index may still hold the shape.
    MyBounds2D m_Bounds;
    std::vector<BoundsChangedHandler> m_BoundsChanged;
};

} // namespace client
