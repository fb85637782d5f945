#pragma once

#include "battle/battle_types.h"

#include <cstdint>

namespace client {

// The tutorial's opponent: the enemy closest to the main player. None without a player.
Obj_Tribe* GetClosetEnemyTribe();

// What befalls either of them, by nobody's hand.
void ReceiveGuideImpact(Obj_Tribe& tribe, int32_t impactId);
void UseGuideSocialSkill(Obj_Tribe& tribe, int32_t skillId);

} // namespace client
