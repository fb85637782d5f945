#pragma once

#include "engine/input/input.h"
#include "engine/math/vector.h"

#include <map>
#include <string>
#include <vector>

namespace client {

// Fingers that follow a text, so that a program can play and take pictures of what comes of it. Each line has
// its time in seconds, in order:
//
//     1.0 down 1 176 176      finger 1 presses there
//     1.3 to 1 240 176        and has slid there by then
//     4.0 up 1
//     4.0 picture walk.png
//
// Places are in the interface's units, on a screen 720 high, from the lower left corner; those below zero
// count from the right edge and the upper one.
class TouchScript {
public:
    TouchScript() = default;
    static TouchScript Load(const std::string& file); // throws std::runtime_error naming file and line
    TouchScript(const std::string& name, std::istream& source);

    void Play(float time);                             // what the fingers have done by then
    std::vector<std::string> TakePictures(float time); // that are due
    float NextPicture() const;                         // its time; endless without any
    static Vector2 ToPixels(Vector2 place);

private:
    struct Step {
        float time;
        TouchPhase phase;
        int32_t finger;
        Vector2 place;
    };
    struct Finger {
        float time;
        Vector2 place; // in pixels
    };
    struct Picture {
        float time;
        std::string file;
    };

    std::vector<Step> m_Steps;
    std::vector<Picture> m_Pictures;
    size_t m_NextStep = 0, m_NextPicture = 0;
    std::map<int32_t, Finger> m_Fingers; // that press
};

} // namespace client
