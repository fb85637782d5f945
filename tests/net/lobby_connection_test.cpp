/*
 * Plays the lobby's server by hand against the real client: signing in, reading frames, losing the
 * line, falling silent, coming back and being refused. A test waits with Expect for what the
 * client sends, answers with m_Server.Send and moves m_Clock ahead to make a silence. Told gives
 * what the player has been shown since the last call and empties it, so a call whose result is
 * dropped clears the way for the next comparison. The helpers build on each other: Connect
 * includes AcceptClient, and SignIn and ComeAsNewcomer begin with Connect. The client is one
 * instance for the whole process, while each test has a server of its own.
 */
#include "config/settings/global_config.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "names.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/room/room_network_system.h"
#include "net_fixture.h"
#include "support/lobby_server.h"

#include <arpa/inet.h>

namespace client {
namespace {

using namespace ClientLobbyCSharpMessage;
using testing::HasSubstr;

// Holds both ends of the connection and the steps of a sign-in that the tests share. Its helpers
// leave the client at a known point, from which a test goes on with its own answers.
class LobbyConnectionTest : public NetFixture {
protected:
    LobbyNetworkSystem& m_Lobby = LobbyNetworkSystem::Instance();
    LobbyServer m_Server;

    template <AMessage M>
    M Expect() {
        std::optional<M> message;
        EXPECT_TRUE(Until([&] { return (message = m_Server.Take<M>()).has_value(); })) << M::s_Info.fullName;
        // If nothing came, the failure is already recorded, and the test goes on with an empty
        // message.
        return message.value_or(M());
    }
    // Until the server has accepted the client, and the client has asked to sign in.
    void Connect() {
        m_Lobby.Start("127.0.0.1", m_Server.Port());
        AcceptClient();
    }
    // Plays the server up to the point where the client waits for the answer to its login. It also
    // serves for a client that comes back by itself. A failed ASSERT_TRUE leaves just this method,
    // not the test that called it.
    void AcceptClient() {
        ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
        EXPECT_EQ(Expect<Msg_ShakeHands>().Version, "1.2");
        m_Server.Send(Msg_ShakeHandsRet());
        EXPECT_EQ(Expect<Msg_Client2Lobby_DirectLogin>().Account, "visitor");
    }
    void SignIn() {
        Connect();
        // The short way in leaves out the messages about the role, so the identity that these
        // would bring is set by hand. The config alone then completes the sign-in.
        m_Lobby.SetIdentity(77, 5);
        m_Server.Send(Msg_Lobby2Client_ResponseConfig());
        ASSERT_TRUE(Until([] { return UserAccountData::IsLogin(); }));
        Told();
    }
    // Who is asked who he is.
    void ComeAsNewcomer() {
        Connect();
        AskWhoHeIs();
        Told();
    }
    void AskWhoHeIs() {
        // The list of roles is empty, so the client takes the player for a newcomer and asks for
        // names to offer him.
        m_Server.Send(Msg_Lobby2Client_RequestLoginResult{{}, 0, 0, "visitor", {}});
        Expect<Msg_Client2Lobby_RequestProvidedNickNames>();
        m_Server.Send(Msg_Lobby2Client_ResponseProvidedNickNames());
        EXPECT_TRUE(Until([&] { return m_Lobby.IsSignedIn(); }));
    }
    static void SayWhoHeIs(const char* name) { LobbyMsgSender::SendCreateUser(name, true, 1, 1, "", ""); }
    // Until that is heard, be it late.
    void AnswerPing() {
        // The pong gives back the time from the ping. The notice goes over the same line after it,
        // so once that is heard the pong has been dealt with, too.
        m_Server.Send(Msg_Pong{{}, Expect<Msg_Ping>().SendPingTime, 0});
        m_Server.Send(Notice("after the answer"));
        EXPECT_TRUE(HearsNotice("after the answer"));
    }
    // Nobody answers what he has asked since the server's last word.
    void FallSilent() {
        // The order matters. First the client hears a last word, then it sends a request and a
        // ping that stay unanswered. After 6000 ms more it takes the line for dead and looks for
        // another one.
        AnswerPing();
        LobbyMsgSender::SendRequestGetLoginAward();
        Expect<Msg_Client2Lobby_RequestGetLoginAward>();
        Expect<Msg_Ping>();
        m_Clock.ahead += 6000;
    }
    bool HearsNotice(const std::string& text) {
        return Until([&] {
            const auto notice = ScrollNoticeManager::Instance().GetScrollNotice();
            return notice && notice->Notice == text;
        });
    }
    static Msg_Lobby2Client_ResponseScrollNotice Notice(const std::string& text) { return {{}, text, 1}; }
};

TEST_F(LobbyConnectionTest, SignsInStepByStep) {
    Connect();
    // An account with one role: the client enters with that role's number, 77, without asking the
    // player.
    m_Server.Send(Msg_Lobby2Client_RequestLoginResult{{}, 0, 0, "visitor", {{{}, 77, "Oak"}}});
    EXPECT_EQ(Expect<Msg_Client2Lobby_RoleEnter>().Guid, 77u);
    Msg_Lobby2Client_RoleEnterResult role;
    role.Guid = 77;
    role.AuthKey = 5;
    role.Gold = 12;
    m_Server.Send(role);
    Expect<Msg_Client2Lobby_RequestConfig>();
    EXPECT_EQ(UserGameData::Instance().Gold, 12);
    Told();
    m_Server.Send(Msg_Lobby2Client_ResponseConfig());
    EXPECT_TRUE(Until([] { return UserAccountData::IsLogin(); }));
    EXPECT_EQ(Told(), "lobby ");

    // The next connection is known by the key.
    NetWorkManager::Instance().DisconnectLobbyServer();
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    EXPECT_EQ(Expect<Msg_ShakeHands>().AuthKey, 5u);

    // But whoever signs in himself doesn't come back: it's he who takes the account from another device.
    NetWorkManager::Instance().PauseLobbyNetClient();
    UserAccountData::CleanUp();
    m_Lobby.Start("127.0.0.1", m_Server.Port());
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    EXPECT_EQ(Expect<Msg_ShakeHands>().AuthKey, 0u);
}

TEST_F(LobbyConnectionTest, HearsOfALessonThatEndedWithoutIt) {
    // A copy, because the settings in use are about to be replaced and have to be put back at the
    // end. The flag is kept outside the test as well.
    const GlobalSettings before = GlobalConfig::Values();
    GlobalSettings settings = before;
    settings.IsOpenCombatGuide = true;
    GlobalConfig::Use(settings);
    // The lesson is switched on, but by this flag it has already ended. The client reports that to
    // the server and opens the lobby.
    UserPreferenceData::SetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide", true);
    Connect();
    Told();
    m_Server.Send(Msg_Lobby2Client_ResponseConfig());
    Expect<Msg_Client2Lobby_RequestFinishedCombatGuide>();
    EXPECT_EQ(Told(), "lobby "); // and not into the lesson
    UserPreferenceData::SetNewPlayerGuideFinishFlag("GuideStartEvent_OpenCombatGuide", false);
    GlobalConfig::Use(before);
}

TEST_F(LobbyConnectionTest, FramesComeInPiecesInFloodsAndAmongRubbish) {
    Connect();
    const auto frame = [](const std::string& text) {
        const auto notice = Notice(text);
        return LobbyFrame::Of(notice.s_Info.id, Kestlow::Serialize::Encode(notice, notice.s_Info.id));
    };
    // One byte for each frame of the game, so that even the header is spread over several reads.
    for (char c : frame("in pieces")) {
        m_Server.SendBytes({c});
        Frame();
    }
    EXPECT_TRUE(HearsNotice("in pieces"));
    // The reader has to pass over bytes that make no frame and find the one that follows. The
    // length is given because the text contains zero bytes, and without it the string would end at
    // the first.
    m_Server.SendBytes(std::string(11, 'x') + std::string("\0\0\0\x09\x11\x3e\0\x03\0\0\0", 11) +
                       frame("after rubbish"));
    EXPECT_TRUE(HearsNotice("after rubbish"));
    // All but the last three bytes of this frame travel with the one before it. The first notice
    // has to be heard at once, and the rest has to be kept until the three bytes come.
    const std::string next = frame("begun with the last one");
    m_Server.SendBytes(frame("with the next one's begin") + next.substr(0, next.size() - 3));
    EXPECT_TRUE(HearsNotice("with the next one's begin"));
    m_Server.SendBytes(next.substr(next.size() - 3));
    EXPECT_TRUE(HearsNotice("begun with the last one"));
    // A whole frame whose content can't be decoded. It costs an error in the log but neither the
    // connection nor the next frame.
    const std::string broken = LobbyFrame::Of(Msg_ShakeHandsRet::s_Info.id, "\x07\xff\xff");
    m_Server.SendBytes(broken + frame("after a broken message"));
    EXPECT_TRUE(HearsNotice("after a broken message"));
    EXPECT_THAT(m_Errors.Take(), HasSubstr("Decode Message exception"));
    m_Server.SendBytes(frame(std::string(300000, 'z')));
    EXPECT_TRUE(HearsNotice(std::string(300000, 'z')));

    std::string flood;
    for (int32_t i = 0; i < 20000; ++i)
        flood += frame(std::to_string(i));
    // Sent from another thread, as a send can block when the buffers are full, and it's this
    // thread that has to run the client that empties them.
    std::thread sender([&] { m_Server.SendBytes(flood); });
    // Each number is awaited in turn, so none may be missing or out of order.
    for (int32_t i = 0; i < 20000; ++i)
        ASSERT_TRUE(HearsNotice(std::to_string(i))) << i;
    sender.join();
}

TEST_F(LobbyConnectionTest, NoServerFillsTheMemory) {
    Connect();
    char header[LobbyFrame::HEADER_SIZE];
    // One byte more than a frame may have. The header alone is sent, so the client has to hang up
    // on the announced length and not after the bytes have come.
    constexpr uint32_t TOO_LONG = LobbyFrame::MOST_PAYLOAD + 1;
    LobbyFrame{1, TOO_LONG}.WriteHeader(header);
    m_Server.SendBytes({header, sizeof header});
    EXPECT_TRUE(Until([&] { return !m_Lobby.IsConnected(); }));
    EXPECT_THAT(m_Errors.Take(), HasSubstr("sent a frame of " + std::to_string(TOO_LONG)));
}

TEST_F(LobbyConnectionTest, MessagesWaitWhenTheFramesTimeIsUsedUp) {
    Connect();
    m_Server.Send(Notice("late"));
    // The notice has been received by now and waits for the next tick, so its absence below can't
    // be due to the network.
    EXPECT_TRUE(LetOtherThreadsFinish());
    ProfilerHelper::StartWatch();
    // The watch has just been started, so for the client this frame has already lasted 1000 ms. It
    // leaves the message where it is, for a later frame.
    m_Clock.ahead += 1000;
    m_Lobby.Tick();
    EXPECT_EQ(ScrollNoticeManager::Instance().GetScrollNoticeCount(), 0);
    EXPECT_TRUE(HearsNotice("late"));
}

TEST_F(LobbyConnectionTest, APlayerWhoIsntSignedInHearsOfAFailedConnection) {
    int32_t port;
    {
        // Lives just long enough to have a port, so that nobody listens there when the client
        // tries.
        LobbyServer gone;
        port = gone.Port();
    }
    m_Lobby.Start("127.0.0.1", port);
    EXPECT_TRUE(Until([&] { return m_IsBoxShown; }));
    EXPECT_EQ(Told(), "tip box 1004 ");
    // Fifty rounds in which the box mustn't come a second time.
    Pass(50);
    EXPECT_EQ(Told(), "");

    Msg_Lobby2Client_RoleEnterResult role;
    role.ResultCode = 1;
    // The result of the handshake, the answer sent after it, if any, and the box expected. A
    // handshake refused with 2 has a box of its own, 1060, while the other refusals share 1004.
    const std::tuple<int32_t, AnyMessage, const char*> refusals[] = {
        {1, {}, "tip box 1004 "},
        {2, {}, "tip box 1060 "},
        {0, Msg_Lobby2Client_RequestLoginResult{{}, 3, 0, "", {}}, "tip box 1004 "},
        {0, role, "tip box 1004 "},
    };
    for (const auto& [result, answer, box] : refusals) {
        m_Lobby.Start("127.0.0.1", m_Server.Port());
        ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
        Expect<Msg_ShakeHands>();
        m_Server.Send(Msg_ShakeHandsRet{{}, result});
        if (const auto* login = answer.As<Msg_Lobby2Client_RequestLoginResult>())
            m_Server.Send(*login);
        else if (answer.As<Msg_Lobby2Client_RoleEnterResult>())
            m_Server.Send(role);
        EXPECT_TRUE(Until([&] { return m_IsBoxShown; }));
        EXPECT_EQ(Told(), box);
        // The client has hung up by itself, before the server closes its end.
        EXPECT_FALSE(m_Lobby.CanSendMessage());
        m_Server.Close(); // it waits for nobody who says nothing any more
        Pass(50);
        EXPECT_EQ(Told(), "");
        // A player who isn't signed in has to start again himself, so no new connection may come.
        EXPECT_FALSE(m_Server.Accept());
    }
}

// It has a queue that is full, so that the system drops who knocks.
class SilentServer {
public:
    SilentServer(const char* ip, int32_t port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(port));
        inet_pton(AF_INET, ip, &address.sin_addr);
        const auto* to = reinterpret_cast<const sockaddr*>(&address);
        for (int& each : m_Sockets)
            each = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK, 0);
        EXPECT_EQ(bind(m_Sockets[0], to, sizeof address), 0);
        // The first socket listens with the smallest queue, and the other three knock to fill it.
        // Nothing ever accepts them.
        EXPECT_EQ(listen(m_Sockets[0], 0), 0);
        for (size_t i = 1; i < m_Sockets.size(); ++i)
            connect(m_Sockets[i], to, sizeof address);
    }
    ~SilentServer() {
        for (const int each : m_Sockets)
            close(each);
    }

private:
    std::array<int, 4> m_Sockets;
};

