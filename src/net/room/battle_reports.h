#pragma once

#include "battle/books/combat_messages.h"
#include "protocol/common_messages.h"

namespace client::BattleReports {

// To the analytics: how the local player did, after so many milliseconds.
void CountOwnResult(int32_t rank, uint32_t battleTime);

} // namespace client::BattleReports
