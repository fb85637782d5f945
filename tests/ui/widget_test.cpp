/*
 * Tests the toolkit's widgets on the panel that the fixture provides, from single sprites and
 * labels to grids, scroll views, inputs and popup lists. Widgets are added to that panel unless a
 * parent is given, and Frames lets frames pass and returns what was logged meanwhile, so callbacks
 * are checked as text. Geometry is read back from Shape(), whose corners come in fours, one four
 * for each quadrilateral. Tests of drawing call SceneRenderer::DrawFrame with a device on
 * CountingDriver instead, and look at the draws counted since the last Reset.
 */
#include "engine/counting_driver.h"
#include "engine/render/scene_renderer.h"
#include "ui/framework/screen_adapters.h"
#include "ui/toolkit/ui_input.h"
#include "ui/toolkit/ui_layout.h"
#include "ui/toolkit/ui_popup_list.h"
#include "ui/toolkit/ui_scroll_view.h"
#include "ui/toolkit_fixture.h"

namespace client {

namespace {

using testing::ElementsAre;

class WidgetTest : public ToolkitTest {
protected:
    // Of 40 by 20 units, whose left and right 10 keep their size.
    static std::shared_ptr<SpriteAtlas> MakeAtlas(Vector4 border = {10, 0, 10, 0}) {
        // Each sprite takes half of the width and half of the height of these 80 by 40 pixels,
        // which makes the 40 by 20.
        auto texture = std::make_shared<Texture2D>(Image(80, 40), false);
        std::map<std::string, SpriteAtlas::Sprite, std::less<>> sprites;
        sprites["Frame"] = {{0, 0, 0.5f, 0.5f}, {40, 20}, border};
        sprites["Dot"] = {{0.5f, 0.5f, 0.5f, 0.5f}, {40, 20}, {}};
        return std::make_shared<SpriteAtlas>(texture, sprites);
    }
    // Makes an atlas of its own for each sprite, so two sprites from here can't share a draw. A
    // test that wants them to must set a common atlas afterwards.
    UISprite* AddSprite(const char* name, Vector2 size, UIPictureType type) {
        auto sprite = Add<UISprite>("sprite", {}, size);
        sprite->SetAtlas(MakeAtlas());
        sprite->SetSpriteName(name);
        sprite->SetPictureType(type);
        return sprite;
    }
    UILabel* AddLabel(const std::string& text, Vector2 size, UIOverflow overflow) {
        auto label = Add<UILabel>("label", {}, size);
        label->SetOverflow(overflow);
        label->SetText(text);
        return label;
    }
    // The area of all its quadrilaterals.
    static float AreaOf(const UIWidget* widget) {
        const std::vector<Vector2>& p = widget->Shape().corners;
        float area = 0;
        for (size_t i = 0; i < p.size(); i += 4) {
            // Splits the quadrilateral at its first corner into the triangles 0, 1, 2 and 0, 2, 3.
            // Half the cross product of two sides is a triangle's area, and abs makes the winding
            // irrelevant.
            for (size_t k : {1, 2}) {
                Vector2 a = p[i + k] - p[i], b = p[i + k + 1] - p[i];
                area += std::abs(a.x * b.y - a.y * b.x) / 2;
            }
        }
        return area;
    }
};

TEST_F(WidgetTest, SlicedPicturesKeepTheirEdges) {
    auto sprite = AddSprite("Frame", {100, 20}, UIPictureType::SLICED);
    Frames();
    // Three quadrilaterals: left edge, middle and right edge. The borders above and below are 0,
    // so those rows add none.
    ASSERT_EQ(sprite->Shape().corners.size(), 12u);
    EXPECT_EQ(sprite->Shape().corners[2], (Vector2{-40, 10})); // the left edge's upper right corner
    // The border of 10 pixels in a texture 80 wide: 10 / 80.
    EXPECT_FLOAT_EQ(sprite->Shape().uvs[2].x, 0.125f);
    sprite->SetAtlas(
        MakeAtlas({10, 10, 10, 10})); // in a widget half as high as its borders their corners stay square
    sprite->SetHeight(10);
    Frames();
    // The borders above and below need 20 but have 10, so all borders are halved to 5. The left
    // edge then ends at -50 + 5 and the lower one at -5 + 5.
    EXPECT_EQ(sprite->Shape().corners[2], (Vector2{-45, 0}));
    // A name that the atlas doesn't have leaves the widget without any geometry.
    sprite->SetSpriteName("Nothing");
    Frames();
    EXPECT_TRUE(sprite->Shape().corners.empty());
}

TEST_F(WidgetTest, FilledPicturesShowThatPartOfTheirArea) {
    auto sprite = AddSprite("Dot", {40, 40}, UIPictureType::FILLED);
    for (auto direction : {UIFillDirection::HORIZONTAL, UIFillDirection::VERTICAL, UIFillDirection::RADIAL90,
                           UIFillDirection::RADIAL180, UIFillDirection::RADIAL360}) {
        for (bool isInverted : {false, true}) {
            sprite->SetFillDirection(direction);
            sprite->SetInverted(isInverted);
            sprite->SetFillAmount(0.5f);
            Frames();
            // Half of 40 by 40. That holds for the radial fills too, since half of a quarter turn
            // cuts the square along its diagonal.
            EXPECT_NEAR(AreaOf(sprite), 800, 1) << int(direction);
            sprite->SetFillAmount(0);
            Frames();
            EXPECT_EQ(AreaOf(sprite), 0);
        }
    }
    // The direction is still RADIAL360, the last one of the loop, but the inversion has to be
    // undone. A quarter of the turn then fills just the upper right quadrant, where no corner has
    // a negative coordinate.
    sprite->SetInverted(false);
    sprite->SetFillAmount(0.25f); // clockwise from the top
    Frames();
    for (Vector2 corner : sprite->Shape().corners)
        EXPECT_TRUE(corner.x >= -1e-4f && corner.y >= -1e-4f);
}

TEST_F(WidgetTest, TextsTakeTheRoomThatTheirOverflowAllows) {
    std::string text = "Gather your tribe around the fire";
    auto free = AddLabel(text, {10, 10}, UIOverflow::RESIZE_FREELY);
    auto tall = AddLabel(text, {120, 10}, UIOverflow::RESIZE_HEIGHT);
    auto cut = AddLabel(text, {120, 40}, UIOverflow::CLAMP_CONTENT);
    auto shrunk = AddLabel(text, {120, 20}, UIOverflow::SHRINK_CONTENT);
    Frames();
    EXPECT_EQ(free->LineCount(), 1);
    EXPECT_GT(free->Width(), 300);
    EXPECT_EQ(tall->Width(), 120);
    EXPECT_GT(tall->LineCount(), 2);
    EXPECT_GT(tall->Height(), 60);
    // The label that cuts drops the lines that don't fit into its 40 units, and their letters with
    // them. The one that shrinks keeps every letter and makes them smaller until the text fits its
    // height of 20.
    EXPECT_LT(cut->Shape().corners.size(), tall->Shape().corners.size());
    EXPECT_EQ(shrunk->Shape().corners.size(), tall->Shape().corners.size());
    EXPECT_LE(shrunk->PrintedSize().y, 21);
    // The line is broken behind the space, which stays: the break stands at index 7, after the six
    // letters and the space.
    EXPECT_EQ(tall->ProcessedText().find('\n'), std::string("Gather ").size());
}

TEST_F(WidgetTest, CodesColourWhatFollows) {
    // Codes nest, and [-] goes back to the colour before: c is green, d red again and e plain. The
    // third [-] has nothing left to end and does nothing, and [xyz] is no colour, so it stays as
    // text.
    auto label = AddLabel("a[ff0000]b[00ff00]c[-]d[-]e[-][xyz]", {200, 30}, UIOverflow::SHRINK_CONTENT);
    label->SetColor({0.5f, 1, 1, 1});
    Frames();
    std::vector<Color> colors;
    // The four corners of a letter have one entry each, so every fourth colour stands for one
    // letter.
    for (size_t i = 0; i < label->Shape().colors.size(); i += 4)
        colors.push_back(label->Shape().colors[i]);
    // A code's colour is multiplied by the label's: red (1, 0, 0) times (0.5, 1, 1) gives (0.5, 0,
    // 0).
    Color plain{0.5f, 1, 1, 1}, red{0.5f, 0, 0, 1}, green{0, 1, 0, 1};
    colors.resize(6);
    EXPECT_THAT(colors, ElementsAre(plain, red, green, red, plain, plain));
    EXPECT_EQ(label->ProcessedText(), "abcde[xyz]");

    auto writer = label->GetNode()->AddComponent<TypewriterEffect>();
    writer->m_OnFinished.Add(MyAction<>([] { Log("written"); }));
    // The writer counts letters, not the codes between them: six of the ten are there after three
    // frames, and the rest, with the callback, within the next three.
    Frames(3);
    EXPECT_EQ(label->Shape().corners.size(), 4u * 6);
    EXPECT_EQ(Frames(3), "written");
    EXPECT_EQ(label->Shape().corners.size(), 4u * 10);
}

TEST_F(WidgetTest, APanelIsOneMeshMadeAnewOnlyForChanges) {
    GraphicsDevice device(&CountingDriver::Load);
    std::vector<UISprite*> sprites;
    auto atlas = MakeAtlas();
    for (int32_t i = 0; i < 50; ++i) {
        sprites.push_back(AddSprite("Dot", {10, 10}, UIPictureType::SIMPLE));
        // Replaces the sprite's own atlas by the common one, without which the 50 sprites could
        // not be a single draw.
        sprites.back()->SetAtlas(atlas);
    }
    auto draw = [&] {
        CountingDriver::Reset();
        SceneRenderer::DrawFrame(&device);
    };
    Frames();
    draw();
    draw();
    EXPECT_EQ(CountingDriver::s_Draws, 1);
    // The version tells whether the mesh was built again. Moving the panel must leave it alone,
    // while moving one sprite inside the panel raises it by one.
    uint32_t version = m_Panel->CurrentMesh()->Version();
    m_Panel->GetNode()->SetLocalPosition({7.3f, 1.1f, 0}); // it all moves along
    draw();
    EXPECT_EQ(m_Panel->CurrentMesh()->Version(), version);
    sprites[7]->GetNode()->SetLocalPosition({5, 0, 0});
    draw();
    EXPECT_EQ(m_Panel->CurrentMesh()->Version(), version + 1);
    sprites[9]->SetGrey(true); // looks different, between equal ones
    draw();
    // The grey sprite splits its equals in two: those before it, itself, and those after it.
    EXPECT_EQ(CountingDriver::s_Draws, 3);
    EXPECT_LT(sprites[8]->DrawCall()->renderQueue, sprites[9]->DrawCall()->renderQueue);
    sprites[9]->SetDepth(1);
    draw();
    // At depth 1 it lies above all the others, which join up again into one draw.
    EXPECT_EQ(CountingDriver::s_Draws, 2);

    sprites[0]->SetAlpha(0.5f);
    m_Panel->SetAlpha(0.5f);
    sprites[1]->GetNode()->SetParent(sprites[0]->GetNode());
    // Alphas multiply up the tree: the sprite's own 1, its parent's 0.5 and the panel's 0.5.
    EXPECT_EQ(sprites[1]->FinalAlpha(), 0.25f);
    auto other = Node::Create("Other", m_Root)->AddComponent<UIPanel>();
    // The child moves to the other panel along with its parent. That panel's alpha is 1, so only
    // the parent's 0.5 is left.
    sprites[0]->GetNode()->SetParent(other->GetNode());
    EXPECT_EQ(sprites[1]->Panel(), other);
    EXPECT_EQ(sprites[1]->FinalAlpha(), 0.5f);
    draw();
    EXPECT_EQ(other->Widgets().size(), 2u);
    other->DestroyNow(); // without a panel nothing shows
    EXPECT_EQ(sprites[1]->Panel(), nullptr);
}

TEST_F(WidgetTest, GridsAndTablesLayOutTheirChildren) {
    Node* list = Node::Create("List", m_Panel->GetNode());
    std::vector<Node*> children;
    for (float width : {30, 10, 20, 40})
        children.push_back(
            Add<UIWidget>(("item" + std::to_string(int(width))).c_str(), {}, {width, 10}, list)->GetNode());
    auto places = [&] {
        std::string text;
        for (Node* child : children)
            text += std::to_string(int(child->LocalPosition().x)) + "," +
                    std::to_string(int(child->LocalPosition().y)) + " ";
        return text;
    };
    auto grid = list->AddComponent<UIGrid>();
    grid->m_CellWidth = 50;
    grid->m_CellHeight = 20;
    grid->m_MaxPerLine = 2;
    Frames();
    EXPECT_EQ(places(), "0,0 50,0 0,-20 50,-20 ");
    children[0]->SetActive(false);
    grid->m_Sorting = UISorting::ALPHABETIC;
    grid->Reposition();
    // The hidden item30 takes no cell and keeps its old place. By name item10, item20 and item40
    // then fill the cells in turn.
    EXPECT_EQ(places(), "0,0 0,0 50,0 0,-20 ");
    children[0]->SetActive(true);
    // The grid has to go first, since both would place the same children.
    grid->DestroyNow();
    auto table = list->AddComponent<UITable>();
    table->m_MaxPerLine = 2;
    Frames();
    // A column is as wide as its widest child, here 30 and 40, and children stand in its middle:
    // at 30 / 2 = 15 and 30 + 40 / 2 = 50. The rows are 10 high, so their middles are at -5 and
    // -15.
    EXPECT_EQ(places(), "15,-5 50,-5 15,-15 50,-15 ");
}

TEST_F(WidgetTest, TablesKnowHowLargeNewTextsAre) {
    auto table = Node::Create("List", m_Panel->GetNode())->AddComponent<UITable>();
    std::vector<UILabel*> labels;
    for (const char* text : {"A long name of a tribe", "Raven", "Wolf and bear"}) {
        // The labels start 10 wide and grow only once their text is laid out. A table that went by
        // the 10 would let them overlap.
        labels.push_back(Add<UILabel>("label", {}, {10, 10}, table->GetNode()));
        labels.back()->SetOverflow(UIOverflow::RESIZE_FREELY);
        labels.back()->SetText(text);
    }
    Frames();
    // Corner 2 is the upper right one and corner 0 the lower left, so each label has to end before
    // its neighbour begins.
    for (size_t i = 0; i + 1 < labels.size(); ++i)
        EXPECT_LE(labels[i]->WorldCorners()[2].x, labels[i + 1]->WorldCorners()[0].x + 0.02f) << i;
}

TEST_F(WidgetTest, AClippedPanelDrawsOnlyWhatShows) {
    GraphicsDevice device(&CountingDriver::Load);
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 100, 100});
    auto view = m_Panel->GetNode()->AddComponent<UIScrollView>();
    for (int32_t i = 0; i < 100; ++i) { // each with a look of its own
        UISprite* row = AddSprite("Dot", {80, 20}, UIPictureType::SIMPLE);
        row->GetNode()->SetLocalPosition({0, 40 - 20 * float(i), 0});
    }
    auto inner = Node::Create("Inner", m_Panel->GetNode())->AddComponent<UIPanel>();
    // Stands at -500 at first and at 500 after the move, outside the window both times. The inner
    // panel has no clipping of its own, so the outer one's window must keep this sprite from being
    // drawn.
    Add<UISprite>("far", {0, -500}, {10, 10}, inner->GetNode())->SetAtlas(MakeAtlas());
    for (float way : {0.0f, 1000.0f}) {
        view->MoveRelative({0, way});
        Frames();
        SceneRenderer::DrawFrame(&device);
        CountingDriver::Reset();
        SceneRenderer::DrawFrame(&device);
        // Five rows of 20 fill the window of 100, and one more at either end may just touch its
        // edge. As every row has its own atlas, draws count rows.
        EXPECT_GE(CountingDriver::s_Draws, 5);
        EXPECT_LE(CountingDriver::s_Draws, 7);
    }
}

