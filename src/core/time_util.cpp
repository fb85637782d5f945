/*
 * Turns calendar times into text by a pattern. The pattern is read from left to right: quoted
 * stretches and escaped characters are copied, and each other run of equal letters goes to one
 * function that picks the field and pads it.
 */
#include "core/time_util.h"

#include "core/text.h"

#include <algorithm>

namespace client {

namespace {

std::string Number(int32_t value, size_t width) {
    std::string digits = std::to_string(value);
    return digits.size() < width ? std::string(width - digits.size(), '0') + digits : digits;
}

// What a run of `width` equal letters stands for.
std::string Part(const CalendarTime& time, char letter, size_t width) {
    switch (letter) {
    case 'y':
        // 2024 is "24" for "yy" and "2024" for "yyyy".
        return Number(width > 2 ? time.year : time.year % 100, width);
    case 'M':
        return Number(time.month, width);
    case 'd':
        return Number(time.day, width);
    case 'H':
        return Number(time.hour, width);
    case 'h':
        // Hour 0 gives 12, and 13 gives 1.
        return Number((time.hour + 11) % 12 + 1, width);
    case 'm':
        return Number(time.minute, width);
    case 's':
        return Number(time.second, width);
    case 'f':
        // Cuts and doesn't round: 7 milliseconds are "007" for "fff" and "00" for "ff".
        return (Number(time.millisecond, 3) + "0000").substr(0, width);
    case 't':
        return std::string(time.hour < 12 ? "AM" : "PM").substr(0, width);
    default:
        // Separators come back unchanged.
        return std::string(width, letter);
    }
}

} // namespace

std::string TimeUtil::GetCurrentDate() {
    return Format(Clock::LocalTime(), "yyyy-MM-dd");
}

CalendarTime TimeUtil::GetAnsiDateTime(int32_t seconds) {
    // Widened before multiplying, as 32 bits would overflow after some 25 days.
    return Clock::ToLocalTime(int64_t{seconds} * 1000);
}

std::string TimeUtil::Format(const CalendarTime& time, std::string_view pattern) {
    std::string text;
    for (size_t at = 0; at < pattern.size();) {
        char letter = pattern[at];
        size_t end = at + 1;
        if (letter == '\'' || letter == '"') {
            // A quote left open runs to the pattern's end.
            end = std::min(pattern.find(letter, end), pattern.size());
            text += pattern.substr(at + 1, end - at - 1);
            ++end;
        } else if (letter == '\\' && end < pattern.size()) {
            text += pattern[end++];
        } else {
            end = std::min(pattern.find_first_not_of(letter, end), pattern.size());
            text += Part(time, letter, end - at);
        }
        at = end;
    }
    return text;
}

} // namespace client
