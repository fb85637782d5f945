#include "engine/frame_pacer.h"

#include <algorithm>
#include <gtest/gtest.h>

namespace client {

namespace {

constexpr int64_t MILLISECOND = 1'000'000;

struct Case {
    double refreshes; // of the display, a second
    int32_t told;     // by the system
    int32_t target;
    int32_t stay;     // refreshes of each frame
    int32_t chip = 0; // milliseconds that the graphics chip draws on
    int32_t step = 0; // those that each fifth frame takes longer, as with a step of the battle
};

// A display that shows each picture at its next free refresh, and lets the client wait until `room` pictures
// at most aren't shown yet.
class Shown {
public:
    Shown(const Case& each, int32_t room) : m_Refresh(1e9 / each.refreshes) {
        FramePacer pacer;
        pacer.SetTarget(each.target);
        pacer.SetRefreshRate(each.told);
        for (int32_t i = -LOADING; i < SETTLING + COUNTED; ++i) {
            const int64_t start = m_Now;
            m_Now += i < 0 ? 100 * MILLISECOND : 4 * MILLISECOND + i * 7 % 11 * MILLISECOND / 10; // of work
            m_Now += i % 5 == 0 ? each.step * MILLISECOND : 0;
            Sleep(pacer.ShowTime(m_Now));
            const int64_t called = m_Now;
            const auto ready = double(m_Now + each.chip * MILLISECOND + i % 3 * MILLISECOND / 5);
            const int64_t turn = std::max(int64_t(ready / m_Refresh) + 1, m_Turn + 1);
            if (i >= SETTLING) {
                m_Uneven += turn - m_Turn != each.stay;
                m_Delay = std::max(m_Delay, double(turn) * m_Refresh - double(start));
            }
            m_Now = std::max(m_Now, int64_t(double(turn - room) * m_Refresh));
            m_Turn = turn;
            pacer.OnShown(m_Now - called);
            Sleep(pacer.NextStart(m_Now));
        }
    }

    double UnevenPart() const { return double(m_Uneven) / COUNTED; }
    double Delay() const { return m_Delay; } // at most, from a frame's input to its picture

private:
    static constexpr int32_t LOADING = 100, SETTLING = 600, COUNTED = 3000;

    void Sleep(int64_t until) {
        if (until > m_Now)
            m_Now = until + (m_Now % 7) * MILLISECOND / 50; // it never awakes in time
    }

    const double m_Refresh;
    int64_t m_Now = MILLISECOND, m_Turn = 0;
    int32_t m_Uneven = 0;
    double m_Delay = 0;
};

TEST(FramePacerTest, EachFrameStaysEquallyLongOnEveryDisplay) {
    const Case CASES[] = {
        {60, 60, 30, 2},      {60, 60, 60, 1},      {59.94, 59, 30, 2},     {75, 75, 30, 2},
        {75, 75, 60, 1},      {90, 90, 30, 3},      {90, 90, 60, 1},        {120, 120, 30, 4},
        {120.05, 120, 60, 2}, {144, 144, 30, 5},    {144, 144, 60, 2},      {50, 50, 30, 1},
        {60, 60, 30, 2, 8},   {120, 120, 60, 2, 4}, {60, 60, 30, 2, 0, 15}, {120, 120, 30, 4, 0, 15}};
    for (const Case& each : CASES) {
        for (const int32_t room : {0, 1}) {
            SCOPED_TRACE(testing::Message()
                         << each.target << " on " << each.refreshes << " Hz, room " << room);
            const Shown shown(each, room);
            // Where none waits, nobody knows the display's turns, nor what its chip takes.
            EXPECT_LE(shown.UnevenPart(), room == 0 ? 0 : each.chip == 0 ? 0.05 : 0.15);
            EXPECT_LE(shown.Delay(), (6 + each.chip + each.step) * MILLISECOND + 1e9 / each.refreshes);
        }
    }
}

TEST(FramePacerTest, KeepsToTheTargetWhereNoDisplayTellsItsRate) {
    FramePacer pacer;
    pacer.SetTarget(30);
    int64_t now = 5 * MILLISECOND;
    const int64_t first = now;
    for (int32_t i = 0; i < 30; ++i) {
        EXPECT_LE(pacer.ShowTime(now), now);
        pacer.OnShown(8 * MILLISECOND);
        now = pacer.NextStart(now);
    }
    EXPECT_NEAR(double(now - first), 1e9, 40e6);
    pacer.SetTarget(0);
    EXPECT_EQ(pacer.NextStart(now), now);
}

} // namespace

} // namespace client
