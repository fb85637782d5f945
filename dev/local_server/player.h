#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace client {

// All that the server remembers of a player. What is added here is also named in player_store.cpp, or it is
// forgotten with the next start.
struct Player {
    uint64_t guid = 0;
    std::string account;
    std::string name;
    bool isBoy = false;
    int32_t iconType = 1, iconId = 0, iconBgId = 0;
    std::string socialIconUrl, socialBigIconUrl;
    bool isGuideFinished = false;

    int32_t level = 1, exp = 0;
    int32_t gold = 0, diamond = 0, cardFragment = 0;
    int32_t score = 0; // of the rank
    int32_t battleCount = 0;
};

} // namespace client
