#pragma once

namespace client {

struct GlobalSettings;

// What battles are computed from, besides the scripts. All of it is read when the game starts and nothing
// later: a next version may be built in the folder whose game is open, and by its files battles go another
// way.
class BattleFiles {
public:
    static bool
    Load(GlobalSettings& settings); // with tables and maps; false, and it's logged, when they can't be
};

} // namespace client
