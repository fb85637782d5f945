#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace client {

// What the command line asks for.
struct ClientOptions {
    bool isHelp = false;
    bool isHeadless = false;
    bool isFullscreen = false;
    bool isLogOnConsole = false;
    int32_t frames = 0; // 0: until the player quits
    int32_t width = 1280, height = 720;
    std::string screenshot, dataDir;
    std::string touches;     // a file, or "auto"
    std::string server;      // the game's service, in place of the build's
    std::string certificate; // a file; whom it names is trusted too

    // Throws ArgumentError with a line for the user.
    static ClientOptions Parse(const std::vector<std::string>& arguments);
    static const char* Usage();
};

} // namespace client
