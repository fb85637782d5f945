/*
 * Builds a band of triangles through a row of points and turns it to the camera. In LateUpdate a
 * line or a trail refills the points through NewPoints and then calls ShowPoints, which sees to it
 * that a mesh is there; FaceCamera later writes the vertices in the world for the camera it is
 * given. Lines take their points from a list that is set, trails from the places their node has
 * passed.
 */
#include "engine/effects/ribbon.h"

#include "core/clock.h"

namespace client {

// Though pure, it needs a body, because the destructors of derived classes call it.
Ribbon::~Ribbon() = default;

CLIENT_COMPONENT_FIELDS(Ribbon, m_StartWidth, m_EndWidth, m_StartColor, m_EndColor)
CLIENT_COMPONENT_FIELDS(LineRenderer, m_Positions, m_IsInWorld)
CLIENT_COMPONENT_FIELDS(TrailRenderer, m_Time, m_MinVertexDistance)
CLIENT_COMPONENT_METHODS(TrailRenderer, Clear)

void Ribbon::ShowPoints() {
    if (m_Points.size() < 2)
        return;
    if (!m_Mesh) {
        m_Mesh = std::make_shared<Mesh>();
        m_Mesh->isFleeting = true;
    }
    // Edit runs on every refill, since it also has the bounds found anew.
    m_Mesh->Edit().subMeshes.resize(1);
}

Bounds Ribbon::FindWorldBounds(const Mesh&) {
    Bounds bounds = Bounds::Of(m_Points);
    bounds.extents += ONES * (std::max(m_StartWidth, m_EndWidth) / 2);
    return bounds;
}

void Ribbon::FaceCamera(const Node& camera) {
    if (m_Points.size() < 2)
        return;
    // Shared by all ribbons to keep its memory, and refilled on each call.
    static std::vector<float> s_Lengths; // from the start to each point
    s_Lengths.assign(1, 0);
    for (size_t i = 1; i < m_Points.size(); ++i)
        s_Lengths.push_back(s_Lengths.back() + Distance(m_Points[i - 1], m_Points[i]));
    Vector3 eye = camera.Position(), side;
    MeshData& data = m_Mesh->Edit();
    data.vertices.clear();
    data.uvs.clear();
    data.colors.clear();
    data.subMeshes[0].clear();
    for (size_t i = 0; i < m_Points.size(); ++i) {
        // From the point before to the point after, which evens out bends; the two ends use their
        // only neighbour.
        Vector3 along = m_Points[std::min(i + 1, m_Points.size() - 1)] - m_Points[i > 0 ? i - 1 : 0];
        Vector3 across = Normalized(Cross(along, m_Points[i] - eye));
        side = across == Vector3() ? side : across; // one that points at the eye has no side of its own
        // Share of the length, not of the count: points at 0, 1 and 4 get 0, 0.25 and 1. The lower
        // limit avoids dividing by zero when all points coincide.
        float part = s_Lengths[i] / std::max(s_Lengths.back(), 1e-6f);
        Vector3 half = side * (Lerp(m_StartWidth, m_EndWidth, part) / 2);
        data.vertices.insert(data.vertices.end(), {m_Points[i] - half, m_Points[i] + half});
        data.uvs.insert(data.uvs.end(), {{part, 0}, {part, 1}});
        data.colors.insert(data.colors.end(), 2, Lerp(m_StartColor, m_EndColor, part));
        // Each point has two vertices. The second point has 2 here and adds the triangles 0 1 3
        // and 0 3 2.
        auto last = uint32_t(i) * 2;
        if (i > 0)
            data.subMeshes[0].insert(data.subMeshes[0].end(),
                                     {last - 2, last - 1, last + 1, last - 2, last + 1, last});
    }
}

void LineRenderer::SetPosition(int32_t index, const Vector3& position) {
    m_Positions.resize(std::max(m_Positions.size(), size_t(index) + 1));
    m_Positions[size_t(index)] = position;
}

void LineRenderer::LateUpdate() {
    std::vector<Vector3>& points = NewPoints();
    for (const Vector3& point : m_Positions)
        points.push_back(m_IsInWorld ? point : LocalToWorld().Point(point));
    ShowPoints();
}

void TrailRenderer::OnDisable() {
    Ribbon::OnDisable();
    // Forgets the old places, so that a trail enabled elsewhere doesn't stretch across from them.
    Clear();
    NewPoints();
}

void TrailRenderer::LateUpdate() {
    Vector3 here = GetNode()->Position();
    float now = Clock::Time();
    // The oldest is at the back, so the search can end at the first that is young enough.
    while (!m_Places.empty() && now - m_Places.back().time > m_Time)
        m_Places.pop_back();
    if (m_Places.empty() || Distance(m_Places.front().position, here) >= m_MinVertexDistance)
        m_Places.push_front({here, now});
    std::vector<Vector3>& points = NewPoints();
    points.push_back(here);
    for (const Place& place : m_Places) {
        // A place stored just now equals the head of the band and would add a piece without
        // length.
        if (!(place.position == points.back()))
            points.push_back(place.position);
    }
    ShowPoints();
}

} // namespace client
