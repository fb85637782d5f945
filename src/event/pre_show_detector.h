#pragma once

#include "event/time_event_pool.h"

namespace client {

// Decides whether the main player's own tribe is shown ahead of the turns, because they arrive late, and
// keeps the timers of what such a preview plays.
class PreShowDetector {
public:
    static void Start();
    static void Stop();
    static void Update(); // once a frame, after the turns that were due
    static bool IsNeedPreShow() { return m_bIsNeedPreShow; }

    // Calls the action once, after the delay in milliseconds, with up to eleven integers; the rest are -1.
    // Before the first start nothing happens.
    template <typename... P>
    static void PushPreShowEvent(uint32_t nDelayTime, const TimeEventAction<int32_t>& myAction, P... params) {
        const Playing playing;
        if (m_TimeEventPool)
            m_TimeEventPool->PushEvent(nDelayTime, 1, -1, myAction, params...);
    }
    static void CleanUpShowEvent();
    static bool IsPlaying() { return m_bIsPlaying; } // within such an action

private:
    static constexpr float c_fMinPreShowContinuedTime = 5.0f; // seconds

    struct Playing {
        const bool wasPlaying = std::exchange(m_bIsPlaying, true);
        ~Playing() { m_bIsPlaying = wasPlaying; }
    };

    static void Reset(bool isOn);

    static inline bool m_bIsOnCheckDelayInfo = false;
    static inline float m_fPreShowAcclerateTime = 0; // seconds, over all delays since the start
    static inline bool m_bIsNeedPreShow = false;
    static inline bool m_bIsPlaying = false;
    static inline Ref<TimeEventPool<int32_t>> m_TimeEventPool;
};

} // namespace client
