#pragma once

#include "battle/state.h"

namespace client {

// Lets work happen once in a period of battle time rather than every turn. A start delay spreads the objects
// of one kind over the turns.
class TickTimeAccumulator {
public:
    // Fires first once `curTime` + `internalTickDelta` milliseconds have passed.
    void Init(uint32_t curTime, uint32_t internalTickDelta) {
        m_CurAccumulator = -static_cast<int32_t>(curTime);
        m_InternalTickDelta = internalTickDelta;
    }
    void CleanUp() { *this = TickTimeAccumulator(); }

    // At most one firing a call; what is left over counts for the next.
    bool CheckCanTickAfterAccu(uint32_t uDeltaTimeMS) {
        m_CurAccumulator += static_cast<int32_t>(uDeltaTimeMS);
        if (m_CurAccumulator < 0 || static_cast<uint32_t>(m_CurAccumulator) < m_InternalTickDelta)
            return false;
        m_CurAccumulator -= static_cast<int32_t>(m_InternalTickDelta);
        return true;
    }

    uint32_t InternalTickDelta() const { return m_InternalTickDelta; }

    STATE_MEMBERS(m_CurAccumulator, m_InternalTickDelta)

private:
    int32_t m_CurAccumulator = 0; // below 0 until the start delay has passed
    uint32_t m_InternalTickDelta = 1000;
};

} // namespace client