TEST_F(LobbyConnectionTest, DeadAddressesOfANameLeaveTimeForTheLivingOne) {
    // They use the port of the living server at other loopback addresses, since the client tries
    // one port on all addresses of a name. It has to leave the silent ones early enough to reach
    // the living one without a box.
    const SilentServer first("127.0.0.2", m_Server.Port()), second("127.0.0.3", m_Server.Port());
    m_Lobby.Start(HALF_DEAD, m_Server.Port());
    AcceptClient();
    EXPECT_FALSE(m_IsBoxShown);
}

TEST_F(LobbyConnectionTest, NobodyWaitsForANameToEndTheGame) {
    for (const bool isBattle : {false, true}) {
        // Makes the lookup hang again in the second round, after the first has let it go.
        s_IsGivenUp = false;
        NetWorkManager::Instance().Init();
        if (isBattle)
            RoomNetworkSystem::Instance().Start(SILENT, m_Server.Port(), 1);
        else
            m_Lobby.Start(SILENT, m_Server.Port());
        EXPECT_TRUE(Until([] { return s_IsLookingUp.load(); }));
        NetWorkManager::Instance().Release(); // else for ever
        // Release has returned while the lookup was still hanging. Now it may end, and the next
        // round or test begins without it.
        s_IsGivenUp = true;
        while (s_IsLookingUp)
            std::this_thread::yield();
    }
}

