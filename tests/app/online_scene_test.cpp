/*
 * Drives the application through online battles against a battle server and a lobby server whose
 * every answer the tests give by hand. Enter shakes hands, hands over the battle info and changes
 * to the loading scene; from there Begin starts the fight with its first turns, while ComeLate
 * joins one that already runs. UntilServed keeps the battle server going while the application is
 * awaited, and Expect builds on it to wait for one kind of message. The tests then break
 * connections, send turns or answer over the lobby line, and look at scenes, panels and message
 * boxes.
 */
#include "launched_fixture.h"
#include "online_battle_info.h"

#include "app/procedure/game_procedure.h"
#include "app/procedure/scene_manager.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/local_battle.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "config/rows/text_id.h"
#include "engine/input/input.h"
#include "engine/platform/window.h"
#include "event/event_define.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "net/lobby/lobby_msg_sender.h"
#include "net/lobby/lobby_network_system.h"
#include "net/net_work_manager.h"
#include "net/room/room_network_system.h"
#include "protocol/lobby_script_messages.h"
#include "protocol/message_writer.h"
#include "show/objects/model_component.h"
#include "show/objects/obj_behaviour_manager.h"
#include "support/battle_server.h"
#include "support/jumping_clock.h"
#include "support/lobby_server.h"
#include "support/temp_roots.h"
#include "ui/framework/ui_manager.h"
#include "ui/panels/message_box.h"
#include "ui/toolkit/ui_label.h"
#include "ui/toolkit/ui_progress_bar.h"

#include <algorithm>

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

constexpr int32_t BATTLE = 12, SHELLS = 17, BATTLE_SCENE = 10, KEY = 9;

