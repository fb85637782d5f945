#pragma once

#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "script/script_convert.h"

// The battle's roster and books. Every client fills them alike, so only the scripts of battles may write
// there.
namespace client {

template <>
inline constexpr bool SCRIPT_PERMANENT<TribeChooseDataContainer> = true;
template <>
inline constexpr bool SCRIPT_PERMANENT<CombatDataContainer> = true;

void ExposeBattleRecords();
void ExposeBattleCounts(); // what is added up

} // namespace client
