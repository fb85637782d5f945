/*
 * Takes the place of the engine's display and passes input and drawing on to the real one,
 * measuring in between. ReadInput notes the starting values of a frame, and Draw takes the
 * differences from them, so the two must alternate in that order. Frames of the launch and of the
 * way to a battle are passed on but not recorded.
 */
#include "app/battle/frame_meter.h"

#include "app/battle/battle_visit.h"
#include "app/procedure/procedure_state_launch.h"
#include "core/clock.h"

#include <algorithm>
#include <ctime>

namespace client {

namespace {

constexpr size_t DRAWN_AT_THE_END = 3; // frames

int64_t ProcessorNanoseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return int64_t(time.tv_sec) * 1000000000 + time.tv_nsec;
}

} // namespace

FrameMeter::FrameMeter(Display& display, int32_t frames, bool isOnlyEndDrawn, std::function<void()> onLast)
    : m_Display(display), m_Frames(static_cast<size_t>(frames)), m_IsOnlyEndDrawn(isOnlyEndDrawn),
      m_OnLast(std::move(onLast)) {
    Engine::SetDisplay(this);
    const size_t room = std::min<size_t>(m_Frames, 100000); // so that they don't count themselves
    m_Times.reserve(room);
    m_Allocations.reserve(room);
}

FrameMeter::~FrameMeter() {
    // The engine is left without a display, so whoever needs one afterwards has to set it.
    Engine::SetDisplay(nullptr);
}

bool FrameMeter::IsBefore() {
    return ProcedureState_Launch::IsRunning() || BattleVisit::IsOnItsWay();
}

void FrameMeter::ReadInput() {
    m_Start = ProcessorNanoseconds();
    m_AllocationsBefore = m_AllocationCount ? m_AllocationCount() : 0;
    if (m_OnFrame && !IsBefore()) {
        m_Time += Clock::DeltaTime();
        m_IsWatched = m_OnFrame(m_Time);
    }
    m_Display.ReadInput();
}

void FrameMeter::Draw() {
    const bool isBefore = IsBefore();
    // The first drawing after the launch starts the clock; each later one on the way overwrites
    // the result, so the last value stays once the battle begins.
    if (!ProcedureState_Launch::IsRunning() && m_WayBegan == 0)
        m_WayBegan = Clock::MonotonicNanoseconds();
    else if (isBefore && m_WayBegan > 0)
        m_WayToBattle = static_cast<float>(Clock::MonotonicNanoseconds() - m_WayBegan) * 1e-6f;
    // Of 10 frames the last three are drawn, as m_Times holds 7, 8 and 9 entries before them.
    const bool isDrawn = !m_IsOnlyEndDrawn || m_IsWatched ||
                         (!isBefore && m_Frames > 0 && m_Times.size() + DRAWN_AT_THE_END >= m_Frames);
    Display& display = isDrawn ? m_Display : m_Undrawn;
    if (m_Frames == 0 || isBefore)
        return display.Draw();
    // The current frame isn't in m_Times yet, hence the 1.
    bool isLast = m_Times.size() + 1 == m_Frames;
    if (isLast && m_OnLast)
        m_OnLast();
    display.Draw();
    m_Times.push_back(static_cast<float>(ProcessorNanoseconds() - m_Start) * 1e-6f);
    if (m_AllocationCount)
        m_Allocations.push_back(m_AllocationCount() - m_AllocationsBefore);
    if (isLast)
        Engine::Quit();
}

} // namespace client
