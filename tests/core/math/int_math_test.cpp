/*
 * Checks integer arithmetic that must give the same result everywhere: rounded division, roots,
 * table-based angles and fractions. Fractions are compared by numerator and denominator, and
 * angles are radians. Expected table values are computed with the floating-point library, the rest
 * are written out.
 */
#include "core/math/int_math.h"

#include "support/battle_numbers.h"

#include <gtest/gtest.h>

#include <cmath>

namespace client {
namespace {

TEST(IntMath, DividesWithHalvesAwayFromZero) {
    struct Case {
        int32_t a, b, quotient;
    };
    // 5 / 2 goes to 3 and -5 / 2 to -3, while -1 / 3 is nearer to 0. INT32_MIN / -1 doesn't fit
    // and wraps to itself; the 64-bit form gives 2^31, which the cast turns into the same.
    for (const Case& c : {Case{5, 2, 3}, Case{-5, 2, -3}, Case{5, -2, -3}, Case{-5, -2, 3}, Case{7, 3, 2},
                          Case{2, 3, 1}, Case{-2, 3, -1}, Case{-1, 2, -1}, Case{1, 2, 1}, Case{-1, 3, 0},
                          Case{0, 5, 0}, Case{INT32_MIN, -1, INT32_MIN}}) {
        EXPECT_EQ(IntMath::Divide(c.a, c.b), c.quotient) << c.a << " / " << c.b;
        EXPECT_EQ(static_cast<int32_t>(IntMath::Divide(int64_t{c.a}, int64_t{c.b})), c.quotient)
            << c.a << " / " << c.b;
    }
    EXPECT_EQ(IntMath::Divide(INT64_MIN, -1), INT64_MIN);
    EXPECT_THROW(IntMath::Divide(1, 0), DivideByZeroError);
    EXPECT_THROW(SinCosLookupTable::getIndex(1, 0), DivideByZeroError);
}

TEST(IntMath, SquareRootsAreExactFloors) {
    EXPECT_EQ(IntMath::Sqrt(-5), 0);
    // The root is 2^31, one too many for the result type.
    EXPECT_EQ(IntMath::Sqrt(int64_t{1} << 62), INT32_MIN);
    EXPECT_EQ(IntMath::Sqrt64(UINT64_MAX), UINT32_MAX);
    EXPECT_EQ(IntMath::Sqrt32(UINT32_MAX), UINT16_MAX);
    // On both sides of squares, where a rounded root goes wrong.
    for (uint64_t root = 1; root <= UINT32_MAX; root += 1 + root / 3) {
        // Takes root and its mirror from the top of the range. Even for the largest r, r * r + 2 *
        // r is 2^64 - 1 and doesn't overflow.
        for (uint64_t r : {root, UINT32_MAX - root + 1}) {
            EXPECT_EQ(IntMath::Sqrt64(r * r), r);
            EXPECT_EQ(IntMath::Sqrt64(r * r - 1), r - 1);
            EXPECT_EQ(IntMath::Sqrt64(r * r + 2 * r), r);
        }
    }
}

TEST(IntMath, TablesHoldTheRoundedFunctions) {
    for (int32_t i = 0; i < SinCosLookupTable::COUNT; ++i) {
        double angle = 2 * M_PI * i / 4096;
        ASSERT_EQ(SinCosLookupTable::sin_table[i], std::lround(10000 * std::sin(angle))) << i;
        ASSERT_EQ(SinCosLookupTable::cos_table[i], std::lround(10000 * std::cos(angle))) << i;
    }
    // Cosines run from -1 at index 0 to 1 at COUNT, so the table has one entry more than COUNT.
    for (int32_t i = 0; i <= AcosLookupTable::COUNT; ++i)
        ASSERT_EQ(AcosLookupTable::table[i], std::lround(10000 * std::acos((i - 512) / 512.0))) << i;
}

TEST(IntMath, FindsAnglesInTheTables) {
    struct Case {
        int64_t nom, den;
        int32_t index;
    };
    // A turn has 4096 steps and the fraction of a step is cut off towards zero: one radian is
    // 651.9, so 651, and -1/1000 is 0, not 4095. Negative steps count back from 4096, as in 4096 -
    // 651 = 3445.
    for (const Case& c :
         {Case{31416, 20000, 1024}, Case{1, 1, 651}, Case{-1, 1000, 0}, Case{-31416, 20000, 3072},
          Case{31416, 10000, 2048}, Case{62832, 10000, 0}, Case{62831, 10000, 4095}, Case{-1, 1, 3445}})
        EXPECT_EQ(SinCosLookupTable::getIndex(c.nom, c.den), c.index) << c.nom << "/" << c.den;
    ExpectSame(IntMath::Sin(31416, 20000), 10000, 10000);
    MyFactor s, c;
    IntMath::Sincos(s, c, 1, 1);
    ExpectSame(s, 8407, 10000);
    ExpectSame(c, 5415, 10000);

    ExpectSame(IntMath::Acos(0, 5), 15708, 10000);
    ExpectSame(IntMath::Acos(1, 2), 10472, 10000);
    ExpectSame(IntMath::Acos(-1, 2), 20944, 10000);
    ExpectSame(IntMath::Acos(3, 1), 0, 10000);
    ExpectSame(IntMath::Acos(-1, 1), 31416, 10000);
    // Unlike the division, a zero denominator doesn't throw here.
    ExpectSame(IntMath::Acos(5, 0), 0, 1);
}

TEST(IntMath, LerpsAndChoosesFactors) {
    // The result is over the product of both denominators and the step is a whole number: a third
    // of 1 is 0, but a third of 1000000 is 333333.
    ExpectSame(IntMath::Lerp({0, 1}, {1, 1}, {1, 3}), 0, 1);
    ExpectSame(IntMath::Lerp({0, 1000}, {1000, 1000}, {1, 3}), 333333, 1000000);
    ExpectSame(IntMath::Lerp({1, 2}, {3, 2}, {1, 2}), 4, 4);
    // On a tie Max gives the second argument and Min the first.
    ExpectSame(IntMath::Max(MyFactor(1, 2), MyFactor(500, 1000)), 500, 1000);
    ExpectSame(IntMath::Min(MyFactor(1, 2), MyFactor(500, 1000)), 1, 2);
    // Only the numerator changes sign, to match the denominator.
    ExpectSame(IntMath::abs({1, -2}), -1, -2);
    ExpectSame(IntMath::abs({-1, -2}), -1, -2);
    // With the limits crossed, the lower one wins.
    EXPECT_EQ(IntMath::Clamp(5, 10, 0), 10);
}

TEST(IntMath, TransformsIntoTheOuterFrame) {
    EXPECT_EQ(IntMath::Transform({1000, 0, 0}, MyInt3::right, MyInt3::up, MyInt3::forward, {5, 6, 7}),
              MyInt3(1005, 6, 7));
    EXPECT_EQ(IntMath::Transform({3, 2, 0}, -MyInt3::forward, MyInt3::up, MyInt3::right, {}),
              MyInt3(0, 2, -3));
    // Axes have a length of 1000, so products are divided by it: 500, -500 and 1500 round to 1, -1
    // and 2.
    EXPECT_EQ(IntMath::Transform({1, 0, 0}, {500, -500, 1500}, {}, {}, {}), MyInt3(1, -1, 2));
}

} // namespace
} // namespace client
