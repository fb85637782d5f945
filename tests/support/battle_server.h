#pragma once

#include "protocol/serialize.h"

#include <deque>
#include <enet/enet.h>
#include <functional>
#include <optional>
#include <stdexcept>

namespace client {

// The battle server's end of its clients' connections. It does what its owner says, and nothing by itself.
class BattleServer {
public:
    struct Message {
        ENetPeer* from;
        std::string payload;
    };

    explicit BattleServer(const char* ip = "127.0.0.1", uint16_t port = 0) {
        constexpr size_t MOST_CLIENTS = 64;
        ENetAddress address{};
        enet_address_set_host_ip(&address, ip);
        address.port = port;
        enet_initialize();
        m_Host = enet_host_create(&address, MOST_CLIENTS, 1, 0, 0);
        if (!m_Host)
            throw std::runtime_error("the battle server can't listen at port " + std::to_string(port));
    }
    ~BattleServer() {
        enet_host_destroy(m_Host);
        enet_deinitialize();
    }
    BattleServer(const BattleServer&) = delete;

    int32_t Port() const { return m_Host->address.port; }
    int Socket() const { return m_Host->socket; } // readable when there is something to serve

    // To be called all the time, since the server has no thread.
    void Serve(uint32_t milliseconds = 0) {
        ENetEvent event;
        for (; enet_host_service(m_Host, &event, milliseconds) > 0; milliseconds = 0) {
            if (event.type == ENET_EVENT_TYPE_CONNECT) {
                m_Newest = event.peer;
                ++m_ConnectCount;
                m_ApplicationId = event.data;
            } else if (event.type == ENET_EVENT_TYPE_DISCONNECT) {
                ++m_LossCount;
                if (m_OnLoss)
                    m_OnLoss(event.peer);
                if (event.peer == m_Newest)
                    m_Newest = nullptr;
            } else if (event.type == ENET_EVENT_TYPE_RECEIVE) {
                m_Messages.push_back(
                    {event.peer,
                     {reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength}});
                enet_packet_destroy(event.packet);
            }
        }
    }
    ENetPeer* Newest() const { return m_Newest; } // client, if it is still there
    int32_t ConnectCount() const { return m_ConnectCount; }
    int32_t LossCount() const { return m_LossCount; }
    uint32_t ApplicationId() const { return m_ApplicationId; }

    void SendBytes(ENetPeer* to, const std::string& payload) {
        ENetPacket* packet = enet_packet_create(payload.data(), payload.size(), ENET_PACKET_FLAG_RELIABLE);
        if (enet_peer_send(to, 0, packet) != 0)
            enet_packet_destroy(packet);
        enet_host_flush(m_Host);
    }
    template <AMessage M>
    void Send(ENetPeer* to, const M& message) {
        SendBytes(to, Kestlow::Serialize::Encode(message, M::s_Info.id));
    }

    std::optional<Message> Take() {
        if (m_Messages.empty())
            return std::nullopt;
        Message message = std::move(m_Messages.front());
        m_Messages.pop_front();
        return message;
    }
    // The next message if it is an M. Pings don't count unless they are asked for.
    template <AMessage M>
    std::optional<M> Take() {
        using ClientBattleCSharpMessage::Msg_Ping;
        std::optional<Message> message = Take();
        while (message && message->payload.at(0) == Msg_Ping::s_Info.id && !std::is_same_v<M, Msg_Ping>)
            message = Take();
        if (!message)
            return std::nullopt;
        int32_t id;
        const AnyMessage read = Kestlow::Serialize::DecodeClientBattleCSharpMessage(message->payload, id);
        if (!read.As<M>())
            throw std::runtime_error("the client sent message " + std::to_string(id) + " instead of " +
                                     std::string(M::s_Info.fullName));
        return *read.As<M>();
    }

    std::function<void(ENetPeer*)> m_OnLoss; // before another client may get the same peer

private:
    ENetHost* m_Host;
    ENetPeer* m_Newest = nullptr;
    int32_t m_ConnectCount = 0;
    int32_t m_LossCount = 0;
    uint32_t m_ApplicationId = 0;
    std::deque<Message> m_Messages;
};

} // namespace client
