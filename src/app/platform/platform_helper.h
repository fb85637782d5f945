#pragma once

#include "net/net_host.h"

#include <string>

namespace client {

// How the rest of the client reaches the platform.
class PlatformHelper {
public:
    // As the maker's service numbers them, but for the carriers' kinds.
    enum class NetworkState : int32_t {
        NOTCONNECT = 0,
        STATE_WIFI = 1,
        STATE_4G = 2,
        STATE_3G = 3,
        STATE_2G = 4,
        STATE_UNKNOWN = 5
    };

    static void AppStart(); // once, before the launch

    static std::string GetUniqueAccount(LoginType loginType); // what the player signs in with
    static bool IsAccountKept(); // that of this device; else the next start makes another one
    static std::string GetDeviceUDID();
    static std::string GetIp();
    static NetworkState GetDeviceNetworkState();
    static int32_t GetDeviceBatteryLevel(); // percent
    static bool IsDeviceInternetReachable();
    static bool IsDeviceWifiReachable(); // also a cable: nobody pays for each byte

    static void ShowLoginPanel();
    static void UserLogin(LoginType loginType, bool autoEnterLobby);
    static void UserLogout();
    static void UserClickLike();
    static void Notification(const std::string& news);
};

} // namespace client
