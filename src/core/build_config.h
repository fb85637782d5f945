#pragma once

namespace client {

// The switches that a build fixes.
class BuildConfig {
public:
    static constexpr bool IsEnableLogOnConsole() { return false; }
    static constexpr bool IsEnableDebugMode() { return false; }
};

} // namespace client
