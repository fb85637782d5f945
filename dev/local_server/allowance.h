#pragma once

#include "core/clock.h"

#include <algorithm>

namespace client {

// How much of something one client may have: so many a second, and some at once after a silence.
class Allowance {
public:
    Allowance(double aSecond, double atOnce)
        : m_Speed(aSecond), m_Most(atOnce), m_Left(atOnce), m_Time(Clock::MonotonicNanoseconds()) {}

    bool Take() {
        constexpr double SECOND = 1e9;
        const int64_t now = Clock::MonotonicNanoseconds();
        m_Left = std::min(m_Most, m_Left + static_cast<double>(now - m_Time) / SECOND * m_Speed);
        m_Time = now;
        if (m_Left < 1)
            return false;
        --m_Left;
        return true;
    }

private:
    double m_Speed, m_Most, m_Left;
    int64_t m_Time; // nanoseconds
};

} // namespace client
