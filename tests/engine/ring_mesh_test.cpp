/*
 * Checks a ring-shaped band, first by the numbers of its mesh and radii, then by a drawn picture.
 * The first fixture makes one ring and fixes the clock at 0.01 seconds a frame, so Frames(100) is
 * one second of gliding or pulsing. The mesh follows the radii when the ring updates itself in a
 * frame or when UpdateMesh() is called. The picture test runs no frames and so calls UpdateMesh()
 * before it draws.
 */
#include "engine/effects/effect_focus.h"
#include "engine/effects/ring_mesh.h"
#include "engine/render/camera.h"
#include "engine/render/scene_renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene_fixture.h"

namespace client {

namespace {

class RingMeshTest : public SceneTest {
protected:
    RingMeshTest() {
        m_Ring = Node::Create("Ring")->AddComponent<RingMesh>();
        Clock::SetFixedDelta(0.01f);
    }
    // Whether it lies within a step of that.
    void ExpectRadii(float low, float high) {
        EXPECT_NEAR(m_Ring->m_MinRadius, low, 0.3f);
        EXPECT_NEAR(m_Ring->m_MaxRadius, high, 0.3f);
    }
    RingMesh* m_Ring;
};

TEST_F(RingMeshTest, IsABandOfPairsAlongTheArc) {
    Frames();
    const MeshData& data = m_Ring->CurrentMesh()->Data();
    // Eleven pairs of an inner and an outer vertex, with six indices for each pair.
    EXPECT_EQ(data.vertices.size(), 22u);
    EXPECT_EQ(data.subMeshes[0].size(), 66u);
    ExpectNear(data.vertices[0], {10, 0, 0});
    ExpectNear(data.vertices[21], {30, 0, 0});

    m_Ring->m_Angle = 90;
    m_Ring->m_Segments = 3;
    m_Ring->m_Height = 2;
    Frames();
    // Three segments over 90 degrees are 30 each. Vertex 3 is the outer one of the second pair;
    // the height raises the outer edge and leaves the inner one on the ground.
    ExpectNear(data.vertices[3], {30 * std::cos(PI / 6), 2, -15});
    ExpectNear(data.vertices[6], {0, 0, -10});
    // The pairs lie at 0, 0.25, 0.5 and 1: steps of a quarter, with the last one pulled to the
    // end.
    for (size_t i = 0; i < 4; ++i)
        EXPECT_EQ(data.uvs[2 * i], (Vector2{0, float(i) / 4 + (i == 3 ? 0.25f : 0)}));

    uint32_t version = m_Ring->CurrentMesh()->Version();
    m_Ring->m_MinRadius = 10.004f; // too little to be seen
    Frames();
    EXPECT_EQ(m_Ring->CurrentMesh()->Version(), version);
    m_Ring->m_MinRadius = 10.02f;
    Frames();
    EXPECT_GT(m_Ring->CurrentMesh()->Version(), version);
}

TEST_F(RingMeshTest, GlidesBeyondItsNewRadiiAndBack) {
    m_Ring->Smooth(20, 40, 1, 0.2f);
    Frames(73);
    // Growing, it overshoots to the new radii times 1.2: 20 becomes 24 and 40 becomes 48.
    ExpectRadii(24, 48);
    Frames(27);
    ExpectRadii(21.7f, 45);
    Frames(3);
    EXPECT_EQ(m_Ring->m_MinRadius, 20);
    EXPECT_EQ(m_Ring->m_MaxRadius, 40);
    m_Ring->Smooth(10, 20, 1, 0.25f);
    Frames(71); // from there on it grows again
    // Shrinking, it divides instead: 10 / 1.25 is 8 and 20 / 1.25 is 16.
    ExpectRadii(8, 16);
    m_Ring->Shock();
    Frames(150);
    EXPECT_TRUE(m_Ring->IsShocking()); // around what it came to
}

TEST_F(RingMeshTest, PulsesUntilTheNextZeroCrossing) {
    struct Case {
        int32_t before, after; // frames until it is told to end, and from there on
    };
    // The swing crosses zero about every 33 frames, near 34, 67 and 100. Told to end after 50, it
    // stops 17 frames later, at 67; had the second Shock() started it anew, it would take about
    // 33.
    for (const Case& c : {Case{50, 17}, Case{70, 30}, Case{20, 14}}) {
        m_Ring->Shock();
        Frames(c.before);
        m_Ring->Shock(); // goes on as it was
        m_Ring->UnShock();
        Frames(c.after - 2);
        EXPECT_TRUE(m_Ring->IsShocking()) << c.before;
        Frames(4);
        EXPECT_FALSE(m_Ring->IsShocking()) << c.before;
        EXPECT_EQ(m_Ring->m_MinRadius, 10);
        EXPECT_EQ(m_Ring->m_MaxRadius, 30);
    }
    m_Ring->Shock();
    Frames(18);
    // About the top of the first half swing, with both radii moved outwards by the same 4.5.
    ExpectRadii(14.5f, 34.5f);
}

TEST_F(RingMeshTest, RestsFarAwayUntilACameraSeesIt) {
    struct Focus : EffectFocus {
        bool IsFar(const Vector3& place) const override { return place.x > 50; }
    } focus;
    m_Ring->GetNode()->SetPosition({100, 0, 0});
    Frames(60);
    m_Ring->m_MinRadius = 5;
    Frames();
    // Vertex 0 lies on the x axis, so its x is the inner radius that the mesh was last built with.
    auto inner = [&] { return m_Ring->CurrentMesh()->Data().vertices[0].x; };
    EXPECT_EQ(inner(), 10);
    m_Ring->SetIsUseOptimize(false);
    Frames();
    EXPECT_EQ(inner(), 5);
    m_Ring->SetIsUseOptimize(true);
    // It is as far away as before, but being seen is enough to keep it updated.
    m_Ring->OnSeen();
    m_Ring->m_MinRadius = 6;
    Frames();
    EXPECT_EQ(inner(), 6);
    m_Ring->m_IsAutoUpdate = false;
    m_Ring->m_MinRadius = 7;
    Frames();
    EXPECT_EQ(inner(), 6);
    m_Ring->UpdateMesh();
    EXPECT_EQ(inner(), 7);
}

// Seen from above, 40 pixels a unit.
class RingPictureTest : public RenderTest {};

TEST_F(RingPictureTest, ShowsDashesAndWhatItsAreaLeaves) {
    NodeTree::Clear();
    auto camera = Node::Create("Eye")->AddComponent<Camera>();
    camera->GetNode()->SetPosition({0, 0, -10});
    camera->m_IsOrthographic = true;
    camera->m_OrthographicSize = 3;
    camera->m_Background = {0, 0, 0, 1};
    auto ring = Node::Create("Ring")->AddComponent<RingMesh>();
    ring->GetNode()->SetLocalRotation(Quaternion::FromEuler({-90, 0, 0})); // upright, as on a map
    ring->m_MinRadius = 1;
    ring->m_MaxRadius = 2;
    ring->m_Segments = 60;
    auto material = std::make_shared<Material>(Shader::Find("Unlit/Ring"));
    material->SetColor("_Color", {1, 0, 0, 1});
    material->SetVector("_Area", {-9, -9, 0.5f, 9});
    ring->SetSharedMaterials({material});
    ring->UpdateMesh();
    SceneRenderer::DrawFrame(&Device());
    Image image = ReadScreen();
    // 240 pixels show 6 units. The middle of the band, at radius 1.5, is 60 pixels from the
    // centre; the area ends at x = 0.5, which is column 180.
    ExpectColor(image, 160 - 60, 120, {255, 0, 0});
    ExpectColor(image, 160, 120, {0, 0, 0});      // within the ring
    ExpectColor(image, 160 + 60, 120, {0, 0, 0}); // outside of the area
    material->SetFloat("_Dashes", 10);
    material->SetColor("_GapColor", {0, 0, 1, 1});
    SceneRenderer::DrawFrame(&Device());
    image = ReadScreen();
    int32_t gaps = 0; // within its left half, in the band's middle
    bool wasGap = false;
    for (int32_t degrees = 90; degrees < 270; ++degrees) {
        float angle = float(degrees) / DEGREES;
        const uint8_t* pixel =
            image.Pixel(160 + int32_t(60 * std::cos(angle)), 120 + int32_t(60 * std::sin(angle)));
        // Counts where a gap begins, not its pixels. Ten dashes round the full circle leave five
        // gaps in this half.
        gaps += pixel[2] > 200 && !wasGap;
        wasGap = pixel[2] > 200;
    }
    EXPECT_EQ(gaps, 5);
    NodeTree::Clear();
}

} // namespace
} // namespace client
