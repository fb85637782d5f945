#pragma once

#include "local_server/connections/tcp_server.h"

#include <optional>
#include <string>

namespace client {

// Answers the client's launch: no update, no notice, one server, and where its lobby is. Everybody hears the
// address by which he asked, so friends find the same lobby.
class Gate {
public:
    Gate(int32_t port, int32_t lobbyPort);

    TcpServer& Server() { return m_Server; }
    const TcpServer& Server() const { return m_Server; }

    // The body for a request's first line and the address that it was sent to; none for an unknown page.
    std::optional<std::string> Page(std::string_view path, const std::string& host) const;

private:
    int32_t m_LobbyPort;
    TcpServer m_Server;
};

} // namespace client
