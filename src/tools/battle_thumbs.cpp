/*
 * Plays a battle through touches: it reads the battle's objects, decides, and moves two thumbs
 * that reach the game by Input. In Play, Watch comes first, as the later steps go by the foe,
 * victim and reach that it finds. Then Camp may take the whole turn; else Walk moves the left
 * thumb, while Fight, Aim and Change share the right one. A held thumb stays down between calls,
 * and m_Errand says what the right one was pressed for.
 */
#include "tools/battle_thumbs.h"

#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_helper.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "core/clock.h"
#include "core/math/utils_geometry.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/render/utils_render.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

#include <algorithm>
#include <cmath>

namespace client {

namespace {

constexpr const char *STICK = "MoveJoyStickRoot/Window/Stick/Ring",
                     *WEAPON = "SkillBarRoot/Right/MainWeapon/Button",
                     *SECOND = "SkillBarRoot/Right/SubWeapon/Button",
                     *ROLL = "SkillBarRoot/Right/Dodge/Button", *WHEEL = "SkillBarRoot/Wheel",
                     *CANCEL = "SkillBarRoot/Cancel/Area", *CAMP = "SkillBarRoot/CampBtn/Start",
                     *BREAK_CAMP = "SkillBarRoot/CampBtn/End", *HEAL = "SkillBarRoot/Camp/Buy/Heal",
                     *RECRUIT = "SkillBarRoot/Camp/Buy/Recruit";
constexpr float SIGHT = 22; // world units to the screen's edge

// How far the thumbs slide at most, in pixels.
float StickWay() {
    return 0.11f * static_cast<float>(Screen::Height());
}
float AimWay() {
    return 0.08f * static_cast<float>(Screen::Height());
}

float DistanceOf(const Obj& one, const Obj& other) {
    return Length(one.Position().vec3() - other.Position().vec3());
}

// How far the weapon hits; 0 without one.
float ReachOf(const Obj_MainPlayer& player, SkillIndex weapon) {
    MyFactor least, most, distance;
    player.CheckCanSkillCoverPos(weapon, player.Position(), least, most, distance);
    return most.single();
}

// Than those around the foe together; half of them fight each other.
bool IsWeaker(const Obj_MainPlayer& player, const Obj_Character& foe) {
    constexpr float NEAR = 10;
    int32_t strength = 0;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        // A foe with 1000 and two companions with 600 each make 1600. A player with 1200 counts as
        // 1500 and is weaker; one with 1300 counts as 1625 and isn't. The foe, at distance 0 from
        // itself, counts in full.
        if (!tribe->IsDie() && !tribe->IsOwnOrFriend() && DistanceOf(foe, *tribe) < NEAR)
            strength += tribe->ObjAttrLogic()->CurHp() / (tribe == &foe ? 1 : 2);
    }
    return player.ObjAttrLogic()->CurHp() * 5 / 4 < strength;
}

template <typename T, typename F>
const T* Nearest(const Obj_MainPlayer& player, float range, F isWanted) {
    const T* nearest = nullptr;
    for (const T* thing : ObjRange<T>()) {
        const float distance = DistanceOf(player, *thing);
        // The range shrinks to each find, so a later thing must be nearer, and isWanted is asked
        // only about those that are.
        if (distance < range && isWanted(*thing)) {
            nearest = thing;
            range = distance;
        }
    }
    return nearest;
}

// What lies where it will be safe.
template <typename T>
const Obj* NearestThing(const Obj_MainPlayer& player, float range) {
    return Nearest<T>(player, range, [](const T& thing) {
        return !CombatUtil::IsHaveSafeArea() ||
               CombatUtil::CheckInEndCollapseSafeArea(thing.Position(), MyFactor::zero);
    });
}

const Obj_Tribe* NearestFoe(const Obj_MainPlayer& player) {
    return Nearest<Obj_Tribe>(
        player, SIGHT, [](const Obj_Tribe& tribe) { return !tribe.IsDie() && !tribe.IsOwnOrFriend(); });
}

// As the screen shows it, x to the right and y upwards.
Vector2 OnScreen(Vector3 way) {
    // The height is dropped before the length is made 1, so the result tells only a direction;
    // callers multiply it by the pixels to slide.
    way.y = 0;
    way = Normalized(way);
    return {Dot(way, Utils::GetSceneOffsetPosByUI(1, 0)), Dot(way, Utils::GetSceneOffsetPosByUI(0, 1))};
}

// Where to go first on the way there.
Vector3 WayTo(const Obj_MainPlayer& player, MyInt3 goal) {
    NavPath path;
    // The result is an offset from the player, not a place. Without a path it points straight at
    // the goal.
    if (!ObstacleManager::Instance().Mesh().FindPath(player.Position(), goal, path))
        return goal.vec3() - player.Position().vec3();
    // Points within 0.8 units are as good as reached and would give no steady direction, so the
    // first one beyond counts. With none the way is empty and Walk lifts the stick.
    for (const MyInt3& point : path.points) {
        const Vector3 way = point.vec3() - player.Position().vec3();
        if (Length(way) > 0.8f)
            return way;
    }
    return {};
}

} // namespace

