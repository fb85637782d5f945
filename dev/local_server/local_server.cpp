/*
 * Prepares the data that the server works with, and joins gate, lobby and battle rooms into
 * rounds. Each round waits once for the sockets of all three, then lets every part work.
 */
#include "local_server/local_server.h"

#include "local_server/battles/matches.h"

#include "config/settings/global_config.h"
#include "config/tables/table_manager.h"
#include "config/version_config.h"
#include "protocol/security_helper.h"

namespace client {

void LocalServer::LoadData() {
    // Settings that can't be loaded are passed over, while missing tables stop the start.
    if (GlobalSettings settings; GlobalConfig::Load(settings))
        GlobalConfig::Use(settings);
    if (!TableManager::InitTable())
        throw std::runtime_error("the tables can't be read");
    VersionConfig::Init(); // a build may replace the file while the server runs
    Ombrevin::SecurityHelper::SetKey(GlobalConfig::LoginMessageKey());
}

// The gate is given the port that the lobby got, so m_Lobby has to stay declared before m_Gate:
// members are built in that order.
LocalServer::LocalServer(int32_t port, std::shared_ptr<PlayersFile> players)
    : m_Lobby(0, std::move(players)), m_Gate(port, m_Lobby.Server().Port()) {}

void LocalServer::Serve(int32_t mostMilliseconds) {
    std::vector<pollfd> sockets;
    m_Gate.Server().AddSockets(sockets);
    m_Lobby.Server().AddSockets(sockets);
    sockets.push_back({m_Lobby.GetMatches().Rooms().Socket(), POLLIN, 0});
    // Which socket has news isn't looked at. All parts run after a timeout too, so what waits for
    // time goes on.
    poll(sockets.data(), sockets.size(), mostMilliseconds);
    m_Gate.Server().Serve();
    m_Lobby.BeginDay();
    m_Lobby.Server().Serve();
    m_Lobby.GetMatches().Run();
    m_Lobby.teams.Run();
}

} // namespace client
