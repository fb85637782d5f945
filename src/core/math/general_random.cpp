/*
 * Draws random numbers from an engine of the calling thread, seeded once from std::random_device.
 */
#include "core/math/general_random.h"

#include <random>

namespace client {

namespace {

std::mt19937& Source() {
    static thread_local std::mt19937 s_Source{std::random_device{}()};
    return s_Source;
}

} // namespace

int32_t GeneralRandom::Range(int32_t min, int32_t max) {
    // The distribution includes its upper end, hence max - 1: Range(0, 3) gives 0, 1 or 2.
    return max > min ? std::uniform_int_distribution<int32_t>(min, max - 1)(Source()) : min;
}

float GeneralRandom::Range(float min, float max) {
    return max > min ? std::uniform_real_distribution<float>(min, max)(Source()) : min;
}

} // namespace client
