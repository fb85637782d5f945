/*
 * Drives a camera controller through its public calls, lets frames run and checks where the camera
 * stands, which mode holds and whether a fade is at work. The fixture puts the camera's node under
 * a root that carries the controller, so the tests read positions from the controller and fades
 * from the camera's node. Since a frame has a fixed length, the frame counts are chosen to fall
 * before or after the end of a glide or a fade. The shake is tested apart from the controller and
 * stepped by hand.
 */
#include "show/camera/camera_controller.h"

#include "engine/assets_fixture.h"
#include "support/source_data.h"
#include "support/table_rows.h"

namespace client {

CLIENT_COMPONENT_FIELDS(RoutineHost)

namespace {

// A camera without a battle; a frame is a tenth of a second.
class CameraTest : public PackedAssetsTest {
protected:
    CameraTest() {
        AddBundle({{"Shader/Unlit/ColorChange.shader",
                    ReadFile(SourceData() / "Shader/Unlit/ColorChange.shader")}});
        Node* eye = Node::Create("Camera");
        auto* camera = eye->AddComponent<Camera>();
        Node* root = Node::Create("CameraRoot");
        eye->SetParent(root);
        m_Controller = root->AddComponent<CameraController>();
        m_Controller->Init(camera);
    }
    void Follow(const Vector3& place, float moveTime = 0) {
        // With no battle there is nobody to follow, so the place to look at is given by hand.
        m_Controller->SetFakeFocusPos(place);
        CameraModeChange change(CameraModeType::TYPE_FOLLOW_DRAG);
        change.ModeChangeMoveTime = moveTime;
        m_Controller->ChangeCameraModeType(change);
    }

    CameraController* m_Controller;
};

TEST_F(CameraTest, GlidesToItsDistanceAndGoesOnFromWhereItStands) {
    Follow({10, 0, 0});
    m_Controller->DoCameraZoom({0, 10, -10}, 0.5f, CameraZoomCtrlType::TYPE_SCENE, false, 0);
    // Six frames are 0.6 s, past the glide's 0.5 s. The camera then stands at focus plus distance:
    // 10 + 0, 0 + 10, 0 - 10. The focus itself is expected one unit above the ground.
    Frames(6);
    ExpectNear(m_Controller->GetCameraPos(), {10, 10, -10});
    ExpectNear(m_Controller->CurFocusPos(), {10, 1, 0});

    m_Controller->DoCameraZoom({0, 20, -20}, 0.5f, CameraZoomCtrlType::TYPE_SCENE, false, 0);
    // Only 0.2 s of the 0.5 s have gone, so the height must lie between the two distances. The
    // bounds leave the curve of the glide open.
    Frames(2);
    const float height = m_Controller->GetCameraPos().y;
    EXPECT_GT(height, 10);
    EXPECT_LT(height, 20);
    // Choosing the mode again in mid-glide must not lose the distance wished for. After six more
    // frames the camera has to be at the second one.
    Follow({10, 0, 0});
    Frames(6);
    ExpectNear(m_Controller->GetCameraPos(), {10, 20, -20});
}

TEST_F(CameraTest, TheFarthestWishCounts) {
    Follow({});
    m_Controller->DoCameraZoom({0, 10, -10}, 0, CameraZoomCtrlType::TYPE_MERCOUNT, false, 0);
    // Each control type keeps a wish of its own. The nearer one of TYPE_SCENE doesn't replace the
    // farther one of TYPE_MERCOUNT, but at 20 it exceeds the 10 and wins.
    m_Controller->DoCameraZoom({0, 5, -5}, 0, CameraZoomCtrlType::TYPE_SCENE, false, 0);
    Frames(2);
    ExpectNear(m_Controller->GetCameraPos(), {0, 10, -10});
    m_Controller->DoCameraZoom({0, 20, -20}, 0, CameraZoomCtrlType::TYPE_SCENE, false, 0);
    Frames(2);
    ExpectNear(m_Controller->GetCameraPos(), {0, 20, -20});
}

TEST_F(CameraTest, ADarkeningChangesTheModeAtItsEndAndIsGoneWhenThePictureIsBack) {
    Node* eye = m_Controller->MainCameraTransform();
    Frames(2);
    EXPECT_EQ(eye->GetComponent<CameraFade>(), nullptr);
    CameraModeChange change(CameraModeType::TYPE_FOLLOW_DRAG);
    change.FadeinTime = 0.3f;
    // After 0.3 s the old mode must still hold, after 0.7 s the new one. After 1.3 s both times,
    // 0.5 s and 0.3 s, are over and the fade component must be gone.
    m_Controller->ChangeCameraModeType(change, 0.5f);
    Frames(3);
    EXPECT_EQ(m_Controller->CurCameraModeType(), CameraModeType::TYPE_FOLLOW_PLAYER);
    Frames(4);
    EXPECT_EQ(m_Controller->CurCameraModeType(), CameraModeType::TYPE_FOLLOW_DRAG);
    Frames(6);
    EXPECT_EQ(eye->GetComponent<CameraFade>(), nullptr);
}

TEST_F(CameraTest, APlainChangeOfModeLeavesAFadeInItsFrameAlone) {
    Node* eye = m_Controller->MainCameraTransform();
    const auto isFading = [&] {
        Frames(2);
        return eye->GetComponent<CameraFade>() != nullptr;
    };
    // Both orders within one frame are tried. The second round goes back to the first mode, so
    // that it is a real change too.
    for (const bool isBefore : {true, false}) {
        Frames(2);
        ASSERT_FALSE(isFading());
        if (isBefore)
            m_Controller->BeginFadein(0, 0.5f);
        m_Controller->ChangeCameraModeType(CameraModeChange(isBefore ? CameraModeType::TYPE_FOLLOW_DRAG
                                                                     : CameraModeType::TYPE_FOLLOW_PLAYER));
        if (!isBefore)
            m_Controller->BeginFadein(0, 0.5f);
        EXPECT_TRUE(isFading()) << isBefore;
        // With the two frames of isFading this makes 0.8 s, more than the fade's 0.5 s, so the
        // next round starts without one.
        Frames(6);
    }
}

TEST_F(CameraTest, AShakeDiesOut) {
    SetTableRows(
        "CameraShake",
        {{{"Id", "1"}, {"Duration", "200"}, {"FadeOut", "200"}, {"SpeedX", "40"}, {"IntensionX", "1"}}});
    CameraShake shake;
    shake.Open(1);
    float farthest = 0;
    for (int32_t i = 0; i < 30; ++i) {
        Engine::RunFrame(); // the clocks move on
        shake.Step(0.01f);
        farthest = std::max(farthest, std::abs(shake.Offset().x));
    }
    // The lower bound fails a shake that hardly moves; the upper one is the row's IntensionX.
    EXPECT_GT(farthest, 0.3f);
    EXPECT_LE(farthest, 1);
    // The steps now add up to 0.5 s, more than Duration and FadeOut one after the other, 200 ms
    // each.
    shake.Step(0.2f);
    ExpectNear(shake.Offset(), {});
    // There is no row 99, so opening it must leave the camera still.
    shake.Open(99);
    shake.Step(0.01f);
    ExpectNear(shake.Offset(), {});
}

} // namespace
} // namespace client