TEST_F(LobbyConnectionTest, AServerThatNeverAnswersIsReported) {
    m_Lobby.Start("127.0.0.1", m_Server.Port());
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    Expect<Msg_ShakeHands>();
    Told();
    m_Clock.ahead += 61000;
    std::string told;
    // Told empties what it gives, so the text is kept in the same step that tests it.
    EXPECT_TRUE(Until([&] { return !(told = Told()).empty(); }));
    EXPECT_EQ(told, "box 1004 ");
}

TEST_F(LobbyConnectionTest, ALossInTheLobbyEndsTheSession) {
    SignIn();
    m_Server.Stop();
    std::string told;
    EXPECT_TRUE(Until([&] { return !(told = Told()).empty(); }));
    EXPECT_EQ(told, "box 1044 ");
    Pass(50);
    EXPECT_EQ(Told(), "");
    // The box vanishes without the player having pressed OK, so it has to come back in the next
    // frame. Only OK leads to the sign-out.
    CloseBox(); // something else was asked in its place
    Frame();
    EXPECT_EQ(Told(), "box 1044 ");
    CloseBox();
    m_OnOK();
    Frame();
    EXPECT_EQ(Told(), "logout ");
}

// A slow line is never silent for so long.
TEST_F(LobbyConnectionTest, WhoGetsNoAnswerForTenSecondsReadsThatHeCanTryAgain) {
    m_Lobby.Start("127.0.0.1", m_Server.Port());
    // Lets the silence pass and checks that the tip and the permission to try again come together.
    const auto isToldAfter = [&](int64_t silence) {
        Told();
        m_Clock.ahead += silence;
        Frame();
        EXPECT_EQ(m_Lobby.CanTryAgain(), Told() == "tip ");
        return m_Lobby.CanTryAgain();
    };
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    Expect<Msg_ShakeHands>();
    // The handshake's answer starts the count anew: 9000 ms before it and 9000 after it aren't
    // 18000. With the next 1000 the second silence reaches 10000, and the tip appears.
    EXPECT_FALSE(isToldAfter(9000));
    m_Server.Send(Msg_ShakeHandsRet());
    Expect<Msg_Client2Lobby_DirectLogin>();
    EXPECT_FALSE(isToldAfter(9000));
    EXPECT_TRUE(isToldAfter(1000));
    // A notice isn't the answer he waits for, but it shows that the line lives, so he can't try
    // again any more.
    m_Server.Send(Notice("late"));
    EXPECT_TRUE(HearsNotice("late"));
    EXPECT_EQ(Told(), "tip ");
    EXPECT_FALSE(m_Lobby.CanTryAgain());
}

