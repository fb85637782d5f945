/*
 * Checks the geometry helpers in both their float and their integer forms: angles, distances,
 * target areas, arcs, random places and curve lookup. Integer positions are in thousandths, while
 * radii, widths and degrees are factors of whole units. The random helpers draw from the shared
 * SeedRandom singleton, so their number and order of draws are part of what is tested. A second
 * generator with the same seed replays the draws to prove it.
 */
#include "core/math/utils_geometry.h"
#include "core/math/utils_stick_angle.h"

#include "core/math/seed_random.h"
#include "core/singleton.h"
#include "support/battle_numbers.h"
#include "support/error_lines.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using namespace Utils;

constexpr float PI = 3.1415927f;

TEST(UtilsGeometry, FloatAngles) {
    EXPECT_FLOAT_EQ(GetAngleByPos(0, -1), PI);
    // The arguments are y, then x. The angle is brought into the range from 0 up to a full turn,
    // so straight down is 1.5 pi and not -0.5 pi.
    EXPECT_FLOAT_EQ(GetAngleByPos(-1, 0), 1.5f * PI);
    EXPECT_EQ(GetAngleByPos(0, 0), 0);
    EXPECT_EQ(FormatAngle(-0.5f), FULL_TURN - 0.5f);
    // Just one turn is taken off, so 13 ends at about 6.72, still above a full turn.
    EXPECT_EQ(FormatAngle(13), 13 - FULL_TURN);
    struct Case {
        float y, x;
        int32_t index;
    };
    // Areas are centred on the axes: area 0 reaches 45 degrees to either side of it, so -0.01
    // still falls there, while (-1, 0.9), at about 312 degrees, belongs to area 3.
    for (const Case& c : {Case{0, 1, 0}, Case{1, 0, 1}, Case{0, -1, 2}, Case{-1, 0, 3}, Case{-0.01f, 1, 0},
                          Case{-1, 0.9f, 3}})
        EXPECT_EQ(GetAngleAreaIndex(c.y, c.x, PI / 2), c.index) << c.y << " " << c.x;

    // In floats 1.1f - 1 comes out slightly above 0.1f.
    EXPECT_FALSE(IsSameFloat(1, 1.1f, 0.1f));
    EXPECT_TRUE(IsSameVector3({1, 2, 3}, {1, 2.05f, 3}, 0.1f) && !IsSameVector3({1, 2, 3}, {1, 2, 4}, 0.1f));
    EXPECT_FLOAT_EQ(GetHorizontalDistance(Vector3{0, 9, 0}, Vector3{3, 0, 4}), 5);
    EXPECT_FLOAT_EQ(CalculateHorizontalDegAngle(Vector3{1, 0, 0}, Vector3{0, 0, 1}), -90);
    EXPECT_FLOAT_EQ(CalculateHorizontalDegAngle(Vector3{0, 0, 1}, Vector3{1, 0, 0}), 90);
    // Here a growing angle turns right towards forward, the opposite sense to RotateY.
    EXPECT_TRUE(GetVec3ByAngle(0) == MyInt3::right && GetVec3ByAngle(PI / 2) == MyInt3::forward);
    EXPECT_EQ(GetVec3ByAngle(1), MyInt3(540, 0, 841));
}

TEST(UtilsGeometry, Distances) {
    MyInt3 a(1000, 5000, 0), b(2500, 0, 0);
    // 1.5 units lose their fraction, and the height difference of 5 is ignored. GetDistance below
    // counts it: the root of 1500² + 5000² is 5220.
    EXPECT_EQ(GetHorizontalIntDistance(a, b), 1);
    ExpectSame(GetHorizontalSqrDistance(a, b), 2250000, 1000000);
    ExpectSame(GetHorizontalDistance(a, b), 1500, 1000);
    ExpectSame(GetDistance(a, b), 5220, 1000);
    ExpectSame(GetSynchronizeNumber({-7, 2}), -3000, 1000);
}

TEST(UtilsGeometry, DegreesBetweenDirections) {
    MyFactor turn = CalculateHorizontalDegAngle(MyInt3::right, MyInt3::forward);
    // The degrees are approximate, but swapping the directions must give exactly the opposite
    // number.
    EXPECT_NEAR(turn.single(), -90, 0.5);
    EXPECT_EQ(CalculateHorizontalDegAngle(MyInt3::forward, MyInt3::right), -turn);
    EXPECT_EQ(CalculateHorizontalAbsDegAngle(MyInt3::right, MyInt3::forward), -turn);
    EXPECT_EQ(CalculateHorizontalAbsDegAngle(MyInt3::forward, MyInt3::right), -turn);
}

