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
    static void ShowConnectTip();
    static void GiveUpJoining(int32_t text); // who waits in the lobby reads why

private:
    bool UpdateJoining();

    int32_t m_ReconnectCount = 0;
    int32_t m_MaxReconnectCount;
};

} // namespace client
