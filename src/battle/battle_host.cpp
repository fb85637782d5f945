/*
 * Returns the newest host, or creates a silent one that registers itself.
 */
#include "battle/battle_host.h"

namespace client {

BattleHost& BattleHost::Instance() {
    if (!s_Current)
        static BattleHost s_Silent;
    return *s_Current;
}

} // namespace client
