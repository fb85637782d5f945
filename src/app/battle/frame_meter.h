#pragma once

#include "engine/platform/window.h"

#include <functional>
#include <vector>

namespace client {

// Stands before the display, times the frames once the launch and the way to a battle are over, and ends the
// client after a given number of them.
class FrameMeter : public Display {
public:
    // 0 frames: until the player quits. `onLast` runs before the last one is drawn. When only the end is
    // drawn, a picture of a late moment comes soon.
    FrameMeter(Display& display, int32_t frames, bool isOnlyEndDrawn, std::function<void()> onLast);
    ~FrameMeter() override;

    // Called before each of the counted frames with the seconds since the first. Whether this frame has to be
    // drawn even when only the end is.
    std::function<bool(float time)> m_OnFrame;

    void ReadInput() override;
    void Draw() override;

    // Milliseconds of the main thread's processor time, from the frame's input to the end of its drawing:
    // what else runs on the machine doesn't count.
    const std::vector<float>& Times() const { return m_Times; }
    // Of each of these frames, where the program counts its allocations.
    const std::vector<size_t>& Allocations() const { return m_Allocations; }
    size_t (*m_AllocationCount)() = nullptr;
    float WayToBattle() const { return m_WayToBattle; } // milliseconds by the clock, from the launch's end on

private:
    static bool IsBefore(); // the launch or the way to a battle isn't over

    Display& m_Display;
    HeadlessDisplay m_Undrawn;
    size_t m_Frames;
    bool m_IsOnlyEndDrawn;
    std::function<void()> m_OnLast;
    int64_t m_Start = 0;
    float m_Time = 0;
    bool m_IsWatched = false;
    size_t m_AllocationsBefore = 0; // the frame
    std::vector<float> m_Times;
    std::vector<size_t> m_Allocations;
    int64_t m_WayBegan = 0;
    float m_WayToBattle = 0;
};

} // namespace client
