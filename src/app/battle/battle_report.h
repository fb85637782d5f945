#pragma once

#include "battle/books/player_combat_data.h"

namespace client {

// What the player's own tribe did in the running battle, for the panel that comes after it. Without such a
// tribe all is 0.
class BattleReport {
public:
    static bool HasPlayer() { return Books() != nullptr; }
    static bool IsOver();     // for that tribe, at least
    static bool HasFallen();  // be it for good or not: whoever leaves then has seen his battle
    static bool CanTeamWin(); // for him who has fallen
    static int32_t Rank();    // from 1
    static int32_t WavesOvercome();
    static int32_t WaveCount(); // 0 where none come
    static int32_t TribeCount();
    static int32_t TeamCount();               // 0 where none fight each other
    static int32_t Shells();                  // -1 where nobody fights for them
    static int32_t Blows();                   // whether they hit or not
    static int32_t Hits();                    // on other tribes
    static int32_t Seconds();                 // until it was out, or until now
    static std::vector<std::string> Beaten(); // the names of those it put out, each once

    template <auto Member>
    static int32_t Count() {
        const PlayerCombatData* books = Books();
        return books ? books->*Member : 0;
    }

private:
    static const PlayerCombatData* Books();
};

} // namespace client
