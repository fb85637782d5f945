#include "core/ombrevin/time_utility.h"

#include "core/clock.h"

namespace client::Ombrevin {

int64_t TimeUtility::s_LastResponseTime = 0;

int64_t TimeUtility::GetElapsedTimeUs() {
    return Clock::MonotonicNanoseconds() / 1000;
}

int64_t TimeUtility::GetLocalMilliseconds() {
    static const int64_t s_StartTimeUs = GetElapsedTimeUs();
    return (GetElapsedTimeUs() - s_StartTimeUs) / 1000;
}

} // namespace client::Ombrevin
