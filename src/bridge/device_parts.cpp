/*
 * Registers engine and client facilities with the scripts, one member table for each script type.
 * Most entries bind an engine member directly; small functions stand between where scripts need
 * another form, such as a quality level made from a flag or preference keys with a prefix. Web
 * requests are the one part that runs on after the call: Get and Post fill a request, Send starts
 * a coroutine, and Ask brings the answer to the script's callback. ExposeDeviceParts runs all the
 * registrations.
 */
#include "bridge/bridge.h"
#include "core/clock.h"
#include "core/game_setting.h"
#include "core/sleeping_time.h"
#include "engine/engine.h"
#include "engine/input/input.h"
#include "engine/platform/device_info.h"
#include "engine/platform/screen.h"
#include "engine/scene/coroutine_helper.h"
#include "files/preferences.h"
#include "lobby/user_preference_data.h"
#include "net/http/http_transfer.h"
#include "script/expose.h"

// What scripts reach of the device: its screen, clocks, keys, and memory, and the net.
namespace client {

namespace {

// Returned by value, so the binding gets a list of its own, whatever Input does with its list
// afterwards.
std::vector<Touch> Touches() {
    return Input::Touches();
}

// For what players wait for.
float RealtimeWithSleep() {
    // The sum goes on counting through the time the device slept: 100 awake and 60 asleep give
    // 160. A countdown on RealtimeSinceStartup would fall behind by the 60.
    return Clock::RealtimeSinceStartup() + SleepingTime();
}

void ExposeInput() {
    using T = Touch;
    // Scripts can read a touch but not write to it.
    static constexpr ScriptMember touch[] = {
        SCRIPT_READONLY_FIELD(T, fingerId), SCRIPT_READONLY_FIELD(T, phase),
        SCRIPT_READONLY_FIELD(T, position), SCRIPT_READONLY_FIELD(T, deltaPosition)};
    Expose<T>("Touch", touch);
    using I = Input;
    // Touches is a free function, so the binder is told that it belongs to Input; the other
    // entries are members of Input itself.
    static constexpr ScriptMember input[] = {ScriptBinder<&Touches, I>::Property("Touches"),
                                             SCRIPT_GETTER(I, MousePosition),
                                             SCRIPT_GETTER(I, ScrollDelta),
                                             SCRIPT_METHOD(I, GetKey),
                                             SCRIPT_METHOD(I, GetKeyDown),
                                             SCRIPT_METHOD(I, GetKeyUp),
                                             SCRIPT_METHOD(I, GetMouseButton),
                                             SCRIPT_METHOD(I, GetMouseButtonDown),
                                             SCRIPT_METHOD(I, GetMouseButtonUp)};
    Expose<I>("Input", input);
}

void ExposeScreen() {
    using A = Screen::Area;
    // Unlike those of a touch, these fields can be written by scripts.
    static constexpr ScriptMember area[] = {SCRIPT_FIELD(A, x), SCRIPT_FIELD(A, y), SCRIPT_FIELD(A, width),
                                            SCRIPT_FIELD(A, height)};
    Expose<A>("Screen.Area", area);
    using S = Screen;
    static constexpr ScriptMember screen[] = {SCRIPT_GETTER(S, Width), SCRIPT_GETTER(S, Height),
                                              SCRIPT_GETTER(S, Dpi), SCRIPT_GETTER(S, SafeArea)};
    Expose<S>("Screen", screen);
    using C = Clock;
    // TimeScale is the one entry with a setter. RealtimeWithSleep is no member of Clock and is
    // attached to it through the binder.
    static constexpr ScriptMember clock[] = {
        SCRIPT_GETTER(C, Time),
        SCRIPT_GETTER(C, DeltaTime),
        SCRIPT_GETTER(C, UnscaledDeltaTime),
        SCRIPT_GETTER(C, RealtimeSinceStartup),
        ScriptBinder<&RealtimeWithSleep, C>::Property("RealtimeWithSleep"),
        SCRIPT_GETTER(C, FrameCount),
        SCRIPT_GETTER(C, LocalTime),
        SCRIPT_PROPERTY(C, TimeScale, SetTimeScale)};
    Expose<C>("Clock", clock);
}

// ---- the application, and how well it shows the game

int32_t QualityLevel() {
    // The setting is a flag, so scripts see just two levels, 0 and 1.
    return UserPreferenceData::IsOpenFantasticQuality() ? 1 : 0;
}
// Any level above 0 switches the flag on, so 3 has the same effect as 1, and -1 the same as 0.
void SetQualityLevel(int32_t level) {
    UserPreferenceData::SetIsOpenFantasticQuality(level > 0);
}

void ExposeApplicationParts() {
    using D = DeviceInfo;
    static constexpr ScriptMember device[] = {
        SCRIPT_READONLY_FIELD(D, processorType),      SCRIPT_READONLY_FIELD(D, processorCount),
        SCRIPT_READONLY_FIELD(D, processorFrequency), SCRIPT_READONLY_FIELD(D, systemMemorySize),
        SCRIPT_READONLY_FIELD(D, systemLanguage),     SCRIPT_READONLY_FIELD(D, batteryLevel),
        SCRIPT_READONLY_FIELD(D, batteryStatus),      SCRIPT_READONLY_FIELD(D, network)};
    Expose<D>("DeviceInfo", device);
    // Has no members: it gives the functions of Engine a script type called "Application", without
    // exposing Engine itself.
    struct A {};
    static constexpr ScriptMember application[] = {SCRIPT_FUNCTION(Engine, Quit),
                                                   SCRIPT_FUNCTION(Engine, SetTargetFrameRate),
                                                   ScriptBinder<&Engine::IsPaused, A>::Property("IsPaused")};
    Expose<A>("Application", application);
    struct Q {};
    // Level goes through the two functions above and can be set. DeviceLevel comes from
    // GameSetting and has no setter, so scripts can compare with it but not change it.
    static constexpr ScriptMember quality[] = {
        ScriptBinder<&QualityLevel, Q>::Property("Level", &ScriptBinder<&SetQualityLevel, Q>::Call),
        ScriptBinder<&GameSetting::Level, Q>::Property("DeviceLevel")};
    Expose<Q>("QualitySettings", quality);
}

// ---- what scripts remember, apart from what the client does: the player's account lies there, too

std::string Own(const std::string& key) {
    // "volume" becomes "Script/volume", so a script's key can't meet one of the client's that lies
    // outside this prefix. Values already saved are found under it, and another prefix would lose
    // them.
    return "Script/" + key;
}

// Has the form of Preferences, but sends each key through Own. A function added here must do the
// same, or scripts would reach the client's own entries.
struct ScriptPreferences {
    using P = Preferences;
    // Just the key changes; the value to fall back on is passed through as it came.
    static int32_t GetInt(const std::string& key, int32_t otherwise) {
        return P::GetInt(Own(key), otherwise);
    }
    static float GetFloat(const std::string& key, float otherwise) {
        return P::GetFloat(Own(key), otherwise);
    }
    static std::string GetString(const std::string& key, const std::string& otherwise) {
        return P::GetString(Own(key), otherwise);
    }
    static void SetInt(const std::string& key, int32_t value) { P::SetInt(Own(key), value); }
    static void SetFloat(const std::string& key, float value) { P::SetFloat(Own(key), value); }
    static void SetString(const std::string& key, const std::string& value) { P::SetString(Own(key), value); }
    static bool HasKey(const std::string& key) { return P::HasKey(Own(key)); }
    static void DeleteKey(const std::string& key) { P::DeleteKey(Own(key)); }
};

void ExposeMemory() {
    using P = ScriptPreferences;
    // Save takes no key, so it is bound to Preferences directly and acts on the store that scripts
    // share with the client. A function that clears that whole store doesn't belong in this table,
    // as the prefix couldn't hold it back.
    static constexpr ScriptMember preferences[] = {
        SCRIPT_METHOD(P, GetInt),   SCRIPT_METHOD(P, SetInt),    SCRIPT_METHOD(P, GetFloat),
        SCRIPT_METHOD(P, SetFloat), SCRIPT_METHOD(P, GetString), SCRIPT_METHOD(P, SetString),
        SCRIPT_METHOD(P, HasKey),   SCRIPT_METHOD(P, DeleteKey), SCRIPT_FUNCTION(Preferences, Save)};
    Expose<P>("Preferences", preferences);
}

// ---- the net

using OnAnswer = std::function<void(int32_t status, const std::string& body, const std::string& error)>;

// Takes both arguments by value: the coroutine outlives the call that started it, and references
// to the caller's variables would dangle after the first wait.
Routine Ask(HttpTransfer::Request request, OnAnswer onAnswer) {
    // Shared, because the awaited operation and this coroutine both hold the request, and the
    // answer is read from it after the wait.
    const auto asked = std::make_shared<WebRequest>(std::move(request));
    co_await AsyncOperationPtr(asked);
    const HttpTransfer& answer = asked->Answer();
    // Callers may pass no callback, and calling an empty std::function would throw. A failed
    // request comes the same way as a good one, so the script has to look at the status and the
    // error.
    if (onAnswer)
        onAnswer(answer.ResponseCode(), answer.Body(), answer.Error());
}

// Returns at once; the answer comes later through the callback.
void Send(HttpTransfer::Request request, const OnAnswer& onAnswer) {
    constexpr int32_t TIMEOUT = 30000;
    // Get and Post both pass through here, so one limit holds for both, and a value set in the
    // request before is overwritten.
    request.timeout = TIMEOUT;
    // The request is moved into the coroutine, while the callback is copied, since it came as a
    // reference that may not last.
    CoroutineHelper::StartCoroutine(Ask(std::move(request), onAnswer));
}
// Sets the address alone; method, body and content type keep the defaults of Request.
void Get(const std::string& url, const OnAnswer& onAnswer) {
    HttpTransfer::Request request;
    request.url = url;
    Send(std::move(request), onAnswer);
}
void Post(const std::string& url, const std::string& body, const std::string& contentType,
          const OnAnswer& onAnswer) {
    // The type goes into an HTTP header, where a line break ends the line. "text/plain\r\nX: 1"
    // would send a second header, so such a type is refused before a request is built.
    if (contentType.find_first_of("\r\n") != contentType.npos)
        throw ScriptError("the content's type has more than one line");
    HttpTransfer::Request request;
    request.url = url;
    request.method = "POST";
    request.body = body;
    request.contentType = contentType;
    Send(std::move(request), onAnswer);
}

void ExposeNet() {
    // Names the script type. The class WebRequest that Ask uses is not exposed, although the
    // script's name is the same.
    struct W {};
    static constexpr ScriptMember request[] = {SCRIPT_CALL(W, "Get", &Get), SCRIPT_CALL(W, "Post", &Post)};
    Expose<W>("WebRequest", request);
}

} // namespace

// The functions above are local to this file, so a new group of members reaches scripts only if it
// is called here.
void ExposeDeviceParts() {
    ExposeInput();
    ExposeScreen();
    ExposeApplicationParts();
    ExposeMemory();
    ExposeNet();
}

} // namespace client