TEST_F(LobbyConnectionTest, ANewcomerWhoLosesTheServerStaysWhereHeIs) {
    ComeAsNewcomer();
    m_Server.Stop();
    EXPECT_TRUE(Until([&] { return m_IsBoxShown; }));
    EXPECT_EQ(Told(), "box 1004 ");
    CloseBox();
    // For a player who is signed in this would be the sign-out. A newcomer has no session to end,
    // so nothing is told and he may try again.
    m_OnOK();
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(m_Lobby.CanTryAgain());
}

// Be it what he says or the answer that gets lost, and on the way back, too.
TEST_F(LobbyConnectionTest, ANewcomerWhoseLineDiesBecomesWhoHeSaysOnce) {
    ComeAsNewcomer();
    AnswerPing();
    SayWhoHeIs("Oak");
    EXPECT_EQ(Expect<Msg_Client2Lobby_CreateRole>().RoleName, "Oak");
    Expect<Msg_Ping>();
    // Replaces the name that is still unanswered. From here on each new line has to carry "Ash",
    // and "Oak" mustn't come again.
    SayWhoHeIs("Ash"); // he has changed his mind
    m_Clock.ahead += 6000;
    // Each round is a line that dies after the name was sent and before it was answered. The
    // client says it again by itself as soon as it is asked.
    for (int32_t lines = 0; lines < 2; ++lines) {
        AcceptClient();
        AskWhoHeIs();
        EXPECT_EQ(Expect<Msg_Client2Lobby_CreateRole>().RoleName, "Ash");
        Expect<Msg_Ping>();
        m_Clock.ahead += 6000;
    }
    AcceptClient();
    // The first name did reach the server, whose answer was lost, so the account now has a role.
    // The client has to enter with it and drop the name it still holds.
    m_Server.Send(Msg_Lobby2Client_RequestLoginResult{{}, 0, 0, "visitor", {{{}, 77, "Oak"}}});
    EXPECT_EQ(Expect<Msg_Client2Lobby_RoleEnter>().Guid, 77u);
    Msg_Lobby2Client_RoleEnterResult role;
    role.Guid = 77;
    m_Server.Send(role);
    Expect<Msg_Client2Lobby_RequestConfig>();
    m_Server.Send(Msg_Lobby2Client_ResponseConfig());
    EXPECT_TRUE(Until([] { return UserAccountData::IsLogin(); }));
    LobbyMsgSender::SendRequestGetLoginAward();
    Expect<Msg_Client2Lobby_RequestGetLoginAward>(); // and not once more who he is
    EXPECT_EQ(Told(), "lobby ");
}

