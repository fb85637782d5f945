#pragma once

#include "engine/math/vector.h"

#include <cstdint>
#include <functional>

namespace client {

class Obj_MainPlayer;
class Obj_Tribe;

// Plays a battle as a person does: two thumbs on the screen, one on the move stick and one on the buttons. It
// reads from the battle what a player would see. For trying whether what one can touch suffices to win.
class BattleThumbs {
public:
    void Play(float time);                     // each frame; seconds
    static Vector2 CentreOf(const char* path); // of a thing on the screen, in pixels; below zero for none

private:
    enum class Hand : int32_t { LEFT = 1, RIGHT = 2 };
    struct Thumb {
        bool isDown = false;
        Vector2 at;
        float since = 0;
    };

    void Press(Hand hand, Vector2 place, float time);
    void Slide(Hand hand, Vector2 place);
    void Lift(Hand hand);
    void Tap(const char* path, float time);
    Thumb& Of(Hand hand) { return hand == Hand::LEFT ? m_Left : m_Right; }

    void Walk(const Obj_MainPlayer& player, const Obj_Tribe* foe, float time);
    void Fight(const Obj_MainPlayer& player, const Obj_Tribe* foe, float time);
    bool Camp(const Obj_MainPlayer& player, const Obj_Tribe* foe, float time);
    void Change(const Obj_MainPlayer& player, float time);

    Thumb m_Left, m_Right;
    bool m_IsChoosing = false; // the right one, on the wheel
    float m_NextTap = 0, m_NextShot = 0, m_NextChange = 20;
};

} // namespace client
