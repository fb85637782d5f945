#include "engine/frame_pacer.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace client {

static constexpr int64_t SECOND = 1'000'000'000;

void FramePacer::SetTarget(int32_t framesPerSecond) {
    m_Target = std::max(framesPerSecond, 0);
    Settle();
}

void FramePacer::SetRefreshRate(int32_t refreshesPerSecond) {
    const bool isCut = (refreshesPerSecond + 1) % 6 == 0; // some systems say 59 for 59.9
    m_RefreshRate = refreshesPerSecond + (isCut ? 1 : 0);
    Settle();
}

// Rather 90 frames a second than 45 when 60 are asked for.
void FramePacer::Settle() {
    constexpr double UNNOTICED = 1.05; // so many times fewer
    m_Refresh = m_RefreshRate > 0 ? SECOND / m_RefreshRate : 0;
    m_Length = m_Target > 0 ? SECOND / m_Target : 0;
    if (m_Refresh > 0 && m_Length > 0)
        m_Length = m_Refresh * std::max(int64_t(double(m_Length) * UNNOTICED) / m_Refresh, int64_t{1});
    m_RightWait = m_Refresh / 2;
    m_Waiting = 0;
}

int64_t FramePacer::NextStart(int64_t now) {
    m_Start = std::max(m_Start + m_Length + m_Shift, now);
    m_Shift = 0;
    return m_Start;
}

// One that is ready early would show a refresh too soon, unless the last one is shown until then. Long frames
// come now and then, but after a loading they are soon forgotten.
int64_t FramePacer::ShowTime(int64_t now) {
    constexpr int32_t MANY = 32;
    if (m_Refresh == 0 || m_Length <= m_Refresh)
        return now;
    const bool isLonger = now - m_Start > m_Work;
    m_Shorter = isLonger ? 0 : m_Shorter + 1;
    m_Work += isLonger ? m_Refresh / 32 : -m_Refresh / 512 * std::max(m_Shorter / MANY, 1);
    return m_Start + std::min(m_Work, m_Length * 3 / 4);
}

void FramePacer::OnShown(int64_t waited) {
    constexpr int32_t MANY = 15;
    if (m_Refresh == 0)
        return;
    const bool hasWaited = waited > m_Refresh / 8; // less may be the call's own time
    const int32_t before =
        std::exchange(m_Waiting, std::clamp(m_Waiting + (hasWaited ? 1 : -1), 0, 2 * MANY));
    if (m_Waiting <= MANY) {
        m_Shift = m_Length / 500; // nobody knows the display's turns: rather miss one now and then than all
    } else if (before <= MANY) {  // if pictures only stand in a row, it ends once a turn is left out
        m_Shift = waited % m_Refresh + m_Refresh / 2;
        m_Waiting = 2 * MANY;
    } else {
        m_Shift = Steer(waited);
    }
    m_LastWait = waited;
}

// Pictures come half a refresh before their turn, where a little unrest makes none miss it. But the wait may
// hold what the graphics chip still has to do: if turns are missed all the same, another moment is tried.
int64_t FramePacer::Steer(int64_t waited) {
    constexpr int32_t MISSED = 16, UNREST = 48; // a miss in so many frames is borne, and three at once aren't
    const bool hasMissed = std::abs(waited - m_LastWait) > m_Refresh / 2;
    m_Unrest = std::max(m_Unrest + (hasMissed ? MISSED : -1), 0);
    if (m_Unrest >= UNREST) {
        m_RightWait = (m_RightWait + m_Refresh / 4) % m_Refresh;
        m_Unrest = 0;
    }
    const int64_t most = m_Length / 200;
    const int64_t early = (waited - m_RightWait + m_Refresh * 3 / 2) % m_Refresh - m_Refresh / 2;
    return std::clamp(early / 8, -most, most);
}

} // namespace client
