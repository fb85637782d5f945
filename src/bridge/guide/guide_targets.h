#pragma once

#include "battle/battle_types.h"

namespace client {

// The tutorial's opponent: the enemy closest to the main player. None without a player.
Obj_Tribe* GetClosetEnemyTribe();

} // namespace client
