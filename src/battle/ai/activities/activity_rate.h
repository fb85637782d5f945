#pragma once

#include "battle/ai/ai_logic_tribe.h"
#include "battle/ai/ai_tables.h"
#include "core/math/utils_geometry.h"

// How much a bot wants an activity, by the distance of what it is about.
namespace client {

// The rate of the first distance that the target is nearer than.
struct RateBand {
    float distance;
    float rate;
};
template <size_t N>
MyFactor RateAt(MyFactor distance, const RateBand (&bands)[N], float beyond = 0) {
    for (const RateBand& band : bands)
        if (distance < MyFactor(band.distance))
            return MyFactor(band.rate);
    return MyFactor(beyond);
}

#define BANDS(row, Distance, Rate)                                                                           \
    {                                                                                                        \
        {(row).Distance##MinDistance, (row).Rate##MinDistance},                                              \
            {(row).Distance##MiddleDistance, (row).Rate##MiddleDistance}, {                                  \
            (row).Distance##MaxDistance, (row).Rate##MaxDistance                                             \
        }                                                                                                    \
    }

inline MyFactor MultiplierAt(const std::vector<MyFactor>& list, int32_t merCount) {
    MyFactor multiplier = MyFactor::one;
    if (merCount >= 1)
        Utils::TryGetValueInArrayOverLast(list, merCount - 1, multiplier);
    return multiplier;
}

} // namespace client
