/*
 * Joins several skinned meshes into one mesh with one renderer, so that a character made of parts
 * is drawn in fewer steps. CombineObject hangs the parts on a given skeleton, matching bones by
 * name, and can pack their textures into one atlas; Combine joins what lies below a node, keeping
 * its bones and leaving textures out. Both check each part first, then let MeshJoiner take a
 * part's bones before its sub-meshes, and hand the result to AddRenderer. Parts that don't fit
 * raise std::runtime_error before a renderer is added.
 */
#include "engine/render/skinned_mesh_combiner.h"

#include <algorithm>
#include <stdexcept>

namespace client {

namespace {

constexpr const char* c_DiffuseTextureName = "_MainTex";
constexpr int32_t c_TextureMaxSize = 512; // of the atlas as it starts; it grows for what doesn't fit
constexpr int32_t LARGEST_ATLAS = 2048;
constexpr const char* CHARACTER_SHADER = "Kestlow/Character";

[[noreturn]] void Fail(const SkinnedMeshRenderer& renderer, const std::string& why) {
    throw std::runtime_error("Model " + renderer.GetNode()->Path() + ": " + why);
}

// A renderer with a mesh that fits its bones and materials.
void Check(SkinnedMeshRenderer& renderer) {
    if (!renderer.m_Mesh)
        Fail(renderer, "it has no mesh");
    const MeshData& data = renderer.m_Mesh->Data();
    renderer.m_Mesh->Check();
    // More materials than sub-meshes are allowed; CombineObject leaves out the surplus.
    size_t materials = renderer.SharedMaterials().size();
    if (materials < data.subMeshes.size())
        Fail(renderer, std::to_string(materials) + " materials for " + std::to_string(data.subMeshes.size()) +
                           " sub-meshes");
    // Bones and bind poses belong together by index, and AddBones reads both with the same one.
    // Weights have no default in AddVertex, so they must be there.
    if (renderer.m_Bones.size() != data.bindPoses.size() || data.boneWeights.empty())
        Fail(renderer, std::to_string(renderer.m_Bones.size()) + " bones for a mesh with " +
                           std::to_string(data.bindPoses.size()));
    for (size_t i = 0; i < renderer.m_Bones.size(); ++i) {
        if (!renderer.m_Bones[i])
            Fail(renderer, "bone " + std::to_string(i) + " is missing");
    }
}

MaterialPtr CharacterMaterial() {
    std::shared_ptr<Shader> shader = Shader::Find(CHARACTER_SHADER);
    if (!shader)
        throw std::runtime_error(std::string("There is no shader \"") + CHARACTER_SHADER + "\"");
    // A new one for each call, so that setting an atlas on it doesn't change another character.
    return std::make_shared<Material>(shader);
}

// Puts sub-meshes one after the other into one mesh.
class MeshJoiner {
public:
    MeshData data;
    // Runs in step with data.bindPoses: the same index means the same bone in both.
    std::vector<Ref<Node>> bones;

    // Those of the parts that follow. Parts that hang on the same bones in the same way share them.
    void AddBones(const Mesh& mesh, const std::vector<Ref<Node>>& partBones) {
        // Holds for one part, so this must be called before that part's sub-meshes are added. If a
        // part's bones 0 and 1 end up at 0 and 5 of the joined list, this becomes {0, 5}, and a
        // weight on bone 1 then names bone 5.
        m_BonePlaces.clear();
        for (size_t i = 0; i < partBones.size(); ++i) {
            const Matrix4& pose = mesh.Data().bindPoses[i];
            size_t place = 0;
            // The same node with another bind pose gets an entry of its own, since vertices
            // modelled against that pose would otherwise be displaced.
            while (place < bones.size() && !(bones[place] == partBones[i] && data.bindPoses[place] == pose))
                ++place;
            if (place == bones.size()) {
                bones.push_back(partBones[i]);
                data.bindPoses.push_back(pose);
            }
            m_BonePlaces.push_back(int32_t(place));
        }
    }

