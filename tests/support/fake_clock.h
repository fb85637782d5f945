#pragma once

#include "core/clock.h"

namespace client {

// Time that stands still unless the test moves it on. Takes the place of the system's clocks while it lives.
struct FakeClock : ClockSource {
    FakeClock() { Clock::SetSource(this); }
    ~FakeClock() override { Clock::SetSource(nullptr); }
    int64_t MonotonicNanoseconds() override { return nanoseconds; }
    int64_t UnixMilliseconds() override { return milliseconds; }

    int64_t nanoseconds = 0;
    int64_t milliseconds = 0; // since 1970
};

} // namespace client
