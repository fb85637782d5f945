#pragma once

#include "core/define/device_type.h"

#include <cstdint>
#include <string>

namespace client {

// What a build fixes: its switches, and the service that it asks for updates, notices and servers.
class BuildConfig {
public:
    static constexpr bool IsEnableLogOnConsole() { return false; }
    static constexpr bool IsEnableDebugMode() { return false; }
    static constexpr bool IsEnableStatistics() { return true; }
    // As the list of updates numbers them.
    static constexpr int32_t GetDeviceType() { return static_cast<int32_t>(DeviceType::Android); }

    // "https://host:port", or none for a client that plays alone. One given by hand replaces the build's;
    // only that may do without certificates. A name alone is a machine whose player has started the game's
    // own server. Throws ArgumentError for what is no address of the web.
    static constexpr int32_t LOCAL_SERVER_PORT = 8070;
    static const std::string& ServerEntryUrl();
    static void SetServerEntryUrl(const std::string& url);
    static bool HasService() { return !ServerEntryUrl().empty(); }
    static bool IsServiceHere(); // on this very machine, so that no network is needed

    // Scripts come with the updates, so they are taken only where the certificate tells who sends them.
    static bool IsEnableUpdate() { return ServerEntryUrl().starts_with("https://"); }
    // What an update replaces is copied out of the package first.
    static bool IsPackageResToApp() { return IsEnableUpdate(); }

    // Each call gives a new address, so that no cache on the way answers it.
    static std::string GetUpdateUrlListUrl();
    static std::string GetNoticeInfoUrl();
    static std::string GetActivityInfoUrl();
    static std::string GetServerListUrl();

    static std::string GetStrMediaChannel(int32_t mediaChannel);
};

} // namespace client