    // Only the vertices that the sub-mesh uses; `rect` is its place in the atlas.
    void AddSubMesh(const Mesh& mesh, size_t subMesh, const AtlasRect& rect,
                    std::vector<uint32_t>& triangles) {
        const MeshData& source = mesh.Data();
        // UINT32_MAX marks a vertex not copied yet. With 10 vertices in the joined mesh, the
        // indices 7, 3, 7 become 10, 11, 10. The list is new for each sub-mesh, because a vertex
        // shared by two may need a different place in the atlas for each.
        std::vector<uint32_t> places(source.vertices.size(), UINT32_MAX);
        for (uint32_t index : source.subMeshes[subMesh]) {
            if (places[index] == UINT32_MAX) {
                places[index] = uint32_t(data.vertices.size());
                AddVertex(source, index, rect);
            }
            triangles.push_back(places[index]);
        }
    }

private:
    void AddVertex(const MeshData& source, uint32_t index, const AtlasRect& rect) {
        // A mesh may lack some of these lists. Filling in a default keeps all joined lists as long
        // as the vertices, even if just some parts have colours or normals.
        auto valueAt = [index]<typename T>(const std::vector<T>& list, const T& otherwise) {
            return list.empty() ? otherwise : list[index];
        };
        data.vertices.push_back(source.vertices[index]);
        data.normals.push_back(valueAt(source.normals, AXIS_Y));
        data.tangents.push_back(valueAt(source.tangents, {1, 0, 0, 1}));
        Vector2 uv = valueAt(source.uvs, {});
        // Squeezes 0 to 1 into the rectangle: with x 0.5 and width 0.25, 0.4 becomes 0.6.
        // Coordinates beyond 0 to 1 would land outside it.
        data.uvs.push_back({uv.x * rect.width + rect.x, uv.y * rect.height + rect.y});
        data.colors.push_back(valueAt(source.colors, {1, 1, 1, 1}));
        BoneWeight weight = source.boneWeights[index];
        // A slot without weight may hold any number, so it isn't looked up but set to 0.
        for (int32_t i = 0; i < 4; ++i)
            weight.bones[i] = weight.weights[i] != 0 ? m_BonePlaces[size_t(weight.bones[i])] : 0;
        data.boneWeights.push_back(weight);
    }