TEST_F(WidgetTest, TextsThatDontShowTakeNoRoomInTheFont) {
    constexpr int32_t ROWS = 50, LETTERS = 60;
    GraphicsDevice device(&CountingDriver::Load);
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 300, 100});
    auto view = m_Panel->GetNode()->AddComponent<UIScrollView>();
    std::vector<UILabel*> labels;
    for (int32_t i = 0; i < ROWS; ++i) { // no letter comes twice
        std::u32string text;
        // The 50 times 60 letters are 3000 different ideographs in unbroken sequence from U+4E00.
        for (int32_t k = 0; k < LETTERS; ++k)
            text += char32_t(0x4E00 + i * LETTERS + k);
        labels.push_back(AddLabel(TextLayout::TextOf(text), {300, 10}, UIOverflow::RESIZE_HEIGHT));
        labels.back()->GetNode()->SetLocalPosition({0, -100 * float(i), 0});
    }
    const std::shared_ptr<Font> font = Font::Default();
    // Counted before anything is drawn. Were the letters of all rows put into the font's atlases,
    // the number would grow.
    const int32_t atlases = font->AtlasCount();
    SceneRenderer::DrawFrame(&device);
    EXPECT_EQ(font->AtlasCount(), atlases);
    EXPECT_EQ(labels[0]->Shape().corners.size(), 4u * LETTERS);
    // Row 20 lies at -2000, far below the window. It gets no geometry, yet its height is still
    // worked out, because lists place their rows by it.
    EXPECT_TRUE(labels[20]->Shape().corners.empty());
    EXPECT_GT(labels[20]->Height(), 30) << "it takes its room in the list";
    view->MoveRelative({0, 2000});
    SceneRenderer::DrawFrame(&device);
    EXPECT_EQ(labels[20]->Shape().corners.size(), 4u * LETTERS);
}

