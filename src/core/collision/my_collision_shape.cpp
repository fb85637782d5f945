/*
 * Keeps what the shapes have in common: the owner's data, the rectangle on the ground and the
 * handlers that follow it. UpdateShape of a box or sphere ends in UpdateBounds, which writes the
 * rectangle before it tells the handlers, so that they read the new one.
 */
#include "core/collision/my_collision_shape.h"

#include "core/collision/my_collision_box.h"
#include "core/collision/my_collision_cylinder_sector.h"
#include "core/collision/my_collision_sphere.h"

#include <algorithm>

namespace client {

void MyCollisionShape::Init(const AnyRef& objTrans, const OnMyCollisionEnter& enterCallBack, int32_t objId,
                            int32_t collisionId) {
    m_objTrans = objTrans;
    m_collisionEnterCallBack = enterCallBack;
    m_objId = objId;
    m_CollisionId = collisionId;
    m_IsOwnerPosDirty = true;
}

void MyCollisionShape::AddBoundsChanged(const BoundsChangedHandler& handler) {
    // Those of indexes that were dropped with the shape still in them.
    std::erase_if(m_BoundsChanged, [](const BoundsChangedHandler& old) { return old.IsDead(); });
    m_BoundsChanged.push_back(handler);
}

void MyCollisionShape::RemoveBoundsChanged(const BoundsChangedHandler& handler) {
    // The base of a reverse iterator lies one element further on, hence the step with std::next
    // before erasing.
    auto last = std::find(m_BoundsChanged.rbegin(), m_BoundsChanged.rend(), handler);
    if (last != m_BoundsChanged.rend())
        m_BoundsChanged.erase(std::next(last).base());
}

void MyCollisionShape::RaiseBoundsChanged() {
    // Handlers may come and go under the calls; those that were here at the start are called.
    if (m_BoundsChanged.size() == 1) {
        // The copy keeps the handler alive during the call, even if it removes itself.
        BoundsChangedHandler only = m_BoundsChanged.front();
        only(this);
    } else if (!m_BoundsChanged.empty()) {
        for (const BoundsChangedHandler& handler : std::vector(m_BoundsChanged))
            handler(this);
    }
}

void MyCollisionShape::UpdateBounds(MyInt3 centre, int32_t halfX, int32_t halfZ) {
    // The rectangle's y is the world's z. A centre at 2000 with a half size of 500 spans 1500/1000
    // to 2500/1000.
    m_Bounds.Update({centre.x - halfX, 1000}, {centre.z - halfZ, 1000}, {centre.x + halfX, 1000},
                    {centre.z + halfZ, 1000});
    RaiseBoundsChanged();
}

bool MyCollisionShape::Intersects(const MyCollisionShape* shape) const {
    if (!shape)
        return false;
    // The virtual call picks this shape's class, the switch the other's. A new type needs a case
    // here, or it is cast to a sphere.
    switch (shape->GetShapeType()) {
    case MyCollisionShapeType::CylinderSector:
        return Intersects(static_cast<const MyCollisionCylinderSector&>(*shape));
    case MyCollisionShapeType::Box:
        return Intersects(static_cast<const MyCollisionBox&>(*shape));
    default:
        return Intersects(static_cast<const MyCollisionSphere&>(*shape));
    }
}

} // namespace client
