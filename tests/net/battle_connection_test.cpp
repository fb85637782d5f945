/*
 * Runs the client's battle connection against a BattleServer in the same process and checks what
 * arrives, what the player is told and how often the client connects. The server works only while
 * a test calls Serve(), mostly through UntilServed, so a plain Until leaves it silent. Told()
 * hands out what the player was told since the last call, which is why tests empty it before the
 * part they check. The replaced sendmsg and gettimeofday let tests take the network away or move
 * the time of day.
 */
#include "config/rows/text_id.h"
#include "net/room/room_msg_sender.h"
#include "net/room/room_network_system.h"
#include "net_fixture.h"
#include "support/battle_server.h"

#include <sys/syscall.h>
#include <zlib.h>

namespace {
// Both outlive a single test, so whoever sets them has to set them back, or the tests after it run
// without a network or at a wrong time.
std::atomic<bool> s_IsNetworkGone{false};
std::atomic<int64_t> s_DayAhead{0}; // seconds
} // namespace

// In place of the system's own: without a network it refuses datagrams. This one loses long ones without a
// word, as some tunnels do.
extern "C" ssize_t sendmsg(int socket, const msghdr* message, int flags) {
    // Up to 1252 bytes pass. A longer datagram is reported as sent in full, so the sender can
    // learn of the loss only from a missing answer. Messages without an address are let through
    // whatever their length.
    constexpr size_t LONGEST = 1280 - 28;
    if (s_IsNetworkGone && message->msg_name) {
        errno = ENETUNREACH;
        return -1;
    }
    size_t size = 0;
    for (size_t i = 0; i < message->msg_iovlen; ++i)
        size += message->msg_iov[i].iov_len;
    if (size > LONGEST && message->msg_name)
        return static_cast<ssize_t>(size);
    // Goes straight to the kernel, as calling sendmsg here would end up in this function again.
    return syscall(SYS_sendmsg, socket, message, flags);
}

// The time of day, which goes on while a machine sleeps.
extern "C" int gettimeofday(timeval* time, void*) noexcept {
    timespec now{};
    // Reads the clock by another call, since gettimeofday is this very function. Callers of
    // clock_gettime itself do not see the shift.
    clock_gettime(CLOCK_REALTIME, &now);
    time->tv_sec = now.tv_sec + s_DayAhead;
    time->tv_usec = now.tv_nsec / 1000;
    return 0;
}

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

class BattleConnectionTest : public NetFixture {
protected:
    // The manager is shared by the tests, so each one starts by setting the kind of connection
    // whose reconnects are shown.
    BattleConnectionTest() { NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM); }

    RoomNetworkSystem& m_Room = RoomNetworkSystem::Instance();
    BattleServer m_Server;

    template <typename F>
    bool UntilServed(F isTrue) {
        // Server and test share a thread: without Serve() before each check, the client would wait
        // for answers that nobody sends.
        return Until([&] {
            m_Server.Serve();
            return isTrue();
        });
    }
    template <AMessage M>
    M Expect() {
        // If the message never comes, the test fails with its name and goes on with an empty one,
        // so callers can read fields without a check.
        std::optional<M> message;
        EXPECT_TRUE(UntilServed([&] { return (message = m_Server.Take<M>()).has_value(); }))
            << M::s_Info.fullName;
        return message.value_or(M());
    }
    void Connect() {
        m_Room.Start("127.0.0.1", m_Server.Port(), 9);
        AcceptClient();
    }
    // Plays the server's half of the handshake and is needed again after each reconnect. It
    // expects the key 9 that Connect() gave. The last Told() drops what was said on the way, so
    // that later checks start from nothing.
    void AcceptClient() {
        EXPECT_EQ(Expect<Msg_ShakeHands>().AuthKey, 9u);
        EXPECT_EQ(m_Server.ApplicationId(), BattleConnection::ApplicationId());
        m_Server.Send(m_Server.Newest(), Msg_ShakeHandsRet());
        EXPECT_TRUE(UntilServed([&] { return m_Room.CanSendMessage(); }));
        Told();
    }
};