TEST_F(WidgetTest, NoWorldIsDrawnBehindAWholeCover) {
    constexpr int32_t WORLD = 3;
    Camera* interface = UITouchCamera::CurrentCamera();
    interface->m_ClearMode = ClearMode::DEPTH;
    // The two cameras share out the layers: the interface's draws all but WORLD, and the scene's,
    // which comes first with its lower depth, draws WORLD alone. Each draw counted below therefore
    // belongs to either the hill or the interface.
    interface->m_CullingMask = ~(1u << WORLD);
    auto eye = Node::Create("Eye")->AddComponent<Camera>();
    eye->m_Depth = -1;
    eye->m_CullingMask = 1u << WORLD;
    auto hill = Node::Create("Hill")->AddComponent<MeshRenderer>();
    hill->GetNode()->SetLayer(WORLD);
    hill->GetNode()->SetPosition({0, 0, 5});
    MeshData data;
    data.vertices = {{0, 0, 0}, {0, 1, 0}, {1, 0, 0}};
    data.subMeshes = {{0, 1, 2}};
    hill->m_Mesh = std::make_shared<Mesh>(data);
    hill->SetSharedMaterials({std::make_shared<Material>(Shader::Find("Unlit/Texture"))});

    GraphicsDevice device(&CountingDriver::Load);
    const auto draws = [&] {
        CountingDriver::Reset();
        SceneRenderer::DrawFrame(&device);
        return CountingDriver::s_Draws;
    };
    m_Root->GetComponent<UIRoot>()->LateUpdate();
    // One unit wider than the screen's 320 by 240 on every side, so that no edge of the world
    // shows.
    UISprite* ground = AddSprite("Dot", {322, 242}, UIPictureType::SIMPLE);
    ground->GetNode()->AddComponent<UIWorldCover>();
    EXPECT_EQ(draws(), 2) << "it has never been drawn";
    EXPECT_EQ(draws(), 1);
    EXPECT_TRUE(hill->IsSeen()) << "whatever moves there goes on";
    m_Panel->SetAlpha(0.9f);
    EXPECT_EQ(draws(), 2) << "it fades";
    m_Panel->SetAlpha(1);
    EXPECT_EQ(draws(), 1);
    // Ten units stay open on the left and on the right, and the world is drawn again in this very
    // frame.
    ground->SetWidth(300);
    EXPECT_EQ(draws(), 2) << "it leaves room at the sides";
    ground->SetWidth(322);
    EXPECT_EQ(draws(), 1);
    m_Panel->GetNode()->SetActive(false);
    // The same number as before, but the draw is now the hill's, as the sprite no longer has one.
    EXPECT_EQ(draws(), 1) << "it has gone, and the world is back";
}

