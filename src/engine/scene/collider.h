#pragma once

#include "engine/scene/component.h"

namespace client {

// Volumes on nodes, in the node's own space. They only describe: battle shapes and ray tests are made from
// them.
class Collider : public Component {
    CLIENT_COMPONENT(Collider, Component)
public:
    virtual ~Collider() = 0;
    Vector3 m_Center;
};

class BoxCollider : public Collider {
    CLIENT_COMPONENT(BoxCollider, Collider)
public:
    Vector3 m_Size = ONES;
};

class SphereCollider : public Collider {
    CLIENT_COMPONENT(SphereCollider, Collider)
public:
    float m_Radius = 0.5f;
};

class CapsuleCollider : public Collider {
    CLIENT_COMPONENT(CapsuleCollider, Collider)
public:
    float m_Radius = 0.5f;
    float m_Height = 1;      // with both ends
    int32_t m_Direction = 1; // along x, y or z
};

} // namespace client
