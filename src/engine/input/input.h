#pragma once

#include "core/math/float_types.h"

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace client {

enum class TouchPhase : int32_t { BEGAN, MOVED, STATIONARY, ENDED, CANCELED };

// Positions are pixels from the screen's lower left corner.
struct Touch {
    int32_t fingerId = 0; // the lowest number that was free when the touch began
    TouchPhase phase = TouchPhase::BEGAN;
    Vector2 position, deltaPosition;
};

// Keys that write a character have its code, letters that of the small one.
enum class KeyCode : int32_t {
    BACKSPACE = 8,
    TAB = 9,
    RETURN = 13,
    ESCAPE = 27, // also a phone's back key
    SPACE = 32,
    DELETE = 127,
    UP = 273,
    DOWN = 274,
    RIGHT = 275,
    LEFT = 276,
    INSERT = 277,
    HOME = 278,
    END = 279,
    PAGE_UP = 280,
    PAGE_DOWN = 281,
    F1 = 282, // to F12
    F12 = 293,
    RIGHT_SHIFT = 303,
    LEFT_SHIFT = 304,
    RIGHT_CONTROL = 305,
    LEFT_CONTROL = 306,
    RIGHT_ALT = 307,
    LEFT_ALT = 308,
};
constexpr KeyCode Key(char character) {
    return KeyCode(character);
}

// What the player touches and presses. The window (or a test) reports what happens at any time; the frame
// sees it from the next Update on. The left mouse button is a touch like every other.
class Input {
public:
    static const std::vector<Touch>& Touches();

    static bool GetKey(KeyCode key); // held
    static bool GetKeyDown(KeyCode key);
    static bool GetKeyUp(KeyCode key);
    // Who has answered a key that is held keeps it: nobody hears of it being let go.
    static void KeepKey(KeyCode key);

    // Whether the player is to type: a phone shows its keyboard meanwhile.
    static void SetTyping(bool isTyping);
    static bool IsTyping();
    static const std::string& TypedText(); // in this frame, as the player's keyboard and language give it

    static Vector2 MousePosition();
    static float ScrollDelta();
    static bool GetMouseButton(int32_t button); // 0 left, 1 right, 2 middle
    static bool GetMouseButtonDown(int32_t button);
    static bool GetMouseButtonUp(int32_t button);

    static void OnTouch(int64_t device, TouchPhase phase, Vector2 position);
    static void OnKey(KeyCode key, bool isDown);
    static void OnText(std::string_view text);
    static void OnMouseMove(Vector2 position);
    static void OnMouseButton(int32_t button, bool isDown);
    static void OnScroll(float lines);
    // Takes back all touches and keys, as when the client loses the screen.
    static void Release();

    static void Update(); // at the top of each frame
    static void Reset();
};

} // namespace client
