/*
 * Builds a five-cornered fan whose corners lie as far out as their values say. SetValueInfo and
 * Start lay out the unscaled points, and the next Update turns them into a mesh. After that the
 * mesh is rebuilt when the scale changes.
 */
#include "ui/widgets/radar_mesh.h"

#include <cmath>

namespace client {

CLIENT_COMPONENT_FIELDS(RadarMesh, m_Scale, m_RadarColor)

namespace {

constexpr int32_t CORNERS = 5;
constexpr float RADIUS = 45;
constexpr float RADIANS = 3.1415f / 180;

} // namespace

void RadarMesh::SetValueInfo(const std::vector<float>& valueList) {
    m_ValueList = valueList;
    DrawVertices();
}

void RadarMesh::DrawVertices() {
    m_Vertices = {{0, 0, 1}};
    for (int32_t k = 1; k <= CORNERS; ++k) {
        const float value = size_t(k) < m_ValueList.size() ? m_ValueList[size_t(k)] : 1;
        // Corners stand 72 degrees apart, the first on the x axis; a value of 0.5 puts it at 22.5.
        const float angle = float(360 / CORNERS * (k - 1)) * RADIANS;
        m_Vertices.push_back({value * std::cos(angle) * RADIUS, value * std::sin(angle) * RADIUS, 1});
    }
    // Makes the shown scale differ from the default one, so that Update rebuilds the mesh.
    m_ShownScale = 0;
}

void RadarMesh::Update() {
    auto renderer = GetComponent<MeshRenderer>();
    if (!renderer || m_ShownScale == m_Scale || m_Vertices.empty())
        return;
    m_ShownScale = m_Scale;
    if (!m_Mesh)
        m_Mesh = std::make_shared<Mesh>();
    renderer->m_Mesh = m_Mesh;
    MeshData& data = m_Mesh->Edit();
    data.vertices.clear();
    for (const Vector3& vertex : m_Vertices)
        data.vertices.push_back(vertex * m_Scale);
    data.colors.assign(m_Vertices.size(), m_RadarColor);
    data.subMeshes.resize(1);
    data.subMeshes[0].clear();
    for (uint32_t k = 1; k <= CORNERS; ++k) {
        // The remainder closes the fan: the triangles run from 0, 1, 2 to 0, 5, 1.
        for (uint32_t corner : {0u, k, k % CORNERS + 1})
            data.subMeshes[0].push_back(corner);
    }
}

} // namespace client
