#pragma once

#include "net/connection_thread.h"
#include "net/name_lookup.h"

#include <vector>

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

    static int BeginToConnect(const SocketAddress& address);
    int ConnectToAny(const std::vector<SocketAddress>& addresses, int64_t deadline) const; // -1 if to none
    bool TakeFrames();

    Receiver m_Receiver;
    ReadyTest m_IsReady;
    NameLookup m_Names;
    std::mutex m_SocketLock; // the main thread writes while this one reads; who closes takes it
    int m_Socket = -1;
    std::vector<char> m_Bytes; // received; a frame may come in pieces
    size_t m_Filled = 0;
};

} // namespace client
