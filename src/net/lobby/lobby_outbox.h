#pragma once

#include "protocol/serialize.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace client {

// What was sent to the lobby server and may not have arrived: a dead line takes it without a word. So a ping
// follows it, and the answer tells that the server has heard all before. Other pings find a dead line, too,
// before the player needs it. What must arrive is kept until then, and goes anew over the next connection, in
// the same order. Times are milliseconds of TimeUtility.
class LobbyOutbox {
public:
    struct Message {
        uint64_t player; // who is signed in: nobody else sends it for him. 0: a newcomer
        Kestlow::ClientLobbyCSharpMessageEnum id;
        std::string payload;
    };

    void Keep(Message message) {
        if (message.player == 0) { // he may have changed his mind about who he is
            m_Kept.clear();
            m_AskedCount = 0;
        }
        m_Kept.push_back(std::move(message));
        m_HasNews = true;
    }
    void OnSent() { m_HasNews = true; }

    bool IsAnswerDue() const { return m_HasNews || m_AskedAt; }
    bool IsPingDue() const { return m_HasNews && !m_AskedAt; }
    void OnPing(int64_t now) {
        if (m_AskedAt)
            return;
        m_AskedAt = now;
        m_AskedCount = m_Kept.size();
        m_HasNews = false;
    }
    void OnPong(int64_t sendPingTime) {
        if (m_AskedAt != sendPingTime)
            return;
        m_Kept.erase(m_Kept.begin(), m_Kept.begin() + static_cast<ptrdiff_t>(m_AskedCount));
        m_AskedAt.reset();
    }
    std::optional<int64_t> AskedAt() const { return m_AskedAt; } // none while no answer is due

    void OnConnected() {
        m_AskedAt.reset();
        m_HasNews = false;
    }
    // There he has gone on: what he chose here would undo what he has chosen since. What he said stays said.
    void OnOtherDevice() {
        std::erase_if(m_Kept, [](const Message& message) {
            return message.id != Kestlow::ClientLobbyCSharpMessageEnum::Msg_Client2Lobby_SendChatMsg;
        });
        m_AskedAt.reset();
    }
    // What the server, to which that player has just signed in, has yet to hear.
    const std::vector<Message>& OnSignedIn(uint64_t player) {
        std::erase_if(m_Kept, [&](const Message& message) { return message.player != player; });
        m_HasNews |= !m_Kept.empty();
        return m_Kept;
    }

private:
    std::vector<Message> m_Kept;
    size_t m_AskedCount = 0;          // of those: sent before the ping
    std::optional<int64_t> m_AskedAt; // when that went
    bool m_HasNews = false;           // since then
};

} // namespace client
