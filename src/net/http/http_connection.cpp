/*
 * Lends out a curl handle whose sockets are opened and closed by callbacks here, so that addresses
 * can be refused and the bytes of each socket counted. HttpLine adds up such counts under a lock
 * and judges by them whether the line still moves.
 */
#include "net/http/http_connection.h"

#include "core/clock.h"

#include <algorithm>
#include <curl/curl.h>
#include <linux/tcp.h>
#include <netinet/in.h>
#include <new>
#include <unistd.h>
#include <utility>

namespace client {

namespace {

// Both ways; 0 where the system doesn't tell, as an emulator.
int64_t MovedOver(int socket) {
    tcp_info info{};
    socklen_t size = sizeof info;
    if (getsockopt(socket, IPPROTO_TCP, TCP_INFO, &info, &size) != 0)
        return 0;
    // Sent bytes count only once the other end has acknowledged them.
    return static_cast<int64_t>(info.tcpi_bytes_received + info.tcpi_bytes_acked);
}

} // namespace

// `moved` is what was added since the last call, not a total. `patience` serves as bytes and as
// milliseconds: with 5000, the time starts anew whenever another 5000 bytes have gathered, and the
// line is dead once more than 5000 ms pass without that.
bool HttpLine::IsAlive(int64_t moved, int32_t patience, int64_t begin) {
    constexpr int64_t NANOSECONDS = 1000000; // in a millisecond
    std::lock_guard guard(m_Lock);
    const int64_t now = Clock::MonotonicNanoseconds();
    m_AllMoved += moved;
    m_Moved += moved;
    if (m_Moved >= patience) {
        m_Moved = 0;
        m_LastMove = now;
    }
    // After an idle spell m_LastMove is old, so a later `begin` counts instead.
    return now - std::max(m_LastMove, begin) <= patience * NANOSECONDS;
}

int64_t HttpLine::Moved() {
    std::lock_guard guard(m_Lock);
    return m_AllMoved;
}

HttpConnection::HttpConnection(std::shared_ptr<HttpLine> line)
    : m_Line(std::move(line)), m_Handle(curl_easy_init()) {
    if (!m_Handle)
        throw std::bad_alloc();
}

HttpConnection::~HttpConnection() {
    // May still call Close for connections that curl kept, which needs the members alive.
    curl_easy_cleanup(m_Handle);
}

CURL* HttpConnection::Begin(NetPlace::Kind nearest) {
    const curl_opensocket_callback open = [](void* connection, curlsocktype, curl_sockaddr* address) {
        return static_cast<HttpConnection*>(connection)->Open(*address);
    };
    const curl_closesocket_callback close = [](void* connection, curl_socket_t socket) {
        return static_cast<HttpConnection*>(connection)->Close(socket);
    };
    m_Nearest = nearest;
    // Drops the options of the previous use but keeps open connections, so the callbacks have to
    // be set again each time.
    curl_easy_reset(m_Handle);
    curl_easy_setopt(m_Handle, CURLOPT_OPENSOCKETFUNCTION, open);
    curl_easy_setopt(m_Handle, CURLOPT_OPENSOCKETDATA, this);
    curl_easy_setopt(m_Handle, CURLOPT_CLOSESOCKETFUNCTION, close);
    curl_easy_setopt(m_Handle, CURLOPT_CLOSESOCKETDATA, this);
    return m_Handle;
}

int HttpConnection::Open(const curl_sockaddr& address) {
    // Without a socket curl gives up on this address.
    if (NetPlace::Of(address.addr) > m_Nearest)
        return CURL_SOCKET_BAD;
    const int opened = socket(address.family, address.socktype | SOCK_CLOEXEC, address.protocol);
    if (opened >= 0)
        m_Sockets.push_back(opened);
    return opened;
}

int HttpConnection::Close(int socket) {
    // Read before closing, as the descriptor tells nothing afterwards.
    m_ClosedMoved += MovedOver(socket);
    std::erase(m_Sockets, socket);
    return close(socket);
}

int64_t HttpConnection::Moved() const {
    int64_t moved = m_ClosedMoved;
    for (int socket : m_Sockets)
        moved += MovedOver(socket);
    return moved;
}

} // namespace client
