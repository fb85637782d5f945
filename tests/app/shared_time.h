#pragma once

#include "app/procedure/scene_manager.h"
#include "net/lobby/lobby_network_system.h"

#include <chrono>
#include <thread>

namespace client {

// How fast the game's time may pass in a test that plays with a server in another process. Frames alone would
// let seconds pass in a moment, but servers, lines and disks need theirs by the clock: whoever answers late
// there would be given up here.
class SharedTime {
public:
    // Before each frame of a thirtieth of a second.
    void Pass() {
        constexpr std::chrono::microseconds BY_THE_CLOCK{33333}, AT_MOST = BY_THE_CLOCK / 10;
        std::this_thread::sleep_until(m_Last + (IsLobbyAwaited() ? BY_THE_CLOCK : AT_MOST));
        m_Last = std::chrono::steady_clock::now();
    }

private:
    // In a battle he waits for the lobby, too, while he has lost it: it will tell his result.
    static bool IsLobbyAwaited() {
        const LobbyNetworkSystem& lobby = LobbyNetworkSystem::Instance();
        return lobby.IsAnswerDue() || (lobby.IsComingBack() && SceneManager::Instance().IsOnBattleScene());
    }

    std::chrono::steady_clock::time_point m_Last;
};

} // namespace client
