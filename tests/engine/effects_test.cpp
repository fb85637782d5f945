/*
 * Runs particle systems, trails and lines frame by frame and checks counts, bounds and meshes
 * against values worked out by hand. The fixture sets up a source of assets, a camera 20 units
 * before the origin and one material that all systems share. The numbers rest on frames of a tenth
 * of a second. Most tests change the fields of a system and then step the frames; where a burst
 * matters, Play has to come after the change, as it emits the burst at once.
 */
#include "engine/counting_driver.h"
#include "engine/effects/particle_scaler.h"
#include "engine/effects/particle_system.h"
#include "engine/effects/ribbon.h"
#include "engine/render/camera.h"
#include "engine/render/scene_renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene_fixture.h"

namespace client {

namespace {

// Rests out of view.
class Rester : public Component {
    CLIENT_COMPONENT(Rester, Component)
public:
    // Expects a ParticleSystem on the same node.
    void OnSeen() override { GetComponent<ParticleSystem>()->Play(); }
    void OnUnseen() override { GetComponent<ParticleSystem>()->Pause(); }
};
CLIENT_COMPONENT_FIELDS(Rester)

class EffectsTest : public SceneTest {
protected:
    EffectsTest() {
        AssetSource::Set(&m_Assets);
        m_Eye = Node::Create("Eye");
        m_Eye->SetPosition({0, 0, -20});
        m_Eye->AddComponent<Camera>();
        m_Material = std::make_shared<Material>(Shader::Find("Particles/Additive"));
    }
    // The nodes go while the asset source is still set, and the source is unset before m_Assets is
    // destroyed.
    ~EffectsTest() override {
        NodeTree::Clear();
        AssetSource::Set(nullptr);
    }
    ParticleSystem* AddSystem() {
        Node* node = Node::Create("Fire");
        auto system = node->AddComponent<ParticleSystem>();
        system->SetSharedMaterials({m_Material});
        // All particles start at the node itself, which keeps the bounds predictable.
        system->m_Shape = ParticleShape::POINT;
        return system;
    }