Vector2 BattleThumbs::CentreOf(const char* path) {
    const std::string_view text(path);
    const size_t slash = text.find('/');
    const Node* panel =
        UIManager::Instance() ? UIManager::Instance()->GetUIObjByPath(text.substr(0, slash)) : nullptr;
    const Node* node = panel ? panel->Find(std::string(text.substr(slash + 1))) : nullptr;
    const Camera* camera = UITouchCamera::CurrentCamera();
    if (node == nullptr || camera == nullptr || !node->IsActive())
        return {-1, -1};
    const Vector3 point = camera->WorldToScreen(node->Position());
    return {point.x, point.y};
}

// ---- thumbs

void BattleThumbs::Press(Hand hand, Vector2 place, float time) {
    // CentreOf gives a negative x for a button that is missing or hidden. The thumb then stays up,
    // and Slide and Lift do nothing until a Press succeeds.
    if (place.x < 0)
        return;
    Of(hand) = {true, place, place, time};
    Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::BEGAN, place);
}

void BattleThumbs::Slide(Hand hand, Vector2 way) {
    Thumb& thumb = Of(hand);
    // Counted from where the thumb went down, so repeated calls set the way anew and don't add up.
    if (thumb.isDown)
        Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::MOVED, thumb.at = thumb.began + way);
}

void BattleThumbs::Lift(Hand hand) {
    if (std::exchange(Of(hand).isDown, false))
        Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::ENDED, Of(hand).at);
}

void BattleThumbs::Tap(const char* path, float time) {
    if (m_Right.isDown || time < m_NextTap)
        return;
    Press(Hand::RIGHT, CentreOf(path), time);
    Lift(Hand::RIGHT);
    // This holds after a button that wasn't there as well, so the next try waits half a second
    // too.
    m_NextTap = time + 0.5f;
}

// ---- what it sees

void BattleThumbs::Watch(const Obj_MainPlayer& player, float time) {
    m_Foe = NearestFoe(player);
    m_Reach = 0;
    for (const SkillIndex weapon : {SkillIndex::SI_MAIN_WEAPON, SkillIndex::SI_SUB_WEAPON})
        m_Reach = std::max(m_Reach, ReachOf(player, weapon));
    m_Victim = m_Foe;
    // Beyond one and a half reaches the foe is left alone, and an NPC near by becomes the victim,
    // if there is one.
    if (m_Foe == nullptr || DistanceOf(player, *m_Foe) > m_Reach * 1.5f)
        m_Victim = ObjHelper::GetClosetDisatanceEnemyNpc(&player, MyFactor(15), true, true);

    const int32_t victimId = m_Victim ? m_Victim->ObjID() : -1;
    const Vector3 place = m_Victim ? m_Victim->Position().vec3() : Vector3();
    // A change of victim makes the place jump, which would look like a huge speed. Otherwise each
    // frame takes over 15 percent of the newly measured speed, to smooth the steps: after rest, a
    // steady 3 units a second shows as 0.45, then as 0.83.
    if (std::exchange(m_VictimId, victimId) != victimId)
        m_VictimSpeed = {};
    else if (Clock::DeltaTime() > 0) // the battle moves in steps
        m_VictimSpeed += ((place - m_VictimPlace) / Clock::DeltaTime() - m_VictimSpeed) * 0.15f;
    m_VictimPlace = place;

    if (time < m_NextLook)
        return;
    constexpr float LOOK_EACH = 0.7f, ASIDE = 0.6f, LEAST_WAY = 0.3f;
    m_NextLook = time + LOOK_EACH;
    // The stick is held, yet the player has moved less than 0.3 units since the last look, so
    // something is in the way. Walking aside for 0.6 seconds ends before the next look, 0.7
    // seconds on.
    const bool isStuck = m_Left.isDown && Length(player.Position().vec3() - m_Place) < LEAST_WAY;
    m_Place = player.Position().vec3();
    if (isStuck)
        m_AsideUntil = time + ASIDE;
}

Vector3 BattleThumbs::Lead(float seconds) const {
    return m_VictimPlace + m_VictimSpeed * seconds;
}

