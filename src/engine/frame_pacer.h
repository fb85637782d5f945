#pragma once

#include <cstdint>

namespace client {

// Begins frames, and shows them, when a display can show each for equally many of its refreshes. Of the
// display it knows only how long that lets a picture wait for its turn. All times are nanoseconds.
class FramePacer {
public:
    void SetTarget(int32_t framesPerSecond); // 0: as many as there can be
    int32_t Target() const { return m_Target; }
    void SetRefreshRate(int32_t refreshesPerSecond); // 0: unknown

    int64_t NextStart(int64_t now); // of a frame, asked at the end of each
    int64_t ShowTime(int64_t now);  // of its picture, which is ready now
    void OnShown(int64_t waited);   // so long until the display took it

private:
    void Settle();
    int64_t Steer(int64_t waited);

    int32_t m_Target = 0, m_RefreshRate = 0;
    int64_t m_Refresh = 0, m_Length = 0;     // of the display and of a frame; 0 for none
    int64_t m_Start = 0;                     // of the last frame
    int64_t m_Work = 0;                      // what most frames take until their picture is ready
    int32_t m_Shorter = 0;                   // frames in a row that took less
    int64_t m_Shift = 0;                     // of the next start
    int64_t m_LastWait = 0, m_RightWait = 0; // of a picture for its turn: the last one's, and as it should be
    int32_t m_Waiting = 0;                   // pictures of late that had to wait, less those that hadn't
    int32_t m_Unrest = 0;
};

} // namespace client
