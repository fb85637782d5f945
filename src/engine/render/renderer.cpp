/*
 * Puts renderers on SceneRenderer's list while they are enabled and answers what it asks of them:
 * which materials to use, where the bones are and how far the thing reaches in the world. Bounds
 * are kept until the mesh, its version or its node's place changes, but a mesh with bones gets
 * them anew at each call. BonePlaces() has to run before FindWorldBounds(), which reads the list
 * it fills.
 */
#include "engine/render/renderer.h"

#include "engine/render/scene_renderer.h"

#include <algorithm>
#include <limits>

namespace client {

CLIENT_COMPONENT_FIELDS(Renderer, m_Materials, m_SortingOrder, m_SortingFudge)
CLIENT_COMPONENT_FIELDS(MeshRenderer, m_Mesh)
CLIENT_COMPONENT_FIELDS(SkinnedMeshRenderer, m_Mesh, m_Bones, m_UpdatesWhileUnseen)

void Renderer::OnEnable() {
    SceneRenderer::Add(this);
}
void Renderer::OnDisable() {
    SceneRenderer::Remove(this);
}

const std::vector<MaterialPtr>& Renderer::SharedMaterials() {
    if (m_Materials.empty()) {
        if (const MeshPtr& mesh = CurrentMesh())
            return mesh->materials;
    }
    return m_Materials;
}

void Renderer::SetSharedMaterials(std::vector<MaterialPtr> materials) {
    m_Materials = std::move(materials);
    // Makes the next Materials() copy again, even when the new list begins with a copy that this
    // renderer made before.
    m_FirstOwn = nullptr;
}

const std::vector<MaterialPtr>& Renderer::Materials() {
    if (!m_FirstOwn || m_Materials.empty() || m_Materials[0] != m_FirstOwn) {
        std::vector<MaterialPtr> own = SharedMaterials();
        for (MaterialPtr& material : own) {
            if (material)
                material = std::make_shared<Material>(*material);
        }
        m_Materials = std::move(own);
        m_FirstOwn = m_Materials.empty() ? nullptr : m_Materials[0];
    }
    return m_Materials;
}

const Bounds& Renderer::WorldBounds() {
    const MeshPtr& mesh = CurrentMesh();
    if (!mesh) {
        // Otherwise the same mesh, set again unchanged, would keep these empty bounds.
        m_BoundedMesh = nullptr;
        return m_Bounds = {};
    }
    GetNode()->LocalToWorld(); // so that a move since then is counted
    uint32_t move = GetNode()->MoveCount();
    bool hasBones = BonePlaces() != nullptr; // they may have moved, and the bounds need their places
    if (hasBones || m_BoundedMesh != mesh.get() || m_BoundedVersion != mesh->Version() ||
        m_BoundedMove != move) {
        m_Bounds = FindWorldBounds(*mesh);
        m_BoundedMesh = mesh.get();
        m_BoundedVersion = mesh->Version();
        m_BoundedMove = move;
    }
    return m_Bounds;
}

const std::vector<Matrix4>* SkinnedMeshRenderer::BonePlaces() {
    // An empty list sends FindWorldBounds() to the node's own place.
    m_BonePlaces.clear();
    if (!m_Mesh || m_Mesh->Data().boneWeights.empty())
        return nullptr;
    const std::vector<Matrix4>& bindPoses = m_Mesh->Data().bindPoses;
    m_BonePlaces.resize(bindPoses.size());
    for (size_t i = 0; i < bindPoses.size(); ++i) {
        const Node* bone = i < m_Bones.size() ? m_Bones[i].Get() : nullptr;
        // A bone that is gone or was not given leaves its vertices to the renderer's own node,
        // with no bind pose applied.
        m_BonePlaces[i] = bone ? bone->LocalToWorld() * bindPoses[i] : LocalToWorld();
    }
    return &m_BonePlaces;
}

Bounds SkinnedMeshRenderer::FindWorldBounds(const Mesh& mesh) {
    if (m_BonePlaces.empty())
        return Renderer::FindWorldBounds(mesh);
    // Each vertex lies between the places that single bones would give it.
    constexpr float FAR = std::numeric_limits<float>::max();
    Vector3 low{FAR, FAR, FAR}, high{-FAR, -FAR, -FAR};
    for (const Matrix4& place : m_BonePlaces) {
        const Bounds bounds = mesh.GetBounds().TransformedBy(place);
        const Vector3 from = bounds.center - bounds.extents, to = bounds.center + bounds.extents;
        low = {std::min(low.x, from.x), std::min(low.y, from.y), std::min(low.z, from.z)};
        high = {std::max(high.x, to.x), std::max(high.y, to.y), std::max(high.z, to.z)};
    }
    // Boxes from -1 to 1 and from 3 to 5 on x give low -1 and high 5, so centre 2 and extent 3.
    return {(low + high) / 2, (high - low) / 2};
}

} // namespace client
