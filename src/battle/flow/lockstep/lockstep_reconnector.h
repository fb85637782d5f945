#pragma once

#include "core/singleton.h"

#include <cstddef>
#include <cstdint>

namespace client {

// How a player comes back into a battle that goes on: he runs all turns that he missed, up to the stop turn,
// while nothing of them is shown.
class LockstepReconnector {
public:
    int32_t StopTurnId() const { return m_StopTurnId; } // -1 as long as it isn't known
    bool Reconnecting() const { return m_Reconnecting; }
    void SetReconnecting(bool isReconnecting) { m_Reconnecting = isReconnecting; }
    bool SceneLoading() const { return m_SceneLoading; } // the battle's scene is entered for it
    void SetSceneLoading(bool isLoading) { m_SceneLoading = isLoading; }

    // For each message of turns, after they were received. `targetId` and the last turn are the message's.
    void OnTurnsReceived(uint32_t targetId, size_t turnCount, uint32_t lastTurnId);
    void OnReconnectStop();
    void Reset() { *this = {}; } // the battle is left

private:
    int32_t m_StopTurnId = -1;
    bool m_Reconnecting = false;
    bool m_SceneLoading = false;
};

} // namespace client
