/*
 * Tests the helpers that bind copies of templates to a parent, fit pictures into a box, carry
 * places between scene, screen and interface, and put player icons where sprites are. UtilsUITest
 * builds small node trees and compares their depths, sizes and places. UtilsIconTest works through
 * a component that writes the calls it gets to the log, so an expected string also fixes their
 * order: depth, size, then init. Static state, such as the current touch and the camera host, is
 * put back before a test ends.
 */
#include "engine/platform/screen.h"
#include "engine/render/scene_cameras.h"
#include "engine/scene_fixture.h"
#include "ui/framework/utils_player_icon.h"
#include "ui/panels_fixture.h"
#include "ui/toolkit/ui_touch_camera.h"
#include "ui/toolkit/utils_widgets.h"

namespace client {

// Records what it is told.
class TestPlayerIcon : public PlayerIcon {
    CLIENT_COMPONENT(TestPlayerIcon, PlayerIcon)
public:
    void Init(bool useSprite, const std::string& url, int32_t bgId, bool fitTexture) override {
        SceneTest::Log(Text::Format("init {0} {1} {2} {3}", useSprite, url, bgId, fitTexture));
    }
    // The third argument is left out of the record, so no expectation here depends on it.
    void UpdateSize(int32_t width, int32_t height, bool, float scale) override {
        SceneTest::Log(Text::Format("size {0} {1} {2}", width, height, scale));
    }
    void UpdateDepth(int32_t depth) override { SceneTest::Log(Text::Format("depth {0}", depth)); }
    void UpdateIconFrame(int32_t id, bool forceChange) override {
        SceneTest::Log(Text::Format("frame {0} {1}", id, forceChange));
    }
};
CLIENT_COMPONENT_FIELDS(TestPlayerIcon)

namespace Utils {

namespace {

class UtilsUITest : public SceneTest {
protected:
    static Node* AddWidget(Node* parent, int32_t depth) {
        Node* node = Node::Create("widget", parent);
        node->AddComponent<UIWidget>()->SetDepth(depth);
        return node;
    }
    // Inactive nodes count too, and a node's own widget comes before those of its children.
    static std::string Depths(const Node* node) {
        std::string depths;
        for (UIWidget* widget : node->GetComponentsBelow<UIWidget>(true))
            depths += std::to_string(widget->Depth()) + " ";
        return depths;
    }
};

TEST_F(UtilsUITest, CopiesOfTemplatesLieAboveThem) {
    Node* parent = Node::Create("parent");
    Node* original = AddWidget(nullptr, 5);
    // Away from the origin, so that the copy's zero place below shows that binding resets it.
    original->SetPosition({1, 1, 1});
    AddWidget(original, 7)->SetActive(false);
    AddWidget(original, 6);

    // The offset is added to the depth of each widget, the hidden one included: 5, 7, 6 become 15,
    // 17, 16, while the template keeps its own.
    Node* copy = BindObjToParent(original, parent, "copy", 10);
    EXPECT_EQ(parent->Find("copy"), copy);
    EXPECT_EQ(copy->LocalPosition(), Vector3());
    EXPECT_EQ(Depths(copy), "15 17 16 ");
    EXPECT_EQ(Depths(original), "5 7 6 ");
    copy = BindObjToParent(original, parent);
    EXPECT_EQ(copy->Name(), "widget(Clone)");
    EXPECT_EQ(Depths(copy), "5 7 6 ");

    AddWidget(copy, 1); // no longer as many as in the template
    // Four widgets no longer pair up with the template's three, so only the root's depth is set,
    // to 5 + 1 = 6, and the others stay at 7, 6 and 1.
    ResetBindDepth(original, copy, 1);
    EXPECT_EQ(Depths(copy), "6 7 6 1 ");

    Node* plain = Node::Create("plain");
    AddWidget(plain, 3);
    // The root has no widget of its own here, so the offset of 4 is not applied and the child
    // stays at 3.
    EXPECT_EQ(Depths(BindObjToParent(plain, parent, {}, 4)), "3 ");
    EXPECT_EQ(BindObjToParent(original, nullptr), nullptr);
    EXPECT_EQ(BindObjToParent(nullptr, parent), nullptr);
}

TEST_F(UtilsUITest, PicturesKeepTheirProportions) {
    struct Case {
        int32_t width, height, texWidth, texHeight;
        float least; // 0 without fitting
        int32_t shownWidth, shownHeight;
    };
    // One widget serves all cases in turn. The last case relies on that: a texture of 0 by 0
    // leaves the 30 by 90 of the case before it.
    UITexture* widget = Node::Create("texture")->AddComponent<UITexture>();
    for (const Case& c : {
             // Only the first entry names its type, and the list's element type is deduced from
             // it. With fitting, 20 by 10 grows three times to 60 by 30, since both sides are
             // below 60, but 50 by 80 stays, since one side is above it. Without fitting, the
             // picture fills the box as far as its proportions allow: 10 by 30 in 100 by 90
             // becomes 30 by 90.
             Case{100, 100, 50, 80, 40.9f, 50, 80},
             {100, 100, 50, 80, 60, 50, 80},
             {100, 100, 20, 10, 60, 60, 30},
             {100, 100, 200, 100, 60, 100, 50},
             {100, 100, 200, 100, 0, 100, 50},
             {100, 100, 20, 10, 0, 100, 50},
             {100, 90, 10, 30, 0, 30, 90},
             {100, 90, 0, 0, 0, 30, 90}, // stays
         }) {
        UpdateTextureSize(*widget, c.width, c.height, c.texWidth, c.texHeight, c.least > 0,
                          {c.least, c.least});
        EXPECT_EQ(widget->Width(), c.shownWidth) << c.texWidth << " " << c.least;
        EXPECT_EQ(widget->Height(), c.shownHeight) << c.texWidth << " " << c.least;
    }
}

TEST_F(UtilsUITest, PlacesCrossBetweenSceneScreenAndInterface) {
    // Registers itself as the host for as long as it lives, so no pointer to it is left behind
    // when the test ends.
    struct Cameras : SceneCameras {
        Cameras() { SetHost(this); }
        ~Cameras() override { SetHost(nullptr); }
        Camera* MainCamera() override { return m_Camera; }
        Node* MainCameraTransform() override { return nullptr; }
        Camera* m_Camera = nullptr;
    };
    Screen::SetSize(200, 100);
    Node* panel = Node::Create("panel");
    panel->SetPosition({10, 0, 0});
    panel->SetLocalScale({2, 2, 2});
    // The result is zero as long as a link is missing: first the interface's camera, then the
    // host, then the host's camera.
    EXPECT_EQ(WorldPosToUIPos({1, 2, 3}), Vector3());

    Node* ui = Node::Create("ui");
    Camera* uiCamera = ui->AddComponent<Camera>();
    ui->AddComponent<UITouchCamera>();
    uiCamera->m_IsOrthographic = true;
    uiCamera->m_OrthographicSize = 1;
    uiCamera->m_NearDistance = 0;
    EXPECT_EQ(WorldPosToUIPos({1, 2, 3}), Vector3());
    Cameras cameras;
    EXPECT_EQ(WorldPosToUIPos({1, 2, 3}), Vector3());
    cameras.m_Camera = Node::Create("scene")->AddComponent<Camera>();
    cameras.m_Camera->m_FieldOfView = 90;
    // At distance 4 a view of 90 degrees reaches 4 up and, on a screen twice as wide as high, 8
    // sideways. So (4, -2) lies at half of each reach, and the interface's camera, which reaches 2
    // by 1, has that at (1, -0.5).
    Vector3 place = WorldPosToUIPos({4, -2, 4});
    EXPECT_NEAR(place.x, 1, 1e-4f);
    EXPECT_NEAR(place.y, -0.5f, 1e-4f);
    EXPECT_NEAR(place.z, 4, 1e-3f);

    EXPECT_EQ(GetTouchPosInverseToTransPos(panel), Vector3());
    UITouchCamera::s_CurrentTouch = Touch{0, TouchPhase::BEGAN, {150, 100}, {}};
    place = GetTouchPosInverseToTransPos(panel); // the touch is at (1, 1)
    // The panel's own space puts the touch at (1 - 10) / 2 = -4.5, and the panel's place of 10 is
    // added to that.
    EXPECT_NEAR(place.x, -4.5f + 10, 1e-4f);
    EXPECT_NEAR(place.y, 0.5f, 1e-4f);
    ui->SetActive(false);
    EXPECT_EQ(GetTouchPosInverseToTransPos(panel), Vector3());
    UITouchCamera::s_CurrentTouch.reset();
}

using UtilsIconTest = PanelsTest;

TEST_F(UtilsIconTest, IconsTakeTheSpritesPlace) {
    UISprite* sprite = Node::Create("head")->AddComponent<UISprite>();
    sprite->SetWidth(80);
    sprite->SetHeight(90);
    sprite->SetDepth(4);
    ReplacePlayerIconFromUISprite(nullptr, 2, 0, "http", 7, true, false);
    ReplacePlayerIconFromUISprite(sprite, 2, 0, "http", 7, true, true); // its template is missing yet
    // Arrives while the icon is still waiting for its template, and replaces the 7 given above:
    // the init that follows says 8.
    UpdatePlayerIconFrame(sprite, 8);
    EXPECT_TRUE(sprite->IsEnabled());
    AddPanel(UIDefine::PlayerIconItem, "    [TestPlayerIcon]\n");
    EXPECT_EQ(Frames(12), // a second later it is tried again
              "depth 4 size 80 90 1 init False http 8 True");
    EXPECT_FALSE(sprite->IsEnabled());
    EXPECT_THAT(m_Errors.Take(), testing::HasSubstr("load player icon res is null"));

    sprite->GetNode()->SetActive(false); // the icon that is there serves also while hidden
    ReplacePlayerIconFromUISprite(sprite, 2, 0, "http2", 9, true, false);
    EXPECT_EQ(Take(), "depth 4 size 80 90 1 init False http2 9 False");
    UpdatePlayerIconFrame(sprite, 3);
    EXPECT_EQ(Take(), "frame 3 False");

    // Goes straight to init, without depth or size. The values 5 and -1 give True where 2 and 0
    // gave False.
    UpdatePlayerIcon(sprite->GetNode()->GetComponentBelow<PlayerIcon>(true), 5, -1, "name", 2, true, false);
    EXPECT_EQ(Take(), "init True name 2 False");
    UpdatePlayerIcon(nullptr, 2, 0, "", 0, true, false);
}

} // namespace

} // namespace Utils

} // namespace client