    SourceAssets m_Assets;
    Node* m_Eye;
    MaterialPtr m_Material;
};

TEST_F(EffectsTest, ParticlesComeMoveAndGo) {
    ParticleSystem* system = AddSystem();
    system->m_Rate = 20;
    system->m_Lifetime = 0.45f;
    system->m_StartSpeed = 2;
    system->m_StartSize = 1;
    system->m_Angle = 0; // all straight up
    Frames(3);
    // 20 a second for 0.3 seconds.
    EXPECT_EQ(system->ParticleCount(), 6);
    // Those of the first frame have moved for 0.2 seconds at speed 2, the newest not at all, so
    // the middle is at 0.2.
    EXPECT_NEAR(system->WorldBounds().center.y, 0.2f, 0.01f); // from 0 to 0.4
    Frames(10);
    // With a lifetime of 0.45 the ages 0 to 0.4 are alive: five frames with two particles each.
    EXPECT_EQ(system->ParticleCount(), 10);

    system->Pause();
    float height = system->WorldBounds().center.y;
    Frames(5);
    EXPECT_EQ(system->WorldBounds().center.y, height);
    // Takes back the pause, so that the particles age again; Stop then ends just the emission.
    system->Play();
    system->Stop(); // the last ones live on
    Frames(2);
    EXPECT_GT(system->ParticleCount(), 0);
    // Seven frames after the stop, 0.7 seconds, even the youngest is past its 0.45. Without
    // particles there is no mesh either.
    Frames(5);
    EXPECT_EQ(system->ParticleCount(), 0);
    EXPECT_FALSE(system->CurrentMesh());

    system->m_IsLoop = false;
    system->m_Duration = 0.3f;
    system->m_Burst = 7;
    system->m_Rate = 0;
    system->Play();
    EXPECT_EQ(system->ParticleCount(), 7);
    // 0.4 seconds are beyond the duration of 0.3, and without the loop the system ends there.
    Frames(4);
    EXPECT_FALSE(system->IsPlaying());
}

TEST_F(EffectsTest, ValuesAreConstantsRangesOrCurves) {
    struct Case {
        const char* text;
        float low, high; // halfway through the time
    };
    for (const Case& c : std::initializer_list<Case>{
             {"3", 3, 3}, {"2 ~ 4", 2, 4}, {"linear 0: 0, 1: 8", 4, 4}, {"1 ~ linear 0: 0, 1: 8", 1, 4}}) {
        ParticleValue value;
        ReadField(c.text, value);
        // The first argument is the time from 0 to 1, the second picks a place between the lower
        // and the upper value. "1 ~ linear 0: 0, 1: 8" at 0.5 thus lies between 1 and 4.
        EXPECT_FLOAT_EQ(value.At(0.5f, 0), c.low) << c.text;
        EXPECT_FLOAT_EQ(value.At(0.5f, 1), c.high) << c.text;
        // Factors add up as a product, 3 * 0.5 = 1.5, and hold for constants, ranges and curves
        // alike.
        value.Multiply(3);
        value.Multiply(0.5f);
        EXPECT_FLOAT_EQ(value.At(0.5f, 1), c.high * 1.5f) << c.text;
    }
}

TEST_F(EffectsTest, ParticlesStayBehindOrMoveAlong) {
    ParticleSystem *left = AddSystem(), *along = AddSystem();
    left->m_IsInWorld = true;
    for (ParticleSystem* system : {left, along}) {
        system->m_StartSpeed = 0;
        system->m_Burst = 1;
        system->m_Rate = 0;
        // Starts over, so that the burst comes with the settings above. It must come before the
        // node moves, or both particles would start at 5.
        system->Stop();
        system->Clear();
        system->Play();
        system->GetNode()->SetPosition({5, 0, 0});
        system->Stop();
    }
    Frames();
    EXPECT_NEAR(left->WorldBounds().center.x, 0, 1e-4f);
    EXPECT_NEAR(along->WorldBounds().center.x, 5, 1e-4f);
}

TEST_F(EffectsTest, CountAsSeenBetweenTwoParticles) {
    ParticleSystem* system = AddSystem();
    // A particle every 0.5 seconds that lives for 0.2 leaves the system empty in between. If it
    // counted as unseen then, Rester would pause it and no further particle would come.
    system->m_Rate = 2;
    system->m_Lifetime = 0.2f;
    system->GetNode()->AddComponent<Rester>();
    HeadlessDisplay display;
    Engine::SetDisplay(&display);
    int32_t count = 0;
    for (int32_t i = 0; i < 100; ++i) {
        int32_t before = system->ParticleCount();
        Frames();
        count += system->ParticleCount() > before;
    }
    // 100 frames are 10 seconds with two particles each, about 20 births. Each shows as a rise of
    // the count, since the one before is long gone.
    EXPECT_GE(count, 19);
    // Now the system is really out of view, and Rester pauses it.
    m_Eye->SetPosition({0, 100, -20});
    Frames(2);
    EXPECT_FALSE(system->IsPlaying());
    // The engine holds a pointer to the local display, so it has to be unset before the test
    // returns.
    Engine::SetDisplay(nullptr);
}

TEST_F(EffectsTest, AScalerMakesAllBelowItLarger) {
    ParticleSystem *inWorld = AddSystem(), *along = AddSystem();
    Node* root = Node::Create("Effect");
    for (ParticleSystem* system : {inWorld, along}) {
        system->GetNode()->SetParent(root);
        system->m_Rate = 0;
        system->m_StartSpeed = 0;
    }
    inWorld->m_IsInWorld = true;
    auto trail = Node::Create("Trail", root)->AddComponent<TrailRenderer>();
    // Restarts each system for one fresh particle and gives the sizes in tenths, rounded, so that
    // they compare as whole numbers. The trail's width comes last.
    auto sizes = [&] {
        std::vector<int32_t> sizes;
        for (ParticleSystem* system : {inWorld, along}) {
            system->Stop();
            system->Clear();
            system->m_Burst = 1;
            system->Play();
            Frames();
            sizes.push_back(int32_t(std::lround(system->WorldBounds().extents.x * 10)));
        }
        sizes.push_back(int32_t(std::lround(trail->m_StartWidth * 10)));
        return sizes;
    };
    auto scaler = root->AddComponent<ParticleScaler>();
    scaler->m_ParticleScale = 2;
    scaler->m_ParticleRatio = 1.5f;
    // Scale times ratio: 2 * 1.5 = 3, or 30 tenths.
    EXPECT_EQ(sizes(), (std::vector{30, 30, 30}));
    scaler->m_ParticleScale = 1;
    scaler->CheckAndApplyScale();
    // Applying the same scale again must change nothing; 1 * 1.5 stays 15 tenths.
    scaler->CheckAndApplyScale();
    EXPECT_EQ(sizes(), (std::vector{15, 15, 15}));
    scaler->m_ParticleScale = 0; // none at all can't be undone
    scaler->CheckAndApplyScale();
    EXPECT_EQ(sizes(), (std::vector{15, 15, 15}));
    scaler->Release();
    EXPECT_EQ(root->LocalScale(), ONES);
}

TEST_F(EffectsTest, ManySystemsOfOneLookAreOneDraw) {
    GraphicsDevice device(&CountingDriver::Load);
    for (int32_t i = 0; i < 20; ++i)
        AddSystem()->m_Burst = 3;
    Frames(3);
    // Draws once before counting starts, so that only the second frame is measured.
    SceneRenderer::DrawFrame(&device);
    CountingDriver::Reset();
    SceneRenderer::DrawFrame(&device);
    EXPECT_EQ(CountingDriver::s_Draws, 1);
}

TEST_F(EffectsTest, TrailsFollowAndLinesConnect) {
    auto trail = Node::Create("Star")->AddComponent<TrailRenderer>();
    trail->m_Time = 0.35f;
    trail->m_EndWidth = 0;
    Frames();
    // A trail that hasn't moved has no length and so no mesh.
    EXPECT_FALSE(trail->CurrentMesh());
    for (int32_t i = 1; i <= 10; ++i) {
        trail->GetNode()->SetPosition({float(i), 0, 0});
        Frames();
    }
    // The strip is turned towards the camera here, so this comes before its corners are read.
    trail->FaceCamera(*m_Eye);
    // With 0.35 seconds the points of ages 0 to 0.3 remain, at 10, 9, 8 and 7.
    EXPECT_NEAR(trail->WorldBounds().center.x, 8.5f, 0.01f); // from 7 to 10
    const std::vector<Vector3>& corners = trail->CurrentMesh()->Data().vertices;
    // The first two corners span the width at the node, the last two the end, where m_EndWidth
    // lets them meet.
    EXPECT_NEAR(Distance(corners[0], corners[1]), 1, 1e-4f);
    EXPECT_NEAR(Distance(corners[corners.size() - 2], corners.back()), 0, 1e-4f);
    Frames(5); // it catches up with the node
    EXPECT_FALSE(trail->CurrentMesh());

    auto line = Node::Create("Line")->AddComponent<LineRenderer>();
    line->SetPosition(1, {0, 4, 0});
    Frames();
    line->FaceCamera(*m_Eye);
    // One stretch between two points is two triangles, so six indices.
    EXPECT_EQ(line->CurrentMesh()->Data().subMeshes[0].size(), 6u);
    EXPECT_NEAR(line->WorldBounds().center.y, 2, 1e-4f);
}

} // namespace
} // namespace client
