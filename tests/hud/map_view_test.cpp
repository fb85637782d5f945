/*
 * Checks the geometry of the map: places in the scene become places on the picture, the picture
 * scrolls behind its window without uncovering it, and markers are kept at the rim or used again
 * from pass to pass. The fixture builds a small map by hand and calls Init once its parts are set.
 * The path tests need no map: they check how dots are spread along a way and when a beast has
 * passed one.
 */
#include "hud/map/map_path.h"
#include "hud/map/map_view.h"

#include "config/tables/tab_scene_class.h"
#include "ui/toolkit_fixture.h"

#include <gtest/gtest.h>

namespace client {
namespace {

// A scene 200 units wide on a picture of 400, behind a window of 100.
class MapViewTest : public ToolkitTest {
protected:
    // With 400 pixels of picture for 200 units of scene, one unit is two pixels. The clip region
    // reaches 50 to each side of the window's middle, and the tests below count on both numbers.
    MapViewTest() {
        Node* node = Node::Create("Map", m_Panel->GetNode());
        auto* window = Node::Create("Window", node)->AddComponent<UIPanel>();
        window->SetClipping(UIClipping::SOFT_CLIP);
        window->SetBaseClipRegion({0, 0, 100, 100});
        m_Picture = Add<UITexture>("Picture", {}, {400, 400}, window->GetNode());
        m_Map = node->AddComponent<MapView>();
        m_Map->m_ClipPanel = window;
        m_Map->m_MapTexture = m_Picture;
        m_Map->m_Points = Node::Create("Points", m_Picture->GetNode());
        m_Scene.MapWidthAfterRotate = 200;
        m_Map->Init(m_Scene, nullptr);
    }

