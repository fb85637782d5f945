#pragma once

#include <cstdint>

namespace client {

// A moment on the local calendar.
struct CalendarTime {
    int32_t year, month, day, hour, minute, second, millisecond;
};

// Where time comes from. Tests and headless runs put a source of their own in place.
class ClockSource {
public:
    virtual ~ClockSource() = default;
    virtual int64_t MonotonicNanoseconds() = 0;
    virtual int64_t UnixMilliseconds() = 0;
};

// Every clock of the client. Battle logic reads none of them.
class Clock {
public:
    // None restores the system's clocks.
    static void SetSource(ClockSource* source);
    static int64_t MonotonicNanoseconds();
    static void SleepUntil(int64_t monotonicNanoseconds);
    static int64_t UnixMilliseconds();
    static int32_t TickCount(); // the system's milliseconds, wrapping
    static CalendarTime LocalTime();
    static CalendarTime ToLocalTime(int64_t unixMilliseconds);

    static float RealtimeSinceStartup(); // seconds, whatever the time scale

    // The frame's clocks. The engine moves them on, once at the top of each frame.
    static void StartFrame();
    // Fixes the length of every frame, in seconds of unscaled time; 0 measures it.
    static void SetFixedDelta(float seconds);
    static int32_t FrameCount();
    static float Time();      // scaled seconds at the top of the frame
    static float DeltaTime(); // scaled length of the last frame
    static float UnscaledDeltaTime();
    static float TimeScale();
    static void SetTimeScale(float scale);
};

} // namespace client
