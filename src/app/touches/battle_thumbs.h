#pragma once

#include "app/touches/battle_plan.h"
#include "engine/math/vector.h"

#include <cstdint>

namespace client {

class Obj_MainPlayer;
enum class SkillIndex : int32_t;

// Plays a battle as a person does: two thumbs on the screen, one on the move stick and one on the buttons.
// For trying whether what one can touch suffices to win.
class BattleThumbs {
public:
    void Play(float time);                     // each frame; seconds
    static Vector2 CentreOf(const char* path); // of a thing on the screen, in pixels; below zero for none

private:
    enum class Hand : int32_t { LEFT = 1, RIGHT = 2 };
    enum class Errand { NONE, AIM, CHOOSE }; // of the right thumb while it is down
    struct Thumb {
        bool isDown = false;
        Vector2 began, at;
        float since = 0;
    };

    void Press(Hand hand, Vector2 place, float time);
    void Slide(Hand hand, Vector2 way); // from where it pressed
    void SlideTo(Hand hand, Vector2 place);
    void Lift(Hand hand);
    void Tap(const char* path, float time);
    Thumb& Of(Hand hand) { return hand == Hand::LEFT ? m_Left : m_Right; }

    void Walk(const Obj_MainPlayer& player, float time);
    void Fight(const Obj_MainPlayer& player, float time);
    void Aim(const Obj_MainPlayer& player, float time);
    bool Dodge(const Obj_MainPlayer& player, float time);
    void Camp(const Obj_MainPlayer& player, float time);
    void Change(const Obj_MainPlayer& player, float time);

    BattlePlan m_Plan;
    float m_NextLook = 0;
    Thumb m_Left, m_Right;
    Errand m_Errand = Errand::NONE;
    SkillIndex m_Aimed{};
    int32_t m_ChosenSlot = 0; // on the weapons' wheel
    Vector3 m_Place;          // when it last looked whether it gets on
    float m_NextCheck = 0, m_AsideUntil = 0;
    float m_NextTap = 0, m_NextShot = 0, m_NextChange = 0;
};

} // namespace client
