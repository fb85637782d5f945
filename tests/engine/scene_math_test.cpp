/*
 * Checks the rotation, matrix and stepping functions against worked values, mostly at their edges:
 * straight up and down, opposite directions, zero vectors, a matrix without an inverse, and steps
 * longer than the way left.
 */
#include "engine/scene_fixture.h"

namespace client {

namespace {

// Angles come back within one full turn and with the pitch at most 90 degrees from level: 400
// reads as 40, and a pitch of 100 as 80 with yaw and roll turned by 180. Looking down, roll is
// taken off the yaw (50 - 20 = 30), and looking up it is added (50 + 20 = 70).
TEST(SceneMathTest, EulerDegreesComeBack) {
    // Straight up and down, yaw and roll are one turn, told as yaw.
    const std::pair<Vector3, Vector3> cases[] = {
        {{10, 50, 270}, {10, 50, 270}}, {{-10, 400, 0}, {350, 40, 0}}, {{100, 0, 0}, {80, 180, 180}},
        {{90, 50, 20}, {90, 30, 0}},    {{-90, 50, 20}, {270, 70, 0}},
    };
    for (const auto& [set, read] : cases)
        ExpectNear(Quaternion::FromEuler(set).ToEuler(), read);
}

TEST(SceneMathTest, TurnsFromOneDirectionToAnother) {
    // The pairs include equal directions, which need no turn, and opposite ones, for which the
    // cross product gives no axis.
    const Vector3 directions[] = {{1, 0, 0}, {-1, 0, 0}, {0, 1, 0},      {0, -1, 0},
                                  {0, 0, 1}, {0, 0, -1}, {0.6f, 0, 0.8f}};
    for (const Vector3& from : directions) {
        ExpectNear(Quaternion::Looking(from) * AXIS_Z, from);
        for (const Vector3& to : directions) {
            Quaternion turn = Quaternion::FromTo(from, to);
            ExpectNear(turn * from, to);
            // Hitting the target isn't enough: the turn must also be no larger than the angle
            // between the two directions.
            EXPECT_NEAR(AngleBetween(Quaternion(), turn), AngleBetween(from, to), 0.1f);
        }
    }
    EXPECT_EQ(Quaternion::Looking({}), Quaternion());
    // From 350 to 30 it is 40 degrees across zero, so halfway is 10; the long way round would give
    // 190.
    Quaternion half = Slerp(Quaternion::FromEuler({0, 350, 0}), Quaternion::FromEuler({0, 30, 0}), 0.5f);
    ExpectNear(half.ToEuler(), {0, 10, 0}); // the shorter way
}

TEST(SceneMathTest, AnInverseUndoesItsMatrix) {
    Matrix4 matrix = Matrix4::From({1, 2, 3}, Quaternion::FromEuler({10, 50, 70}), {2, 3, -4});
    matrix.m[3] = 0.1f; // not only what places things, also what a camera projects by
    matrix.m[11] = -0.2f;
    Matrix4 product = matrix * Inverse(matrix);
    // The diagonal of the 4 by 4 matrix lies at 0, 5, 10 and 15, the multiples of 5.
    for (int32_t i = 0; i < 16; ++i)
        EXPECT_NEAR(product.m[i], i % 5 == 0 ? 1 : 0, 1e-5) << i;
    // A scale of 0 flattens one axis, so there is no inverse, and the result holds 0 instead of a
    // division by zero.
    EXPECT_EQ(Inverse(Matrix4::From({}, {}, {1, 0, 1})).m[0], 0);
}

TEST(SceneMathTest, StepsStopAtTheTarget) {
    EXPECT_EQ(MoveTowards(1.0f, 3.0f, 0.5f), 1.5f);
    EXPECT_EQ(MoveTowards(1.0f, -3.0f, 10.0f), -3);
    // The target is 5 away, so a step of 1 covers a fifth of (0, 3, 4).
    ExpectNear(MoveTowards(Vector3{0, 0, 0}, Vector3{0, 3, 4}, 1), {0, 0.6f, 0.8f});
    EXPECT_EQ(MoveTowards(Vector3{1, 1, 1}, Vector3{1, 1, 1}, 0), (Vector3{1, 1, 1}));
    // A factor of 2 is held at 1, so the result doesn't shoot past the end.
    EXPECT_EQ(Lerp(Vector3{0, 0, 0}, Vector3{2, 4, 6}, 2), (Vector3{2, 4, 6}));
    EXPECT_EQ(Normalized(Vector3{0, 0, 0}), Vector3());
}

} // namespace

} // namespace client
