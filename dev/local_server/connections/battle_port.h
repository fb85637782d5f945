#pragma once

#include "protocol/battle_line.h"
#include "protocol/serialize.h"

#include <deque>
#include <functional>
#include <optional>
#include <stdexcept>

namespace client {

// The battle server's end of its clients' connections, over reliable UDP. Nothing happens by itself: whoever
// owns it takes the messages and sends the answers.
class BattlePort {
public:
    struct Message {
        ENetPeer* from;
        std::string payload;
    };

    // Port 0: any that is free. `mostPayload` is what a client may send at once.
    explicit BattlePort(const char* ip = "127.0.0.1", uint16_t port = 0, size_t mostPayload = 4 << 20) {
        constexpr size_t MOST_CLIENTS = 256, MOST_OF_ONE_ADDRESS = 64;
        ENetAddress address{};
        enet_address_set_host_ip(&address, ip);
        address.port = port;
        enet_initialize();
        m_Host = enet_host_create(&address, MOST_CLIENTS, 1, 0, 0);
        if (!m_Host)
            throw std::runtime_error("the battle server can't listen at port " + std::to_string(port));
        m_Host->duplicatePeers = MOST_OF_ONE_ADDRESS;
        m_Host->maximumPacketSize = mostPayload;
        m_Host->maximumWaitingData = 4 * mostPayload;
    }
    ~BattlePort() {
        enet_host_destroy(m_Host);
        enet_deinitialize();
    }
    BattlePort(const BattlePort&) = delete;

    int32_t Port() const { return m_Host->address.port; }
    int Socket() const { return m_Host->socket; } // readable when there is something to serve

    // To be called all the time, since the port has no thread.
    void Serve(uint32_t milliseconds = 0) {
        constexpr size_t MOST_WAITING = 4096; // messages; a flood of them holds up nobody
        SetLineTime();
        ENetEvent event;
        for (; m_Messages.size() < MOST_WAITING && enet_host_service(m_Host, &event, milliseconds) > 0;
             milliseconds = 0) {
            if (event.type == ENET_EVENT_TYPE_CONNECT) {
                m_OnConnect(event.peer, event.data);
            } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
                m_OnLoss(event.peer);
            } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
                m_Messages.push_back(
                    {event.peer,
                     {reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength}});
                enet_packet_destroy(event.packet);
            }
        }
    }
    std::optional<Message> Take() { // the oldest
        if (m_Messages.empty())
            return std::nullopt;
        Message message = std::move(m_Messages.front());
        m_Messages.pop_front();
        return message;
    }

    void SendBytes(ENetPeer* to, const std::string& payload, uint32_t flags = ENET_PACKET_FLAG_RELIABLE) {
        ENetPacket* packet = enet_packet_create(payload.data(), payload.size(), flags);
        if (enet_peer_send(to, 0, packet) != 0)
            enet_packet_destroy(packet);
        SetLineTime();
        enet_host_flush(m_Host);
    }
    template <AMessage M>
    void Send(ENetPeer* to, const M& message) {
        SendBytes(to, Kestlow::Serialize::Encode(message, M::s_Info.id));
    }

    // Once he has all that was sent.
    void LetGo(ENetPeer* peer) { enet_peer_disconnect_later(peer, 0); }

    // The library would drop some of what isn't reliable as soon as a connection's delay varies, on both
    // sides.
    void LetVoicesPass(ENetPeer* peer) {
        enet_peer_throttle_configure(peer, ENET_PEER_PACKET_THROTTLE_INTERVAL,
                                     ENET_PEER_PACKET_THROTTLE_SCALE, 0);
    }

    std::function<void(ENetPeer*, uint32_t applicationId)> m_OnConnect = [](ENetPeer*, uint32_t) {};
    std::function<void(ENetPeer*)> m_OnLoss = [](ENetPeer*) {}; // before another client may get the same peer

private:
    ENetHost* m_Host;
    std::deque<Message> m_Messages;
};

} // namespace client
