#pragma once

#include "support/wait_until.h"

#include <filesystem>
#include <fstream>
#include <string>
#include <unistd.h>

namespace client {

// Until whatever loads beside the frames is there, however long this machine takes for it: all other threads
// of this process wait for something.
inline bool LetOtherThreadsFinish() {
    const std::string own = std::to_string(gettid());
    const auto areResting = [&] {
        for (const auto& thread : std::filesystem::directory_iterator("/proc/self/task")) {
            if (thread.path().filename() == own)
                continue;
            std::string text; // its number, "(its name)" and its state
            std::getline(std::ifstream(thread.path() / "stat"), text);
            const size_t nameEnd = text.rfind(')'); // none when it has just ended
            if (nameEnd != text.npos && (text[nameEnd + 2] == 'R' || text[nameEnd + 2] == 'D'))
                return false;
        }
        return true;
    };
    return WaitUntil(areResting, [] { usleep(100); });
}

} // namespace client
