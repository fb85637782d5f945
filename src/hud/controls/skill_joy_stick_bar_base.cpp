/*
 * Turns a finger or a key on a skill's button into aim, use and cancel messages for the battle.
 * OnPress hands over to the derived OnPressProcess, which can call BeginAim, AimAhead and EndAim;
 * Ask sends the aim, and Fire or CancelAim ends it. The battle answers late, so Update compares
 * its state with the button's own on each pass and settles aims that were refused, broken or left
 * behind. s_Aiming is shared by all buttons and names the one that aims. The touch helpers read
 * UITouchCamera::s_CurrentTouch, so it has to be set before MoveKnob or IsOverCancel runs.
 */
#include "hud/controls/skill_joy_stick_bar_base.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_sender.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_mercenary.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "config/rows/sound_id.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_skill_tribe_base.h"
#include "config/tables/tab_skill_tribe_stage.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/math/utils_stick_angle.h"
#include "engine/render/utils_render.h"
#include "engine/scene/collider.h"
#include "event/event_define.h"
#include "event/show_actions.h"
#include "hud/controls/game_move_input.h"
#include "hud/controls/skill_bar_logic.h"
#include "lobby/user_preference_data.h"
#include "show/camera/camera_controller.h"
#include "show/scene/scene_show_manager.h"
#include "sound/sound_manager.h"
#include "ui/toolkit/ui_touch_camera.h"
#include "ui/toolkit/utils_widgets.h"

#include <algorithm>
#include <limits>

namespace client {

CLIENT_COMPONENT_FIELDS(SkillJoyStickBarBase, m_SkillIndex, m_Face, m_JSMoveRootTrans, m_JSMoveSprite,
                        m_CancelPosSprite, m_RadiusToCancelPos, m_JSMaxSpriteMoveRadius, m_Key,
                        m_HiddenWhileAiming)

namespace {

constexpr int32_t SIMPLE_CONTROL = 2; // as the preferences have it
constexpr float LEAST_AIM = 0.2f;     // of the knob's way

Vector3 FacingOf(const Obj_MainPlayer& player) {
    return Normalized(player.Forward().vec3());
}

} // namespace

// ---- what the battle says

void SkillJoyStickBarBase::Listen() {
    using Base = SkillJoyStickBarBase;
    m_Listening.To<&Base::OnUpdateSkillShowData>(CCEventDefine::UI_UpdateSkillShowData, this);
    m_Listening.To<&Base::OnSkillBreak>(CCEventDefine::UI_SkillBreak, this);
}

void SkillJoyStickBarBase::OnEnable() {
    CloseJSBgUI();
    // The face is cleared first, since the slot may hold no skill. What it holds is read here
    // because nothing was heard while the button was disabled.
    m_Face->ResetUIShow();
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const SkillLogic_Tribe* skills = player ? player->ObjSkillLogic() : nullptr;
    if (const OwnSkillData* skill = skills ? skills->GetSkillDataByIndex(m_SkillIndex) : nullptr)
        m_Face->ShowSkill(*skill);
    Listen();
}

void SkillJoyStickBarBase::OnDisable() {
    m_Listening.End();
    if (m_IsAiming)
        CancelAim();
    // If m_IsPressed stayed set, Update would begin an aim as soon as the button is enabled again,
    // with no finger on it.
    m_IsPressed = m_IsByKey = m_IsRefused = false;
}

void SkillJoyStickBarBase::OnUpdateSkillShowData(SkillIndex skillIndex, Ref<OwnSkillData> skillData) {
    if (skillIndex == m_SkillIndex && skillData)
        m_Face->ShowSkill(*skillData);
}

// A finger whose aim was broken begins anew as soon as it may, and with what the slot holds by then.
void SkillJoyStickBarBase::OnSkillBreak(int32_t skillId) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const SkillLogic_Tribe* skills = player ? player->ObjSkillLogic() : nullptr;
    // A missing player needs no check of his own: skills is null then as well.
    if (!m_IsAiming || skills == nullptr || m_AimedSkillId != skillId ||
        skills->IsAlreadyPrepareSkill(m_SkillIndex)) // then it was the blow before this aim
        return;
    // With a server's delay it may have turned out that the last blow isn't over yet: that is worth a wait.
    if (!m_HasBegun && player->CheckCanActivateSkill(m_SkillIndex, false))
        Refuse();
    // This sends nothing to the battle. If the finger is still down and nothing was refused, the
    // next Update finds m_IsPressed without an aim and asks again.
    StopAiming();
}

