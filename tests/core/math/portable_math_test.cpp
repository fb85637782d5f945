/*
 * Holds sine, cosine and arc cosine to the same bits on every platform, and conversion to integers
 * to fixed rounding. Closeness to the standard library is checked value by value, then a running
 * hash over the raw bits catches differences too small for those tolerances.
 */
#include "core/math/portable_math.h"

#include <gtest/gtest.h>

#include <cmath>
#include <cstring>

namespace client {
namespace {

uint64_t Mix(uint64_t hash, double value) {
    uint64_t bits;
    std::memcpy(&bits, &value, sizeof bits);
    // Multiplying after the exclusive or makes the hash depend on the order of the values as well
    // as on their bits.
    return (hash ^ bits) * 0x100000001B3u;
}

TEST(PortableMath, IsExactAndAlikeOnEveryMachine) {
    uint64_t hash = 0;
    for (int i = -20000; i <= 20000; ++i) {
        // The angles run from -20 to 20 radians, and the cosines cover exactly -1 to 1, the domain
        // of the arc cosine.
        double angle = i * 0.001, cosine = i / 20000.0;
        ASSERT_NEAR(PortableMath::Sin(angle), std::sin(angle), 1e-15);
        ASSERT_NEAR(PortableMath::Cos(angle), std::cos(angle), 1e-15);
        ASSERT_NEAR(PortableMath::Acos(cosine), std::acos(cosine), 2e-15);
        hash = Mix(Mix(Mix(hash, PortableMath::Sin(angle)), PortableMath::Cos(angle)),
                   PortableMath::Acos(cosine));
    }
    // Also the ARM program must get this. It changes with every change to the last bit of one result.
    EXPECT_EQ(hash, 1664495083925418703u);
    EXPECT_EQ(PortableMath::Sin(INFINITY), 0);
}

TEST(PortableMath, RoundsToIntegersAndSaturates) {
    struct Case {
        double value;
        int32_t rounded, truncated;
    };
    // Rounding takes halves to the even neighbour: 0.5 gives 0 and 1.5 gives 2. 2147483646.6 still
    // fits when truncated but rounds to the maximum.
    for (const Case& c : {Case{0.5, 0, 0}, Case{1.5, 2, 1}, Case{-2.5, -2, -2}, Case{-2.51, -3, -2},
                          Case{2147483646.6, INT32_MAX, 2147483646}, Case{1e300, INT32_MAX, INT32_MAX},
                          Case{-INFINITY, INT32_MIN, INT32_MIN}, Case{NAN, 0, 0}}) {
        EXPECT_EQ(PortableMath::RoundToInt(c.value), c.rounded) << c.value;
        EXPECT_EQ(PortableMath::TruncateToInt(c.value), c.truncated) << c.value;
    }
}

} // namespace
} // namespace client