// The application and a battle server: from the lobby into a battle that others play too.
class OnlineSceneTest : public LaunchedFixture {
protected:
    template <typename F>
    bool UntilServed(F isTrue) {
        // The battle server is served before each check of the condition, so that messages get
        // through in both directions while the test waits.
        return Until([&] {
            m_Server.Serve();
            return isTrue();
        });
    }
    // What it says besides is of no interest here.
    template <AMessage M>
    M Expect() {
        // Takes one message at each check and drops those of another kind, so calls must follow
        // the order in which the client sends. If none comes, the expectation fails and a default
        // message is returned.
        std::optional<M> found;
        EXPECT_TRUE(UntilServed([&] {
            const std::optional<BattleServer::Message> message = m_Server.Take();
            int32_t id = 0;
            // The first byte of a payload is the message's id; only a match is decoded.
            if (message && message->payload.at(0) == M::s_Info.id)
                found = *Kestlow::Serialize::DecodeClientBattleCSharpMessage(message->payload, id).As<M>();
            return found.has_value();
        })) << M::s_Info.fullName;
        return found.value_or(M());
    }
    void Enter(bool isStarted, int32_t battle = BATTLE) {
        NetWorkManager::Instance().StartConnectBattleServer("127.0.0.1", m_Server.Port(), KEY);
        Expect<Msg_ShakeHands>();
        m_Server.Send(m_Server.Newest(), Msg_ShakeHandsRet());
        Expect<Msg_Client2Battle_RequestBattleInfo>();
        m_Server.Send(m_Server.Newest(), OnlineBattleInfo(battle, 1, 4, 2, isStarted));
        // The client has to know its battle before the scene changes, and the info counts as
        // received once this id has turned.
        ASSERT_TRUE(UntilServed([&] { return CombatUtil::GetCurBattleCopySceneId() == battle; }));
        GameProcedure::ChangeScene(BATTLE_SCENE);
        Expect<Msg_Client2Battle_LoadingFinish>();
        // The client has reported itself loaded, yet it stays here until the server says that all
        // users are.
        EXPECT_TRUE(SceneManager::Instance().IsOnLoadingScene());
    }
    void Begin() {
        // Two steps: after the first message the client enters the battle scene and says so, after
        // the second the turns may run.
        m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
        Expect<Msg_Client2Battle_ClientEnter>();
        m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersEnter());
        SendTurns(0, 20);
        // Not 20, since the client may hold the newest turns back in reserve.
        EXPECT_TRUE(UntilServed([] { return Turn() > 15; }));
    }
    void ReturnToLobby() {
        GameProcedure::ChangeToLobbyScene();
        EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    }
    static void SignIn(LobbyServer& lobby) {
        // Tests that sign in set this back to false at their end, unless the client has signed
        // itself out.
        UserAccountData::SetIsLogin(true);
        LobbyNetworkSystem::Instance().Start("127.0.0.1", lobby.Port());
        ASSERT_TRUE(Until([&] { return lobby.Accept(); }));
        lobby.Send(ClientLobbyCSharpMessage::Msg_ShakeHandsRet());
        // Waits until the client has taken in the handshake, before which it can't send.
        ASSERT_TRUE(Until([] { return LobbyNetworkSystem::Instance().CanSendMessage(); }));
    }
    // Over a new line to the lobby the client asks whether its battle still runs.
    static void TellWhetherItRuns(LobbyServer& lobby, bool isRunning) {
        using namespace ClientLobbyCSharpMessage;
        // The config makes the client ask for its room. The answer is sent only after that
        // question has been seen; what else arrives before it is dropped.
        lobby.Send(Msg_Lobby2Client_ResponseConfig()); // he is signed in
        EXPECT_TRUE(Until([&] {
            const std::optional<std::string> payload = lobby.TakePayload();
            return payload && payload->at(0) == Msg_Client2Lobby_RequestRoomInfo::s_Info.id;
        }));
        Msg_Lobby2Client_ResponseRoomInfo answer;
        answer.HasRoom = isRunning;
        lobby.Send(answer);
    }
    void ComeLate(int32_t battle = BATTLE) {
        // Here the info carries BATTLE_STARTED instead of SUCCESS, which makes the client replay
        // the missed turns before it joins in.
        Enter(true, battle);
        m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
        Expect<Msg_Client2Battle_ClientEnter>();
        EXPECT_TRUE(UntilServed([] { return LockstepManager::Instance().IsOnReplaying(); }));
    }
    void SendTurns(uint32_t first, uint32_t last) {
        Msg_Battle2Client_LockStepAction turns;
        // Both ends are included: 0 and 20 send 21 turns, all without commands and in a single
        // message. The next call has to go on at 21, or a turn is missing.
        for (uint32_t turn = first; turn <= last; ++turn)
            turns.Locksteps.push_back({{}, turn, {}});
        m_Server.Send(m_Server.Newest(), turns);
    }
    static uint32_t Turn() { return LockstepManager::Instance().CurProcessTurnId(); }

    BattleServer m_Server;
};

TEST_F(OnlineSceneTest, TheBattleBeginsWhenEverybodyIsThere) {
    Enter(false);
    Frames(30);
    EXPECT_TRUE(SceneManager::Instance().IsOnLoadingScene()); // for the others
    m_Server.Send(m_Server.Newest(),
                  Msg_Battle2Client_AllUsersLoadingPercent{{}, {{{}, 1, 100, "Oak"}, {{}, 2, 40, "Ash"}}});
    // User 2, Ash, is at 40 percent, so the panel has to name him as one who is awaited.
    const UILabel* words = Node::FindActive("LoadingPanel")->Find("Advice/Words")->GetComponent<UILabel>();
    EXPECT_TRUE(UntilServed([&] { return words->GetText().find("Ash") != std::string::npos; }));
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
    Expect<Msg_Client2Battle_ClientEnter>();
    EXPECT_TRUE(SceneManager::Instance().IsOnBattleScene());
    // Being in the battle scene is not enough: no turn runs until the server has sent some.
    EXPECT_EQ(Turn(), 0u);
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersEnter());
    SendTurns(0, 20);
    EXPECT_TRUE(UntilServed([] { return Turn() > 15; }));

    // A lost connection is mended, and what was missed asked for.
    enet_peer_disconnect(m_Server.Newest(), 0);
    Expect<Msg_ShakeHands>();
    m_Server.Send(m_Server.Newest(), Msg_ShakeHandsRet());
    // The client names the last turn it received, not the last it played, which may lie a few
    // turns behind.
    EXPECT_EQ(Expect<Msg_Client2Battle_ReconnectLockstep>().CurReceiveTurnId, 20u);
    SendTurns(21, 40);
    EXPECT_TRUE(UntilServed([] { return Turn() > 35; }));

    // Counted before leaving, because the connection broken above may be among the losses already.
    const int32_t losses = m_Server.LossCount();
    GameProcedure::ChangeToLobbyScene();
    EXPECT_TRUE(UntilServed([&] { return m_Server.LossCount() > losses; }));
    EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    EXPECT_FALSE(CombatUtil::IsNeedOnLine());
}

