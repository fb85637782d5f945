/*
 * Checks what the client keeps about a player: backpack, cards, missions, achievements, chat,
 * counts and preferences. Messages of the server are built by hand and given to the managers of
 * UserGameData, and then the lists, their order and the lines sent to the statistics, the scripts
 * and the error log are compared. UserGameData is one shared object, so the fixture cleans it
 * before each test. Entering with a role after CleanUp stands for signing in again, which is how
 * the chat tests check what outlasts a session.
 */
#include "lobby/lobby_host.h"
#include "lobby/statistics_host.h"
#include "lobby/user_account_data.h"
#include "lobby/user_game_data.h"
#include "lobby/user_preference_data.h"
#include "support/error_lines.h"
#include "support/fake_clock.h"
#include "support/script_events.h"
#include "support/table_rows.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>

namespace client {
namespace {

using namespace ClientLobbyCSharpMessage;
using testing::ElementsAre;

// Writes each report as words into one line, so that a test can compare order and content at once.
// Take empties the line, which makes each check cover only what came since the last.
struct Statistics : StatisticsHost {
    void Bonus(int32_t diamonds, int32_t) override { lines += "diamonds " + std::to_string(diamonds) + " "; }
    void Bonus(const std::string& item, int32_t count, int32_t, int32_t) override {
        lines += item + "x" + std::to_string(count) + " ";
    }
    void OpenBox(const OrderedMap<int32_t, int32_t>& counts) override {
        lines += "box";
        for (const auto& [id, count] : counts)
            lines += " " + std::to_string(id) + ":" + std::to_string(count);
        lines += " ";
    }
    std::string Take() { return std::exchange(lines, {}); }
    std::string lines;
};

// The recorders are members and so exist before the constructor's body runs; what CleanUp reports
// is therefore caught as well.
class PlayerDataTest : public testing::Test {
protected:
    PlayerDataTest() { m_Data.CleanUp(); }

    // Accepts a member pointer or a function, as std::invoke handles both, so lists of values and
    // lists of pointers can be checked by their ids alike.
    template <typename T, typename M>
    static std::vector<int32_t> Ids(const std::vector<T>& list, M id) {
        std::vector<int32_t> ids;
        for (const T& entry : list)
            ids.push_back(std::invoke(id, entry));
        return ids;
    }
    static std::vector<int32_t> Texts(const std::vector<UserChatData::ChatMsgInfo>& messages) {
        return Ids(messages, [](const auto& message) { return static_cast<int32_t>(message.LastChatId); });
    }

