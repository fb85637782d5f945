#pragma once

#include "engine/math/vector.h"

namespace client {

class Obj_MainPlayer;
class PreMoveTrailComponent;

// How far the player's own band is shown from where the battle has it: it sets out when he asks for that, and
// not when the turn comes back. The battle's own steps then use the lead up. Stops aren't shown ahead, or the
// band would slide on to where the battle stops it.
class BandLead {
public:
    static constexpr float PATIENCE = 2; // seconds until a turn that hasn't come is taken as lost

    void Wish(Vector3 way); // the last one sent; none: it shall stop
    void Drop() { *this = {}; }
    // Once a frame; `place` is the one without a lead. The trail is that of a roll whose turn hasn't come.
    void Update(const Obj_MainPlayer& player, Vector3 place, PreMoveTrailComponent* roll);

    Vector3 Offset() const { return m_Offset; }
    Vector3 Way() const { return m_IsWalking ? m_Way : Vector3(); } // while it walks before the battle does

private:
    bool MayWalk(const Obj_MainPlayer& player) const;
    void Shrink(float distance);
    void KeepOffWalls(const Obj_MainPlayer& player, Vector3 place);

    Vector3 m_Way, m_Offset;
    bool m_IsAnswered = true; // the battle has gone that way since
    bool m_ShallStop = true;
    bool m_IsWalking = false;
    float m_WaitTime = 0;  // seconds since it was sent
    Vector3 m_LastPlace;   // without the lead
    float m_RollShare = 0; // of the battle's own roll, which uses the lead up
};

} // namespace client
