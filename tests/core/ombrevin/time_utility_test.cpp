/*
 * Checks with a fake clock that both time readings drop fractions.
 */
#include "core/ombrevin/time_utility.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client::Ombrevin {
namespace {

TEST(TimeUtility, CountsMillisecondsFromTheFirstUse) {
    FakeClock clock;
    clock.nanoseconds = 5'000'000'000;
    int64_t start = TimeUtility::GetLocalMilliseconds();
    // 1.999999 milliseconds count as one, and 5,001,999.999 microseconds as 5,001,999.
    clock.nanoseconds += 1'999'999;
    EXPECT_EQ(TimeUtility::GetElapsedTimeUs(), 5'001'999);
    EXPECT_EQ(TimeUtility::GetLocalMilliseconds(), start + 1);
}

} // namespace
} // namespace client::Ombrevin
