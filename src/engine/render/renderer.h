#pragma once

#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/node.h"

namespace client {

// Base of the components that show something.
class Renderer : public Component {
    CLIENT_COMPONENT(Renderer, Component)
public:
    // One for each sub-mesh; those that came with the mesh until others are set. Changing one changes
    // whatever else uses it.
    const std::vector<MaterialPtr>& SharedMaterials();
    void SetSharedMaterials(std::vector<MaterialPtr> materials);
    // This renderer's own, copied from the shared ones when first asked for.
    const std::vector<MaterialPtr>& Materials();

    // Among what is transparent, and among what is not, higher ones are drawn later, whatever their
    // materials' queues and their distance.
    int32_t SortingOrder() const { return m_SortingOrder; }
    void SetSortingOrder(int32_t order) { m_SortingOrder = order; }

    void SetSortingFudge(float fudge) { m_SortingFudge = fudge; }

    bool IsSeen() const { return m_IsSeen; } // by any camera, in the last frame
    const Bounds& WorldBounds();             // of nothing when there is nothing to draw

    const Matrix4& LocalToWorld() const { return GetNode()->LocalToWorld(); }
    Matrix4 WorldToLocal() const { return GetNode()->WorldToLocal(); }

    // What to draw now, brought up to date; none for nothing.
    virtual const MeshPtr& CurrentMesh() = 0;
    // Where the mesh lies in the world.
    virtual const Matrix4& MeshPlace() const { return GetNode()->LocalToWorld(); }
    // For what turns towards the camera that draws next: its place.
    virtual void FaceCamera(const Node& /*camera*/) {}
    // How large the camera that draws next shows a unit of this node's space.
    virtual void SetPixelsPerUnit(float /*pixels*/) {}
    // For a mesh with bones: from its space into the world, by bone.
    virtual const std::vector<Matrix4>* BonePlaces() { return nullptr; }

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual Bounds FindWorldBounds(const Mesh& mesh) {
        return mesh.GetBounds().TransformedBy(LocalToWorld());
    }

    std::vector<MaterialPtr> m_Materials;
    int32_t m_SortingOrder = 0;
    float m_SortingFudge = 0; // added to its distance, by which transparent things of one order are sorted

private:
    friend class SceneRenderer;

    MaterialPtr m_FirstOwn; // of its own materials; clips and templates may have set others since
    bool m_IsSeen = false, m_IsSeenNow = false; // in the last frame, in the one being drawn
    Bounds m_Bounds;
    const Mesh* m_BoundedMesh = nullptr; // what m_Bounds was made from
    uint32_t m_BoundedVersion = 0, m_BoundedMove = 0;
};

// A mesh that moves with its node.
class MeshRenderer : public Renderer {
    CLIENT_COMPONENT(MeshRenderer, Renderer)
public:
    const MeshPtr& CurrentMesh() override { return m_Mesh; }

    MeshPtr m_Mesh;
};

// A mesh whose vertices follow the nodes that are its bones. One without bones moves with its own node.
class SkinnedMeshRenderer : public Renderer {
    CLIENT_COMPONENT(SkinnedMeshRenderer, Renderer)
public:
    const MeshPtr& CurrentMesh() override { return m_Mesh; }
    const std::vector<Matrix4>* BonePlaces() override;

    MeshPtr m_Mesh;
    std::vector<Ref<Node>> m_Bones;    // in the order of the mesh's bind poses
    bool m_UpdatesWhileUnseen = false; // its animation goes on while no camera sees it

protected:
    Bounds FindWorldBounds(const Mesh& mesh) override;

private:
    std::vector<Matrix4> m_BonePlaces;
};

} // namespace client
