#include "hud/controls/skill_joy_stick_bar_base.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/math/utils_stick_angle.h"
#include "engine/render/utils_render.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "hud/controls/skill_bar_logic.h"
#include "lobby/user_preference_data.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "ui/toolkit/ui_touch_camera.h"
#include "ui/toolkit/utils_widgets.h"

namespace client {

CLIENT_COMPONENT_FIELDS(SkillJoyStickBarBase, m_SkillIndex, m_Face, m_JSMoveRootTrans, m_JSMoveSprite,
                        m_CancelPosSprite, m_RadiusToCancelPos, m_JSMaxSpriteMoveRadius, m_Key,
                        m_HiddenWhileAiming)

namespace {

constexpr int32_t SIMPLE_CONTROL = 2; // as the preferences have it
constexpr float LEAST_AIM = 0.2f;     // of the knob's way

void SendSkill(LockstepCmdType command, SkillIndex slot, const Vector3& offset) {
    const auto angle = static_cast<int32_t>(Utils::GetAngleByPos(offset.z, offset.x) * 10000);
    const int32_t params[] = {static_cast<int32_t>(slot), angle};
    LockstepSender::SendLockstepCmd(command, params);
}

void ChangeCameraMode(CameraModeType type) {
    Show::CameraChangeMode change;
    change.Mode = static_cast<int32_t>(type);
    QueueShow(change);
}

} // namespace

// ---- what the battle says

void SkillJoyStickBarBase::HandleEvents(bool isHandled) {
    using Base = SkillJoyStickBarBase;
    CCEventDefine::UI_UpdateSkillShowData.SetHandled<&Base::OnUpdateSkillShowData>(this, isHandled);
    CCEventDefine::UI_SkillBreak.SetHandled<&Base::OnSkillBreak>(this, isHandled);
    CCEventDefine::UI_MainPlayerMoveStickChange.SetHandled<&Base::OnMoveStick>(this, isHandled);
}

void SkillJoyStickBarBase::OnEnable() {
    CloseJSBgUI();
    m_Face->ResetUIShow();
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const SkillLogic_Tribe* skills = player ? player->ObjSkillLogic() : nullptr;
    if (const OwnSkillData* skill = skills ? skills->GetSkillDataByIndex(m_SkillIndex) : nullptr)
        m_Face->ShowSkill(*skill);
    HandleEvents(true);
}

void SkillJoyStickBarBase::OnDisable() {
    HandleEvents(false);
    if (m_IsAiming)
        CancelAim();
    m_IsPressed = false;
}

void SkillJoyStickBarBase::OnUpdateSkillShowData(SkillIndex skillIndex, Ref<OwnSkillData> skillData) {
    if (skillIndex == m_SkillIndex && skillData)
        m_Face->ShowSkill(*skillData);
}

void SkillJoyStickBarBase::OnSkillBreak(int32_t skillId) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const SkillLogic_Tribe* skills = player ? player->ObjSkillLogic() : nullptr;
    if (skills == nullptr || skills->GetSkillIdByIndex(m_SkillIndex) != skillId)
        return;
    m_IsAiming = false; // a finger that stays begins anew as soon as it may
    EndCamera();
    CloseJSBgUI();
}

bool SkillJoyStickBarBase::CheckCanActiveSkill(SkillIndex skillIndex) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const float lock = static_cast<float>(GlobalConfig::SkillInputLockTime()) * 0.001f;
    return player != nullptr && player->ObjSkillLogic() != nullptr &&
           player->CheckCanActivateSkill(skillIndex, false) &&
           Clock::Time() - SkillBarLogic::s_LastValidInputTime >= lock;
}

const Obj_MainPlayer* SkillJoyStickBarBase::LivingPlayer() {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    return player && !player->IsDie() && player->ObjSkillLogic() ? player : nullptr;
}

bool SkillJoyStickBarBase::IsOnSimpleTypeCtrl() {
    return UserPreferenceData::SkillControlType() == SIMPLE_CONTROL;
}

Vector3 SkillJoyStickBarBase::FacingOf(const Obj_MainPlayer& player) {
    return Normalized(player.Forward().vec3());
}

