#pragma once

#include "engine/render/gl_resources.h"

namespace client {

// What is handed over anew for each picture: the vertices of fleeting meshes, already in their places in the
// world, so that one draw shows many.
class GlStream {
public:
    explicit GlStream(Gl& gl);
    void Delete(Gl& gl);

    void Clear();
    // It follows the one before, so that neighbours can be drawn as one.
    GlMesh::Part Add(const Mesh& mesh, size_t subMesh, const Matrix4& place);
    void Upload(Gl& gl);

    GLuint vertexArray = 0;

private:
    GLuint m_Buffers[2] = {}; // vertices, indices
    std::vector<GpuVertex> m_Vertices;
    std::vector<uint32_t> m_Indices;
    // Where the vertices of the mesh added last begin, for its next sub-mesh.
    const Mesh* m_Last = nullptr;
    const Matrix4* m_LastPlace = nullptr;
    uint32_t m_LastFirst = 0;
};

} // namespace client