TEST_F(WidgetTest, APanelLiesOnTheOneItStandsIn) {
    auto add = [](const char* name, Node* parent, int32_t depth) {
        auto panel = Node::Create(name, parent)->AddComponent<UIPanel>();
        panel->SetDepth(depth);
        return panel;
    };
    UIPanel* list = add("list", m_Root, 0);
    UIPanel* window = add("window", m_Root, 10);
    UIPanel* popup = add("popup", list->GetNode(), 30);
    UIPanel* other = add("other", m_Root, 10);
    // Moved only after it was made, so the order must follow the present parent.
    list->GetNode()->SetParent(window->GetNode());
    std::vector<UIPanel*> panels{popup, other, list, window, m_Panel};
    std::ranges::sort(panels, {}, &UIPanel::PlaceAmongAll);
    // The list's depth of 0 is below its window's 10, so it counts with the window and comes right
    // after it, before the other panel of depth 10. The popup's 30 is more than that of the panels
    // it stands in, so it lies above them all.
    EXPECT_THAT(panels, ElementsAre(m_Panel, window, list, other, popup));
}

TEST_F(WidgetTest, AnchorsFollowTheScreenAndOtherWidgets) {
    auto corner = Add<UIWidget>("corner", {}, {20, 20});
    auto anchor = corner->GetNode()->AddComponent<UIAnchor>();
    anchor->m_Side = UISide::TOP_RIGHT;
    anchor->m_Offset = {-10, -10};
    auto back = Add<UIWidget>("back", {}, {1, 1});
    back->GetNode()->AddComponent<UIAnchor>()->m_Fill = {1, 0.5f};
    Frames();
    // The upper right corner of 320 by 240 is at (160, 120), and the offset takes 10 from both.
    ExpectNear(corner->GetNode()->LocalPosition(), {150, 110, 0});
    EXPECT_EQ(back->Width(), 320);
    EXPECT_EQ(back->Height(), 120);
    Screen::SetSize(960, 480);
    anchor->m_Container = back->GetNode();
    anchor->m_Side = UISide::BOTTOM;
    Frames(2);
    // The interface stays 240 units high, so a screen twice as wide as high has 480 units across.
    EXPECT_EQ(back->Width(), 480);
    // The container is 120 high around the middle. Its lower edge is at -60, and the offset of -10
    // leads to -70.
    ExpectNear(corner->GetNode()->LocalPosition(), {-10, -70, 0});
}