void SkillJoyStickBarBase::Refuse() {
    constexpr float DELAY = 0.5f; // of the server, at most
    m_IsRefused = true;
    m_IsGivenUp = false;
    // The setting is in milliseconds: 300 would give 0.3 + 0.5, so the wish is followed for 0.8
    // seconds.
    m_RefusalEnd = Clock::Time() + static_cast<float>(GlobalConfig::MaxOperateMemoryTime()) * 0.001f + DELAY;
}

void SkillJoyStickBarBase::FollowBattle(const Obj_MainPlayer& player) {
    const bool hasBegun = player.ObjSkillLogic()->IsAlreadyPrepareSkill(m_SkillIndex);
    // Stays set until the next Ask, so OnSkillBreak can tell an aim that the battle had taken up
    // from one that it never began.
    m_HasBegun |= m_IsAiming && hasBegun;
    if (hasBegun)
        m_AimedSkillId = player.ObjSkillLogic()->GetSkillIdByIndex(m_SkillIndex);
    EndLeftAim(player, hasBegun);
    // A refusal ends when the battle begins after all, or when the finger is up and the time has
    // run out. While the finger stays down, time alone doesn't end it.
    if (!m_IsRefused || (!hasBegun && (m_IsPressed || Clock::Time() < m_RefusalEnd)))
        return;
    m_IsRefused = false;
    // The battle began after the finger had left, so the end that EndAim put off is sent now. With
    // the finger still down, clearing the refusal is enough: Update then starts the aim in the
    // same pass.
    if (hasBegun && !m_IsPressed) {
        if (m_IsGivenUp)
            CancelAim();
        else
            Fire();
    }
}

// A thumb that is lifted while the line is dead, as by a call, tells the battle nothing.
void SkillJoyStickBarBase::EndLeftAim(const Obj_MainPlayer& player, bool hasBegun) {
    constexpr float PATIENCE = 1; // the server may only be late
    const bool isLeft = hasBegun && m_HasAsked && !m_IsPressed && !m_IsAiming && !m_IsRefused;
    // m_HeldTime moves on while nothing is left behind and stands still once something is. An aim
    // left at 10.0 is cancelled at about 11.0, and again each second for as long as the battle
    // still holds it.
    if (isLeft && Clock::Time() - m_HeldTime < PATIENCE)
        return;
    m_HeldTime = Clock::Time();
    if (isLeft)
        LockstepSender::CancelAim(m_SkillIndex, FacingOf(player));
}

bool SkillJoyStickBarBase::CheckCanActiveSkill(SkillIndex skillIndex) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // The time of the last use is shared by all buttons and the setting is in milliseconds, so 200
    // would refuse every slot for 0.2 seconds after a Fire.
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

float SkillJoyStickBarBase::CameraMoveRate() const {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    const int32_t skillId = player ? player->ObjSkillLogic()->GetSkillIdByIndex(m_SkillIndex) : -1;
    const Tab_SkillTribeBase* row = TableManager::GetSkillTribeBaseByID(skillId, 0);
    // Without a row the result is below 0, which BeginAim takes as leaving the camera alone.
    return row ? row->CameraMoveRate : -1;
}

// ---- fingers

// The stick's middle lies where the finger pressed, so that only what it slides from there aims.
void SkillJoyStickBarBase::OnPress(bool isPressed) {
    // The state is stored even while the button is disabled, so that a lifted finger isn't taken
    // for one still held.
    m_IsPressed = isPressed;
    m_LastTouch = UITouchCamera::s_CurrentTouch;
    if (isPressed) {
        m_IsRefused = m_HasAsked = false;
        // Forgetting the target lets each press choose anew; within one press FindTarget holds on
        // to its choice.
        m_TargetId = -1;
        const Vector3 place = Utils::GetTouchPosInverseToTransPos(GetNode()) - GetNode()->LocalPosition();
        m_JSMoveRootTrans->SetLocalPosition(m_LastTouch ? Vector3{place.x, place.y, 0} : Vector3());
    }
    if (!IsActiveAndEnabled())
        return;
    OnPressProcess(isPressed);
    // m_HasAsked is set by Ask even when the battle refuses, so this sounds only if the whole
    // press sent no aim.
    if (!isPressed && !m_HasAsked)
        SoundManager::Instance().PlaySoundEffect(SoundId::REFUSED);
}

