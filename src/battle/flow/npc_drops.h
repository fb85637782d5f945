#pragma once

#include "battle/battle_types.h"

namespace client {

// What a hit knocks out of an NPC: something at each step of its hit points, and more when it dies. The
// attacker's gain makes it more; there may be none.
void DropFromNpc(const Obj_Npc& objNpc, int32_t nLastHp, const Obj_Tribe* attacker);

} // namespace client
