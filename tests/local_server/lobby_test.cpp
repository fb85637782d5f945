/*
 * Plays the lobby's clients and checks that what players earn, buy, open and lose comes out right,
 * and only once. A test usually signs in a TestClient, sets up the server's own Player, sends a
 * request and compares both the answer and the Player. Restart sends that state through the
 * players' file; references to a Player end with their server, so they have to be looked up anew.
 * Days, seasons and box times pass by moving m_Clock. Expect drops what came before the message it
 * looks for, so expectations follow the order of sending.
 */
#include "lobby_fixture.h"

#include "config/tables/tab_acticity_award_config.h"
#include "config/tables/tab_buy_box.h"
#include "config/tables/tab_item.h"
#include "config/tables/tab_talent_card.h"
#include "config/tables/tab_talent_card_level.h"
#include "config/tables/tab_time_box.h"
#include "config/tables/tab_treasure_box.h"
#include "config/tables/tab_user_exp.h"
#include "config/tables/table_manager.h"
#include "local_server/battles/battle_books.h"
#include "local_server/battles/matches.h"
#include "local_server/players/goals.h"
#include "local_server/players/possessions.h"
#include "local_server/players/supply_box.h"
#include "local_server/players/time_boxes.h"
#include "local_server/players/wardrobe.h"
#include "support/fake_clock.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <list>
#include <map>
#include <set>

