/*
 * Talks to a BattleRooms server through real ENet connections on the local machine, with both ends
 * driven by the calling test. A Talker connects, shows its key and sends messages, while Until
 * serves the rooms and polls the client by turns. Heard sends a ping and goes on until its answer
 * is back; what came before it has then been sorted into counts, speech, turns and battle info. So
 * a test calls Heard before it looks at those. BattleRoomsFixture sets up ENet, opens three
 * battles and gathers their players' keys.
 */
#pragma once

#include "core/define/lockstep_cmd_type.h"
#include "local_server/battles/battle_rooms.h"
#include "protocol/security_helper.h"
#include "protocol/voice_packet.h"
#include "support/wait_until.h"

#include <gtest/gtest.h>
#include <unistd.h>

namespace client {

using namespace ClientBattleCSharpMessage;
using Kind = VoicePacket::Kind;

// A client without a game.
class Talker {
public:
    // Waits until the connection stands, then sends the key without waiting for an answer to it.
    // The host has one peer and one channel, and its bandwidth isn't limited.
    Talker(BattleRooms& rooms, uint32_t authKey)
        : m_Rooms(rooms), m_Host(enet_host_create(nullptr, 1, 1, 0, 0)) {
        ENetAddress address{};
        enet_address_set_host_ip(&address, "127.0.0.1");
        address.port = static_cast<uint16_t>(rooms.Port());
        m_Server = enet_host_connect(m_Host, &address, 1, 0);
        EXPECT_TRUE(Until([&] { return m_IsThere; }));
        ShowKey(authKey);
    }
    ~Talker() {
        // This sends its notice at once and waits for no reply, so the rooms learn of the loss
        // when they are next served. The peer is part of the host and has to be used before the
        // host is destroyed.
        enet_peer_disconnect_now(m_Server, 0);
        enet_host_destroy(m_Host);
    }

    void Send(const std::string& payload) {
        ENetPacket* packet = enet_packet_create(payload.data(), payload.size(), ENET_PACKET_FLAG_RELIABLE);
        // A packet that was accepted belongs to ENet. One that was refused, as after the line was
        // closed, is still ours and would leak.
        if (enet_peer_send(m_Server, 0, packet) != 0)
            enet_packet_destroy(packet);
        // Sends now instead of with the next poll, since a test may destroy the Talker or serve
        // only others before that.
        enet_host_flush(m_Host);
    }
    void ShowKey(uint32_t key) { Send(Msg_ShakeHands{{}, key}); }
    template <AMessage M>
    void Send(const M& message) {
        Send(Kestlow::Serialize::Encode(message, M::s_Info.id));
    }
    void Send(const VoicePacket& packet) { Send(packet.Write()); }
    void Command(LockstepCmdType type, int32_t parameter = 0) {
        Send(Msg_Client2Battle_SingleLockStepAction{{}, static_cast<int32_t>(type), {parameter}});
    }
    void SpeakToAll(bool isWanted) { Command(LockstepCmdType::SET_VOICE_PUBLIC_CHANNEL, isWanted); }
    void EnterBattle() {
        Send(Msg_Client2Battle_LoadingFinish());
        Send(Msg_Client2Battle_ClientEnter());
    }
    void Hear(int32_t member) {
        std::string members;
        VoicePacket::AddNumber(members, static_cast<uint32_t>(member));
        Send({Kind::HEAR, 0, 0, members});
    }
    // All that is on its way has come when the answer to a last question has.
    const std::vector<std::string>& Heard() {
        // The n-th call waits for the n-th answer, so an earlier one can't end it too soon. This
        // relies on reliable packets of one channel arriving in order. If the rooms close the line
        // no answer comes, so its loss ends the wait as well.
        Send(Msg_Ping{{}, ++m_PingCount});
        EXPECT_TRUE(Until([&] { return CountOf<Msg_Pong>() == m_PingCount || !m_IsThere; }));
        return m_Heard;
    }
    bool IsThere() const { return m_IsThere; }
    // That came last, if any.
    const Msg_Battle2Client_RequestBattleInfoResult& BattleInfo() const { return m_BattleInfo; }
    const std::vector<Msg_LockStepActions>& Turns() const { return m_Turns; } // that have come
    template <AMessage M>
    int32_t CountOf() const { // that have come
        // The id is cut to a char because Receive counts by the first byte of the payload.
        const auto count = m_Counts.find(static_cast<char>(M::s_Info.id));
        return count == m_Counts.end() ? 0 : count->second;
    }

private:
    // Runs both ends until isTrue holds and returns what WaitUntil says. The first 100 rounds go
    // without a pause, which is quick on a local line; later ones sleep 100 microseconds each.
    template <typename F>
    bool Until(F isTrue) {
        int32_t tries = 0;
        return WaitUntil(isTrue, [&] {
            m_Rooms.Serve();
            for (ENetEvent event; enet_host_service(m_Host, &event, 0) > 0;) {
                m_IsThere = event.type != ENET_EVENT_TYPE_DISCONNECT;
                if (event.type != ENET_EVENT_TYPE_RECEIVE)
                    continue;
                // The view points into the packet, so Receive has to copy what it keeps before the
                // packet is destroyed.
                Receive({reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength});
                enet_packet_destroy(event.packet);
            }
            if (++tries > 100)
                usleep(100);
        });
    }
    // The payload must not be empty, as its first byte is the key for m_Counts. Voice packets are
    // counted like messages but never reach the decoder, and only SPEECH is written down, as "2:
    // hello" for member 2.
    void Receive(std::string_view payload) {
        if (const auto packet = VoicePacket::Read(payload); packet && packet->kind == Kind::SPEECH)
            m_Heard.push_back(std::to_string(packet->member) + ": " + std::string(packet->body));
        ++m_Counts[payload[0]];
        if (VoicePacket::Read(payload))
            return;
        int32_t id = 0;
        const AnyMessage message = Kestlow::Serialize::DecodeClientBattleCSharpMessage(payload, id);
        if (const auto* turns = message.As<Msg_Battle2Client_LockStepAction>())
            m_Turns.insert(m_Turns.end(), turns->Locksteps.begin(), turns->Locksteps.end());
        else if (const auto* info = message.As<Msg_Battle2Client_RequestBattleInfoResult>())
            m_BattleInfo = *info;
    }