float SkillJoyStickBarBase::CameraMoveRate() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const int32_t skillId = player ? player->ObjSkillLogic()->GetSkillIdByIndex(m_SkillIndex) : -1;
    const Tab_SkillTribeBase* row = TableManager::GetSkillTribeBaseByID(skillId, 0);
    return row ? row->CameraMoveRate : -1;
}

// ---- fingers

void SkillJoyStickBarBase::OnPress(bool isPressed) {
    m_IsPressed = isPressed;
    if (IsActiveAndEnabled())
        OnPressProcess(isPressed);
}

void SkillJoyStickBarBase::ReadKey() {
    if (m_Key == 0 || Input::IsTyping())
        return;
    if (Input::GetKeyDown(KeyCode(m_Key)))
        OnPress(true);
    if (Input::GetKeyUp(KeyCode(m_Key)))
        OnPress(false);
}

// A press that came too early aims as soon as it may, as long as the finger stays.
void SkillJoyStickBarBase::Update() {
    ReadKey();
    if (m_IsPressed && !m_IsAiming && !Singleton<LockstepManager>::GetInstance()->IsOnReplaying())
        OnPressProcess(true);
}

void SkillJoyStickBarBase::OnDrag(Vector2) {
    if (m_IsAiming && IsActiveAndEnabled() && LivingPlayer() != nullptr)
        MoveKnob(false);
}

void SkillJoyStickBarBase::BeginAim(float cameraMoveRate) {
    const Obj_MainPlayer* player = LivingPlayer();
    if (player == nullptr || m_JSMaxSpriteMoveRadius <= 0)
        return;
    m_IsAiming = true;
    m_JSMoveRootTrans->SetActive(true);
    ShowOthers(false);
    if (m_CancelPosSprite)
        m_CancelPosSprite->GetNode()->Parent()->SetActive(true);
    m_LastAnimDir = RestingAim(*player);
    SendSkill(LockstepCmdType::SKILL_AIM_START, m_SkillIndex, m_LastAnimDir);
    m_CameraMoveRate = cameraMoveRate;
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (m_CameraMoveRate >= 0 && camera != nullptr) {
        camera->SetFakeFocusPos({});
        ChangeCameraMode(CameraModeType::TYPE_FOLLOW_LIMITDRAG);
    }
    MoveKnob(true);
}

void SkillJoyStickBarBase::AimAhead() {
    if (const Obj_MainPlayer* player = LivingPlayer()) {
        m_IsAiming = true;
        m_LastAnimDir = FacingOf(*player);
        SendSkill(LockstepCmdType::SKILL_AIM_START, m_SkillIndex, m_LastAnimDir);
    }
}

void SkillJoyStickBarBase::MoveKnob(bool isStart) {
    const Vector3 touch = Utils::GetTouchPosInverseToTransPos(m_JSMoveSprite);
    const Vector2 knob = Utils::HeldWithin({touch.x, touch.y}, {}, m_JSMaxSpriteMoveRadius);
    m_JSMoveSprite->SetLocalPosition({knob.x, knob.y, 0});
    const bool isOverCancel = IsOverCancel();
    ShowCancel(isOverCancel);

    // A finger that only rests on the button, or trembles, leaves the aim to the client; it is the drag that
    // aims.
    Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (!IsOnSimpleTypeCtrl() && player != nullptr) {
        const Vector2 part = knob / m_JSMaxSpriteMoveRadius;
        if (Length(part) >= LEAST_AIM)
            m_LastAnimDir = Utils::GetSceneOffsetPosByUI(part.x, part.y);
        else if (!isStart)
            m_LastAnimDir = RestingAim(*player);
        player->AimSkillTargetUpdate(m_SkillIndex, MyInt3(m_LastAnimDir), isOverCancel);
    }
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (m_CameraMoveRate >= 0 && camera != nullptr)
        camera->SetFakeFocusPos(camera->CameraQuaternion() * Vector3{knob.x, 0, knob.y} * m_CameraMoveRate);
}

