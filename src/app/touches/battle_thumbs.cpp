/*
 * Plays a battle by sending touches to the controls on the screen, as BattlePlan wishes. Play
 * looks around anew five times a second at most but follows the victim at each call, and then
 * either camps, or walks with the left hand and fights with the right. The right hand is shared:
 * while it is down, Aim alone leads it, and m_Errand tells whether it aims a weapon or chooses one
 * from the wheel. A press thus goes on over several calls, and taps wait until it is over.
 */
#include "app/touches/battle_thumbs.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_range.h"
#include "core/clock.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/render/camera.h"
#include "engine/render/utils_render.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace client {

namespace {

constexpr const char *STICK = "MoveJoyStickRoot/Window/Stick/Ring",
                     *FIRST = "SkillBarRoot/Right/MainWeapon/Button",
                     *SECOND = "SkillBarRoot/Right/SubWeapon/Button",
                     *ROLL = "SkillBarRoot/Right/Dodge/Button", *WHEEL = "SkillBarRoot/Wheel",
                     *CANCEL = "SkillBarRoot/Cancel/Area", *CAMP = "SkillBarRoot/CampBtn/Start",
                     *BREAK_CAMP = "SkillBarRoot/CampBtn/End", *HEAL = "SkillBarRoot/Camp/Buy/Heal",
                     *RECRUIT = "SkillBarRoot/Camp/Buy/Recruit";

// How far the thumbs slide at most, in pixels.
float StickWay() {
    return 0.11f * static_cast<float>(Screen::Height());
}
float AimWay() {
    return 0.08f * static_cast<float>(Screen::Height());
}

// How far the weapon hits; 0 without one.
float ReachOf(const Obj_MainPlayer& player, SkillIndex weapon) {
    MyFactor least, most, distance;
    player.CheckCanSkillCoverPos(weapon, player.Position(), least, most, distance);
    return most.single();
}

// As the screen shows it, x to the right and y upwards.
Vector2 OnScreen(Vector3 way) {
    way.y = 0;
    way = Normalized(way);
    // The two parts of the direction along what the screen calls right and up, so a turned camera
    // doesn't mislead the thumb.
    return {Dot(way, Utils::GetSceneOffsetPosByUI(1, 0)), Dot(way, Utils::GetSceneOffsetPosByUI(0, 1))};
}

} // namespace

Vector2 BattleThumbs::CentreOf(const char* path) {
    // The part before the first slash names the panel, the rest the node within it.
    const std::string_view text(path);
    const size_t slash = text.find('/');
    const Node* panel =
        UIManager::Instance() ? UIManager::Instance()->GetUIObjByPath(text.substr(0, slash)) : nullptr;
    const Node* node = panel ? panel->Find(std::string(text.substr(slash + 1))) : nullptr;
    const Camera* camera = UITouchCamera::CurrentCamera();
    // A control that isn't there or is hidden gives -1, which Press takes as nothing to touch.
    if (node == nullptr || camera == nullptr || !node->IsActive())
        return {-1, -1};
    const Vector3 point = camera->WorldToScreen(node->Position());
    return {point.x, point.y};
}

// ---- thumbs

void BattleThumbs::Press(Hand hand, Vector2 place, float time) {
    if (place.x < 0)
        return;
    Of(hand) = {true, place, place, time};
    Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::BEGAN, place);
}

void BattleThumbs::SlideTo(Hand hand, Vector2 place) {
    if (Of(hand).isDown)
        Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::MOVED, Of(hand).at = place);
}

void BattleThumbs::Slide(Hand hand, Vector2 way) {
    // Measured from where the touch began, so repeated calls don't add up.
    SlideTo(hand, Of(hand).began + way);
}

void BattleThumbs::Lift(Hand hand) {
    // A hand that is already up sends nothing, so this may be called at each frame.
    if (std::exchange(Of(hand).isDown, false))
        Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::ENDED, Of(hand).at);
}