TEST_F(WidgetTest, ListsFollowTheFingerGoOnAndSpringBack) {
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 100, 100});
    m_Panel->SetClipSoftness({});
    auto view = m_Panel->GetNode()->AddComponent<UIScrollView>();
    // The upper edge is at -350 + 400 = 50, level with the window's. The list can therefore move
    // up by 800 - 100 = 700 and no further.
    auto content = Add<UIWidget>("content", {0, -350}, {80, 800});
    content->GetNode()->AddComponent<UIDragScrollView>();
    auto y = [&] { return m_Panel->GetNode()->LocalPosition().y; };
    Frames();
    Clock::SetFixedDelta(0.02f);
    Touch(TouchPhase::BEGAN, {0, -40});
    for (float way = -30; way < 40; way += 10)
        Touch(TouchPhase::MOVED, {0, way});
    // Seven moves of 10 each, from -40 to 30.
    EXPECT_NEAR(y(), 70, 1);
    EXPECT_NEAR(m_Panel->ClipOffset().y, -70, 1); // its window stays
    Touch(TouchPhase::ENDED, {0, 30});
    Frames(10);
    // The finger has left at 70, so whatever lies beyond that is momentum.
    EXPECT_GT(y(), 110);
    // Added only now, so that the log holds just the end of this fling.
    view->m_OnStoppedMoving.Add(MyAction<>([] { Log("stopped"); }));
    EXPECT_EQ(Frames(600), "stopped");
    EXPECT_LE(y(), 701);

    view->MoveRelative({0, -y() - 50}); // beyond its beginning
    Touch(TouchPhase::BEGAN, {0, 0});
    Touch(TouchPhase::ENDED, {0, 0});
    Frames(100);
    EXPECT_NEAR(y(), 0, 0.6f);
    view->MoveRelative({0, 200});
    // Takes effect at once, without a frame in between.
    view->ResetPosition();
    EXPECT_NEAR(y(), 0, 0.1f);
}

