#pragma once

#include "net/connection_thread.h"

#include <vector>

struct addrinfo;

namespace client {

// The stream of frames to and from the lobby server (protocol/lobby_frame.h).
class LobbyConnection : public ConnectionThread {
public:
    // Takes a frame on the connection's thread. The payload is gone after the call.
    using Receiver = std::function<void(int32_t id, std::string_view payload)>;
    // Whether it can take more; while it can't, the server's data wait in the network.
    using ReadyTest = std::function<bool()>;

    LobbyConnection(Receiver receiver, ReadyTest isReady);
    ~LobbyConnection() override;

    // On the main thread. False when the connection is lost, also because the server takes nothing any more.
    bool Send(uint16_t id, std::string_view payload);

protected:
    void Interrupt() override;
    bool Open(const std::string& host, uint16_t port) override;
    bool Read() override;
    void Close() override;

private:
    static constexpr size_t FIRST_ROOM = 64 << 10;
    static constexpr int32_t SEND_TIMEOUT = 1000;

    int TryConnect(const addrinfo& address, int64_t deadline);
    bool WaitFor(int socket, short events,
                 int32_t timeout) const; // false when it takes too long, or is woken
    bool TakeFrames();

    Receiver m_Receiver;
    ReadyTest m_IsReady;
    std::mutex m_SocketLock; // the main thread writes while this one reads; who closes takes it
    int m_Socket = -1;
    std::vector<char> m_Bytes; // received; a frame may come in pieces
    size_t m_Filled = 0;
};

} // namespace client
