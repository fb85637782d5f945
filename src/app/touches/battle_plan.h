#pragma once

#include "core/math/my_int3.h"
#include "engine/math/vector.h"
#include "event/listening.h"

#include <cstdint>
#include <functional>
#include <vector>

namespace client {

class Obj;
class Obj_Character;
class Obj_Tribe;

// What a sensible player wants next, from what the screen and the map show him: grow first, keep out of the
// mist and away from stronger bands, then fight whom he can beat.
class BattlePlan {
public:
    enum class Aim { GO, FIGHT, FLEE, CAMP };

    explicit BattlePlan(bool isPeaceful = false); // runs from everybody

    void Think(const Obj_Tribe& player, float time); // as often as a player looks around

    Aim What() const { return m_Aim; }
    Vector3 Way(const Obj_Tribe& player, float time); // to walk now; zero to stand
    const Obj_Character* Victim() const;              // whom to hit; none
    // How the victim moves, whenever the battle does. A habit from 0 to 1: what its last step counts.
    void Watch(float seconds, float habit);
    Vector3 Lead(const Obj_Tribe& player) const; // from the weapon to where the victim will be

    static float ReachOf(const Obj_Tribe& player); // of the main weapon

private:
    struct Goal {
        int32_t objId = -1;
        MyInt3 place;
        float rate = 0; // what it brings for each second
        float near = 0; // how near one has to come
    };

    struct Foe {
        int32_t objId = -1;
        MyInt3 place;
        float hp = 0, distance = 0;
    };

    void OnNotice(int32_t messageId, ValueList);
    bool HasToStrike(const Obj_Tribe& player) const;
    void SeeFoes(const Obj_Tribe& player);
    float Danger() const;            // in hit points that may fight the player
    float Heat(Vector3 place) const; // of the fires there
    void SeeThings(const Obj_Tribe& player, float time);
    void Consider(const Obj_Tribe& player, const Obj& thing, float worth, float seconds, float near);
    void Decide(const Obj_Tribe& player);
    bool WantsCamp(const Obj_Tribe& player) const;
    const Obj_Tribe* LastRival(const Obj_Tribe& player) const;
    MyInt3 PlaceToSearch(const Obj_Tribe& player, float time);
    Vector3 BestStep(const Obj_Tribe& player, float length,
                     const std::function<float(Vector3 place)>& score) const;
    Vector3 StepInFight(const Obj_Tribe& player, float time);
    Vector3 WantedWay(const Obj_Tribe& player, float time);
    Vector3 StepAway(const Obj_Tribe& player) const;

    Listening m_Listening;
    bool m_IsPeaceful;
    bool m_IsWornOut = false; // he has read that the battle takes hit points from who strikes nobody
    Aim m_Aim = Aim::GO;
    std::vector<Foe> m_Foes; // seen at the last look, the nearest first
    std::vector<Vector3> m_Fires;
    Goal m_Goal, m_Best;
    int32_t m_VictimId = -1, m_WatchedId = -1;
    Vector3 m_VictimPlace, m_VictimSpeed;
    float m_GoalSince = 0;
    int32_t m_GivenUp = -1; // what could not be had
    float m_Side = 1;       // around whom one fights
    float m_NextSide = 0;
    float m_WallSide = 1; // on which one walks around what is in the way
    MyInt3 m_Search;
    float m_SearchUntil = 0;
};

} // namespace client
