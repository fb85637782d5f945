/*
 * Gathers small meshes into one vertex and one index list, already transformed, so that they can
 * share buffers and draws. For each picture the order is Clear, Add for each sub-mesh, Upload,
 * then drawing with the parts that Add returned. Delete must be called by the owner, as there is
 * no destructor to do it.
 */
#include "engine/render/gl_stream.h"

namespace client {

GlStream::GlStream(Gl& gl) {
    gl.GenVertexArrays(1, &vertexArray);
    gl.GenBuffers(2, m_Buffers);
    gl.BindVertexArray(vertexArray);
    gl.BindBuffer(GL_ARRAY_BUFFER, m_Buffers[0]);
    gl.BindBuffer(GL_ELEMENT_ARRAY_BUFFER, m_Buffers[1]);
    GpuVertex::SetLayout(gl);
    gl.BindVertexArray(0);
}

void GlStream::Delete(Gl& gl) {
    gl.DeleteVertexArrays(1, &vertexArray);
    gl.DeleteBuffers(2, m_Buffers);
}

void GlStream::Clear() {
    m_Vertices.clear();
    m_Indices.clear();
    m_Last = nullptr;
}

GlMesh::Part GlStream::Add(const Mesh& mesh, size_t subMesh, const Matrix4& place) {
    const MeshData& data = mesh.Data();
    // Sub-meshes of one mesh in one place share their vertices, which are copied once. Both are
    // compared by address, not by content.
    if (m_Last != &mesh || m_LastPlace != &place) {
        m_Last = &mesh;
        m_LastPlace = &place;
        m_LastFirst = uint32_t(m_Vertices.size());
        bool isInWorld = place == Matrix4();
        for (size_t i = 0; i < data.vertices.size(); ++i) {
            GpuVertex& vertex = m_Vertices.emplace_back(data, i);
            if (isInWorld)
                continue;
            vertex.position = place.Point(vertex.position);
            vertex.normal = place.Direction(vertex.normal);
        }
    }
    GlMesh::Part part{m_Indices.size() * sizeof(uint32_t), 0};
    if (subMesh < data.subMeshes.size()) {
        part.count = GLsizei(data.subMeshes[subMesh].size());
        // Indices shift to where the mesh's vertices begin: with 4 before it, 0, 1, 2 become 4, 5,
        // 6.
        for (uint32_t index : data.subMeshes[subMesh])
            m_Indices.push_back(m_LastFirst + index);
    }
    return part;
}

void GlStream::Upload(Gl& gl) {
    if (m_Indices.empty())
        return;
    gl.BindVertexArray(vertexArray);
    gl.BindBuffer(GL_ARRAY_BUFFER, m_Buffers[0]);
    gl.BufferData(GL_ARRAY_BUFFER, GLsizeiptr(m_Vertices.size() * sizeof(GpuVertex)), m_Vertices.data(),
                  GL_STREAM_DRAW);
    gl.BufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(m_Indices.size() * sizeof(uint32_t)), m_Indices.data(),
                  GL_STREAM_DRAW);
}

} // namespace client
