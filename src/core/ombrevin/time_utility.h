#pragma once

#include <cstdint>

namespace client::Ombrevin {

// The clock of the connections. Any thread may read it.
class TimeUtility {
public:
    static int64_t GetElapsedTimeUs();
    static int64_t GetLocalMilliseconds(); // since its first use; never goes back

    // Nothing measures the frame rate.
    static float GfxFps() { return 0; }
    static float GfxAvgFps() { return 0; }

    // Of a connection; only for whoever looks into a running client.
    static void SetLastResponseTime(int64_t milliseconds) { s_LastResponseTime = milliseconds; }

private:
    static int64_t s_LastResponseTime;
};

} // namespace client::Ombrevin
