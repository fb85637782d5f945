/*
 * Gathers what the window reports and turns it, once a frame, into the state that the getters
 * answer from. Touches, keys and text are only queued in s_State until Update applies them:
 * touches through ApplyTouch, which may leave some for the next frame, keys and text through the
 * Composition, which settles what counts and in which order. Held keys last until they are let go,
 * while down, up and strokes are cleared by the next Update. Mouse buttons share the key sets, and
 * the left one makes touch events as well. Nothing here locks, so calls must not overlap between
 * threads.
 */
#include "engine/input/input.h"

#include "engine/input/composition.h"

#include <algorithm>
#include <deque>
#include <map>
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

struct State {
    std::vector<TouchEvent> touchEvents;
    std::vector<KeyboardEvent> keyboardEvents;
    std::vector<Touch> touches;
    // Runs parallel to touches: an entry is added to or erased from both at the same index.
    std::vector<int64_t> devices; // of each touch
    // What is in kept is also in held; the release of such a key ends both without entering it in
    // up.
    std::set<int32_t> held, down, up, kept;
    std::deque<Stroke> strokes;
    Composition composition;
    bool isTyping = false;
    Screen::Area textPlace;
    Vector2 mouse;
    float scroll = 0, newScroll = 0;
};

State s_State;

bool IsOver(TouchPhase phase) {
    return phase == TouchPhase::ENDED || phase == TouchPhase::CANCELED;
}

// With ids 0 and 2 in use the new touch gets 1. An ended touch still holds its id until
// UpdateTouches removes it.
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
    // A device without a touch can only begin one. Its other events are used up here without
    // effect, such as moves of the mouse while its button isn't pressed.
    if (i == s_State.devices.size()) {
        if (event.phase == TouchPhase::BEGAN)
            BeginTouch(event);
        return true;
    }
    Touch& touch = s_State.touches[i];
    // The end has to be seen for a frame. A new touch of the same device waits until this one is
    // removed.
    if (IsOver(touch.phase))
        return false;
    if (event.phase == TouchPhase::BEGAN)
        return true; // it did already
    if (touch.phase == TouchPhase::BEGAN)
        return false; // sticks measure from where it began, so that place has to be seen, too
    // Moves within a frame add up, and the last phase stands: 3 pixels, then 4 more, then an end
    // at that place show as ENDED with a delta of 7.
    touch.deltaPosition.x += event.position.x - touch.position.x;
    touch.deltaPosition.y += event.position.y - touch.position.y;
    touch.position = event.position;
    touch.phase = event.phase;
    return true;
}

