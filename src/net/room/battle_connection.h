#pragma once

#include "net/connection_thread.h"
#include "net/name_lookup.h"

typedef struct _ENetHost ENetHost;
typedef struct _ENetPeer ENetPeer;

namespace client {

// Reliable UDP to the battle server. What is longer than a datagram goes in fragments.
class BattleConnection : public ConnectionThread {
public:
    enum class Delivery {
        RELIABLE_ORDERED,
        UNRELIABLE, // lost ones stay lost, and one that is overtaken is dropped
        UNORDERED,  // lost ones stay lost, and none waits for another
    };
    // Takes a message on the connection's thread. It is gone after the call.
    using Receiver = std::function<void(std::string_view payload)>;

    static constexpr size_t MOST_PAYLOAD = 4 << 20;

    // Both sides name what they speak, so that a stranger's connection is refused.
    static uint32_t ApplicationId();

    explicit BattleConnection(Receiver receiver);
    ~BattleConnection() override;

    // On any thread; it never waits for the server. False when there is no connection.
    bool Send(std::string_view payload, Delivery delivery);

    // Whether anything has come since the last call, be it a piece of a message only.
    bool TakeSignOfLife() { return m_HasSignOfLife.exchange(false); }

protected:
    bool Open(const std::string& host, uint16_t port) override;
    bool Read() override;
    void Close() override;

private:
    static constexpr int32_t SERVICE_INTERVAL = 15; // between looks at what must be sent again

    enum class State { CLOSED, CONNECTING, OPEN };
    bool FindServer(const std::string& host, uint16_t port, int64_t deadline);
    bool Begin(uint16_t port);
    void Service(); // hands over what has come within that time

    Receiver m_Receiver;
    NameLookup m_Names;
    uint32_t m_Server = 0;     // its address, as the network writes it
    size_t m_FailureCount = 0; // after each the next of the name's addresses is tried
    std::mutex m_HostLock;     // the library's objects serve one thread at a time
    ENetHost* m_EnetHost = nullptr;
    ENetPeer* m_Peer = nullptr;
    State m_State = State::CLOSED; // guarded by it, too
    std::atomic<bool> m_HasSignOfLife{false};
};

} // namespace client