TEST_F(WidgetTest, AListThatTheMouseFlingsRestsOnItsLastVisibleRow) {
    constexpr int32_t ROWS = 12, HEIGHT = 20;
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 100, 100});
    m_Panel->SetClipSoftness({});
    m_Panel->GetNode()->AddComponent<UIScrollView>();
    auto grid = Node::Create("Rows", m_Panel->GetNode())->AddComponent<UIGrid>();
    // The first row's middle is half a row below the window's upper edge: 50 - 10 = 40.
    grid->GetNode()->SetLocalPosition({0, 50 - HEIGHT / 2, 0});
    grid->m_Arrangement = UIArrangement::VERTICAL;
    grid->m_CellHeight = HEIGHT;
    grid->m_HidesInactive = true;
    std::vector<UIWidget*> rows;
    for (int32_t i = 0; i < ROWS; ++i) {
        rows.push_back(Add<UIWidget>("row", {}, {80, HEIGHT}, grid->GetNode()));
        rows.back()->GetNode()->AddComponent<UIDragScrollView>();
        // Hides the rows 3, 7 and 11. The nine that are left are 180 high in a window of 100.
        rows.back()->GetNode()->SetActive(i % 4 != 3); // the last one, too
    }
    grid->Reposition();
    Frames();
    Clock::SetFixedDelta(0.02f);
    for (int32_t fling = 0; fling < 3; ++fling) {
        Input::OnMouseMove({320, 160});
        Input::OnMouseButton(0, true);
        // The button is released right after the last move, so the list leaves the mouse with
        // speed.
        for (float y = 160; y < 320; y += 40) {
            Input::OnMouseMove({320, y});
            Engine::RunFrame();
        }
        Input::OnMouseButton(0, false);
        Frames(300);
    }
    const auto low = [&](const UIWidget* row) {
        // Corner 0 is the lower left one, taken from world space back into the interface's units.
        return m_Root->WorldToLocal().Point(row->WorldCorners()[0]).y;
    };
    EXPECT_NEAR(low(rows[ROWS - 2]), -50, 1);
    // Row 9 is the only one between row 8 and row 10, the last visible, so row 8 ends two rows of
    // 20 higher.
    EXPECT_NEAR(low(rows[ROWS - 4]), -50 + 2 * HEIGHT, 1); // hidden ones leave no gap
}