    BattleRooms& m_Rooms;
    // Owned by the Talker; m_Server is a peer within it and ends with it.
    ENetHost* m_Host;
    ENetPeer* m_Server;
    bool m_IsThere = false;
    int32_t m_PingCount = 0;
    std::map<char, int32_t> m_Counts; // by the messages' ids
    std::vector<std::string> m_Heard;
    std::vector<Msg_LockStepActions> m_Turns;
    Msg_Battle2Client_RequestBattleInfoResult m_BattleInfo;
};

class BattleRoomsFixture : public testing::Test {
protected:
    // Two battles with two people each, and one with two teams of two.
    BattleRoomsFixture() {
        enet_initialize();
        Ombrevin::SecurityHelper::SetKey("abcdefghijklmnopqrstuvwxyz0123");
        for (int32_t room = 0; room < 3; ++room) {
            BattleRoom::Info info;
            info.rules.isTeamBattle = room == 2;
            info.turnTime = std::chrono::milliseconds(1);
            info.turnCount = 60;
            for (int32_t i = 1; i <= (info.rules.isTeamBattle ? 4 : 2); ++i) {
                CommonMessage::Msg_User& user = info.users.emplace_back();
                user.UserId = i;
                user.TeamType = info.rules.isTeamBattle ? (i - 1) / 2 : 0;
                // Gives 1 and 2 in the first battle, 11 and 12 in the second, 21 to 24 in the team
                // battle, so no guid is in two of them. User ids begin at 1 in each.
                user.Guid = static_cast<uint64_t>(10 * room + i);
            }
            // The keys are read from the opened room, as info was given none. They lie in order: 0
            // and 1 for the first battle, 2 and 3 for the second, 4 to 7 for the team battle.
            for (const CommonMessage::Msg_User& user : m_Rooms.Open(info).GetInfo().users)
                m_Keys.push_back(user.AuthKey);
        }
    }
    ~BattleRoomsFixture() override { enet_deinitialize(); }

    BattleRooms m_Rooms{"127.0.0.1"};
    std::vector<uint32_t> m_Keys;
};

} // namespace client
