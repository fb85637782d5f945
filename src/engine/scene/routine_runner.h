/*
 * Drives components' coroutines and delayed calls, with one entry point for each phase in which
 * something can be due. Start runs the first step at once; the Run functions take the later ones.
 * The promise is a friend because awaiting a routine may start it or stop the waiter.
 */
#pragma once

#include "core/my_action.h"
#include "engine/scene/routine.h"

namespace client {

// Resumes routines when their wait is over, and makes the delayed calls. Components start both.
class RoutineRunner {
public:
    static void RunFixedStep();
    static void RunFrame(); // after the updates
    static void RunFrameEnd();

    static Routine Start(Component* host, Routine routine, std::string name);
    static void Stop(const Routine& routine);
    static void Stop(Component* host, std::string_view name);
    static void StopAll(Component* host);

    // A negative interval means a single call, zero one call a frame.
    static void Call(Component* host, const MyAction<>& operation, float delay, float interval);
    static void CancelCalls(Component* host, const MyAction<>& operation);
    static void CancelAllCalls(Component* host);

    static void Clear();

private:
    using StatePtr = std::shared_ptr<RoutineState>;
    friend struct Routine::promise_type;

    static void Resume(const StatePtr& routine);
    static void Finish(const StatePtr& routine);
    static void Stop(const StatePtr& routine);
    static void RunDue(std::vector<StatePtr>& waiting);
    static void RunCalls();
};

} // namespace client
