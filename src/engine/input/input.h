#pragma once

#include "core/math/float_types.h"
#include "engine/platform/screen.h"

#include <cstdint>
#include <optional>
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

// Keys that write a character have its code, letters that of the small one. The letters count by their place:
// W is the key that writes one on an American keyboard.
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

// What somebody who writes does with the keyboard.
enum class StrokeKind : int32_t { KEY, TEXT, COMPOSITION };
struct Stroke {
    StrokeKind kind = StrokeKind::KEY;
    KeyCode key{};           // pressed
    bool isRepeated = false; // held so long that it counts again
    // Written, as the player's keyboard and language give it; or what an input method has made of the last
    // keys so far, to be shown until it is written or changes.
    std::string text;
    int32_t caret = 0; // within the latter, in characters
};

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

    // Whether the player is to type: a phone shows its keyboard meanwhile, and he may close that.
    static void SetTyping(bool isTyping);
    static bool IsTyping();
    // The frame's strokes, one after another in their order; none when somebody has taken the last one.
    static std::optional<Stroke> TakeStroke();
    // Where on the screen he writes: an input method shows its choice beside it.
    static void SetTextPlace(const Screen::Area& place);
    static const Screen::Area& TextPlace();
    // Whoever was shown a composition keeps it as it stands, and the input method is to forget it.
    static void EndComposition();
    static bool IsComposing();

    static Vector2 MousePosition();
    static float ScrollDelta();
    static bool GetMouseButton(int32_t button); // 0 left, 1 right, 2 middle
    static bool GetMouseButtonDown(int32_t button);
    static bool GetMouseButtonUp(int32_t button);

    static void OnTouch(int64_t device, TouchPhase phase, Vector2 position);
    static void OnKey(KeyCode key, bool isDown);
    static void OnText(std::string_view text);
    static void OnComposition(std::string_view text, int32_t caret);
    static void OnMouseMove(Vector2 position);
    static void OnMouseButton(int32_t button, bool isDown);
    static void OnScroll(float lines);
    // Takes back all touches and keys, as when the client loses the screen: nobody hears of them being let
    // go. What is being composed is written as it stands.
    static void Release();

    static void Update(); // at the top of each frame
    static void Reset();
};

} // namespace client
