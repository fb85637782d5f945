#include "local_server/battles/battle_rooms.h"

#include <cstdio>

namespace client {

using namespace ClientBattleCSharpMessage;

BattleRooms::BattleRooms(const char* ip, uint16_t port) : m_Server(ip, port) {
    m_Server.m_OnLoss = [this](ENetPeer* peer) {
        AnswerAll(); // what he still said
        for (BattleRoom& room : m_Rooms)
            room.OnLoss(peer);
    };
}

const BattleRoom& BattleRooms::Open(BattleRoom::Info info) {
    info.roomId = ++m_LastRoomId;
    info.seed = static_cast<int32_t>(m_Random() & INT32_MAX);
    for (CommonMessage::Msg_User& user : info.users) {
        if (user.IsAI)
            continue;
        Leave(user.Guid); // he can't be in two
        user.AuthKey = m_Random() | 1;
    }
    return m_Rooms.emplace_back(m_Server, std::move(info));
}

const BattleRoom* BattleRooms::Of(uint64_t guid) const {
    for (const BattleRoom& room : m_Rooms)
        if (room.Find(guid))
            return &room;
    return nullptr;
}

void BattleRooms::Leave(uint64_t guid) {
    for (BattleRoom& room : m_Rooms)
        if (room.Find(guid)) {
            room.Leave(guid);
            m_OnLeave(room, guid);
        }
}

void BattleRooms::NoteDeeds(uint64_t guid, int32_t tribes, int32_t warriors) {
    for (BattleRoom& room : m_Rooms)
        room.NoteDeeds(guid, tribes, warriors);
}

void BattleRooms::Serve() {
    m_Server.Serve();
    AnswerAll();
    for (BattleRoom& room : m_Rooms)
        room.Run();
    for (const BattleRoom& room : m_Rooms)
        if (room.IsDeserted())
            for (const uint64_t guid : room.People())
                Leave(guid); // they never came back
    m_Rooms.remove_if([](const BattleRoom& room) { return room.IsDeserted(); });
}

// Whoever sends nonsense is thrown out.
void BattleRooms::AnswerAll() {
    while (const auto message = m_Server.Take()) {
        try {
            int32_t id = 0;
            Answer(message->from, Kestlow::Serialize::DecodeClientBattleCSharpMessage(message->payload, id));
        } catch (const std::exception& error) {
            std::fprintf(stderr, "a battle's client sends what can't be read: %s\n", error.what());
            enet_peer_disconnect(message->from, 0);
        }
    }
}

void BattleRooms::Answer(ENetPeer* from, const AnyMessage& message) {
    if (const auto* ping = message.As<Msg_Ping>()) {
        m_Server.Send(from, Msg_Pong{{}, ping->SendPingTime, 0});
    } else if (const auto* hello = message.As<Msg_ShakeHands>()) {
        bool isAdmitted = false;
        for (BattleRoom& room : m_Rooms) {
            room.OnLoss(from);
            isAdmitted = isAdmitted || room.Admit(from, hello->AuthKey);
        }
        m_Server.Send(from, Msg_ShakeHandsRet{{}, isAdmitted ? 0 : 1});
    } else {
        for (BattleRoom& room : m_Rooms)
            if (room.Answer(from, message))
                return;
    }
}

} // namespace client
