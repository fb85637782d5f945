/*
 * Checks the stage that shows a model inside a panel: two corner nodes give the camera's viewport,
 * the model hangs under a mount that turns by itself, and a drag turns it by hand. The stage is
 * shared, so the test releases it at the end.
 */
#include "show/scene/showcase.h"

#include "engine/animation/animation_player.h"
#include "show/scene/scene_show_manager.h"
#include "support/panel_screen.h"

namespace client {
namespace {

TEST(ShowcaseTest, AModelTurnsBetweenTwoCornersOfAPanel) {
    PanelScreen screen(1280, 720);
    Node* panel = UIManager::Instance()->GetNode()->Find("BaseUIRoot");
    Node* topLeft = Node::Create("TopLeft", panel);
    topLeft->SetLocalPosition({-320, 180, 0});
    Node* bottomRight = Node::Create("BottomRight", panel);
    bottomRight->SetLocalPosition({0, -180, 0});

    SceneShowManager& stage = SceneShowManager::Instance();
    stage.SetFakeObjRootPos(topLeft, bottomRight);
    Node* mount = stage.FakeObjTrans();
    ASSERT_NE(mount, nullptr);
    ResourceManager::NewObject("Tribe/Hunter", AssetType::MODEL)->SetParent(mount, false);
    // Hanging a model on the mount shows nothing yet; ShowFakeObj does that.
    EXPECT_FALSE(mount->IsActive());
    stage.ShowFakeObj();
    screen.Run(3);
    const Node* camera = stage.FakeCamera();
    // The corners lie at -320 and 0 across and at 180 and -180 in height. From the lower left of
    // 1280 x 720 that is 320/1280 and 180/720, with a size of 320/1280 and 360/720.
    const Vector4 view = camera->GetComponent<Camera>()->m_Viewport;
    EXPECT_NEAR(view.x, 0.25f, 0.001f);
    EXPECT_NEAR(view.y, 0.25f, 0.001f);
    EXPECT_NEAR(view.z, 0.25f, 0.001f);
    EXPECT_NEAR(view.w, 0.5f, 0.001f);
    EXPECT_EQ(mount->Child(0)->Layer(), mount->Layer());
    const float turn = mount->LocalEuler().y;
    screen.Keep("Showcase");

    const float far = camera->LocalPosition().z;
    stage.SetFakeCamera(14);
    stage.SetFakeCamera(3);
    screen.Run(30);
    EXPECT_GT(camera->LocalPosition().z, far + 1);
    screen.Run(90);
    EXPECT_NE(mount->LocalEuler().y, turn);
    const float before = mount->LocalEuler().y;
    // A drag of 100 turns the model by 50 degrees the other way, half a degree for each unit.
    panel->AddComponent<ShowcaseHandle>()->OnDrag({100, 0}); // and it stays there for a while
    screen.Run(2);
    EXPECT_NEAR(mount->LocalEuler().y, before - 50, 1);
    // Setting the corners anew also clears the model that was on the mount.
    stage.SetFakeObjRootPos(topLeft, bottomRight);
    screen.Run(1);
    EXPECT_EQ(mount->ChildCount(), 0);
    stage.ReleaseFakeObjRoot();
}

} // namespace
} // namespace client
