#pragma once

#include "core/errors.h"
#include "core/game_component.h"
#include "core/my_action.h"
#include "core/pooled_tool.h"
#include "core/state_members.h"
#include "core/value.h"

#include <algorithm>
#include <array>
#include <memory>
#include <span>
#include <vector>

namespace client {

inline constexpr size_t TIME_EVENT_PARAMS = 11;

template <typename T>
using TimeEventAction = MyAction<std::span<const T, TIME_EVENT_PARAMS>>;

// One timer. All times are milliseconds.
template <typename T>
class TimeEvent {
public:
    using Params = std::array<T, TIME_EVENT_PARAMS>;

    void InitEvent(uint32_t nDelayTime, int32_t nReapeatCount, int32_t nIntervalTime,
                   TimeEventAction<T> myAction, Params params) {
        Reset();
        m_nDelayTime = nDelayTime;
        m_bIsDelay = nDelayTime != 0;
        m_myAction = std::move(myAction);
        m_nRepeatCount = nReapeatCount;
        m_nIntervalTime = nIntervalTime;
        m_paramArr = std::move(params);
    }
    void Reset() { *this = TimeEvent(); }

    bool IsDelay() const { return m_bIsDelay; }

    void Tick(uint32_t uDeltaTimeMS) {
        m_uAccumulatorTickTime += uDeltaTimeMS;
        m_nIntervalCDTime += uDeltaTimeMS;
    }

    bool IsCDFinish() const {
        if (m_nCurRepeatCount == 0)
            return !m_bIsDelay || m_uAccumulatorTickTime >= m_nDelayTime;
        return IsNeedRepeatAgain() && IsIntervalOver();
    }

    bool IsNeedRepeatAgain() const {
        return m_nRepeatCount == -1 || int64_t(m_nRepeatCount) > int64_t(m_nCurRepeatCount);
    }

    void Process() {
        // The interval clock is never set back: what a long tick missed is made up, one run for each later
        // tick.
        if (IsNeedRepeatAgain() && IsIntervalOver())
            m_nIntervalCDTime -= static_cast<uint32_t>(m_nIntervalTime);
        ++m_nCurRepeatCount;
        Run(m_myAction, m_paramArr);
    }

    // Numbers that are left out read as -1.
    static Params NoParams() {
        Params params{};
        if constexpr (std::is_arithmetic_v<T>)
            params.fill(-1);
        return params;
    }

    // The action isn't comparable; which it is shows in the order and the parameters.
    STATE_MEMBERS_BUT_SOME(m_bIsDelay, m_nDelayTime, m_nRepeatCount, m_nIntervalTime, m_nIntervalCDTime,
                           m_uAccumulatorTickTime, m_nCurRepeatCount, m_paramArr)

    // The action gets copies: what it does may reuse the timer.
    static void Run(TimeEventAction<T> myAction, Params params) {
        if (!myAction)
            throw ArgumentError("a timed event has no action");
        myAction(std::span<const T, TIME_EVENT_PARAMS>(params));
    }

private:
    bool IsIntervalOver() const { return int64_t(m_nIntervalCDTime) >= int64_t(m_nIntervalTime); }

    bool m_bIsDelay = false;
    uint32_t m_nDelayTime = 0;
    int32_t m_nRepeatCount = 0; // -1 is without end; anything else below 2 is one run
    int32_t m_nIntervalTime = -1;
    uint32_t m_nIntervalCDTime = 0;
    uint32_t m_uAccumulatorTickTime = 0;
    uint32_t m_nCurRepeatCount = 0;
    TimeEventAction<T> m_myAction;
    Params m_paramArr{};
};

// Timers without a clock: whoever owns the pool ticks it, the battle by its turns and the display by its
// frames. An action may push events and cancel all of them, but not tick its own pool.
template <typename T>
class TimeEventPool : public PooledObj, public IGameLogicComponent {
public:
    using Event = TimeEvent<T>;

    void Alloc() override {
        m_ActiveEventList.reserve(INITIAL_COUNT);
        m_FinishedEvents.reserve(INITIAL_COUNT);
        m_RecycleEventList.reserve(INITIAL_COUNT);
        while (m_Events.size() < INITIAL_COUNT)
            m_RecycleEventList.push_back(NewEvent());
    }

    void Init() override {}

