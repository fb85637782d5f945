#pragma once

#include "local_server/gate.h"
#include "local_server/lobby/lobby.h"

namespace client {

// The whole server in one thread. Every part has its sockets and does what there is to do when one of them
// has news, or some time has gone by.
class LocalServer {
public:
    static void LoadData(); // tables and settings, before the first server

    LocalServer(int32_t port, std::shared_ptr<PlayersFile> players);

    int32_t Port() const { return m_Gate.Server().Port(); }
    Lobby& GetLobby() { return m_Lobby; }

    void Serve(int32_t mostMilliseconds); // waits no longer for news

private:
    Lobby m_Lobby;
    Gate m_Gate;
};

} // namespace client
