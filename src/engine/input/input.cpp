#include "engine/input/input.h"

#include <algorithm>
#include <set>
#include <utility>

namespace client {

namespace {

constexpr int64_t MOUSE = -1;         // its left button among the touching devices
constexpr int32_t BUTTON_KEYS = 1000; // mouse buttons are kept among the keys, from this code on

struct TouchEvent {
    int64_t device;
    TouchPhase phase;
    Vector2 position;
};

struct KeyEvent {
    int32_t key;
    bool isDown;
};

struct State {
    std::vector<TouchEvent> touchEvents;
    std::vector<KeyEvent> keyEvents;
    std::vector<Touch> touches;
    std::vector<int64_t> devices; // of each touch
    std::set<int32_t> held, down, up, kept;
    std::string text, newText;
    bool isTyping = false;
    Vector2 mouse;
    float scroll = 0, newScroll = 0;
};

State s_State;

bool IsOver(const Touch& touch) {
    return touch.phase == TouchPhase::ENDED || touch.phase == TouchPhase::CANCELED;
}

void BeginTouch(const TouchEvent& event) {
    int32_t id = 0;
    while (std::ranges::any_of(s_State.touches, [&](const Touch& touch) { return touch.fingerId == id; }))
        ++id;
    s_State.touches.push_back({id, TouchPhase::BEGAN, event.position, {}});
    s_State.devices.push_back(event.device);
}

// False when the event has to wait for the next frame: a touch shows one change of phase a frame, so that
// none is missed.
bool ApplyTouch(const TouchEvent& event) {
    size_t i = std::ranges::find(s_State.devices, event.device) - s_State.devices.begin();
    if (i == s_State.devices.size()) {
        if (event.phase == TouchPhase::BEGAN)
            BeginTouch(event);
        return true;
    }
    Touch& touch = s_State.touches[i];
    if (IsOver(touch))
        return false;
    if (event.phase == TouchPhase::BEGAN)
        return true; // it did already
    if (touch.phase == TouchPhase::BEGAN)
        return false; // sticks measure from where it began, so that place has to be seen, too
    touch.deltaPosition.x += event.position.x - touch.position.x;
    touch.deltaPosition.y += event.position.y - touch.position.y;
    touch.position = event.position;
    touch.phase = event.phase;
    return true;
}

void UpdateTouches() {
    for (size_t i = s_State.touches.size(); i-- > 0;) {
        Touch& touch = s_State.touches[i];
        if (IsOver(touch)) {
            s_State.touches.erase(s_State.touches.begin() + i);
            s_State.devices.erase(s_State.devices.begin() + i);
        } else {
            touch.phase = TouchPhase::STATIONARY;
            touch.deltaPosition = {};
        }
    }
    std::vector<TouchEvent> events;
    events.swap(s_State.touchEvents);
    std::vector<int64_t> waiting;
    for (const TouchEvent& event : events) {
        // What follows an event that waits has to wait with it.
        if (std::ranges::count(waiting, event.device) || !ApplyTouch(event)) {
            waiting.push_back(event.device);
            s_State.touchEvents.push_back(event);
        }
    }
}

} // namespace

const std::vector<Touch>& Input::Touches() {
    return s_State.touches;
}

bool Input::GetKey(KeyCode key) {
    return s_State.held.contains(int32_t(key));
}
bool Input::GetKeyDown(KeyCode key) {
    return s_State.down.contains(int32_t(key));
}
bool Input::GetKeyUp(KeyCode key) {
    return s_State.up.contains(int32_t(key));
}

void Input::KeepKey(KeyCode key) {
    if (GetKey(key))
        s_State.kept.insert(int32_t(key));
    s_State.up.erase(int32_t(key)); // within this frame
}

void Input::SetTyping(bool isTyping) {
    s_State.isTyping = isTyping;
}
bool Input::IsTyping() {
    return s_State.isTyping;
}
const std::string& Input::TypedText() {
    return s_State.text;
}

Vector2 Input::MousePosition() {
    return s_State.mouse;
}
float Input::ScrollDelta() {
    return s_State.scroll;
}
bool Input::GetMouseButton(int32_t button) {
    return GetKey(KeyCode(BUTTON_KEYS + button));
}
bool Input::GetMouseButtonDown(int32_t button) {
    return GetKeyDown(KeyCode(BUTTON_KEYS + button));
}
bool Input::GetMouseButtonUp(int32_t button) {
    return GetKeyUp(KeyCode(BUTTON_KEYS + button));
}

void Input::OnTouch(int64_t device, TouchPhase phase, Vector2 position) {
    s_State.touchEvents.push_back({device, phase, position});
}

void Input::OnKey(KeyCode key, bool isDown) {
    s_State.keyEvents.push_back({int32_t(key), isDown});
}

void Input::OnText(std::string_view text) {
    s_State.newText += text;
}

void Input::OnMouseMove(Vector2 position) {
    s_State.mouse = position;
    OnTouch(MOUSE, TouchPhase::MOVED, position);
}

void Input::OnMouseButton(int32_t button, bool isDown) {
    OnKey(KeyCode(BUTTON_KEYS + button), isDown);
    if (button == 0)
        OnTouch(MOUSE, isDown ? TouchPhase::BEGAN : TouchPhase::ENDED, s_State.mouse);
}

void Input::OnScroll(float lines) {
    s_State.newScroll += lines;
}

void Input::Release() {
    // Including those that no frame has seen yet. One too many does no harm.
    std::vector<TouchEvent> touches = s_State.touchEvents;
    for (size_t i = 0; i < s_State.touches.size(); ++i)
        touches.push_back({s_State.devices[i], TouchPhase::CANCELED, s_State.touches[i].position});
    for (const TouchEvent& event : touches)
        OnTouch(event.device, TouchPhase::CANCELED, event.position);
    std::vector<KeyEvent> keys = s_State.keyEvents;
    for (int32_t key : s_State.held)
        keys.push_back({key, true});
    for (const KeyEvent& event : keys)
        OnKey(KeyCode(event.key), false);
}

void Input::Update() {
    UpdateTouches();
    s_State.down.clear();
    s_State.up.clear();
    for (const KeyEvent& event : s_State.keyEvents) {
        if (event.isDown && s_State.held.insert(event.key).second)
            s_State.down.insert(event.key);
        else if (!event.isDown && s_State.held.erase(event.key) != 0 && s_State.kept.erase(event.key) == 0)
            s_State.up.insert(event.key);
    }
    s_State.keyEvents.clear();
    s_State.text = std::exchange(s_State.newText, {});
    s_State.scroll = s_State.newScroll;
    s_State.newScroll = 0;
}

void Input::Reset() {
    s_State = {};
}

} // namespace client
