#pragma once

#include "core/enum_members.h"
#include "core/math/portable_math.h"

// What kind of battle it is, and how far it has come. The first two are columns of the battles' table.
namespace client {

CLIENT_ENUM(BattleType, NONE = 0, GUIDE = 1, CASUAL = 2, POISON = 3, SUNSHINE = 4, CHALLENGE = 5, COIN = 6);

// Every player for himself in BM_MELEE, teams in all others.
CLIENT_ENUM(BattleMode, BM_COMMON = 0, BM_MELEE = 1, BM_TWO = 2, BM_THREE = 3, BM_FOUR = 4, BM_FIVE = 5,
            GM_SIX = 6);

CLIENT_ENUM(CombatStatus, STATUS_CLOSED = 0, STATUS_READY = 1, STATUS_OPEN = 2, STATUS_END = 3);

// Milliseconds as players read them.
constexpr int32_t WholeSeconds(int32_t time) {
    return PortableMath::TruncateToInt(static_cast<double>(static_cast<float>(time) * 0.001f));
}

} // namespace client