// Ended touches go and the others come to rest before new events are applied. A tap that begins
// and ends between two updates is thus BEGAN in one frame and ENDED in the next. The loop runs
// backwards, since erasing moves only the entries behind it.
void UpdateTouches() {
    for (size_t i = s_State.touches.size(); i-- > 0;) {
        Touch& touch = s_State.touches[i];
        if (IsOver(touch.phase)) {
            s_State.touches.erase(s_State.touches.begin() + i);
            s_State.devices.erase(s_State.devices.begin() + i);
        } else {
            touch.phase = TouchPhase::STATIONARY;
            touch.deltaPosition = {};
        }
    }
    std::vector<TouchEvent> events;
    // Taken out first, because events that have to wait are put back into the same queue during
    // the loop, still in their order.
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

// ---- the keyboard

// The system tells what a key writes directly after it.
bool IsWriting(const KeyboardEvent& event) {
    const KeyCode key = event.stroke.key;
    return event.stroke.kind == StrokeKind::KEY && !event.isOver && key >= KeyCode::SPACE &&
           key != KeyCode::DELETE && (key < KeyCode::UP || key > KeyCode::LEFT_ALT);
}

void ApplyKey(const KeyboardEvent& event) {
    const auto key = int32_t(event.stroke.key);
    if (event.isOver) {
        // A release counts only if the key was held, so one that arrives after LoseKeyboard has
        // cleared the sets does nothing.
        if (s_State.held.erase(key) != 0 && s_State.kept.erase(key) == 0)
            s_State.up.insert(key);
        return;
    }
    // Pressing a key that is already held is a repeat: it makes a stroke marked as such, but no
    // second down. Mouse buttons make no strokes.
    const bool isNew = s_State.held.insert(key).second;
    if (isNew)
        s_State.down.insert(key);
    if (key < BUTTON_KEYS)
        s_State.strokes.push_back({StrokeKind::KEY, event.stroke.key, !isNew, {}, 0});
}

void Apply(const std::vector<KeyboardEvent>& events) {
    for (const KeyboardEvent& event : events)
        if (event.stroke.kind == StrokeKind::KEY)
            ApplyKey(event);
        else
            s_State.strokes.push_back(event.stroke);
}

// Nobody has let go of a key then, also where the system says so.
void LoseKeyboard() {
    // This comes before the clearing, since events that still waited in the composition may press
    // or release keys. What they add to down and strokes stays for this frame.
    Apply(s_State.composition.Lose());
    s_State.held.clear();
    s_State.kept.clear();
    s_State.up.clear();
}

void UpdateKeyboard() {
    s_State.down.clear();
    s_State.up.clear();
    s_State.strokes.clear();
    // Done before the frame's events, so that text the method writes afterwards can be recognized
    // as already taken.
    if (!s_State.isTyping)
        s_State.composition.End();
    for (const KeyboardEvent& event : std::exchange(s_State.keyboardEvents, {}))
        if (int32_t(event.stroke.key) >= BUTTON_KEYS)
            ApplyKey(event);
        else if (event.stroke.kind == StrokeKind::COMPOSITION && event.isOver)
            LoseKeyboard();
        else
            Apply(s_State.composition.Take(event));
    Apply(s_State.composition.EndFrame());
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
    // This also covers a key that was pressed and let go within the frame, which is no longer held
    // and so isn't added to kept.
    s_State.up.erase(int32_t(key)); // within this frame
}

void Input::SetTyping(bool isTyping) {
    s_State.isTyping = isTyping;
}
bool Input::IsTyping() {
    return s_State.isTyping;
}
std::optional<Stroke> Input::TakeStroke() {
    if (s_State.strokes.empty())
        return std::nullopt;
    Stroke stroke = std::move(s_State.strokes.front());
    s_State.strokes.pop_front();
    return stroke;
}
void Input::SetTextPlace(const Screen::Area& place) {
    s_State.textPlace = place;
}
const Screen::Area& Input::TextPlace() {
    return s_State.textPlace;
}
void Input::EndComposition() {
    s_State.composition.End();
}
bool Input::IsComposing() {
    return s_State.composition.IsOn();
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
    s_State.keyboardEvents.push_back({{StrokeKind::KEY, key, false, {}, 0}, !isDown});
}

void Input::OnText(std::string_view text) {
    // Only the last queued event is looked at, so a window has to report a key's text right behind
    // the key and before the next Update. Otherwise it passes for an input method's.
    const bool isOfKey = !s_State.keyboardEvents.empty() && IsWriting(s_State.keyboardEvents.back());
    s_State.keyboardEvents.push_back({{StrokeKind::TEXT, {}, false, std::string(text), 0}, false, isOfKey});
}

void Input::OnComposition(std::string_view text, int32_t caret) {
    s_State.keyboardEvents.push_back({{StrokeKind::COMPOSITION, {}, false, std::string(text), caret}});
}

void Input::OnMouseMove(Vector2 position) {
    s_State.mouse = position;
    OnTouch(MOUSE, TouchPhase::MOVED, position);
}

void Input::OnMouseButton(int32_t button, bool isDown) {
    OnKey(KeyCode(BUTTON_KEYS + button), isDown);
    // The button brings no position of its own: the touch begins or ends where the last
    // OnMouseMove was.
    if (button == 0)
        OnTouch(MOUSE, isDown ? TouchPhase::BEGAN : TouchPhase::ENDED, s_State.mouse);
}

void Input::OnScroll(float lines) {
    s_State.newScroll += lines;
}

void Input::Release() {
    // Queued events overwrite the touches' state, so a touch whose ENDED is still in the queue
    // gets no CANCELED. The others get one behind their queued events, and ApplyTouch drops it if
    // the device has no touch.
    std::map<int64_t, TouchEvent> last; // of each device, also of what no frame has seen yet
    for (size_t i = 0; i < s_State.touches.size(); ++i)
        last[s_State.devices[i]] = {s_State.devices[i], s_State.touches[i].phase,
                                    s_State.touches[i].position};
    for (const TouchEvent& event : s_State.touchEvents)
        last[event.device] = event;
    for (const auto& [device, event] : last)
        if (!IsOver(event.phase))
            OnTouch(device, TouchPhase::CANCELED, event.position);
    s_State.keyboardEvents.push_back({{StrokeKind::COMPOSITION, {}, false, {}, 0}, true});
}

void Input::Update() {
    UpdateTouches();
    UpdateKeyboard();
    s_State.scroll = s_State.newScroll;
    s_State.newScroll = 0;
}

void Input::Reset() {
    s_State = {};
}

} // namespace client
