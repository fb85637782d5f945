/*
 * Fills small config tables by hand, lets the roster container create the fighters of a battle
 * from them, and checks what each fighter was given: rule, looks, talents, side and place of
 * birth. The tables, the global settings and the container that Choose returns are shared state
 * behind singletons, so a test sets its special rows, picks the scene through Choose, adds
 * fighters and only then has them generated. Two tests feed the container or the manager with
 * player data as an online battle delivers it, and look at team mates and scores.
 */
#include "battle/books/tribe_choose_data_container.h"
#include "config/settings/global_config.h"
#include "protocol/battle_messages.h"
#include "support/battle_fixture.h"

#include <set>

namespace client {
namespace {

// Starts each test from one complete chain of rows: rule 1 leads to AI row 1, and that to a body,
// clothes, a special skill and talents. A test that needs other rules or birth points replaces
// just those tables.
class RosterTest : public BattleFixture {
protected:
    // Body 1 is male and body 2 leaves the cell out. The AI row offers bodies 99 and 2, and as 99
    // has no row here, 2 is the one choice that can work.
    RosterTest() {
        SetTableRows("ObjTribeBaseAttr", {{{"Id", "1"}, {"IsMale", "1"}}, {{"Id", "2"}}});
        SetTableRows("TribeAIBaseInfo", {{{"Id", "1"},
                                          {"TribeBaseId_1", "99"},
                                          {"TribeBaseId_2", "2"},
                                          {"CurMerCount", "3"},
                                          {"MaxMerCount", "5"},
                                          {"BornImpactId", "8"},
                                          {"FemaleSkinPackageId_2", "4"},
                                          {"TalentCardPackageId_1", "6"}}});
        SetRules({{{"Id", "1"}}});
        // Two of the ten item slots are used. The others are set to -1 explicitly, which stands
        // for an empty slot.
        TableCells clothes{{"Id", "4"}, {"ItemShowId1", "41"}, {"ItemShowId2", "42"}};
        for (const char* none : {"ItemShowId3", "ItemShowId4", "ItemShowId5", "ItemShowId6", "ItemShowId7",
                                 "ItemShowId8", "ItemShowId9", "ItemShowId10"})
            clothes[none] = "-1";
        SetTableRows("SkinPackage", {clothes});
        // Both items bring a head, so the later one has to win (241 over 141). Item 42 has -1 for
        // the hand, which must leave the 143 of item 41 in place.
        SetTableRows("ItemShow",
                     {{{"Id", "41"}, {"Model_Head", "141"}, {"Model_Hand", "143"}, {"Show_Special", "-1"}},
                      {{"Id", "42"}, {"Model_Head", "241"}, {"Model_Hand", "-1"}, {"Show_Special", "7"}}});
        SetTableRows("ItemShowSpecial", {{{"Id", "7"}, {"Type", "1"}, {"SkillID", "777"}}});
        SetTableRows("TalentCardPackage",
                     {{{"Id", "6"}, {"TalentCardId_1", "61"}, {"TalentCardId_2", "-1"}}});
        // Cards 62 and 63 compete for slot 5. With weight 0 against 10 the draw can only give 63,
        // which keeps the tests independent of the random numbers.
        SetTableRows("TalentCard", {{{"Id", "61"}, {"TalentSlot", "1"}, {"RandomWeight", "1000"}},
                                    {{"Id", "62"}, {"TalentSlot", "5"}, {"RandomWeight", "0"}},
                                    {{"Id", "63"}, {"TalentSlot", "5"}, {"RandomWeight", "10"}}});
        // Fallback values for whatever the rows don't provide. They differ from one another, so a
        // test can tell which default ended up in which field.
        GlobalSettings settings;
        settings.DefaultMerCount = 4;
        settings.DefaultDodgeSkillId = 11;
        settings.DefaultCampsiteConfigId = 12;
        settings.DefaultTauntSkillId = 13;
        GlobalConfig::Use(settings);
    }
    // The settings are global and would outlive the fixture, so empty ones are put back for the
    // tests that follow.
    ~RosterTest() override { GlobalConfig::Use({}); }

