/*
 * Keeps a TCP stream to the lobby server and cuts it into frames. Open tries the addresses of a
 * name, partly side by side, and makes the first that answers a blocking socket. Read then fetches
 * what has come and gives each complete frame to the receiver, while Send writes from another
 * thread. The lock keeps the socket from being closed during a Send or Interrupt; Read goes
 * without it, so Close must not run beside Read.
 */
#include "net/lobby/lobby_connection.h"

#include "core/log_util.h"
#include "net/http/net_place.h"
#include "protocol/lobby_frame.h"

#include <algorithm>
#include <cerrno>
#include <cstring>
#include <fcntl.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/uio.h>
#include <unistd.h>

namespace client {

LobbyConnection::LobbyConnection(Receiver receiver, ReadyTest isReady)
    : m_Receiver(std::move(receiver)), m_IsReady(std::move(isReady)), m_Bytes(FIRST_ROOM) {}

// Called here and not left to the base class: in its destructor this class's overrides and members
// would be gone already.
LobbyConnection::~LobbyConnection() {
    Quit();
}

// A socket that is connecting, or none.
int LobbyConnection::BeginToConnect(const SocketAddress& address) {
    // Doesn't block, so that several attempts can run at once; EINPROGRESS is then the usual
    // result.
    const int handle = socket(address.bytes.ss_family, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (handle < 0)
        return -1;
    // Small frames go out at once instead of waiting to be joined with later ones.
    const int isOn = 1;
    setsockopt(handle, IPPROTO_TCP, TCP_NODELAY, &isOn, sizeof isOn);
    if (connect(handle, &address.Get(), address.size) == 0 || errno == EINPROGRESS)
        return handle;
    close(handle);
    return -1;
}

// That a socket has become writable only says that the attempt is over; SO_ERROR says how it went.
static bool HasConnected(int handle) {
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(handle, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

// The next address is tried as soon as the last one fails, and beside it when that is silent: a dead one
// costs little, and a slow one keeps all the time there is.
int LobbyConnection::ConnectToAny(const std::vector<SocketAddress>& addresses, int64_t deadline) const {
    constexpr int64_t HEAD_START = 500;
    // The first entry is the wake signal, which ends the wait early. Attempts therefore start at
    // index 1, and a size of 1 means that none is running.
    std::vector<pollfd> waits{{Wake(), POLLIN, 0}}; // and those that are connecting
    auto next = addresses.begin();
    int connected = -1;
    for (int64_t nextStart = 0, now = Now(); connected < 0 && IsCurrent() && now < deadline; now = Now()) {
        if (next != addresses.end() && now >= nextStart) {
            if (const int handle = BeginToConnect(*next++); handle >= 0) {
                waits.push_back({handle, POLLOUT, 0});
                // Set only when an attempt is under way; an address that fails at once is followed
                // by the next without a pause. Three silent ones start at about 0, 500 and 1000
                // ms.
                nextStart = now + HEAD_START;
            }
            continue;
        }
        // Each failure makes the next address due immediately, so here none is left either.
        if (waits.size() == 1)
            break;
        // Lies after `now` in both cases, so the timeout can't be negative, which would make poll
        // wait without end.
        const int64_t end = next == addresses.end() ? deadline : std::min(nextStart, deadline);
        poll(waits.data(), waits.size(), static_cast<int>(end - now));
        // Runs backwards, so that erasing an entry doesn't shift those that are still to be looked
        // at.
        for (size_t i = waits.size() - 1; i > 0 && connected < 0; --i) {
            if (waits[i].revents == 0)
                continue;
            const int handle = waits[i].fd;
            waits.erase(waits.begin() + static_cast<ptrdiff_t>(i));
            if (HasConnected(handle)) {
                connected = handle;
            } else {
                close(handle);
                nextStart = 0;
            }
        }
    }
    // The winner was taken off the list, so this closes only the attempts that are left, also
    // after a timeout or an interruption.
    for (size_t i = 1; i < waits.size(); ++i)
        close(waits[i].fd);
    return connected;
}

bool LobbyConnection::Open(const std::string& host, uint16_t port) {
    const int64_t deadline = Now() + CONNECT_TIMEOUT;
    // The deadline was set before the lookup, so the time that takes is lost to connecting.
    const int handle = ConnectToAny(m_Names.Find(host, port, AF_UNSPEC, Wake(), CONNECT_TIMEOUT), deadline);
    if (handle < 0)
        return false;
    SocketAddress server;
    server.size = sizeof server.bytes;
    if (getpeername(handle, reinterpret_cast<sockaddr*>(&server.bytes), &server.size) == 0)
        NetPlace::SetServer(server.Get());
    // From here on it is read by one call that waits.
    const timeval timeout{READ_TIMEOUT / 1000, 0};
    // Clears the non-blocking flag. A recv that gets nothing within the timeout fails with EAGAIN,
    // which Read doesn't take for a loss.
    fcntl(handle, F_SETFL, 0);
    setsockopt(handle, SOL_SOCKET, SO_RCVTIMEO, &timeout, sizeof timeout);
    // Half a frame from the previous connection would otherwise be read as the beginning of this
    // stream.
    m_Filled = 0;
    std::lock_guard guard(m_SocketLock);
    m_Socket = handle;
    return true;
}

void LobbyConnection::Interrupt() {
    std::lock_guard guard(m_SocketLock);
    // Only shuts it down, which wakes a waiting recv. The number stays taken until Close, so the
    // reader can't hit upon another file that got the same one.
    if (m_Socket >= 0)
        shutdown(m_Socket, SHUT_RDWR);
}

void LobbyConnection::Close() {
    std::lock_guard guard(m_SocketLock);
    if (m_Socket >= 0)
        close(std::exchange(m_Socket, -1));
}

bool LobbyConnection::Read() {
    // Waits 10 ms at most, or less if woken, and reports the connection as intact.
    if (!m_IsReady()) {
        pollfd wake{Wake(), POLLIN, 0};
        poll(&wake, 1, 10);
        return true;
    }
    // There is room for at least one byte, since TakeFrames leaves less than the buffer holds.
    // With none, recv would return 0 and look like the server's goodbye.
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
        // What isn't a valid header is passed over by a header's length, and the search goes on
        // behind it.
        if (!frame) {
            at += HEADER_SIZE;
            continue;
        }
        const uint32_t length = frame->length;
        // Checked before the length sets the buffer's size, so the server can't make it grow
        // beyond the limit.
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
    // The incomplete rest moves to the front, possibly over itself, hence memmove. If 100 bytes
    // are there of a frame that needs 70000, the buffer then grows from 65536 to 70000.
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
        // `sent` counts header and payload as one stream. Once the header is out, its part is
        // empty and the second starts at sent - HEADER_SIZE.
        const size_t ofHeader = std::min(sent, HEADER_SIZE);
        iovec parts[] = {
            {header + ofHeader, HEADER_SIZE - ofHeader},
            {const_cast<char*>(payload.data()) + (sent - ofHeader), payload.size() - (sent - ofHeader)}};
        msghdr message{};
        message.msg_iov = parts;
        message.msg_iovlen = 2;
        // The socket itself blocks, so the flag asks for this call not to. A broken connection
        // gives an error instead of the signal SIGPIPE.
        const ssize_t count = sendmsg(m_Socket, &message, MSG_NOSIGNAL | MSG_DONTWAIT);
        if (count >= 0) {
            sent += static_cast<size_t>(count);
        } else if (errno == EAGAIN) {
            pollfd wait{m_Socket, POLLOUT, 0};
            // The limit holds for each wait, not for the whole frame. Giving up may leave half a
            // frame sent, after which the stream can't be continued.
            if (poll(&wait, 1, SEND_TIMEOUT) == 0)
                return false;
        } else if (errno != EINTR) {
            return false;
        }
    }
    return m_Socket >= 0;
}

} // namespace client
