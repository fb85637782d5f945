#pragma once

#include "app/touches/battle_plan.h"

namespace client {

enum class SkillIndex : int32_t;

// Steers somebody by the same plan as the two thumbs of "--touches auto", but without a screen to touch:
// its battles go some ten times as fast, and end much alike.
class PlannedPlayer {
public:
    explicit PlannedPlayer(bool isPeaceful) : m_Plan(isPeaceful) {}

    void Play(Obj_Tribe& player, float time); // each turn; seconds

private:
    void Walk(Obj_Tribe& player, Vector3 way, float time);
    void Fight(Obj_Tribe& player, float time);
    void Strike(Obj_Tribe& player, float time);
    bool Dodge(Obj_Tribe& player, float time);
    void Camp(Obj_Tribe& player, float time);
    void TakeBestWeapon(Obj_Tribe& player, float time);

    BattlePlan m_Plan;
    bool m_IsWalking = false, m_IsAiming = false;
    SkillIndex m_Aimed{};
    Vector3 m_Place; // when it last looked whether it gets on
    float m_NextLook = 0, m_NextCheck = 0, m_AsideUntil = 0;
    float m_AimedSince = 0, m_NextTap = 0, m_NextShot = 0, m_NextChange = 0;
};

} // namespace client
