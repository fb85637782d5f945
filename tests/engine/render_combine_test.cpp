/*
 * Checks how the combiner joins several skinned meshes into one, both onto the bones of another
 * skeleton and within a group of nodes. The fixture makes small clothes whose colours, vertex
 * positions and bind poses carry telltale numbers, so that the tests can follow vertices, bones
 * and textures into the combined mesh. Each cloth brings bones of its own, which match those of
 * the skeleton in name only. The nodes live in the global tree until TearDown clears it.
 */
#include "engine/render/skinned_mesh_combiner.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"

namespace client {

class CombineTest : public testing::Test {
protected:
    SourceAssets assets;
    Node* skeleton = nullptr;

    void SetUp() override {
        AssetSource::Set(&assets);
        skeleton = MakeNodes("Hero", {"Hip", "Hand", "Head"});
    }
    void TearDown() override {
        NodeTree::Clear();
        AssetSource::Set(nullptr);
    }

    static Node* MakeNodes(const char* name, std::initializer_list<const char*> bones) {
        Node* root = Node::Create(name);
        // Each bone hangs below the one before it, so the skeleton is a chain: Hero, Hip, Hand,
        // Head.
        Node* parent = root;
        for (const char* bone : bones)
            parent = Node::Create(bone, parent);
        return root;
    }

    // A cloth with one triangle and one material for each colour, held by all its bones in turn.
    static SkinnedMeshRenderer* MakeCloth(const char* name, std::initializer_list<const char*> bones,
                                          std::initializer_list<uint8_t> reds) {
        auto renderer = MakeNodes(name, bones)->AddComponent<SkinnedMeshRenderer>();
        MeshData data;
        std::vector<MaterialPtr> materials;
        for (const char* bone : bones) {
            renderer->m_Bones.push_back(renderer->GetNode()->FindBelow(bone));
            // The size is taken before the pose is added, so bone 0 has its bind pose at x = 0,
            // bone 1 at x = 1 and so on.
            data.bindPoses.push_back(Matrix4::From({float(data.bindPoses.size()), 0, 0}, {}));
        }
        for (uint8_t red : reds) {
            auto first = uint32_t(data.vertices.size());
            // The first colour gets the vertices 0, 1 and 2, the second one 3, 4 and 5.
            data.subMeshes.push_back({first, first + 1, first + 2});
            // The x of a triangle's first vertex keeps its colour, with which a test can later
            // compare the texture.
            data.vertices.insert(data.vertices.end(), {{float(red), 0, 0}, {0, 1, 0}, {1, 0, 0}});
            data.uvs.insert(data.uvs.end(), {{0, 0}, {0, 1}, {1, 0.5f}});
            // With two bones the three vertices go to bones 0, 1 and 0; with a single bone they
            // all go to bone 0.
            for (int32_t i = 0; i < 3; ++i)
                data.boneWeights.push_back({{i % int32_t(bones.size())}, {1}});
            Image image(32, 32);
            std::ranges::fill(image.pixels, red);
            materials.push_back(std::make_shared<Material>(Shader::Find("Unlit/Texture")));
            materials.back()->SetTexture("_MainTex", std::make_shared<Texture2D>(image));
        }
        renderer->m_Mesh = std::make_shared<Mesh>(data);
        renderer->SetSharedMaterials(materials);
        return renderer;
    }

