#pragma once

#include "engine/scene/async_operation.h"

#include <coroutine>
#include <exception>
#include <string>
#include <vector>

namespace client {

class Component;
class RoutineRunner;
struct RoutineState;

// A function that runs a little, waits, and goes on:
//
//     Routine Blink(Ref<Light> light) {
//         for (int i = 0; i < 3 && light; ++i) {
//             light->SetEnabled(!light->IsEnabled());
//             co_await Seconds(0.2f);
//         }
//     }
//     StartRoutine(Blink(light));
//
// It does nothing until a component starts it, and ends with that component. Take parameters by value, and
// let a lambda capture nothing: both may be gone when the routine goes on. This is a handle; a copy names the
// same routine.
class Routine {
public:
    struct promise_type;

    Routine() = default;
    explicit operator bool() const { return m_State != nullptr; }
    bool operator==(const Routine&) const = default;

    bool IsDone() const; // it ran to its end, failed or was stopped

private:
    friend class RoutineRunner;
    explicit Routine(std::shared_ptr<RoutineState> state) : m_State(std::move(state)) {}
    std::shared_ptr<RoutineState> m_State;
};

// What a routine waits for with co_await; besides these, an AsyncOperationPtr or another Routine.
struct NextFrame {}; // goes on after that frame's updates
struct FrameEnd {};  // goes on once the frame is drawn
struct FixedStep {};
// For loading behind a panel: goes on at once as long as the frame has time for it, else once it is drawn.
// All that load in a frame share that time.
struct FrameShare {
    static int64_t Left(); // nanoseconds
};
struct Seconds { // of game time, and at least until the next frame
    explicit Seconds(float s) : seconds(s) {}
    float seconds;
};

enum class WaitKind : uint8_t { NONE, FRAME, FRAME_END, FIXED_STEP, OPERATION, ROUTINE };

// The part of a routine that outlives its frame.
struct RoutineState : std::enable_shared_from_this<RoutineState> {
    ~RoutineState();

    std::coroutine_handle<Routine::promise_type> frame; // none once it has ended
    Component* host = nullptr;                          // none before the start and after the end
    std::string name;
    WaitKind wait = WaitKind::NONE;
    bool isStarted = false;
    bool isRunning = false; // within one of its steps
    bool isStopped = false;
    int32_t waitFrame = 0; // the frame in which the wait began
    float resumeTime = 0;
    AsyncOperationPtr operation;
    std::shared_ptr<RoutineState> awaited;
    bool ownsAwaited = false; // the awaited one was started by this wait, and stops with it
    bool isAwaited = false;   // whoever waits hears of its failure
    std::vector<std::shared_ptr<RoutineState>> waiters;
    std::exception_ptr failure;
};

struct Routine::promise_type {
    struct Wait {
        RoutineState* waiter = nullptr; // for another routine
        bool isReady = false;
        bool await_ready() const noexcept { return isReady; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const; // throws what ended the awaited routine
    };

    Routine get_return_object();
    std::suspend_always initial_suspend() noexcept { return {}; }
    std::suspend_always final_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { state->failure = std::current_exception(); }

    Wait await_transform(NextFrame) { return Until(WaitKind::FRAME); }
    Wait await_transform(FrameEnd) { return Until(WaitKind::FRAME_END); }
    Wait await_transform(FixedStep) { return Until(WaitKind::FIXED_STEP); }
    Wait await_transform(FrameShare);
    Wait await_transform(Seconds wait);
    Wait await_transform(AsyncOperationPtr operation);
    // Starts the other on the same component unless it was started before, and goes on once that one has run
    // to its end. What ended it with an error is thrown here too.
    Wait await_transform(const Routine& other);

    Wait Until(WaitKind wait);

    RoutineState* state = nullptr;
};

} // namespace client
