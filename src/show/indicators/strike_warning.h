#pragma once

#include "engine/scene/node.h"

namespace client {

class Obj_Character;

// Shows on the ground what a foe's strike is about to hurt: a lane for what flies, a circle for what comes
// down. Only strikes that may reach the player's band show, else a great fight would be all orange.
//
// One that follows an aim shows where the strike would go, from the moment in which the foe draws back.
class StrikeWarning : public Component {
    CLIENT_COMPONENT(StrikeWarning, Component)
public:
    Ref<Node> m_Area;
    Ref<Node> m_Lane, m_Circle; // each with an Area, its Rim, the Shade round that, and perhaps a Filling
    float m_FillTime = 0.5f;    // seconds until the lane is full
    float m_FallTime = 1.1f;    // and the circle
    bool m_FollowsAim = false;

    void OnEnable() override;
    void Update() override;
    void LateUpdate() override;

    struct Reach {
        Vector3 direction;
        float distance = 0, width = 0; // of a circle: how far its middle is, and its radius
        bool isCircle = false;

        bool IsNear(Vector3 from, Vector3 band) const; // whether it may hurt somebody of a band there
    };

private:
    static Reach ReachOf(const Obj_Character& attacker);
    static void TurnToTarget(const Obj_Character& attacker, Reach& reach);
    static bool IsFoe(const Obj_Character& attacker);
    void Begin();
    bool Show(const Obj_Character* attacker); // false when it concerns nobody here
    void Place();
    void Resize(const char* name, float part, float more) const;

    bool m_IsDue = false;
    float m_Time = 0;
    Reach m_Reach;
    Vector3 m_Place;
    Quaternion m_Rotation;
};

} // namespace client
