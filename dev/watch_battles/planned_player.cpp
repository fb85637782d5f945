/*
 * Turns the aims of a battle plan into calls that move, aim and strike for one tribe, once each
 * turn. Play lets the plan think, then either camps or walks and fights, so the two never mix in a
 * turn. m_IsWalking and m_IsAiming remember what was begun, so that it can be stopped or cancelled
 * later. The m_Next times hold actions back until the given time has passed them, so that time has
 * to run forwards.
 */
#include "planned_player.h"

#include "battle/flow/combat_util.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/campsite_logic.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/objects/tribe/talent_logic.h"
#include "battle/world/obj_range.h"
#include "config/tables/tab_campsite_res_consume.h"
#include "core/define/turn_time.h"

namespace client {

namespace {

MyInt3 DirectionOf(Vector3 way) {
    // Without its height the way stays level, and a slope can't shorten the direction.
    way.y = 0;
    return MyInt3(Normalized(way));
}

float ReachOf(const Obj_Tribe& player, SkillIndex weapon) {
    MyFactor least, most, distance;
    player.CheckCanSkillCoverPos(weapon, player.Position(), least, most, distance);
    return most.single();
}

constexpr float TAP_EACH = 0.5f; // seconds

} // namespace

void PlannedPlayer::Play(Obj_Tribe& player, float time) {
    if (!CombatUtil::IsStatusOpen())
        return;
    if (player.IsDie()) {
        m_IsAiming = m_IsWalking = false;
        return;
    }
    constexpr float LOOK_EACH = 0.2f;
    // The plan thinks anew at most five times a second, but Watch below runs in every turn that
    // gets this far.
    if (time >= m_NextLook) {
        m_Plan.Think(player, time);
        m_NextLook = time + LOOK_EACH;
    }
    constexpr float TURN = TURN_TIME * 0.001f, HABIT = 0.28f;
    m_Plan.Watch(TURN, HABIT);
    if (m_Plan.What() == BattlePlan::Aim::CAMP)
        return Camp(player, time);
    // The site is left before walking. m_NextTap is shared with Camp and Dodge, so leaving also
    // holds back a dodge for half a second.
    if (player.IsOnCampsite() && time > m_NextTap) {
        player.EndCampsite(true, false);
        m_NextTap = time + TAP_EACH;
    }
    Walk(player, m_Plan.Way(player, time), time);
    Fight(player, time);
}

void PlannedPlayer::Walk(Obj_Tribe& player, Vector3 way, float time) {
    constexpr float CHECK_EACH = 0.7f, ASIDE = 0.6f, LEAST_WAY = 0.3f;
    if (Length(way) < 0.1f) {
        if (m_IsWalking)
            player.StopMove();
        m_IsWalking = false;
        return;
    }
    // Who walked less than 0.3 since the last look is stuck and goes sideways for a while. Stuck
    // at 10.7, he goes aside until 11.3, and the next look comes after 11.4, when he is on the
    // plan's way again.
    if (time > m_NextCheck) {
        m_NextCheck = time + CHECK_EACH;
        if (m_IsWalking && Distance(player.Position().vec3(), m_Place) < LEAST_WAY)
            m_AsideUntil = time + ASIDE;
        m_Place = player.Position().vec3();
    }
    // A quarter turn, always to the same side: (1, 0, 0) becomes (0, 0, -1).
    if (time < m_AsideUntil)
        way = {way.z, 0, -way.x};
    player.MoveToDirection(DirectionOf(way));
    m_IsWalking = true;
}

// Out of the way of what flies here, and away from the stronger.
bool PlannedPlayer::Dodge(Obj_Tribe& player, float time) {
    constexpr float SEEN = 8, TOO_LATE = 2, BAND = 1.5f;
    if (time < m_NextTap || !player.CheckCanActivateSkill(SkillIndex::SI_DODGE, false))
        return false;
    // In flight a dodge is due as soon as the skill is ready, even if nothing flies here.
    bool isDue = m_Plan.What() == BattlePlan::Aim::FLEE;
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
        const Vector3 way = player.Position().vec3() - unit->Position().vec3();
        const bool isFriends = !CombatUtil::IsCurrentModePK() && unit->GetTeamType() == player.GetTeamType();
        if (unit->OwnerObjID() == player.ObjID() || isFriends || Length(way) > SEEN)
            continue;
        const Vector3 ahead = Normalized(unit->Forward().vec3());
        // How far the player lies ahead on the unit's path; what is left of the way is how far it
        // will miss him. At 5 ahead and 1 aside a dodge is due; at 5 ahead and 2 aside it isn't,
        // nor once the unit is past, where this is below 0.
        const float along = Dot(way, ahead);
        isDue |= unit->IsOnTweenMove() && along > TOO_LATE && Length(way - ahead * along) < BAND;
    }
    if (isDue) {
        player.UseSkill(SkillIndex::SI_DODGE, player.Forward());
        m_NextTap = time + TAP_EACH;
    }
    return isDue;
}