// ---- what to do

void BattleThumbs::Play(float time) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || player->IsDie() || CombatUtil::IsStatusEnd()) {
        // Held touches must end here, as the steps that would lift them are no longer reached.
        Lift(Hand::LEFT);
        Lift(Hand::RIGHT);
        return;
    }
    Watch(*player, time);
    if (Camp(*player, time))
        return;
    Walk(*player, time);
    Fight(*player, time);
    Change(*player, time);
}

// The way on: out of the mist first, away from the stronger, around whom it fights, then to what one can get.
Vector3 BattleThumbs::WhereTo(const Obj_MainPlayer& player, float time) const {
    const Vector3 own = player.Position().vec3();
    const MyInt3 safe = CombatUtil::GetEndCollapseSafeAreaCenterPosition();
    const bool hasMist = CombatUtil::IsHaveSafeArea();
    if (hasMist && Length(safe.vec3() - own) > 6 &&
        !CombatUtil::CheckInEndCollapseSafeArea(player.Position(), MyFactor(3)))
        return WayTo(player, safe);

    const float distance = m_Foe ? DistanceOf(player, *m_Foe) : SIGHT;
    if (distance < m_Reach * 2 && IsWeaker(player, *m_Foe)) {
        const Vector3 away = Normalized(own - m_Foe->Position().vec3());
        return hasMist ? away + Normalized(safe.vec3() - own) * 0.6f : away;
    }
    if (distance < m_Reach * 1.5f) {
        const Vector3 to = Normalized(m_Foe->Position().vec3() - own);
        // The side changes every 2 seconds. With a reach of 10 the player closes in from beyond
        // 8.5 units, backs off below 5 and only circles in between.
        const float side = std::fmod(time, 4.0f) < 2 ? 1.0f : -1.0f; // hard to hit
        const float nearer = distance > m_Reach * 0.85f ? 1.0f : distance < m_Reach * 0.5f ? -1.0f : 0.0f;
        return to * nearer + Vector3{to.z, 0, -to.x} * (side * 0.8f);
    }
    // From here on the order is the ranking: the first kind of thing found decides, even if
    // something of a later kind lies nearer.
    if (const Obj* item = NearestThing<Obj_SceneItem>(player, 12))
        return WayTo(player, item->Position());
    bool hasBase = false, hasColor = false;
    if (const Obj* altar =
            ObjHelper::GetClosetAltar(&player, player.Position(), MyFactor::zero, hasMist, MyFactor::zero,
                                      false, true, true, true, true, nullptr, hasBase, hasColor))
        return DistanceOf(player, *altar) > 1 ? WayTo(player, altar->Position()) : Vector3();
    if (const Obj* weapon = NearestThing<Obj_TalentCardItem>(player, 25))
        return WayTo(player, weapon->Position());
    if (m_Foe && distance < SIGHT && !IsWeaker(player, *m_Foe))
        return WayTo(player, m_Foe->Position());
    // Stops at 0.7 of the reach, where the victim is well within it; the empty way makes Walk lift
    // the stick.
    if (m_Victim)
        return DistanceOf(player, *m_Victim) > m_Reach * 0.7f ? WayTo(player, m_Victim->Position())
                                                              : Vector3();
    if (const Obj* heap = NearestThing<Obj_ResourceHeap>(player, 60))
        return DistanceOf(player, *heap) > 1 ? WayTo(player, heap->Position()) : Vector3();
    return hasMist && Length(safe.vec3() - own) > 5 ? WayTo(player, safe) : Vector3();
}

void BattleThumbs::Walk(const Obj_MainPlayer& player, float time) {
    Vector3 way = WhereTo(player, time);
    if (Length(way) < 0.1f) {
        Lift(Hand::LEFT);
        return;
    }
    // A quarter turn on the ground, to get round what Watch has noticed.
    if (time < m_AsideUntil)
        way = {way.z, 0, -way.x};
    if (!m_Left.isDown)
        Press(Hand::LEFT, CentreOf(STICK), time);
    Slide(Hand::LEFT, OnScreen(way) * StickWay());
}