    void Release() override { PooledObj::Release(); }

    // Calls the action after the delay, and then again after each interval. Without a delay the first call
    // comes before this returns, and only counts of 2 and more repeat it: an endless event (-1) ends there.
    template <typename... P>
        requires(sizeof...(P) <= TIME_EVENT_PARAMS)
    void PushEvent(uint32_t nDelayTime, int32_t nReapeatCount, int32_t nIntervalTime,
                   TimeEventAction<T> myAction, P&&... params) {
        typename Event::Params all = Event::NoParams();
        size_t count = 0;
        ((all[count++] = T(std::forward<P>(params))), ...);
        if (nDelayTime == 0 && nReapeatCount <= 1) {
            Event::Run(std::move(myAction), std::move(all));
            return;
        }
        Event* event = ActivateAvailableEvent();
        event->InitEvent(nDelayTime, nReapeatCount, nIntervalTime, std::move(myAction), std::move(all));
        if (!event->IsDelay()) {
            try {
                event->Process();
            } catch (...) {
                m_RecycleEventList.push_back(event);
                throw;
            }
        }
        m_ActiveEventList.push_back(event);
    }

    // Events run in the order they became active, each at most once a tick; those pushed meanwhile wait for
    // the next tick. An action's exception leaves here and ends the pass.
    void Tick(uint32_t uDeltaTimeMS) override {
        const uint32_t pass = m_CancelCount;
        m_FinishedEvents.clear();
        // Also after an exception, so that no event whose runs are over is left among the active ones.
        struct Sweep {
            TimeEventPool* pool;
            uint32_t pass;
            ~Sweep() {
                if (pool->m_CancelCount == pass)
                    pool->RecycleFinished();
            }
        } sweep{this, pass};
        for (size_t i = 0, count = m_ActiveEventList.size(); i < count; ++i) {
            Event* event = m_ActiveEventList[i];
            event->Tick(uDeltaTimeMS);
            if (!event->IsCDFinish())
                continue;
            try {
                event->Process();
            } catch (...) {
                if (m_CancelCount == pass && !event->IsNeedRepeatAgain())
                    m_FinishedEvents.push_back(event);
                throw;
            }
            if (m_CancelCount != pass)
                return;
            if (!event->IsNeedRepeatAgain())
                m_FinishedEvents.push_back(event);
        }
    }

    // Cancels every event.
    void RecycleAllActionEvents() {
        m_RecycleEventList.insert(m_RecycleEventList.end(), m_ActiveEventList.begin(),
                                  m_ActiveEventList.end());
        m_ActiveEventList.clear();
        ++m_CancelCount;
    }

    const std::vector<Event*>& ActiveEvents() const { return m_ActiveEventList; } // in their order
    size_t ActiveCount() const { return m_ActiveEventList.size(); }
    size_t IdleCount() const { return m_RecycleEventList.size(); }

protected:
    void OnRelease() override { RecycleAllActionEvents(); }

private:
    static constexpr size_t INITIAL_COUNT = 32;

    Event* NewEvent() { return m_Events.emplace_back(std::make_unique<Event>()).get(); }

    // The most recently used one; it is in neither list until its place is known.
    Event* ActivateAvailableEvent() {
        if (m_RecycleEventList.empty())
            return NewEvent();
        Event* event = m_RecycleEventList.back();
        m_RecycleEventList.pop_back();
        return event;
    }

    void RecycleFinished() {
        if (m_FinishedEvents.empty())
            return;
        // Both lists have the same order, so one walk finds them all.
        auto finished = m_FinishedEvents.begin();
        std::erase_if(m_ActiveEventList, [&](Event* event) {
            bool isFinished = finished != m_FinishedEvents.end() && *finished == event;
            finished += isFinished;
            return isFinished;
        });
        m_RecycleEventList.insert(m_RecycleEventList.end(), m_FinishedEvents.begin(), m_FinishedEvents.end());
        m_FinishedEvents.clear();
    }

    std::vector<std::unique_ptr<Event>> m_Events; // all of them, active or idle; the pool never shrinks
    std::vector<Event*> m_ActiveEventList;
    std::vector<Event*> m_RecycleEventList;
    std::vector<Event*> m_FinishedEvents; // of the running pass
    uint32_t m_CancelCount = 0;           // a pass ends when it changes
};

} // namespace client
