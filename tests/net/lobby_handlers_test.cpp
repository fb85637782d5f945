/*
 * Hands lobby messages straight to the registered handlers, without a connection, and checks what
 * comes of them: changes in UserGameData and one string of everything that was heard. That string
 * joins the script events, what the fixture was told as NetHost and the statistics calls. The game
 * data are a singleton that outlives a test, so the fixture cleans them before each one. Tests
 * that send several messages rely on their order, since each message finds the data as the one
 * before left them.
 */
#include "lobby/statistics_host.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "net/lobby/lobby_handlers.h"
#include "net/lobby/lobby_network_system.h"
#include "net_fixture.h"
#include "support/script_events.h"

namespace client {
namespace {

using namespace ClientLobbyCSharpMessage;

class LobbyHandlersTest : public NetFixture, StatisticsHost {
protected:
    // Cleaning the data may itself raise events, so these are taken and dropped last; otherwise
    // the first After would return them too.
    LobbyHandlersTest() {
        RegisterLobbyHandlers(m_Dispatch);
        RegisterRewardHandlers(m_Dispatch);
        m_Data.CleanUp();
        m_Events.Take();
    }

    // What the player, the scripts and the analytics hear of the message.
    template <AMessage M>
    std::string After(const M& message) {
        m_Dispatch.Dispatch(M::s_Info.id, message);
        // All three sources are emptied as they are read, so a later call has just its own
        // message. The parts stand by source and not by time: statistics come last even if they
        // were called first.
        return m_Events.Take() + Told() + std::exchange(m_Statistics, {});
    }

    void StartBattle(int32_t level) override { m_Statistics += "start " + std::to_string(level) + " "; }
    void FinishedBattle(int32_t level) override { m_Statistics += "finish " + std::to_string(level) + " "; }
    void CompleteMission(int32_t id) override { m_Statistics += "mission " + std::to_string(id) + " "; }

