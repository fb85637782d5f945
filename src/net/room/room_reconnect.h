#pragma once

#include <cstdint>

namespace client {

// Counts how often the battle server could not be reached, tells the player, and gives up at last. It is
// tried in silence while he neither sees the battle nor waits for it in the lobby, and once its result is
// due.
class RoomReconnect {
public:
    explicit RoomReconnect(int32_t maxReconnectCount) : m_MaxReconnectCount(maxReconnectCount) {}

    void Reset();
    bool UpdateReconnect(); // after each failure and loss; false to give up
    void OnTurns();         // which the server sends all the time
    void CheckTurns();      // once a frame, while there should be a line
    static void ShowConnectTip();
    static void GiveUpJoining(int32_t text); // who waits in the lobby reads why

private:
    bool UpdateJoining();

    int32_t m_ReconnectCount = 0;
    int64_t m_LastTurns = 0; // when they came, or the line began anew; milliseconds
    bool m_IsSilent = false; // and the player has been told
    int32_t m_MaxReconnectCount;
};

} // namespace client
