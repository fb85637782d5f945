/*
 * Fixes the integer results of vectors whose components are thousandths of a unit. Integers enter
 * as raw thousandths, while floats and factors are multiplied by 1000 first. The operand's type
 * also decides the rounding, so swapping a float for a factor can change a result by one. Lengths,
 * cross products, normalizing, turning and angles are held to exact numbers, even where these
 * differ slightly from the true mathematical value.
 */
#include "core/math/my_int3.h"

#include "core/errors.h"
#include "core/value.h"
#include "support/battle_numbers.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(MyInt3, ConvertsFloatsAndFactors) {
    EXPECT_EQ(MyInt3(0.0025f, -0.0025f, 1.0005f), MyInt3(2, -2, 1000));
    // 2/3 is 666.67 thousandths and rounds up to 667.
    EXPECT_EQ(MyInt3(MyFactor(1, 3), MyFactor(-1, 2), MyFactor(2, 3)), MyInt3(333, -500, 667));
    EXPECT_EQ(MyInt3(Vector3{1, 2, 1e9f}), MyInt3(1000, 2000, INT32_MAX));
    EXPECT_EQ(MyInt3(1, 1500, -3).vec3(), (Vector3{0.001f, 1500 * 0.001f, -3 * 0.001f}));
}

TEST(MyInt3, ScalesWithItsRoundings) {
    MyInt3 v(5, -5, 7);
    // A factor rounds halves away from zero, so 2.5 becomes 3. The floats and doubles below round
    // them to the even neighbour, so 2.5 becomes 2 but 3.5 becomes 4.
    EXPECT_EQ(v * MyFactor::half, MyInt3(3, -3, 4));
    EXPECT_EQ(v * 0.5f, MyInt3(2, -2, 4));
    EXPECT_EQ(v * 0.5, MyInt3(2, -2, 4));
    EXPECT_EQ(v / 2.0f, MyInt3(2, -2, 4));
    EXPECT_EQ(v * (Vector3{1, 2, 0.5f}), MyInt3(5, -10, 4));
    // The infinite quotients saturate by sign, whereas a factor with denominator 0 throws.
    EXPECT_EQ(v / 0.0f, MyInt3(INT32_MAX, INT32_MIN, INT32_MAX));
    EXPECT_THROW(v * MyFactor(1, 0), DivideByZeroError);
    EXPECT_EQ(MyInt3::Lerp(MyInt3::zero, MyInt3(1000, -1000, 3), MyFactor::half), MyInt3(500, -500, 2));
    EXPECT_EQ(MyInt3::Lerp(MyInt3::zero, MyInt3::one, 1, 3), MyInt3(333, 333, 333));
    MyInt3 halved(-3, 3, 1);
    // Halving rounds down and not towards zero: -3 gives -2 and 3 gives 1. It changes the vector
    // itself as well as returning the result.
    EXPECT_EQ(halved.DivBy2(), MyInt3(-2, 1, 0));
    EXPECT_EQ(halved, MyInt3(-2, 1, 0));
}

TEST(MyInt3, Measures) {
    MyInt3 v(3000, -4000, 12000);
    EXPECT_EQ(v.magnitude(), 13000);
    // The height is left out: the root of 3000² + 12000² is 12369.3.
    EXPECT_EQ(v.magnitude2D(), 12369);
    EXPECT_EQ(v.worldMagnitude(), 13000 * 0.001f);
    // The squared length comes in whole units, 13² = 169, and not in thousandths.
    EXPECT_FLOAT_EQ(v.safeSqrMagnitude(), 169.0f);
    EXPECT_TRUE(v.factorMagnitude().nom == 13000 && v.factorMagnitude().den == 1000);
    EXPECT_EQ(v.abs(), MyInt3(3000, 4000, 12000));
    MyInt3 far(2000000, 0, 2000000); // two kilometres: too far for squares of 32 bits
    EXPECT_EQ(far.sqrMagnitudeLong(), 8000000000000);
    // The 32-bit variant keeps just the low bits of the sum.
    EXPECT_EQ(far.unsafeSqrMagnitude(), static_cast<int32_t>(8000000000000));
}

TEST(MyInt3, CrossStaysInThousandths) {
    EXPECT_EQ(MyInt3::Cross(MyInt3::right, MyInt3::up), MyInt3::forward);
    // The product is brought back to thousandths: 3 * 500 / 1000 = 1.5, which rounds to 2, and to
    // -2 with the operands swapped.
    EXPECT_EQ(MyInt3::Cross({3, 0, 0}, {0, 500, 0}), MyInt3(0, 0, 2));
    EXPECT_EQ(MyInt3::Cross({0, 500, 0}, {3, 0, 0}), MyInt3(0, 0, -2));
    EXPECT_EQ(MyInt3::Cross({1, 0, 0}, {0, 1, 0}), MyInt3::zero);
    EXPECT_EQ(MyInt3(1, 2, 3).Normal2D(), MyInt3(3, 2, -1));
}