TEST_F(BattleConnectionTest, AsksForWhatItsSceneNeeds) {
    m_IsOnLobbyScene = true;
    Connect();
    Expect<Msg_Client2Battle_RequestBattleInfo>();
    NetWorkManager::Instance().PauseBattleNetClient();
    // The scene is changed while the line is down, because it decides what the client asks for
    // once it is back: battle info in the lobby, the lockstep in the battle.
    m_IsOnLobbyScene = false;
    m_IsOnBattleScene = true;
    RoomMsgSender::SendPlayerCombatEliminated(3, true); // falls as the line is lost
    NetWorkManager::Instance().ResumeBattleNetClient();
    AcceptClient();
    Expect<Msg_Client2Battle_ReconnectLockstep>();
    Expect<Msg_Client2Battle_CombatEliminated>();
}

TEST_F(BattleConnectionTest, ManyAndLargeMessagesArriveInOrder) {
    Connect();
    // The frame numbers show the order: one message lost, doubled or overtaken makes the next
    // comparison fail.
    for (uint32_t i = 0; i < 300; ++i)
        RoomMsgSender::SendClientData(i, i % 100 ? 0 : 7);
    for (uint32_t i = 0; i < 300; ++i)
        ASSERT_EQ(Expect<Msg_Client2Battle_UserData>().FrameId, i);
    // Far longer than the 1252 bytes that one datagram may carry here, so it arrives only if it is
    // split and put together again, in both directions.
    const std::string text(100000, 'x');
    m_Room.SendMessage(Kestlow::ClientBattleLuaMessageEnum(1), text);
    EXPECT_EQ(Expect<Msg_Client2Battle_LuaMessage>().Msg, "\x01" + text);
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_LuaMessage{{}, 1, text});
    RoomMsgSender::SendClientData(300, 7);
    EXPECT_EQ(Expect<Msg_Client2Battle_UserData>().FrameId, 300u);
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_KickUser()); // comes after it
    EXPECT_TRUE(UntilServed([&] { return Told() == "box 1043 "; }));
}