    // The last argument holds the cells a row gets when it doesn't name them itself: scene 1,
    // equal rates, and -1 for no limit on score or count. A rule in a test therefore shows only
    // what is special about it.
    static void SetRules(const std::vector<TableCells>& rules) {
        SetRows("TribeAIRule", rules,
                {{"CopySceneId", "1"},
                 {"RandomRate", "1"},
                 {"MinScore", "-1"},
                 {"MaxScore", "-1"},
                 {"MaxCount", "-1"},
                 {"AIBaseInfoId", "1"}});
    }

    // Writes the scene row before making scene 1 the current one, so that the row is there when it
    // is looked up. The result refers to the manager's own container: changes made through it stay
    // visible to later calls on the manager.
    TribeChooseDataContainer& Choose(BattleType type, const char* mode) {
        SetTableRows("CopyScene", {{{"Id", "1"},
                                    {"BattleType", std::to_string(static_cast<int32_t>(type))},
                                    {"BattleMode", mode},
                                    {"PlayerNumPerTeam", "2"}}});
        CombatManager::Instance().SetCurBattleCopySceneId(1);
        return CombatManager::Instance().GetTribeChooseDataContainer();
    }
};

TEST_F(RosterTest, ABotIsMadeFromItsRule) {
    TribeChooseDataContainer& roster = Choose(BattleType::CASUAL, "1");
    roster.AddAIForStandAloneByTeam(TeamType::THREE, "AI");
    roster.GenerateTribeChooseDatasInfo();
    const TribeChooseData& bot = roster.TribeChooseDataList().at(0);
    EXPECT_EQ(bot.AIRuleId, 1);
    EXPECT_EQ(bot.TribeBaseID, 2); // the other one doesn't exist
    EXPECT_FALSE(bot.IsMale);
    EXPECT_EQ(bot.BornCurMerCount, 3);
    EXPECT_EQ(bot.BornMaxMerCount, 5);
    EXPECT_EQ(bot.BornImpactId, 8);
    // Head 241 comes from item 42 and hand 143 from item 41. The two zeros are the parts for which
    // neither item has a model.
    EXPECT_EQ(bot.Clothes, (std::vector{241, 0, 143, 0}));
    // The special of item 42 supplies skill 777, which takes precedence over the default 11. The
    // next two values have no such source and fall back to 12 and 13.
    EXPECT_EQ(bot.DodgeSkillId, 777);
    EXPECT_EQ(bot.CampsiteConfigId, 12);
    EXPECT_EQ(bot.TauntId, 13);
    // One card is 61 from the talent package, the other the main weapon 63 drawn for slot 5. The
    // package's second cell is -1 and adds nothing.
    EXPECT_EQ(bot.TalentInfo.Size(), 2u);
    EXPECT_TRUE(bot.TalentInfo.Contains(61));
    EXPECT_EQ(bot.GetPlayerMainWeaponTalentId(), 63);
    EXPECT_EQ(bot.ForceType, ForceType::ENEMY);
    EXPECT_EQ(bot.TeamColor, TeamColor::THREE);
    EXPECT_EQ(errors.Take(), "");
}

TEST_F(RosterTest, RulesAreForSomeScoresAndNotForEverybody) {
    // Rule 1 fits any score but only two bots, rules 2 and 3 meet between 200 and 201, and rule 4
    // belongs to another scene.
    SetRules({{{"Id", "1"}, {"MaxCount", "2"}},
              {{"Id", "2"}, {"MinScore", "100"}, {"MaxScore", "200"}},
              {{"Id", "3"}, {"MinScore", "201"}, {"MaxScore", "300"}},
              {{"Id", "4"}, {"CopySceneId", "2"}}});
    TribeChooseDataContainer& roster = Choose(BattleType::CASUAL, "1");
    roster.AddAIForStandAloneByCount(10);
    // A score of 200 lies exactly on the upper bound of rule 2, so bounds include their ends and
    // rule 3 stays out. Of ten bots two can take rule 1, and the other eight are left with rule 2.
    roster.TryInitTribeChooseData(0, 200);
    std::map<int32_t, int32_t> counts;
    for (const TribeChooseData& bot : roster.TribeChooseDataList())
        ++counts[bot.AIRuleId];
    EXPECT_EQ(counts, (std::map<int32_t, int32_t>{{1, 2}, {2, 8}}));

    SetRules({{{"Id", "4"}, {"CopySceneId", "2"}}});
    roster.AddAIForStandAloneByCount(1);
    roster.TryInitTribeChooseData(0, 200);
    // Compares only the beginning, since a bot without a rule may cause further complaints after
    // these two.
    EXPECT_TRUE(errors.Take().starts_with(
        "Table TribeAIRule is wrong for copySceneId 1 , for not have valid tribeAIRule id\n"
        "Table TribeAIRule is wrong for copySceneId 1 , randomRuleId is -1\n"));
    // Even without a rule the bot counts as initialised.
    EXPECT_TRUE(roster.TribeChooseDataList()[0].IsInited);
}

TEST_F(RosterTest, TeamsBeginAroundPlacesOfTheirOwn) {
    std::vector<TableCells> points;
    // Points get their ids from their position, starting at 1: group 5 holds 1 to 3, group 9 holds
    // 4 to 6, and points 7 and 8 belong to no group.
    for (int32_t group : {5, 5, 5, 9, 9, 9, -1, -1})
        points.push_back({{"PointType", "1"}, {"TeamType", std::to_string(group)}});
    SetPoints(points);
    TribeChooseDataContainer& roster = Choose(BattleType::CASUAL, "2");
    for (TeamType team : {TeamType::ONE, TeamType::TWO, TeamType::ONE, TeamType::TWO, TeamType::ONE})
        roster.AddAIForStandAloneByTeam(team, "");
    roster.GenerateTribeChooseDatasInfo();
    std::map<TeamType, std::set<int32_t>> pointsOf;
    for (const TribeChooseData& bot : roster.TribeChooseDataList())
        pointsOf[bot.TeamType].insert(bot.ScenePointBornID);
    const std::set<int32_t> first{1, 2, 3};
    // As many different points as the team has members, so no two of them share one.
    EXPECT_EQ(pointsOf[TeamType::ONE].size(), 3u);
    EXPECT_EQ(pointsOf[TeamType::TWO].size(), 2u);
    EXPECT_NE(first.contains(*pointsOf[TeamType::ONE].begin()),
              first.contains(*pointsOf[TeamType::TWO].begin()));
    // A set is sorted, so its smallest and largest id are enough: if both lie within 1 to 3, so
    // does everything between them.
    for (const auto& [team, ids] : pointsOf)
        EXPECT_EQ(first.contains(*ids.begin()), first.contains(*ids.rbegin()));
    EXPECT_EQ(errors.Take(), "");

    // Three teams now want a group of their own and there are two, so the third bot added from
    // here ends up without a point.
    roster.AddAIForStandAloneByCount(0);
    for (TeamType team : {TeamType::ONE, TeamType::TWO, TeamType::THREE})
        roster.AddAIForStandAloneByTeam(team, "");
    roster.GenerateTribeChooseDatasInfo();
    EXPECT_EQ(errors.Take(), "team born point count is not enough!\n");
    EXPECT_EQ(roster.TribeChooseDataList()[2].ScenePointBornID, -1);
}

TEST_F(RosterTest, LaterWavesTakeTheFreePointsAndLeaveTheOthersAlone) {
    // Point 1 has no wave, points 2 and 4 belong to wave 1, and point 3 does too but has another
    // type.
    SetPoints({{{"PointType", "1"}},
               {{"PointType", "1"}, {"WaveCount", "1"}},
               {{"PointType", "2"}, {"WaveCount", "1"}},
               {{"PointType", "1"}, {"WaveCount", "1"}}});
    SetEvents({{{"Id", "5"}, {"WaveCount", "1"}}});
    TribeChooseDataContainer& roster = Choose(BattleType::CHALLENGE, "1");
    roster.AddMainPlayerForStandAlone(1, TeamType::ONE, -1, -1, {}, {}, {});
    roster.GenerateTribeChooseDatasInfo();
    // A copy, taken before the wave arrives, to compare with afterwards.
    const auto talents = roster.MainPlayerTribeChooseData().TalentInfo;
    EXPECT_EQ(roster.MainPlayerTribeChooseData().BornCurMerCount, 4);
    roster.AddAIAndInit(3, 5, 0);
    std::vector<int32_t> points;
    for (const TribeChooseData& player : roster.TribeChooseDataList())
        points.push_back(player.ScenePointBornID);
    // The player keeps point 1. The three bots of event 5 take 2 and 4, skip 3 because of its
    // type, and begin again at 2 when the free points run out.
    EXPECT_EQ(points, (std::vector{1, 2, 4, 2}));
    EXPECT_EQ(roster.MainPlayerTribeChooseData().TalentInfo.Size(), talents.Size());
    EXPECT_EQ(roster.MainPlayerTribeChooseData().ForceType, ForceType::OWN);
}

TEST_F(RosterTest, MatesAreThoseOfThePlayersOwnTeam) {
    TribeChooseDataContainer roster;
    std::vector<UserReadyChooseData> users(5);
    // Even ids go to team ONE and odd ones to TWO. Player 1 is the main player, so 3 is the one
    // mate: the list leaves out the player himself.
    for (int32_t i = 0; i < 5; ++i) {
        users[static_cast<size_t>(i)].ObjId = i;
        users[static_cast<size_t>(i)].TeamType = i % 2 == 0 ? TeamType::ONE : TeamType::TWO;
    }
    users[1].IsMainPlayer = true;
    roster.AddAllPlayersForOnline(users);
    const std::vector<TribeChooseData*> mates = roster.GetMainPlayerTeamList();
    ASSERT_EQ(mates.size(), 1u);
    EXPECT_EQ(mates[0]->ObjId, 3);
}

TEST_F(RosterTest, OnlyHumansCountForTheScore) {
    Choose(BattleType::CASUAL, "2");
    ClientBattleCSharpMessage::Msg_Battle2Client_RequestBattleInfoResult message;
    message.BattleId = 1;
    message.PlayerId = 72;
    const struct {
        bool isAI;
        std::vector<int32_t> scores;
    } users[] = {{false, {9000, 100}}, {false, {0, 301}}, {true, {0, 9000}}, {false, {7}}};
    // Ids run from 71 to 74. The scores read here are those at index 1: 100 and 301 for the first
    // two, 9000 for the bot, and none for the last, who has a single score.
    for (int32_t id = 71; const auto& [isAI, scores] : users) {
        CommonMessage::Msg_User& user = message.Users.emplace_back();
        user.UserId = id++;
        user.SkinId = 1;
        user.IsAI = isAI;
        user.RankScore = scores;
    }
    message.Users[3].Guid = 555;
    CombatManager::Instance().InitChooseDataByMsg(message);
    // (100 + 301) / 2 is 200.5 and loses its fraction. The bot's 9000 is ignored, and user 74
    // isn't counted as a zero either, which would have given 133.
    EXPECT_EQ(CombatManager::Instance().AverageScore(), 200);
    EXPECT_EQ(CombatManager::Instance().HighestScore(), 301);
    EXPECT_NE(errors.Take().find("can not calc player 555 score by index 1 out of range 1\n"),
              std::string::npos);
    TribeChooseDataContainer& roster = CombatManager::Instance().GetTribeChooseDataContainer();
    EXPECT_EQ(roster.GetMainPlayerTribeChooseData()->ObjId, 72);
    // The message sets no Guid for these two, yet they must be distinguishable.
    EXPECT_NE(roster.TribeChooseDataList()[0].Guid, roster.TribeChooseDataList()[1].Guid);
}

} // namespace
} // namespace client