void BattleThumbs::Fight(const Obj_MainPlayer& player, float time) {
    if (m_Right.isDown)
        return Aim(player, time);
    const bool isHunted = m_Foe && DistanceOf(player, *m_Foe) < m_Reach * 1.2f && IsWeaker(player, *m_Foe);
    const bool isInMist =
        CombatUtil::IsHaveSafeArea() && !CombatUtil::CheckInCurSafeArea(player.Position(), MyFactor::zero);
    if ((isHunted || isInMist) && player.CheckCanActivateSkill(SkillIndex::SI_DODGE, false))
        return Tap(ROLL, time); // where the tribe looks, which is away
    if (m_Victim == nullptr || time < m_NextShot)
        return;
    // The second weapon is tried first, the main one if that is too short or not ready. Pressing
    // begins at 1.2 reaches already, since Aim can hold the thumb until the victim comes within
    // one.
    for (const auto& [weapon, button] :
         {std::pair(SkillIndex::SI_SUB_WEAPON, SECOND), {SkillIndex::SI_MAIN_WEAPON, WEAPON}}) {
        if (DistanceOf(player, *m_Victim) > ReachOf(player, weapon) * 1.2f ||
            !player.CheckCanActivateSkill(weapon, false))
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
    constexpr float AIM_TIME = 0.15f, LONGEST = 1.5f, PAUSE = 0.1f, FLIGHT = 0.3f; // seconds
    const float since = time - m_Right.since;
    if (m_Errand == Errand::CHOOSE) {
        Slide(Hand::RIGHT, Vector2{1, 0} * AimWay());
        if (since > 0.35f)
            Lift(Hand::RIGHT);
        return;
    }
    const Vector3 goal = Lead(FLIGHT) - player.Position().vec3();
    const float reach = ReachOf(player, m_Aimed);
    // The slide grows with the distance: 7 units at a reach of 10 give 0.7 of AimWay. It stays
    // between 0.4 and the whole of it.
    if (m_Victim)
        Slide(Hand::RIGHT, OnScreen(goal) * (AimWay() * std::clamp(Length(goal) / reach, 0.4f, 1.0f)));
    // Aims for at least 0.15 seconds, and waits up to 1.5 for a victim that is out of reach. If
    // the victim is gone, 0.15 is enough.
    if (since < AIM_TIME || (m_Victim && Length(goal) > reach && since < LONGEST))
        return;
    // The thumb goes to the cancel area before it is lifted, which calls the blow off. Slide
    // counts from the press and can't take a fixed place, so m_Right.at is set here for Lift to
    // end the touch there.
    if (m_Victim == nullptr || Length(goal) > reach)
        Input::OnTouch(static_cast<int64_t>(Hand::RIGHT), TouchPhase::MOVED, m_Right.at = CentreOf(CANCEL));
    Lift(Hand::RIGHT);
    m_NextShot = time + PAUSE;
}

// While nobody is near, the band rests, heals and grows.
bool BattleThumbs::Camp(const Obj_MainPlayer& player, float time) {
    constexpr float NEAR = 16;
    const int32_t meat = player.GetSceneItemResNumById(CombatManager::Instance().MeatItemId());
    // Eight pieces are enough to camp at any health, two only when the player is hurt.
    const bool isHungryForMore = meat >= 8 || (meat >= 2 && !player.ObjAttrLogic()->IsFullBlood());
    const bool isQuiet = (m_Foe == nullptr || DistanceOf(player, *m_Foe) > NEAR) &&
                         (!CombatUtil::IsHaveSafeArea() ||
                          CombatUtil::CheckInEndCollapseSafeArea(player.Position(), MyFactor::zero));
    if (player.IsOnCampsite() && (!isQuiet || !isHungryForMore)) {
        // Should Tap refuse, the player is still on the campsite and the next turn tries again.
        // Returning false lets walking and fighting go on meanwhile.
        Tap(BREAK_CAMP, time);
        return false;
    }
    if (!isQuiet || !isHungryForMore || (!player.IsOnCampsite() && !player.IsEnableCampsite()))
        return false;
    Lift(Hand::LEFT);
    Lift(Hand::RIGHT);
    // One step at a time: pitch the camp, heal until full, then recruit. Tap needs the right thumb
    // free, hence the lift above, and spaces the steps by half a second, while the player stays
    // put.
    Tap(!player.IsOnCampsite() ? CAMP : player.ObjAttrLogic()->IsFullBlood() ? RECRUIT : HEAL, time);
    return true;
}

// Tries another second weapon now and then: holds the wheel's button and lets go to one side.
void BattleThumbs::Change(const Obj_MainPlayer& player, float time) {
    // Fight has run before this, so a shot begun in the same turn keeps the thumb.
    if (m_Right.isDown || time < m_NextChange || !player.ObjTalentLogic()->IsHaveUnLockSubWeaponTalent())
        return;
    m_NextChange = time + 20;
    Press(Hand::RIGHT, CentreOf(WHEEL), time);
    // Only the press happens here. In the next turns Fight passes the held thumb to Aim, which
    // slides it aside and lifts it after 0.35 seconds.
    m_Errand = Errand::CHOOSE;
}

} // namespace client
