/*
 * Speaks ENet with one server through a host that has a single peer and a single channel. Open
 * looks up the name, starts the handshake and calls Service until the peer is connected; Read then
 * calls Service for each round of incoming messages. Send may come from another thread, so library
 * calls on the host and its peer are made under m_HostLock.
 */
#include "net/room/battle_connection.h"

#include "protocol/battle_line.h"

#include <netinet/in.h>
#include <poll.h>
#include <stdexcept>

namespace client {

uint32_t BattleConnection::ApplicationId() {
    static char s_Name[] = "BattleServer";
    // The checksum covers the twelve letters without the closing zero. Both ends must hash the
    // same bytes, or the numbers differ.
    const ENetBuffer buffer{s_Name, sizeof s_Name - 1};
    return enet_crc32(&buffer, 1);
}

BattleConnection::BattleConnection(Receiver receiver) : m_Receiver(std::move(receiver)) {
    if (enet_initialize() != 0)
        throw std::runtime_error("the network library doesn't start");
}

BattleConnection::~BattleConnection() {
    // Comes first, while the members and overrides of this class still exist and the library still
    // runs.
    Quit();
    enet_deinitialize();
}

// The library knows IPv4 only. A name that fails at once may be known in a moment, as when the device changes
// its network: it has as much time as a server that is silent.
bool BattleConnection::FindServer(const std::string& host, uint16_t port, int64_t deadline) {
    constexpr int32_t PAUSE = 1000;
    for (int64_t now; (now = Now()) < deadline && IsCurrent();) {
        const std::vector<SocketAddress> found =
            m_Names.Find(host, port, AF_INET, Wake(), static_cast<int32_t>(deadline - now));
        if (!found.empty()) {
            // Failures walk through the list and around: with three addresses, counts 0, 1, 2 and
            // 3 pick the first, second, third and first again.
            const SocketAddress& address = found[m_FailureCount % found.size()];
            m_Server = reinterpret_cast<const sockaddr_in&>(address.bytes).sin_addr.s_addr;
            return true;
        }
        // Keeps a lookup that fails at once from spinning, yet ends early when something is
        // readable on Wake().
        pollfd wake{Wake(), POLLIN, 0};
        poll(&wake, 1, PAUSE);
    }
    return false;
}

bool BattleConnection::Begin(uint16_t port) {
    // Some phone networks and tunnels lose longer packets without a word. Both ends keep to what is proposed.
    constexpr enet_uint32 LONGEST_PACKET = 1200;
    const ENetAddress address{m_Server, port};
    std::lock_guard guard(m_HostLock);
    SetLineTime();
    m_EnetHost = enet_host_create(nullptr, 1, 1, 0, 0);
    if (!m_EnetHost)
        return false;
    // Must precede the connect, whose request carries the peer's value. The peer took its own from
    // the host at creation, so both are set.
    m_EnetHost->mtu = m_EnetHost->peers->mtu = LONGEST_PACKET;
    m_EnetHost->maximumPacketSize = MOST_PAYLOAD;
    m_EnetHost->maximumWaitingData = 2 * MOST_PAYLOAD;
    m_Peer = enet_host_connect(m_EnetHost, &address, 1, ApplicationId());
    if (m_Peer)
        m_State = State::CONNECTING;
    return m_Peer != nullptr;
}

bool BattleConnection::Open(const std::string& host, uint16_t port) {
    // One deadline for lookup and handshake: what the name takes is missing for the server.
    const int64_t deadline = Now() + CONNECT_TIMEOUT;
    if (!FindServer(host, port, deadline) || !Begin(port))
        return false;
    while (m_State == State::CONNECTING && IsCurrent() && Now() < deadline)
        Service();
    // Reached only when an address was really tried, so a failed lookup doesn't skip one.
    if (m_State != State::OPEN)
        ++m_FailureCount;
    return m_State == State::OPEN;
}

bool BattleConnection::Read() {
    Service();
    return m_State == State::OPEN;
}

void BattleConnection::Service() {
    pollfd waits[] = {{m_EnetHost->socket, POLLIN, 0}, {Wake(), POLLIN, 0}};
    // Goes on after 15 ms even if nothing came, since the library resends and notices silence only
    // when it is called.
    poll(waits, 2, SERVICE_INTERVAL);
    while (IsCurrent()) {
        ENetEvent event;
        {
            // Released before the receiver runs, so that it may call Send, which takes the same
            // lock.
            std::lock_guard guard(m_HostLock);
            SetLineTime();
            const int result = enet_host_service(m_EnetHost, &event, 0);
            if (std::exchange(m_EnetHost->totalReceivedPackets, 0) > 0)
                m_HasSignOfLife = true;
            if (result == 0)
                return;
            // Leads to the pause below, without which a failing socket could keep this thread
            // spinning.
            if (result < 0)
                break;
            if (event.type == ENET_EVENT_TYPE_CONNECT)
                m_State = State::OPEN;
            if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
                m_State = State::CLOSED;
                m_Peer = nullptr;
                return;
            }
        }
        if (event.type == ENET_EVENT_TYPE_RECEIVE) {
            m_Receiver({reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength});
            enet_packet_destroy(event.packet);
        }
    }
    // Without a network the system refuses datagrams. They are lost like others: the library sends them
    // again, and tells when the server has been silent for too long.
    poll(waits + 1, 1, SERVICE_INTERVAL);
}

void BattleConnection::Close() {
    std::lock_guard guard(m_HostLock);
    m_State = State::CLOSED;
    // Sends the notice without waiting for a reply. The host goes last, since the peer lives in
    // its memory.
    if (m_Peer)
        enet_peer_disconnect_now(m_Peer, 0);
    m_Peer = nullptr;
    if (m_EnetHost)
        enet_host_destroy(m_EnetHost);
    m_EnetHost = nullptr;
}

bool BattleConnection::Send(std::string_view payload, Delivery delivery) {
    std::lock_guard guard(m_HostLock);
    if (m_State != State::OPEN)
        return false;
    const enet_uint32 flags = delivery == Delivery::RELIABLE_ORDERED ? ENET_PACKET_FLAG_RELIABLE
                              : delivery == Delivery::UNORDERED      ? ENET_PACKET_FLAG_UNSEQUENCED
                                                                     : 0;
    ENetPacket* packet = enet_packet_create(payload.data(), payload.size(), flags);
    if (!packet)
        return false;
    // A packet that was queued belongs to the library; a refused one is still ours to destroy.
    if (enet_peer_send(m_Peer, 0, packet) != 0) {
        enet_packet_destroy(packet);
        return false;
    }
    SetLineTime();
    // Sends now instead of at the next Service.
    enet_host_flush(m_EnetHost);
    return true;
}

} // namespace client