// The server says how long it loads.
TEST_F(OnlineSceneTest, TheQuestionWhetherOneLeavesOutlastsTheLoading) {
    constexpr int32_t LEAVE = 1627;
    HeadlessDisplay display; // which reads the keys
    // The display is a local object, so the engine must let go of it before the test ends; the
    // last line sees to that.
    Engine::SetDisplay(&display);
    Enter(false);
    // After the three presses the question is open, which is the state that Begin has to leave
    // alone.
    for (const bool isAsked : {true, false, true}) { // a second press takes it back
        // Each press is followed by its release, with frames between them, so that the next one
        // counts as a new press.
        for (const bool isDown : {true, false}) {
            Input::OnKey(KeyCode::ESCAPE, isDown);
            Frames(2);
        }
        EXPECT_EQ(CMessageBoxLogic::IsShown(LEAVE), isAsked);
        ASSERT_TRUE(SceneManager::Instance().IsOnLoadingScene());
    }
    Begin();
    EXPECT_TRUE(CMessageBoxLogic::IsShown(LEAVE));
    ReturnToLobby();
    EXPECT_FALSE(CMessageBoxLogic::IsShown());
    Engine::SetDisplay(nullptr);
}

// Or the next one's server takes him for fallen there.
TEST_F(OnlineSceneTest, WhatWasReportedOfOneBattleIsNotToldInTheNext) {
    // The ranks differ so that a report left over from the first battle would show up in the
    // second as 23 instead of 5.
    for (const int32_t rank : {23, 5}) {
        Enter(false);
        Begin();
        Msg_Client2Battle_CombatEliminated fall;
        fall.PlayerCombatInfoList.emplace_back().Rank = rank;
        RoomNetworkSystem::Instance().Report(fall);
        // The first round takes the report itself, the second its repetition after the reconnect.
        // A further copy sent after the last handshake is dropped by the Expect calls of the next
        // Enter.
        for (int32_t time = 0; time < 2; ++time) { // again over each new connection
            EXPECT_EQ(Expect<Msg_Client2Battle_CombatEliminated>().PlayerCombatInfoList.at(0).Rank, rank);
            enet_peer_disconnect(m_Server.Newest(), 0);
            Expect<Msg_ShakeHands>();
            m_Server.Send(m_Server.Newest(), Msg_ShakeHandsRet());
        }
        ReturnToLobby();
    }
}

