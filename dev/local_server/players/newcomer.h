#pragma once

#include "local_server/players/player.h"

namespace client {

// What everybody begins with: a purse, cards in three sets, boxes to open, a letter.
void Equip(Player& player);

} // namespace client