std::string Zip(const std::string& bytes) {
    z_stream stream{};
    // Adding 16 to MAX_WBITS makes zlib write a gzip header and trailer instead of its own.
    deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, MAX_WBITS + 16, 8, Z_DEFAULT_STRATEGY);
    // deflateBound gives the most that the packed bytes can take, so a single deflate with
    // Z_FINISH is enough. The string is cut to the real length afterwards.
    std::string packed(deflateBound(&stream, bytes.size()), 0);
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
    stream.avail_in = static_cast<uInt>(bytes.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

TEST_F(BattleConnectionTest, PackedAndBrokenMessages) {
    Connect();
    // Four broken messages come first: an empty one, stray bytes, a body that is no gzip, and a
    // size that does not match the three bytes packed. The kick after them is understood only if
    // the client passed over them and kept the line.
    m_Server.SendBytes(m_Server.Newest(), "");
    m_Server.SendBytes(m_Server.Newest(), "\x17\xff\xff");
    m_Server.Send(m_Server.Newest(), Msg_Compress{{}, "no gzip", 5});
    m_Server.Send(m_Server.Newest(), Msg_Compress{{}, Zip("abc"), INT32_MAX});
    const std::string kick = Kestlow::Serialize::Encode(Msg_Battle2Client_KickUser(), 31);
    m_Server.Send(m_Server.Newest(), Msg_Compress{{}, Zip(kick), static_cast<int32_t>(kick.size())});
    std::string told;
    // Told() empties itself, so the text is kept here for the comparison below.
    EXPECT_TRUE(UntilServed([&] { return !(told = Told()).empty(); }));
    EXPECT_EQ(told, "box 1043 ");
    EXPECT_TRUE(UntilServed([&] { return m_Server.LossCount() == 1; }));
    m_OnOK();
    EXPECT_EQ(Told(), "lobby ");
}

// Also when the player had been told that the battle is lost, and mended his network in the settings.
TEST_F(BattleConnectionTest, WhoComesBackIsNotAskedToLeave) {
    Connect();
    m_IsOnBattleScene = true;
    NetWorkManager::Instance().PauseBattleNetClient();
    NetWorkManager::Instance().Insist(NetWorkType::TYPE_ROOM, TextId::BATTLE_LOST, {});
    EXPECT_EQ(Told(), "box 1043 ");
    NetWorkManager::Instance().ResumeBattleNetClient();
    AcceptClient();
    // Leaves the client time to react before the box is checked.
    Pass(50);
    EXPECT_FALSE(m_IsBoxShown);
}

TEST_F(BattleConnectionTest, ARefusedKeyEndsIt) {
    // Connects with a key, refuses it and returns what the player is told. The losses are counted
    // before the refusal is sent, so that the wait ends with this connection's loss and not an
    // earlier one.
    const auto refuse = [&] {
        m_Room.Start("127.0.0.1", m_Server.Port(), 8);
        Expect<Msg_ShakeHands>();
        Told();
        const int32_t losses = m_Server.LossCount();
        m_Server.Send(m_Server.Newest(), Msg_ShakeHandsRet{{}, 1});
        m_Server.LetGo(m_Server.Newest());
        EXPECT_TRUE(UntilServed([&] { return m_Server.LossCount() > losses; }));
        Pass(50);
        m_Server.Serve();
        return Told();
    };
    EXPECT_EQ(refuse(), "box 27801 "); // also where the battle is being loaded
    // Each step adds to the state left by the one before, so the order of these calls matters.
    m_IsOnBattleScene = true;
    EXPECT_EQ(refuse(), "box 1043 "); // he was in it
    NetWorkManager::Instance().OnPaid();
    EXPECT_EQ(refuse(), "box 1046 ");
    NetWorkManager::Instance().StayForResult();
    EXPECT_EQ(refuse(), "");
    // Four calls made four connections, so the client did not try again by itself after a refusal.
    EXPECT_EQ(m_Server.ConnectCount(), 4);
}

TEST_F(BattleConnectionTest, ComesBackAfterALossAndAfterSilence) {
    Connect();
    enet_peer_disconnect(m_Server.Newest(), 0);
    EXPECT_TRUE(UntilServed([&] { return m_Server.ConnectCount() == 2; }));
    AcceptClient();

    const int64_t sent = Expect<Msg_Ping>().SendPingTime;
    m_Server.Send(m_Server.Newest(), Msg_Pong{{}, sent, 0});
    // The clock moves on before the client reads the pong, so the way there and back takes
    // measurable time.
    m_Clock.ahead += 400;
    EXPECT_TRUE(UntilServed([&] { return m_Room.AverageRoundtripTime() > 0; }));
    // Nobody serves the server, so that nothing comes once all that was on its way is here.
    EXPECT_TRUE(Until([&] {
        // Each check lets another second pass for the client, so its time limit is reached without
        // really waiting for it.
        m_Clock.ahead += 1000;
        return !m_Room.IsConnected();
    }));
    AcceptClient();
    EXPECT_EQ(m_Server.ConnectCount(), 3);
}

TEST_F(BattleConnectionTest, NobodyHearsOfALossOverHisResult) {
    Connect();
    m_IsOnBattleScene = true;
    NetWorkManager::Instance().StayForResult();
    Told();
    NetWorkManager::Instance().PauseBattleNetClient(); // he puts the phone away
    NetWorkManager::Instance().ResumeBattleNetClient();
    Expect<Msg_ShakeHands>();
    EXPECT_EQ(Told(), "");
    enet_peer_disconnect(m_Server.Newest(), 0);
    // The pause was the first loss, this is the second.
    EXPECT_TRUE(UntilServed([&] { return m_Server.LossCount() == 2; }));
    Pass(50);
    EXPECT_EQ(Told(), "");
}

TEST_F(BattleConnectionTest, AMomentWithoutANetworkLosesNothing) {
    Connect();
    s_IsNetworkGone = true;
    RoomMsgSender::SendClientData(1, 7);
    // While this lasts, each datagram to an address is refused. The message has to be sent again
    // afterwards over the same connection, as the single connect shows.
    Pass(300);
    s_IsNetworkGone = false;
    EXPECT_EQ(Expect<Msg_Client2Battle_UserData>().FrameId, 1u);
    EXPECT_EQ(m_Server.ConnectCount(), 1);
    EXPECT_EQ(Told(), "");
}

TEST_F(BattleConnectionTest, AMachineThatSleptLosesNoLine) {
    Connect();
    s_IsNetworkGone = true;
    RoomMsgSender::SendClientData(1, 7); // is on its way
    // Jumps 20 minutes ahead while a message is still unanswered. The jump must not be taken for a
    // silent server.
    s_DayAhead = 1200;
    Pass(50);
    s_IsNetworkGone = false;
    EXPECT_EQ(Expect<Msg_Client2Battle_UserData>().FrameId, 1u);
    EXPECT_EQ(m_Server.ConnectCount(), 1);
    s_DayAhead = 0;
}

TEST_F(BattleConnectionTest, StepsIntoTheBattleAreToldAgainAfterALoss) {
    m_IsOnLobbyScene = true;
    Connect();
    Expect<Msg_Client2Battle_RequestBattleInfo>();
    m_IsOnLobbyScene = false;
    // Drops the line at once and returns the second half, which brings it back. What a test tells
    // in between falls into the gap.
    const auto lose = [&] {
        NetWorkManager::Instance().PauseBattleNetClient();
        return [&] {
            NetWorkManager::Instance().ResumeBattleNetClient();
            AcceptClient();
        };
    };
    auto comeBack = lose();
    RoomMsgSender::SendLoadingFinished();
    comeBack();
    Expect<Msg_Client2Battle_LoadingFinish>();
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
    // The client has to read this before the line is dropped again.
    Pass(50);
    // The returned half is not needed, as the comeBack from above does the same.
    lose();
    m_IsOnBattleScene = true;
    RoomMsgSender::SendClientEnter();
    comeBack();
    Expect<Msg_Client2Battle_ClientEnter>();
}

TEST_F(BattleConnectionTest, AMessageThatIsTooLongLeavesTheConnectionAlone) {
    Connect();
    // 5 << 20 is 5242880 bytes. The error is read right after sending, and the short message that
    // follows shows that the line still works.
    m_Room.SendMessage(Kestlow::ClientBattleLuaMessageEnum(1), std::string(5 << 20, 'x'));
    EXPECT_THAT(m_Errors.Take(), testing::HasSubstr("is too long"));
    EXPECT_TRUE(m_Room.IsConnected());
    RoomMsgSender::SendClientData(1, 7);
    Expect<Msg_Client2Battle_UserData>();
}

TEST_F(BattleConnectionTest, GivesUpAfterManyFailuresOfAShownBattle) {
    RoomReconnect reconnect(5);
    // Five tries are granted, each with a tip; the sixth is refused and brings up the box.
    for (int32_t i = 0; i < 5; ++i)
        EXPECT_TRUE(reconnect.UpdateReconnect());
    EXPECT_EQ(Told(), "tip tip tip tip tip ");
    EXPECT_FALSE(reconnect.UpdateReconnect());
    EXPECT_EQ(Told(), "box 1043 ");

    for (const NetWorkType shown : {NetWorkType::TYPE_LOBBY, NetWorkType::TYPE_ROOM}) {
        NetWorkManager::Instance().ChangeReconnectShowType(shown);
        if (shown == NetWorkType::TYPE_ROOM)
            NetWorkManager::Instance().StayForResult(); // over which nobody reads of the battle's server
        // Reset() starts the count anew. 20 tries are well beyond the limit of five, so neither
        // the limit nor the tips apply in these two cases.
        reconnect.Reset();
        for (int32_t i = 0; i < 20; ++i)
            EXPECT_TRUE(reconnect.UpdateReconnect());
        EXPECT_EQ(Told(), "");
    }

    m_IsOnLobbyScene = true; // and waits for it
    reconnect.Reset();
    // In the lobby the third try is already refused.
    for (const bool isTried : {true, true, false})
        EXPECT_EQ(reconnect.UpdateReconnect(), isTried);
    EXPECT_EQ(Told(), "box 1045 ");
}

} // namespace
} // namespace client