TEST(UtilsGeometry, AreasIncludeTheirEdges) {
    MyFactor two(2, 1), right(90, 1);
    EXPECT_TRUE(CalculateIsTargetInCircle({}, {0, 9000, 2000}, two));
    EXPECT_FALSE(CalculateIsTargetInCircle({}, {0, 0, 2001}, two));

    auto inSector = [&](MyInt3 target, MyFactor radius) {
        return CalculateIsTargetInSector({}, MyInt3::forward, target, radius, right);
    };
    // The sector's 90 degrees are split evenly about its direction, 45 to each side. These targets
    // lie about 1987 from the centre, within the radius, so the angle alone decides.
    EXPECT_TRUE(inSector({1380, 0, 1430}, two) && inSector({-1380, 0, 1430}, two));  // 44 degrees
    EXPECT_FALSE(inSector({1430, 0, 1380}, two) || inSector({-1430, 0, 1380}, two)); // 46 degrees
    EXPECT_FALSE(inSector({0, 0, 2001}, two));
    // A target at the centre has no direction and still counts as inside.
    EXPECT_TRUE(inSector({}, MyFactor::zero));

    struct Case {
        MyInt3 target;
        bool isInside;
    };
    for (const Case& c : {Case{{0, 0, 5000}, true}, Case{{1000, 0, 3000}, true}, Case{{-1000, 0, 0}, true},
                          Case{{0, 0, 5001}, false}, Case{{1001, 0, 3000}, false}, Case{{0, 0, -1}, false}})
        EXPECT_EQ(CalculateIsTargetInRecangle({}, MyInt3::forward, c.target, {1, 1}, {5, 1}), c.isInside)
            << c.target.ToString();
}

TEST(UtilsGeometry, ArcLength) {
    // The two points are the ends of the arc: a half turn over a chord of 2 has radius 1 and so
    // length pi.
    EXPECT_NEAR(CalArcLength({}, {2000, 0, 0}, {180, 1}).single(), 3.14, 0.1);
    ExpectSame(CalArcLength({}, {2000, 0, 0}, {0, 1}), 0, 1);
    ExpectSame(CalArcLength({}, {}, {180, 1}), 0, 1);
}

TEST(UtilsGeometry, RandomPlacesDrawInAFixedOrder) {
    SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
    SeedRandom peer;
    random.SetSeed(3);
    peer.SetSeed(3);
    int32_t x = peer.Range(1, 100);
    // Each coordinate is followed at once by its sign. It starts from 1 to 99, so the origin
    // cannot come up.
    x *= peer.Range(0, 2) == 0 ? 1 : -1;
    int32_t y = peer.Range(1, 100);
    y *= peer.Range(0, 2) == 0 ? 1 : -1;
    MyInt2 expected = MyInt2(x, y).normalized();
    EXPECT_EQ(GetRandomMyInt3PosExpectOrigin(), MyInt3(expected.x, 0, expected.y));

    // The radius is drawn before the angle; the other order would give another place.
    MyFactor radius = peer.Range(MyFactor(2, 1), MyFactor(3, 1));
    MyFactor angle = peer.Range(MyFactor(0, 1), MyFactor(360, 1));
    MyInt3 offset = GetRandomPosByCircle(MyInt3::forward, {2, 1}, {3, 1});
    EXPECT_EQ(offset, MyInt3::forward.RotateY(angle, true) * radius);
    EXPECT_TRUE(offset.magnitude() >= 1990 && offset.magnitude() <= 3010);
    // Equal next draws prove that the helpers took no more numbers than were replayed here.
    EXPECT_EQ(random.Range(0, 1000000), peer.Range(0, 1000000));
}

TEST(UtilsGeometry, CurvesExtendFlatToTheRight) {
    ErrorLines errors;
    MyFactor curve[] = {{1, 1}, {2, 1}, {3, 1}};
    MyFactor value(9, 1);
    // An index below zero, or an empty array, logs an error and leaves the value as it was. An
    // index past the end silently takes the last entry.
    TryGetValueInArrayOverLast(curve, -1, value);
    TryGetValueInArrayOverLast({}, 4, value);
    ExpectSame(value, 9, 1);
    EXPECT_EQ(errors.Take(), "can not get index -1 in array\ncannot get index 4 in a empty array\n");
    for (auto [index, expected] : {std::pair{0, 1}, {2, 3}, {3, 3}, {99, 3}}) {
        TryGetValueInArrayOverLast(curve, index, value);
        ExpectSame(value, expected, 1);
    }
}

} // namespace
} // namespace client
