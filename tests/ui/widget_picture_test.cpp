/*
 * Draws real widgets and checks the pixels that come out: clipping by panels, the place of texts,
 * their sharpness and their wholeness between pixels. SetUp builds an interface with a black
 * background and a white texture of one pixel, so that a box shows exactly the colour it is given.
 * Tests add nodes below m_Root, and Draw returns the screen. No frames of the engine run here, so
 * UIRoot::LateUpdate has to be called by hand after its settings change.
 */
#include "engine/render/scene_renderer.h"
#include "engine/render_fixture.h"
#include "engine/scene/node_tree.h"
#include "ui/interface_root.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_panel.h"
#include "ui/toolkit/ui_picture.h"

namespace client {

namespace {

// Units are the screen's 320 by 240 pixels.
class WidgetPictureTest : public RenderTest {
protected:
    void SetUp() override {
        const InterfaceRoot interface;
        m_Root = interface.Root;
        interface.Eye->m_Background = {0, 0, 0, 1};
        m_Root->GetComponent<UIRoot>()->LateUpdate();
        Image white(1, 1);
        std::ranges::fill(white.pixels, 255);
        m_White = std::make_shared<Texture2D>(white, false);
    }
    // Leaves no nodes behind that the next test would draw as well.
    void TearDown() override { NodeTree::Clear(); }

    UITexture* AddBox(Node* parent, Vector2 place, Vector2 size, Color color) {
        auto box = Node::Create("Box", parent)->AddComponent<UITexture>();
        box->GetNode()->SetLocalPosition({place.x, place.y, 0});
        box->SetMainTexture(m_White);
        box->SetWidth(int32_t(size.x));
        box->SetHeight(int32_t(size.y));
        box->SetColor(color);
        return box;
    }
    // Row 0 of the picture is the bottom of the screen: a box at (80, 30) is found at pixel (240,
    // 150), as the origin lies at (160, 120).
    Image Draw() {
        SceneRenderer::DrawFrame(&Device());
        SceneRenderer::DrawFrame(&Device()); // labels have seen their size
        return ReadScreen();
    }

