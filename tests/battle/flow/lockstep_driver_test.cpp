/*
 * Moves the lockstep driver frame by frame and checks how many turns each frame runs. The fixture
 * takes the place of clock, server and delayed calls: m_Now is the real time, m_Delta the length
 * of the frame, and requests that go out are told. On that rest the tests for playing alone, for
 * gaps and late turns, for replays and for rejoining. The last one checks the buffer that keeps
 * commands by turn.
 */
#include "battle/flow/combat_util.h"
#include "battle/flow/lockstep/lockstep_manager.h"
#include "battle/flow/lockstep/lockstep_reconnector.h"
#include "battle/flow/lockstep/lockstep_replay.h"
#include "event/event_define.h"
#include "protocol/battle_messages.h"
#include "support/battle_fixture.h"
#include "support/script_events.h"

namespace client {
namespace {

// The driver with turns of nothing. The test moves the time, and plays the server.
class LockstepDriverTest : public BattleFixture {
protected:
    LockstepDriverTest() {
        m_Driver.Init();
        m_Driver.StartLockstep();
    }
    // The driver is a singleton, so it is stopped and released here, and the next test can start
    // it anew.
    ~LockstepDriverTest() override {
        m_Driver.StopLockstep();
        m_Driver.Release();
    }

    float DeltaTime() const override { return m_Delta; }
    float RealtimeSinceStartup() const override { return m_Now; }
    void SendReconnectLockstep(uint32_t turnId) override { Tell("resend after", turnId); }
    void JoinVoiceRoom(const std::string& name) override { Tell("join", name); }
    // Keeps the action instead of running it; a test ends the delay itself by calling m_Later.
    void CallLater(float seconds, const MyAction<>& action) override {
        Tell("later", seconds);
        m_Later = action;
    }

    static void GoOnline() { CombatManager::Instance().SetIsNeedOnLine(true); }

    // A frame that takes just a little more than a turn's time.
    uint32_t TurnsOfFrame(float seconds = 0.0661f) {
        const uint32_t before = m_Driver.CurProcessTurnId();
        m_Delta = seconds;
        m_Driver.Update();
        return m_Driver.CurProcessTurnId() - before;
    }
    void ReceiveTurns(uint32_t first, uint32_t last) {
        for (uint32_t turn = first; turn <= last; ++turn)
            m_Driver.ReceiveEmptyTurn(turn);
    }

