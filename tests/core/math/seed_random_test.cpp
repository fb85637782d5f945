/*
 * Pins the number sequence that each seed yields, so that clients starting from the same seed stay
 * in step. A draw advances the generator's state, so the count and order of draws matter as much
 * as the seed. The log test checks that seeds and draws leave a trace by which two clients can be
 * compared.
 */
#include "core/math/seed_random.h"

#include "core/errors.h"
#include "core/log_util.h"

#include <gtest/gtest.h>

#include <mutex>

namespace client {
namespace {

TEST(SeedRandom, DrawsTheSameNumbersOnEveryClient) {
    struct Case {
        int32_t seed, min, max;
        std::vector<int32_t> draws;
    };
    for (const Case& c :
         {Case{0, 0, 100, {92, 25, 99, 15, 12}}, Case{12345, 0, 100, {61, 84, 72, 45, 16}},
          Case{-12345, 0, 100, {61, 84, 72, 45, 16}}, Case{0, -1000, 1000, {840, -487, 998}}}) {
        SeedRandom random;
        random.SetSeed(c.seed);
        for (int32_t expected : c.draws)
            EXPECT_EQ(random.Range(c.min, c.max), expected) << "seed " << c.seed;
    }
}

TEST(SeedRandom, ARangeOfOneValueDrawsNothing) {
    SeedRandom random;
    random.SetSeed(0);
    EXPECT_EQ(random.Range(5, 5), 5);
    EXPECT_EQ(random.Range(5, 6), 5);
    EXPECT_THROW(random.Range(6, 5), ArgumentError);
    // Still the first number of seed 0, so none of the calls above advanced the generator. The
    // upper bound is exclusive, which is why 5 to 6 also holds one value.
    EXPECT_EQ(random.Range(0, 100), 92);
}

TEST(SeedRandom, DrawsFactorsInThousandths) {
    SeedRandom random;
    auto expectDraw = [&random](MyFactor min, MyFactor max, int64_t thousandths) {
        MyFactor draw = random.Range(min, max);
        EXPECT_TRUE(draw.nom == thousandths && draw.den == 1000) << draw.nom << "/" << draw.den;
    };
    random.SetSeed(0);
    // The first draw of seed 0 lies 0.92 up the range: 500 + 920 = 1420.
    expectDraw({1, 2}, {3, 2}, 1420);
    expectDraw({1, 2}, {3, 2}, 756);
    expectDraw({1, 2}, {3, 2}, 1499);
    random.SetSeed(0);
    expectDraw({1, 3}, {2, 3}, 639);
}

TEST(SeedRandom, TracesDrawsInTheSynchronisationLog) {
    struct Host : LogHost {
        std::mutex lock;
        std::string text;
        bool IsEnableLogOnConsole() override { return true; }
        bool IsOpenSyncLog() override { return true; }
        // Lines may arrive on another thread, hence the lock.
        void AppendFile(const std::string&, const std::string& lines) override {
            std::lock_guard guard(lock);
            text += lines;
        }
    } host;
    LogUtil::SetHost(&host);
    SeedRandom random;
    random.SetSeed(0);
    random.Range(0, 100);
    // The host is a local variable, so it must be unhooked before it goes. The text is then read
    // without the lock.
    LogUtil::SetHost(nullptr);
    EXPECT_NE(host.text.find("Info: enter SetSeed seed 0 stack core_tests+"), std::string::npos) << host.text;
    EXPECT_NE(host.text.find("Info: enter Range 0 100 Result 92 Stack core_tests+"), std::string::npos)
        << host.text;
}

} // namespace
} // namespace client
