#pragma once

#include "core/clock.h"

#include <atomic>
#include <chrono>

namespace client {

// Time that goes on by itself and can also jump ahead, as when a server is silent for a minute.
struct JumpingClock : ClockSource {
    JumpingClock() { Clock::SetSource(this); }
    ~JumpingClock() override { Clock::SetSource(nullptr); }
    int64_t MonotonicNanoseconds() override {
        return std::chrono::steady_clock::now().time_since_epoch().count() + ahead * 1000000;
    }
    int64_t UnixMilliseconds() override { return MonotonicNanoseconds() / 1000000; }

    std::atomic<int64_t> ahead{0}; // milliseconds
};

} // namespace client
