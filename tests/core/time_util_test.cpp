/*
 * Checks how seconds since 1970 become local calendar time and how date patterns turn that into
 * text. The fixture pins the process's time zone before each test and removes it afterwards, so
 * expected texts don't depend on the machine. Tests of the current date set a fake clock in
 * milliseconds.
 */
#include "core/time_util.h"

#include "support/fake_clock.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <ctime>

namespace client {
namespace {

class TimeUtilTest : public testing::Test {
protected:
    void SetUp() override { SetZone("CST-8"); } // eight hours ahead
    void TearDown() override { SetZone(nullptr); }
    static void SetZone(const char* zone) {
        zone ? setenv("TZ", zone, 1) : unsetenv("TZ");
        // The C library takes a changed TZ over here; local conversions might otherwise keep the
        // former zone.
        tzset();
    }
    FakeClock m_Clock;
};

TEST_F(TimeUtilTest, ShowsLocalDates) {
    constexpr const char* FULL = "yyyy-MM-dd HH:mm:ss";
    EXPECT_EQ(TimeUtil::Format(TimeUtil::GetAnsiDateTime(0), FULL), "1970-01-01 08:00:00");
    EXPECT_EQ(TimeUtil::Format(TimeUtil::GetAnsiDateTime(-1), FULL), "1970-01-01 07:59:59");
    EXPECT_EQ(TimeUtil::Format(TimeUtil::GetAnsiDateTime(INT32_MAX), FULL), "2038-01-19 11:14:07");
    m_Clock.milliseconds = 1583337600000; // 2020-03-04 16:00 in Greenwich
    EXPECT_EQ(TimeUtil::GetCurrentDate(), "2020-03-05");
    m_Clock.milliseconds = 2300000000000; // more seconds than a signed number of 32 bits holds
    EXPECT_EQ(TimeUtil::GetCurrentDate(), "2042-11-19");
}

TEST_F(TimeUtilTest, FollowsDatePatterns) {
    // Hour 15 becomes 03 with hh and PM with tt, and fff pads the last number, 70, to 070.
    CalendarTime time{2018, 3, 5, 15, 4, 9, 70};
    EXPECT_EQ(TimeUtil::Format(time, "yy年M月d日 hh:mm tt"), "18年3月5日 03:04 PM");
    EXPECT_EQ(TimeUtil::Format(time, "H'h' m\\m s.fff 'open"), "15h 4m 9.070 open");
}

} // namespace
} // namespace client