// A server that began anew knows nothing of the battle, and can't be reached where that was. Nor has it
// anything to pay for, if the one before it ended in the battle's first seconds.
TEST_F(OnlineSceneTest, WhoseLobbyComesBackTellsItAllAndHearsWhetherHisBattleRuns) {
    using namespace ClientLobbyCSharpMessage;
    Enter(false);
    Begin();
    LobbyServer lobby;
    SignIn(lobby);
    ClientLobbyLuaMessage::LuaMsg_Lobby2Client_ResponseBattleSettlement settlement;
    settlement.PlayerSettlementDataList.emplace_back();
    // The order matters: from WAS_WORTH_NOTHING on a settlement is sent, before that there is
    // none.
    enum { RUNS, IS_GONE, WAS_WORTH_NOTHING, IS_PAID };
    for (const auto state : {RUNS, IS_GONE, WAS_WORTH_NOTHING, IS_PAID}) {
        lobby.Send(Msg_Lobby2Client_ResponseConfig()); // he is signed in
        bool hasToldDeeds = false, hasAskedForPay = false;
        // The question about the room ends the wait, so both flags must have been set by messages
        // that came before it.
        EXPECT_TRUE(Until([&] {
            const std::optional<std::string> payload = lobby.TakePayload();
            int32_t id = 0;
            const AnyMessage message =
                payload ? Kestlow::Serialize::DecodeClientLobbyCSharpMessage(*payload, id) : AnyMessage();
            if (const auto* words = message.As<Msg_Client2Lobby_LuaMessage>()) {
                using namespace ClientLobbyLuaMessage;
                hasToldDeeds |= words->Id == LuaMsg_PlayerCombatSettlementData::s_Info.id;
                hasAskedForPay |= words->Id == LuaMsg_Client2Lobby_RequestBattleSettlement::s_Info.id;
            }
            return message.As<Msg_Client2Lobby_RequestRoomInfo>() != nullptr;
        }));
        EXPECT_TRUE(hasToldDeeds) << "though none are new";
        EXPECT_TRUE(hasAskedForPay);
        if (state >= WAS_WORTH_NOTHING) {
            // The gold is 1 for IS_PAID and 0 for WAS_WORTH_NOTHING. A settlement of nothing has
            // to read like none at all, as BATTLE_LOST.
            settlement.PlayerSettlementDataList[0].AddGold = state == IS_PAID;
            lobby.Send(Msg_Lobby2Client_LuaMessage{{}, settlement.s_Info.id, WriteMessage(settlement)});
        }
        // The answer follows the settlement, because it brings up the message box, whose text
        // depends on what was paid.
        Msg_Lobby2Client_ResponseRoomInfo answer;
        answer.HasRoom = state == RUNS;
        lobby.Send(answer);
        const int32_t text = state == IS_PAID ? TextId::BATTLE_ENDED : TextId::BATTLE_LOST;
        // While the battle runs there is no box to wait for; the frames that follow give a wrong
        // one time to appear.
        EXPECT_TRUE(Until([&] { return state == RUNS || CMessageBoxLogic::IsShown(text); }));
        Frames(10);
        EXPECT_EQ(CMessageBoxLogic::IsShown(), state != RUNS);
    }
    UserAccountData::SetIsLogin(false);
}

// He need not wait for a line to it until he has lost his patience, and reads of no end of what never began.
TEST_F(OnlineSceneTest, WhoseBattleIsGoneBeforeItBeganMayGo) {
    // In neither round is AllUsersEnter sent. The client is left in the loading scene first, then
    // in a battle scene that has had no turn.
    for (const bool hasEverybodyLoaded : {false, true}) {
        Enter(false);
        if (hasEverybodyLoaded) {
            m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
            Expect<Msg_Client2Battle_ClientEnter>();
        }
        LobbyServer lobby;
        SignIn(lobby);
        TellWhetherItRuns(lobby, true);
        // A battle that still runs must bring no message, so the frames let one appear if it
        // would.
        Frames(10);
        EXPECT_FALSE(CMessageBoxLogic::IsShown());
        TellWhetherItRuns(lobby, false);
        EXPECT_TRUE(Until([] { return CMessageBoxLogic::IsShown(TextId::BATTLE_REFUSED); }));
        EXPECT_EQ(SceneManager::Instance().IsOnBattleScene(), hasEverybodyLoaded);
        // Answering the notice is what takes him back to the lobby.
        EXPECT_TRUE(CMessageBoxLogic::AnswerNotice());
        EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
        UserAccountData::SetIsLogin(false);
    }
}

