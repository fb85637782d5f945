/*
 * Runs the battle's camera through one mode object at a time and tells ShownScene what it sees.
 * Init makes the first mode; from then on LateUpdate steps the mode's glides, lets it place the
 * camera and passes on the result. A change of mode goes through ChangeCameraModeType, where
 * CameraFade may darken the picture first, and ends in OnCameraFadeOutFinish, which swaps the
 * modes. Focus, dragged point and zoom wishes are kept here and so outlast a mode.
 */
#include "show/camera/camera_controller.h"

#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "config/running_scene.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_animation.h"
#include "config/tables/tab_copy_scene.h"
#include "config/tables/tab_copy_scene_camera.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/pooled_tool.h"
#include "engine/assets/resource_manager.h"
#include "engine/render/camera_effect.h"
#include "event/event_define.h"
#include "show/objects/effect_component.h"
#include "show/objects/obj_behaviour.h"
#include "show/objects/obj_behaviour_manager.h"
#include "show/shown_scene.h"
#include "ui/framework/ui_manager.h"

#include <algorithm>

namespace client {

CLIENT_COMPONENT_FIELDS(CameraController)

namespace {

CameraMode_Base* CreateMode(CameraModeType type) {
    switch (type) {
    case CameraModeType::TYPE_FOLLOW_PLAYER:
        return PooledTool::Create<CameraMode_FollowPlayer>();
    case CameraModeType::TYPE_FOLLOW_ANIM:
        return PooledTool::Create<CameraMode_FollowAnim>();
    case CameraModeType::TYPE_FOLLOW_DRAG:
        return PooledTool::Create<CameraMode_FollowDrag>();
    case CameraModeType::TYPE_FOLLOW_LIMITDRAG:
        return PooledTool::Create<CameraMode_FollowLimitDrag>();
    case CameraModeType::TYPE_NULL:
        break;
    }
    return nullptr;
}

} // namespace

void CameraController::Awake() {
    m_Listening.To<&CameraController::ResetFocusMainPlayer>(CCEventDefine::UI_MainPlayerBorn, this);
}

void CameraController::OnDestroy() {
    PooledTool::Drop(m_CurCameraMode);
    PooledTool::Drop(m_SceneEffectLogic);
    // LateUpdate raises these flags frame by frame; if they weren't lowered here, the last frame's
    // would stand after the camera has gone.
    ShownScene::Current().HasCamera = ShownScene::Current().IsFocused = false;
}

void CameraController::Init(Camera* mainCamera) {
    m_MainCamera = mainCamera;
    m_MainCameraTransform = mainCamera->GetNode();
    Node* camera = m_MainCameraTransform;
    // A width of 60 lets MoveFakeFocus go from -30 to 30. Without a row the range stays 0, which
    // pins the dragged point to x = 0 and z = 0 once it is moved.
    if (const auto* scene = TableManager::GetSceneClassByID(RunningScene::Current().SceneId, 0))
        m_MapRange = static_cast<float>(scene->MapWidthAfterRotate) * 0.5f;

    m_CurCameraAnim = camera->AddComponent<AnimationPlayer>();
    m_CurCameraAnim->m_PlaysAtOnce = false;
    // Without a time for fading out, the mode exists when this call returns. InitCameraZoomInfo
    // counts on that, as a zoom without a mode is dropped.
    ChangeCameraModeType(CameraModeChange(CameraModeType::TYPE_FOLLOW_PLAYER));
    ResetFocusMainPlayer();

    m_SceneEffectLogic = PooledTool::Create<EffectComponent>();
    m_SceneEffectLogic->InitOnCamera(camera);
    if (m_InitEffectId != -1)
        m_SceneEffectLogic->PlayEffect(m_InitEffectId);

    InitCameraZoomInfo();

    m_ColorCorrection = camera->GetComponent<ColorCorrection>();
    if (m_ColorCorrection) {
        m_DefaultSaturation = m_ColorCorrection->m_Saturation;
        m_ColorCorrection->m_LightFactor = GlobalConfig::ScreenGrayLightFactor();
    }
}

const Tab_CopySceneCamera* CameraController::CopySceneCamera() {
    const Tab_CopyScene* battle =
        TableManager::GetCopySceneByID(CombatManager::Instance().CurBattleCopySceneId(), 0);
    return battle ? TableManager::GetCopySceneCameraByID(battle->CopySceneCameraId, 0) : nullptr;
}

void CameraController::InitCameraZoomInfo() {
    m_ZoomOffsets.clear();
    if (const Tab_CopySceneCamera* row = CopySceneCamera()) {
        const Vector3 normal{static_cast<float>(row->CameraNormalPosX),
                             static_cast<float>(row->CameraNormalPosY),
                             static_cast<float>(row->CameraNormalPosZ)};
        // The table holds milliseconds: 1500 becomes 1.5 seconds. The wish stays filed under
        // TYPE_SCENE, so a later shared zoom of another type can't come nearer than this. A
        // lookAtZ of 0 keeps the last one.
        DoCameraZoom(normal, static_cast<float>(row->CameraEnterTime) * 0.001f,
                     CameraZoomCtrlType::TYPE_SCENE, false, 0);
    }
}

void CameraController::LateUpdate() {
    if (!m_MainCameraTransform || m_CurCameraMode == nullptr)
        return;
    if (!UIManager::IsShowLoadingPanel()) // its way down begins with the battle
        m_CurCameraMode->Step(Clock::DeltaTime());
    m_CurCameraMode->OnCameraUpdate();
    constexpr float SPEED = 12; // part of the way, each second
    // At 60 frames a second this covers 12 / 60, a fifth of what is left. Without the cap, a frame
    // longer than 1/12 second would carry the camera past its goal.
    m_MainCamera->m_Aside = Lerp(m_MainCamera->m_Aside, m_Aside, std::min(Clock::DeltaTime() * SPEED, 1.0f));
    ShownScene& scene = ShownScene::Current();
    scene.IsFocused = IsFocused();
    scene.FocusPos = CurFocusPos();
    scene.FollowedPos = m_CurCameraMode->FollowedPos();
    scene.HasCamera = true;
    scene.CameraPos = GetCameraPos();
    scene.SeenRadius = SeenRadius();
}

// On a screen of 32:9 the corners lie farther away than on others.
float CameraController::SeenRadius() const {
    constexpr float MOST = 40; // farther away people are small
    const Vector3 eye = GetCameraPos();
    float radius = 0;
    // Follows the view through both upper corners down to the ground at height 0, and takes the
    // farther point's distance from the focus.
    for (const float side : {0.0f, 1.0f}) {
        const Vector3 way = m_MainCamera->ViewportToWorld({side, 1, 1}) - eye;
        if (way.y >= 0) // the sky
            return MOST;
        // Stretches the way until it has used up the eye's height: from (0, 10, 0) along (0.5,
        // -0.5, 1) the factor is 10 / -0.5 = -20, and the ground is met at (10, 0, 20).
        radius = std::max(radius, Distance(eye - way * (eye.y / way.y), CurFocusPos()));
    }
    return std::min(radius, MOST);
}

// ---- modes

void CameraController::ChangeCameraModeType(const CameraModeChange& change, float fadeoutTime) {
    // The same clip may play again.
    if (change.NextMode == m_CurCameraModeType && change.NextMode != CameraModeType::TYPE_FOLLOW_ANIM)
        return;
    // Without a fade the swap happens within this call. With one, the former mode runs on and
    // CurCameraModeType still names it until the picture is dark.
    if (fadeoutTime <= 0)
        OnCameraFadeOutFinish(change);
    else
        Fade()->BeginFadeAnim(
            false, 0, fadeoutTime, nullptr,
            OnCameraFadeOutFinishDelegate::Of<&CameraController::OnCameraFadeOutFinish>(this), change);
}

void CameraController::OnCameraFadeOutFinish(const CameraModeChange& change) {
    CameraMode_Base* next = CreateMode(change.NextMode);
    if (next == nullptr)
        return;
    // The former mode stops before the new one starts. From one clip to the next, StopCameraClip
    // would otherwise stop the new clip, since it halts the player whichever clip is named.
    CameraMode_Base* last = std::exchange(m_CurCameraMode, next);
    if (last != nullptr)
        last->OnCameraStop();
    // The root moves before Init, because the camera hangs below it and is carried along;
    // afterwards that would shift what OnCameraStart has just placed.
    if (const Node* followed = change.FollowedGameObj) {
        GetNode()->SetPosition(followed->Position());
        GetNode()->SetRotation(followed->Rotation());
    } else {
        GetNode()->SetPosition({});
        GetNode()->SetRotation({});
    }
    m_CurCameraModeType = change.NextMode;
    next->Init(this, m_MainCameraTransform, last, change.ModeChangeMoveTime, change.AnimId);
    // A change without a fade of its own leaves one alone that nothing waits for.
    if (change.FadeinTime > 0 || !Fade()->IsOnPlainFading())
        Fade()->BeginFadeAnim(true, change.FadeinDelayTime, change.FadeinTime, change.FollowedGameObj);
    else if (change.FollowedGameObj)
        change.FollowedGameObj->SetActive(true);
    // Kept until here because Init reads the former mode's offsets and focus.
    PooledTool::Release(last);
}

// A fade that is over stays among the components until the frame ends, so it is passed by. One
// that has darkened the picture isn't over, and the next fade-in takes it up.
CameraFade* CameraController::Fade() {
    for (Component* component : m_MainCameraTransform->Components()) {
        auto fade = dynamic_cast<CameraFade*>(component);
        if (fade != nullptr && !fade->IsOver())
            return fade;
    }
    return m_MainCameraTransform->AddComponent<CameraFade>();
}

std::string CameraController::PlayCameraClip(int32_t animId) {
    const Tab_Animation* row = TableManager::GetAnimationByID(animId, 0);
    if (row == nullptr || !m_CurCameraAnim)
        return {};
    const auto clip = std::dynamic_pointer_cast<AnimationClip>(
        ResourceManager::LoadResource(row->ResPath, AssetClass::ANY, AssetType::ANIM));
    // Also reached when the asset isn't a clip, for the cast then gives null. The empty name tells
    // the mode that there is nothing to stop later.
    if (clip == nullptr)
        return {};
    m_CurCameraAnim->m_DefaultClip = clip;
    m_CurCameraAnim->Play(clip->Name());
    return clip->Name();
}

void CameraController::StopCameraClip(const std::string& name) {
    if (!name.empty() && m_CurCameraAnim) {
        m_CurCameraAnim->Stop();
        m_CurCameraAnim->m_DefaultClip = nullptr;
    }
}

// ---- what it looks at

Node* CameraController::ShownNode(const Obj_Tribe* tribe) {
    const ObjBehaviour* shown =
        tribe ? ObjBehaviourManager::Instance().GetLogicObjBehaviour(tribe->ObjID()) : nullptr;
    return shown ? shown->GetNode() : nullptr;
}

Obj_Tribe* CameraController::FocusPlayer() const {
    return Ref<Obj_Tribe>::From(m_FocusPlayer);
}

void CameraController::SetFocusPlayer(Obj_Tribe* tribe) {
    m_FocusPlayer = AnyRef(tribe);
    if (m_CurCameraMode != nullptr)
        m_CurCameraMode->OnChangeFocusPlayer(tribe);
}

void CameraController::ResetFocusMainPlayer() {
    SetFocusPlayer(ObjManager::Instance().MainPlayer());
}

void CameraController::MoveFakeFocus(const Vector3& delta) {
    // Each axis is held by itself: with a range of 30, x = 29 moved by 3 stops at 30. In the
    // limited drag it is the distance from the tribe that is held, not the place reached.
    const Vector3 target = m_FakeFocus + CameraQuaternion() * delta;
    m_FakeFocus = {std::clamp(target.x, -m_MapRange, m_MapRange), target.y,
                   std::clamp(target.z, -m_MapRange, m_MapRange)};
}

Quaternion CameraController::CameraQuaternion() const {
    return Quaternion::FromAxis(AXIS_Y, GetNode()->Euler().y);
}

Vector3 CameraController::GetCameraPos() const {
    return m_MainCameraTransform ? m_MainCameraTransform->Position() : Vector3();
}

// ---- zoom

void CameraController::DoCameraZoom(const Vector3& originTargetOffset, float moveTime,
                                    CameraZoomCtrlType zoomCtrlType, bool isOnlyControlledByCurType,
                                    float lookAtZ) {
    if (m_CurCameraMode != nullptr)
        m_CurCameraMode->OnCameraMove(originTargetOffset, moveTime, zoomCtrlType, isOnlyControlledByCurType,
                                      lookAtZ);
}

Vector3 CameraController::GetMaxInputCameraOffset(CameraZoomCtrlType zoomCtrlType, const Vector3& offset) {
    // Each type has one entry, replaced by its next wish and kept until InitCameraZoomInfo clears
    // them. With the scene at length 10, another's 15 wins; when that one then asks for 5, the
    // answer is the scene's 10.
    const auto known =
        std::ranges::find(m_ZoomOffsets, zoomCtrlType, &decltype(m_ZoomOffsets)::value_type::first);
    if (known != m_ZoomOffsets.end())
        known->second = offset;
    else
        m_ZoomOffsets.emplace_back(zoomCtrlType, offset);
    // Starting from the present wish lets it win a tie, as only a longer one replaces it.
    Vector3 farthest = offset;
    for (const auto& [type, wanted] : m_ZoomOffsets)
        if (Length(wanted) > Length(farthest))
            farthest = wanted;
    return farthest;
}

// ---- the picture

void CameraController::OpenCameraShake(int32_t shakeId) {
    // The shake lives in the mode and Init doesn't copy it, so it doesn't go on after a change of
    // mode.
    if (m_CurCameraMode != nullptr)
        m_CurCameraMode->Shake().Open(shakeId);
}

void CameraController::CloseCameraShake() {
    if (m_CurCameraMode != nullptr)
        m_CurCameraMode->Shake().Close();
}

void CameraController::SetGrayValue(float saturation) {
    if (m_ColorCorrection)
        m_ColorCorrection->m_Saturation = saturation;
}

void CameraController::CloseGrayEffect() {
    SetGrayValue(m_DefaultSaturation);
}

void CameraController::PlaySceneEffect(int32_t effectId) {
    // Before Init there is room for one effect: the last id asked for is kept, and Init plays it.
    if (m_SceneEffectLogic != nullptr)
        m_SceneEffectLogic->PlayEffect(effectId);
    else
        m_InitEffectId = effectId;
}

void CameraController::PlaySceneEffect(int32_t effectId, const Vector3& position, const Vector3& rotation) {
    if (m_SceneEffectLogic != nullptr)
        m_SceneEffectLogic->PlayEffect(effectId, position, rotation);
    else
        m_InitEffectId = effectId;
}

void CameraController::StopSceneEffect(int32_t effectId) {
    if (m_SceneEffectLogic != nullptr)
        m_SceneEffectLogic->StopEffect(effectId, true);
}

} // namespace client