void SkillJoyStickBarBase::ReadKey() {
    if (m_Key == 0 || Input::IsTyping())
        return;
    const auto key = KeyCode(m_Key);
    const auto letGo = [this] {
        // m_IsByKey must still be set here, because EndAim uses it to decide whether to look at
        // the key or at the touch.
        OnPress(false);
        m_IsByKey = false;
    };
    // A key that is no longer down but gave no GetKeyUp also counts as let go; EndAim then cancels
    // instead of firing.
    if (m_IsByKey && (Input::GetKeyUp(key) || !Input::GetKey(key)))
        letGo();
    const bool isShown = GetNode()->Scale().x > 0; // lessons hide buttons by their size
    if (!isShown || m_IsPressed || !Input::GetKeyDown(key))
        return;
    m_IsByKey = true;
    OnPress(true);
    if (!Input::GetKey(key)) // within one frame
        letGo();
}

void SkillJoyStickBarBase::Update() {
    // Comes before the check for a living player, so that a key let go after his death still ends
    // the press.
    ReadKey();
    const Obj_MainPlayer* player = LivingPlayer();
    if (player == nullptr || Singleton<LockstepManager>::GetInstance()->IsOnReplaying())
        return;
    FollowBattle(*player);
    // Lent to the helpers for this pass only and taken back below. For a key it is empty, which
    // also keeps IsOverCancel false.
    UITouchCamera::s_CurrentTouch = m_LastTouch;
    // A held button that couldn't begin tries again on each pass, but waits while another one
    // aims. Only a new press takes the aim away from another button, through Ask.
    if (m_IsAiming)
        MoveKnob(); // whom it would hit moves, too
    else if (m_IsPressed && !m_IsRefused && s_Aiming == nullptr)
        OnPressProcess(true); // it came too early
    UITouchCamera::s_CurrentTouch.reset();
}

void SkillJoyStickBarBase::OnDrag(Vector2) {
    m_LastTouch = UITouchCamera::s_CurrentTouch;
    if (m_IsAiming && IsActiveAndEnabled() && LivingPlayer() != nullptr)
        MoveKnob();
}

// False when there is no use in showing the aim yet.
bool SkillJoyStickBarBase::Ask(const Obj_MainPlayer& player, const Vector3& aim) {
    // Must come before the fields are set: s_Aiming may be this very button, and StopAiming would
    // wipe the new aim.
    if (s_Aiming != nullptr)
        s_Aiming->StopAiming();
    m_HasAsked = true;
    m_LastAnimDir = aim;
    LockstepSender::Aim(m_SkillIndex, aim);
    m_AimedSkillId = player.ObjSkillLogic()->GetSkillIdByIndex(m_SkillIndex);
    m_HasBegun = false;
    m_IsAiming = player.IsEnableUseSkill();
    if (m_IsAiming)
        s_Aiming = this;
    else
        Refuse();
    return m_IsAiming;
}

void SkillJoyStickBarBase::BeginAim(float cameraMoveRate) {
    const Obj_MainPlayer* player = LivingPlayer();
    // MoveKnob divides by the radius, so 0 is turned away here. Ask also has to run before the
    // ring is shown, as the StopAiming in it can hide the ring again.
    if (player == nullptr || m_JSMaxSpriteMoveRadius <= 0 || !Ask(*player, RestingAim(*player)))
        return;
    m_JSMoveRootTrans->SetActive(true);
    ShowOthers(false);
    if (m_CancelPosSprite)
        m_CancelPosSprite->GetNode()->Parent()->SetActive(true);
    m_CameraMoveRate = cameraMoveRate;
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    if (m_CameraMoveRate >= 0 && camera != nullptr) {
        camera->SetFakeFocusPos({});
        ChangeCameraMode(CameraModeType::TYPE_FOLLOW_LIMITDRAG);
    }
    MoveKnob();
}

void SkillJoyStickBarBase::AimAhead() {
    if (const Obj_MainPlayer* player = LivingPlayer())
        Ask(*player, FacingOf(*player));
}

