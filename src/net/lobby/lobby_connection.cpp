#include "net/lobby/lobby_connection.h"

#include "core/log_util.h"
#include "net/http/net_place.h"
#include "protocol/lobby_frame.h"

#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/uio.h>
#include <unistd.h>

namespace client {

namespace {

int64_t Now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

} // namespace

LobbyConnection::LobbyConnection(Receiver receiver, ReadyTest isReady)
    : m_Receiver(std::move(receiver)), m_IsReady(std::move(isReady)), m_Bytes(FIRST_ROOM) {}

LobbyConnection::~LobbyConnection() {
    Quit();
}

bool LobbyConnection::WaitFor(int socket, short events, int32_t timeout) const {
    pollfd waits[] = {{socket, events, 0}, {Wake(), POLLIN, 0}};
    return poll(waits, 2, timeout) > 0 && waits[0].revents != 0;
}

int LobbyConnection::TryConnect(const addrinfo& address, int64_t deadline) {
    const int handle = socket(address.ai_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (handle < 0)
        return -1;
    const int isOn = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &isOn, sizeof isOn);
    int error = connect(handle, address.ai_addr, address.ai_addrlen) == 0 ? 0 : errno;
    if (error == EINPROGRESS) {
        const auto left = static_cast<int32_t>(std::max<int64_t>(deadline - Now(), 0));
        socklen_t size = sizeof error;
        if (!WaitFor(handle, POLLOUT, left) || getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size) != 0)
            error = ETIMEDOUT;
    }
    // From here on it is read by one call that waits.
    const timeval timeout{READ_TIMEOUT / 1000, 0};
    if (error == 0 && fcntl(handle, F_SETFL, 0) == 0 &&
        setsockopt(handle, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout) == 0) {
        NetPlace::SetServer(*address.ai_addr);
        return handle;
    }
    close(handle);
    return -1;
}

bool LobbyConnection::Open(const std::string& host, uint16_t port) {
    const int64_t deadline = Now() + CONNECT_TIMEOUT;
    addrinfo hints{};
    hints.ai_socktype = SOCK_STREAM;
    addrinfo* found = nullptr;
    if (getaddrinfo(host.c_str(), std::to_string(port).c_str(), &hints, &found) != 0)
        return false;
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> addresses(found, &freeaddrinfo);
    int handle = -1;
    for (const addrinfo* next = found; next && handle < 0 && IsCurrent(); next = next->ai_next)
        handle = TryConnect(*next, deadline);
    m_Filled = 0;
    std::lock_guard guard(m_SocketLock);
    m_Socket = handle;
    return handle >= 0;
}

void LobbyConnection::Interrupt() {
    std::lock_guard guard(m_SocketLock);
    if (m_Socket >= 0)
        shutdown(m_Socket, SHUT_RDWR);
}

void LobbyConnection::Close() {
    std::lock_guard guard(m_SocketLock);
    if (m_Socket >= 0)
        close(std::exchange(m_Socket, -1));
}

bool LobbyConnection::Read() {
    if (!m_IsReady()) {
        WaitFor(-1, 0, 10);
        return true;
    }
    const ssize_t count = recv(m_Socket, m_Bytes.data() + m_Filled, m_Bytes.size() - m_Filled, 0);
    if (count <= 0) // closed by the server, or broken
        return count < 0 && (errno == EINTR || errno == EAGAIN);
    m_Filled += static_cast<size_t>(count);
    return TakeFrames();
}

bool LobbyConnection::TakeFrames() {
    constexpr size_t HEADER_SIZE = LobbyFrame::HEADER_SIZE;
    size_t at = 0;
    size_t needed = HEADER_SIZE;
    while (m_Filled - at >= HEADER_SIZE) {
        const char* header = m_Bytes.data() + at;
        const std::optional<LobbyFrame> frame = LobbyFrame::ReadHeader(header);
        if (!frame) {
            at += HEADER_SIZE;
            continue;
        }
        const uint32_t length = frame->length;
        if (length > LobbyFrame::MOST_PAYLOAD) {
            LogUtil::ErrorLog("the lobby server sent a frame of {0} bytes", length);
            return false;
        }
        needed = HEADER_SIZE + length;
        if (m_Filled - at < needed)
            break;
        m_Receiver(frame->id, {header + HEADER_SIZE, length});
        at += needed;
        needed = HEADER_SIZE;
    }
    m_Filled -= at;
    std::memmove(m_Bytes.data(), m_Bytes.data() + at, m_Filled);
    if (m_Bytes.size() < needed)
        m_Bytes.resize(needed);
    return true;
}

bool LobbyConnection::Send(uint16_t id, std::string_view payload) {
    constexpr size_t HEADER_SIZE = LobbyFrame::HEADER_SIZE;
    char header[HEADER_SIZE];
    LobbyFrame{id, static_cast<uint32_t>(payload.size())}.WriteHeader(header);

    std::lock_guard guard(m_SocketLock);
    size_t sent = 0;
    while (m_Socket >= 0 && sent < HEADER_SIZE + payload.size()) {
        const size_t ofHeader = std::min(sent, HEADER_SIZE);
        iovec parts[] = {
            {header + ofHeader, HEADER_SIZE - ofHeader},
            {const_cast<char*>(payload.data()) + (sent - ofHeader), payload.size() - (sent - ofHeader)}};
        msghdr message{};
        message.msg_iov = parts;
        message.msg_iovlen = 2;
        const ssize_t count = sendmsg(m_Socket, &message, MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count >= 0) {
            sent += static_cast<size_t>(count);
        } else if (errno == EAGAIN) {
            pollfd wait{m_Socket, POLLOUT, 0};
            if (poll(&wait, 1, SEND_TIMEOUT) == 0)
                return false;
        } else if (errno != EINTR) {
            return false;
        }
    }
    return m_Socket >= 0;
}

} // namespace client
