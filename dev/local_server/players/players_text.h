#pragma once

#include "local_server/players/player.h"

namespace client {

// The players as their file has them: a list in JSON, with all of a player's values side by side.
struct PlayersText {
    static std::string Of(const std::vector<Player>& players);

    // Reads whomever it can, also from a file that was cut or damaged.
    explicit PlayersText(const std::string& text);

    std::vector<Player> players;
    std::string fault;    // the first that was found; none: all could be read
    std::string bound;    // which numbers were too large
    bool isBlank = false; // nobody could mend it
};

} // namespace client