    std::vector<int32_t> m_BonePlaces; // of the present part's bones
};

constexpr AtlasRect WHOLE{0, 0, 1, 1};

// One material whose texture holds those of all materials; `rects` says where each lies.
MaterialPtr JoinMaterials(const std::vector<MaterialPtr>& materials, std::vector<AtlasRect>& rects) {
    // One entry for each material, null where it has no picture, so that the places match those in
    // `rects`.
    std::vector<const Image*> pictures;
    for (const MaterialPtr& material : materials) {
        auto texture = material
                           ? std::dynamic_pointer_cast<Texture2D>(material->GetTexture(c_DiffuseTextureName))
                           : nullptr;
        pictures.push_back(texture ? &texture->Pixels() : nullptr);
    }
    MaterialPtr joined = CharacterMaterial();
    // `rects` stays as the caller filled it, so the coordinates don't change.
    if (std::ranges::all_of(pictures, [](const Image* picture) { return picture == nullptr; }))
        return joined; // the models' own colours are enough
    Image atlas = PackImages(pictures, c_TextureMaxSize, LARGEST_ATLAS, 0, rects);
    // Without this margin, smoothing at a rectangle's edge would mix in the neighbouring picture.
    // In an atlas 512 wide, a rectangle of 128 pixels shrinks to 127.
    float half = 0.5f / float(atlas.width); // of a pixel, which is as far as smoothing reads
    for (AtlasRect& rect : rects)
        rect = {rect.x + half, rect.y + half, rect.width - 2 * half, rect.height - 2 * half};
    joined->SetTexture(c_DiffuseTextureName, std::make_shared<Texture2D>(std::move(atlas), false));
    return joined;
}

// Empties the joiner, whose mesh data and bones move into the new renderer.
void AddRenderer(Node* node, std::string meshName, MeshJoiner& joiner, std::vector<MaterialPtr> materials) {
    auto renderer = node->AddComponent<SkinnedMeshRenderer>();
    renderer->m_Mesh = std::make_shared<Mesh>(std::move(joiner.data));
    renderer->m_Mesh->SetName(std::move(meshName));
    renderer->m_Bones = std::move(joiner.bones);
    renderer->m_UpdatesWhileUnseen = false;
    renderer->SetSharedMaterials(std::move(materials));
}

// Parents come before their children, so the first entry is the root, and of several nodes with
// the same name BonesByName takes the first in this order.
void CollectNodes(Node* node, std::vector<Node*>& nodes) {
    nodes.push_back(node);
    for (Node* child : node->Children())
        CollectNodes(child, nodes);
}

// The skeleton's own node for each of the renderer's bones.
std::vector<Ref<Node>> BonesByName(const SkinnedMeshRenderer& renderer, const std::vector<Node*>& skeleton) {
    std::vector<Ref<Node>> bones;
    for (const Ref<Node>& bone : renderer.m_Bones) {
        auto own = std::ranges::find(skeleton, bone->Name(), &Node::Name);
        if (own == skeleton.end())
            Fail(renderer, "the skeleton " + skeleton[0]->Name() + " has no bone " + bone->Name());
        bones.push_back(*own);
    }
    return bones;
}

} // namespace

void SkinnedMeshCombiner::CheckFits(Node* skeleton, const std::vector<SkinnedMeshRenderer*>& parts) {
    std::vector<Node*> nodes;
    CollectNodes(skeleton, nodes);
    for (SkinnedMeshRenderer* part : parts) {
        Check(*part);
        // The result isn't needed: the call throws if a bone is missing from the skeleton.
        BonesByName(*part, nodes);
    }
}

// Returns false just for a missing skeleton; parts that don't fit throw.
bool SkinnedMeshCombiner::CombineObject(Node* skeleton, const std::vector<SkinnedMeshRenderer*>& mesheRenders,
                                        bool combineMaterial) {
    if (!skeleton)
        return false;
    std::vector<Node*> nodes;
    CollectNodes(skeleton, nodes);
    std::vector<MaterialPtr> materials;        // one for each sub-mesh of each part
    std::vector<std::vector<Ref<Node>>> bones; // of each part
    for (SkinnedMeshRenderer* renderer : mesheRenders) {
        Check(*renderer);
        bones.push_back(BonesByName(*renderer, nodes));
        // Cut to the number of sub-meshes, so that a running count over all parts' sub-meshes
        // finds the material.
        const std::vector<MaterialPtr>& own = renderer->Materials();
        materials.insert(materials.end(), own.begin(),
                         own.begin() + renderer->m_Mesh->Data().subMeshes.size());
    }

    // Sized before the materials are joined: there is still one rectangle for each sub-mesh when a
    // single material is left.
    std::vector<AtlasRect> rects(materials.size(), WHOLE);
    if (combineMaterial)
        materials = {JoinMaterials(materials, rects)};
    MeshJoiner joiner;
    std::vector<std::vector<uint32_t>> subMeshes(materials.size());
    // `picture` counts on across the parts. For parts with 2 and 1 sub-meshes it runs 0, 1, 2;
    // with a joined material, all three go into list 0 but keep their own rectangles.
    for (size_t part = 0, picture = 0; part < mesheRenders.size(); ++part) {
        const Mesh& mesh = *mesheRenders[part]->m_Mesh;
        joiner.AddBones(mesh, bones[part]);
        for (size_t i = 0; i < mesh.Data().subMeshes.size(); ++i, ++picture)
            joiner.AddSubMesh(mesh, i, rects[picture], subMeshes[combineMaterial ? 0 : picture]);
    }
    joiner.data.subMeshes = std::move(subMeshes);

    // Comes after all the joining, so that a part that fails leaves the former renderer in place,
    // and before the new one is added to the same node.
    if (auto old = skeleton->GetComponent<SkinnedMeshRenderer>())
        old->DestroyNow();
    AddRenderer(skeleton, skeleton->Name(), joiner, std::move(materials));
    return true;
}

// The bones stay the nodes that the parts already use, so no skeleton is searched. All sub-meshes
// share one list of triangles and one material without a texture, which leaves the colours of the
// vertices. The node returned is the one passed in.
Node* SkinnedMeshCombiner::Combine(Node* source) {
    std::vector<SkinnedMeshRenderer*> parts = source->GetComponentsBelow<SkinnedMeshRenderer>();
    MeshJoiner joiner;
    std::vector<uint32_t> triangles;
    for (SkinnedMeshRenderer* part : parts) {
        Check(*part);
        joiner.AddBones(*part->m_Mesh, part->m_Bones);
        for (size_t i = 0; i < part->m_Mesh->Data().subMeshes.size(); ++i)
            joiner.AddSubMesh(*part->m_Mesh, i, WHOLE, triangles);
    }
    joiner.data.subMeshes = {std::move(triangles)};
    AddRenderer(source, source->Name() + "_combined", joiner, {CharacterMaterial()});
    return source;
}

} // namespace client
