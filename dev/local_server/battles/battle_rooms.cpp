/*
 * Keeps all rooms behind one port and decides which of them a packet belongs to. A new line is a
 * stranger in m_Strangers until ShakeHands finds the room that knows its key; after that its
 * packets are offered to the rooms one by one until one knows the sender. Serve drives everything
 * in a fixed order: receive, answer, dismiss strangers, run the rooms, remove those that are over.
 * Whoever owns this learns through m_OnLeave and m_OnResult what has become of the players.
 */
#include "local_server/battles/battle_rooms.h"

#include "core/log_util.h"
#include "local_server/now.h"
#include "protocol/voice_packet.h"

#include <algorithm>

namespace client {

using namespace ClientBattleCSharpMessage;

// The largest that clients say is how the battle went for everybody.
static constexpr size_t MOST_PAYLOAD = 64 << 10;

BattleRooms::BattleRooms(const char* ip, uint16_t port) : m_Port(ip, port, MOST_PAYLOAD) {
    m_Port.m_OnConnect = [this](ENetPeer* peer, uint32_t) { m_Strangers[peer] = Now(); };
    m_Port.m_OnLoss = [this](ENetPeer* peer) {
        // Has to come before the rooms drop the peer, since they find a sender by it and would
        // ignore his last commands and results.
        AnswerAll(); // what he still said
        m_Strangers.erase(peer);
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
        // Before the new room exists, or he would leave that one too.
        Leave(user.Guid); // he can't be in two
        user.AuthKey = m_Random() | 1;
    }
    // A list never moves its rooms, which point into themselves, so the reference stays valid
    // until Serve erases the room.
    return m_Rooms.emplace_back(m_Port, std::move(info));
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
            // Before the callback, which thus finds him gone already. A second call no longer
            // finds him and tells nothing.
            room.Leave(guid);
            m_OnLeave(room, guid);
        }
}

void BattleRooms::NoteDeeds(uint64_t guid, const BattleResults::Deeds& deeds) {
    for (BattleRoom& room : m_Rooms)
        if (room.Find(guid))
            room.Results().NoteDeeds(guid, deeds);
}

void BattleRooms::OnDoubleExp(uint64_t guid) {
    for (BattleRoom& room : m_Rooms)
        room.OnDoubleExp(guid);
}

void BattleRooms::ChangeKey(uint64_t guid) {
    for (BattleRoom& room : m_Rooms)
        if (ENetPeer* former = room.ChangeKey(guid, m_Random() | 1))
            KeepWaiting(former);
}

// A player's former device has a line without turns until the lobby has told it why: refused at once, it
// would say that the battle is over.
void BattleRooms::KeepWaiting(ENetPeer* former) {
    constexpr std::chrono::seconds TELLING{10};
    // A time in the future lengthens the wait: with the 10 s of SendStrangersAway the line lasts
    // about 20 s from now.
    m_Strangers[former] = Now() + TELLING;
}

void BattleRooms::OnSignIn(uint64_t guid) {
    for (BattleRoom& room : m_Rooms)
        room.OnSignIn(guid);
}

std::vector<std::pair<uint64_t, uint64_t>> BattleRooms::TakeDifferent() {
    std::vector<std::pair<uint64_t, uint64_t>> all;
    for (BattleRoom& room : m_Rooms)
        std::ranges::copy(room.Results().TakeDifferent(), std::back_inserter(all));
    return all;
}

void BattleRooms::Serve() {
    m_Port.Serve();
    AnswerAll();
    SendStrangersAway();
    // After the answers, so that commands which have just come are in the turn that ends now.
    for (BattleRoom& room : m_Rooms)
        room.Run();
    for (auto room = m_Rooms.begin(); room != m_Rooms.end();) {
        if (!room->IsOver()) {
            ++room;
            continue;
        }
        // m_OnLeave gets the room, so this has to be done while it still exists. People gives a
        // copy, which Leave doesn't disturb.
        for (const uint64_t guid : room->People())
            Leave(guid); // they never came back
        room->SendAllAway();
        room = m_Rooms.erase(room);
    }
}

// Whoever has no key takes no other's place.
void BattleRooms::SendStrangersAway() {
    constexpr std::chrono::seconds PATIENCE{10};
    std::erase_if(m_Strangers, [&](const auto& stranger) {
        const bool isTooLong = Now() > stranger.second + PATIENCE;
        if (isTooLong)
            enet_peer_disconnect(stranger.first, 0);
        return isTooLong;
    });
}

// Whoever sends nonsense is thrown out.
void BattleRooms::AnswerAll() {
    while (const auto message = m_Port.Take()) {
        // Inside the loop, so that one client's bad message doesn't cost the others theirs.
        try {
            if (VoicePacket::Is(message->payload)) {
                for (BattleRoom& room : m_Rooms)
                    if (room.AnswerVoice(message->from, message->payload))
                        break;
                continue;
            }
            int32_t id = 0;
            Answer(message->from, Kestlow::Serialize::DecodeClientBattleCSharpMessage(message->payload, id));
        } catch (const std::exception& error) {
            LogUtil::WarningLog("A battle's client is let go: {0}", error.what());
            enet_peer_disconnect(message->from, 0);
        }
    }
}

// One key for each connection, or somebody would try all of them.
void BattleRooms::ShakeHands(ENetPeer* from, uint32_t authKey) {
    // Taking the entry out is what allows a single try: a second key on this line finds no entry
    // and gets no answer. The time it held tells Admit which of two lines is newer.
    const auto stranger = m_Strangers.extract(from);
    if (stranger.empty())
        return;
    const bool isAdmitted = std::ranges::any_of(
        m_Rooms, [&](BattleRoom& room) { return room.Admit(from, authKey, stranger.mapped()); });
    // Comes before the reply: a device whose key was replaced hears neither yes nor no, and is a
    // stranger again for a while.
    if (std::ranges::any_of(m_Rooms, [&](const BattleRoom& room) { return room.IsFormerKey(authKey); }))
        return KeepWaiting(from);
    m_Port.Send(from, Msg_ShakeHandsRet{{}, isAdmitted ? 0 : 1});
    if (!isAdmitted)
        m_Port.LetGo(from);
}

void BattleRooms::Answer(ENetPeer* from, const AnyMessage& message) {
    if (const auto* ping = message.As<Msg_Ping>()) {
        m_Port.Send(from, Msg_Pong{{}, ping->SendPingTime, 0});
    } else if (const auto* hello = message.As<Msg_ShakeHands>()) {
        ShakeHands(from, hello->AuthKey);
    } else {
        for (BattleRoom& room : m_Rooms) {
            if (!room.Answer(from, message))
                continue;
            // Right after the answer, as a report in this message may have completed the sender's
            // result. Taking the list empties it, so each result is told once.
            for (const uint64_t guid : room.TakeDecided())
                m_OnResult(room, guid);
            return;
        }
    }
}

} // namespace client
