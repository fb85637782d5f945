#pragma once

#include <cstdint>

namespace client {

// Chance for what is only seen or heard, different in every run. The battle draws from SeedRandom alone.
class GeneralRandom {
public:
    static int32_t Range(int32_t min, int32_t max); // below max; min when there is nothing between
    static float Range(float min, float max);
};

} // namespace client
