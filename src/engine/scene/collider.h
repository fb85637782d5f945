#pragma once

#include "engine/scene/component.h"

namespace client {

// Volumes on nodes, in the node's own space.
class Collider : public Component {
    CLIENT_COMPONENT(Collider, Component)
public:
    virtual ~Collider() = 0;
    Vector3 m_Center;

    static const std::vector<Collider*>& Active() { return s_Active; }
    // Finds what a sphere touches on its way, the nearest to its start first, as many as `hits` has room for,
    // and returns their number. `layers` has a bit for each.
    static size_t SweepSphere(const Vector3& from, const Vector3& to, float radius, uint32_t layers,
                              std::span<Collider*> hits);

    virtual float DistanceTo(const Vector3& worldPoint) const = 0; // 0 within
    virtual float Reach() const = 0; // how far its farthest point is from its centre, in its own space

    void OnEnable() override { s_Active.push_back(this); }
    void OnDisable() override { std::erase(s_Active, this); }

private:
    static inline std::vector<Collider*> s_Active;
};

class BoxCollider : public Collider {
    CLIENT_COMPONENT(BoxCollider, Collider)
public:
    Vector3 m_Size = ONES;
    float DistanceTo(const Vector3& worldPoint) const override;
    float Reach() const override { return Length(m_Size) / 2; }
};

class SphereCollider : public Collider {
    CLIENT_COMPONENT(SphereCollider, Collider)
public:
    float m_Radius = 0.5f;
    float DistanceTo(const Vector3& worldPoint) const override;
    float Reach() const override { return m_Radius; }
};

class CapsuleCollider : public Collider {
    CLIENT_COMPONENT(CapsuleCollider, Collider)
public:
    float m_Radius = 0.5f;
    float m_Height = 1;      // with both ends
    int32_t m_Direction = 1; // along x, y or z
    float DistanceTo(const Vector3& worldPoint) const override;
    float Reach() const override { return std::max(m_Radius, m_Height / 2); }
};

} // namespace client
