#pragma once

#include "local_server/connections/listener.h"
#include "protocol/lobby_frame.h"
#include "protocol/serialize.h"

#include <optional>

namespace client {

// The lobby's end of a connection, one client at a time. It does what the test says, and nothing by itself.
class LobbyServer {
public:
    ~LobbyServer() { Close(); }

    int32_t Port() const { return m_Listener.Port(); }

    // Takes the next client that waits, in place of the last one.
    bool Accept() {
        const int client = m_Listener.Accept(SOCK_NONBLOCK);
        if (client < 0)
            return false;
        Close();
        m_Client = client;
        return true;
    }
    void Close() {
        if (m_Client >= 0)
            close(std::exchange(m_Client, -1));
        m_Received.clear();
    }

    // Throws the client out without a farewell.
    void Reset() {
        const linger atOnce{1, 0};
        setsockopt(m_Client, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
        Close();
    }

    // Refuses all clients from now on.
    void Stop() {
        Close();
        AcceptNobodyElse();
    }
    void AcceptNobodyElse() { m_Listener.Close(); }

    void SendBytes(const std::string& bytes) {
        for (size_t sent = 0; sent < bytes.size();) {
            const ssize_t count = send(m_Client, bytes.data() + sent, bytes.size() - sent, MSG_NOSIGNAL);
            if (count > 0)
                sent += static_cast<size_t>(count);
            else if (errno != EAGAIN)
                return;
        }
    }
    template <AMessage M>
    void Send(const M& message) {
        SendBytes(LobbyFrame::Of(M::s_Info.id, Kestlow::Serialize::Encode(message, M::s_Info.id)));
    }

    // The payload of the oldest frame that has come whole, from any client.
    std::optional<std::string> TakePayload() {
        const size_t size = SizeOfFrame(0);
        if (size == 0)
            return std::nullopt;
        const std::string payload =
            m_Received.substr(LobbyFrame::HEADER_SIZE, size - LobbyFrame::HEADER_SIZE);
        m_Received.erase(0, size);
        return payload;
    }
    // Or the client takes its line for a dead one. What else has come stays.
    void AnswerPings() {
        using namespace ClientLobbyCSharpMessage;
        for (size_t at = 0; const size_t size = SizeOfFrame(at);) {
            int32_t id;
            const std::string_view payload = std::string_view(m_Received).substr(at, size);
            const AnyMessage message = Kestlow::Serialize::DecodeClientLobbyCSharpMessage(
                payload.substr(LobbyFrame::HEADER_SIZE), id);
            if (const auto* ping = message.As<Msg_Ping>()) {
                Send(Msg_Pong{{}, ping->SendPingTime, 0});
                m_Received.erase(at, size);
            } else {
                at += size;
            }
        }
    }
    // The next message if it is an M. Pings don't count unless they are asked for.
    template <AMessage M>
    std::optional<M> Take() {
        using ClientLobbyCSharpMessage::Msg_Ping;
        std::optional<std::string> payload = TakePayload();
        while (payload && payload->at(0) == Msg_Ping::s_Info.id && !std::is_same_v<M, Msg_Ping>)
            payload = TakePayload();
        if (!payload)
            return std::nullopt;
        int32_t id;
        const AnyMessage message = Kestlow::Serialize::DecodeClientLobbyCSharpMessage(*payload, id);
        if (!message.As<M>())
            throw std::runtime_error("the client sent message " + std::to_string(id) + " instead of " +
                                     std::string(M::s_Info.fullName));
        return *message.As<M>();
    }

private:
    // Of the one that begins there; 0 when it hasn't come whole.
    size_t SizeOfFrame(size_t at) {
        char bytes[4096];
        for (ssize_t count; (count = recv(m_Client, bytes, sizeof bytes, 0)) > 0;)
            m_Received.append(bytes, static_cast<size_t>(count));
        constexpr size_t HEADER = LobbyFrame::HEADER_SIZE;
        if (m_Received.size() < at + HEADER)
            return 0;
        const std::optional<LobbyFrame> frame = LobbyFrame::ReadHeader(m_Received.data() + at);
        if (!frame)
            throw std::runtime_error("the client sent a malformed header");
        return m_Received.size() < at + HEADER + frame->length ? 0 : HEADER + frame->length;
    }

    Listener m_Listener;
    int m_Client = -1;
    std::string m_Received;
};

} // namespace client