void BattleThumbs::Tap(const char* path, float time) {
    // Half a second has to pass between taps, also when the button wasn't there to be pressed.
    if (m_Right.isDown || time < m_NextTap)
        return;
    Press(Hand::RIGHT, CentreOf(path), time);
    Lift(Hand::RIGHT);
    m_NextTap = time + 0.5f;
}

// ---- what to do

void BattleThumbs::Play(float time) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || player->IsDie() || CombatUtil::IsStatusEnd()) {
        // Both hands go up, or a control would stay held after the battle or his death.
        Lift(Hand::LEFT);
        Lift(Hand::RIGHT);
        return;
    }
    constexpr float LOOK_EACH = 0.2f;
    if (time >= m_NextLook) {
        m_Plan.Think(*player, time);
        m_NextLook = time + LOOK_EACH;
    }
    constexpr float HABIT = 0.15f; // of each frame, while the battle moves in steps
    m_Plan.Watch(Clock::DeltaTime(), HABIT);
    if (m_Plan.What() == BattlePlan::Aim::CAMP)
        return Camp(*player, time);
    if (player->IsOnCampsite())
        Tap(BREAK_CAMP, time);
    Walk(*player, time);
    Fight(*player, time);
}

void BattleThumbs::Walk(const Obj_MainPlayer& player, float time) {
    Vector3 way = m_Plan.Way(player, time);
    if (Length(way) < 0.1f) {
        Lift(Hand::LEFT);
        return;
    }
    constexpr float CHECK_EACH = 0.7f, ASIDE = 0.6f, LEAST_WAY = 0.3f;
    // Every 0.7 seconds he checks whether he got anywhere. With the stick held and less than 0.3
    // covered he is stuck, and for 0.6 seconds he walks at a right angle to the wanted way.
    if (time > m_NextCheck) {
        m_NextCheck = time + CHECK_EACH;
        if (m_Left.isDown && Distance(player.Position().vec3(), m_Place) < LEAST_WAY)
            m_AsideUntil = time + ASIDE;
        m_Place = player.Position().vec3();
    }
    if (time < m_AsideUntil)
        way = {way.z, 0, -way.x};
    // The touch begins in the middle of the stick, since Slide counts from there.
    if (!m_Left.isDown)
        Press(Hand::LEFT, CentreOf(STICK), time);
    Slide(Hand::LEFT, OnScreen(way) * StickWay());
}

// Out of the way of what flies here, and away from the stronger.
bool BattleThumbs::Dodge(const Obj_MainPlayer& player, float time) {
    constexpr float SEEN = 8, TOO_LATE = 2, BAND = 1.5f;
    if (!player.CheckCanActivateSkill(SkillIndex::SI_DODGE, false))
        return false;
    bool isDue = m_Plan.What() == BattlePlan::Aim::FLEE;
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
        const Vector3 way = player.Position().vec3() - unit->Position().vec3();
        if (unit->OwnerObjID() == player.ObjID() || unit->GetForceType() == ForceType::FRIEND ||
            Length(way) > SEEN)
            continue;
        const Vector3 ahead = Normalized(unit->Forward().vec3());
        const float along = Dot(way, ahead);
        // A flying unit is a threat if he is more than 2 ahead of it and less than 1.5 beside its
        // line. At 5 ahead and 1 beside he rolls; at 5 ahead and 2 beside it passes him.
        isDue |= unit->IsOnTweenMove() && along > TOO_LATE && Length(way - ahead * along) < BAND;
    }
    if (isDue)
        Tap(ROLL, time);
    return isDue;
}

