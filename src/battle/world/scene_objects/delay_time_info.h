#pragma once

#include "battle/state.h"

namespace client {

// A timer that must be armed. Arming it again goes on with the time that it has counted.
class DelayTimeInfo {
public:
    int32_t ToDelayTime = 0; // milliseconds; below 0 it fires at once

    void CleanUp() { *this = DelayTimeInfo(); }
    void StartTick() { m_IsCanTick = true; }

    // Once in each arming: when the delay is reached.
    bool CheckCanProcessAction(uint32_t uDeltaTimeMS) {
        if (!m_IsCanTick)
            return false;
        m_CurDelayTime += uDeltaTimeMS;
        if (int64_t{m_CurDelayTime} < ToDelayTime)
            return false;
        m_IsCanTick = false;
        return true;
    }

    STATE_MEMBERS(ToDelayTime, m_CurDelayTime, m_IsCanTick)

private:
    uint32_t m_CurDelayTime = 0;
    bool m_IsCanTick = false;
};

} // namespace client