    UserGameData& m_Data = UserGameData::Instance();
    MessageDispatch m_Dispatch;
    ScriptEvents m_Events;

private:
    std::string m_Statistics;
};

TEST_F(LobbyHandlersTest, TheBackpackTellsThePanels) {
    Msg_Lobby2Client_UpdateBackpackItems items;
    items.BackpackItems = {{{}, 5, 1, 0}};
    items.Gold = 30;
    items.Level = 4;
    EXPECT_EQ(After(items), "MainUIPanel_SetPlayerInfo BackpackPanel_UpdateItemDataList(30) "
                            "GloblePanel_UpdateUserData ");
    EXPECT_EQ(m_Data.Lv, 4);
    EXPECT_EQ(m_Data.BackpackItemMgr().BackpackItems().size(), 1u);
}

TEST_F(LobbyHandlersTest, OnlyWhatWasGrantedCounts) {
    using DoubleExp = Msg_Lobby2Client_ResponseUseWeeklyDoubleExp;
    m_Data.WeeklyDoubleExp = 2;
    // Each of these two lacks something: the weekly one failed, and the successful one was
    // permanent. So the count stays 2 until the third message, weekly and successful, takes it to
    // 1.
    After(DoubleExp{{}, DoubleExp::DoubleExpType::WEEKLY, DoubleExp::UseResultCode::FAIL});
    After(DoubleExp{{}, DoubleExp::DoubleExpType::PERMANENT, DoubleExp::UseResultCode::SUCCESS});
    EXPECT_EQ(m_Data.WeeklyDoubleExp, 2);
    After(DoubleExp{{}, DoubleExp::DoubleExpType::WEEKLY, DoubleExp::UseResultCode::SUCCESS});
    EXPECT_EQ(m_Data.WeeklyDoubleExp, 1);

    m_Data.CurrentLoginAwardState = 0;
    // The panel hears of a failure too, but the state stays 0 until a message reports success.
    EXPECT_EQ(After(Msg_Lobby2Client_ResponseGetLoginAward{{}, false, true}),
              "LoginAwardMessageBoxPanel_SetGetAwardResult(False,True) ");
    EXPECT_EQ(m_Data.CurrentLoginAwardState, 0);
    After(Msg_Lobby2Client_ResponseGetLoginAward{{}, true, true});
    EXPECT_EQ(m_Data.CurrentLoginAwardState, 1);

    EXPECT_EQ(After(Msg_Lobby2Client_ResponseGetMissionAward{{}, false, 7}), "");
    EXPECT_EQ(After(Msg_Lobby2Client_ResponseGetMissionAward{{}, true, 7}), "mission 7 ");
    EXPECT_EQ(After(Msg_Lobby2Client_ResponseRefeshDailyMission{}), "");
    using Bonus = Msg_Lobby2Client_ResponseGetStarBonus;
    EXPECT_EQ(After(Bonus{{}, Bonus::ResultType::FAILED, {}}),
              "MissionPanel_UpdateAchievementStarBonus(False) ");
}

TEST_F(LobbyHandlersTest, WhatTheServerLeavesOutStaysAsItIs) {
    Msg_StarBonusInfo stars;
    stars.Stars = 12;
    m_Data.AchievementMgr().SetCurrentStarBonus(stars);
    After(Msg_Lobby2Client_UpdateAchievementInfo());
    using Bonus = Msg_Lobby2Client_ResponseGetStarBonus;
    // Success without any star info must not replace the 12 stars with an empty record.
    After(Bonus{{}, Bonus::ResultType::SUCCESS, {}});
    EXPECT_EQ(m_Data.AchievementMgr().Stars(), 12);

    Msg_Lobby2Client_UpdateMission update;
    update.UpdateType = Msg_Lobby2Client_UpdateMission::ModifiedType::UPDATE;
    update.CurrentDailyActivity = 5;
    After(update);
    Msg_Lobby2Client_ResponseRefeshDailyMission refresh;
    // A refresh that succeeded but brings no missions keeps the daily activity of 5 that the
    // update set.
    refresh.RefeshResult = true;
    After(refresh);
    EXPECT_TRUE(m_Data.MissionMgr().CurrentShowMissions(99).empty());
    EXPECT_EQ(m_Data.MissionMgr().CurrentDailyActivity(), 5);

    m_Events.Take();
    // A role that says nothing of achievements or login awards leaves the stars at 12 and opens no
    // award panel.
    m_Data.InitGameData(Msg_Lobby2Client_RoleEnterResult());
    EXPECT_THAT(m_Events.Take(), Not(testing::HasSubstr("ShowLoginAwardPanel")));
    EXPECT_EQ(m_Data.AchievementMgr().Stars(), 12);
}

TEST_F(LobbyHandlersTest, RefusalsReachThePlayer) {
    Msg_Lobby2Client_RoleEnterResult role;
    // With result code 1 the role's data are not taken over, so the 99 gold don't arrive.
    role.ResultCode = 1;
    role.Gold = 99;
    After(role);
    EXPECT_EQ(m_Data.Gold, 0);
    // The text for result 2 comes from this row, which has to be there before the message is
    // handled.
    SetTableRows("StrDictionary", {{{"Id", "1048"}, {"EnDictionary", "taken"}}});
    EXPECT_EQ(After(Msg_Lobby2Client_CreateRoleResult{{}, 2, "Oak", true, 0}),
              "RegisterPanel_CreatRoleResultInfo(taken) ");
    EXPECT_EQ(After(Msg_Lobby2Client_TooManyOperations()), "box 29013 ");
    EXPECT_EQ(After(Msg_Lobby2Client_OtherDeviceLogin()), "box 29333 ");
    // Presses OK in the box opened last, 29333. The logout comes from its callback and not from
    // the message itself.
    m_OnOK();
    EXPECT_EQ(Told(), "logout ");
    m_Errors.Take();
}

TEST_F(LobbyHandlersTest, NobodyInheritsAnothersBag) {
    Msg_Lobby2Client_RoleEnterResult oak, ash;
    oak.BackpackItems = {{{}, 5, 1, 0}};
    After(oak);
    EXPECT_EQ(m_Data.BackpackItemMgr().BackpackItems().size(), 1u);
    // The second role has an empty bag, so the size falls from 1 to 0: entering replaces the items
    // instead of adding to them.
    After(ash);
    EXPECT_EQ(m_Data.BackpackItemMgr().BackpackItems().size(), 0u);
}

TEST_F(LobbyHandlersTest, WhoIsSignedInAgainStaysWhereHeIs) {
    EXPECT_EQ(After(Msg_Lobby2Client_ResponseConfig()), "SignedIn lobby ");
    // The fixture's IsOnLobbyScene is still false here, so the handlers must tell the second
    // sign-in from the first by something else.
    EXPECT_EQ(After(Msg_Lobby2Client_ResponseConfig()), "SignedIn "); // he may be in a battle
}

TEST_F(LobbyHandlersTest, BattlesEndWithAResult) {
    using Result = Msg_Lobby2Client_ResponseCombatResult;
    EXPECT_EQ(After(Result{{}, Result::ResultType::EXCEPTION, 2}),
              "WaitingPanel_MessagesPair(63,1,True) "); // of a battle before this one
    EXPECT_EQ(After(Result{{}, Result::ResultType::UNDONE, 2}), "");
    // Of the three results, success is the one that reaches the statistics, and a single message
    // brings both the start and the finish.
    EXPECT_EQ(After(Result{{}, Result::ResultType::SUCESS, 5}),
              "WaitingPanel_MessagesPair(63,1,True) start 1004 finish 1004 ");
}

TEST_F(LobbyHandlersTest, NoticesHaveTheirLineBreaks) {
    // The text holds a backslash followed by n as well as a real line break, and both end up as
    // line breaks. In this first message the last field is empty, and then the notice isn't
    // stored.
    After(Msg_Lobby2Client_RequestNoticeMessageResult{{}, "a", "one\\ntwo\nthree", ""});
    EXPECT_EQ(m_Data.NoticeText, "");
    After(Msg_Lobby2Client_RequestNoticeMessageResult{{}, "a", "one\\ntwo\nthree", "c"});
    EXPECT_EQ(m_Data.NoticeText, "one\ntwo\nthree");
}

TEST_F(LobbyHandlersTest, ScriptsGetTheirOwnMessages) {
    EXPECT_THAT(After(Msg_Lobby2Client_LuaMessage{{}, 150, "bytes"}),
                testing::StartsWith("LuaNetwork.ReceiveLobbyMessage(150,"));
    // Another message under the same id is ignored.
    m_Dispatch.Dispatch(Msg_Lobby2Client_LuaMessage::s_Info.id, Msg_Pong());
    EXPECT_EQ(m_Events.Take(), "");
}

} // namespace
} // namespace client