    // The names of the bones that hold each vertex.
    static std::string Holders(const SkinnedMeshRenderer& renderer) {
        // Reading the first bone of a weight is enough, since MakeCloth hangs a vertex on just
        // one.
        std::string text;
        for (const BoneWeight& weight : renderer.m_Mesh->Data().boneWeights)
            text += renderer.m_Bones.at(size_t(weight.bones[0]))->Name() + " ";
        return text;
    }
};

TEST_F(CombineTest, PartsFollowTheSkeletonsOwnBones) {
    skeleton->AddComponent<SkinnedMeshRenderer>(); // replaced
    auto cap = MakeCloth("Cap", {"Head"}, {10}), glove = MakeCloth("Glove", {"Hip", "Hand"}, {20, 30});
    ASSERT_TRUE(SkinnedMeshCombiner::CombineObject(skeleton, {cap, glove}, false));

    auto all = skeleton->GetComponentsBelow<SkinnedMeshRenderer>();
    ASSERT_EQ(all.size(), 1u);
    const MeshData& data = all[0]->m_Mesh->Data();
    EXPECT_EQ(data.subMeshes.size(), 3u);
    EXPECT_EQ(all[0]->SharedMaterials().size(), 3u);
    // Cap's triangle hangs on its only bone, and each of Glove's two triangles gives Hip, Hand,
    // Hip.
    EXPECT_EQ(Holders(*all[0]), "Head Head Head Hip Hand Hip Hip Hand Hip ");
    for (const Ref<Node>& bone : all[0]->m_Bones)
        EXPECT_TRUE(bone->IsBelow(skeleton));
    // Cap's Head takes place 0, so Glove's Hip and Hand follow at 1 and 2.
    EXPECT_EQ(data.bindPoses[2], glove->m_Mesh->Data().bindPoses[1]);
    EXPECT_NO_THROW(all[0]->m_Mesh->Check());
    EXPECT_FALSE(SkinnedMeshCombiner::CombineObject(nullptr, {cap}, false));
}

// The clothes have equal bind poses for bones of the same name. Kept apart, four times three bones
// would make 12, but only 3 may remain.
TEST_F(CombineTest, PartsShareTheBonesThatTheyHangOnAlike) {
    std::vector<SkinnedMeshRenderer*> clothes;
    for (const char* name : {"Cap", "Coat", "Gloves", "Boots"})
        clothes.push_back(MakeCloth(name, {"Hip", "Hand", "Head"}, {10}));
    ASSERT_TRUE(SkinnedMeshCombiner::CombineObject(skeleton, clothes, true));
    EXPECT_EQ(skeleton->GetComponent<SkinnedMeshRenderer>()->m_Bones.size(), 3u);
    EXPECT_EQ(Holders(*skeleton->GetComponent<SkinnedMeshRenderer>()),
              "Hip Hand Head Hip Hand Head Hip Hand Head Hip Hand Head ");
}

TEST_F(CombineTest, OneMaterialShowsEachPartsOwnTexture) {
    auto cap = MakeCloth("Cap", {"Head"}, {10}), glove = MakeCloth("Glove", {"Hip", "Hand"}, {20, 30});
    ASSERT_TRUE(SkinnedMeshCombiner::CombineObject(skeleton, {cap, glove}, true));
    auto combined = skeleton->GetComponent<SkinnedMeshRenderer>();
    const MeshData& data = combined->m_Mesh->Data();
    ASSERT_EQ(data.subMeshes.size(), 1u);
    ASSERT_EQ(combined->SharedMaterials().size(), 1u);
    const Material& material = *combined->SharedMaterials()[0];
    EXPECT_EQ(material.GetShader()->Name(), "Kestlow/Character");
    auto atlas = std::dynamic_pointer_cast<Texture2D>(material.GetTexture("_MainTex"));
    ASSERT_EQ(atlas->Width(), 512);
    // The combined vertices 0, 3 and 6 begin the triangles of the colours 10, 20 and 30.
    for (size_t i = 0; i < 9; i += 3) {
        // In the cloth's own texture this point was (1/3, 1/2), well away from the edges, so a
        // neighbour in the atlas can't mix in.
        Vector2 middle = (data.uvs[i] + data.uvs[i + 1] + data.uvs[i + 2]) / 3;
        EXPECT_EQ(atlas->Pixels().Pixel(int32_t(middle.x * 512), int32_t(middle.y * 512))[0],
                  data.vertices[i].x); // which the cloth was made with
    }
    // Fitting the coordinates to the atlas must leave those of the source mesh as they were.
    EXPECT_EQ(glove->m_Mesh->Data().uvs[2], (Vector2{1, 0.5f}));
}

TEST_F(CombineTest, WhatDoesNotFitNamesTheModelAndChangesNothing) {
    auto old = skeleton->AddComponent<SkinnedMeshRenderer>();
    auto bare = MakeCloth("Bare", {"Head"}, {10, 20}), tailed = MakeCloth("Tailed", {"Head", "Tail"}, {10});
    auto lost = MakeCloth("Lost", {"Head", "Hand"}, {10});
    // Two colours made two sub-meshes, and now a single material is left for them.
    bare->SetSharedMaterials({bare->SharedMaterials()[0]});
    // Destroys the node Hand while the renderer still lists it as bone 1.
    lost->m_Bones[1]->DestroyNow();
    for (auto [renderer, message] : std::initializer_list<std::pair<SkinnedMeshRenderer*, const char*>>{
             {bare, "Model Bare: 1 materials for 2 sub-meshes"},
             {tailed, "Model Tailed: the skeleton Hero has no bone Tail"},
             {lost, "Model Lost: bone 1 is missing"},
         })
        EXPECT_THAT([&] { SkinnedMeshCombiner::CombineObject(skeleton, {renderer}, true); },
                    testing::ThrowsMessage<std::runtime_error>(testing::StrEq(message)));
    // The same renderer is still there after three failures, so a part is refused before the old
    // mesh gives way.
    EXPECT_EQ(skeleton->GetComponent<SkinnedMeshRenderer>(), old);
}

TEST_F(CombineTest, CombineAddsOneMeshOfAllActiveParts) {
    Node* source = Node::Create("Group");
    for (const char* name : {"A", "B", "Hidden"})
        MakeCloth(name, {"Head", "Hand"}, {10})->GetNode()->SetParent(source);
    // Leaves two clothes of three vertices each, hence the 6 vertices below.
    source->Find("Hidden")->SetActive(false);
    EXPECT_EQ(SkinnedMeshCombiner::Combine(source), source);
    auto combined = source->GetComponent<SkinnedMeshRenderer>();
    EXPECT_EQ(combined->m_Mesh->Name(), "Group_combined");
    EXPECT_EQ(combined->m_Mesh->Data().vertices.size(), 6u);
    EXPECT_EQ(combined->m_Mesh->Data().subMeshes.size(), 1u);
    // Here bones aren't shared by name: A brings numbers 0 and 1, B brings 2 and 3. Number 2 is
    // therefore B's own Head, the child of its root.
    EXPECT_EQ(combined->m_Bones[2]->Parent()->Name(), "B");
    EXPECT_EQ(Holders(*combined), "Head Hand Head Head Hand Head ");
}

} // namespace client