void BattleThumbs::Fight(const Obj_MainPlayer& player, float time) {
    if (m_Right.isDown)
        return Aim(player, time);
    if (Dodge(player, time))
        return;
    const Obj_Character* victim = m_Plan.Victim();
    if (victim == nullptr) {
        Change(player, time);
        return;
    }
    if (time < m_NextShot)
        return;
    const float distance = Distance(player.Position().vec3(), victim->Position().vec3());
    // The second weapon is tried first, and the main one only if that doesn't reach or isn't
    // ready.
    for (const auto& [weapon, button] :
         {std::pair(SkillIndex::SI_SUB_WEAPON, SECOND), {SkillIndex::SI_MAIN_WEAPON, FIRST}}) {
        if (distance > ReachOf(player, weapon) * 1.1f || !player.CheckCanActivateSkill(weapon, false))
            continue;
        Press(Hand::RIGHT, CentreOf(button), time);
        m_Errand = Errand::AIM;
        m_Aimed = weapon;
        return;
    }
}

// Follows the victim with the weapon and lets go when it reaches; a victim that has gone is not worth the
// blow.
void BattleThumbs::Aim(const Obj_MainPlayer& player, float time) {
    constexpr float AIM_TIME = 0.15f, LONGEST = 1.5f, PAUSE = 0.1f; // seconds
    const float since = time - m_Right.since;
    if (m_Errand == Errand::CHOOSE) {
        // Each slot lies a quarter turn after the one before: 1 to the right, 2 at the top.
        const float angle = static_cast<float>(m_ChosenSlot - 1) * std::numbers::pi_v<float> / 2;
        Slide(Hand::RIGHT, Vector2{std::cos(angle), std::sin(angle)} * AimWay());
        if (since > 0.35f)
            Lift(Hand::RIGHT);
        return;
    }
    const Vector3 goal = m_Plan.Lead(player);
    const float reach = ReachOf(player, m_Aimed);
    // The thumb slides in proportion to the distance: half the reach is half the way, but never
    // less than 0.4 of it.
    if (m_Plan.Victim())
        Slide(Hand::RIGHT, OnScreen(goal) * (AimWay() * std::clamp(Length(goal) / reach, 0.4f, 1.0f)));
    // Holds for at least 0.15 seconds, and for up to 1.5 while the victim is out of reach.
    if (since < AIM_TIME || (m_Plan.Victim() && Length(goal) > reach && since < LONGEST))
        return;
    // Lifting over the cancel area has to come after sliding there, or the weapon would go off.
    if (!m_Plan.Victim() || Length(goal) > reach)
        SlideTo(Hand::RIGHT, CentreOf(CANCEL));
    Lift(Hand::RIGHT);
    m_NextShot = time + PAUSE;
}

// While nobody is near, the band rests, heals and grows.
void BattleThumbs::Camp(const Obj_MainPlayer& player, float time) {
    Lift(Hand::LEFT);
    Lift(Hand::RIGHT);
    // Camp first, then healing, and recruiting only at full hit points.
    Tap(!player.IsOnCampsite() ? CAMP : player.ObjAttrLogic()->IsFullBlood() ? RECRUIT : HEAL, time);
}

// Takes the best second weapon that it has: holds the wheel's button and lets go to its side.
void BattleThumbs::Change(const Obj_MainPlayer& player, float time) {
    const TalentLogic& talents = *player.ObjTalentLogic();
    if (time < m_NextChange)
        return;
    for (const TalentSlot slot : {TalentSlot::TS_SUBWEAPON_RED, TalentSlot::TS_SUBWEAPON_YELLOW,
                                  TalentSlot::TS_SUBWEAPON_BLUE, TalentSlot::TS_SUBWEAPON_WHTITE}) {
        // The best come first, so at the one he already holds nothing better is left to find.
        if (slot == talents.CurEquipedTalentSlot())
            return;
        if (!talents.GetTalentUnLockStatus(slot))
            continue;
        // Set before it is known whether the change works; the next try comes after 5 seconds.
        m_NextChange = time + 5;
        m_ChosenSlot = static_cast<int32_t>(slot);
        m_Errand = Errand::CHOOSE;
        Press(Hand::RIGHT, CentreOf(WHEEL), time);
        return;
    }
}

} // namespace client