bool SkillJoyStickBarBase::IsOverCancel() const {
    if (!m_CancelPosSprite || !UITouchCamera::s_CurrentTouch)
        return false;
    const Vector3 touch = Utils::GetTouchPosInverseToTransPos(m_CancelPosSprite->GetNode());
    const Vector3 place = m_CancelPosSprite->GetNode()->LocalPosition();
    return Distance(Vector2{touch.x, touch.y}, Vector2{place.x, place.y}) <= m_RadiusToCancelPos;
}

void SkillJoyStickBarBase::ShowCancel(bool isOver) {
    if (m_CancelPosSprite)
        m_CancelPosSprite->SetSpriteName(isOver ? "cancleBgPre" : "cancleBgNor");
}

void SkillJoyStickBarBase::ShowOthers(bool areShown) {
    for (UIWidget* widget : m_HiddenWhileAiming)
        widget->SetAlpha(areShown ? 1 : 0);
}

// Over the cancel area it cancels, and so it does when a call or another window took the finger.
void SkillJoyStickBarBase::EndAim() {
    if (!m_IsAiming)
        return;
    const bool isTaken =
        UITouchCamera::s_CurrentTouch && UITouchCamera::s_CurrentTouch->phase == TouchPhase::CANCELED;
    if (isTaken || IsOverCancel()) {
        CancelAim();
        return;
    }
    m_IsAiming = false;
    Fire(IsOnSimpleTypeCtrl() ? TargetAimOffsetPos() : m_LastAnimDir);
}

void SkillJoyStickBarBase::Fire(Vector3 offset) {
    m_IsAiming = false;
    if (ObjManager::Instance().MainPlayer() != nullptr) {
        SendSkill(LockstepCmdType::SKILL_ACTIVATE, m_SkillIndex, offset);
        SkillBarLogic::s_LastValidInputTime = Clock::Time();
    }
    EndCamera();
    CloseJSBgUI();
}

void SkillJoyStickBarBase::CancelAim() {
    m_IsAiming = false;
    if (const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer())
        SendSkill(LockstepCmdType::SKILL_AIM_CANCEL, m_SkillIndex, FacingOf(*player));
    EndCamera();
    CloseJSBgUI();
}

void SkillJoyStickBarBase::EndCamera() {
    if (std::exchange(m_CameraMoveRate, -1) >= 0)
        ChangeCameraMode(CameraModeType::TYPE_FOLLOW_PLAYER);
}

void SkillJoyStickBarBase::CloseJSBgUI() {
    m_JSMoveRootTrans->SetActive(false);
    m_JSMoveSprite->SetLocalPosition({});
    ShowOthers(true);
    ShowCancel(false);
    if (m_CancelPosSprite)
        m_CancelPosSprite->GetNode()->Parent()->SetActive(false);
}

// ---- aiming by itself

// One rolls where one walks, whatever the last blow was aimed at.
Vector3 SkillJoyStickBarBase::RestingAim(const Obj_MainPlayer& player) const {
    if (m_SkillIndex != SkillIndex::SI_DODGE)
        return TargetAimOffsetPos();
    return player.IsMoving() ? player.ObjMovementLogic()->MoveDirection().vec3() : FacingOf(player);
}

Vector3 SkillJoyStickBarBase::TargetAimOffsetPos() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr)
        return {};
    if (m_SkillIndex == SkillIndex::SI_DODGE) {
        const Vector3 moving = player->ObjMovementLogic()->MoveDirection().vec3();
        return m_MoveJoyStickDir != Vector3() ? m_MoveJoyStickDir : moving;
    }
    const Obj* target =
        ObjManager::Instance().FindObjInScene(player->GetSkillAutoSelectTargetObjId(m_SkillIndex));
    if (target == nullptr)
        return FacingOf(*player);
    const Vector3 way = target->Position().vec3() - player->Position().vec3();
    const float range = player->GetSkillAutoNormalAimRange(m_SkillIndex).single(), distance = Length(way);
    if (range == 0 || distance == 0)
        return FacingOf(*player);
    const Vector3 offset = way / std::max(distance, range);
    return {offset.x, 0, offset.z};
}

} // namespace client
