#pragma once

#include "battle/combat/combat_data_container.h"
#include "battle/combat/tribe_choose_data_container.h"
#include "script/script_convert.h"

// The battle's roster and books, for scripts to read. They change in its turns alone, alike on every client.
namespace client {

// Every battle fills the same ones anew.
template <>
inline constexpr bool SCRIPT_PERMANENT<TribeChooseDataContainer> = true;
template <>
inline constexpr bool SCRIPT_PERMANENT<CombatDataContainer> = true;

void ExposeBattleRecords();

} // namespace client