TEST_F(LobbyConnectionTest, ANewcomerSeesThatHeIsBeingHeard) {
    ComeAsNewcomer();
    EXPECT_FALSE(m_IsTipShown);
    // The name is given while there is no connection. It is kept and sent when the next one asks,
    // and the tip stays until the server's answer to it.
    m_Lobby.GiveUp();
    SayWhoHeIs("Ash");
    ComeAsNewcomer();
    EXPECT_EQ(Expect<Msg_Client2Lobby_CreateRole>().RoleName, "Ash");
    EXPECT_TRUE(m_IsTipShown);
    m_Server.Send(Msg_Lobby2Client_CreateRoleResult{{}, 1, "Ash", true, 0});
    EXPECT_TRUE(Until([&] { return !m_IsTipShown; }));
}

TEST_F(LobbyConnectionTest, WhatComesAfterTheSignOutIsForNobody) {
    Connect();
    m_Server.Send(Msg_Lobby2Client_ResponseConfig());
    // The answer that would sign him in has arrived but no frame has handled it yet. Signing out
    // has to discard it, too.
    EXPECT_TRUE(LetOtherThreadsFinish());
    NetWorkManager::Instance().PauseLobbyNetClient();
    Pass(50);
    EXPECT_FALSE(UserAccountData::IsLogin());
}

