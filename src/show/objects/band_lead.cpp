/*
 * Works out an offset by which the player's band is shown ahead of its place in the battle. Wish
 * notes the way that was asked for, and Update lets the offset grow until the battle is seen going
 * that way, PATIENCE has run out or the band may not walk. After that the battle's own steps, its
 * roll or plain time shrink it to nothing. Whatever changed it, KeepOffWalls comes last and cuts
 * it to what the ground allows.
 */
#include "show/objects/band_lead.h"

#include "battle/objects/tribe/obj_main_player.h"
#include "battle/skills/skill/skill_logic_tribe.h"
#include "battle/world/movement_logic.h"
#include "battle/world/obstacle_manager.h"
#include "core/clock.h"
#include "show/objects/pre_move_trail_component.h"

#include <algorithm>
#include <utility>

namespace client {

namespace {

constexpr float AHEAD = 0.5f;           // of the speed that it will have
constexpr float FARTHEST = 2.2f;        // units
constexpr float USED_UP = 0.35f;        // of the speed, while the band walks on
constexpr float USED_UP_TO_STOP = 0.6f; // the same, once it shall stop
constexpr float BACK_SPEED = 0.25f;     // units a second, where it stands
constexpr float BACK_RATE = 2;          // shares a second, there, too
constexpr float ROLL_WAY = 4.2f;        // units in which a roll uses it up

Vector3 SpeedOf(const Obj_MainPlayer& player) {
    return player.IsMoving() ? Normalized(player.ObjMovementLogic()->GetCurMoveDir().vec3()) *
                                   player.GetAttrMoveSpeed().single()
                             : Vector3();
}

// A product above 0.99 lets the two ways differ by about 8 degrees.
bool IsGoing(const Obj_MainPlayer& player, Vector3 way) {
    constexpr float SAME = 0.99f; // the way travels as a whole number
    return player.IsMoving() &&
           Dot(Normalized(player.ObjMovementLogic()->MoveDirection().vec3()), way) > SAME;
}

bool IsRolling(const Obj_MainPlayer& player) {
    return player.IsOnMoveTrail() && player.ObjSkillLogic() && player.ObjSkillLogic()->IsOnDodgeIndex();
}

} // namespace

void BandLead::Wish(Vector3 way) {
    // Must be read before m_ShallStop is overwritten, since it asks about the wish before this
    // one. The same way sent again keeps m_WaitTime running, or steady sending would put off the
    // end of PATIENCE again and again. After a stop the same way counts as a new wish.
    const bool isAskedAgain = !m_ShallStop && !m_IsAnswered && Distance(way, m_Way) < 0.01f;
    m_ShallStop = way == Vector3();
    if (m_ShallStop || isAskedAgain)
        return;
    m_Way = way;
    m_IsAnswered = false;
    m_WaitTime = 0;
}

// As far as one can tell now.
bool BandLead::MayWalk(const Obj_MainPlayer& player) const {
    const SkillLogic_Tribe* skills = player.ObjSkillLogic();
    const bool isBusy = skills && skills->GetActivateSkillAction() && !skills->IsOnTauntIndex();
    return (!player.IsDie() || player.IsGhost()) && !isBusy && player.IsEnableMove() &&
           !player.IsOnMoveTrail() && !player.IsOnCampsite();
}

void BandLead::Update(const Obj_MainPlayer& player, Vector3 place, PreMoveTrailComponent* roll) {
    if (player.ObjMovementLogic() == nullptr)
        return Drop();
    const float seconds = Clock::DeltaTime(), speed = player.GetAttrMoveSpeed().single();
    m_WaitTime += seconds;
    // How far the battle itself moved the band since the last Update; the lead has no part in it.
    const float gone = Distance(std::exchange(m_LastPlace, place), place);
    // Set as the roll begins and then kept: a lead of 2.1 gives a share of 0.5, so each unit
    // rolled takes off 0.5 and 4.2 units use it up. Without a lead it stays 0 and the other
    // branches apply.
    if (const bool isRolling = IsRolling(player); isRolling && m_RollShare <= 0)
        m_RollShare = Length(m_Offset) / ROLL_WAY;
    else if (!isRolling && (gone <= 0 || player.IsMoving())) // what is shown of a roll ends after it
        m_RollShare = 0;
    // Once true it stays so until Wish takes a new way, even if the band turns elsewhere.
    m_IsAnswered = m_IsAnswered || IsGoing(player, m_Way);
    const bool isOnItsWay = !m_IsAnswered && m_WaitTime < PATIENCE && MayWalk(player);
    // If a stop is asked for while the turn is still awaited and the battle's band stands, none of
    // the branches below applies and the lead is held as it is.
    m_IsWalking = isOnItsWay && !m_ShallStop && roll == nullptr;
    if (m_RollShare > 0) {
        Shrink(gone * m_RollShare);
    } else if (roll != nullptr) {
        roll->Update();
        const Vector3 step = roll->GetCurMoveDistance();
        m_Offset += Vector3{step.x, 0, step.z} * AHEAD;
    } else if (m_IsWalking) {
        // Half the difference between the wanted and the present velocity. At speed 4 a standing
        // band gains 2 units a second; one that still runs the opposite way gains 4, which just
        // cancels its run on screen.
        m_Offset += (m_Way * speed - SpeedOf(player)) * (AHEAD * seconds);
    } else if (player.IsMoving()) {
        Shrink(speed * seconds * (m_ShallStop ? USED_UP_TO_STOP : USED_UP));
    } else if (!isOnItsWay) {
        // A lead of 1 goes back at 2 units a second. Below 0.125 the fixed speed takes over, or
        // the last bit would only get smaller and never reach zero.
        Shrink(std::max(BACK_SPEED, Length(m_Offset) * BACK_RATE) * seconds);
    }
    KeepOffWalls(player, place);
}

void BandLead::Shrink(float distance) {
    m_Offset = MoveTowards(m_Offset, Vector3(), distance);
}

void BandLead::KeepOffWalls(const Obj_MainPlayer& player, Vector3 place) {
    const float length = Length(m_Offset);
    if (length <= 0)
        return;
    const float radius = player.Radius().single();
    const Vector3 way = m_Offset / length;
    float most = std::min(length, FARTHEST);
    // The line reaches one radius past the lead, so that the band's edge and not its middle stops
    // at the wall. With a radius of 0.5 and a hit 1.5 away, a lead of 1 is left; a wall nearer
    // than the radius leaves none.
    const NavMesh& mesh = ObstacleManager::Instance().Mesh();
    if (NavHit hit;
        !mesh.IsEmpty() && mesh.Linecast(MyInt3(place), MyInt3(place + way * (most + radius)), -1, hit))
        most = std::clamp(Distance(place, Vector3{hit.point.vec3().x, place.y, hit.point.vec3().z}) - radius,
                          0.0f, most);
    m_Offset = way * most;
}

} // namespace client
