#pragma once

#include "core/clock.h"

namespace client {

// How late it is for the players: for their days and seasons, and for what takes its time. A machine's clock
// may be wrong until it is set, some time after its start, and nobody is to lose anything by that. So until
// its word follows on the last time that is known, or has been the same for a while, that one goes on.
class Calendar {
public:
    static void Begin(int64_t lastKnown); // in milliseconds since 1970; 0 for none
    static int64_t UnixMilliseconds();
    static CalendarTime LocalTime() { return Clock::ToLocalTime(UnixMilliseconds()); }
};

} // namespace client
