/*
 * Moves bytes between sockets and the buffers of each client without blocking. AddSockets lists
 * what to poll, and Serve then accepts newcomers and gives each client a turn, in which it reads,
 * hands what came to OnReceived and sends what waits. A client whose turn returns false or throws
 * leaves the list and is destroyed after the round, which closes its socket.
 */
#include "local_server/tcp_server.h"

#include "core/errors.h"
#include "core/log_util.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <system_error>
#include <unistd.h>

namespace client {

namespace {

constexpr size_t MOST_UNSENT = 16 << 20; // a client that takes nothing any more is let go

} // namespace

TcpClient::~TcpClient() {
    close(m_Socket);
}

std::string TcpClient::OwnAddress() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    char text[INET_ADDRSTRLEN] = "127.0.0.1";
    if (getsockname(m_Socket, reinterpret_cast<sockaddr*>(&address), &size) == 0)
        inet_ntop(AF_INET, &address.sin_addr, text, sizeof text);
    return text;
}

bool TcpClient::Serve() {
    char bytes[16384];
    const size_t before = m_Received.size();
    ssize_t count;
    while ((count = recv(m_Socket, bytes, sizeof bytes, 0)) > 0)
        m_Received.append(bytes, static_cast<size_t>(count));
    // Worked out before another call can change errno. A count of 0 means that the client has
    // closed its end; EAGAIN just means that nothing more is here yet.
    const bool isLost = count == 0 || (errno != EAGAIN && errno != EINTR);
    if (m_Received.size() > before && !m_IsClosing)
        OnReceived(m_Received);
    // Comes after OnReceived, so that its answers leave in the same turn. send may take a part,
    // and the rest stays for the next turn.
    while (!m_ToSend.empty() && (count = send(m_Socket, m_ToSend.data(), m_ToSend.size(), MSG_NOSIGNAL)) > 0)
        m_ToSend.erase(0, static_cast<size_t>(count));
    return !isLost && m_ToSend.size() < MOST_UNSENT && !(m_IsClosing && m_ToSend.empty());
}

TcpServer::TcpServer(int32_t port, ClientMaker makeClient)
    : m_MakeClient(std::move(makeClient)),
      m_Listener(socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    const int isOn = 1;
    setsockopt(m_Listener, SOL_SOCKET, SO_REUSEADDR, &isOn, sizeof isOn);
    sockaddr_in address{};
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_ANY); // friends in the same network play along
    address.sin_port = htons(static_cast<uint16_t>(port));
    socklen_t size = sizeof address;
    // Port 0 lets the system choose, so the true number is asked for afterwards.
    if (bind(m_Listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(m_Listener, 8) != 0 ||
        getsockname(m_Listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
        // Kept because close may change errno. A constructor that throws runs no destructor, so
        // the socket is closed here.
        const int error = errno;
        close(m_Listener);
        throw std::system_error(error, std::generic_category(), "port " + std::to_string(port));
    }
    m_Port = ntohs(address.sin_port);
}

TcpServer::~TcpServer() {
    m_Clients.clear();
    close(m_Listener);
}

void TcpServer::AddSockets(std::vector<pollfd>& sockets) const {
    sockets.push_back({m_Listener, POLLIN, 0});
    // POLLOUT is asked for just while bytes wait: a socket is writable nearly all the time, and
    // poll would return at once again and again.
    for (const auto& each : m_Clients)
        sockets.push_back(
            {each->m_Socket, static_cast<short>(each->m_ToSend.empty() ? POLLIN : POLLIN | POLLOUT), 0});
}

void TcpServer::Serve() {
    for (int client; (client = accept4(m_Listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC)) >= 0;) {
        const int isOn = 1;
        setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &isOn, sizeof isOn);
        m_Clients.push_back(m_MakeClient(client));
    }
    std::vector<std::unique_ptr<TcpClient>> gone; // they end when the list is whole again
    std::erase_if(m_Clients, [&](std::unique_ptr<TcpClient>& each) {
        bool isOpen = false;
        try {
            isOpen = each->Serve();
        } catch (...) { // what one client sends ends no other's game
            LogUtil::ErrorLog("A client is let go: {0}", CurrentErrorText());
        }
        if (!isOpen)
            gone.push_back(std::move(each));
        return !isOpen;
    });
}

} // namespace client
