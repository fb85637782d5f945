#include "local_server/battles/battle_rooms.h"

#include "protocol/security_helper.h"
#include "protocol/voice_packet.h"
#include "support/fake_clock.h"

#include <gtest/gtest.h>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;
using Kind = VoicePacket::Kind;

// A client that only talks.
class Talker {
public:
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
        enet_peer_disconnect_now(m_Server, 0);
        enet_host_destroy(m_Host);
    }

    void Send(const std::string& payload) {
        ENetPacket* packet = enet_packet_create(payload.data(), payload.size(), ENET_PACKET_FLAG_RELIABLE);
        if (enet_peer_send(m_Server, 0, packet) != 0)
            enet_packet_destroy(packet);
        enet_host_flush(m_Host);
    }
    void ShowKey(uint32_t key) {
        Send(Kestlow::Serialize::Encode(Msg_ShakeHands{{}, key}, Msg_ShakeHands::s_Info.id));
    }
    void Send(const VoicePacket& packet) { Send(packet.Write()); }
    void SpeakToAll(bool isWanted) {
        constexpr int32_t SET_VOICE_PUBLIC_CHANNEL = 13;
        Send(Kestlow::Serialize::Encode(
            Msg_Client2Battle_SingleLockStepAction{{}, SET_VOICE_PUBLIC_CHANNEL, {isWanted}},
            Msg_Client2Battle_SingleLockStepAction::s_Info.id));
    }
    void Hear(int32_t member) {
        std::string members;
        VoicePacket::AddNumber(members, static_cast<uint32_t>(member));
        Send({Kind::HEAR, 0, 0, members});
    }
    // All that is on its way has come when the answer to a last question has.
    const std::vector<std::string>& Heard() {
        Send(Kestlow::Serialize::Encode(Msg_Ping{{}, ++m_PingCount}, Msg_Ping::s_Info.id));
        EXPECT_TRUE(Until([&] { return m_PongCount == m_PingCount || !m_IsThere; }));
        return m_Heard;
    }
    bool IsThere() const { return m_IsThere; }
    int32_t AnswerCount() const { return m_AnswerCount; } // to keys
    int32_t NoticeCount() const { return m_NoticeCount; } // of people who left the room

private:
    template <typename F>
    bool Until(F isTrue) {
        for (int32_t i = 0; i < 50000 && !isTrue(); ++i) {
            m_Rooms.Serve();
            for (ENetEvent event; enet_host_service(m_Host, &event, 0) > 0;) {
                m_IsThere = event.type != ENET_EVENT_TYPE_DISCONNECT;
                if (event.type != ENET_EVENT_TYPE_RECEIVE)
                    continue;
                Receive({reinterpret_cast<const char*>(event.packet->data), event.packet->dataLength});
                enet_packet_destroy(event.packet);
            }
            if (i > 100)
                usleep(100);
        }
        return isTrue();
    }
    void Receive(std::string_view payload) {
        if (const auto packet = VoicePacket::Read(payload); packet && packet->kind == Kind::SPEECH)
            m_Heard.push_back(std::to_string(packet->member) + ": " + std::string(packet->body));
        m_PongCount += payload[0] == Msg_Pong::s_Info.id;
        m_AnswerCount += payload[0] == Msg_ShakeHandsRet::s_Info.id;
        m_NoticeCount += payload[0] == Msg_Battle2Client_QuitVoiceRoomNotify::s_Info.id;
    }

    BattleRooms& m_Rooms;
    ENetHost* m_Host;
    ENetPeer* m_Server;
    bool m_IsThere = false;
    int64_t m_PingCount = 0, m_PongCount = 0;
    int32_t m_AnswerCount = 0, m_NoticeCount = 0;
    std::vector<std::string> m_Heard;
};

class BattleVoicesTest : public testing::Test {
protected:
    // Two battles with two people each, and one with two teams of two.
    BattleVoicesTest() {
        enet_initialize();
        Ombrevin::SecurityHelper::SetKey("abcdefghijklmnopqrstuvwxyz0123");
        for (int32_t room = 0; room < 3; ++room) {
            BattleRoom::Info info;
            info.isTeamBattle = room == 2;
            for (int32_t i = 1; i <= (info.isTeamBattle ? 4 : 2); ++i) {
                CommonMessage::Msg_User& user = info.users.emplace_back();
                user.UserId = i;
                user.TeamType = info.isTeamBattle ? (i - 1) / 2 : 0;
                user.Guid = static_cast<uint64_t>(10 * room + i);
            }
            for (const CommonMessage::Msg_User& user : m_Rooms.Open(info).GetInfo().users)
                m_Keys.push_back(user.AuthKey);
        }
    }
    ~BattleVoicesTest() override { enet_deinitialize(); }