void SkillJoyStickBarBase::MoveKnob() {
    const Vector3 touch = Utils::GetTouchPosInverseToTransPos(m_JSMoveSprite);
    const Vector2 knob = Utils::HeldWithin({touch.x, touch.y}, {}, m_JSMaxSpriteMoveRadius);
    m_JSMoveSprite->SetLocalPosition({knob.x, knob.y, 0});
    const bool isOverCancel = IsOverCancel();
    ShowCancel(isOverCancel);

    // A finger that only rests on the button, or trembles, leaves the aim to the client; it is the drag that
    // aims.
    if (Obj_MainPlayer* player = ObjManager::Instance().MainPlayer()) {
        const Vector2 part = knob / m_JSMaxSpriteMoveRadius;
        // With a radius of 80 the finger has to slide at least 16 before it aims. Under the simple
        // control no drag does.
        const bool isDragged = !IsOnSimpleTypeCtrl() && Length(part) >= LEAST_AIM;
        m_LastAnimDir = isDragged ? Utils::GetSceneOffsetPosByUI(part.x, part.y) : RestingAim(*player);
        if (!IsOnSimpleTypeCtrl())
            player->AimSkillTargetUpdate(m_SkillIndex, MyInt3(m_LastAnimDir), isOverCancel);
    }
    constexpr float DOWN = 2.1f; // seen from above aslant, the ground ends sooner below than above
    CameraController* camera = SceneShowManager::Instance().GetCameraController();
    // Downward the way is stretched: a knob at -40 counts as -84 before the camera's rate is
    // applied.
    if (m_CameraMoveRate >= 0 && camera != nullptr)
        camera->SetFakeFocusPos(camera->CameraQuaternion() *
                                Vector3{knob.x, 0, knob.y < 0 ? knob.y * DOWN : knob.y} * m_CameraMoveRate);
}

bool SkillJoyStickBarBase::IsOverCancel() const {
    if (!m_CancelPosSprite || !m_CancelPosSprite->GetNode()->IsActive() || !UITouchCamera::s_CurrentTouch)
        return false;
    const Node* area = m_CancelPosSprite->GetNode();
    const Vector3 place = Utils::GetTouchPosInverseToTransPos(area) - area->LocalPosition();
    const Vector2 low = m_CancelPosSprite->LowCorner(), high = m_CancelPosSprite->HighCorner();
    // Measures to the nearest point of the sprite's rectangle, not to its middle. With corners at
    // -40 and 40, a touch at (70, 80) is 30 and 40 away from (40, 40), so 50 in all, and just
    // counts at the default radius.
    const Vector2 nearest{std::clamp(place.x, low.x, high.x), std::clamp(place.y, low.y, high.y)};
    return Distance(Vector2{place.x, place.y}, nearest) <= m_RadiusToCancelPos;
}

void SkillJoyStickBarBase::ShowCancel(bool isOver) {
    if (m_CancelPosSprite)
        m_CancelPosSprite->SetSpriteName(isOver ? "cancleBgPre" : "cancleBgNor");
}

void SkillJoyStickBarBase::ShowOthers(bool areShown) {
    for (UIWidget* widget : m_HiddenWhileAiming) {
        // Showing sets full alpha and enables every box below, whatever they had before, so these
        // widgets keep no such state of their own.
        widget->SetAlpha(areShown ? 1 : 0);
        for (BoxCollider* box : widget->GetNode()->GetComponentsBelow<BoxCollider>(true))
            box->SetEnabled(areShown);
    }
}

// Over the cancel area it cancels, and so it does when a call or another window took the finger or the key.
void SkillJoyStickBarBase::EndAim() {
    const std::optional<Touch>& touch = UITouchCamera::s_CurrentTouch;
    const bool isTaken =
        m_IsByKey ? !Input::GetKeyUp(KeyCode(m_Key)) : touch && touch->phase == TouchPhase::CANCELED;
    // Noted before the early returns because FollowBattle needs it if the battle takes up a
    // refused aim later.
    m_IsGivenUp = isTaken || IsOverCancel();
    if (!m_IsAiming && !m_IsRefused)
        return;
    // Takes the aim from the last place of the finger; after a refusal, Fire may still send it
    // later.
    MoveKnob();
    if (m_IsRefused)
        return;
    if (m_IsGivenUp)
        CancelAim();
    else
        Fire();
}

void SkillJoyStickBarBase::Fire() {
    if (ObjManager::Instance().MainPlayer() != nullptr) {
        LockstepSender::UseSkill(m_SkillIndex, m_LastAnimDir);
        SkillBarLogic::s_LastValidInputTime = Clock::Time();
    }
    StopAiming();
}