// A host brings out a new version while people fight. It knows neither their battle nor what that has
// brought.
TEST_F(OnlineSceneTest, WhoseServersBeginAnewAsAnotherVersionReadsSoAndSignsOut) {
    enum { LOADS, FIGHTS, HAS_FALLEN };
    for (const auto phase : {LOADS, FIGHTS, HAS_FALLEN}) {
        Enter(false);
        if (phase != LOADS)
            Begin();
        LobbyServer lobby;
        SignIn(lobby);
        TellWhetherItRuns(lobby, true);
        lobby.Close();
        // The client comes back to the lobby by itself once its line is closed.
        ASSERT_TRUE(Until([&] { return lobby.Accept(); }));
        // SignIn sends this message with its default version, which the client accepts; with 2 it
        // refuses the lobby.
        lobby.Send(ClientLobbyCSharpMessage::Msg_ShakeHandsRet{{}, 2});
        EXPECT_TRUE(UntilServed([] { return LobbyNetworkSystem::Instance().IsRefused(); }));
        Frames(10);
        EXPECT_FALSE(CMessageBoxLogic::IsShown()) << "the battle goes on while it can";
        // The refusal stays silent until the client needs the servers again: when the fallen
        // player asks for his result, or when the battle connection breaks for the others.
        if (phase == HAS_FALLEN)
            LobbyMsgSender::SendRequestCombatResult();
        else
            enet_peer_disconnect(m_Server.Newest(), 0);
        EXPECT_TRUE(UntilServed([] { return CMessageBoxLogic::IsShown(TextId::VERSIONS_DIFFER); }));
        EXPECT_FALSE(Node::FindActive(UIDefine::ConnectTips.name));
        EXPECT_TRUE(CMessageBoxLogic::AnswerNotice());
        EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
        // The client has signed out by itself, so this test needn't reset the flag.
        EXPECT_FALSE(UserAccountData::IsLogin());
        // As many losses as connections means that none is open any more. Then the queue is
        // emptied, or an old handshake could satisfy the first Expect of the next round.
        EXPECT_TRUE(UntilServed([&] { return m_Server.LossCount() == m_Server.ConnectCount(); }));
        while (m_Server.Take()) { // he may have tried to come back
        }
    }
}

TEST_F(OnlineSceneTest, WhoseBattleStandsStillReadsWhyUntilTheNextTurn) {
    JumpingClock clock;
    // Each call moves the clock on by 3500 and runs five frames, so it both lets time pass without
    // turns and tells whether the tip is up.
    const auto isTold = [&] {
        clock.ahead += 3500;
        for (int32_t i = 0; i < 5; ++i) {
            m_Server.Serve();
            Frames(1);
        }
        return Node::FindActive(UIDefine::ConnectTips.name) != nullptr;
    };
    Enter(false);
    EXPECT_FALSE(isTold()) << "while it loads";
    Begin();
    EXPECT_TRUE(isTold());
    // New turns take the tip away, and the next standstill has to bring it back.
    SendTurns(21, 22);
    EXPECT_TRUE(UntilServed([] { return !Node::FindActive(UIDefine::ConnectTips.name); }));
    EXPECT_TRUE(isTold()) << "the second time";
    NetWorkManager::Instance().StayForResult();
    // These turns clear the tip that is still up; only then does its absence show that the result
    // keeps it from coming back.
    SendTurns(23, 24);
    EXPECT_TRUE(UntilServed([] { return !Node::FindActive(UIDefine::ConnectTips.name); }));
    EXPECT_FALSE(isTold()) << "over his result";
    ReturnToLobby();
    EXPECT_FALSE(isTold()) << "at the camp";
}

// Or he would take it for the one that he fights in.
TEST_F(OnlineSceneTest, WhoFightsHearsOnlyAfterwardsThatHisTeamIsWithoutHim) {
    using namespace ClientLobbyLuaMessage;
    Enter(false);
    Begin();
    LobbyServer lobby;
    SignIn(lobby);
    // Lobby script messages travel inside an ordinary one, as an id and a serialized body.
    const auto tell = [&](const auto& message) {
        lobby.Send(ClientLobbyCSharpMessage::Msg_Lobby2Client_LuaMessage{
            {}, message.s_Info.id, WriteMessage(message)});
    };
    LuaMsg_Lobby2Client_TeamStateChange_Response team;
    team.TeamInfo.resize(2);
    tell(team);
    tell(LuaMsg_Lobby2Client_DeleteTeam_Response());
    // Sent last as a marker: messages of one line arrive in order, so once the gold is 5 the two
    // team messages have been received as well.
    tell(LuaMsg_Lobby2Client_CurrencyChanged_Response{{}, 5, 0, 0, 0});
    ASSERT_TRUE(Until([] { return UserGameData::Instance().Gold == 5; })); // so he has heard all
    Frames(10);
    EXPECT_FALSE(Node::FindActive("Toast"));
    ReturnToLobby();
    // The same kind of message, now without team members, has to be announced once he is back.
    tell(LuaMsg_Lobby2Client_TeamStateChange_Response());
    EXPECT_TRUE(Until([] { return Node::FindActive("Toast"); }));
    UserAccountData::SetIsLogin(false);
}

