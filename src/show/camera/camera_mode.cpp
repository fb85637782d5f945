/*
 * Places the camera at a followed point plus an offset and turns it towards a focus near that
 * point. Init comes first, then Step and OnCameraUpdate frame by frame; there a mode picks its
 * point and passes it to UpdateCameraFollowPos, except for the clip's mode, which leaves the
 * camera to the animation. OnCameraMove only sets goals for the glides, which Step moves and the
 * next placing reads.
 */
#include "show/camera/camera_mode.h"

#include "battle/flow/combat_util.h"
#include "config/running_scene.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_camera.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "engine/render/light.h"
#include "show/camera/camera_controller.h"

#include <algorithm>
#include <cmath>

namespace client {

// The scene's two angles are taken from each other: 135 and 45 give a turn of 90 degrees. Without
// a row there is no turn.
float SceneCameraAngle() {
    const Tab_SceneClass* row = TableManager::GetSceneClassByID(RunningScene::Current().SceneId, 0);
    return row ? static_cast<float>(row->BlueTeamPointAngle - row->MapTextureAngle) : 0;
}

Quaternion SceneCameraTurn() {
    return Quaternion::FromAxis(AXIS_Y, SceneCameraAngle());
}

void CameraMode_Base::Init(CameraController* controller, Node* mainCameraTransform,
                           const CameraMode_Base* lastCameraMode, float modeChangeMoveTime, int32_t animId) {
    // The glides are copied as they stand, so a zoom under way goes on. Only without a former mode
    // does the camera start from the table's entry offset.
    if (lastCameraMode != nullptr) {
        m_CameraOffset = lastCameraMode->m_CameraOffset;
        m_LookAtOffsetZ = lastCameraMode->m_LookAtOffsetZ;
        m_LastLookAtZ = lastCameraMode->m_LastLookAtZ;
        m_CurFocusPos = lastCameraMode->m_CurFocusPos;
    } else if (const Tab_CopySceneCamera* row = CameraController::CopySceneCamera()) {
        const Vector3 enter{static_cast<float>(row->CameraEnterPosX),
                            static_cast<float>(row->CameraEnterPosY),
                            static_cast<float>(row->CameraEnterPosZ)};
        m_CameraOffset = Glide(SceneCameraTurn() * enter);
    }
    m_Controller = controller;
    m_MainCameraTransform = mainCameraTransform;
    m_ModeChangeMoveTime = modeChangeMoveTime;
    m_StartChangeMoveTime = Clock::Time();
    // Comes last, for the modes place the camera or start a clip in it and need the fields above.
    OnCameraStart(animId);
}

void CameraMode_Base::OnCameraMove(const Vector3& originTargetOffset, float moveTime,
                                   CameraZoomCtrlType zoomCtrlType, bool isOnlyControlledByCurType,
                                   float lookAtZ) {
    if (!m_MainCameraTransform)
        return;
    Vector3 offset = originTargetOffset;
    // A shared zoom is weighed against the other types' wishes, and a lookAtZ of 0 or less repeats
    // the last shared one. An exclusive zoom is noted in neither place, so the next shared zoom
    // takes no account of it.
    if (!isOnlyControlledByCurType) {
        offset = m_Controller->GetMaxInputCameraOffset(zoomCtrlType, offset);
        if (lookAtZ <= 0)
            lookAtZ = m_LastLookAtZ;
        m_LastLookAtZ = lookAtZ;
    }
    m_CameraOffset.MoveTo(SceneCameraTurn() * offset, moveTime);
    m_LookAtOffsetZ.MoveTo(lookAtZ, moveTime);
}

void CameraMode_Base::Step(float seconds) {
    m_Shake.Step(seconds);
    m_CameraOffset.Step(seconds);
    m_LookAtOffsetZ.Step(seconds);
}

void CameraMode_Base::UpdateCameraFollowPos(const Vector3& targetPos) {
    Node* camera = m_MainCameraTransform;
    if (camera == nullptr)
        return;
    m_FollowedPos = targetPos;
    // With a move time of 2, the share is 0.5 of the rest at 1 second, 0.75 at 1.5 and 1 from 2
    // on. At 0 elapsed it is 0, so a move time of 0 is never divided by.
    const float elapsed = Clock::Time() - m_StartChangeMoveTime;
    // The share of what is left, so that it arrives whatever the followed point does meanwhile.
    const float share = elapsed > m_ModeChangeMoveTime ? 1 : elapsed > 0 ? elapsed / m_ModeChangeMoveTime : 0;

    camera->SetPosition(Lerp(camera->Position(), targetPos + m_CameraOffset.Value(), share));
    m_IsFocused = true;
    const Vector3 ahead = SceneCameraTurn() * Vector3{0, 0, m_LookAtOffsetZ.Value()};
    m_CurFocusPos = Lerp(m_CurFocusPos, Vector3{targetPos.x, CENTER_OFFSET_Y, targetPos.z} + ahead, share);
    camera->LookAt(m_CurFocusPos);
    // The shake comes after LookAt, so it shifts the camera without turning it. The local rotation
    // lays it along the camera's own axes.
    camera->SetLocalPosition(camera->LocalPosition() + camera->LocalRotation() * m_Shake.Offset());
    if (GlobalConfig::OpenCameraDistanceFog())
        UpdateFog();
}

void CameraMode_Base::UpdateFog() {
    Environment* environment = Environment::Active();
    if (environment == nullptr)
        return;
    const Vector3 way = m_MainCameraTransform->Position() - m_CurFocusPos;
    const float distance = Dot(way, way); // the settings hold squares, too
    // Measured from the last distance applied, not the last frame's, so slow moves add up until
    // they count.
    if (std::abs(distance - m_LastFogCameraDistance) < GlobalConfig::CameraDistancePrecision())
        return;
    m_LastFogCameraDistance = distance;
    const float range = GlobalConfig::CameraMaxDistance() - GlobalConfig::CameraMinDistance();
    const float share = range != 0 ? (distance - GlobalConfig::CameraMinDistance()) / range : 0;
    // With squares of 100 and 300, a distance of 200 gives a share of 0.5, and limits of 20 and 40
    // give 30. Nearer than 100 it stays at 20; beyond 300 it goes on, 400 giving 50.
    const auto at = [&](float least, float most) { return std::max(least, least + (most - least) * share); };
    environment->m_FogStart = at(GlobalConfig::FogMinDistanceStart(), GlobalConfig::FogMaxDistanceStart());
    environment->m_FogEnd = at(GlobalConfig::FogMinDistanceEnd(), GlobalConfig::FogMaxDistanceEnd());
}

void CameraMode_FollowPlayer::OnCameraStart(int32_t) {
    OnChangeFocusPlayer(m_Controller->FocusPlayer());
    if (m_FocusPlayerTransform)
        UpdateCameraFollowPos(m_FocusPlayerTransform->Position());
    else
        UpdateCameraFollowPos(CombatUtil::GetMainPlayerBornPos().vec3());
}

void CameraMode_FollowPlayer::OnCameraUpdate() {
    if (m_FocusPlayerTransform)
        UpdateCameraFollowPos(m_FocusPlayerTransform->Position());
    OnChangeFocusPlayer(m_Controller->FocusPlayer()); // who comes back to life is shown by another node
}

// Whoever isn't shown now has been seen last where the camera is.
void CameraMode_FollowPlayer::OnChangeFocusPlayer(const Obj_Tribe* newFocus) {
    if (Node* shown = CameraController::ShownNode(newFocus))
        m_FocusPlayerTransform = shown;
}

void CameraMode_FollowDrag::OnCameraUpdate() {
    UpdateCameraFollowPos(m_Controller->FakeFocusPosition());
}

void CameraMode_FollowLimitDrag::OnCameraUpdate() {
    constexpr float SPEED = 8; // part of the way, each second
    // The cap keeps a frame longer than 1/8 second from passing the goal.
    m_Ahead = Lerp(m_Ahead, m_Controller->FakeFocusPosition(), std::min(Clock::DeltaTime() * SPEED, 1.0f));
    // While the tribe isn't shown the camera stays where it is, though m_Ahead glides on.
    if (const Node* tribe = CameraController::ShownNode(m_Controller->FocusPlayer()))
        UpdateCameraFollowPos(tribe->Position() + m_Ahead);
}

void CameraMode_FollowAnim::OnCameraStart(int32_t animId) {
    m_ClipName = m_Controller->PlayCameraClip(animId);
}

void CameraMode_FollowAnim::OnCameraStop() {
    // After a start without a clip the name is empty, and nothing is stopped.
    m_Controller->StopCameraClip(m_ClipName);
}

} // namespace client
