#pragma once

#include "core/clock.h"

#include <chrono>

namespace client {

// For all that this server waits for. It stands still while the machine sleeps, and its clients may sleep on
// it.
inline std::chrono::nanoseconds Now() {
    return std::chrono::nanoseconds(Clock::MonotonicNanoseconds());
}

} // namespace client
