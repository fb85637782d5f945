#pragma once

#include "core/math/my_factor.h"
#include "core/ordered_map.h"

#include <cstdint>

namespace client {

// What only the player himself hears: his blows that land, and how his band grows and shrinks. The sounds of
// what strikes him are named by the impacts' rows.
class OwnSounds {
public:
    void Start(); // listens from now on

private:
    void OnDamage(int32_t attackerId, int32_t victimId, int32_t damage, int32_t merCount,
                  int32_t merCountAfter, int32_t merMax, int32_t level, MyFactor exp, bool, bool, bool,
                  const OrderedMap<int32_t, int32_t>*);
    void OnNpcHit(int32_t npcId, int32_t damage, int32_t attackerId, bool isCrit);
    void OnMerCountChange(int32_t tribeId, int32_t difference);
    void OnBlow(int32_t attackerId);
};

} // namespace client