TEST_F(LobbyConnectionTest, ALossDuringABattleIsMendedInSilence) {
    SignIn();
    m_IsOnBattleScene = true;
    // Whether the client takes the player for being in the room or back in the lobby, on the
    // battle's scene the loss is mended without a word to him.
    for (const NetWorkType missed :
         {NetWorkType::TYPE_ROOM, NetWorkType::TYPE_LOBBY}) { // then for the result
        NetWorkManager::Instance().ChangeReconnectShowType(missed);
        EXPECT_TRUE(m_Lobby.IsSignedIn());
        m_Server.Close();
        AcceptClient();
        // After the login is sent the line can be used again, but he counts as signed in only when
        // the config has come.
        EXPECT_TRUE(m_Lobby.CanSendMessage());
        EXPECT_FALSE(m_Lobby.IsSignedIn());
        m_Server.Send(Msg_Lobby2Client_ResponseConfig());
        EXPECT_TRUE(Until([&] { return m_Lobby.IsSignedIn(); }));
        EXPECT_EQ(Told(), "");
    }

    m_Server.Close();
    Pass(20);
    NetWorkManager::Instance().PauseLobbyNetClient();
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_LOBBY);
    // Clears away the connections made before the pause, so that the check below finds only new
    // ones.
    while (m_Server.Accept()) {
    }
    Pass(50);
    EXPECT_FALSE(m_Server.Accept());
    EXPECT_EQ(Told(), "");
}

// Another version of it has started meanwhile.
TEST_F(LobbyConnectionTest, AServerThatRefusesWhoWasInABattleIsAsGoodAsGone) {
    SignIn();
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    m_Server.Close();
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    Expect<Msg_ShakeHands>();
    // The refusal is kept to itself while the battle lasts. The box comes in the first frame after
    // the return to the lobby.
    m_Server.Send(Msg_ShakeHandsRet{{}, 2});
    Pass(50);
    EXPECT_EQ(Told(), "");
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_LOBBY);
    Frame();
    EXPECT_EQ(Told(), "box 1060 ");
}

TEST_F(LobbyConnectionTest, WhoseBattleBeginsNeedNotSignInAnew) {
    SignIn();
    m_Server.Close();
    std::string told;
    EXPECT_TRUE(Until([&] { return !(told = Told()).empty(); }));
    EXPECT_EQ(told, "box 1044 ");
    // The box is already open. The change to the room takes it away and starts the reconnection
    // that a player in the lobby isn't given.
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    AcceptClient();
    EXPECT_FALSE(m_IsBoxShown);
    EXPECT_EQ(Told(), "");
}

TEST_F(LobbyConnectionTest, AServerThatLeavesAtOnceIsntFlooded) {
    SignIn();
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    // The server leaves once in the orderly way and once with a reset, as the client may learn of
    // the two differently.
    for (const auto leave : {&LobbyServer::Close, &LobbyServer::Reset}) {
        (m_Server.*leave)();
        int32_t attempts = 0;
        // Measured in real time, since it's the real pause between two attempts that is counted.
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(2500);
        Until([&] {
            if (m_Server.Accept()) {
                ++attempts;
                (m_Server.*leave)();
            }
            LobbyMsgSender::SendScrollNoticeMsg("", 1, ""); // finds out at once
            return std::chrono::steady_clock::now() > end;
        });
        EXPECT_GE(attempts, 1);
        EXPECT_LE(attempts, 5); // about one a second, not one a frame
    }
}

TEST_F(LobbyConnectionTest, PingsMeasureTheWayAndNoticeSilence) {
    SignIn();
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    // The pong repeats this time, so the 3000 ms by which the clock is moved in between appear as
    // the way there and back.
    const int64_t sent = Expect<Msg_Ping>().SendPingTime;
    m_Clock.ahead += 3000;
    m_Server.Send(Msg_Pong{{}, sent, 0});
    EXPECT_TRUE(Until([&] { return m_Lobby.AverageRoundtripTime() > 0; }));
    EXPECT_NEAR(static_cast<double>(m_Lobby.AverageRoundtripTime()), 3000, 500);
    // Brings the next ping, which stays unanswered. With the 51000 after it the silence is 61000
    // ms, over a minute, and the client connects anew.
    m_Clock.ahead += 10000;
    Expect<Msg_Ping>();
    m_Clock.ahead += 51000;
    AcceptClient();

    // No answer to the handshake.
    m_Server.Close();
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    Expect<Msg_ShakeHands>();
    m_Clock.ahead += 61000;
    AcceptClient();
}

