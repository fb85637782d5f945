#pragma once

#include "core/math/my_int3.h"
#include "engine/math/vector.h"

#include <cstdint>

namespace client {

class Obj_Character;
class Obj_MainPlayer;
enum class SkillIndex : int32_t;

// Plays a battle as a person does: two thumbs on the screen, one on the move stick and one on the buttons. It
// reads from the battle what a player would see. For trying whether what one can touch suffices to win.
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
    void Lift(Hand hand);
    void Tap(const char* path, float time);
    Thumb& Of(Hand hand) { return hand == Hand::LEFT ? m_Left : m_Right; }

    void Watch(const Obj_MainPlayer& player, float time);
    Vector3 Lead(float seconds) const; // where the victim will be
    Vector3 WhereTo(const Obj_MainPlayer& player, float time) const;
    void Walk(const Obj_MainPlayer& player, float time);
    void Fight(const Obj_MainPlayer& player, float time);
    void Aim(const Obj_MainPlayer& player, float time);
    bool Camp(const Obj_MainPlayer& player, float time);
    void Change(const Obj_MainPlayer& player, float time);

    Thumb m_Left, m_Right;
    Errand m_Errand = Errand::NONE;
    SkillIndex m_Aimed{};
    const Obj_Character *m_Foe = nullptr, *m_Victim = nullptr; // this frame's: the nearest tribe, whom to hit
    float m_Reach = 0;
    int32_t m_VictimId = -1;
    Vector3 m_VictimPlace, m_VictimSpeed;
    Vector3 m_Place; // when it last looked whether it gets on
    float m_NextLook = 0, m_AsideUntil = 0;
    float m_NextTap = 0, m_NextShot = 0, m_NextChange = 20;
};

} // namespace client