// More would be of no use.
TEST_F(OnlineSceneTest, WhoseExperienceIsDoubledIsOfferedNoMore) {
    UserGameData::Instance().Lv = 1; // at the highest it would be of no use either
    UserGameData::Instance().WeeklyDoubleExp = 1;
    // The second round is the control: it shows that the offer does appear when nothing was
    // doubled, so its absence in the first means something.
    for (const bool isDoubled : {true, false}) {
        Enter(false);
        if (isDoubled)
            m_Server.Send(m_Server.Newest(),
                          Msg_Battle2Client_UseDoubleExp{{}, UserGameData::Instance().Guid, 2});
        m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
        Expect<Msg_Client2Battle_ClientEnter>();
        EXPECT_EQ(Node::FindActive(UIDefine::DoubleExpRoot.name) != nullptr, !isDoubled);
        GameProcedure::ChangeToLobbyScene();
        EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    }
}

TEST_F(OnlineSceneTest, NobodyIsKeptInABattle) {
    using namespace ClientLobbyCSharpMessage;
    const auto fightAndQuit = [&] {
        Enter(false);
        m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingFinished());
        Expect<Msg_Client2Battle_ClientEnter>();
        NetWorkManager::Instance().QuitBattle();
        EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    };
    fightAndQuit(); // no lobby can be reached

    LobbyServer lobby;
    // Unlike SignIn, this leaves the login flag alone.
    LobbyNetworkSystem::Instance().Start("127.0.0.1", lobby.Port());
    ASSERT_TRUE(Until([&] { return lobby.Accept(); }));
    lobby.Send(ClientLobbyCSharpMessage::Msg_ShakeHandsRet());
    ASSERT_TRUE(Until([] { return LobbyNetworkSystem::Instance().CanSendMessage(); }));
    const Msg_Client2Lobby_RequestQuitBattle quit;
    const auto hears = [&] { // what the client says besides is of no interest here
        // Compares the whole encoded message, not just its id, and passes over everything else.
        return Until([&] { return lobby.TakePayload() == Kestlow::Serialize::Encode(quit, quit.s_Info.id); });
    };
    // The first quit found no lobby. It must have been kept, since it has to be told now when the
    // client turns to its room.
    NetWorkManager::Instance().TryCheckRoomInfo();
    EXPECT_TRUE(hears()) << "or it would lead him back";
    // With the first quit acknowledged, the one heard at the end can only come from the second
    // battle.
    lobby.Send(Msg_Lobby2Client_RequestQuitBattleResult());

    fightAndQuit(); // the lobby hears of it, and doesn't answer
    EXPECT_TRUE(hears());
}