TEST_F(WidgetTest, AFewChildrenMakeALongList) {
    m_Panel->SetClipping(UIClipping::SOFT_CLIP);
    m_Panel->SetBaseClipRegion({0, 0, 100, 60});
    auto view = m_Panel->GetNode()->AddComponent<UIScrollView>();
    auto list = Node::Create("List", m_Panel->GetNode())->AddComponent<UIWrapContent>();
    std::vector<std::string> shown(5);
    list->m_ItemSize = 20;
    list->m_MaxIndex = 30;
    list->m_OnInitializeItem = [&](Node* node, int32_t index) {
        // The child's name is its number, so shown[k] holds the entry that child k presents.
        shown[size_t(std::stoi(node->Name()))] = std::to_string(index);
    };
    for (int32_t i = 0; i < 5; ++i)
        Add<UIWidget>(std::to_string(i).c_str(), {}, {100, 20}, list->GetNode());
    Frames();
    EXPECT_THAT(shown, ElementsAre("0", "1", "2", "3", "4"));
    view->MoveRelative({0, 100});
    Frames();
    // The move of 100 is five entries. Children leaving at the top return five entries further on,
    // so child k only ever shows entries with the remainder k when divided by five: 0, 1 and 2 go
    // to 5, 6 and 7.
    EXPECT_THAT(shown, ElementsAre("5", "6", "7", "3", "4"));
    view->MoveRelative({0, 4000}); // ends with the last entry
    Frames();
    // m_MaxIndex itself is still an entry. The last five are 26 to 30, and 30 falls to child 0.
    EXPECT_THAT(shown, ElementsAre("30", "26", "27", "28", "29"));
}

TEST_F(WidgetTest, SpritesFollowOneAnother) {
    auto sprite = AddSprite("Frame", {40, 20}, UIPictureType::SIMPLE);
    auto animation = sprite->GetNode()->AddComponent<UISpriteAnimation>();
    animation->m_FramesPerSecond = 10; // one each frame
    std::string names;
    for (int32_t i = 0; i < 5; ++i) {
        Frames();
        // Dot and Frame differ in their first letter, which is enough to tell them apart.
        names += sprite->SpriteName()[0];
        // Looping ends after the third frame, on Dot. The fourth moves on to Frame, the last
        // sprite, and there the animation stays and stops.
        animation->m_IsLoop = i < 2;
    }
    EXPECT_EQ(names, "DFDFF");
    EXPECT_FALSE(animation->IsPlaying());
}

TEST_F(WidgetTest, InputsTakeWhatIsTyped) {
    auto label = AddLabel("", {100, 20}, UIOverflow::CLAMP_CONTENT);
    auto input = label->GetNode()->AddComponent<UIInput>();
    input->m_Label = label;
    input->m_DefaultText = "Name";
    input->m_CharacterLimit = 6;
    input->m_OnSubmit.Add(MyAction<>([=] { Log("submit " + input->Value()); }));
    Input::OnText("x"); // nobody listens
    Frames(2);
    EXPECT_EQ(label->GetText(), "Name");
    input->m_DefaultText = "名字"; // the language has changed
    // Setting the empty value again makes the label take over the new default text.
    input->SetValue("");
    EXPECT_EQ(label->GetText(), "名字");
    Tap({0, 0});
    EXPECT_TRUE(Input::IsTyping());
    // The key goes down and up before a single frame runs, and even so short a press must count.
    // Returns what that frame logged.
    auto press = [&](KeyCode key) {
        Input::OnKey(key, true);
        Input::OnKey(key, false);
        return Frames();
    };
    Input::OnText("[-]bär");
    Frames();
    // What is typed is shown as it is, even where it looks like a colour code.
    EXPECT_EQ(label->GetText(), "[-]bär");
    press(KeyCode::LEFT);
    // The caret stands before the r, so this removes the whole ä, although it is two bytes in
    // UTF-8.
    press(KeyCode::BACKSPACE);
    press(KeyCode::HOME);
    press(KeyCode::DELETE);
    // HOME and DELETE have taken the bracket, which leaves the four letters of -]br. The limit of
    // 6 has room for two more, so A and B go in at the front and the rest is dropped.
    Input::OnText("ABCD");
    Frames();
    EXPECT_EQ(input->Value(), "AB-]br");
    EXPECT_EQ(press(KeyCode::RETURN), "submit AB-]br");
    EXPECT_FALSE(Input::IsTyping());
    Input::OnText("x");
    Frames();
    EXPECT_EQ(input->Value(), "AB-]br");

    // The key that ends it does nothing else, however long it is held.
    Tap({0, 0});
    // In the first round the key ends the typing, and its release is kept from everyone else. In
    // the second nobody is typing, so the same key is heard.
    for (const bool isHeard : {false, true}) {
        Input::OnKey(KeyCode::ESCAPE, true);
        Frames(3);
        EXPECT_FALSE(Input::IsTyping());
        Input::OnKey(KeyCode::ESCAPE, false);
        Frames();
        EXPECT_EQ(Input::GetKeyUp(KeyCode::ESCAPE), isHeard);
    }

    // Its panel closes while he writes.
    Tap({0, 0});
    label->GetNode()->SetActive(false);
    EXPECT_FALSE(Input::IsTyping());
    label->GetNode()->SetActive(true);
    // Hiding the input has ended the typing already, so this press has nothing to end and is heard
    // at once.
    press(KeyCode::ESCAPE);
    EXPECT_TRUE(Input::GetKeyUp(KeyCode::ESCAPE));
}

