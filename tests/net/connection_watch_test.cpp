/*
 * Feeds a ConnectionWatch with made-up times in order to check its time limits, its pings and its
 * average without waiting.
 */
#include "net/connection_watch.h"

#include <gtest/gtest.h>

namespace client {
namespace {

constexpr ConnectionWatch::Limits LIMITS{10000, 60000, 30000};

TEST(ConnectionWatchTest, GivesAServerItsFullTime) {
    ConnectionWatch watch(LIMITS);
    watch.OnConnected(1000);
    // The handshake's limit counts from 1000 and ends at exactly 31000. After the answer 60000
    // apply, and these must be exceeded.
    EXPECT_FALSE(watch.IsTimedOut(30999));
    EXPECT_TRUE(watch.IsTimedOut(31000));
    watch.OnShakeHandsRet();
    EXPECT_FALSE(watch.IsTimedOut(61000));
    EXPECT_TRUE(watch.IsTimedOut(61001)) << "a line may die before the first pong";
    watch.OnSignOfLife(2000);
    EXPECT_FALSE(watch.IsTimedOut(62000));
    EXPECT_TRUE(watch.IsTimedOut(62001));
}

TEST(ConnectionWatchTest, PingsAtOnceAndThenNowAndAgain) {
    ConnectionWatch watch(LIMITS);
    watch.OnConnected(1000);
    EXPECT_TRUE(watch.IsPingDue(1000));
    watch.OnPing(1000);
    EXPECT_FALSE(watch.IsPingDue(10999));
    EXPECT_TRUE(watch.IsPingDue(11000));
}

TEST(ConnectionWatchTest, AveragesTheWayThereAndBack) {
    ConnectionWatch watch(LIMITS);
    watch.OnPong(100, 200); // from the future
    EXPECT_EQ(watch.AverageRoundtripTime(), 0);
    watch.OnPong(1080, 1000);
    EXPECT_EQ(watch.AverageRoundtripTime(), 80);
    // This one took 180. The average moves by three tenths of the difference: 80 + 0.3 * 100 =
    // 110.
    watch.OnPong(2180, 2000);
    EXPECT_EQ(watch.AverageRoundtripTime(), 110);
}

} // namespace
} // namespace client
