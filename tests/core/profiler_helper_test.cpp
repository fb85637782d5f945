/*
 * Checks with a fake clock that the time budget lies between 33 and 33.4 milliseconds and starts
 * afresh with each StartWatch.
 */
#include "core/profiler_helper.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(ProfilerHelper, EachFrameHasAFreshBudget) {
    FakeClock clock;
    ProfilerHelper::StartWatch();
    clock.nanoseconds += 33'000'000;
    EXPECT_FALSE(ProfilerHelper::IsElapsedTimeOverLimit());
    clock.nanoseconds += 400'000;
    EXPECT_TRUE(ProfilerHelper::IsElapsedTimeOverLimit());
    ProfilerHelper::StartWatch();
    EXPECT_FALSE(ProfilerHelper::IsElapsedTimeOverLimit());
}

} // namespace
} // namespace client