    LockstepManager& m_Driver = LockstepManager::Instance();
    ScriptEvents m_Scripts;
    float m_Now = 0;
    float m_Delta = 0;
    MyAction<> m_Later;
};

TEST_F(LockstepDriverTest, WithoutAServerEachFrameRunsOneDueTurn) {
    // 0.05 is less than a turn of 0.066. With 0.16 more there are 0.21, enough for three turns:
    // one runs now and one in each of the next two frames, though these take no time themselves.
    EXPECT_EQ(TurnsOfFrame(0.05f), 0u);
    EXPECT_EQ(TurnsOfFrame(0.16f), 1u);
    EXPECT_EQ(TurnsOfFrame(0), 1u);
    EXPECT_EQ(TurnsOfFrame(0), 1u);
    EXPECT_EQ(TurnsOfFrame(0), 0u);
}

TEST_F(LockstepDriverTest, WithoutAServerLostTimeIsOver) {
    for (int32_t frame = 0; frame < 30; ++frame)
        EXPECT_EQ(TurnsOfFrame(0.3f), 1u);
    uint32_t madeUpFor = 0;
    // Frames without time use up what was saved. The thirty slow ones took nine seconds, yet only
    // 0.5 / 0.066, that is 7 whole turns, may be left over.
    while (TurnsOfFrame(0) == 1)
        ++madeUpFor;
    EXPECT_EQ(madeUpFor, 7u); // half a second
}

TEST_F(LockstepDriverTest, MissingTurnsAreAskedForAgain) {
    GoOnline();
    m_Driver.ReceiveEmptyTurn(2);
    EXPECT_EQ(errors.Take(), "LockstepManager receive wrong turnId. need 1 received 2\n");
    ReceiveTurns(0, 5);
    // A turn that has come already is passed over without an error.
    m_Driver.ReceiveEmptyTurn(4);
    m_Now = 1;
    TurnsOfFrame();
    EXPECT_EQ(Told(), "");
    m_Driver.ReceiveEmptyTurn(8);
    EXPECT_EQ(errors.Take(), "LockstepManager receive wrong turnId. need 6 received 8\n");
    EXPECT_EQ(m_Driver.CurReceiveTurnId(), 5u);
    // The first frame after the gap asks at once, and then a request rests for five seconds: at
    // 5.9 only 4.9 have passed since 1.0, at 6.1 there are 5.1.
    for (float now : {1.0f, 5.9f, 6.1f}) {
        m_Now = now;
        TurnsOfFrame();
        EXPECT_EQ(Told(), now == 5.9f ? "" : "resend after 5\n") << now;
    }
    // Turn 6 is the one that was needed, so the gap counts as closed although 7 hasn't come, and
    // no request follows even at 20.
    m_Driver.ReceiveEmptyTurn(6);
    m_Now = 20;
    TurnsOfFrame();
    EXPECT_EQ(Told(), "");
}

TEST_F(LockstepDriverTest, LateTurnsLeaveAReserve) {
    GoOnline();
    m_Now = 9 * 0.066f + 0.14f; // the newest is 140 ms late, which is three turns
    ReceiveTurns(0, 9);
    EXPECT_EQ(TurnsOfFrame(), 4u);
    EXPECT_NEAR(static_cast<double>(m_Driver.AvgReceiveDelayTime()), 140, 1);
    EXPECT_FALSE(m_Driver.IsOverSyncShowDelayTime());
    // Nothing newer arrives, so the delay of turn 9 grows from 140 to 740 ms and lifts the
    // average.
    m_Now += 0.6f;
    TurnsOfFrame();
    EXPECT_NEAR(static_cast<double>(m_Driver.AvgReceiveDelayTime()), 180, 1); // (14 x 140 + 740) / 15
    EXPECT_TRUE(m_Driver.IsOverSyncShowDelayTime());
}

TEST_F(LockstepDriverTest, OnABadConnectionItWaitsForEightTurns) {
    GoOnline();
    ReceiveTurns(0, 9);
    EXPECT_EQ(TurnsOfFrame(), 10u);
    m_Now = 1.9f;
    for (int32_t frame = 0; frame < 20; ++frame)
        EXPECT_EQ(TurnsOfFrame(), 0u);
    ReceiveTurns(10, 17);
    EXPECT_EQ(TurnsOfFrame(), 0u);
    // Eight turns, 10 to 17, weren't enough. With 18 the newest is eight ahead of turn 10, the
    // next to run, and the wait ends. Then two turns run in a frame, not all nine at once.
    ReceiveTurns(18, 18);
    EXPECT_EQ(TurnsOfFrame(), 2u);
    EXPECT_EQ(TurnsOfFrame(), 2u); // and goes on with what there is
}

// It makes up for a second of that.
TEST_F(LockstepDriverTest, AServerThatSleptLetsNobodyWaitAgain) {
    constexpr float FRAME = 1.0f / 30, TURN = 0.066f, FALLS_ASLEEP = 5;
    GoOnline();
    for (const float sleep : {0.5f, 1.7f, 2.0f, 6.0f}) {
        // Every pass begins again with turn 0 while the clock goes on, so times are measured from
        // start.
        m_Driver.StartLockstep();
        const float start = m_Now, end = start + FALLS_ASLEEP + sleep;
        float nextTurn = start, lastRun = start;
        for (uint32_t turn = 0; m_Now < end + 12; m_Now += FRAME) {
            // The server sends a turn each 0.066 s, except while it sleeps. When it wakes,
            // nextTurn is at most one second back: after a sleep of 6 s about 15 turns come at
            // once, and the other five seconds are lost for good.
            if (m_Now < start + FALLS_ASLEEP || m_Now > end)
                for (nextTurn = std::max(nextTurn, m_Now - 1); nextTurn <= m_Now; nextTurn += TURN)
                    m_Driver.ReceiveEmptyTurn(turn++);
            if (TurnsOfFrame(FRAME) > 0)
                lastRun = m_Now;
            // Two frames are allowed for waking up. From then on, no pause between turns may reach
            // 0.2 s.
            if (m_Now > end + 2 * FRAME) {
                ASSERT_LT(m_Now - lastRun, 0.2f) << m_Now - end << " s after a sleep of " << sleep;
            }
        }
    }
}

TEST_F(LockstepDriverTest, AReplayRunsAHundredTurnsAtOnce) {
    GoOnline();
    std::vector<ClientBattleCSharpMessage::Msg_LockStepActions> turns(301);
    for (size_t i = 0; i < turns.size(); ++i)
        turns[i].Id = static_cast<uint32_t>(i);
    LockstepReplay& replay = *Singleton<LockstepReplay>::GetInstance();
    replay.StartReplay();
    replay.ReceiveReplayMsg(turns);
    replay.LoadReplayInfo();
    m_Now = 60;
    EXPECT_EQ(TurnsOfFrame(), 101u);
    // This frame lasts three turns, so time isn't what limits it: 301 - 101 = 200 are all that is
    // left.
    EXPECT_EQ(TurnsOfFrame(0.1981f), 200u);
    replay.StopReplay();
}

TEST_F(LockstepDriverTest, WhoRejoinsCatchesUpToTheStopTurn) {
    GoOnline();
    LockstepReconnector& reconnector = *Singleton<LockstepReconnector>::GetInstance();
    LockstepReplay& replay = *Singleton<LockstepReplay>::GetInstance();
    reconnector.SetReconnecting(true);
    replay.StartReplay();
    reconnector.OnTurnsReceived(0, 0, 0); // towards nothing yet
    ReceiveTurns(0, 99);
    TurnsOfFrame();
    // Throws away what the first frame raised, so the next check sees the progress alone.
    m_Scripts.Take();
    reconnector.OnTurnsReceived(250, 100, 99);
    EXPECT_EQ(m_Scripts.Take(), "SceneLoading_ProgressUpdate(40) ");
    EXPECT_EQ(reconnector.StopTurnId(), -1);
    ReceiveTurns(100, 125);
    // After the call with 250 there was no stop turn yet. This one, with 0 in its place, sets the
    // stop to 125.
    reconnector.OnTurnsReceived(0, 26, 125);
    reconnector.OnTurnsReceived(900, 1, 126); // the stop stays
    EXPECT_EQ(m_Scripts.Take(), "SceneLoading_ProgressUpdate(80) SceneLoading_ProgressUpdate(80) ");
    Told();
    // This frame reaches turn 125 and so ends the catch-up: it shows the battle, joins the voice
    // room and has the loading screen closed three seconds later.
    TurnsOfFrame();
    EXPECT_EQ(m_Scripts.Take(), "UIRootControl.ShowBattleStartUI(True) ");
    EXPECT_EQ(Told(), "join " + CombatUtil::GetVoiceRoomName() + "\nlater 3\n");
    EXPECT_FALSE(replay.IsOnReplaying() || reconnector.Reconnecting());
    m_Later();
    EXPECT_EQ(m_Scripts.Take(), "UIRootControl.CloseLoadingUI ");

    reconnector.SetReconnecting(true); // to a turn that has passed
    // Turn 125 has run, so the stop at 50 is never met exactly. A check for equality would leave
    // him reconnecting forever.
    reconnector.OnTurnsReceived(0, 1, 50);
    ReceiveTurns(126, 126);
    TurnsOfFrame();
    EXPECT_FALSE(reconnector.Reconnecting());
}

TEST_F(LockstepDriverTest, ACatchUpThatStandsStillAsksAgain) {
    GoOnline();
    Singleton<LockstepReconnector>::GetInstance()->SetReconnecting(true);
    ReceiveTurns(0, 9);
    m_Driver.ReceiveEmptyTurn(20);
    errors.Take();
    // A catch-up doesn't ask at the first frame after a gap. It waits until five seconds have gone
    // by, first from 0, then from the request at 5.1: 9.0 is too early and 10.2 is 5.1 later.
    for (float now : {4.9f, 5.1f, 9.0f, 10.2f}) {
        m_Now = now;
        TurnsOfFrame();
        EXPECT_EQ(Told(), now == 5.1f || now == 10.2f ? "resend after 9\n" : "") << now;
    }
}

TEST_F(LockstepDriverTest, WhoLeavesWhileCatchingUpIsDoneWithIt) {
    GoOnline();
    LockstepReconnector& reconnector = *Singleton<LockstepReconnector>::GetInstance();
    reconnector.SetSceneLoading(true);
    reconnector.SetReconnecting(true);
    Singleton<LockstepReplay>::GetInstance()->StartReplay();
    reconnector.OnTurnsReceived(0, 1, 900);
    // Replay and reconnector are singletons as well. What the stop left set in them would still be
    // there in the next battle.
    m_Driver.StopLockstep();
    EXPECT_FALSE(m_Driver.IsOnReplaying() || m_Driver.Reconnecting() || reconnector.SceneLoading());
    EXPECT_EQ(reconnector.StopTurnId(), -1);
}

TEST_F(LockstepDriverTest, ATurnOfUnknownCommandsHasComeToo) {
    GoOnline();
    ClientBattleCSharpMessage::Msg_LockStepAction action;
    action.CmdType = 17;
    // The command can't be carried out, but its turn has to count as received, or the next one
    // would look like a gap.
    for (uint32_t turn : {0, 1, 2})
        m_Driver.ReceiveLockstepCmd(action, turn);
    EXPECT_EQ(m_Driver.CurReceiveTurnId(), 2u);
}

TEST_F(LockstepDriverTest, ATurnKeepsTheLatestCommandOfAKind) {
    const auto command = [](uint32_t turnId, int32_t objId, LockstepCmdType type, int32_t param) {
        return LockstepCmd{type, turnId, objId, {param}};
    };
    const auto paramsOf = [](const LockstepCmdBuffer& buffer, uint32_t turnId) {
        std::vector<int32_t> params;
        for (const LockstepCmd& each : buffer.CommandsOf(turnId))
            params.push_back(each.params[0]);
        return params;
    };
    using enum LockstepCmdType;
    LockstepCmdBuffer buffer(3);
    // With true, a command replaces the one of the same object and kind in its turn and takes over
    // its place: 5 goes where 1 was, giving 5, 2, 4. MOVE_STOP is another kind and stays beside
    // it. With false, 6 is added after 3.
    buffer.PutCmd(command(1, 7, MOVE_START, 1), true);
    buffer.PutCmd(command(1, 8, MOVE_START, 2), true);
    buffer.PutCmd(command(2, 7, MOVE_START, 3), true);
    buffer.PutCmd(command(1, 7, MOVE_STOP, 4), true); // later than the next turn's
    buffer.PutCmd(command(1, 7, MOVE_START, 5), true);
    buffer.PutCmd(command(2, 7, MOVE_START, 6), false); // offline both run
    EXPECT_EQ(paramsOf(buffer, 1), (std::vector{5, 2, 4}));
    EXPECT_EQ(paramsOf(buffer, 2), (std::vector{3, 6}));
    // A length of 3 has room for turns 0 to 2, so turn 3 is refused with an error.
    buffer.PutCmd(command(3, 7, MOVE_START, 1), true);
    EXPECT_EQ(errors.Take(), "command.TurnId is overflow TurnId:3  Length:3\n");
}

} // namespace
} // namespace client
