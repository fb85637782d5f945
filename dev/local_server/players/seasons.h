#pragma once

#include "local_server/players/player.h"

namespace client {

int32_t CurrentSeason(); // each month is one
// If the one that he has fought in is over, his rank brings gifts by mail, and he begins the next one lower.
void RenewSeason(Player& player);

} // namespace client
