#pragma once

#include "local_server/players/player.h"

namespace client {

// Writes a battle that is over into the player's books: what he has done, his records, and what it brings
// nearer. Records are only kept of battles whose row of CopyScene is known, others have a `battleId` of 0.
void RecordBattle(Player& player, const CommonMessage::Msg_PlayerCombatData& own, int32_t battleId,
                  int32_t changeOfScore);

} // namespace client