TEST(MyInt3, NormalizesInPlace) {
    struct Case {
        MyInt3 from, unit, to500;
    };
    // The true share for (1, 1, 1) is 577, but Normalize gives 579 and NormalizeTo(1000) gives
    // 578, so neither can stand in for the other. The empty case shows that a zero vector stays
    // zero.
    for (const Case& c : {Case{{3, 4, 0}, {600, 800, 0}, {300, 400, 0}},
                          Case{{1, 1, 1}, {579, 579, 579}, {289, 289, 289}}, Case{}}) {
        MyInt3 v = c.from;
        EXPECT_EQ(v.Normalize(), c.unit);
        EXPECT_EQ(v, c.unit);
        // Normalize has overwritten v, so the second check needs the original again.
        v = c.from;
        EXPECT_EQ(v.NormalizeTo(500), c.to500);
        EXPECT_EQ(v, c.to500);
    }
    MyInt3 v(1, 1, 1);
    EXPECT_EQ(v.NormalizeTo(1000), MyInt3(578, 578, 578));
    EXPECT_EQ(MyInt2(1, 1).normalized(), MyInt2(709, 709));
    EXPECT_EQ(MyInt2(3, 4).normalized(), MyInt2(600, 800));
    EXPECT_EQ(MyInt2().normalized(), MyInt2::zero);
}

TEST(MyInt3, TurnsAboutTheVerticalAxis) {
    EXPECT_EQ(MyInt3(1000, 500, 0).RotateY(30, true), MyInt3(866, 500, -500));
    EXPECT_EQ(MyInt3(1000, 500, 0).RotateY(MyFactor(60, 2), true), MyInt3(866, 500, -500));
    // With false the angle is in radians. The exact cosine would give 540; 542 is what this
    // rotation has to keep giving.
    EXPECT_EQ(MyInt3::right.RotateY(1, false), MyInt3(542, 0, -841));
    EXPECT_EQ(MyInt3::right.RotateY(MyFactor::one, false), MyInt3(542, 0, -841));
    EXPECT_EQ(MyInt3::right.RotateY(180, true), -MyInt3::right);
    // A positive angle turns right towards -forward and leaves the height alone.
    EXPECT_EQ(MyInt3::right.RotateY(90, true), -MyInt3::forward);
}

TEST(MyInt3, AnglesComeFromTheTable) {
    struct Case {
        MyInt3 other;
        int64_t nom, den;
        float radians;
    };
    for (const Case& c :
         {Case{MyInt3::up, 15708, 10000, 1.5707964f}, Case{MyInt3::right, 0, 10000, 0},
          Case{-MyInt3::right, 31416, 10000, 3.1415927f}, Case{MyInt3::zero, 0, 1, 3.1415927f},
          Case{{866, 500, 0}, 5213, 10000, 0.5219134f}}) {
        MyFactor angle = MyInt3::AngleInt(MyInt3::right, c.other);
        EXPECT_TRUE(angle.nom == c.nom && angle.den == c.den) << c.other.ToString() << " " << angle.nom;
        EXPECT_FLOAT_EQ(MyInt3::Angle(MyInt3::right, c.other), c.radians);
    }
}

TEST(MyInt3, HashesAndTexts) {
    EXPECT_EQ(MyInt3(1, 0, 0).GetHashCode(), 73856093);
    EXPECT_EQ(MyInt3(0, 1, 0).GetHashCode(), 19349663);
    EXPECT_EQ(MyInt3(1, 1, 1).GetHashCode(), 73856093 ^ 19349663 ^ 83492791);
    EXPECT_EQ(MyInt3(1, -2, 3).ToString(), "( 1, -2, 3)");
    EXPECT_EQ(MyInt2(1, -2).ToString(), "(1, -2)");
    EXPECT_EQ(MyInt(1.5f).ToString(), "1.5");
    EXPECT_TRUE(MyInt3(1, 2, 3).Equals(MyInt3(1, 2, 3)) && !MyInt3().Equals(Value()));
    // An empty value is merely unequal, but a value of another type throws.
    EXPECT_THROW(MyInt3().Equals(MyInt2()), InvalidCastError);
    MyInt3 v;
    // An index past the last component lands on z.
    v[5] = 9;
    EXPECT_EQ(v.z, 9);
}

} // namespace
} // namespace client