void SkillJoyStickBarBase::CancelAim() {
    if (const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer())
        LockstepSender::CancelAim(m_SkillIndex, FacingOf(*player));
    StopAiming();
}

void SkillJoyStickBarBase::StopAiming() {
    m_IsAiming = false;
    if (s_Aiming == this)
        s_Aiming = nullptr;
    // The exchange makes a second call harmless: the camera is sent back once, and only if this
    // aim had moved it.
    if (std::exchange(m_CameraMoveRate, -1) >= 0)
        ChangeCameraMode(CameraModeType::TYPE_FOLLOW_PLAYER, 0.3f);
    CloseJSBgUI();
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

// One rolls where the stick points, or pointed last, whatever the last blow was aimed at. The tribe itself
// may still go the old way: the server takes its time.
Vector3 SkillJoyStickBarBase::RestingAim(const Obj_MainPlayer& player) {
    if (m_SkillIndex != SkillIndex::SI_DODGE)
        return TargetAimOffsetPos(player);
    const Vector3 way = GameMoveInput::Instance().PointedWay();
    return way != Vector3() ? way : FacingOf(player);
}

// Whom it found first, as long as he is near: not one and then the other of two that are as good.
const Obj* SkillJoyStickBarBase::FindTarget(const Obj_MainPlayer& player) {
    constexpr float STILL_NEAR = 1.2f; // times the reach
    const ObjManager& objects = ObjManager::Instance();
    const Obj_Tribe* found = objects.Find<Obj_Tribe>(m_TargetId);
    if (found != nullptr && !found->IsDie() && found->MainPlayerCanSeeMe()) {
        MyFactor least, most, distance;
        player.CheckCanSkillCoverPos(m_SkillIndex, found->Position(), least, most, distance);
        // With a reach of 10 the target is kept up to 12 away; beyond that the player's choice is
        // asked for again.
        if (distance.single() <= most.single() * STILL_NEAR)
            return found;
    }
    m_TargetId = player.GetSkillAutoSelectTargetObjId(m_SkillIndex);
    return objects.FindObjInScene(m_TargetId);
}

// What bursts hits most in a band's middle. All else needs a person, and nobody may stand there: the nearest
// of those who keep with their band.
Vector3 SkillJoyStickBarBase::PlaceToHit(const Obj& target, const Obj_MainPlayer& player) const {
    const Vector3 own = player.Position().vec3(), middle = target.Position().vec3();
    const int32_t skillId = player.ObjSkillLogic()->GetSkillIdByIndex(m_SkillIndex);
    const Tab_SkillTribeStage* stage = player.GetCurSkillStageById(skillId);
    if (stage && stage->SkillRangeType == static_cast<int32_t>(SkillRangeType::TYPE_CIRCLE_IN_CIRCLE))
        return middle;
    const ObjManager& objects = ObjManager::Instance();
    const Obj_Tribe* band = objects.Find<Obj_Tribe>(target.ObjID());
    Vector3 nearest = middle;
    float least = std::numeric_limits<float>::max();
    for (int32_t id : band ? band->MercenaryIDList() : std::vector<int32_t>()) {
        const Obj_Mercenary* person = objects.Find<Obj_Mercenary>(id);
        // People further from the middle than the band's radius plus 1 are passed over. If nobody
        // is left, the middle itself is the aim.
        if (!person || Distance(person->Position().vec3(), middle) > band->Radius().single() + 1)
            continue;
        if (const float distance = Distance(person->Position().vec3(), own); distance < least) {
            least = distance;
            nearest = person->Position().vec3();
        }
    }
    return nearest;
}

Vector3 SkillJoyStickBarBase::TargetAimOffsetPos(const Obj_MainPlayer& player) {
    const Obj* target = FindTarget(player);
    if (target == nullptr)
        return FacingOf(player);
    const Vector3 way = PlaceToHit(*target, player) - player.Position().vec3();
    const float range = player.GetSkillAutoNormalAimRange(m_SkillIndex).single(), distance = Length(way);
    // Without a reach there is no scale, and without a distance no direction.
    if (range == 0 || distance == 0)
        return FacingOf(player);
    // At a reach of 8, a target 4 away gives a length of 0.5 and one 10 away gives 1; dividing by
    // the larger number keeps it from exceeding 1.
    const Vector3 offset = way / std::max(distance, range);
    return {offset.x, 0, offset.z};
}

} // namespace client
