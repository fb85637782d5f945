#pragma once

#include "local_server/players/player.h"

namespace client {

// What the people of a player's tribes wear: at most one skin for each tribe.

int32_t TribeOfSkin(int32_t skinId); // -1 when there is no such skin
std::vector<int32_t> WornSkins(const Player& player, int32_t tribe);

// The models of head, body, hands and legs, for battles.
std::array<int32_t, 4> ClothesOf(const Player& player);

} // namespace client
