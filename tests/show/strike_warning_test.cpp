/*
 * Checks the test of whether a strike may reach a band, for a straight lane and for a circle that
 * comes down at a distance. Each case gives the band's place relative to the attacker.
 */
#include "show/indicators/strike_warning.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(StrikeWarningTest, TellsWhichStrikesMayHurtABand) {
    // The direction's length of 1000 doesn't count; how far the strike goes is the distance, 9.
    const StrikeWarning::Reach lane{.direction = {0, 0, 1000}, .distance = 9, .width = 1};
    const StrikeWarning::Reach circle{
        .direction = {1000, 0, 0}, .distance = 10, .width = 2.5f, .isCircle = true};
    // Away from the origin, so that mixing up places and offsets would show.
    const Vector3 attacker{100, 0, 100};
    const struct {
        const StrikeWarning::Reach& reach;
        Vector3 band; // from the attacker
        bool isNear;
        const char* what;
    } cases[] = {
        {lane, {0, 0, 8}, true, "ahead"},
        {lane, {3, 0, 6}, true, "those at the band's edge stand in the lane"},
        {lane, {5, 0, 6}, false, "beside it"},
        {lane, {0, 0, 14}, false, "beyond its end"},
        {lane, {0, 0, -6}, false, "behind the attacker"},
        {circle, {10, 0, 5}, true, "beside where it comes down"},
        {circle, {1, 0, 0}, false, "it flies over them"},
        {{.direction = {}, .distance = 9, .width = 1}, {0, 0, 1}, false, "no direction"},
    };
    // The band has a width of its own: 3 aside of a lane 1 wide is near, 5 is not.
    for (const auto& each : cases)
        EXPECT_EQ(each.reach.IsNear(attacker, attacker + each.band), each.isNear) << each.what;
}

} // namespace
} // namespace client
