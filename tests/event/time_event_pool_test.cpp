/*
 * Drives a pool of timed events by hand with ticks of 66 ms and checks when actions run, in which
 * order and with which parameters. Events without a delay run inside PushEvent itself, others in a
 * later Tick. The counts of active and idle events show whether finished, cancelled and failed
 * events go back to the pool for reuse.
 */
#include "event/time_event_pool.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using Pool = TimeEventPool<int32_t>;
using Params = std::span<const int32_t, TIME_EVENT_PARAMS>;

class TimeEventPoolTest : public testing::Test {
protected:
    void SetUp() override { m_Pool = PooledTool::Create<Pool>(); }
    void TearDown() override { m_Pool->Release(); }
    // Notes the tick it runs in.
    TimeEventAction<int32_t> Note(std::vector<int>& runs) {
        // Holds the caller's vector by reference, so the vector must stay where it is until the
        // event is done.
        return [this, &runs](Params) { runs.push_back(m_Tick); };
    }
    void Tick(int count) {
        for (int i = 0; i < count; ++i) {
            // Counted before the pool ticks, so the first tick is noted as 1 and a run inside
            // PushEvent before it as 0.
            ++m_Tick;
            m_Pool->Tick(66);
        }
    }
    Pool* m_Pool;
    int m_Tick = 0;
};

TEST_F(TimeEventPoolTest, RunsWhenDue) {
    struct Case {
        uint32_t delay;
        int32_t repeat, interval;
        std::vector<int> runs; // in the first 25 ticks of 66 ms
    };
    // An event is due once the elapsed time reaches its delay: 1452 is 22 * 66 and runs at tick
    // 22. The row with 1000 and 500 fits a rule where each run takes one interval off the elapsed
    // time: 1056 at tick 16 leaves 556, tick 17 has 622 and leaves 122, tick 23 has 518. A repeat
    // of -1 is endless, but not with a delay of 0; 0 and -2 run once.
    const Case cases[] = {
        {0, 1, -1, {0}},
        {0, -1, 100, {0}},
        {100, 1, -1, {2}},
        {0, 3, 100, {0, 2, 4}},
        {1000, 3, 500, {16, 17, 23}},
        {66, 3, -1, {1, 2, 3}},
        {66, 0, -1, {1}},
        {66, -2, -1, {1}},
        {1452, -1, -1, {22, 23, 24, 25}},
    };
    // A plain array never moves its elements, which the actions refer to.
    std::vector<int> runs[std::size(cases)];
    for (size_t i = 0; i < std::size(cases); ++i)
        m_Pool->PushEvent(cases[i].delay, cases[i].repeat, cases[i].interval, Note(runs[i]));
    Tick(25);
    for (size_t i = 0; i < std::size(cases); ++i)
        EXPECT_EQ(runs[i], cases[i].runs) << "case " << i;
    // Only the last case, the endless one, is still waiting.
    EXPECT_EQ(m_Pool->ActiveCount(), 1u);
}

// All four events of the first round are due at tick 2, with 132 ms gone, and run in the order of
// pushing, not of their delays. The one pushed during that tick has a delay of 1 but waits for
// tick 3.
TEST_F(TimeEventPoolTest, OrderIsThatOfPushingAndNewEventsWait) {
    std::vector<int> order;
    auto push = [&](uint32_t delay, int id) {
        m_Pool->PushEvent(delay, 1, -1, [&order](Params p) { order.push_back(p[0]); }, id);
    };
    push(120, 1);
    push(70, 2);
    m_Pool->PushEvent(70, 1, -1, [&](Params) { push(1, 4); });
    push(90, 3);
    Tick(2);
    EXPECT_EQ(order, (std::vector<int>{1, 2, 3}));
    Tick(1);
    EXPECT_EQ(order.back(), 4);
}

// The inner event runs to its end before the outer action reads its own parameter. Were the
// parameters kept in one shared buffer, the outer would read 2 instead of 1.
TEST_F(TimeEventPoolTest, NestedImmediateEventsKeepTheirArguments) {
    std::vector<int> seen;
    m_Pool->PushEvent(
        0, 1, -1,
        [&](Params outer) {
            m_Pool->PushEvent(
                0, 1, -1, [&](Params inner) { seen.push_back(inner[10]); }, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 2);
            seen.push_back(outer[10]);
        },
        0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 1);
    EXPECT_EQ(seen, (std::vector<int>{2, 1}));
}

TEST_F(TimeEventPoolTest, OtherPoolsCarryValuesOfAnyType) {
    auto* pool = PooledTool::Create<TimeEventPool<Value>>();
    std::string seen;
    pool->PushEvent(
        5, 1, -1,
        [&](std::span<const Value, TIME_EVENT_PARAMS> params) {
            for (const Value& param : params)
                seen += param.ToText() + ";";
        },
        "text", 1.5f);
    pool->Tick(5);
    // Parameters not passed reach the action as empty values.
    EXPECT_EQ(seen, "text;1.5;;;;;;;;;;");
    pool->Release();
}

// The second action recycles everything while the pass is running. The third event must not run
// any more, and the three new ones must wait for tick 2 although they reuse events of this pass.
TEST_F(TimeEventPoolTest, CancellingEndsThePass) {
    std::vector<int> runs, later;
    m_Pool->PushEvent(1, 1, -1, Note(runs));
    m_Pool->PushEvent(1, 1, -1, [&](Params) {
        m_Pool->RecycleAllActionEvents();
        for (int i = 0; i < 3; ++i)
            m_Pool->PushEvent(1, 1, -1, Note(later)); // these reuse the events of the running pass
    });
    m_Pool->PushEvent(1, 1, -1, Note(runs));
    Tick(1);
    EXPECT_EQ(runs, (std::vector<int>{1}));
    EXPECT_EQ(m_Pool->ActiveCount(), 3u);
    Tick(1);
    EXPECT_EQ(later, (std::vector<int>{2, 2, 2}));
    EXPECT_EQ(m_Pool->IdleCount(), 32u);
}

TEST_F(TimeEventPoolTest, AFailingActionStrandsNoEvent) {
    std::vector<int> runs;
    m_Pool->PushEvent(1, 1, -1, Note(runs));
    m_Pool->PushEvent(1, 1, -1, nullptr);
    m_Pool->PushEvent(1, 1, -1, Note(runs));
    // The null action throws out of Tick and ends the pass. The first event has run and the
    // failing one is gone, so only the third is active, and it runs in tick 2.
    EXPECT_THROW(Tick(1), ArgumentError);
    EXPECT_EQ(m_Pool->ActiveCount(), 1u);
    Tick(1);
    EXPECT_EQ(runs, (std::vector<int>{1, 2}));
    // With no delay the failure comes out of PushEvent, and the event must return to the pool even
    // if it had repeats left.
    EXPECT_THROW(m_Pool->PushEvent(0, 1, -1, nullptr), ArgumentError);
    EXPECT_THROW(m_Pool->PushEvent(0, 2, -1, nullptr), ArgumentError);
    EXPECT_EQ(m_Pool->IdleCount(), 32u);
}

TEST_F(TimeEventPoolTest, GrowsAndReuses) {
    std::vector<int> runs;
    for (int round = 0; round < 2; ++round) {
        for (int i = 0; i < 70; ++i)
            m_Pool->PushEvent(1, 1, -1, Note(runs));
        Tick(1);
        // Still 70 after the second round, so the events of the first were used again.
        EXPECT_EQ(m_Pool->IdleCount(), 70u);
    }
    EXPECT_EQ(runs.size(), 140u);
}

} // namespace
} // namespace client