    Tab_SceneClass m_Scene;
    UITexture* m_Picture;
    MapView* m_Map;
};

// Height plays no part: {10, 5, 3} gives 10 * 2 and 3 * 2. In the second half the offset is taken
// off first and the turn is clockwise: {10, 0, 10} becomes (0, 20) and turns to (20, 0), while
// {20, 0, 0} becomes (20, 0) and turns to (0, -20).
TEST_F(MapViewTest, PlacesComeFromTheSceneAndTurnWithThePicture) {
    EXPECT_EQ(m_Map->GetMapPos({10, 5, 3}), (Vector2{20, 6}));
    m_Scene.MapPosOffsetX = 10;
    m_Scene.MapTextureAngle = 90;
    m_Map->Init(m_Scene, nullptr);
    const Vector2 ahead = m_Map->GetMapPos({10, 0, 10}), beside = m_Map->GetMapPos({20, 0, 0});
    EXPECT_NEAR(ahead.x, 20, 1e-3f);
    EXPECT_NEAR(ahead.y, 0, 1e-3f);
    EXPECT_NEAR(beside.y, -20, 1e-3f);
}

TEST_F(MapViewTest, ThePictureAlwaysCoversTheWindow) {
    // The place is (60, -190) on the picture, which would have to move by (-60, 190). It stops at
    // 150, half of 400 - 100, where its lower edge meets the window's.
    m_Map->ScrollTo({30, 0, -95}); // near the lower edge
    EXPECT_EQ(m_Picture->GetNode()->LocalPosition(), (Vector3{-60, 150, 0}));
    // A hundredth of 400 would be 4, so the width is held at the window's 100.
    m_Map->SetRate(0.01f);
    EXPECT_EQ(m_Picture->Width(), 100);
}

TEST_F(MapViewTest, MarkersBeyondTheWindowMoveToItsRim) {
    // Middle at 40 and half a width of 10 make 50, which still counts as inside. Scrolling to -5
    // shifts the picture by 10, and the same marker then reaches 60.
    auto* marker = Add<UISprite>("Marker", {40, 0}, {20, 10}, m_Map->m_Points);
    EXPECT_TRUE(m_Map->CheckSpriteInMap(*marker)); // at the rim exactly
    m_Map->ScrollTo({-5, 0, 0});
    EXPECT_FALSE(m_Map->CheckSpriteInMap(*marker));
    // The result is a place on the picture, which itself stands at 10. The 25 leaves 25 to the
    // rim: half the marker's width, 10, and the 15 asked for.
    m_Map->SetBorderPos(*marker, {190, 0}, 15);
    EXPECT_EQ(marker->GetNode()->LocalPosition(), (Vector3{15, 0, 0})); // 25 from the window's middle
}

// Zero points up and angles grow to the left. Straight down may come out as 180 or -180, hence the
// abs; two equal points give 0 instead of an undefined direction.
TEST_F(MapViewTest, ArrowsTurnTowardsTheirTarget) {
    EXPECT_EQ(GetAngle({1, 1}, {1, 1}), 0);
    EXPECT_NEAR(GetAngle({}, {5, 0}), -90, 1e-3f);
    EXPECT_NEAR(GetAngle({}, {-5, 0}), 90, 1e-3f);
    EXPECT_NEAR(std::abs(GetAngle({}, {0, -5})), 180, 1e-3f);
}

TEST_F(MapViewTest, MarkersServeAgainPassAfterPass) {
    auto* original = Add<UISprite>("Original", {}, {10, 10});
    MapMarkers markers(original->GetNode());
    const auto pass = [&](int count) {
        markers.Begin();
        for (int i = 0; i < count; ++i)
            markers.Add(*m_Map, {float(i), 0, 0}, "mark");
        markers.End();
        return m_Map->m_Points->GetComponentsBelow<UISprite>().size();
    };
    EXPECT_EQ(pass(3), 3u);
    EXPECT_EQ(pass(1), 1u);
    EXPECT_EQ(pass(3), 3u);
    // The third pass has not added to the nodes of the first: three children are there, not more.
    EXPECT_EQ(m_Map->m_Points->ChildCount(), 3);
}

// The distance runs on around corners. With a spacing of 20 and legs of 30 and 25, the second dot
// leaves 10 of the first leg, so the third lies 10 along the second. A dot may fall exactly on the
// end, as with 40; a spacing of 0 gives none.
TEST(MapPathTest, DotsLieEvenlyAlongAWayAndItsCorners) {
    using Places = std::vector<Vector3>;
    const struct {
        Places path, dots;
    } cases[] = {
        {{}, {}},
        {{{5, 0, 5}}, {{5, 0, 5}}},
        {{{0, 0, 0}, {50, 0, 0}}, {{0, 0, 0}, {20, 0, 0}, {40, 0, 0}}},
        {{{0, 0, 0}, {40, 0, 0}}, {{0, 0, 0}, {20, 0, 0}, {40, 0, 0}}},
        {{{0, 0, 0}, {30, 0, 0}, {30, 0, 25}}, {{0, 0, 0}, {20, 0, 0}, {30, 0, 10}}},
        {{{0, 0, 0}, {5, 0, 0}, {5, 0, 5}, {45, 0, 5}}, {{0, 0, 0}, {15, 0, 5}, {35, 0, 5}}}, // short legs
    };
    for (const auto& each : cases)
        EXPECT_EQ(MapPath::Spread(each.path, 20), each.dots);
    EXPECT_TRUE(MapPath::Spread({{0, 0, 0}, {50, 0, 0}}, 0).empty());
}

// IsPassed is asked once for each step, for it compares with the place before. Steps of 5 reach 20
// after four; a step of 50 jumps from 0 over the dot and must count as well. The limit of 100
// stands for a dot that stays.
TEST(MapPathTest, ADotGoesWhenItsBeastHasPassed) {
    const auto steps = [](Vector3 place, Vector3 step) { // until it goes
        MapPath::Dot dot{.place = place, .lastNpcPlace = {}};
        int32_t count = 0;
        for (Vector3 npc; count < 100 && !dot.IsPassed(npc, 20); npc = npc + step)
            ++count;
        return count;
    };
    EXPECT_EQ(steps({20, 0, 0}, {5, 0, 0}), 4);
    EXPECT_EQ(steps({20, 0, 0}, {50, 0, 0}), 1);     // over it in one step
    EXPECT_NEAR(steps({20, 0, 6}, {5, 0, 0}), 6, 1); // beside it
    EXPECT_EQ(steps({20, 0, 0}, {-5, 0, 0}), 100);   // it went elsewhere
}

} // namespace
} // namespace client