    Node* m_Root;
    std::shared_ptr<Texture> m_White;
};

TEST_F(WidgetPictureTest, PanelsShowWhatLiesInTheirAreaInOrder) {
    auto soft = Node::Create("Soft", m_Root)->AddComponent<UIPanel>();
    soft->SetClipping(UIClipping::SOFT_CLIP);
    // Covers the pixels 30 to 130 across, and the softness of 20 fades its left edge from 30 to
    // 50.
    soft->SetBaseClipRegion({-80, 0, 100, 100});
    soft->SetClipSoftness({20, 20});
    AddBox(soft->GetNode(), {-80, 0}, {300, 300}, {1, 0, 0, 1});
    auto round = Node::Create("Round", m_Root)->AddComponent<UIPanel>();
    round->SetClipping(UIClipping::TEXTURE_MASK);
    round->SetBaseClipRegion({80, 0, 100, 100});
    round->SetClipSoftness({1, 1});
    AddBox(round->GetNode(), {80, 0}, {300, 300}, {0, 0, 1, 1});
    AddBox(round->GetNode(), {80, 0}, {20, 20}, {1, 1, 1, 1})->SetDepth(1);
    // Finds the round panel by its name. Depth 2 puts the box above the white one of depth 1,
    // which itself lies on the blue one.
    auto grey = AddBox(m_Root->Find("Round"), {80, 30}, {20, 20}, {1, 0, 0, 1});
    grey->SetDepth(2);
    grey->SetGrey(true);
    Image image = Draw();
    ExpectColor(image, 80, 120, {255, 0, 0});
    // The middle of pixel 40 is 40.5, so it shows (40.5 - 30) / 20 = 0.525 of the red, and 0.525 *
    // 255 is about 134.
    ExpectColor(image, 40, 120, {134, 0, 0}); // just past the middle of its soft edge
    ExpectColor(image, 25, 120, {0, 0, 0});
    ExpectColor(image, 240, 120, {255, 255, 255});
    ExpectColor(image, 200, 120, {0, 0, 255});
    // Lies 40 to the left and 40 up from the middle, about 57 away: inside the square region, but
    // outside the circle of radius 50.
    ExpectColor(image, 200, 160, {0, 0, 0}); // the circle's corner
    ExpectColor(image, 240, 150, {127, 127, 127});
}

TEST_F(WidgetPictureTest, LettersStandWhereTheyShould) {
    auto panel = Node::Create("Panel", m_Root)->AddComponent<UIPanel>();
    auto add = [&](const char* text, Vector2 place, Vector2 size, int32_t fontSize) {
        // All boxes are 280 wide, which makes them the columns 20 to 299 that the loop below goes
        // by. Their green is 0.25 * 255, about 64, so only letters pass the limit of 200, among
        // them the coloured word with its cc, 204.
        AddBox(panel->GetNode(), place, size, {0.2f, 0.25f, 0.4f, 1});
        auto label = Node::Create("Label", panel->GetNode())->AddComponent<UILabel>();
        label->GetNode()->SetLocalPosition({place.x, place.y, 0});
        label->SetWidth(int32_t(size.x));
        label->SetHeight(int32_t(size.y));
        label->SetFontSize(fontSize);
        label->SetDepth(5);
        label->SetText(text);
        return label;
    };
    add("Gather [ffcc40]your[-] tribe!", {0, 90}, {280, 40}, 24);
    add("篝火已燃，部落集结！\nOutline and shadow", {0, 30}, {280, 60}, 20)
        ->SetEffect(UITextEffect::OUTLINE, {0.4f, 0.1f, 0, 1});
    auto shrunk = add("A long text that has to shrink, since its box is too small for letters of that size.",
                      {0, -45}, {280, 60}, 28);
    shrunk->SetAlign(TextAlign::LEFT);
    Image image = Draw();
    // Nothing lies outside of the boxes, and something inside.
    int32_t bright = 0;
    for (int32_t y = 0; y < 240; ++y) {
        for (int32_t x = 0; x < 320; ++x) {
            bright += image.Pixel(x, y)[1] > 200;
            bool isOutside = x < 20 || x >= 300;
            // ASSERT rather than EXPECT: it ends the test at the first wrong pixel instead of
            // reporting up to 76800 of them.
            ASSERT_TRUE(!isOutside || image.Pixel(x, y)[0] < 2) << x << " " << y;
        }
    }
    EXPECT_GT(bright, 1000);
}

TEST_F(WidgetPictureTest, LettersAreSharpAtEverySize) {
    auto panel = Node::Create("Panel", m_Root)->AddComponent<UIPanel>();
    auto label = Node::Create("Label", panel->GetNode())->AddComponent<UILabel>();
    label->SetOverflow(UIOverflow::RESIZE_FREELY);
    label->SetFontSize(28);
    label->SetText("部落 Tribe 首领\nWarriors 佣兵 12:30");
    const Image image = Draw();
    int32_t full = 0;
    for (int32_t y = 0; y < 240; ++y)
        for (int32_t x = 0; x < 320; ++x)
            full += image.Pixel(x, y)[0] > 250;
    EXPECT_GT(full, 500); // strokes in the full colour: nothing is blurred

    // Half the size in an interface that shows it twice as large is the same picture.
    label->SetFontSize(14);
    // The screen's 240 pixels now show 120 units, so 14 units are again 28 pixels. LateUpdate
    // makes the new height count.
    m_Root->GetComponent<UIRoot>()->m_ManualHeight = 120;
    m_Root->GetComponent<UIRoot>()->LateUpdate();
    // This picture is thrown away, and the one compared is from the fourth frame after the change.
    Draw();
    EXPECT_EQ(Draw().pixels, image.pixels);
}

TEST_F(WidgetPictureTest, LettersAreWholeBetweenTheScreensPixels) {
    auto panel = Node::Create("Panel", m_Root)->AddComponent<UIPanel>();
    auto label = Node::Create("Label", panel->GetNode())->AddComponent<UILabel>();
    label->SetOverflow(UIOverflow::RESIZE_FREELY);
    label->SetText("TEFZ 57 LEFT\n口田日目 部落");
    // Sums the light of the whole picture. A letter between two pixels spreads its light over
    // both, so the sum should stay the same wherever the label stands.
    const auto lightAt = [&](float shift) {
        label->GetNode()->SetLocalPosition({shift, shift, 0});
        double sum = 0;
        const Image image = Draw();
        for (int32_t y = 0; y < 240; ++y)
            for (int32_t x = 0; x < 320; ++x)
                sum += image.Pixel(x, y)[0];
        return sum;
    };
    const double whole = lightAt(0);
    // 0.45 and 0.55 lie on both sides of the half, where rounding to whole pixels would change its
    // direction. Dividing by the unshifted sum makes the tolerance half a percent.
    for (const float shift : {0.25f, 0.45f, 0.55f, 0.75f})
        EXPECT_NEAR(lightAt(shift) / whole, 1, 0.005) << shift; // nothing is cut off, and no neighbour shows
}

} // namespace
} // namespace client
