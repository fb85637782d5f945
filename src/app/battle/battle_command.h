#pragma once

#include "battle/local_battle.h"

#include <string>
#include <vector>

namespace client {

// "./play battle": fights a battle of bots without a display, and tells how it went; or shows it.
struct BattleCommand {
    bool isHelp = false;
    bool isShown = false;
    bool hasPlayer = false;
    bool isPlayedByBot = false;
    int32_t follow = 0; // the player to watch, as the result lists them by rank; 0: always the best
    std::vector<std::string> windowOptions; // the client's own, for a battle that is shown
    std::string mode = "poison";
    bool isTeamBattle = false;
    int32_t players = 0; // 0: as many as usual
    int32_t seed = 1;
    int32_t score = 0;
    int32_t weapon = CardId::STONE;
    std::string record, replay; // files

    // Throws ArgumentError with a line for the user.
    static BattleCommand Parse(const std::vector<std::string>& arguments);
    static const char* Usage();

    // For these, tables, settings and scripts must be loaded.
    LocalBattleInfo Battle() const;
    // False when a replay went another way than its record.
    bool Run() const;
    static void PrintResult(); // of the battle that runs

private:
    void RefuseWhatCountsForNothing(const std::vector<std::string>& arguments) const;
};

} // namespace client
