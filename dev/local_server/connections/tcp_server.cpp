/*
 * Moves bytes between nonblocking sockets and a pair of buffers for each client, one round for
 * each call of Serve. A round takes in newcomers, reads from the clients and lets OnReceived work
 * on what came, asks m_BeforeAnswers, then sends and drops whoever is over. If m_BeforeAnswers
 * says false, the round stops there with the answers still in m_ToSend, and the next call asks
 * again without hearing anybody. AddSockets names the sockets to poll between rounds.
 */
#include "local_server/connections/tcp_server.h"

#include "core/clock.h"
#include "core/errors.h"
#include "core/log_util.h"

#include <algorithm>
#include <netinet/tcp.h>

namespace client {

namespace {

constexpr size_t MOST_CLIENTS = 400, MOST_OF_ONE_ADDRESS = 100; // each costs a file handle
constexpr std::chrono::seconds FIRST_PATIENCE{10};
constexpr size_t MOST_AT_ONCE = 64 << 10; // bytes, so that the others have their turn
constexpr size_t MOST_AHEAD = 1 << 20;    // of answers, before more questions are heard
constexpr size_t MOST_UNSENT = 16 << 20;  // a client that takes nothing any more is let go

} // namespace

TcpClient::TcpClient(int socket) : m_Socket(socket) {
    StayFor(FIRST_PATIENCE);
}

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

// Counts from now and replaces the earlier end, so a shorter time given later also shortens the
// stay.
void TcpClient::StayFor(std::chrono::seconds time) {
    m_End = Clock::MonotonicNanoseconds() + std::chrono::nanoseconds(time).count();
}

bool TcpClient::IsBehind() const {
    return m_ToSend.size() > MOST_AHEAD;
}

void TcpClient::Receive() {
    if (IsBehind())
        return;
    char bytes[16384];
    size_t sum = 0;
    ssize_t count = 1;
    // Four full reads make 65536 bytes and end the turn. While m_HasMore is set nothing is read,
    // and count keeps its 1, so that the skipped loop doesn't look like the 0 by which recv
    // reports the other side's end.
    while (!m_HasMore && sum < MOST_AT_ONCE && (count = recv(m_Socket, bytes, sizeof bytes, 0)) > 0) {
        m_Received.append(bytes, static_cast<size_t>(count));
        sum += static_cast<size_t>(count);
    }
    m_IsLost = count == 0 || (count < 0 && errno != EAGAIN && errno != EINTR);
    if (m_IsClosing)
        m_Received.clear();
    else if (sum > 0 || m_HasMore)
        m_HasMore = OnReceived(m_Received);
}

void TcpClient::Send() {
    ssize_t count = 0;
    size_t sent = 0;
    // MSG_NOSIGNAL turns a broken connection into an error; without it SIGPIPE could end the whole
    // server.
    while (sent < m_ToSend.size() &&
           (count = send(m_Socket, m_ToSend.data() + sent, m_ToSend.size() - sent, MSG_NOSIGNAL)) > 0)
        sent += static_cast<size_t>(count);
    m_ToSend.erase(0, sent);
}

bool TcpClient::IsOver() const {
    return m_IsLost || m_ToSend.size() > MOST_UNSENT || (m_IsClosing && m_ToSend.empty()) ||
           Clock::MonotonicNanoseconds() > m_End;
}

TcpServer::TcpServer(int32_t port, ClientMaker makeClient)
    : m_MakeClient(std::move(makeClient)), m_Listener(port, Listener::For::EVERYBODY) {}

// Asks only for news that the next round would act on. Unread input of a client that is behind, or
// a writable socket with nothing to send, would wake the poll again and again.
void TcpServer::AddSockets(std::vector<pollfd>& sockets) const {
    if (m_IsWaiting)
        return;
    sockets.push_back({m_Listener.Socket(), POLLIN, 0});
    for (const auto& each : m_Clients)
        sockets.push_back(
            {each->m_Socket,
             static_cast<short>((each->IsBehind() ? 0 : POLLIN) | (each->m_ToSend.empty() ? 0 : POLLOUT)),
             0});
}

void TcpServer::Accept() {
    sockaddr_in address{};
    for (int client; (client = m_Listener.Accept(SOCK_NONBLOCK, &address)) >= 0;) {
        const auto neighbours = std::ranges::count(m_Clients, address.sin_addr.s_addr, &TcpClient::m_Address);
        // Taken and closed instead of left in the queue, where it would keep the listener
        // readable.
        if (m_Clients.size() >= MOST_CLIENTS || neighbours >= ssize_t(MOST_OF_ONE_ADDRESS)) {
            close(client);
            continue;
        }
        const int isOn = 1;
        setsockopt(client, IPPROTO_TCP, TCP_NODELAY, &isOn, sizeof isOn);
        m_Clients.push_back(m_MakeClient(client));
        // Set only after the maker has returned, so a client's constructor still sees 0.
        m_Clients.back()->m_Address = address.sin_addr.s_addr;
    }
}

void TcpServer::Hear() {
    Accept();
    for (const auto& each : m_Clients) {
        try {
            each->Receive();
        } catch (...) { // what one client sends ends no other's game
            LogUtil::WarningLog("A client is let go: {0}", CurrentErrorText());
            each->m_IsLost = true;
        }
    }
}

void TcpServer::Serve() {
    if (!m_IsWaiting)
        Hear();
    m_IsWaiting = !m_BeforeAnswers();
    if (m_IsWaiting)
        return;
    std::vector<std::unique_ptr<TcpClient>> gone; // they end when the list is whole again
    std::erase_if(m_Clients, [&](std::unique_ptr<TcpClient>& each) {
        each->Send();
        const bool isOver = each->IsOver();
        if (isOver)
            gone.push_back(std::move(each));
        return isOver;
    });
}

} // namespace client