// A phone that has changed its network keeps the old line, which says nothing.
TEST_F(LobbyConnectionTest, WhatIsSaidOverADeadLineArrivesOverTheNextOne) {
    SignIn();
    AnswerPing();
    const auto say = [](const char* words) { LobbyMsgSender::SendChatInfoMsg(1, 5, words); };
    const auto hear = [&] { return Expect<Msg_Client2Lobby_SendChatMsg>().ChatInfo; };
    say("first");
    EXPECT_EQ(hear(), "first");
    // The answered ping comes after "first" on the same line, so that message is known to have
    // arrived and isn't sent again. What follows is unconfirmed when the line dies.
    AnswerPing();
    say("second");
    LobbyMsgSender::SendRequestGetLoginAward(); // which must not be taken twice
    EXPECT_EQ(hear(), "second");
    Expect<Msg_Client2Lobby_RequestGetLoginAward>();
    Expect<Msg_Ping>();
    m_Clock.ahead += 6000;
    ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
    // Said while the new line isn't signed in yet. It has to wait and then follow "second", so
    // that the order of the words is kept.
    say("third");
    EXPECT_EQ(Told(), "");

    Expect<Msg_ShakeHands>();
    m_Server.Send(Msg_ShakeHandsRet());
    Expect<Msg_Client2Lobby_DirectLogin>();
    m_Server.Send(Msg_Lobby2Client_ResponseConfig());
    EXPECT_EQ(hear(), "second");
    EXPECT_EQ(hear(), "third");
    // The same message that ended the sign-in, but now without a new line. It mustn't cause
    // anything to be repeated, so "fourth" is heard next.
    m_Server.Send(Msg_Lobby2Client_ResponseConfig()); // a new day begins
    AnswerPing();
    say("fourth");
    EXPECT_EQ(hear(), "fourth");
}

TEST_F(LobbyConnectionTest, WhatHeChoseHereGivesWayToHisOtherDevice) {
    SignIn();
    AnswerPing();
    // Both are sent after the last answered ping, so the client can't know whether they have
    // arrived.
    LobbyMsgSender::SetPlayerIcon(1, 2, "", "");
    LobbyMsgSender::SendChatInfoMsg(1, 5, "said");
    m_Server.Send(Msg_Lobby2Client_OtherDeviceLogin());
    ASSERT_TRUE(Until([&] { return !m_Lobby.IsSignedIn(); }));
    // SignIn waits for this flag and would otherwise find it still set from the first time.
    UserAccountData::SetIsLogin(false);
    m_Server.Close();
    SignIn();
    EXPECT_EQ(Expect<Msg_Client2Lobby_SendChatMsg>().ChatInfo, "said");
}

TEST_F(LobbyConnectionTest, WhoSaysNothingGetsAnotherLineForADeadOne) {
    SignIn();
    AnswerPing();
    // With nothing to say for ten seconds the client sends a ping of its own. That ping's missing
    // answer, 6000 ms later, shows that the line is dead.
    m_Clock.ahead += 10000;
    Expect<Msg_Ping>();
    m_Clock.ahead += 6000;
    EXPECT_TRUE(Until([&] { return m_Server.Accept(); }));
    EXPECT_EQ(Told(), "");
}

// It would be so without another one, too: a minute after the server's last word he has to sign in anew.
TEST_F(LobbyConnectionTest, WhoseLineIsDeadHasAMinuteToFindAnother) {
    SignIn();
    // All attempts to find another line fail, so the whole minute passes without help.
    m_Server.AcceptNobodyElse();
    FallSilent();
    // Added to the 6000 ms from FallSilent the silence is 6000, 11000, 56000 and 61000 ms. The tip
    // comes after ten seconds and the box after a minute, each counted from the server's last word
    // and not from the loss.
    for (const auto& [milliseconds, told] :
         {std::pair(0, ""), {5000, "tip "}, {45000, ""}, {5000, "box 1044 "}}) {
        m_Clock.ahead += milliseconds;
        Pass(20);
        EXPECT_EQ(Told(), told);
    }
}

