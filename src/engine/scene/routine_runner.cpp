/*
 * Steps coroutines and delayed calls for components. An await_transform notes in the RoutineState
 * what the coroutine waits for; once it has suspended, Resume reads that note and files the state
 * in a waiting list or with the routine it awaits. The Run functions go through the lists and
 * resume what is due, and Finish passes an end on to the waiters. A state's host marks it as
 * alive: ending or stopping clears it, and a list drops such an entry when it next comes to it.
 */
#include "engine/scene/routine_runner.h"

#include "core/clock.h"
#include "core/game_setting.h"
#include "core/log_util.h"
#include "engine/scene/node_tree.h"

#include <algorithm>

namespace client {

namespace {

// Cancelling just marks an entry, since RunCalls may be going through the list by index at that
// moment; it erases marked entries after its last pass.
struct DelayedCall {
    Ref<Component> host;
    MyAction<> operation;
    double time;    // a float would stand still under short intervals after some hours
    float interval; // negative: only once
    // No call is made in this frame. It is the frame of the request at first, and moves on with
    // each call if the interval is zero.
    int32_t startFrame;
    bool isCancelled = false;
};

// A routine that awaits another stands in none of these lists but among that one's waiters.
struct Waits {
    std::vector<std::shared_ptr<RoutineState>> frame, frameEnd, fixedStep;
    std::vector<DelayedCall> calls;
};

// Never destroyed: components may end after it would be.
Waits& Waiting() {
    static Waits* s_Waits = new Waits;
    return *s_Waits;
}

// Operations are polled once a frame together with the frame waits. Resume handles ROUTINE itself,
// so it doesn't come here for a list.
std::vector<std::shared_ptr<RoutineState>>* ListFor(WaitKind wait) {
    switch (wait) {
    case WaitKind::FRAME:
    case WaitKind::OPERATION:
        return &Waiting().frame;
    case WaitKind::FRAME_END:
        return &Waiting().frameEnd;
    case WaitKind::FIXED_STEP:
        return &Waiting().fixedStep;
    case WaitKind::NONE:
    case WaitKind::ROUTINE:
        break;
    }
    return nullptr;
}

std::string RoutineName(const RoutineState& routine) {
    return "(routine" + (routine.name.empty() ? "" : " " + routine.name) + ")";
}

} // namespace

// ---- loading

int64_t FrameShare::Left() {
    constexpr float SHARE = 0.75f; // of a frame, so that the panel goes on moving
    static int32_t s_Frame = -1;
    static int64_t s_End = 0;
    // The first call in a frame sets the end for all later ones in it. With a limit of 0.02
    // seconds, loading gets 15 ms, counted from that first call.
    if (std::exchange(s_Frame, Clock::FrameCount()) != Clock::FrameCount())
        s_End = Clock::MonotonicNanoseconds() + int64_t(GameSetting::ElapsedLimitTime * SHARE * 1e9f);
    return std::max<int64_t>(s_End - Clock::MonotonicNanoseconds(), 0);
}

// ---- the coroutine's side

RoutineState::~RoutineState() {
    // Still there if the routine was dropped before it was started or while it waited.
    if (frame)
        frame.destroy();
}

// A start that was refused counts as done too, as it sets isStarted but no host. An empty handle
// isn't done.
bool Routine::IsDone() const {
    return m_State && m_State->isStarted && !m_State->host;
}

Routine Routine::promise_type::get_return_object() {
    auto shared = std::make_shared<RoutineState>();
    // A plain pointer, because the state owns the frame in which this promise lives; a shared one
    // would keep both alive for ever.
    state = shared.get();
    state->frame = std::coroutine_handle<promise_type>::from_promise(*this);
    return Routine(std::move(shared));
}

Routine::promise_type::Wait Routine::promise_type::Until(WaitKind wait) {
    state->wait = wait;
    state->waitFrame = Clock::FrameCount();
    // Clears what an earlier wait for seconds left, or a plain frame wait could last too long.
    state->resumeTime = 0;
    return {};
}

Routine::promise_type::Wait Routine::promise_type::await_transform(FrameShare) {
    return FrameShare::Left() > 0 ? Wait{nullptr, true} : Until(WaitKind::FRAME_END);
}

Routine::promise_type::Wait Routine::promise_type::await_transform(Seconds wait) {
    Until(WaitKind::FRAME);
    // Has to follow Until, which resets it. Awaited at time 10, Seconds(0.2f) goes on in the first
    // later frame whose time is at least 10.2.
    state->resumeTime = Clock::Time() + wait.seconds;
    return {};
}

Routine::promise_type::Wait Routine::promise_type::await_transform(AsyncOperationPtr operation) {
    if (!operation || operation->IsDone())
        return {nullptr, true};
    state->operation = std::move(operation);
    return Until(WaitKind::OPERATION);
}

Routine::promise_type::Wait Routine::promise_type::await_transform(const Routine& other) {
    // An empty routine is no wait at all. A routine that was stopped within its current step has
    // no host to start another on, so it suspends and Resume then destroys its frame.
    if (!other || state->isStopped)
        return {nullptr, !other};
    RoutineState& awaited = *other.m_State;
    state->awaited = other.m_State;
    // Set before the start, as the other may fail in its first step; the failure is then thrown
    // here instead of logged.
    awaited.isAwaited = true;
    if (!awaited.isStarted) {
        state->ownsAwaited = true;
        RoutineRunner::Start(state->host, other, {});
    }
    // Of one that was stopped there is no end to wait for.
    if (awaited.isStopped)
        RoutineRunner::Stop(state->shared_from_this());
    Until(WaitKind::ROUTINE);
    // The other may have run to its end within Start. Then there is no suspension, and
    // await_resume still gets the waiter, to pass on a failure.
    return {state, !awaited.isStopped && other.IsDone()};
}

void Routine::promise_type::Wait::await_resume() const {
    if (!waiter)
        return;
    // The local reference keeps the awaited state alive while its failure is thrown, though the
    // waiter has let go of it.
    std::shared_ptr<RoutineState> awaited = std::move(waiter->awaited);
    waiter->ownsAwaited = false;
    if (awaited->failure)
        std::rethrow_exception(awaited->failure);
}

// ---- running

Routine RoutineRunner::Start(Component* host, Routine routine, std::string name) {
    const StatePtr& state = routine.m_State;
    // A second start neither restarts a routine nor moves it to another component.
    if (!state || state->isStarted)
        return routine;
    state->isStarted = true;
    if (!host->GetNode()->IsActive() || host->m_IsDestroyed) {
        LogUtil::ErrorLog("\"{0}\" is hidden or gone, so no routine of its {1} can start",
                          host->GetNode()->Path(), host->GetType().name);
        state->isStopped = true;
        // Frees the routine's parameters now and not when the last handle goes.
        std::exchange(state->frame, nullptr).destroy();
        return routine;
    }
    state->host = host;
    state->name = std::move(name);
    // Before the first step, because Finish and Stop take the routine out of this list.
    host->m_Routines.push_back(state);
    Resume(state);
    return routine;
}

// Runs one step, up to the next wait that suspends. A frame can't be destroyed while it runs, so a
// Stop from within the step leaves that to this method.
void RoutineRunner::Resume(const StatePtr& routine) {
    StatePtr held = routine; // stopping it may drop the last other reference
    held->wait = WaitKind::NONE;
    held->operation = nullptr;
    held->isRunning = true;
    held->frame.resume();
    held->isRunning = false;
    if (held->isStopped) {
        std::exchange(held->frame, nullptr).destroy();
    } else if (held->frame.done()) {
        Finish(held);
    } else if (held->wait == WaitKind::ROUTINE) {
        held->awaited->waiters.push_back(held);
    } else {
        ListFor(held->wait)->push_back(held);
    }
}

void RoutineRunner::Finish(const StatePtr& routine) {
    // From here on IsDone is true, which the waiters may ask when they are resumed below.
    Component* host = std::exchange(routine->host, nullptr);
    std::erase(host->m_Routines, routine);
    std::exchange(routine->frame, nullptr).destroy();
    std::vector<StatePtr> waiters = std::move(routine->waiters);
    if (routine->failure && !routine->isAwaited)
        NodeTree::LogFailure(host, RoutineName(*routine), routine->failure);
    for (const StatePtr& waiter : waiters) {
        // One waiter's step may have stopped another that is still in this local list.
        if (waiter->host)
            Resume(waiter);
    }
}

void RoutineRunner::Stop(const StatePtr& routine) {
    if (!routine || !routine->host)
        return;
    StatePtr held = routine;
    // Cleared before anything else is stopped, which ends the recursion. If A started B by
    // awaiting it, stopping B stops A, and A's attempt to stop B returns at once.
    Component* host = std::exchange(held->host, nullptr);
    std::erase(host->m_Routines, held);
    held->isStopped = true;
    held->operation = nullptr; // whoever keeps the routine would keep its thread, even beyond main
    if (!held->isRunning)
        std::exchange(held->frame, nullptr).destroy();
    if (StatePtr awaited = std::exchange(held->awaited, nullptr)) {
        std::erase(awaited->waiters, held);
        // With nobody left to hear of a failure, it is logged again.
        awaited->isAwaited = !awaited->waiters.empty();
        // One that was started elsewhere goes on without this waiter.
        if (held->ownsAwaited)
            Stop(awaited);
    }
    // Those that wait for its end would wait for ever.
    for (const StatePtr& waiter : std::exchange(held->waiters, {}))
        Stop(waiter);
}

void RoutineRunner::Stop(const Routine& routine) {
    Stop(routine.m_State);
}

void RoutineRunner::Stop(Component* host, std::string_view name) {
    // A copy, since each Stop takes routines out of the component's list, perhaps more than the
    // one asked for.
    std::vector<StatePtr> routines = host->m_Routines;
    for (const StatePtr& routine : routines) {
        if (routine->name == name)
            Stop(routine);
    }
}

void RoutineRunner::StopAll(Component* host) {
    while (!host->m_Routines.empty())
        Stop(host->m_Routines.back());
}

// Goes through what waited when it began; what a step adds to the list has to wait for the next
// run. It must not be called from within a step, as the static list is in use then.
void RoutineRunner::RunDue(std::vector<StatePtr>& list) {
    // Those that wait anew, or still, are put back in the same order. Both lists keep their memory.
    static std::vector<StatePtr> s_Waiting;
    s_Waiting.swap(list);
    int32_t frame = Clock::FrameCount();
    float time = Clock::Time();
    for (StatePtr& routine : s_Waiting) {
        if (!routine->host)
            continue;
        bool isDue = true;
        // A wait that began in frame 7 is over in frame 8 at the earliest, even with no seconds to
        // wait.
        if (routine->wait == WaitKind::FRAME)
            isDue = frame != routine->waitFrame && time >= routine->resumeTime;
        else if (routine->wait == WaitKind::OPERATION)
            isDue = routine->operation->IsDone();
        if (isDue)
            Resume(routine);
        else
            list.push_back(std::move(routine));
    }
    s_Waiting.clear();
}

void RoutineRunner::RunFixedStep() {
    RunDue(Waiting().fixedStep);
}
void RoutineRunner::RunFrame() {
    RunCalls();
    RunDue(Waiting().frame);
}
void RoutineRunner::RunFrameEnd() {
    RunDue(Waiting().frameEnd);
}

void RoutineRunner::Clear() {
    // Drops the lists without stopping the routines in them.
    Waiting() = Waits();
}

// ---- delayed calls

void RoutineRunner::RunCalls() {
    std::vector<DelayedCall>& calls = Waiting().calls;
    int32_t frame = Clock::FrameCount();
    float time = Clock::Time();
    // A short interval can be due several times within one frame.
    static std::vector<size_t> s_Due;
    // Each pass makes every due call once. One due at 5 with an interval of 0.25 runs for 5, 5.25
    // and 5.5 when the time is 5.6, and 5.75 is left for later.
    do {
        s_Due.clear();
        for (size_t i = 0; i < calls.size(); ++i) {
            if (!calls[i].isCancelled && calls[i].host && calls[i].startFrame != frame &&
                calls[i].time <= time)
                s_Due.push_back(i);
        }
        // Equal times go by index, which is the order in which the calls were asked for.
        std::ranges::sort(s_Due, {}, [&](size_t i) { return std::pair(calls[i].time, i); });
        for (size_t i : s_Due) {
            DelayedCall call = calls[i]; // by value: the call may add others
            // An earlier call of this pass may have cancelled this one or ended its component.
            if (call.isCancelled || !call.host)
                continue;
            // Counted from the time it was due and not from now, so late frames don't add up. It
            // is done before the call, so that one that throws is moved on as well.
            calls[i].time += call.interval;
            if (call.interval < 0)
                calls[i].isCancelled = true;
            else if (call.interval == 0)
                calls[i].startFrame = frame;
            try {
                call.operation();
            } catch (...) {
                NodeTree::LogFailure(call.host, "(delayed call)", std::current_exception());
            }
        }
    } while (!s_Due.empty());
    std::erase_if(calls, [](const DelayedCall& call) { return call.isCancelled || !call.host; });
}

void RoutineRunner::Call(Component* host, const MyAction<>& operation, float delay, float interval) {
    Waiting().calls.push_back({host, operation, Clock::Time() + delay, interval, Clock::FrameCount()});
}

void RoutineRunner::CancelCalls(Component* host, const MyAction<>& operation) {
    for (DelayedCall& call : Waiting().calls) {
        if (call.host == host && call.operation == operation)
            call.isCancelled = true;
    }
}

void RoutineRunner::CancelAllCalls(Component* host) {
    for (DelayedCall& call : Waiting().calls) {
        if (call.host == host)
            call.isCancelled = true;
    }
}

} // namespace client
