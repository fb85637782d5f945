/*
 * Holds a mesh's lists and what is derived from them: bounds, normals and a version number.
 * Changes go through Edit, which raises the version and drops the cached bounds; GetBounds finds
 * them again when next asked. Check compares the lists with each other and has to pass before code
 * follows the indices.
 */
#include "engine/render/mesh.h"

#include <stdexcept>

namespace client {

Bounds Bounds::Of(const std::vector<Vector3>& points) {
    if (points.empty())
        return {};
    Vector3 low = points[0], high = points[0];
    for (Vector3 point : points) {
        low = {std::min(low.x, point.x), std::min(low.y, point.y), std::min(low.z, point.z)};
        high = {std::max(high.x, point.x), std::max(high.y, point.y), std::max(high.z, point.z)};
    }
    return {(low + high) / 2, (high - low) / 2};
}

// Each row's absolute values give the furthest any corner gets along that new axis. A quarter turn
// around z makes extents (2, 1, 1) into (1, 2, 1), without going through eight corners.
Bounds Bounds::TransformedBy(const Matrix4& matrix) const {
    const float* m = matrix.m;
    auto reach = [&](int32_t row) {
        return std::abs(m[row]) * extents.x + std::abs(m[row + 4]) * extents.y +
               std::abs(m[row + 8]) * extents.z;
    };
    return {matrix.Point(center), {reach(0), reach(1), reach(2)}};
}

// The version rises before the caller writes. Call this again for later changes rather than keep
// the reference, or a GetBounds in between leaves old bounds in the cache.
MeshData& Mesh::Edit() {
    ++m_Version;
    m_HasBounds = false;
    return m_Data;
}

const Bounds& Mesh::GetBounds() const {
    if (!m_HasBounds)
        m_Bounds = Bounds::Of(m_Data.vertices);
    m_HasBounds = true;
    return m_Bounds;
}

void Mesh::RecalculateNormals() {
    // The loops below use the indices unchecked, so a wrong one has to throw here, before anything
    // is changed.
    Check();
    MeshData& data = Edit();
    data.normals.assign(data.vertices.size(), {});
    for (const std::vector<uint32_t>& triangles : data.subMeshes) {
        for (size_t i = 0; i + 2 < triangles.size(); i += 3) {
            Vector3 a = data.vertices[triangles[i]];
            // As long as the triangle is large, so that large ones count for more.
            Vector3 normal = Cross(data.vertices[triangles[i + 1]] - a, data.vertices[triangles[i + 2]] - a);
            for (size_t corner = 0; corner < 3; ++corner)
                data.normals[triangles[i + corner]] += normal;
        }
    }
    for (Vector3& normal : data.normals)
        normal = Normalized(normal * 1e4f); // small triangles have a direction too
}

void Mesh::Check() const {
    auto fail = [&](const std::string& why) { throw std::runtime_error("Mesh " + Name() + ": " + why); };
    size_t count = m_Data.vertices.size();
    // An empty list passes as "not given"; any other length must equal the number of vertices.
    auto checkLength = [&](size_t length, const char* what) {
        if (length != 0 && length != count)
            fail(std::to_string(length) + " " + what + " for " + std::to_string(count) + " vertices");
    };
    checkLength(m_Data.normals.size(), "normals");
    checkLength(m_Data.tangents.size(), "tangents");
    checkLength(m_Data.uvs.size(), "texture coordinates");
    checkLength(m_Data.colors.size(), "colours");
    checkLength(m_Data.boneWeights.size(), "bone weights");
    for (const std::vector<uint32_t>& triangles : m_Data.subMeshes) {
        if (triangles.size() % 3 != 0)
            fail("a triangle lacks a corner");
        for (uint32_t index : triangles) {
            if (index >= count)
                fail("a triangle names vertex " + std::to_string(index) + " of " + std::to_string(count));
        }
    }
    for (const BoneWeight& weight : m_Data.boneWeights) {
        for (int32_t i = 0; i < 4; ++i) {
            // Slots of weight 0 may name any bone. As an unsigned number a negative bone is huge,
            // so one comparison catches both ends.
            if (weight.weights[i] != 0 && uint32_t(weight.bones[i]) >= m_Data.bindPoses.size())
                fail("a vertex names bone " + std::to_string(weight.bones[i]) + " of " +
                     std::to_string(m_Data.bindPoses.size()));
        }
    }
}

} // namespace client
