#pragma once

#include "local_server/connections/battle_port.h"

namespace client {

// A battle server that does what the test says, and nothing by itself.
class BattleServer : public BattlePort {
public:
    explicit BattleServer(const char* ip = "127.0.0.1", uint16_t port = 0) : BattlePort(ip, port) {
        m_OnConnect = [this](ENetPeer* peer, uint32_t applicationId) {
            m_Newest = peer;
            ++m_ConnectCount;
            m_ApplicationId = applicationId;
        };
        m_OnLoss = [this](ENetPeer* peer) {
            ++m_LossCount;
            if (peer == m_Newest)
                m_Newest = nullptr;
        };
    }

    ENetPeer* Newest() const { return m_Newest; } // client, if it is still there
    int32_t ConnectCount() const { return m_ConnectCount; }
    int32_t LossCount() const { return m_LossCount; }
    uint32_t ApplicationId() const { return m_ApplicationId; }

    using BattlePort::Take;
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

private:
    ENetPeer* m_Newest = nullptr;
    int32_t m_ConnectCount = 0;
    int32_t m_LossCount = 0;
    uint32_t m_ApplicationId = 0;
};

} // namespace client
