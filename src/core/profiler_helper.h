#pragma once

#include "core/build_config.h"
#include "core/text.h"

#include <string>

namespace client {

// One watch for each frame. Work that may wait for the next frame asks before every unit of it whether this
// frame's time is used up. Main thread only.
class ProfilerHelper {
public:
    static constexpr bool c_OpenElapsedTimeLimit = true;

    static void StartWatch(); // once, at the top of the frame
    static bool IsElapsedTimeOverLimit();

    // Named timing lines and sections of development builds.
    template <typename... T>
    static void BeginLogProfiler(const std::string& strName, std::string_view format, const T&... args) {
        if constexpr (BuildConfig::IsEnableDebugMode())
            BeginLine(strName, Text::Format(format, args...));
    }
    template <typename... T>
    static void EndLogProfiler(const std::string& strName, std::string_view format, const T&... args) {
        if constexpr (BuildConfig::IsEnableDebugMode())
            EndLine(strName, Text::Format(format, args...));
    }
    static void BeginProfiler(std::string_view) {}
    static void EndProfiler() {}

    static void BeginLine(const std::string& strName, const std::string& info);
    static void EndLine(const std::string& strName, const std::string& info);
};

} // namespace client
