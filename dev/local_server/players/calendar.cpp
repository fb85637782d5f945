#include "local_server/players/calendar.h"

#include <cstdlib>

namespace client {

namespace {

// In milliseconds: since 1970, and `Since` by the clock that nobody sets.
struct KnownTime {
    int64_t known = 0, knownSince = 0;
    int64_t doubted = 0, doubtedSince = 0; // how far the clock is from what is known
} s_Time;

// Who was away that long can wait a minute for the new day. A clock that went back is rather wrong.
bool IsCredible(int64_t ahead, int64_t now) {
    constexpr int64_t MINUTE = 60'000, LONGEST_REST = 40 * 24 * 60 * MINUTE;
    if (s_Time.known == 0 || (ahead > -MINUTE && ahead < LONGEST_REST))
        return true;
    if (std::abs(ahead - s_Time.doubted) > MINUTE) {
        s_Time.doubted = ahead;
        s_Time.doubtedSince = now;
    }
    return now - s_Time.doubtedSince > (ahead > 0 ? 1 : 10) * MINUTE;
}

} // namespace

void Calendar::Begin(int64_t lastKnown) {
    s_Time = {lastKnown, Clock::MonotonicNanoseconds() / 1'000'000};
}

int64_t Calendar::UnixMilliseconds() {
    const int64_t clock = Clock::UnixMilliseconds(), now = Clock::MonotonicNanoseconds() / 1'000'000;
    const int64_t expected = s_Time.known + now - s_Time.knownSince;
    if (!IsCredible(clock - expected, now))
        return expected;
    s_Time = {clock, now};
    return clock;
}

} // namespace client
