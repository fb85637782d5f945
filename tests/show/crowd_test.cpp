/*
 * Checks how far people are moved aside when bands mix. In the first clock frame everybody reports
 * his place, and in the second the same places are given again and the length of the returned step
 * is measured. Those near another tribe must move by more than 0.1, the others must not, and every
 * step stays below 0.6.
 */
#include "show/objects/crowd.h"

#include "core/clock.h"
#include "engine/math/vector.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(CrowdTest, MakesRoomBetweenBandsButNotWithinOne) {
    struct Person {
        int32_t tribe;
        Vector3 place;
        bool stepsAside;
        const char* what;
    };
    // The first and the third stand on the very same spot, where the difference of their places
    // gives no direction to step in.
    const Person people[] = {
        {1, {0, 0, 0}, true, "in the midst of a foe's band"},
        {2, {0.4f, 0, 0}, true, "the foe beside him"},
        {2, {0, 0, 0}, true, "on the same spot"},
        {3, {20, 0, 0}, false, "alone"},
        {4, {-20, 0, 0}, false, "among his own"},
        {4, {-20.5f, 0, 0}, false, "likewise"},
    };
    Crowd crowd;
    Clock::StartFrame(); // in which everybody only tells where he is
    for (const Person& person : people)
        crowd.StepAside(person.tribe, person.place);
    Clock::StartFrame();
    for (const Person& person : people) {
        const float way = Length(crowd.StepAside(person.tribe, person.place));
        EXPECT_EQ(way > 0.1f, person.stepsAside) << person.what;
        EXPECT_LT(way, 0.6f) << person.what << ": too far from where weapons find him";
    }
}

} // namespace
} // namespace client
