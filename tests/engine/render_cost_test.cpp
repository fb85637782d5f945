/*
 * Counts what the scene renderer asks of the graphics driver, through a device that gets its
 * functions from CountingDriver. The tests build a small scene before an orthographic camera, draw
 * it and compare the counters of draws, bytes, buffers and dropped attachments. The counters are
 * static and go on from test to test, so they are reset before the frame that is measured.
 */
#include "engine/counting_driver.h"
#include "engine/render/camera.h"
#include "engine/render/scene_renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"

namespace client {

// What drawing costs the graphics driver, whatever it would show.
class RenderCostTest : public testing::Test {
protected:
    RenderCostTest() {
        AssetSource::Set(&m_Assets);
        auto camera = Node::Create("Eye")->AddComponent<Camera>();
        camera->m_IsOrthographic = true;
        camera->GetNode()->SetPosition({0, 0, -10});
        m_Material = std::make_shared<Material>(Shader::Find("Unlit/Texture"));
    }
    ~RenderCostTest() override {
        // This runs before the members are destroyed, so the nodes go while the assets, the device
        // and the material still exist.
        NodeTree::Clear();
        AssetSource::Set(nullptr);
    }

    static MeshData Triangle() {
        MeshData data;
        data.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
        data.subMeshes = {{0, 1, 2}};
        return data;
    }

    // Of a frame, once all assets were handed over.
    void DrawFrame() {
        // The first frame also loads meshes and textures, which would spoil the count. What
        // remains after the reset is the cost of a frame that repeats.
        SceneRenderer::DrawFrame(&m_Device);
        CountingDriver::Reset();
        SceneRenderer::DrawFrame(&m_Device);
    }

    SourceAssets m_Assets;
    GraphicsDevice m_Device{&CountingDriver::Load};
    MaterialPtr m_Material;
};

TEST_F(RenderCostTest, EachSkeletonIsHandedOverOnceAndNoLargerThanItIs) {
    MeshData data = Triangle();
    // The second sub-mesh makes two draws for each character, 240 for all 120.
    data.subMeshes.push_back(data.subMeshes[0]);
    data.boneWeights.assign(3, {{0}, {1}});
    data.bindPoses.resize(30);
    auto mesh = std::make_shared<Mesh>(data);
    for (int32_t i = 0; i < 120; ++i) {
        auto renderer = Node::Create("Character")->AddComponent<SkinnedMeshRenderer>();
        renderer->m_Mesh = mesh;
        renderer->m_Bones.assign(30, renderer->GetNode());
        renderer->SetSharedMaterials({m_Material, m_Material});
    }
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Draws, 240);
    // A matrix of 16 floats takes 64 bytes, so 30 bones for 120 characters come to 230,400 bytes.
    // Handing them over again for the second sub-mesh would double that and break the limit.
    EXPECT_LT(CountingDriver::s_Bytes, 250'000);
}

TEST_F(RenderCostTest, EqualThingsAreOneDrawThoughEachHasAMaterialOfItsOwn) {
    auto mesh = std::make_shared<Mesh>(Triangle());
    std::vector<MeshRenderer*> renderers;
    for (int32_t i = 0; i < 600; ++i) {
        renderers.push_back(Node::Create("Thing")->AddComponent<MeshRenderer>());
        renderers.back()->m_Mesh = mesh;
        renderers.back()->SetSharedMaterials({m_Material});
        // Materials() gives the renderer a material of its own, so the 600 can only be joined by
        // comparing what the materials hold.
        renderers.back()->Materials()[0]->SetColor("_Color", {1, 1, 0, 1});
    }
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Draws, 1);
    // Just one thing turns red, so the other 599 still share a draw.
    renderers[300]->Materials()[0]->SetColor("_Color", {1, 0, 0, 1});
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Draws, 2);
}

TEST_F(RenderCostTest, AChangedMeshKeepsItsBuffers) {
    auto renderer = Node::Create("Thing")->AddComponent<MeshRenderer>();
    renderer->m_Mesh = std::make_shared<Mesh>(Triangle());
    renderer->SetSharedMaterials({m_Material});
    DrawFrame();
    for (int32_t i = 0; i < 10; ++i) {
        renderer->m_Mesh->Edit().vertices[0].x += 0.1f;
        // Calls the renderer directly, since the fixture's DrawFrame would reset the counter in
        // each round.
        SceneRenderer::DrawFrame(&m_Device);
    }
    EXPECT_EQ(CountingDriver::s_Buffers, 0);
}

TEST_F(RenderCostTest, WhatALaterCameraWipesAwayIsntDrawn) {
    auto thing = Node::Create("Thing")->AddComponent<MeshRenderer>();
    thing->m_Mesh = std::make_shared<Mesh>(Triangle());
    thing->SetSharedMaterials({m_Material});
    auto* second = Node::Create("Second")->AddComponent<Camera>();
    second->m_Depth = 1;
    // This camera shows no object but still clears the whole picture, so nothing that the first
    // one draws could be seen.
    second->m_CullingMask = 0;
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Draws, 0);
    // The left half, then everything but a strip a tenth high: both leave a part of the first
    // camera's picture in sight.
    for (const Vector4& part : {Vector4{0, 0, 0.5f, 1}, Vector4{0, 0.1f, 1, 1}}) {
        second->m_Viewport = part;
        DrawFrame();
        EXPECT_EQ(CountingDriver::s_Draws, 1);
    }
}

// A phone writes to its memory what it isn't told to drop.
TEST_F(RenderCostTest, OfAPictureOnlyWhatShowsIsKept) {
    constexpr int64_t DEPTH_AND_STENCIL = 2, SAMPLES = 2; // the latter with both
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Dropped, DEPTH_AND_STENCIL);
    auto* second = Node::Create("Second")->AddComponent<Camera>();
    second->m_ClearMode = ClearMode::NOTHING; // needs what the first one leaves
    // Both cameras now work on one picture, so its depth and stencil are dropped once and not
    // between the two.
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Dropped, DEPTH_AND_STENCIL);
    second->m_Target = std::make_shared<RenderTexture>(8, 8);
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Dropped, DEPTH_AND_STENCIL) << "it goes on with its own last picture";
    // Clearing makes the target's earlier content needless, which adds 2 to the 2 of the screen.
    second->m_ClearMode = ClearMode::COLOR;
    DrawFrame();
    EXPECT_EQ(CountingDriver::s_Dropped, DEPTH_AND_STENCIL + SAMPLES);
}

} // namespace client