    BattleRooms m_Rooms{"127.0.0.1"};
    std::vector<uint32_t> m_Keys;
};

using Words = std::vector<std::string>;

TEST_F(BattleVoicesTest, OnlyWhoWantsToHearSomebodyOfHisBattleDoes) {
    Talker oak(m_Rooms, m_Keys[0]), ash(m_Rooms, m_Keys[1]), elm(m_Rooms, m_Keys[2]), stranger(m_Rooms, 1);
    for (Talker* each : {&oak, &ash, &elm, &stranger}) {
        each->SpeakToAll(true);
        each->Send({Kind::ENTER});
        each->Hear(1);
        each->Heard();
    }
    const auto say = [](Talker& who, const char* what) {
        who.Send({Kind::SPEECH, 2, 0, what}); // in another's name
        who.Heard();
    };
    say(oak, "hello");
    say(stranger, "money");
    EXPECT_EQ(ash.Heard(), Words{"1: hello"});
    EXPECT_EQ(oak.Heard(), Words{}); // himself
    EXPECT_EQ(elm.Heard(), Words{});
    EXPECT_EQ(stranger.Heard(), Words{});

    ash.Hear(2); // has walked away
    ash.Heard();
    say(oak, "where are you");
    ash.Hear(1);
    ash.Heard();
    say(oak, "there");
    oak.Send({Kind::LEAVE});
    say(oak, "anybody");
    EXPECT_EQ(ash.Heard(), (Words{"1: hello", "1: there"}));
}

TEST_F(BattleVoicesTest, NobodyTriesOneKeyAfterTheOther) {
    Talker oak(m_Rooms, m_Keys[0]), thief(m_Rooms, m_Keys[0] + 1);
    for (const uint32_t key : m_Keys)
        thief.ShowKey(key);
    thief.Heard();
    EXPECT_EQ(thief.AnswerCount(), 1);
    EXPECT_FALSE(thief.IsThere());
    oak.ShowKey(m_Keys[1]); // nor does who had the right one
    oak.Heard();
    EXPECT_EQ(oak.AnswerCount(), 1);
    EXPECT_TRUE(oak.IsThere());
}

TEST_F(BattleVoicesTest, WhoSpeaksToHisTeamIsHeardByNobodyElse) {
    Talker oak(m_Rooms, m_Keys[4]), ash(m_Rooms, m_Keys[5]), foe(m_Rooms, m_Keys[6]);
    for (Talker* each : {&oak, &ash, &foe}) {
        each->Send({Kind::ENTER});
        each->Hear(1);
        each->Heard();
    }
    for (const bool isPublic : {false, true, false}) {
        oak.SpeakToAll(isPublic);
        oak.Send({Kind::SPEECH, 0, 0, isPublic ? "all" : "us"});
        oak.Heard();
    }
    EXPECT_EQ(ash.Heard(), (Words{"1: us", "1: all", "1: us"}));
    EXPECT_EQ(foe.Heard(), Words{"1: all"});
}

TEST_F(BattleVoicesTest, NobodyShoutsTheOthersDown) {
    const FakeClock clock;
    Talker oak(m_Rooms, m_Keys[0]), ash(m_Rooms, m_Keys[1]);
    for (Talker* each : {&oak, &ash}) {
        each->SpeakToAll(true);
        each->Send({Kind::ENTER});
        each->Hear(1);
        each->Heard();
    }
    for (uint32_t i = 0; i < 200; ++i) { // 4 seconds of speech at once, each time as if he were new
        oak.Send({Kind::LEAVE});
        oak.Send({Kind::ENTER});
        oak.Send({Kind::SPEECH, 0, i, "a"});
    }
    oak.Heard();
    EXPECT_EQ(ash.Heard().size(), 14u); // half of the 29 that he had left
    EXPECT_EQ(ash.NoticeCount(), 16);
    EXPECT_TRUE(oak.IsThere());
    oak.Send({Kind::SPEECH, 0, 0, std::string(1000, 'a')});
    oak.Heard();
    EXPECT_FALSE(oak.IsThere());
}

} // namespace
} // namespace client