TEST_F(WidgetTest, TheFirstLetterTakesAProposalsPlace) {
    auto label = AddLabel("", {100, 20}, UIOverflow::CLAMP_CONTENT);
    auto input = label->GetNode()->AddComponent<UIInput>();
    input->m_Label = label;
    for (const bool isEdited : {false, true}) {
        // Replaces the Mi that the first round has left, so both rounds begin with the same text.
        input->Propose("Shy Rhino");
        Frames(2);
        EXPECT_EQ(input->Value(), "Shy Rhino");
        input->SetSelected(true);
        // A proposal gives way as a whole only to a letter typed first. Deleting something accepts
        // it, and the letters then follow what is left, Shy Rhin.
        if (isEdited) {
            Input::OnKey(KeyCode::BACKSPACE, true);
            Input::OnKey(KeyCode::BACKSPACE, false);
            Frames();
        }
        Input::OnText("M");
        Frames();
        Input::OnText("i");
        Frames();
        EXPECT_EQ(input->Value(), isEdited ? "Shy RhinMi" : "Mi");
        input->SetSelected(false);
    }
}

TEST_F(WidgetTest, LongInputsShowTheirBeginningUntilOneWrites) {
    auto label = AddLabel("", {100, 20}, UIOverflow::CLAMP_CONTENT);
    auto input = label->GetNode()->AddComponent<UIInput>();
    input->m_Label = label;
    const std::string text = "abcdefghijklmnopqrstuvwxyzabcdefghijklmnopqrstuvwxyz";
    input->SetValue(text);
    Frames();
    const std::string begin = label->GetText();
    EXPECT_GT(begin.size(), 3u);
    EXPECT_LT(begin.size(), 30u);
    EXPECT_TRUE(text.starts_with(begin));
    input->SetSelected(true);
    // Selected, it shows the end of the text, where the caret is, and does so without waiting for
    // a frame.
    EXPECT_TRUE(text.ends_with(label->GetText()));
    EXPECT_EQ(label->LineCount(), 1);
    // Removes 49 of the 52 letters. The bound comes from the constant text, not from the input's
    // shrinking value.
    for (size_t i = 0; i < text.size() - 3; ++i) { // what is left has room again
        Input::OnKey(KeyCode::BACKSPACE, true);
        Input::OnKey(KeyCode::BACKSPACE, false);
        Frames();
    }
    EXPECT_EQ(label->GetText(), "abc");
    input->SetValue(text);
    input->SetSelected(false);
    EXPECT_EQ(label->GetText(), begin);
}

TEST_F(WidgetTest, PopupListsOfferTheirItems) {
    auto label = AddLabel("", {100, 20}, UIOverflow::SHRINK_CONTENT);
    auto list = label->GetNode()->AddComponent<UIPopupList>();
    list->m_Label = label;
    list->m_Items = {"Bear", "Wolf", "Raven"};
    list->m_ItemHeight = 20;
    list->m_Padding = 0;
    list->m_OnChange.Add(MyAction<>([=] { Log(list->Value()); }));
    Frames();
    EXPECT_EQ(label->GetText(), "Bear");
    Tap({0, 0});
    Frames();
    ASSERT_TRUE(list->IsOpen());
    // The label ends at -10, so the items of 20 units below it have their middles at -20, -40 and
    // -60.
    Tap({0, -40}); // the second of three below
    EXPECT_EQ(Take(), "Wolf");
    EXPECT_EQ(label->GetText(), "Wolf");
    EXPECT_FALSE(list->IsOpen());
    Tap({0, 0});
    // Closes the list without choosing anything.
    Tap({140, 0}); // beside it
    EXPECT_FALSE(list->IsOpen());
    EXPECT_EQ(m_Errors.Take(), "");
}

} // namespace
} // namespace client
