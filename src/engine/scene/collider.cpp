#include "engine/scene/collider.h"

namespace client {

Collider::~Collider() = default;

CLIENT_COMPONENT_FIELDS(Collider, m_Center)
CLIENT_COMPONENT_FIELDS(BoxCollider, m_Size)
CLIENT_COMPONENT_FIELDS(SphereCollider, m_Radius)
CLIENT_COMPONENT_FIELDS(CapsuleCollider, m_Radius, m_Height, m_Direction)

} // namespace client
