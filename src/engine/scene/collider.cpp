/*
 * Measures how far points are from boxes, spheres and capsules, and finds which of them a moving
 * sphere touches. Each DistanceTo takes the node's place and scale from its matrix and answers in
 * world units. SweepSphere drops enabled colliders by layer and by a rough test, then narrows down
 * the nearest point of the way by asking DistanceTo again and again. Its list of hits is shared
 * between calls, so sweeps must not run at the same time.
 */
#include "engine/scene/collider.h"

#include "engine/scene/node.h"

#include <algorithm>

namespace client {

// Though pure, it needs a body, because the destructors of the derived colliders call it.
Collider::~Collider() = default;

CLIENT_COMPONENT_FIELDS(Collider, m_Center)
CLIENT_COMPONENT_FIELDS(BoxCollider, m_Size)
CLIENT_COMPONENT_FIELDS(SphereCollider, m_Radius)
CLIENT_COMPONENT_FIELDS(CapsuleCollider, m_Radius, m_Height, m_Direction)

namespace {

// The collider's own axes as they lie in the world, as long as their units are there.
struct Place {
    explicit Place(const Collider& collider) {
        const Matrix4& matrix = collider.GetNode()->LocalToWorld();
        center = matrix.Point(collider.m_Center);
        for (int32_t i = 0; i < 3; ++i) {
            axes[i] = matrix.Column(i);
            // The lower bound keeps the division possible for a node scaled to nothing along this
            // axis.
            lengths[i] = std::max(Length(axes[i]), 1e-9f);
            axes[i] = axes[i] / lengths[i];
        }
    }
    Vector3 center, axes[3];
    float lengths[3];
};

} // namespace

float BoxCollider::DistanceTo(const Vector3& worldPoint) const {
    Place place(*this);
    Vector3 way = worldPoint - place.center;
    const float sizes[] = {m_Size.x, m_Size.y, m_Size.z};
    Vector3 outside;
    for (int32_t i = 0; i < 3; ++i) {
        // Only what lies beyond half the size counts, axis by axis. For a box of size 2 at the
        // origin, the point (4, 5, 0) is 3 and 4 beyond, which makes 5; within the box all parts
        // are 0.
        float beyond = std::abs(Dot(way, place.axes[i])) - std::abs(sizes[i]) * place.lengths[i] / 2;
        outside += place.axes[i] * std::max(beyond, 0.0f);
    }
    return Length(outside);
}

float SphereCollider::DistanceTo(const Vector3& worldPoint) const {
    Place place(*this);
    // A sphere stays round under uneven scale, and the largest one counts.
    float radius = m_Radius * *std::ranges::max_element(place.lengths);
    return std::max(Distance(worldPoint, place.center) - radius, 0.0f);
}

float CapsuleCollider::DistanceTo(const Vector3& worldPoint) const {
    Place place(*this);
    int32_t along = std::clamp(m_Direction, 0, 2);
    float radius = m_Radius * std::max(place.lengths[(along + 1) % 3], place.lengths[(along + 2) % 3]);
    // A capsule is a line with a radius around it. Height 2 and radius 0.5 leave a half line of
    // 0.5, so a point 3 above the centre is 2.5 from its end and 2 from the surface. If the height
    // is less than both ends need, the line shrinks to a point and a sphere remains.
    float half = std::max(m_Height * place.lengths[along] / 2 - radius, 0.0f);
    float part = std::clamp(Dot(worldPoint - place.center, place.axes[along]), -half, half);
    return std::max(Distance(worldPoint, place.center + place.axes[along] * part) - radius, 0.0f);
}

// Whether it lies too far from the way to be looked at closely.
static bool IsAside(const Collider& collider, const Vector3& from, const Vector3& to, float radius) {
    const Matrix4& place = collider.GetNode()->LocalToWorld();
    const Vector3 way = to - from, centre = place.Point(collider.m_Center);
    const float length = Dot(way, way);
    // The part of the way that is nearest to the centre. A way without length would divide by
    // zero, so its start is taken.
    const float part = length > 0 ? std::clamp(Dot(centre - from, way) / length, 0.0f, 1.0f) : 0;
    const float scale = std::max({Length(place.Column(0)), Length(place.Column(1)), Length(place.Column(2))});
    // A ball around the whole collider, taken with the largest scale. It is rather too big than
    // too small, as the exact distance is measured afterwards.
    const float reach = radius + collider.Reach() * scale;
    const Vector3 apart = centre - (from + way * part);
    return Dot(apart, apart) > reach * reach;
}

size_t Collider::SweepSphere(const Vector3& from, const Vector3& to, float radius, uint32_t layers,
                             std::span<Collider*> hits) {
    static std::vector<std::pair<float, Collider*>> s_Touched; // by the way's part up to the nearest point
    s_Touched.clear();
    for (Collider* collider : s_Active) {
        // The shift comes before the `&`, so this tests the bit of the node's layer, which must be
        // below 32.
        if (!(layers >> collider->GetNode()->Layer() & 1) || IsAside(*collider, from, to, radius))
            continue;
        // The distance to a bulging shape falls and then rises along the way.
        float low = 0, high = 1;
        // Each pass keeps two thirds of the stretch, so 24 leave about 0.00006 of the way. Equal
        // distances move `high`, so when the way leads through a collider, `low` settles where it
        // enters.
        for (int32_t i = 0; i < 24; ++i) {
            float a = low + (high - low) / 3, b = high - (high - low) / 3;
            bool isFalling =
                collider->DistanceTo(Lerp(from, to, a)) > collider->DistanceTo(Lerp(from, to, b));
            (isFalling ? low : high) = isFalling ? a : b;
        }
        if (collider->DistanceTo(Lerp(from, to, low)) <= radius)
            s_Touched.emplace_back(low, collider);
    }
    // Equal parts are ordered by Id, so the result doesn't depend on which collider was enabled
    // first.
    std::ranges::sort(s_Touched, {}, [](const auto& hit) { return std::pair(hit.first, hit.second->Id()); });
    // With more hits than room, the farther ones are left out. With fewer, the rest of `hits`
    // isn't written, so the caller reads only as many as are returned.
    const size_t count = std::min(s_Touched.size(), hits.size());
    std::ranges::transform(s_Touched.begin(), s_Touched.begin() + static_cast<ptrdiff_t>(count), hits.begin(),
                           &std::pair<float, Collider*>::second);
    return count;
}

} // namespace client
