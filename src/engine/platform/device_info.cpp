/*
 * Fills a DeviceInfo from the text files under proc and sys in the given root, and the language
 * from the environment, which the root doesn't affect. ReadLine, ReadKey and ForEachEntry answer a
 * missing file or folder with an empty string or no calls, and atoi makes 0 of an empty string, so
 * DeviceInfo::Read needs no error handling for it.
 */
#include "engine/platform/device_info.h"

#include <algorithm>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace client {

namespace fs = std::filesystem;

static std::string ReadLine(const fs::path& path) {
    std::string line;
    std::getline(std::ifstream(path), line);
    return line;
}

template <typename T>
static void ForEachEntry(const fs::path& folder, T action) {
    // A failure midway ends the loop quietly, with the entries so far already handled.
    std::error_code error;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        action(entry->path());
}

// The value of the first line that starts with `key`, in files like "MemTotal:   16384 kB".
static std::string ReadKey(const fs::path& path, std::string_view key) {
    std::ifstream file(path);
    for (std::string line; std::getline(file, line);) {
        size_t colon = line.find(':');
        // When only blanks follow the colon the search gives npos, which min turns into the line's
        // length, so substr returns an empty string instead of throwing.
        if (line.starts_with(key) && colon != std::string::npos)
            return line.substr(std::min(line.find_first_not_of(" \t", colon + 1), line.size()));
    }
    return {};
}

static void ReadProcessor(const fs::path& root, DeviceInfo& info) {
    fs::path cpuInfo = root / "proc/cpuinfo";
    info.processorType = ReadKey(cpuInfo, "model name");
    if (info.processorType.empty())
        info.processorType = ReadKey(cpuInfo, "Hardware"); // ARM
    std::ifstream file(cpuInfo);
    // The tab or blank after the word keeps out longer keys that merely start with it.
    for (std::string line; std::getline(file, line);)
        info.processorCount += line.starts_with("processor\t") || line.starts_with("processor ");

    ForEachEntry(root / "sys/devices/system/cpu", [&](const fs::path& cpu) {
        // Entries without this file, such as cpuidle, read as 0 and leave the maximum alone.
        // 3600000 kHz becomes 3600 MHz.
        int32_t kilohertz = std::atoi(ReadLine(cpu / "cpufreq/cpuinfo_max_freq").c_str());
        info.processorFrequency = std::max(info.processorFrequency, kilohertz / 1000);
    });
    if (info.processorFrequency == 0)
        info.processorFrequency = std::atoi(ReadKey(cpuInfo, "cpu MHz").c_str());
}

static void ReadBattery(const fs::path& root, DeviceInfo& info) {
    ForEachEntry(root / "sys/class/power_supply", [&](const fs::path& supply) {
        // A wireless mouse has a battery too; its scope is "Device".
        std::string capacity = ReadLine(supply / "capacity");
        // A battery without a scope file reads as empty there and passes. With several batteries
        // the last one listed wins.
        if (ReadLine(supply / "type") != "Battery" || ReadLine(supply / "scope") == "Device" ||
            capacity.empty())
            return;
        info.batteryLevel = std::clamp(std::atoi(capacity.c_str()), 0, 100) / 100.0f;
        std::string status = ReadLine(supply / "status");
        info.batteryStatus = status == "Charging"       ? BatteryStatus::CHARGING
                             : status == "Discharging"  ? BatteryStatus::DISCHARGING
                             : status == "Not charging" ? BatteryStatus::NOT_CHARGING
                             : status == "Full"         ? BatteryStatus::FULL
                                                        : BatteryStatus::UNKNOWN;
    });
}

// The interface of a default route, or nothing.
static std::string DefaultInterface(const fs::path& root) {
    std::string line;
    std::ifstream routes(root / "proc/net/route");
    while (std::getline(routes, line)) {
        std::string name, destination;
        std::istringstream(line) >> name >> destination;
        if (destination == "00000000")
            return name;
    }
    std::ifstream routes6(root / "proc/net/ipv6_route");
    while (std::getline(routes6, line)) {
        std::istringstream columns(line);
        std::string destination, length, name;
        columns >> destination >> length;
        // The name is the tenth column, so the eight reads after the first two overwrite each
        // other until it is left.
        for (int i = 2; i < 10; ++i)
            columns >> name;
        // Loopback can carry a default route of its own, which leads nowhere.
        if (length == "00" && destination == std::string(32, '0') && name != "lo")
            return name;
    }
    return {};
}

static NetworkReachability ReadNetwork(const fs::path& root) {
    std::string name = DefaultInterface(root);
    if (name.empty())
        return NetworkReachability::NOT_REACHABLE;
    // Told by the start of the name alone: wwp0s20 counts as carrier data, while wlan0 and eth0
    // fall through to LOCAL_AREA. Nothing here checks that the network answers.
    for (const char* modem : {"ppp", "rmnet", "ccmni", "wwan", "ww"}) {
        if (name.starts_with(modem))
            return NetworkReachability::CARRIER_DATA;
    }
    return NetworkReachability::LOCAL_AREA;
}

static void ReadCameras(const fs::path& root, DeviceInfo& info) {
    ForEachEntry(root / "sys/class/video4linux", [&](const fs::path& camera) {
        const std::string name = ReadLine(camera / "name");
        if (!name.empty())
            info.cameras.push_back(
                {name, name.find("front") != name.npos || name.find("Front") != name.npos});
    });
}

static std::string ReadLanguage() {
    // In the order of precedence that POSIX gives them; one that is set but empty is passed over.
    // "zh_CN.UTF-8" is cut to "zh_CN".
    for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
        const char* value = std::getenv(variable);
        if (value && *value) {
            std::string language(value);
            return language.substr(0, language.find_first_of(".@"));
        }
    }
    return {};
}

DeviceInfo DeviceInfo::Read(const fs::path& root) {
    DeviceInfo info;
    ReadProcessor(root, info);
    // The file counts in kB: atoll reads "16384000 kB" up to the blank, and dividing by 1024 makes
    // that 16000 MB.
    info.systemMemorySize = int32_t(std::atoll(ReadKey(root / "proc/meminfo", "MemTotal").c_str()) / 1024);
    info.systemLanguage = ReadLanguage();
    ReadBattery(root, info);
    ReadCameras(root, info);
    info.network = ReadNetwork(root);
    return info;
}

} // namespace client
