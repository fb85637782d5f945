#pragma once

#include <cstdint>
#include <filesystem>
#include <string>
#include <vector>

namespace client {

enum class BatteryStatus : int32_t { UNKNOWN, CHARGING, DISCHARGING, NOT_CHARGING, FULL };
enum class NetworkReachability : int32_t { NOT_REACHABLE, CARRIER_DATA, LOCAL_AREA };

// Facts of the device as Linux tells them, on a phone as on a desktop. What can't be known is 0 or empty.
struct DeviceInfo {
    std::string processorType;
    int32_t processorCount = 0;
    int32_t processorFrequency = 0; // MHz, of the fastest core
    int32_t systemMemorySize = 0;   // MB
    std::string systemLanguage;     // as in "zh_CN"
    float batteryLevel = -1;        // 0 to 1, or -1 without a battery
    BatteryStatus batteryStatus = BatteryStatus::UNKNOWN;
    NetworkReachability network = NetworkReachability::NOT_REACHABLE;
    struct DeviceCamera {
        std::string name;
        bool isFront; // it looks at the player, as far as its name tells
    };
    std::vector<DeviceCamera> cameras;

    // Reads all anew, which takes well under a millisecond. Tests give a folder that holds proc/ and sys/.
    static DeviceInfo Read(const std::filesystem::path& root = "/");
};

} // namespace client
