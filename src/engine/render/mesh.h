#pragma once

#include "engine/math/matrix4.h"
#include "engine/render/gpu_resource.h"
#include "engine/scene/asset.h"

#include <vector>

namespace client {

class Material;

// How much each of four bones moves a vertex; the weights add up to 1.
struct BoneWeight {
    int32_t bones[4] = {};
    float weights[4] = {};
};

// Every list but `vertices` may be empty; else it has one entry for each vertex. Triangles show the side on
// which their corners run clockwise.
struct MeshData {
    std::vector<Vector3> vertices, normals;
    std::vector<Vector4> tangents;
    std::vector<Vector2> uvs; // (0, 0) is a texture's lower left corner
    std::vector<Color> colors;
    std::vector<BoneWeight> boneWeights;
    std::vector<Matrix4> bindPoses; // by bone: from the mesh's space into the bone's
    // Each a list of triangles, drawn with a material of its own.
    std::vector<std::vector<uint32_t>> subMeshes;
};

struct Bounds {
    Vector3 center, extents; // half the size

    static Bounds Of(const std::vector<Vector3>& points);
    // The smallest one along the new axes that holds this one.
    Bounds TransformedBy(const Matrix4& matrix) const;
};

class Mesh : public Asset {
public:
    Mesh() = default;
    explicit Mesh(MeshData data) { Edit() = std::move(data); }
    Mesh(Mesh&&) = delete;

    const MeshData& Data() const { return m_Data; }
    // What is changed shows from the next frame on.
    MeshData& Edit();
    const Bounds& GetBounds() const; // of the vertices as they lie in the mesh
    void RecalculateNormals();
    // Throws std::runtime_error with the mesh's name when a list's length or an index is wrong.
    void Check() const;

    uint32_t Version() const { return m_Version; }

    // Made anew nearly every frame: such meshes are handed over together, and neighbours are drawn at one go.
    bool isFleeting = false;

    // What a model's file says; renderers without materials of their own use them.
    std::vector<std::shared_ptr<Material>> materials;
    mutable GpuResourcePtr gpu;

private:
    MeshData m_Data;
    mutable Bounds m_Bounds;
    mutable bool m_HasBounds = false;
    uint32_t m_Version = 1;
};

using MeshPtr = std::shared_ptr<Mesh>;

} // namespace client
