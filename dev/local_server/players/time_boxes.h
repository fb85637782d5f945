#pragma once

#include "local_server/players/player.h"

namespace client {

// The tied boxes that battles bring. A player keeps a few; one at a time is being untied.
class TimeBoxes {
public:
    enum State : int32_t { TIED, BEING_UNTIED, OPEN };

    static void Give(Player& player); // one more, while there is room
    // As the client is told: OpenTime has the seconds that are left.
    static ClientLobbyLuaMessage::LuaMsg_Lobby2Client_GetTimeBoxInfo_Response Describe(Player& player);
    // Begins to untie it, or cuts the knots for crystals.
    static bool Set(Player& player, int32_t index, int32_t state);
    // An open one of that row that holds what such a supply box does.
    static bool Take(Player& player, int32_t key, int32_t itemId);
};

} // namespace client