// Ahead of the victim, as soon as the weapon reaches; one that has gone is not worth the blow.
void PlannedPlayer::Strike(Obj_Tribe& player, float time) {
    constexpr float AIM_TIME = 0.15f, LONGEST = 1.65f, PAUSE = 0.1f; // seconds
    const Vector3 way = m_Plan.Lead(player);
    const float held = time - m_AimedSince;
    const bool isTooFar = Length(way) > ReachOf(player, m_Aimed);
    // An aim is held for 0.15 s at least, and up to 1.65 s while the victim is out of reach. If
    // the victim is lost, it ends after the 0.15 s, with a cancel instead of a blow.
    if (held < AIM_TIME || (m_Plan.Victim() && isTooFar && held < LONGEST))
        return;
    m_IsAiming = false;
    if (!m_Plan.Victim() || isTooFar)
        player.AimSkillTargetCancel(m_Aimed, DirectionOf(way));
    else
        player.UseSkill(m_Aimed, DirectionOf(way));
    m_NextShot = time + PAUSE;
}

void PlannedPlayer::Fight(Obj_Tribe& player, float time) {
    if (m_IsAiming)
        return Strike(player, time);
    if (Dodge(player, time))
        return;
    const Obj_Character* victim = m_Plan.Victim();
    if (!victim)
        return TakeBestWeapon(player, time);
    if (time < m_NextShot)
        return;
    const Vector3 way = victim->Position().vec3() - player.Position().vec3();
    // The second weapon goes first, and the main one only if that can't be used. Aiming begins a
    // tenth beyond the reach, 5.5 for a reach of 5, because Strike waits until the victim is near
    // enough.
    for (const SkillIndex weapon : {SkillIndex::SI_SUB_WEAPON, SkillIndex::SI_MAIN_WEAPON}) {
        if (Length(way) > ReachOf(player, weapon) * 1.1f || !player.CheckCanActivateSkill(weapon, false))
            continue;
        player.AimSkillTargetStart(weapon, DirectionOf(way));
        m_IsAiming = true;
        m_Aimed = weapon;
        m_AimedSince = time;
        return;
    }
}

void PlannedPlayer::Camp(Obj_Tribe& player, float time) {
    if (m_IsWalking)
        player.StopMove();
    m_IsWalking = false;
    if (m_IsAiming)
        player.AimSkillTargetCancel(m_Aimed, player.Forward());
    m_IsAiming = false;
    if (time < m_NextTap)
        return;
    m_NextTap = time + TAP_EACH;
    if (!player.IsOnCampsite()) {
        player.BeginCampsite(false);
        return;
    }
    const auto offer =
        player.ObjAttrLogic()->IsFullBlood() ? CampsiteResBtnType::ADD_HPMAX : CampsiteResBtnType::ADD_HP;
    // Without an offer nothing is consumed, and the next try comes half a second later.
    if (const Tab_CampsiteResConsume* row = CampsiteLogic::OfferTo(player, offer))
        player.CampsiteResConsume(offer, row->Id);
}

void PlannedPlayer::TakeBestWeapon(Obj_Tribe& player, float time) {
    constexpr float CHANGE_EACH = 5;
    TalentLogic& talents = *player.ObjTalentLogic();
    if (time < m_NextChange)
        return;
    // From the best slot to the least. The first that is equipped or unlocked ends the search, so
    // a weapon is never changed for a lesser one.
    for (const TalentSlot slot : {TalentSlot::TS_SUBWEAPON_RED, TalentSlot::TS_SUBWEAPON_YELLOW,
                                  TalentSlot::TS_SUBWEAPON_BLUE, TalentSlot::TS_SUBWEAPON_WHTITE}) {
        if (slot == talents.CurEquipedTalentSlot())
            return;
        if (!talents.GetTalentUnLockStatus(slot))
            continue;
        m_NextChange = time + CHANGE_EACH;
        talents.DelayEquipTalentCardData(slot);
        return;
    }
}

} // namespace client
