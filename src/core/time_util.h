#pragma once

#include "core/clock.h"

#include <string>
#include <string_view>

namespace client {

// The calendar, as the lobby needs it.
class TimeUtil {
public:
    static std::string GetCurrentDate();                  // local, "yyyy-MM-dd"
    static CalendarTime GetAnsiDateTime(int32_t seconds); // the local time of a Unix time

    // Replaces yyyy, yy, M, d, H (24 hours), h (12 hours), m, s, f (fractions) and tt (AM or PM) by the
    // time's parts; repeated letters pad with zeros. Text in quotes or after a backslash and all else stays.
    static std::string Format(const CalendarTime& time, std::string_view pattern);
};

} // namespace client