TEST_F(OnlineSceneTest, WhoComesLateCatchesUpBehindTheLoadingPanel) {
    // User 1 is this client, called Oak in the server's message and Elm in his own account. The
    // panel must not list him among those awaited, so it can't know him by name alone.
    UserGameData::Instance().Name = "Elm"; // until he changed it
    ComeLate();
    const Node* panel = Node::FindActive("LoadingPanel");
    const auto bar = [&] { return panel->Find("Progress")->GetComponent<UIProgressBar>()->Value(); };
    const float loaded = bar();
    EXPECT_GT(loaded, 0.4f);
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersLoadingPercent{{}, {{{}, 1, 99, "Oak"}}});
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersEnter());
    SendTurns(0, 400);
    EXPECT_TRUE(UntilServed([&] {
        // Looked at on every check, so a bar that falls back even for a moment during the replay
        // fails the test.
        EXPECT_GE(bar(), loaded); // it doesn't begin anew
        return Turn() > 399;
    }));
    EXPECT_EQ(panel->Find("Advice/Words")->GetComponent<UILabel>()->GetText().find("Oak"), std::string::npos);
    // The replay ends only when a few newer turns follow the big batch.
    SendTurns(401, 403);
    EXPECT_TRUE(UntilServed([] { return !LockstepManager::Instance().IsOnReplaying(); }));
    EXPECT_FALSE(LockstepManager::Instance().Reconnecting());
    // The panel outlasts the replay a little and then goes by itself.
    EXPECT_TRUE(UIManager::IsShowLoadingPanel());
    EXPECT_TRUE(UntilServed([] { return !UIManager::IsShowLoadingPanel(); }));
    EXPECT_FALSE(Node::FindActive(UIDefine::CombatOpenTip.name)); // the battle began long ago

    // Whoever leaves while he catches up finds the lobby as it was.
    GameProcedure::ChangeToLobbyScene();
    EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    ComeLate();
    GameProcedure::ChangeToLobbyScene();
    EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
    // No turns were sent this time, so the replay could not end by catching up; leaving alone has
    // to clear both states.
    EXPECT_FALSE(LockstepManager::Instance().IsOnReplaying() || LockstepManager::Instance().Reconnecting());
}

TEST_F(OnlineSceneTest, AfterAReturnThatFailedTheNextBattleTellsItsNews) {
    // The server says that the battle has started, but he leaves while still loading, before any
    // replay.
    Enter(true);
    ReturnToLobby();
    // This battle is a local one, so the battle server need not be served while the test waits.
    LocalBattle::Choose({.CopySceneId = BATTLE, .PlayerCount = 4, .Seed = 1, .HasPlayer = true});
    GameProcedure::ChangeScene(BATTLE_SCENE);
    EXPECT_TRUE(Until([] { return CombatUtil::IsCanOperate(); }));
    CCEventDefine::ShowBattleNoticeTip.Dispatch(1, {});
    EXPECT_TRUE(Until([] { return Node::FindActive(UIDefine::BattleNoticeTip.name) != nullptr; }));
    ReturnToLobby();
}

TEST_F(OnlineSceneTest, WhoComesLateSeesTotemsOnTheirStandsAndTheWayOfTheElk) {
    ComeLate(SHELLS);
    m_Server.Send(m_Server.Newest(), Msg_Battle2Client_AllUsersEnter());
    SendTurns(0, 640);
    EXPECT_TRUE(UntilServed([] { return Turn() > 639; }));
    // As in the test above, a few turns after the batch end the replay and let the panel go.
    SendTurns(641, 643);
    EXPECT_TRUE(UntilServed([] { return !UIManager::IsShowLoadingPanel(); }));
    int32_t stands = 0;
    for (const Obj_Pedestal* pedestal : ObjRange<Obj_Pedestal>()) {
        const ObjBehaviour* seen = ObjBehaviourManager::Instance().GetLogicObjBehaviour(pedestal->ObjID());
        ASSERT_TRUE(seen);
        const Node& model = *seen->Get<ModelComponent>()->ModelTransform();
        EXPECT_TRUE(model.Find("Guarded")->IsActive() || model.Find("Free")->IsActive());
        ++stands;
    }
    // Without the count, the loop would also pass if there were no pedestals at all.
    EXPECT_EQ(stands, 4);
    EXPECT_FALSE(Node::FindActive("ShowPlayerRankRoot")) << "the teams were shown long ago";
    const Node* way = Node::FindActive("LittleMapRoot")->Find("Little/Window/Picture/Path");
    // The points of the path are children that are switched on one by one; more than three must be
    // on for a way to be seen.
    EXPECT_GT(std::ranges::count_if(way->Children(), &Node::IsActiveSelf), 3);
    GameProcedure::ChangeToLobbyScene();
    EXPECT_TRUE(UntilServed([] { return SceneManager::Instance().IsOnLobbyScene(); }));
}

} // namespace
} // namespace client
