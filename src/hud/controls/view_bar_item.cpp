/*
 * Lets the player look around with a stick while a campsite is set up, and move the camera's focus
 * by dragging the screen. Campsite, death and combat events open and close the stick. Beginning
 * and ending a move switch the camera's mode, while Update places the focus from the knob on each
 * pass.
 */
#include "hud/controls/view_bar_item.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/settings/global_config.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(ViewBarItem)
CLIENT_COMPONENT_FIELDS(CameraDragModify)

void ViewBarItem::Listen() {
    m_Listening.To<&ViewBarItem::Open>(CCEventDefine::UI_BattleEvent_StartBuildingCampsite, this);
    m_Listening.To<&ViewBarItem::Close>(CCEventDefine::UI_BattleEvent_EndCampsite, this);
    m_Listening.To<&ViewBarItem::Close>(CCEventDefine::UI_MainPlayerDie, this);
    m_Listening.To<&ViewBarItem::Close>(CCEventDefine::UI_CombatOver, this);
}

void ViewBarItem::Start() {
    // The base is started before the node is switched off, so the stick is set up but hidden until
    // a camp begins.
    JoyStickBarBase::Start();
    GetNode()->SetActive(false);
}

// Aiming ends every camp, also where there is none: a stick that nobody holds leaves the camera to the aim.
void ViewBarItem::Close() {
    if (IsHeld())
        ReleaseJoyStick();
    GetNode()->SetActive(false);
}

void ViewBarItem::SendJoyStickDirection(JoyStickMoveStatus status) {
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (camera == nullptr || player == nullptr)
        return;
    if (status == JoyStickMoveStatus::BEGIN_MOVE) {
        // The focus is put on the player before the mode changes, so the drag starts from him and
        // not from an older focus.
        camera->SetFakeFocusPos(player->Position().vec3());
        ChangeCameraMode(CameraModeType::TYPE_FOLLOW_DRAG);
    } else if (status == JoyStickMoveStatus::END_MOVE) {
        ChangeCameraMode(CameraModeType::TYPE_FOLLOW_PLAYER);
    }
}

void ViewBarItem::Update() {
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (camera == nullptr || player == nullptr)
        return;
    const Vector3 knob = IsHeld() ? CurMovePos() : Vector3();
    const Vector3 way = camera->CameraQuaternion() * Vector3{knob.x, 0, knob.y} * GlobalConfig::ViewRatio();
    // Counted from the player each time, not added up: the view goes along with him, and a free
    // knob puts it back on him. A knob at (10, 20) with a ratio of 0.1 gives (1, 0, 2) before the
    // camera's turn.
    camera->SetFakeFocusPos(player->Position().vec3() + way);
}

// Moves the focus against the finger, so the ground seems to go with it: 10 to the right at a
// scale of 0.05 moves it by -0.5.
void CameraDragModify::OnDrag(Vector2 delta) {
    if (CameraController* camera = SceneShowManager::Instance().GetCameraController())
        camera->MoveFakeFocus(
            {-delta.x * GlobalConfig::ScreenDragScaleX(), 0, -delta.y * GlobalConfig::ScreenDragScaleY()});
}

} // namespace client
