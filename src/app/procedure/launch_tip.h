#pragma once

#include <cstdint>
#include <string>

namespace client {

// What the launch panel tells, by its line in the launch tips.
enum class LaunchTip : int32_t {
    UPDATE_FAILED = 4,
    EXTRACTING = 5,
    RELOADING = 6,
    GETTING_NOTICE = 7,
    GETTING_SERVERS = 8,
    LAUNCH_FAILED = 10,
    RELOAD_FAILED = 11,
    NO_SERVER = 12,
    NO_NETWORK = 13,
    NO_REMOTE_LIST = 15,
    DOWNLOAD_FAILED = 17,
    SAVING_FAILED = 18,
    WRONG_FILES = 20,
    NEWER_APPLICATION = 21,
    NO_UPDATE_ADDRESS = 23,
    NO_ROOM = 27, // takes the size that is missing
    WAITING = 28
};

// Ends the launch with its tip.
struct LaunchFailure {
    LaunchTip tip;
    std::string text = ""; // for the log
    std::string size = ""; // in the tip
};

} // namespace client