// The phone changes its network, and again while the client signs in anew.
TEST_F(LobbyConnectionTest, ALineThatFallsSilentOnTheWayBackIsReplacedToo) {
    SignIn();
    FallSilent();
    // The first new line dies after the handshake is sent, the second after the login and the
    // third after the role. Each is replaced after 6000 ms, and the fourth gets through.
    for (int32_t answers = 0; answers < 3; ++answers) {
        ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
        Expect<Msg_ShakeHands>();
        if (answers > 0) {
            m_Server.Send(Msg_ShakeHandsRet());
            Expect<Msg_Client2Lobby_DirectLogin>();
        }
        if (answers > 1) {
            m_Server.Send(Msg_Lobby2Client_RequestLoginResult{{}, 0, 0, "visitor", {{{}, 77, "Oak"}}});
            Expect<Msg_Client2Lobby_RoleEnter>();
        }
        m_Clock.ahead += 6000;
    }
    AcceptClient();
    EXPECT_TRUE(m_IsTipShown);
    m_Server.Send(Msg_Lobby2Client_ResponseConfig());
    EXPECT_TRUE(Until([&] { return m_Lobby.IsSignedIn(); }));
    EXPECT_FALSE(m_IsTipShown);
    // One tip for the whole way back, however many lines it took.
    EXPECT_EQ(Told(), "tip ");
}

TEST_F(LobbyConnectionTest, WhoIsRefusedOnTheWayBackReadsWhyAtOnceAndOnce) {
    // The box expected, the result of the handshake, and the login answer that is sent if the
    // handshake passes.
    const std::tuple<const char*, int32_t, Msg_Lobby2Client_RequestLoginResult> refusals[] = {
        {"box 1060 ", 2, {}},                        // another version
        {"box 1044 ", 0, {{}, 1, 0, "", {}}},        // the account
        {"box 1044 ", 0, {{}, 0, 0, "visitor", {}}}, // which that server has never seen
    };
    for (const bool isLate : {false, true})
        for (const auto& [box, handshake, login] : refusals) {
            // The round before has ended in a refusal, so the client and the account have to start
            // afresh.
            NetWorkManager::Instance().Init();
            UserAccountData::CleanUp();
            SignIn();
            FallSilent();
            ASSERT_TRUE(Until([&] { return m_Server.Accept(); }));
            Expect<Msg_ShakeHands>();
            if (isLate) {
                // With the 6000 ms from FallSilent this passes ten seconds, so the refusal arrives
                // when the tip is already shown and has to take it away.
                m_Clock.ahead += 5500;
                EXPECT_TRUE(Until([&] { return m_IsTipShown; }));
                Told();
            }
            m_Server.Send(Msg_ShakeHandsRet{{}, handshake});
            if (handshake == 0) {
                Expect<Msg_Client2Lobby_DirectLogin>();
                m_Server.Send(login);
            }
            std::string told;
            EXPECT_TRUE(Until([&] { return !(told = Told()).empty(); }));
            EXPECT_EQ(told, box);
            // Seventy seconds, more than the minute after which a silent server is reported, so
            // that report mustn't follow the refusal.
            for (int32_t i = 0; i < 7; ++i) {
                m_Clock.ahead += 10000;
                Pass(5);
            }
            EXPECT_EQ(Told(), "");
            EXPECT_FALSE(m_IsTipShown || m_Server.Accept());
        }
}

TEST_F(LobbyConnectionTest, WhosePlaceAnotherDeviceHasTakenDoesntComeBack) {
    SignIn();
    FallSilent();
    AcceptClient();
    m_Clock.ahead += 5500;
    EXPECT_TRUE(Until([&] { return m_IsTipShown; }));
    m_Server.Send(Msg_Lobby2Client_OtherDeviceLogin());
    EXPECT_TRUE(Until([&] { return m_IsBoxShown; }));
    EXPECT_EQ(Told(), "tip box 29333 ");
    EXPECT_FALSE(m_IsTipShown);
    // In the other tests this starts a reconnection. Here it mustn't, or the two devices would go
    // on throwing each other out.
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    Pass(50);
    EXPECT_FALSE(m_Server.Accept());
    EXPECT_TRUE(m_IsBoxShown);
}

TEST_F(LobbyConnectionTest, AServerThatReadsNothingIsGivenUp) {
    SignIn();
    NetWorkManager::Instance().ChangeReconnectShowType(NetWorkType::TYPE_ROOM);
    // A megabyte for each message, up to 32 in all. The server takes nothing out, so what the
    // client has to keep grows until it hangs up, which ends the loop.
    const std::string text(1 << 20, 'x');
    for (int32_t i = 0; i < 32 && m_Lobby.IsConnected(); ++i)
        LobbyMsgSender::SendScrollNoticeMsg(text, 1, "");
    EXPECT_FALSE(m_Lobby.IsConnected());
    // Giving up the line isn't the end of the session: during a battle the client connects again
    // at once.
    AcceptClient();
}

} // namespace
} // namespace client