namespace client {
namespace {

// A role belongs to its account: the same account gets the same Guid from a new server, and
// another account can neither enter with that Guid nor take the name.
TEST_F(LocalLobbyTest, APlayerIsKnownAgain) {
    uint64_t guid;
    {
        TestClient client(*m_Server);
        guid = client.Enter("Oak").Guid;
        client.Ask<Msg_Lobby2Client_ResponseConfig>(Msg_Client2Lobby_RequestConfig());
        client.Send(Msg_Client2Lobby_RequestFinishedCombatGuide());
        // Nothing here waits for an answer to the finished guide, so the Pong shows that the
        // server has handled it before the line closes.
        client.Ask<Msg_Pong>(Msg_Ping());
    }
    Restart();
    TestClient client(*m_Server);
    const auto role = client.Enter("Oak");
    EXPECT_EQ(role.Guid, guid);
    EXPECT_TRUE(role.IsCompleteNewPlayerGuide);

    // Nobody enters with another's role, takes his name, or plays twice.
    TestClient other(*m_Server);
    other.Ask<Msg_Lobby2Client_RequestLoginResult>(
        Msg_Client2Lobby_DirectLogin{{}, 0, "", "", "stranger", 0, ""});
    EXPECT_NE(
        other.Ask<Msg_Lobby2Client_RoleEnterResult>(Msg_Client2Lobby_RoleEnter{{}, guid, "", ""}).ResultCode,
        0);
    EXPECT_EQ(other
                  .Ask<Msg_Lobby2Client_CreateRoleResult>(
                      Msg_Client2Lobby_CreateRole{{}, "Oak", true, 1, 1, "", ""})
                  .ResultCode,
              1);

    // Who has missed the answer and asks again is no other.
    std::set<uint64_t> guids;
    // All three requests come from one account. The first makes Ash, the second repeats it, and
    // even the third, with another name, gets Ash's Guid, so the set holds one value.
    for (const char* name : {"Ash", "Ash", "Elm"})
        guids.insert(other
                         .Ask<Msg_Lobby2Client_CreateRoleResult>(
                             Msg_Client2Lobby_CreateRole{{}, name, true, 1, 1, "", ""})
                         .Guid);
    EXPECT_THAT(guids, testing::ElementsAre(m_Server->GetLobby().Players().FindByName("Ash")->guid));
    EXPECT_FALSE(m_Server->GetLobby().Players().FindByName("Elm"));
    // The same connection now signs in as Oak without a key, which counts as another device and
    // ends the first one's stay.
    other.Enter("Oak");
    client.Expect<Msg_Lobby2Client_OtherDeviceLogin>();
}

// Takes one gift and one group of cards through refusals and a Restart; neither may be lost, and
// the gift isn't given twice.
TEST_F(LocalLobbyTest, GiftsAndCardsStayWhatTheyBecame) {
    TestClient client(*m_Server);
    const auto role = client.Enter("Oak");
    const uint64_t guid = role.Guid;
    const int32_t gold = role.Gold;
    const auto mails =
        client.Ask<LuaMsg_Lobby2Client_ResponseUserMailList>(LuaMsg_Client2Lobby_RequestUserMailList());
    ASSERT_EQ(mails.UserMails.size(), 1u);
    const uint64_t mail = mails.UserMails[0].MailGuid;
    EXPECT_FALSE(
        client.Ask<LuaMsg_Lobby2Client_ResponseDeleteMail>(LuaMsg_Client2Lobby_RequestDeleteMail{{}, mail})
            .IsDeleteSuccess); // the gift is still in it
    // Reading a letter makes it no more fit for deletion: with its gift still inside it survives
    // the quick deletion as well.
    client.Ask<LuaMsg_Lobby2Client_ResponseReadMail>(LuaMsg_Client2Lobby_RequestReadMail{{}, mail});
    client.Ask<LuaMsg_Lobby2Client_ResponseDeleteMailsQuickly>(
        LuaMsg_Client2Lobby_RequestDeleteMailsQuickly());
    ASSERT_EQ(m_Server->GetLobby().Players().Find(guid)->mails.size(), 1u) << "the gift is cleared away";
    const LuaMsg_Client2Lobby_RequestGetMailAttachment take{{}, mail};
    // The new Gold is sent before the result, so the two must be awaited in this order; the other
    // way round the first would be dropped.
    EXPECT_EQ(client.Ask<LuaMsg_Lobby2Client_CurrencyChanged_Response>(take).Gold, gold + 500);
    EXPECT_TRUE(client.Expect<LuaMsg_Lobby2Client_ResponseGetMailAttachment>().IsGetSuccess);
    EXPECT_FALSE(client.Ask<LuaMsg_Lobby2Client_ResponseGetMailAttachment>(take).IsGetSuccess); // the second

    // Fills the group at index 1, which is CardGroup2 below since the index counts from 0. Type is
    // 0 when the cards are accepted, and a refused set leaves the group as it was.
    const auto set = [&](std::vector<int32_t> cards) {
        return client
            .Ask<LuaMsg_Lobby2Client_SetCardGroupInfo_Response>(
                LuaMsg_Client2Lobby_SetCardGroupInfo_Request{{}, 1, std::move(cards)})
            .Type;
    };
    EXPECT_EQ(set({2, 11}), 0);
    EXPECT_NE(set({1, 2}), 0);  // both for one slot
    EXPECT_NE(set({1, 14}), 0); // not his
    EXPECT_NE(set({11}), 0);    // no main weapon
    EXPECT_EQ(client
                  .Ask<LuaMsg_Lobby2Client_SetCardGroupIndex_Response>(
                      LuaMsg_Client2Lobby_SetCardGroupIndex_Request{{}, 1})
                  .GroupIndex,
              1);
    EXPECT_EQ(client
                  .Ask<LuaMsg_Lobby2Client_SetCardGroupIndex_Response>(
                      LuaMsg_Client2Lobby_SetCardGroupIndex_Request{{}, 3})
                  .GroupIndex,
              1);

    Restart();
    TestClient again(*m_Server);
    EXPECT_EQ(again.Enter("Oak").Gold, gold + 500);
    const auto groups =
        again.Ask<LuaMsg_Lobby2Client_GetCardGroup_Response>(LuaMsg_Client2Lobby_GetCardGroup_Request());
    EXPECT_EQ(groups.GroupIndex, 1);
    EXPECT_THAT(groups.CardGroup2, testing::ElementsAre(2, 11));
}

TEST_F(LocalLobbyTest, MissionsGrowWithBattlesAndPayOnce) {
    TestClient client(*m_Server);
    const auto role = client.Enter("Oak");
    constexpr int32_t DAILY = 3, COMPLETE = 3;
    EXPECT_EQ(std::ranges::count(role.Missions, DAILY, &Msg_MissionInfo::MissionType), 3);
    const auto mission = std::ranges::find(role.Missions, DAILY, &Msg_MissionInfo::MissionType);
    const auto replaced = client.Ask<Msg_Lobby2Client_ResponseRefeshDailyMission>(
        Msg_Client2Lobby_RequestRefeshDailyMission{{}, mission->MissionId});
    EXPECT_TRUE(replaced.RefeshResult);
    EXPECT_NE(replaced.NewMission->MissionId, mission->MissionId);

    Player& player = *m_Server->GetLobby().Players().Find(role.Guid);
    // One battle is all that 201 asks for, so this single count completes it without a battle
    // being fought.
    Goals::Count(player, Deed::BATTLES, 1);
    const Msg_Client2Lobby_RequestGetMissionAward claim{{}, 201}; // the first battle
    ASSERT_EQ(Goals::Find(player, 201)->State, COMPLETE);
    // The first claim brings 100 gold with the backpack's update and then its result; the second
    // is refused.
    EXPECT_EQ(client.Ask<Msg_Lobby2Client_UpdateBackpackItems>(claim).Gold, role.Gold + 100);
    EXPECT_TRUE(client.Expect<Msg_Lobby2Client_ResponseGetMissionAward>().GetResult);
    EXPECT_FALSE(client.Ask<Msg_Lobby2Client_ResponseGetMissionAward>(claim).GetResult);
    EXPECT_TRUE(Goals::Find(player, 202)); // the next one
}

TEST_F(LocalLobbyTest, EveryAwardIsPaidOnce) {
    constexpr int32_t DAILY = 3, COMPLETE = 3, FIRST_OF_DAY = 1, MANY_BATTLES = 1;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    Goals::Count(player, Deed::BATTLES, 5); // enough for one star
    const auto daily = std::ranges::find(player.goals.missions, DAILY, &Msg_MissionInfo::MissionType);
    daily->State = COMPLETE;
    // Place 1 is achievement 2, as ids count from 1; so the one claimed below, 1, keeps the level
    // its battles gave it.
    player.goals.achievements[1].Level = 50; // stars
    using Achievement = Msg_Lobby2Client_ResponseGetAchivementAward;
    using Stars = Msg_Lobby2Client_ResponseGetStarBonus;
    // Each entry makes one claim and tells whether it was paid. Ids are copied into the lambdas,
    // since a claim may change the lists they came from.
    const std::pair<const char*, std::function<bool()>> claims[] = {
        {"a day's goal",
         [&, id = daily->MissionId] {
             const Msg_Client2Lobby_RequestGetMissionAward claim{{}, id};
             return client.Ask<Msg_Lobby2Client_ResponseGetMissionAward>(claim).GetResult;
         }},
        {"an active day",
         [&] {
             const Msg_Client2Lobby_RequestGetActivityAward claim{{}, FIRST_OF_DAY};
             return client.Ask<Msg_Lobby2Client_ResponseGetActivityAward>(claim).GetResult;
         }},
        {"a deed",
         [&] {
             const Msg_Client2Lobby_RequestGetAchivementAward claim{{}, MANY_BATTLES};
             return client.Ask<Achievement>(claim).Type == Achievement::ResultType::SUCCESS;
         }},
        {"stars",
         [&, id = Goals::Stars(player).StarBonus.at(0).Id] {
             const Msg_Client2Lobby_RequestGetStarBonus claim{{}, id};
             return client.Ask<Stars>(claim).Result == Stars::ResultType::SUCCESS;
         }},
    };
    for (const auto& [what, claim] : claims) {
        // The first claim has to succeed, or the refusal of the second would prove nothing.
        EXPECT_TRUE(claim()) << what;
        EXPECT_FALSE(claim()) << "paid twice: " << what;
    }
}

TEST_F(LocalLobbyTest, ALevelTakesItsExperience) {
    Player player;
    const int32_t level = player.level;
    const int32_t needed = TableManager::GetUserExpByID(level, 0)->LvUpNeedExp;
    // Falls one short of the next level. The 3 that follow make needed + 2 in all, so the level
    // takes needed and 2 remain.
    AddExp(player, needed - 1);
    EXPECT_EQ(player.level, level);
    AddExp(player, 3);
    EXPECT_EQ(player.level, level + 1);
    EXPECT_EQ(player.exp, 2) << "it is kept, and brings the next level, too";
}

TEST_F(LocalLobbyTest, NobodyIsAmongTheBestWithoutABattleOrAsTheLastOfFew) {
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    constexpr int32_t MIST = 12, MIST_OF_TEAMS = 13, WAVES = 15, AMONG_THE_BEST = 4;
    constexpr uint32_t LONG = 61000, SHORT = 3000; // ms
    // How many places count depends on the battle: up to 5 in MIST, 2 in MIST_OF_TEAMS and 3 in
    // WAVES. Even the first place is worth nothing after a battle of 3000 ms.
    const struct {
        int32_t battle, place;
        uint32_t time;
        bool counts;
    } cases[] = {
        {MIST, 5, LONG, true},           {MIST, 6, LONG, false},  {MIST, 1, SHORT, false},
        {MIST_OF_TEAMS, 2, LONG, true},  {WAVES, 3, LONG, true}, // of seven
        {MIST_OF_TEAMS, 3, LONG, false}, {WAVES, 4, LONG, false},
    };
    for (const auto& each : cases) {
        const auto count = [&] { return player.goals.achievements.at(AMONG_THE_BEST - 1).Progress; };
        // Progress adds up over the cases, as all of them share one player, so only its growth
        // tells whether a battle counted.
        const int32_t before = count();
        CommonMessage::Msg_PlayerCombatData own;
        own.Rank = each.place;
        own.BattleTime = each.time;
        RecordBattle(player, own, each.battle, 0);
        EXPECT_EQ(count() > before, each.counts) << each.battle << " " << each.place;
    }
}

// For some minutes, and gives signs of life.
void StayFor(TestClient& client, FakeClock& clock, int32_t minutes) {
    // Goes in steps of 30 seconds, one more than the minutes need: 11 minutes make 23 steps, or
    // 11.5 minutes. Both clocks move together, and the Ping in each step keeps the client from
    // being let go for its silence.
    for (int32_t i = 0; i <= 2 * minutes; ++i) {
        client.Ask<Msg_Pong>(Msg_Ping());
        clock.nanoseconds += 30'000'000'000;
        clock.milliseconds += 30'000;
    }
}

TEST_F(LocalLobbyTest, WhoStaysOverMidnightHasTheNewDaysGift) {
    TestClient client(*m_Server);
    const auto role = client.Enter("Oak");
    ASSERT_TRUE(
        client.Ask<Msg_Lobby2Client_ResponseGetLoginAward>(Msg_Client2Lobby_RequestGetLoginAward()).Result);
    m_Server->GetLobby().Players().Find(role.Guid)->goals.canReplaceMission = false;
    // Only the time of day jumps; the time since the machine started stands still, so the client
    // isn't let go for a silent day.
    m_Clock.milliseconds += 86'400'000;
    // The server sends a fresh RoleEnterResult unasked when the day changes, and the gift in it is
    // another one, not yet taken.
    const auto next = client.Expect<Msg_Lobby2Client_RoleEnterResult>();
    EXPECT_EQ(next.LoginAwadInfo->LoginAwadState, 0);
    EXPECT_NE(next.LoginAwadInfo->LoginAwadId, role.LoginAwadInfo->LoginAwadId);
    EXPECT_TRUE(client.Expect<Msg_Lobby2Client_UpdateMissionData>().CanRefresh);
}

TEST_F(LocalLobbyTest, ASeasonEndsOnceForWhoFoughtInIt) {
    constexpr int32_t GOLD = 2, BONFIRE = 1000;
    constexpr int64_t MONTH = 31 * 86'400'000LL;
    auto client = std::make_unique<TestClient>(*m_Server);
    const uint64_t guid = client->Enter("Oak").Guid;
    // Looks the player up at each call, since the restart below replaces the server and with it
    // all its players.
    const auto player = [&]() -> Player& { return *m_Server->GetLobby().Players().Find(guid); };
    const auto fight = [&] {
        CommonMessage::Msg_PlayerCombatData own;
        own.UserGuid = guid;
        // Place 13 leaves a score of 1000 as it is, so a change seen below comes from the season.
        own.Rank = 13; // in the middle
        m_Server->GetLobby().GetMatches().Settle(guid, {own}, 12);
    };
    const auto frames = [&] {
        return client
            ->Ask<LuaMsg_Lobby2Client_GetPlayerIconFrameList_Response>(
                LuaMsg_Client2Lobby_GetPlayerIconFrameList_Request())
            .PlayerIconFrameList.size();
    };
    // Gives the old and the new score once after a season's end, and an empty list when asked
    // again.
    const auto told = [&] {
        const LuaMsg_Client2Lobby_RequestSettleSeasonData ask;
        return client->Ask<LuaMsg_Lobby2Client_ResponseSettleSeasonData>(ask).Score;
    };
    fight();
    player().score = BONFIRE;
    fight();
    EXPECT_EQ(player().score, BONFIRE) << "the season ends with each battle";
    EXPECT_EQ(frames(), 1u);
    m_Clock.milliseconds += MONTH;
    const auto next = client->Expect<Msg_Lobby2Client_RoleEnterResult>();
    EXPECT_TRUE(next.CanShowSeasonEnd);
    EXPECT_THAT(told(), testing::ElementsAre(BONFIRE, next.Score));
    EXPECT_TRUE(next.Score > 0 && next.Score < BONFIRE);
    EXPECT_THAT(told(), testing::IsEmpty());
    EXPECT_TRUE(client
                    ->Ask<LuaMsg_Lobby2Client_ResponseGetMailAttachmentsQuickly>(
                        LuaMsg_Client2Lobby_RequestGetMailAttachmentsQuickly())
                    .IsGetSuccess);
    EXPECT_TRUE(Has(player(), FRAME, GOLD));
    EXPECT_EQ(frames(), 2u);

    m_Clock.milliseconds += MONTH; // in which he doesn't fight
    EXPECT_EQ(client->Expect<Msg_Lobby2Client_RoleEnterResult>().Score, next.Score);
    fight();
    player().score = BONFIRE;
    // The client refers to the server that is about to end, so it goes first.
    client.reset();
    // This season ends while no server runs; the next one makes up for it by the time he enters,
    // with the same new score as in the first case.
    RestartAfter(MONTH);
    client = std::make_unique<TestClient>(*m_Server);
    EXPECT_EQ(client->Enter("Oak").Score, next.Score);
    EXPECT_THAT(told(), testing::ElementsAre(BONFIRE, next.Score));
}

// Once everybody had all heads, frames and titles, levels brought nothing, and there were no seasons.
TEST_F(LocalLobbyTest, WhoPlayedBeforeKeepsWhatHeShows) {
    constexpr int32_t OWL = 12, GOLD = 2, FAR_TRAVELLER = 4, SCORE = 2000;
    const uint64_t guid = TestClient(*m_Server).Enter("Oak").Guid;
    Player& old = *m_Server->GetLobby().Players().Find(guid);
    old.look.iconId = OWL;
    old.look.iconBgId = GOLD;
    old.tags = {{{}, FAR_TRAVELLER, 0, 0, true}};
    old.score = SCORE;
    old.level = 3;
    // Tells the lobby of changes made behind its back, so that the next server finds them in the
    // file.
    m_Server->GetLobby().NoteChange();
    Restart();
    TestClient client(*m_Server);
    EXPECT_EQ(client.Enter("Oak").Score, SCORE);
    const Player& player = *m_Server->GetLobby().Players().Find(guid);
    // The next server turns what he showed into possessions: head 12, frame 2 and title 4, but not
    // title 5, which he didn't show.
    EXPECT_TRUE(Has(player, HEAD, OWL) && Has(player, FRAME, GOLD) && Has(player, TITLE, FAR_TRAVELLER));
    EXPECT_FALSE(Has(player, TITLE, FAR_TRAVELLER + 1));

    const LuaMsg_Client2Lobby_RequestGetAwardBadgeLevels ask;
    // At level 3 with nothing awarded yet, the awards of levels 2 and 3 are waiting.
    EXPECT_THAT(client.Ask<LuaMsg_Lobby2Client_ResponseGetAwardBadgeLevels>(ask).BadgeLevels,
                testing::ElementsAre(2, 3));
    using Result = LuaMsg_Lobby2Client_ResponseGetBadgeAward;
    const LuaMsg_Client2Lobby_RequestGetBadgeAward take{{}, 9}; // one that he hasn't reached
    const int32_t boxes = CountOf(player, SUPPLY_BOX);
    // Asking for 9 pays what is due up to his own level, 3, and awardedLevel remembers it; the
    // second request finds nothing due.
    EXPECT_EQ(client.Ask<Result>(take).GetResult, Result::ResultCode::SUCCESS);
    EXPECT_GT(CountOf(player, SUPPLY_BOX), boxes);
    EXPECT_EQ(player.awardedLevel, 3);
    EXPECT_EQ(client.Ask<Result>(take).GetResult, Result::ResultCode::FAIL);
}

TEST_F(LocalLobbyTest, WhatWasEarnedAndLeftLyingComesByMail) {
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    // With a hundred of each deed the day's goals are fulfilled and the activity is at its
    // highest, but nothing is claimed.
    for (const Deed deed : {Deed::BATTLES, Deed::TRIBES, Deed::TOP_FIVE, Deed::WARRIORS})
        Goals::Count(player, deed, 100);
    std::map<int32_t, int32_t> expected, sent; // for the day's goals, and for being as active as one can
    // Awards are summed by item, since a goal and a step of activity can pay the same thing;
    // weekly rows don't belong to the day.
    for (const Msg_MissionInfo& mission : player.goals.missions)
        if (mission.MissionType == 3)
            expected[mission.Award[0].ItemId] += mission.Award[0].ItemCount;
    for (const auto& [id, rows] : TableManager::GetActicityAwardConfig())
        if (!rows[0]->IsWeeklyActivity)
            expected[rows[0]->ItemId] += rows[0]->ItemCount;
    const size_t letters = player.mails.size();
    m_Clock.milliseconds += 86'400'000;
    EXPECT_FALSE(client.Expect<Msg_Lobby2Client_RoleEnterResult>().IsReadAllMails);
    ASSERT_EQ(player.mails.size(), letters + 1);
    for (const LuaMsg_UserMailAttachData& gift : player.mails.back().AttatchItems)
        sent[gift.ItemId] += gift.ItemNum;
    EXPECT_EQ(sent, expected);
    m_Clock.milliseconds += 86'400'000; // a day on which he does nothing
    client.Expect<Msg_Lobby2Client_RoleEnterResult>();
    EXPECT_EQ(player.mails.size(), letters + 1);
}

TEST_F(LocalLobbyTest, ADayBeginsOnce) {
    constexpr int64_t DAY = 86'400'000; // milliseconds
    TestClient client(*m_Server);
    const Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    const auto takeGift = [&] {
        return client.Ask<Msg_Lobby2Client_ResponseGetLoginAward>(Msg_Client2Lobby_RequestGetLoginAward())
            .Result;
    };
    EXPECT_TRUE(takeGift());
    // The steps add up: from day 20,000 to 19,999, back to 20,000 and then to 19,960. None brings
    // a second gift: the return lands on the day already used, and a clock that was set back isn't
    // believed at once.
    for (const int32_t days : {-1, 1, -40}) { // the clock is set back and forth
        m_Clock.milliseconds += days * DAY;
        EXPECT_FALSE(takeGift()) << days;
    }
    StayFor(client, m_Clock, 11);
    // After more than 11 minutes the earlier date counts as the present. One day further is
    // 19,961, which lies before the day of the first gift and is still a new day.
    m_Clock.milliseconds += DAY; // it was ahead before
    client.Expect<Msg_Lobby2Client_RoleEnterResult>();
    EXPECT_FALSE(player.goals.hasLoginAward);
}

TEST_F(LocalLobbyTest, AClockThatWasAheadOnceStopsNothing) {
    constexpr int64_t DAY = 86'400'000; // milliseconds
    // Starts 365 days ahead of the fixture's usual day, 20,000, so that the box and the battle get
    // dates far in the future.
    m_Clock.milliseconds = 20'365 * DAY;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    TimeBoxes::Give(player);
    ASSERT_TRUE(TimeBoxes::Set(player, 0, TimeBoxes::BEING_UNTIED));
    const auto fight = [&] { m_Server->GetLobby().GetMatches().Settle(player.guid, {{}}, 12); };
    fight();

    // The clock is put right; 11 minutes of steady time make the server believe it and give up the
    // old dates.
    m_Clock.milliseconds = 20'000 * DAY;
    StayFor(client, m_Clock, 11);
    const int32_t minutes = TableManager::GetTimeBoxByID(player.timeBoxes[0].BoxKey, 0)->BoxTime;
    // OpenTime counts the seconds left: the box has its whole time before it again, say 3600 for
    // 60 minutes, and not a further year.
    EXPECT_EQ(TimeBoxes::Describe(player).TimeBoxList.at(0).OpenTime.Get(), std::to_string(minutes * 60));
    m_Clock.milliseconds += minutes * 60'000;
    EXPECT_EQ(TimeBoxes::Describe(player).TimeBoxList.at(0).State, TimeBoxes::OPEN);
    // He fights again under the corrected date, because a season without a battle of his wouldn't
    // touch his score.
    fight();
    player.score = 1000;
    client.Ask<Msg_Pong>(Msg_Ping());
    m_Clock.milliseconds += 31 * DAY;
    EXPECT_LT(client.Expect<Msg_Lobby2Client_RoleEnterResult>().Score, 1000) << "the season never ends";
}

// A home server starts with its machine, which hears only later how late it is.
TEST_F(LocalLobbyTest, AClockThatIsWrongAtFirstCostsNothing) {
    constexpr int32_t BONFIRE = 1000;
    constexpr int64_t DAY = 86'400'000; // milliseconds
    auto client = std::make_unique<TestClient>(*m_Server);
    const uint64_t guid = client->Enter("Oak").Guid;
    const auto player = [&]() -> Player& { return *m_Server->GetLobby().Players().Find(guid); };
    // A battle, a score, the week's activity and a box being untied: four things that a wrong date
    // could wipe out or finish too soon.
    m_Server->GetLobby().GetMatches().Settle(guid, {{}}, 12);
    player().score = BONFIRE;
    player().goals.weeklyActivity = 20;
    TimeBoxes::Give(player());
    ASSERT_TRUE(TimeBoxes::Set(player(), 0, TimeBoxes::BEING_UNTIED));
    const std::string openTime = player().timeBoxes[0].OpenTime;
    m_Server->GetLobby().NoteChange();
    // Each start is off by so many days from 20,000: to day 0, 19,930, 20,070 and 23,000.
    for (const int64_t days : {-20'000, -70, 70, 3000}) {
        RestartAfter(days * DAY);
        client = std::make_unique<TestClient>(*m_Server);
        client->Enter("Oak");
        for (const char* when : {"days off", "days off, and right again"}) {
            client->Ask<LuaMsg_Lobby2Client_GetTimeBoxInfo_Response>(
                LuaMsg_Client2Lobby_GetTimeBoxInfo_Request());
            EXPECT_EQ(player().score, BONFIRE) << days << when;
            EXPECT_EQ(player().goals.weeklyActivity, 20) << days << when;
            EXPECT_EQ(player().timeBoxes.at(0).State, TimeBoxes::BEING_UNTIED) << days << when;
            EXPECT_EQ(player().timeBoxes.at(0).OpenTime.Get(), openTime) << days << when;
            // Puts the clock right for the second pass, and leaves it at day 20,000 for the next
            // start.
            m_Clock.milliseconds = 20'000 * DAY;
        }
    }
    // A start 31 days later is believed, unlike one 70 or 3000 days later, so here the season does
    // end.
    RestartAfter(31 * DAY);
    EXPECT_LT(TestClient(*m_Server).Enter("Oak").Score, BONFIRE) << "a season's end was missed";
}

TEST_F(LocalLobbyTest, APurseHoldsWhatItCan) {
    constexpr int32_t MOST = std::numeric_limits<int32_t>::max();
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    // As many boxes as an int32_t can count, each worth more than 1, so that their price exceeds
    // what it can hold.
    Give(player, SUPPLY_BOX, MOST);
    const Tab_Item* box = TableManager::GetItemByID(SUPPLY_BOX, 0);
    ASSERT_GT(box->OutPrice, 1);
    EXPECT_TRUE(
        client.Ask<Msg_Lobby2Client_ResponseSellItem>(Msg_Client2Lobby_RequestSellItem{{}, SUPPLY_BOX, MOST})
            .SellResult);
    // The purse stops at the highest value and doesn't wrap around to a negative one.
    EXPECT_EQ(player.gold, MOST);
}

TEST_F(LocalLobbyTest, BoxesHoldWhatOneCanStillUse) {
    constexpr int32_t TOTEM = 16, TOTEM_CARD = 20016, MASTERED = 99, BOXES = 8;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    player.cards.clear();
    // He has every card mastered but the TOTEM, at level 0, which leaves it as the one card of use
    // to him.
    for (const int32_t id : TableManager::GetTalentCardKeysList())
        player.cards.push_back({{}, static_cast<uint64_t>(id), id, id == TOTEM ? 0 : MASTERED, 0});
    Give(player, PAINTED_BOX, BOXES);
    // Eight boxes in a row, since a single one might hold the card by chance.
    for (int32_t i = 0; i < BOXES; ++i)
        EXPECT_GT(std::ranges::count(client
                                         .Ask<Msg_Lobby2Client_ResponseOpenSupplyBox>(
                                             Msg_Client2Lobby_RequestOpenSupplyBox{{}, PAINTED_BOX, 0, 1})
                                         .BackpackItems,
                                     TOTEM_CARD, &Msg_BackpackItem::ItemId),
                  0);

    // Who has everything gets shards, and is sold no more.
    constexpr int32_t SHARDS_OF_ONE = 5, BECAME_SHARDS = 3;
    // back() is the TOTEM only as long as its key comes last in the table; otherwise it would stay
    // unmastered and the checks below fail.
    player.cards.back().CardLevel = MASTERED;
    // Items of the type WORDS can be in a box, too, so he has to own them all before it has
    // nothing new.
    for (const auto& [id, rows] : TableManager::GetItem())
        if (rows[0]->Type == WORDS)
            Give(player, id, 1);
    Give(player, PAINTED_BOX, 1);
    const int32_t shards = player.cardFragment;
    const auto items = client
                           .Ask<Msg_Lobby2Client_ResponseOpenSupplyBox>(
                               Msg_Client2Lobby_RequestOpenSupplyBox{{}, PAINTED_BOX, 0, 1})
                           .BackpackItems;
    EXPECT_EQ(std::ranges::count(items, BECAME_SHARDS, &Msg_BackpackItem::ItemBeLookOverd), 5);
    // Five things turn into 5 shards each, 25 in all.
    EXPECT_EQ(player.cardFragment, shards + SHARDS_OF_ONE * 5);
    player.gold = 1000;
    EXPECT_NE(client
                  .Ask<LuaMsg_Lobby2Client_BuySupplyBox_Response>(
                      LuaMsg_Client2Lobby_BuySupplyBox_Request{{}, 1, 1})
                  .Result,
              0);
    EXPECT_EQ(player.gold, 1000);
}

TEST_F(LocalLobbyTest, ACardIsAsRareAmongTheCardsAsInABox) {
    constexpr int32_t CARD = 3; // a Type of items
    size_t count = 0;
    for (const auto& [id, rows] : TableManager::GetItem())
        if (rows[0]->Type == CARD) {
            // The same card is listed twice, as an item for boxes and as a talent card; TypeId
            // leads from one to the other, and both must name the same Quality.
            EXPECT_EQ(TableManager::GetTalentCardByID(rows[0]->TypeId, 0)->Quality, rows[0]->Quality) << id;
            ++count;
        }
    // Without a single card among the items the loop would pass without checking anything.
    EXPECT_GT(count, 0u);
}

TEST_F(LocalLobbyTest, BoxesHoldCards) {
    constexpr int32_t PAINTED = 30002;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    const auto open = [&] {
        return client
            .Ask<Msg_Lobby2Client_ResponseOpenSupplyBox>(
                Msg_Client2Lobby_RequestOpenSupplyBox{{}, PAINTED, 0, 1})
            .BackpackItems.size();
    };
    const size_t cards = player.cards.size();
    const auto told = [&] { return client.Expect<Msg_Lobby2Client_UpdateBackpackItems>().BackpackItems; };
    ASSERT_EQ(CountOf(player, PAINTED), 1);
    // One request brings two messages: the backpack with 0 boxes left, then what was in the box.
    // Send and two Expects catch both, where Ask for the second would drop the first.
    client.Send(Msg_Client2Lobby_RequestOpenSupplyBox{{}, PAINTED, 0, 1});
    EXPECT_EQ(told().at(0).ItemCount, 0);
    std::set<int32_t> items;
    for (const Msg_BackpackItem& item : client.Expect<Msg_Lobby2Client_ResponseOpenSupplyBox>().BackpackItems)
        items.insert(item.ItemId);
    // The set drops repeated ids, so five different things must be in the box.
    EXPECT_EQ(items.size(), 5u);
    constexpr int32_t POT = 20015, TOTEM = 20016;
    EXPECT_EQ(items.count(POT) + items.count(TOTEM), 1u); // as it promises
    client.Send(Msg_Client2Lobby_RequestUseItem{{}, PAINTED, 1});
    EXPECT_TRUE(told().empty()); // the client has dropped it, and would show "0" of a new one
    EXPECT_EQ(CountOf(player, PAINTED), 0);
    EXPECT_EQ(player.cards.size(), cards + player.newCards.size());
    EXPECT_EQ(open(), 0u); // there is none left

    // The console's commands need the password that the server was started with, if any.
    const auto give = [&](const char* password) {
        client.Send(Msg_GM_Client2Lobby_AddBackpackItems{{}, {{{}, PAINTED, 2, 0}}, password});
        // The Pong shows that the command has been dealt with, whether or not it was followed,
        // before the boxes are counted.
        client.Ask<Msg_Pong>(Msg_Ping());
        return CountOf(player, PAINTED);
    };
    EXPECT_EQ(give(""), 0);
    m_Server->GetLobby().mastersPassword = "secret";
    EXPECT_EQ(give("guess"), 0);
    EXPECT_EQ(give("secret"), 2);
}

TEST_F(LocalLobbyTest, ATribeWearsTheSkinThatWasBought) {
    constexpr int32_t WOLF = 1, RAVEN = 2, OF_ANOTHERS_TRIBE = 7;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    const auto buy = [&](std::vector<int32_t> ids) {
        return client
                   .Ask<LuaMsg_Lobby2Client_BuyTribeSkinList_Response>(
                       LuaMsg_Client2Lobby_BuyTribeSkin_Request{{}, std::move(ids)})
                   .BuyType == 0;
    };
    // Changes old for skin and gives what the tribe wears then; 0 stands for no skin on either
    // side.
    const auto wear = [&](int32_t old, int32_t skin) {
        client.Ask<LuaMsg_Lobby2Client_UseTribeSkin_Response>(
            LuaMsg_Client2Lobby_UseTribeSkin_Request{{}, old, skin});
        return WornSkins(player, player.tribe);
    };
    EXPECT_FALSE(buy({WOLF})); // too dear
    player.gold = 2000;
    // One skin that he can't have spoils the whole purchase; WOLF isn't sold either.
    EXPECT_FALSE(buy({WOLF, OF_ANOTHERS_TRIBE}));
    EXPECT_TRUE(buy({WOLF, RAVEN}));
    // Both together cost 1300, and the refused purchases before took nothing: 2000 - 1300 = 700.
    EXPECT_EQ(player.gold, 700);
    EXPECT_EQ(ClothesOf(player)[0], -1);
    EXPECT_THAT(wear(0, WOLF), testing::ElementsAre(WOLF));
    EXPECT_GT(ClothesOf(player)[0], 0);
    EXPECT_THAT(wear(WOLF, RAVEN), testing::ElementsAre(RAVEN));
    EXPECT_THAT(wear(RAVEN, OF_ANOTHERS_TRIBE), testing::ElementsAre(RAVEN)); // he hasn't got it
    EXPECT_THAT(wear(RAVEN, 0), testing::IsEmpty());
}

TEST_F(LocalLobbyTest, WordsOfTheWheelChangePlaces) {
    constexpr int32_t DANGER = 3, LAUGH = 11, CRY = 13, WOW = 16;
    TestClient client(*m_Server);
    client.Enter("Oak");
    // Puts a card at a place, then reads the wheel back from the list; a card with a negative
    // CardIndex isn't on the wheel.
    const auto put = [&](int32_t card, int32_t place) {
        client.Ask<LuaMsg_Lobby2Client_SetCommunicationList_Response>(
            LuaMsg_Client2Lobby_SetCommunicationList_Request{{}, card, place});
        std::array<int32_t, 4> wheel{};
        for (const LuaMsg_CommunicationData& each :
             client
                 .Ask<LuaMsg_Lobby2Client_GetCommunicationList_Response>(
                     LuaMsg_Client2Lobby_GetCommunicationList_Request())
                 .CommunicationList)
            if (each.CardIndex >= 0)
                wheel.at(static_cast<size_t>(each.CardIndex)) = each.CardId;
        return wheel;
    };
    EXPECT_THAT(put(DANGER, 1), testing::ElementsAre(1, DANGER, LAUGH, WOW));
    // Card and place swap: DANGER goes from 1 to 3, and WOW, which was there, takes 1.
    EXPECT_THAT(put(DANGER, 3), testing::ElementsAre(1, WOW, LAUGH, DANGER));
    EXPECT_THAT(put(CRY, 0), testing::ElementsAre(1, WOW, LAUGH, DANGER)); // he hasn't got it
    // Places run from 0 to 3, so 4 changes nothing.
    EXPECT_THAT(put(DANGER, 4), testing::ElementsAre(1, WOW, LAUGH, DANGER));
}

TEST_F(LocalLobbyTest, TiedBoxesOpenWithTimeOrForCrystals) {
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    // Five are given but four places exist; the fifth is dropped.
    for (int32_t i = 0; i < 5; ++i)
        TimeBoxes::Give(player);
    ASSERT_EQ(player.timeBoxes.size(), 4u); // there is room for no more
    const auto set = [&](int32_t place, int32_t state) {
        return client
                   .Ask<LuaMsg_Lobby2Client_SetTimeBoxInfo_Response>(
                       LuaMsg_Client2Lobby_SetTimeBoxInfo_Request{{}, place, state})
                   .Type == 0;
    };
    // The key is copied now, because the box it belongs to is gone once it has been opened.
    const int32_t key = player.timeBoxes[0].BoxKey;
    const Tab_TimeBox& row = *TableManager::GetTimeBoxByID(key, 0);
    const int32_t item = std::stoi(row.BoxLv);
    const auto open = [&] {
        return client
            .Ask<Msg_Lobby2Client_ResponseOpenSupplyBox>(
                Msg_Client2Lobby_RequestOpenSupplyBox{{}, item, key, 1})
            .BackpackItems.size();
    };
    EXPECT_TRUE(set(0, TimeBoxes::BEING_UNTIED));
    EXPECT_FALSE(set(1, TimeBoxes::BEING_UNTIED)); // one at a time
    // BoxTime is in minutes. One second before its end the box gives nothing, and with that second
    // added it opens.
    m_Clock.milliseconds += row.BoxTime * 60'000 - 1000;
    EXPECT_EQ(open(), 0u) << "it opens before its time";
    m_Clock.milliseconds += 1000;
    EXPECT_GE(open(), 3u);
    EXPECT_EQ(player.timeBoxes.size(), 3u);

    player.diamond = 0;
    // The other way costs diamonds: with none it is refused, with 100 the box opens and some are
    // taken.
    EXPECT_FALSE(set(1, TimeBoxes::OPEN));
    player.diamond = 100;
    EXPECT_TRUE(set(1, TimeBoxes::OPEN));
    EXPECT_LT(player.diamond, 100);
}

TEST_F(LocalLobbyTest, ATiedBoxThatTakesLongerHoldsMoreAndWhatItPromises) {
    TestClient client(*m_Server);
    const Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    // These remember the previous row through std::exchange. Each row must exceed the one before
    // in things, time and price, and the first must exceed 0; so the rows have to stand in rising
    // order.
    int32_t minutes = 0, price = 0;
    size_t count = 0;
    for (const auto& [id, rows] : TableManager::GetTimeBox()) {
        SCOPED_TRACE(rows[0]->BoxIcon);
        const Tab_Item& box = *TableManager::GetItemByID(std::stoi(rows[0]->BoxLv), 0);
        const std::vector<int32_t> items =
            SupplyBox(player).Draw(box, [&](int32_t limit) { return m_Server->GetLobby().Random(limit); });
        EXPECT_EQ(items.size(), static_cast<size_t>(rows[0]->MinNum));
        EXPECT_GT(items.size(), std::exchange(count, items.size()));
        EXPECT_GT(rows[0]->BoxTime, std::exchange(minutes, rows[0]->BoxTime));
        EXPECT_GT(rows[0]->Price, std::exchange(price, rows[0]->Price));
        // The box's first treasure level may lead to a row of promised things. If it does, exactly
        // one of the drawn items is from it; if not, isSure is never true and 0 is expected.
        const Tab_TreasureBox* sure = TableManager::GetTreasureBoxByID(box.GetTreasureLevelIdbyIndex(0), 0);
        const auto isSure = [&](int32_t item) {
            return sure && sure->ItemList.find(std::to_string(item)) != std::string::npos;
        };
        EXPECT_EQ(std::ranges::count_if(items, isSure), sure ? 1 : 0);
    }
}

TEST_F(LocalLobbyTest, WhatIsBoughtIsPaidFor) {
    constexpr int32_t WOODEN_BOX = 1; // a row of the shop
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    const int32_t price = TableManager::GetBuyBoxByID(WOODEN_BOX, 0)->BuyNumber;
    const int32_t boxes = CountOf(player, SUPPLY_BOX);
    // Enough for four: after buying three at once the price of one is left.
    player.gold = 4 * price;
    client.Ask<LuaMsg_Lobby2Client_BuySupplyBox_Response>(
        LuaMsg_Client2Lobby_BuySupplyBox_Request{{}, WOODEN_BOX, 3});
    EXPECT_EQ(player.gold, price) << "the price of one for three";
    EXPECT_EQ(CountOf(player, SUPPLY_BOX), boxes + 3);

    LuaMsg_TalentCardData& card = player.cards.at(0);
    const int32_t id = TableManager::GetTalentCardByID(card.CardId, 0)->GetLvAttrbyIndex(0);
    const Tab_TalentCardLevel& next = *TableManager::GetTalentCardLevelByID(id, 0);
    // One copy and one coin more than needed; both must be left over after the improvement.
    card.CardExp = next.LvUpExp + 1;
    player.gold = next.LvUpGold + 1;
    const LuaMsg_Client2Lobby_LevelUpCard_Request improve{{}, card.CardId};
    EXPECT_TRUE(client.Ask<LuaMsg_Lobby2Client_LevelUpCard_Response>(improve).levelUpResult);
    EXPECT_EQ(card.CardLevel, 1);
    EXPECT_EQ(card.CardExp, 1) << "the copies can be used again";
    EXPECT_EQ(player.gold, 1);
}

TEST_F(LocalLobbyTest, WhatHasAPriceCanBeSold) {
    constexpr int32_t WOODEN = 30001;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    const int32_t gold = player.gold, price = TableManager::GetItemByID(WOODEN, 0)->OutPrice;
    const auto sell = [&](int32_t count) {
        return client
            .Ask<Msg_Lobby2Client_ResponseSellItem>(Msg_Client2Lobby_RequestSellItem{{}, WOODEN, count})
            .SellResult;
    };
    // Asking for more than he has sells nothing, not even the two that are there.
    EXPECT_FALSE(sell(3)); // he has two
    EXPECT_TRUE(sell(2));
    EXPECT_EQ(player.gold, gold + 2 * price);
    // At a price of 0 the comparison above would hold without any payment.
    EXPECT_GT(price, 0);
}

TEST_F(LocalLobbyTest, ABattlePaysOnce) {
    TestClient client(*m_Server);
    const auto role = client.Enter("Oak");
    Player& player = *m_Server->GetLobby().Players().Find(role.Guid);
    // Switched on to see it used up by one battle: ExpMultiple is 2 afterwards and the switch is
    // off.
    player.isDoubleExpOn = true;
    const int32_t boxes = CountOf(player, SUPPLY_BOX);
    CommonMessage::Msg_PlayerCombatData own;
    own.UserGuid = role.Guid;
    own.Rank = 1;
    own.EliminateTribeNum = 4;
    own.BattleTime = 600000;
    // His client itself reports the battle: first place, four tribes beaten, 600000 ms. The same
    // request is sent three times in all, twice here and once to the next server.
    const Msg_Client2Lobby_RequestBattleSettlement request{{}, true, 0, {own}};
    // The settlement is sent before the combat result, hence Ask for the one and Expect for the
    // other.
    const auto settlement = client.Ask<LuaMsg_Lobby2Client_ResponseBattleSettlement>(request);
    EXPECT_GT(settlement.AddExp, 0);
    const LuaMsg_PlayerCombatSettlementData gains = settlement.PlayerSettlementDataList.at(0);
    EXPECT_GT(gains.AddGold, 0);
    EXPECT_EQ(client.Expect<Msg_Lobby2Client_ResponseCombatResult>().BattleCount, 1);
    client.Ask<Msg_Lobby2Client_ResponseCombatResult>(request); // clients ask until they have heard
    EXPECT_EQ(player.battleCount, 1);
    EXPECT_EQ(player.gold, role.Gold + gains.AddGold);
    EXPECT_EQ(CountOf(player, SUPPLY_BOX), boxes + 1); // for the victory
    EXPECT_EQ(settlement.ExpMultiple, 2);
    EXPECT_FALSE(player.isDoubleExpOn) << "it lasts for more than one battle";
    EXPECT_EQ(player.deeds.KillCount, 4);
    EXPECT_EQ(Goals::Find(player, 211)->Process, 4); // tribes to beat

    Restart(); // killed before he heard its answer
    TestClient again(*m_Server);
    const int32_t gold = again.Enter("Oak").Gold;
    const auto told = again.Ask<LuaMsg_Lobby2Client_ResponseBattleSettlement>(request);
    // Compares the written messages as a whole, so the settlement told after the Restart may not
    // differ in a single field.
    EXPECT_EQ(WriteMessage(told), WriteMessage(settlement));
    const auto result = again.Expect<Msg_Lobby2Client_ResponseCombatResult>();
    EXPECT_EQ(result.BattleCount, 1);
    EXPECT_EQ(result.Type, Msg_Lobby2Client_ResponseCombatResult::ResultType::SUCESS);
    EXPECT_EQ(m_Server->GetLobby().Players().Find(role.Guid)->gold, gold);
}

// He asks for it once more, whichever way he goes, until another battle has begun.
TEST_F(LocalLobbyTest, WhoIsPaidAsTheServerEndsHearsItFromTheNextOne) {
    constexpr int32_t MIST = 12;
    using Settlement = LuaMsg_Lobby2Client_ResponseBattleSettlement;
    using Result = Msg_Lobby2Client_ResponseCombatResult;
    uint64_t guid;
    {
        TestClient client(*m_Server);
        guid = client.Enter("Oak").Guid;
        Fight({guid}, MIST);
        client.Ask<Msg_Lobby2Client_RequestQuitBattleResult>(Msg_Client2Lobby_RequestQuitBattle());
    }
    // A copy, because the server and its players end before it is compared.
    const Player paid = *m_Server->GetLobby().Players().Find(guid);
    // The settlement has to match what he had after the first payment, and his battles and gold
    // must not have grown since.
    const auto expectPaid = [&](const Settlement& settlement) {
        EXPECT_EQ(settlement.CurExp, paid.exp);
        EXPECT_EQ(settlement.PlayerSettlementDataList.at(0).Score, paid.score);
        const Player& player = *m_Server->GetLobby().Players().Find(guid);
        EXPECT_EQ(player.battleCount, 1);
        EXPECT_EQ(player.gold, paid.gold);
    };
    Restart();
    {
        TestClient client(*m_Server);
        client.Enter("Oak");
        // The first way to ask is for the combat result; the second, after another Restart, is to
        // quit the battle once more. Both bring the old settlement.
        expectPaid(client.Ask<Settlement>(Msg_Client2Lobby_RequestCombatResult()));
        EXPECT_EQ(client.Expect<Result>().Type, Result::ResultType::SUCESS);
    }
    Restart();
    TestClient client(*m_Server);
    client.Enter("Oak");
    expectPaid(client.Ask<Settlement>(Msg_Client2Lobby_RequestQuitBattle()));
    // A new battle makes the server forget the settled one, so when this one ends without worth
    // there is nothing to repeat and the answer is EXCEPTION.
    Fight({guid}, MIST);
    Restart(); // before that one was worth anything
    TestClient again(*m_Server);
    again.Enter("Oak");
    EXPECT_EQ(again.Ask<Result>(Msg_Client2Lobby_RequestCombatResult()).Type, Result::ResultType::EXCEPTION);
}

TEST_F(LocalLobbyTest, ImprovedCardsPayWhoCarriesThem) {
    CommonMessage::Msg_PlayerCombatData own;
    own.Rank = 1;
    own.BattleTime = 600000;
    // Each name makes a new player, so the pay of the three can differ only by the improved card.
    // The id -1 matches no card and gives the plain pay.
    const auto pay = [&](const char* name, int32_t card) {
        TestClient client(*m_Server);
        own.UserGuid = client.Enter(name).Guid;
        Player& player = *m_Server->GetLobby().Players().Find(own.UserGuid);
        const auto improved = std::ranges::find(player.cards, card, &LuaMsg_TalentCardData::CardId);
        if (improved != player.cards.end())
            improved->CardLevel = 3;
        return client
            .Ask<LuaMsg_Lobby2Client_ResponseBattleSettlement>(
                Msg_Client2Lobby_RequestBattleSettlement{{}, true, 0, {own}})
            .PlayerSettlementDataList.at(0)
            .AddGold;
    };
    constexpr int32_t STONE = 1, JAVELIN = 2; // only the first is carried
    const int32_t plain = pay("Oak", -1);
    // At level 3 a carried card adds three tenths: 100 gold would become 130. One that isn't
    // carried adds nothing.
    EXPECT_EQ(pay("Ash", STONE), plain * 13 / 10);
    EXPECT_EQ(pay("Elm", JAVELIN), plain);
}

// Friends speak of the same ones.
TEST_F(LocalLobbyTest, EveryBotHasANameOfItsOwn) {
    constexpr int32_t MIST = 12;
    TestClient client(*m_Server);
    const uint64_t guid = client.Enter("Oak").Guid;
    Matches& matches = m_Server->GetLobby().GetMatches();
    // With no time to call others he needn't wait for people, and bots take the remaining places.
    matches.m_CallTime = {};
    ASSERT_TRUE(matches.Join(guid, MIST));
    while (!matches.Rooms().Of(guid))
        matches.Run();
    std::set<std::string> names;
    for (const CommonMessage::Msg_User& user : matches.Rooms().Of(guid)->GetInfo().users)
        names.insert(user.Nickname);
    EXPECT_EQ(names.size(), matches.m_Tribes);
    EXPECT_FALSE(names.contains(""));
}

TEST_F(LocalLobbyTest, WhereAllFightAllNobodyHasAFriend) {
    constexpr int32_t MIST = 12;
    // A list leaves its clients where they are. A growing vector would copy them and destroy the
    // originals, and that closes their sockets.
    std::list<TestClient> clients;
    Matches& matches = m_Server->GetLobby().GetMatches();
    uint64_t guid = 0;
    for (int32_t i = 0; i < 8; ++i) {
        guid = clients.emplace_back(*m_Server).Enter("Oak " + std::to_string(i)).Guid;
        ASSERT_TRUE(matches.Join(guid, MIST));
    }
    // The waiting ends only now; with no time to wait from the start, the eight might be sent into
    // separate battles.
    matches.m_CallTime = {};
    while (!matches.Rooms().Of(guid))
        matches.Run();
    std::map<int32_t, int32_t> people; // by the number of their side
    // A bot adds 0 but still creates the entry for its side. Eight people alone on their sides and
    // one side for the bots make nine entries.
    for (const CommonMessage::Msg_User& user : matches.Rooms().Of(guid)->GetInfo().users)
        people[user.TeamType] += user.IsAI ? 0 : 1;
    EXPECT_EQ(people.size(), clients.size() + 1);
    for (const auto& [side, count] : people)
        EXPECT_LE(count, 1) << side;
}

// Bots that come in waves join the other team, and nobody would ever overcome a wave with people in it.
TEST_F(LocalLobbyTest, AgainstWavesAllPeopleAreInOneTeam) {
    constexpr int32_t WAVES = 15;
    std::list<TestClient> clients;
    Matches& matches = m_Server->GetLobby().GetMatches();
    std::vector<uint64_t> guids;
    for (int32_t i = 0; i < 6; ++i) {
        guids.push_back(clients.emplace_back(*m_Server).Enter("Oak " + std::to_string(i)).Guid);
        ASSERT_TRUE(matches.Join(guids.back(), WAVES));
    }
    matches.m_CallTime = {};
    while (!matches.Rooms().Of(guids.back()))
        matches.Run();
    // Six people are more than fit into one team, so the last is in another room than the first.
    EXPECT_NE(matches.Rooms().Of(guids.back()), matches.Rooms().Of(guids.front()));
    for (const BattleRoom& room : matches.Rooms().All()) {
        EXPECT_EQ(room.GetInfo().users.size(), 10u);
        for (const CommonMessage::Msg_User& user : room.GetInfo().users)
            EXPECT_TRUE(user.IsAI || user.TeamType == 0) << user.Nickname;
    }
}

TEST_F(LocalLobbyTest, WhoNeverCameToABattleLosesNothing) {
    constexpr int32_t MIST = 12;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    player.score = 100;
    player.isDoubleExpOn = true;
    Matches& matches = m_Server->GetLobby().GetMatches();
    matches.m_CallTime = {};
    ASSERT_TRUE(matches.Join(player.guid, MIST));
    // The room is made but he is never admitted to it; that is what tells this case from leaving a
    // battle.
    while (!matches.Rooms().Of(player.guid))
        matches.Run();
    client.Ask<LuaMsg_Lobby2Client_CancelMatchResult>(LuaMsg_Client2Lobby_RequestCancelMatch());
    EXPECT_FALSE(matches.Rooms().Of(player.guid));
    EXPECT_EQ(player.score, 100);
    EXPECT_EQ(player.battleCount, 0);
    EXPECT_TRUE(player.isDoubleExpOn); // for the next one
}

TEST_F(LocalLobbyTest, DoubleExperienceIsPaidOnceForABattle) {
    using Request = Msg_Client2Lobby_RequestUseWeeklyDoubleExp;
    using Answer = Msg_Lobby2Client_ResponseUseWeeklyDoubleExp;
    TestClient client(*m_Server);
    Player& player = *m_Server->GetLobby().Players().Find(client.Enter("Oak").Guid);
    player.weeklyDoubleExp = 2;
    const auto use = [&] { return client.Ask<Answer>(Request{{}, Request::DoubleExpType::WEEKLY}); };
    EXPECT_EQ(use().UseType, Answer::DoubleExpType::WEEKLY); // of which the client takes one off
    // The second use succeeds, but its answer names another type than WEEKLY, so that the client
    // doesn't take off a second one; the server has taken one of the two.
    const Answer again = use();
    EXPECT_EQ(again.UseResult, Answer::UseResultCode::SUCCESS);
    EXPECT_NE(again.UseType, Answer::DoubleExpType::WEEKLY);
    EXPECT_EQ(player.weeklyDoubleExp, 1);
}

// Its server is killed before it ends, and who lost his way there can't come back with a newer game.
TEST_F(LocalLobbyTest, ABrokenBattlePaysForWhatWasDone) {
    constexpr int32_t MIST = 12;
    {
        TestClient client(*m_Server);
        const uint64_t guid = client.Enter("Oak").Guid;
        Matches& matches = m_Server->GetLobby().GetMatches();
        // A battle of one tribe is full with him alone, so a single Run makes the room.
        matches.m_Tribes = 1;
        ASSERT_TRUE(matches.Join(guid, MIST));
        matches.Run();
        ASSERT_TRUE(matches.Rooms().Of(guid));
        LuaMsg_PlayerCombatSettlementData deeds;
        deeds.EliminateTribeNum = 3;
        // His client reports the deeds itself while the battle lasts; the Pong shows that the
        // server has got them.
        client.Send(deeds);
        client.Ask<Msg_Pong>(Msg_Ping());
    }
    EXPECT_NE(TestClient(*m_Server).ShakeHands("99.0.0"), 0);
    Restart();
    TestClient client(*m_Server);
    const auto role = client.Enter("Oak");
    // The next server sends the settlement unasked when he enters.
    const auto settlement = client.Expect<LuaMsg_Lobby2Client_ResponseBattleSettlement>();
    EXPECT_GE(settlement.PlayerSettlementDataList.at(0).AddScore, 0);
    EXPECT_GT(settlement.PlayerSettlementDataList.at(0).AddGold, 0);
    TestClient again(*m_Server);
    EXPECT_GT(again.Enter("Oak").Gold, role.Gold);
    EXPECT_EQ(m_Server->GetLobby().Players().Find(role.Guid)->battleCount, 1); // paid once
}

// Also who has beaten nobody yet.
TEST_F(LocalLobbyTest, ABrokenBattlePaysForTheTimeInIt) {
    constexpr int32_t MIST = 12;
    // The number of turns that fill a minute, plus one because the division rounds down.
    constexpr uint32_t A_MINUTE = 60000 / TURN_TIME + 1;
    {
        TestClient client(*m_Server);
        const BattleRoom& room = Fight({client.Enter("Oak").Guid}, MIST);
        // Fight has set m_TurnTime to 1 ms, so the clock moves by 1 ms for each Run and not by
        // TURN_TIME for each turn.
        while (room.TurnCount() < A_MINUTE) {
            m_Clock.nanoseconds += 1'000'000;
            m_Server->GetLobby().GetMatches().Run();
        }
        m_Clock.nanoseconds += 10'000'000'000;
        m_Server->GetLobby().GetMatches().Run();
    }
    Restart();
    TestClient client(*m_Server);
    client.Enter("Oak");
    const auto settlement = client.Expect<LuaMsg_Lobby2Client_ResponseBattleSettlement>();
    EXPECT_GE(settlement.PlayerSettlementDataList.at(0).AddGold, 20);
    // Time alone earns gold, at least 20 here, but leaves the score as it was.
    EXPECT_EQ(settlement.PlayerSettlementDataList.at(0).AddScore, 0);
}

TEST_F(LocalLobbyTest, EachFriendLeavesAnAbsentOneAsManyLinesAsAreKept) {
    uint64_t ashGuid = 0;
    {
        // Ash must have entered once, so that there is a role to leave lines for, and is away by
        // the time they are sent.
        TestClient ash(*m_Server);
        ashGuid = ash.Enter("Ash").Guid;
    }
    size_t count = 0;
    for (const char* name : {"Oak", "Elm"}) {
        TestClient client(*m_Server);
        Player& player = *m_Server->GetLobby().Players().Find(client.Enter(name).Guid);
        player.friends = {ashGuid};
        player.toSay = {1, 60};
        // All 60 are sent first; then each gets an answer whose SendResult adds 1 if the line was
        // kept. Of 120 lines from both friends 100 are kept.
        for (int32_t i = 0; i < 60; ++i)
            client.Send(Msg_Client2Lobby_SendChatMsg{{}, 0, ashGuid, std::to_string(i), 1});
        for (int32_t i = 0; i < 60; ++i)
            count += client.Expect<Msg_Lobby2Client_ReceiveChatMsg>().SendResult;
    }
    EXPECT_EQ(count, 100u); // whoever says more learns that it won't be heard
    TestClient ash(*m_Server);
    ash.Enter("Ash");
    EXPECT_EQ(ash.Expect<Msg_Lobby2Client_ReceiveChatMsg>().FriendMsgs.size(), 1 + count); // and their number
}

TEST_F(LocalLobbyTest, FriendsTalkAndGoIntoBattleTogether) {
    TestClient oak(*m_Server), ash(*m_Server);
    const uint64_t oakGuid = oak.Enter("Oak").Guid, ashGuid = ash.Enter("Ash").Guid;
    // Only sends; who reads the outcome differs, as a refusal goes back to the speaker and an
    // accepted line to his friend.
    const auto say = [&](TestClient& client, uint64_t to) {
        client.Send(Msg_Client2Lobby_SendChatMsg{{}, 0, to, "hello", 1});
    };
    say(oak, ashGuid);
    EXPECT_FALSE(oak.Expect<Msg_Lobby2Client_ReceiveChatMsg>().SendResult); // a stranger yet

    const auto found =
        oak.Ask<LuaMsg_Lobby2Client_ResponseSearchfriend>(LuaMsg_Client2Lobby_RequestSearchfriend{{}, "As"});
    ASSERT_EQ(found.SearchFriends.size(), 1u);
    oak.Send(LuaMsg_Client2Lobby_RequestAddfriend{{}, found.SearchFriends[0].FriendGuid, "please"});
    EXPECT_TRUE(ash.Expect<LuaMsg_Lobby2Client_ResponseIsHaveFriendRequest>().IsHaveFriendRequest);
    // Friendship needs both: Ash is told of the request and agrees to it by Oak's Guid, and after
    // that a line gets through.
    ash.Ask<LuaMsg_Lobby2Client_ResponseAgreeToAddFriend>(
        LuaMsg_Client2Lobby_RequestAgreeToAddFriend{{}, oakGuid});
    say(oak, ashGuid);
    EXPECT_EQ(ash.Expect<Msg_Lobby2Client_ReceiveChatMsg>().FriendMsgs.at(0).SenderGuid, oakGuid);

    constexpr int32_t TEAM_BATTLE = 13;
    oak.Send(LuaMsg_Client2Lobby_InviteFriend_Request{{}, ashGuid, TEAM_BATTLE});
    EXPECT_EQ(ash.Expect<LuaMsg_Lobby2Client_ReceivedTeamInvite_Response>().InviteFriendInfo->SendInviteGuid,
              oakGuid);
    // Accepting informs both sides: Ash gets the team of two, Oak gets the acceptance.
    ash.Send(LuaMsg_Client2Lobby_AccpetInvite_Request{{}, oakGuid, true});
    EXPECT_EQ(ash.Expect<LuaMsg_Lobby2Client_TeamStateChange_Response>().TeamInfo.size(), 2u);
    EXPECT_TRUE(oak.Expect<LuaMsg_Lobby2Client_AccpetInvite_Response>().IsAccpet);

    ash.Send(LuaMsg_Client2Lobby_RequestUnfriend{{}, oakGuid});
    oak.Expect<LuaMsg_Lobby2Client_ResponseUnfriend>(); // both ask for their lists anew
    for (TestClient* client : {&oak, &ash})
        EXPECT_TRUE(
            client->Ask<LuaMsg_Lobby2Client_ResponseFriendList>(LuaMsg_Client2Lobby_RequestFriendList())
                .Friends.empty());
}

} // namespace
} // namespace client
