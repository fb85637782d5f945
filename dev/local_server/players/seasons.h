#pragma once

#include "local_server/players/player.h"

namespace client {

// Each month is a season.
int32_t CurrentSeason();
// At its end a player's rank brings gifts by mail, and he begins the next one lower.
void BeginSeason(Player& player, int32_t season);

} // namespace client
