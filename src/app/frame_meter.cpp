/*
 * Stands between the engine and the real display to time a fixed number of frames, from reading
 * the input to the end of drawing, and quits after the last.
 */
#include "app/frame_meter.h"

#include "app/battle_visit.h"
#include "app/procedure/procedure_state_launch.h"
#include "core/clock.h"

namespace client {

FrameMeter::FrameMeter(Display& display, int32_t frames, std::function<void()> onLast)
    : m_Display(display), m_Frames(static_cast<size_t>(frames)), m_OnLast(std::move(onLast)) {
    Engine::SetDisplay(this);
}

FrameMeter::~FrameMeter() {
    Engine::SetDisplay(nullptr);
}

void FrameMeter::ReadInput() {
    m_Start = Clock::MonotonicNanoseconds();
    m_Display.ReadInput();
}

void FrameMeter::Draw() {
    if (m_Frames == 0 || ProcedureState_Launch::IsRunning() || BattleVisit::IsOnItsWay())
        return m_Display.Draw();
    // With m_Frames 3 this is true once two times are stored. m_OnLast then runs before the third
    // drawing, and the engine quits after it.
    bool isLast = m_Times.size() + 1 == m_Frames;
    if (isLast && m_OnLast)
        m_OnLast();
    m_Display.Draw();
    m_Times.push_back(static_cast<float>(Clock::MonotonicNanoseconds() - m_Start) * 1e-6f);
    if (isLast)
        Engine::Quit();
}

} // namespace client
