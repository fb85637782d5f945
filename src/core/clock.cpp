/*
 * Serves the client's time from one replaceable source and derives the frame's clocks from it.
 * StartFrame measures the time since the previous call and stores it; the frame's getters only
 * read what it stored, so they agree with each other until the next frame. The state is static and
 * has no lock.
 */
#include "core/clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <thread>

namespace client {

namespace {

class SystemClock : public ClockSource {
public:
    int64_t MonotonicNanoseconds() override {
        timespec time{};
        clock_gettime(CLOCK_MONOTONIC, &time); // which stands still while the device sleeps
        // Widened before multiplying, since the product would overflow where time_t has 32 bits.
        return int64_t{time.tv_sec} * 1'000'000'000 + time.tv_nsec;
    }
    int64_t UnixMilliseconds() override {
        using namespace std::chrono;
        return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
    }
};

// These three depend on their order: the start time is read from s_System, which must be
// constructed before it.
SystemClock s_System;
ClockSource* s_Source = &s_System;
int64_t s_StartNanoseconds = s_System.MonotonicNanoseconds();

// The longest frame that game time follows; a longer one (a loaded scene, a stopped debugger) counts as this.
constexpr float MAX_DELTA = 1.0f / 3;

struct Frame {
    int32_t count = 0;
    int64_t startNanoseconds = s_StartNanoseconds;
    double time = 0;
    float unscaledDelta = 0;
    float scale = 1;
    float fixedDelta = 0;
} s_Frame;

} // namespace

// The source isn't owned and has to outlive its use. The frame's clocks start over with it: count
// and time at 0, the scale at 1 and no fixed length.
void Clock::SetSource(ClockSource* source) {
    s_Source = source ? source : &s_System;
    s_StartNanoseconds = s_Source->MonotonicNanoseconds();
    s_Frame = Frame();
    s_Frame.startNanoseconds = s_StartNanoseconds;
}

int64_t Clock::MonotonicNanoseconds() {
    return s_Source->MonotonicNanoseconds();
}
void Clock::SleepUntil(int64_t monotonicNanoseconds) {
    // A moment already past returns at once.
    if (const int64_t left = monotonicNanoseconds - MonotonicNanoseconds(); left > 0)
        std::this_thread::sleep_for(std::chrono::nanoseconds(left));
}
int64_t Clock::UnixMilliseconds() {
    return s_Source->UnixMilliseconds();
}
int32_t Clock::TickCount() {
    // Wraps to negative values after about 24.9 days, so compare two counts by their difference.
    return static_cast<int32_t>(MonotonicNanoseconds() / 1'000'000);
}
CalendarTime Clock::LocalTime() {
    return ToLocalTime(UnixMilliseconds());
}

CalendarTime Clock::ToLocalTime(int64_t unixMilliseconds) {
    // Keeps the remainder from 0 to 999 before 1970 too: -1 gives millisecond 999 of second -1,
    // where a plain division would give second 0.
    int64_t millisecond = (unixMilliseconds % 1000 + 1000) % 1000;
    std::time_t seconds = static_cast<std::time_t>((unixMilliseconds - millisecond) / 1000);
    std::tm local{};
    localtime_r(&seconds, &local);
    return {local.tm_year + 1900,
            local.tm_mon + 1,
            local.tm_mday,
            local.tm_hour,
            local.tm_min,
            local.tm_sec,
            static_cast<int32_t>(millisecond)};
}

float Clock::RealtimeSinceStartup() {
    // Subtracted as integers first, so that precision is lost only on the time elapsed and not on
    // the clock's large reading.
    return static_cast<float>(static_cast<double>(MonotonicNanoseconds() - s_StartNanoseconds) * 1e-9);
}

void Clock::StartFrame() {
    int64_t now = MonotonicNanoseconds();
    float measured = static_cast<float>(static_cast<double>(now - s_Frame.startNanoseconds) * 1e-9);
    s_Frame.startNanoseconds = now;
    // A fixed length is taken as it is, without the limit; a measured pause of 2 seconds counts as
    // a third of a second.
    s_Frame.unscaledDelta = s_Frame.fixedDelta > 0 ? s_Frame.fixedDelta : std::min(measured, MAX_DELTA);
    // Needs the new unscaledDelta, so it comes after it. The sum is kept in double so that small
    // frames still count after hours of play.
    s_Frame.time += DeltaTime();
    ++s_Frame.count;
}

void Clock::SetFixedDelta(float seconds) {
    s_Frame.fixedDelta = seconds;
}
int32_t Clock::FrameCount() {
    return s_Frame.count;
}
float Clock::Time() {
    return static_cast<float>(s_Frame.time);
}
float Clock::DeltaTime() {
    // A scale changed within a frame shows here at once, while Time keeps what StartFrame added
    // under the old one.
    return s_Frame.unscaledDelta * s_Frame.scale;
}
float Clock::UnscaledDeltaTime() {
    return s_Frame.unscaledDelta;
}
float Clock::TimeScale() {
    return s_Frame.scale;
}
void Clock::SetTimeScale(float scale) {
    // Negative scales become 0, so game time can stop but not run backwards.
    s_Frame.scale = std::max(scale, 0.0f);
}

} // namespace client
