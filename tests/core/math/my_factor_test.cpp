/*
 * Pins factor arithmetic down to the last unit. Expected results are written as an unreduced
 * nominator and denominator, because later steps build on both numbers and not just on their
 * quotient. Comparison and the conversions to integers, floats and text follow. Division by zero
 * has two stages: it first yields a factor with denominator 0, and an exception comes once an
 * integer is asked of such a factor.
 */
#include "core/math/my_factor.h"

#include "core/value.h"
#include "support/battle_numbers.h"

#include <gtest/gtest.h>

#include <cmath>

namespace client {
namespace {

TEST(MyFactor, ArithmeticKeepsItsExactSteps) {
    ExpectSame(MyFactor::pi + MyFactor::zero, 31, 10);
    ExpectSame(MyFactor(1500, 1000) * MyFactor(1500, 1000), 2250, 1000);
    ExpectSame(MyFactor(1000, 1000) * MyFactor(1000, 1000), 1000, 1000);
    ExpectSame(MyFactor(1, 3) + MyFactor(1, 3), 2, 3);
    ExpectSame(MyFactor(1, 2) - MyFactor(1, 3), 1, 6);
    // 1/3000 and, below, 1/1073 both shrink to nothing, but they keep different denominators, 3
    // and 1000.
    ExpectSame(MyFactor(1, 3) * MyFactor(1, 1000), 0, 3);
    ExpectSame(MyFactor(1, 37) * MyFactor(1, 29), 0, 1000);
    ExpectSame(MyFactor(1537, 1025) * MyFactor(1, 1), 1000, 1000);
    // Shrinking costs precision even when the other operand is one: 0.75 becomes 1/2 here, and
    // 1537/1025, about 1.4995, becomes 1 above.
    ExpectSame(MyFactor(1500, 2000) * MyFactor(1, 1), 1, 2);
    ExpectSame(MyFactor(7, 100) / MyFactor(1, 3), 21, 100);
    ExpectSame(MyFactor(1, 2) / -1, -1000, 1000);
    ExpectSame(MyFactor(3, 2) / MyFactor(-1, 1), -2000, 1000);
    ExpectSame(MyFactor(1, 2) + 3, 7, 2);
    ExpectSame(MyFactor(5, 5000) * 2 - 1, -4990, 5000);
    ExpectSame(MyFactor(INT64_MIN, 1) / -1, 0, 1000);
    ExpectSame(MyFactor(1, 2) / MyFactor::zero, 1, 0);
}

TEST(MyFactor, ComparesByCrossProducts) {
    // A negative denominator reverses a comparison by cross products, so its sign has to count:
    // 1/-2 lies below zero and -1/-2 above it.
    EXPECT_TRUE(MyFactor(1, -2) < MyFactor::zero);
    EXPECT_FALSE(MyFactor::zero < MyFactor(1, -2));
    EXPECT_TRUE(MyFactor(1, -2) < 0 && MyFactor(-1, -2) > 0);
    EXPECT_TRUE(MyFactor(999, 1000) < 1 && MyFactor(1000, 1000) >= 1 && 2 > MyFactor(3, 2));
    EXPECT_TRUE(MyFactor(1, 2) == MyFactor(500, 1000) && MyFactor(1, 2) != MyFactor(501, 1000));
    EXPECT_TRUE(MyFactor(1, 2).Equals(MyFactor(500, 1000)));
    EXPECT_FALSE(MyFactor(1, 1).Equals(Value()) || MyFactor(1, 1).Equals(1));
    EXPECT_FALSE(MyFactor() < MyFactor(1, 2) || MyFactor() > MyFactor(1, 2));
}

TEST(MyFactor, BecomesAnInteger) {
    struct Case {
        MyFactor value;
        int32_t round, ceil, floor;
    };
    // Rounding takes halves away from zero. floorInt drops the fraction, so -3/2 gives -1; ceilInt
    // adds one to that unless the division is exact, so -3/2 gives 0.
    for (const Case& c : {Case{{-3, 2}, -2, 0, -1}, Case{{5, 2}, 3, 3, 2}, Case{{-5, 2}, -3, -1, -2},
                          Case{{7, -2}, -4, -2, -3}, Case{{4, 2}, 2, 2, 2}}) {
        EXPECT_EQ(c.value.roundInt(), c.round) << testing::PrintToString(c.value);
        EXPECT_EQ(c.value.ceilInt(), c.ceil) << testing::PrintToString(c.value);
        EXPECT_EQ(c.value.floorInt(), c.floor) << testing::PrintToString(c.value);
    }
    EXPECT_EQ(7 * MyFactor::half, 4);
    EXPECT_EQ(-7 * MyFactor::half, -4);
    EXPECT_EQ(3 * MyFactor::half, 2);
    EXPECT_THROW(MyFactor(1, 0).roundInt(), DivideByZeroError);
    EXPECT_THROW(MyFactor(1, 0).ceilInt(), DivideByZeroError);
    EXPECT_THROW(MyFactor(1, 0).floorInt(), DivideByZeroError);
}

TEST(MyFactor, TakesThousandthsOfAFloat) {
    // 0.0025f is 2.5 thousandths and 0.0035f is 3.5: halves go to the even neighbour, 2 and 4.
    // Nominators beyond 32 bits saturate, and NaN gives 0.
    for (auto [value, nom] : {std::pair{2.5f, 2500},
                              {0.1f, 100},
                              {0.0025f, 2},
                              {0.0035f, 4},
                              {-0.0025f, -2},
                              {0.0005f, 0},
                              {3e9f, INT32_MAX},
                              {-INFINITY, INT32_MIN},
                              {NAN, 0}})
        ExpectSame(MyFactor(value), nom, 1000);
    EXPECT_EQ(MyFactor(1, 3).single(), 1.0f / 3.0f);
    EXPECT_EQ(MyFactor(5, 2).ToString(), "2.5");
}

} // namespace
} // namespace client