    UserGameData& m_Data = UserGameData::Instance();
    Statistics m_Statistics;
    ScriptEvents m_Events;
    ErrorLines m_Errors;
};

Msg_BackpackItem Item(int32_t id, int32_t count, int32_t lookedOver = 0) {
    return {{}, id, count, lookedOver};
}

TEST_F(PlayerDataTest, TheBackpackFollowsTheServer) {
    BackpackItemManager& backpack = m_Data.BackpackItemMgr();
    // The full list at the start brings no bonus, since nothing in it is newly won. Items not yet
    // looked over come first, by id, and the looked-over 5 goes to the end.
    backpack.SetBackpackItems({Item(5, 3, 1), Item(9, 1), Item(2, 1)}, true, 2);
    EXPECT_THAT(Ids(backpack.BackpackItems(), [](const auto& item) { return item->ItemId; }),
                ElementsAre(2, 9, 5));
    EXPECT_EQ(m_Statistics.Take(), "");

    // A later message holds only changes. A count of 0 removes item 9, item 2 is as before and
    // isn't reported, and 5 is reported with its new count, not with the 2 it gained. Crystals are
    // reported twice, as diamonds and as an item.
    backpack.SetBackpackItems({Item(5, 5, 1), Item(9, 0), Item(2, 1), Item(ItemId::CRYSTALS, 7)}, false, 1);
    EXPECT_THAT(Ids(backpack.BackpackItems(), [](const auto& item) { return item->ItemId; }),
                ElementsAre(2, ItemId::CRYSTALS, 5));
    EXPECT_EQ(m_Statistics.Take(), "5x5 diamonds 7 10002x7 ");
    // Neither the fall of item 5 from 5 to 3 nor the crystals' rise from 7 to 9 is reported; the
    // last argument is 3 here, where the call above had 1.
    backpack.SetBackpackItems({Item(5, 3, 1), Item(ItemId::CRYSTALS, 9)}, false,
                              3); // lost some, bought others
    EXPECT_EQ(m_Statistics.Take(), "");

    Msg_Client2Lobby_NotifyItemBeLookOvered message;
    // Collects the items that haven't been looked over, to tell the server; 5 is left out because
    // it came with that mark.
    backpack.SetUpdateItemsMsg(message.BackpackItems);
    EXPECT_THAT(Ids(message.BackpackItems, &Msg_BackpackItem::ItemId), ElementsAre(2, ItemId::CRYSTALS));

    backpack.SetGainedItems({{{}, {Item(1, 1)}}, {{}, {}}});
    // Each call takes the next set out of the queue: first the one with an item, then the empty
    // one, then nothing. The result can't be asked for twice.
    EXPECT_EQ(backpack.GainedItems()->size(), 1u);
    EXPECT_EQ(backpack.GainedItems()->size(), 0u);
    EXPECT_FALSE(backpack.GainedItems());
}

TEST_F(PlayerDataTest, ASupplyBoxGivesCards) {
    // The row gives item 7 a worth of 40, which is the number that the first card's chips must
    // show.
    SetTableRows("Item", {{{"Id", "7"}, {"TranslateToExp", "40"}}});
    m_Data.BackpackItemMgr().SetUpdateProfCardsMsg({Item(7, 1, 2), Item(7, 1, 1), Item(8, 1, 1)});
    EXPECT_THAT(Ids(m_Data.BackpackItemMgr().ProfCards(), &SupplyBoxCardInfo::CardChipCount),
                ElementsAre(40, 0));
    // The statistics hear of the box after each card, with the counts so far: one 7, two 7s, then
    // the 8 as well. The 8 is counted although the talent table doesn't know it, and that is
    // logged as an error.
    EXPECT_EQ(m_Statistics.Take(), "box 7:1 box 7:2 box 7:2 8:1 ");
    EXPECT_EQ(m_Errors.Take(), "SetUpdateProfCardsMsg Tab_TalentCard is not exsit id:8\n");
}

Msg_MissionInfo Mission(int32_t id, int32_t state, int32_t type = 1, int32_t needLevel = 0) {
    Msg_MissionInfo mission;
    mission.MissionId = id;
    mission.State = state;
    mission.MissionType = type;
    mission.NeedLevel = needLevel;
    return mission;
}

// Missions that can be claimed, state 3, come first, then those in states 1 and 2 by id, then
// state 4 at the end. The 10 is the player's level: mission 3 needs just that and shows, mission 2
// needs 11 and doesn't.
TEST_F(PlayerDataTest, MissionsComeAndGo) {
    using Type = MissionManager::ModifiedType;
    MissionManager& missions = m_Data.MissionMgr();
    const auto shown = [&] {
        return Ids(missions.CurrentShowMissions(10), [](const auto& mission) { return mission->Id; });
    };
    Msg_Lobby2Client_RoleEnterResult role;
    role.Missions = {Mission(5, 4), Mission(3, 2, 1, 10), Mission(8, 3),
                     Mission(1, 1), Mission(2, 2, 1, 11), Mission(9, 3, 4)};
    missions.SetMissionInfos(role);
    EXPECT_THAT(shown(), ElementsAre(8, 1, 3, 5));
    // Mission 9 is of type 4 and isn't in the list, but its state 3 makes the award claimable. The
    // update to state 4 below takes that away.
    EXPECT_TRUE(missions.CanGetActMissionAward());

    missions.UpdateMission(1, 2, 3, Mission(9, 4, 4), Type::UPDATE);
    EXPECT_FALSE(missions.CanGetActMissionAward());
    // An update for a mission that isn't known yet brings it into the list.
    missions.UpdateMission(1, 2, 3, Mission(6, 2), Type::UPDATE);
    missions.UpdateMission(1, 2, 3, Mission(7, 2), Type::ADD);
    missions.UpdateMission(4, 2, 3, Mission(8, 2), Type::DELETE);
    EXPECT_THAT(shown(), ElementsAre(1, 3, 6, 5));
    // The first number of the latest update has been kept, 4 after the delete.
    EXPECT_EQ(missions.CurrentDailyActivity(), 4);

    // The mission with the id given, 1, is replaced by the new one, which takes its place in the
    // order.
    missions.SetRefreshNewMissionInfo({{}, true, true, 1, Mission(4, 2)});
    EXPECT_THAT(shown(), ElementsAre(3, 4, 6, 5));

    // Both lists hold an award with the id 1; the update reaches only the weekly one.
    missions.SetActivityAwards({{{}, 1, 0}}, {{{}, 1, 0}});
    missions.UpdateActivityAwardState(1, 2);
    EXPECT_EQ(missions.WeeklyActivityAwards()[0]->State, 2);
    EXPECT_EQ(missions.DailyActivityAwards()[0]->State, 0);
}

// State 2 can be claimed and comes first, then state 1 by id, then state 3. Setting the list sends
// events too, which are thrown away here so that later checks see only their own.
TEST_F(PlayerDataTest, AchievementsTellWhenSomethingCanBeClaimed) {
    const auto achievement = [](int32_t id, int32_t state) {
        Msg_Achievement record;
        record.Id = id;
        record.State = state;
        return record;
    };
    AchievementManager& achievements = m_Data.AchievementMgr();
    Msg_Lobby2Client_RoleEnterResult role;
    role.Achievements = {achievement(4, 3), achievement(2, 1), achievement(9, 2), achievement(1, 1)};
    achievements.SetCurrentAchievements(role);
    EXPECT_THAT(Ids(achievements.Achievements(), [](const auto& info) { return info->Id; }),
                ElementsAre(9, 1, 2, 4));
    EXPECT_TRUE(achievements.CanGetAward());
    m_Events.Take();

    achievements.UpdateAchievementInfo({{}, achievement(9, 3), {}});
    EXPECT_FALSE(achievements.CanGetAward());
    // When the last claimable one is gone, the main screen is told as well, so that its red point
    // can go out. An update that makes something claimable tells only the panel, and one for an
    // unknown id tells nobody.
    EXPECT_EQ(m_Events.Take(), "MissionPanel_UpdateAchievementInfo MainUIPanel_SetMissionRedPoint ");
    achievements.UpdateAchievementInfo({{}, achievement(1, 2), {}});
    EXPECT_TRUE(achievements.CanGetAward());
    EXPECT_EQ(m_Events.Take(), "MissionPanel_UpdateAchievementInfo ");
    achievements.UpdateAchievementInfo({{}, achievement(77, 2), {}});
    EXPECT_EQ(m_Events.Take(), "");
}

TEST_F(PlayerDataTest, FriendsWrite) {
    constexpr uint64_t OWN = 1, FRIEND = 2;
    m_Data.Guid = OWN;
    // An entry holds who wrote, to whom, and the lines. Only the friend's two count as unread, but
    // the history has all three.
    m_Data.SetChatInfo({{{}, FRIEND, OWN, {"hello", "there"}}, {{}, OWN, FRIEND, {"hi"}}});
    EXPECT_EQ(m_Data.FriendMsgCount(), 2);
    EXPECT_TRUE(m_Data.isHaveNewNews());
    // Asking for the history marks it as read, so even a look at its size changes the state. The
    // number of unread messages isn't touched by it.
    EXPECT_EQ(m_Data.GetFriendChatMsgs(FRIEND)->size(), 3u);
    EXPECT_FALSE(m_Data.isHaveNewNews()) << "what is read in the history is read";
    EXPECT_EQ(m_Data.GetFriendChatMsgs(3), nullptr);
    // One is taken off by hand and then the friend's two: 2 - 1 - 2 is -1. The count isn't held at
    // 0, so callers mustn't do both for the same lines.
    m_Data.ReadMsgNum(1);
    m_Data.ReadChatInfo(FRIEND);
    EXPECT_EQ(m_Data.FriendMsgCount(), -1);
    EXPECT_TRUE(m_Data.UnreadMsgList().empty());
}

TEST_F(PlayerDataTest, OfAFloodOnlyTheLastLinesAreKept) {
    constexpr uint64_t OWN = 4, FRIEND = 2;
    Msg_Lobby2Client_RoleEnterResult role;
    role.Guid = OWN;
    m_Data.InitGameData(role);
    for (int32_t i = 1; i <= 1000; ++i)
        m_Data.SetChatInfo({{{}, FRIEND, OWN, {std::to_string(i)}}});
    EXPECT_EQ(m_Data.FriendMsgCount(), 50);
    EXPECT_EQ(m_Data.GetFriendChatMsgs(FRIEND)->size(), 50u);
    EXPECT_EQ(m_Data.GetFriendChatMsgs(FRIEND)->front()->text, "951");
    EXPECT_EQ(m_Data.GetUnreadChatInfo(FRIEND).back()->text, "1000");
    m_Data.ReadChatInfo(FRIEND);
    EXPECT_EQ(m_Data.FriendMsgCount(), 0);
}

TEST_F(PlayerDataTest, WhoComesBackStillHasWhatFriendsSaid) {
    constexpr uint64_t OWN = 1, OTHER = 3, FRIEND = 2;
    // Cleaning up and starting again with a guid is what signing in does. The chat with friends is
    // found again by that guid, so the same player has it back and another gets nothing.
    const auto enter = [&](uint64_t guid) {
        Msg_Lobby2Client_RoleEnterResult role;
        role.Guid = guid;
        m_Data.CleanUp();
        m_Data.InitGameData(role);
    };
    enter(OWN);
    m_Data.SetChatInfo({{{}, FRIEND, OWN, {"hello"}}});
    m_Data.SetWorldMsg(Msg_Lobby2Client_ResponseWorldChatMsg::ResultType::SUCCESS, {{{}, 5, 7, "text", {}}});
    enter(OWN);
    EXPECT_EQ(m_Data.FriendMsgCount(), 1);
    EXPECT_TRUE(m_Data.GetIsHaveNewNews(FRIEND));
    EXPECT_EQ(m_Data.GetFriendChatMsgs(FRIEND)->size(), 1u);
    EXPECT_EQ(m_Data.LastChatId(), 0u); // the server tells them anew
    enter(OTHER);
    EXPECT_EQ(m_Data.FriendMsgCount(), 0);
    EXPECT_EQ(m_Data.GetFriendChatMsgs(FRIEND), nullptr);
}

// The server tells again what it doesn't know to be heard, behind the number of lines before.
TEST_F(PlayerDataTest, ALineThatIsToldAgainShowsOnce) {
    constexpr uint64_t OWN = 6, FRIEND = 2, OTHER = 3;
    const auto comeBack = [&](uint64_t heardBefore, const std::vector<std::string>& again) {
        Msg_Lobby2Client_RoleEnterResult role;
        role.Guid = OWN;
        m_Data.CleanUp();
        m_Data.InitGameData(role);
        m_Data.SetChatInfo({{{}, 0, heardBefore, {}}, {{}, FRIEND, OWN, again}});
    };
    const auto heard = [&] {
        std::string words;
        for (const auto& line : *m_Data.GetFriendChatMsgs(FRIEND))
            words += line->text + " ";
        return words;
    };
    comeBack(7, {"a"});
    // After 7 lines "a" is the 8th. The line of the other friend is the 9th and "c" the 10th; his
    // own "b" isn't counted, as the server doesn't tell it to him.
    m_Data.SetChatInfo({{{}, OTHER, OWN, {"x"}}, {{}, OWN, FRIEND, {"b"}}, {{}, FRIEND, OWN, {"c"}}});
    EXPECT_EQ(heard(), "a b c ");
    comeBack(9, {"c", "c", "c"}); // he says the same again
    EXPECT_EQ(heard(), "a b c c c ");
    comeBack(9, {"c", "c", "c"});
    comeBack(12, {"d"});
    EXPECT_EQ(heard(), "a b c c c d ");
    // The next line known would be 14; a 21st is taken although those between are missing. After
    // that, 3 and one line end at 4, far behind 21, and the line is taken as new instead of being
    // held for an old one.
    comeBack(20, {"e"}); // another device has heard those between
    comeBack(3, {"f"});  // an older file of players was put back
    EXPECT_EQ(heard(), "a b c c c d e f ");
}

TEST_F(PlayerDataTest, TheWorldChannelKeepsTheLastFifty) {
    using Result = Msg_Lobby2Client_ResponseWorldChatMsg::ResultType;
    m_Data.Guid = 1;
    std::vector<Msg_UserChatInfo> messages;
    // The ids run downwards, so the order that the channel shows must come from sorting. Odd ids
    // are written by player 1 himself.
    for (uint64_t id = 51; id > 0; --id)
        messages.push_back({{}, id % 2, id, "text", {}});
    // An answer that isn't a success leaves everything as it was, even with messages in it.
    m_Data.SetWorldMsg(Result::NONE, messages);
    EXPECT_EQ(m_Data.LastChatId(), 0u);
    m_Data.SetWorldMsg(Result::SUCCESS, messages);
    EXPECT_EQ(m_Data.WorldMsgs().size(), 50u);
    EXPECT_EQ(Texts(m_Data.WorldMsgs()).front(), 2);
    EXPECT_EQ(m_Data.LastChatId(), 51u);
    // Of the ids 2 to 51 the 25 even ones are by someone else. Asking for the unread also empties
    // them, as the two checks at the end show.
    EXPECT_EQ(m_Data.UnreadWorldMsgs().size(), 25u);
    // The 1 was dropped as too old and mustn't come back, the 51 is there already, and only 52 is
    // new. It pushes out the 2.
    m_Data.SetWorldMsg(Result::SUCCESS, {messages.back(), messages.front(), {{}, 2, 52, "text", {}}});
    EXPECT_EQ(Texts(m_Data.WorldMsgs()).front(), 3); // of what he knows nothing comes again
    EXPECT_EQ(m_Data.UnreadWorldMsgs().size(), 1u);
    EXPECT_TRUE(m_Data.UnreadWorldMsgs().empty());
}

TEST_F(PlayerDataTest, ANewRoleFindsNothingOfTheLast) {
    FakeClock clock;
    Msg_Lobby2Client_RoleEnterResult role;
    role.Guid = 5;
    // The same id comes twice; the later entry counts.
    role.ChargeCount = {{{}, 1, 2}, {{}, 1, 3}};
    role.BackpackItems = {Item(1, 1)};
    role.RefreshTime = "0430";
    m_Data.InitGameData(role);
    EXPECT_EQ(m_Data.GetChargeCount(1), 3);
    EXPECT_EQ(m_Data.RefreshTime().hour * 100 + m_Data.RefreshTime().minute, 430);
    m_Data.SetFinance(FinanceType::MONEY, 3);
    m_Data.CleanUp();
    EXPECT_EQ(m_Data.Guid + static_cast<uint64_t>(m_Data.GetChargeCount(1)), 0u);
    EXPECT_EQ(m_Data.IconId, -1);
    EXPECT_TRUE(m_Data.BackpackItemMgr().BackpackItems().empty());
    EXPECT_FALSE(m_Data.IsEnough(FinanceType::MONEY, 1));
    // The time is parsed when it is asked for, so after CleanUp the call throws. Ask only once a
    // role has been set.
    EXPECT_THROW(m_Data.RefreshTime(), FormatError);
}

TEST_F(PlayerDataTest, CountsStayWithinTheirBounds) {
    m_Data.SeeAdMaxCount = 3;
    // Seen 2 goes up to 3, 3 stays, and 5 is brought down to the limit.
    for (int32_t seen : {2, 3, 5}) {
        m_Data.TodaySeeAdCount = seen;
        m_Data.AddSeeAdCount();
        EXPECT_EQ(m_Data.TodaySeeAdCount, 3);
    }
    m_Data.SetUseWeeklyDoubleExpSuccessfully();
    EXPECT_EQ(m_Data.WeeklyDoubleExp, 0);
}

// Plays the part of the lobby that switches the music. It is on only if it is asked for and the
// preference allows it, so m_Music shows whether a change of the preference was applied. The roots
// keep the stored values apart from the real ones.
class PreferencesTest : public PlayerDataTest, LobbyHost {
protected:
    void SetMusicOn(bool isOn) override { m_Music = isOn && UserPreferenceData::IsOpenMusic(); }
    bool m_Music = true;
    TempRoots m_Roots;
};

TEST_F(PreferencesTest, LastAndApplyAtOnce) {
    // Without a stored value the defaults hold: music on, microphone closed.
    UserPreferenceData::DeletKey("keyIsOpenMusic");
    EXPECT_TRUE(UserPreferenceData::IsOpenMusic());
    EXPECT_FALSE(UserPreferenceData::MicIsOpen());
    UserPreferenceData::SetIsOpenMusic(false);
    EXPECT_FALSE(m_Music);
    EXPECT_FALSE(UserPreferenceData::IsOpenMusic());
    // The state is kept for each id, so setting 12 leaves 13 unset.
    UserPreferenceData::SetUnlockEffectPlayState(12, true);
    EXPECT_TRUE(UserPreferenceData::GetUnlockEffectPlayState(12));
    EXPECT_FALSE(UserPreferenceData::GetUnlockEffectPlayState(13));
    UserPreferenceData::SetSkillStickSensibility(0.5f);
    EXPECT_EQ(UserPreferenceData::SkillStickSensibility(), 0.5f);
}

TEST_F(PreferencesTest, SigningOutKeepsWhatTheLaunchFound) {
    UserAccountData::IsLaunch = true;
    UserAccountData::SetTestData("oak");
    UserAccountData::SetIsNeedRegister(true);
    // Being signed in ends the need to register, so the flag set just before is cleared by this
    // call.
    UserAccountData::SetIsLogin(true);
    EXPECT_FALSE(UserAccountData::IsNeedRegister());
    EXPECT_EQ(UserPreferenceData::LastAccount(), "oak");
    // Forgets the account both in memory and in the preferences, but leaves the launch flag, which
    // belongs to the program's start and not to the player.
    UserAccountData::CleanUp();
    EXPECT_EQ(UserPreferenceData::LastAccount() + UserAccountData::UserAccountID(), "");
    EXPECT_TRUE(UserAccountData::IsLaunch);
    EXPECT_FALSE(UserAccountData::IsLogin());
}

} // namespace
} // namespace client
