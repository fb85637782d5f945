#include "core/profiler_helper.h"

#include "core/clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

struct StepClock : ClockSource {
    int64_t now = 0;
    int64_t MonotonicNanoseconds() override { return now; }
    int64_t UnixMilliseconds() override { return now / 1'000'000; }
};

TEST(ProfilerHelper, EachFrameHasAFreshBudget) {
    StepClock clock;
    Clock::SetSource(&clock);
    ProfilerHelper::StartWatch();
    clock.now += 33'000'000;
    EXPECT_FALSE(ProfilerHelper::IsElapsedTimeOverLimit());
    clock.now += 400'000;
    EXPECT_TRUE(ProfilerHelper::IsElapsedTimeOverLimit());
    ProfilerHelper::StartWatch();
    EXPECT_FALSE(ProfilerHelper::IsElapsedTimeOverLimit());
    Clock::SetSource(nullptr);
}

} // namespace
} // namespace client
