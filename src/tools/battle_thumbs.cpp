#include "tools/battle_thumbs.h"

#include "battle/combat/talent_logic.h"
#include "battle/flow/combat_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "battle/world/scene_objects/obj_talent_card_item.h"
#include "core/math/utils_geometry.h"
#include "engine/input/input.h"
#include "engine/platform/screen.h"
#include "engine/render/utils_render.h"
#include "ui/framework/ui_manager.h"
#include "ui/toolkit/ui_touch_camera.h"

namespace client {

namespace {

constexpr const char *STICK = "MoveJoyStickRoot/Window/Stick/Ring",
                     *WEAPON = "SkillBarRoot/Right/MainWeapon/Button",
                     *SECOND = "SkillBarRoot/Right/SubWeapon/Button",
                     *ROLL = "SkillBarRoot/Right/Dodge/Button", *WHEEL = "SkillBarRoot/Wheel",
                     *CAMP = "SkillBarRoot/CampBtn/Start", *BREAK_CAMP = "SkillBarRoot/CampBtn/End",
                     *HEAL = "SkillBarRoot/Camp/Buy/Heal", *RECRUIT = "SkillBarRoot/Camp/Buy/Recruit";
constexpr float STICK_WAY = 0.11f; // of the screen's height

float DistanceOf(const Obj& one, const Obj& other) {
    return Length(one.Position().vec3() - other.Position().vec3());
}

const Obj_Tribe* NearestFoe(const Obj_MainPlayer& player) {
    const Obj_Tribe* nearest = nullptr;
    for (const Obj_Tribe* tribe : ObjRange<Obj_Tribe>()) {
        if (!tribe->IsDie() && !tribe->IsOwnOrFriend() &&
            (nearest == nullptr || DistanceOf(player, *tribe) < DistanceOf(player, *nearest)))
            nearest = tribe;
    }
    return nearest;
}

// The nearest thing of that kind that lies where it is safe.
template <typename T>
const Obj* NearestThing(const Obj_MainPlayer& player) {
    const Obj* nearest = nullptr;
    for (const T* thing : ObjRange<T>()) {
        if (CombatUtil::CheckInCurSafeArea(thing->Position(), MyFactor::zero) &&
            (nearest == nullptr || DistanceOf(player, *thing) < DistanceOf(player, *nearest)))
            nearest = thing;
    }
    return nearest;
}

// As the screen shows it, x to the right and y upwards.
Vector2 OnScreen(Vector3 way) {
    way.y = 0;
    way = Normalized(way);
    return {Dot(way, Utils::GetSceneOffsetPosByUI(1, 0)), Dot(way, Utils::GetSceneOffsetPosByUI(0, 1))};
}

// Where to go first on the way there.
Vector3 WayTo(const Obj_MainPlayer& player, MyInt3 goal) {
    NavPath path;
    if (!ObstacleManager::Instance().Mesh().FindPath(player.Position(), goal, path))
        return goal.vec3() - player.Position().vec3();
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
    if (place.x < 0)
        return;
    Of(hand) = {true, place, time};
    Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::BEGAN, place);
}

void BattleThumbs::Slide(Hand hand, Vector2 place) {
    if (Of(hand).isDown)
        Input::OnTouch(static_cast<int64_t>(hand), TouchPhase::MOVED, place);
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
    m_NextTap = time + 0.5f;
}

// ---- what to do

void BattleThumbs::Play(float time) {
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    if (player == nullptr || player->IsDie() || CombatUtil::IsStatusEnd()) {
        Lift(Hand::LEFT);
        Lift(Hand::RIGHT);
        return;
    }
    const Obj_Tribe* foe = NearestFoe(*player);
    if (Camp(*player, foe, time))
        return;
    Walk(*player, foe, time);
    Fight(*player, foe, time);
    Change(*player, time);
}

void BattleThumbs::Walk(const Obj_MainPlayer& player, const Obj_Tribe* foe, float time) {
    const bool isStrong = foe && player.ObjAttrLogic()->CurHp() >= foe->ObjAttrLogic()->CurHp();
    const float reach = player.GetSkillAutoNormalAimRange(SkillIndex::SI_MAIN_WEAPON).single();
    Vector3 way;
    if (!CombatUtil::CheckInEndCollapseSafeArea(player.Position(), MyFactor(2)))
        way = WayTo(player, CombatUtil::GetEndCollapseSafeAreaCenterPosition());
    else if (foe && !isStrong && DistanceOf(player, *foe) < reach * 1.5f)
        way = player.Position().vec3() - foe->Position().vec3();
    else if (const Obj* item = NearestThing<Obj_SceneItem>(player); item && DistanceOf(player, *item) < 12)
        way = WayTo(player, item->Position());
    else if (foe && isStrong && DistanceOf(player, *foe) > reach * 0.8f)
        way = WayTo(player, foe->Position());
    else if (const Obj* heap = NearestThing<Obj_TalentCardItem>(player))
        way = WayTo(player, heap->Position());
    if (way == Vector3()) {
        Lift(Hand::LEFT);
        return;
    }
    if (!m_Left.isDown)
        Press(Hand::LEFT, CentreOf(STICK), time);
    Slide(Hand::LEFT, m_Left.at + OnScreen(way) * (STICK_WAY * static_cast<float>(Screen::Height())));
}

// Holds the weapon for a moment, aims at the foe, and lets go.
void BattleThumbs::Fight(const Obj_MainPlayer& player, const Obj_Tribe* foe, float time) {
    constexpr float AIM_TIME = 0.35f, PAUSE = 0.15f;
    if (m_Right.isDown) {
        if (m_IsChoosing)
            Slide(Hand::RIGHT, m_Right.at + Vector2{0.08f * static_cast<float>(Screen::Height()), 0});
        else if (foe != nullptr)
            Slide(Hand::RIGHT, m_Right.at + OnScreen(foe->Position().vec3() - player.Position().vec3()) *
                                                (0.08f * static_cast<float>(Screen::Height())));
        if (time - m_Right.since > AIM_TIME) {
            Lift(Hand::RIGHT);
            m_IsChoosing = false;
            m_NextShot = time + PAUSE;
        }
        return;
    }
    const float reach = player.GetSkillAutoNormalAimRange(SkillIndex::SI_MAIN_WEAPON).single();
    if (foe == nullptr || time < m_NextShot || DistanceOf(player, *foe) > reach * 1.1f)
        return;
    const bool isHurt = player.ObjAttrLogic()->CurHp() * 2 < foe->ObjAttrLogic()->CurHp();
    if (isHurt && player.CheckCanActivateSkill(SkillIndex::SI_DODGE, false))
        Tap(ROLL, time);
    else
        Press(Hand::RIGHT,
              CentreOf(player.CheckCanActivateSkill(SkillIndex::SI_SUB_WEAPON, false) ? SECOND : WEAPON),
              time);
}

// While nobody is near, the band rests, heals and grows.
bool BattleThumbs::Camp(const Obj_MainPlayer& player, const Obj_Tribe* foe, float time) {
    constexpr float NEAR = 14;
    const int32_t meat = player.GetSceneItemResNumById(CombatManager::Instance().MeatItemId());
    const bool isHungryForMore = meat >= 8 || (meat >= 2 && !player.ObjAttrLogic()->IsFullBlood());
    const bool isQuiet = (foe == nullptr || DistanceOf(player, *foe) > NEAR) &&
                         CombatUtil::CheckInEndCollapseSafeArea(player.Position(), MyFactor::zero);
    if (player.IsOnCampsite() && (!isQuiet || !isHungryForMore)) {
        Tap(BREAK_CAMP, time);
        return false;
    }
    if (!isQuiet || !isHungryForMore)
        return false;
    Lift(Hand::LEFT);
    Lift(Hand::RIGHT);
    Tap(!player.IsOnCampsite() ? CAMP : player.ObjAttrLogic()->IsFullBlood() ? RECRUIT : HEAL, time);
    return true;
}

// Tries another second weapon now and then: holds the wheel's button and lets go to one side.
void BattleThumbs::Change(const Obj_MainPlayer& player, float time) {
    if (m_Right.isDown || time < m_NextChange || !player.ObjTalentLogic()->IsHaveUnLockSubWeaponTalent())
        return;
    m_NextChange = time + 20;
    Press(Hand::RIGHT, CentreOf(WHEEL), time);
    m_IsChoosing = m_Right.isDown;
}

} // namespace client
