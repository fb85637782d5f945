/*
 * Checks what becomes of a tribe that falls: whether it lies down, waits in a refuge, becomes a
 * ghost or is out, and what this does to ranks, kill counts, coins and the end of the battle.
 * Tables and settings are laid down before Begin, whose list gives the team of each tribe; ids
 * normally count from 1, and Guids are 1000 higher. Kill brings about a death, the battle raises
 * ShowBattleKillTip, OnKill turns it into a line, and Told() hands out the lines since its last
 * call. Tests that run several battles call CleanUp between them, as they share one CombatManager.
 */
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/events/combat_event.h"
#include "battle/flow/lockstep/lockstep_cmd.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_init_data.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/skills/impact/impact_logic.h"
#include "config/settings/global_config.h"
#include "event/event_define.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

class DeathsTest : public TribeBattleFixture {
protected:
    DeathsTest() { m_Listening.To<&DeathsTest::OnKill>(CCEventDefine::ShowBattleKillTip, this); }

    // The killer must be noted before KillSelf, because the death is credited while that call
    // runs. An id of -1 means nobody, and such a death is told as Hunger.
    void Kill(int32_t id, int32_t killerId) {
        Tribe(id).SetKillerObjId(killerId);
        Tribe(id).KillSelf();
    }

    // After which a wave comes at the points that are set.
    void OvercomeFirstTeam() {
        // These rows must be there before Begin, and the caller has to set the points before that.
        // Tribe 2 is made a bot and falls to tribe 1, so the wave finds tribe 1 as the only one
        // standing.
        SetTableRows("TribeAIRule", {{{"Id", "1"},
                                      {"CopySceneId", "1"},
                                      {"MaxCount", "-1"},
                                      {"AIBaseInfoId", "1"},
                                      {"MinScore", "-1"}}});
        SetTableRows("TribeAIBaseInfo",
                     {{{"Id", "1"}, {"TribeBaseId_1", "1"}, {"MaxMerCount", "2"}, {"CurMerCount", "2"}}});
        Begin(BattleType::CHALLENGE, {0, 1});
        Tribe(2).SetIsAI(true);
        Kill(2, 1);
    }

    // BaseAttrID 1 picks the row with Id 1, which the test must have put into ObjRefugeBaseAttr
    // before Begin. A second of battle time passes in here, to be reckoned in where a test counts
    // time.
    void OpenRefuge() {
        Obj_Init_Data data;
        data.BaseAttrID = 1;
        data.ObjID = 77;
        ObjManager::Instance().CreateNewObj(ObjType::OBJ_REFUGE, data);
        RunSeconds(1);
    }

    // Everywhere but far from the tribes.
    static void LetTheMistIn() {
        // Positions are in thousandths, the radius in whole units: the circle covers x from 45 to
        // 55, and tribes left near the origin are outside it.
        CombatLogic_Poison& mist = *CombatUtil::GetPoisonCombatLogic();
        mist.AddSafeAreaData({50000, 0, 0}, MyFactor(5));
        mist.CreateFirstSafeArea();
    }

    void OnKill(const Events::BattleKill& kill) {
        // The flags are asked from the most final one on, so somebody known to be down who is now
        // eliminated is told as out, not as still down.
        Tell(EnumName(kill.Type), kill.KillerObjId, kill.DeadObjId,
             kill.IsEliminated ? "out"
             : kill.IsGhost    ? "ghost"
             : kill.IsKnown    ? "still down"
                               : "down");
    }

private:
    Listening m_Listening;
};

// Ranks run against the order of falling: tribe 3 falls first and is third, tribe 1 is second. The
// figure after "over" is no id, as tribe 2 wins here; it matches the size of the winning team, one
// here and two where a pair wins.
TEST_F(DeathsTest, TheLastOneWins) {
    Begin(BattleType::CASUAL, {0, 1, 2});
    EXPECT_EQ(errors.Take(), "");
    Kill(3, 1);
    EXPECT_EQ(Told(), "TribeKill 1 3 out\n");
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    Kill(1, 2);
    EXPECT_EQ(Told(), "TribeKill 2 1 out\nstage TIMER\nover 1\n");
    EXPECT_TRUE(CombatUtil::IsStatusEnd());
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    EXPECT_EQ(books.GetPlayerRank(1002), 1);
    EXPECT_EQ(books.GetPlayerRank(1001), 2);
    EXPECT_EQ(books.GetPlayerRank(1003), 3);
}

TEST_F(DeathsTest, WhoFallsLaterIsAheadAlsoWithinASecond) {
    // No time passes between the two deaths, so a time in seconds couldn't tell them apart. Both
    // orders are tried, because with one alone a ranking by id could pass by chance.
    for (const char* mode : {"1", "2"}) // alone, and in teams
        for (const auto& [first, second] : {std::pair(1, 3), std::pair(3, 1)}) {
            Begin(BattleType::CASUAL, {0, 1, 2}, {{"BattleMode", mode}});
            Kill(first, 2);
            Kill(second, 2);
            const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
            EXPECT_EQ(books.GetPlayerRank(Tribe(first).Guid()), 3) << mode;
            EXPECT_EQ(books.GetPlayerRank(Tribe(second).Guid()), 2) << mode;
            CombatManager::Instance().CleanUp(true);
        }
}

TEST_F(DeathsTest, ADeathCountsOnceAlsoWhenItsRefugeIsLost) {
    // The refuge would need 60 s to revive, so tribe 1 is still inside when the mist comes, and
    // the heap is set to outlast the mist. Anything counted twice would then show as a second kill
    // or a second heap.
    SetTableRows(
        "ObjRefugeBaseAttr",
        {{{"Id", "1"}, {"MaxReviveCount", "1"}, {"ReviveTime", "60000"}, {"MovePlayerTime", "90000"}}});
    SetTableRows("ObjResHeapBaseAttr",
                 {{{"Id", "2"}, {"AutoReleaseTime", "-1"}, {"PoisonLiveTime", "99999"}}});
    // Starts from the present values, so only the heap ids differ from what the fixture has set.
    GlobalSettings settings = GlobalConfig::Values();
    settings.PlayerDeadResHeapId = {2, 2};
    GlobalConfig::Use(settings);
    Begin(BattleType::POISON, {0, 1, 2}, {{"CreatGrave", "1"}});
    OpenRefuge();
    Kill(1, 2);
    RunSeconds(1);
    EXPECT_TRUE(Tribe(1).IsInRefuge());
    LetTheMistIn();
    RunSeconds(3);
    EXPECT_TRUE(Tribe(1).IsEliminated());
    // Going into the refuge and being eliminated there are one death: one kill for tribe 2 and one
    // heap on the ground.
    EXPECT_EQ(
        CombatManager::Instance().PlayerCombatDataContainer().GetTribeCombatData(1002)->EliminateTribeNum, 1);
    EXPECT_EQ(ObjManager::Instance().GetObjCount(ObjType::OBJ_RES_HEAP), 1);
}

TEST_F(DeathsTest, AFallIsToldOnceAlsoWhenItEndsAtARefuge) {
    SetTableRows("ObjRefugeBaseAttr", {{{"Id", "1"}, {"MaxReviveCount", "1"}, {"ReviveTime", "60000"}}});
    // The grave starts with half of 100 life and loses 50 a second, so it is used up after about 1
    // s, well within the 3 s below.
    SetTableRows(
        "ObjGrave",
        {{{"Id", "12"}, {"FullLife", "100"}, {"LifeDownSpeed", "50"}, {"StartLifePercent_1", "0.5"}}});
    Begin(BattleType::POISON, {0, 0, 1, 1}, {{"BattleMode", "2"}});
    OpenRefuge();
    Kill(1, 3);
    EXPECT_EQ(Told(), "TribeKill 3 1 down\n");
    Tribe(2).SetPosition({40000, 0, 0}); // where he can't help
    RunSeconds(3);
    ASSERT_TRUE(Tribe(1).IsInRefuge());
    EXPECT_EQ(Told(), "TribeKill 3 1 still down\n");
    // Tribe 1 is in the refuge and can't help, so tribe 2 goes there at once without lying in a
    // grave first, and a single line tells of it.
    Kill(2, 4); // whom nobody could help up
    ASSERT_TRUE(Tribe(2).IsInRefuge());
    EXPECT_EQ(Told(), "TribeKill 4 2 down\n");
}

// The sure rank is the worst place still possible. With three teams left it is 3; once tribe 1 is
// out, two teams remain and it is 2. It stays 2 when tribe 4, the last of his team, falls as well.
TEST_F(DeathsTest, WhoIsOutHasTheLastPlaceThatHisTeamCanGet) {
    Begin(BattleType::CASUAL, {0, 1, 2, 2}, {{"BattleMode", "3"}});
    const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const PlayerCombatData& player = *books.GetTribeCombatData(1003);
    Kill(3, 1);
    // Tribe 3 is only down after the blow, as tribe 4 still stands. This event ends the waiting
    // for help and makes it final.
    CCEventDefine::CombatTribeDie.Dispatch(3, true); // nobody helps him up
    ASSERT_TRUE(player.IsEliminated());
    EXPECT_EQ(books.GetSureRank(player), 3);
    Kill(1, 2);
    EXPECT_EQ(books.GetSureRank(player), 2);
    Kill(4, 2);
    EXPECT_EQ(books.GetSureRank(player), 2);
}

// MaxReviveCount holds for each tribe, not for the refuge as a whole: it takes tribe 1 once,
// refuses it the second time and still has room for tribe 2. The team is therefore not beaten
// until tribe 2 has used its turn too.
TEST_F(DeathsTest, ATeamFightsOnThroughWhomARefugeStillTakes) {
    SetTableRows("ObjRefugeBaseAttr", {{{"Id", "1"}, {"MaxReviveCount", "1"}, {"ReviveTime", "2000"}}});
    Begin(BattleType::POISON, {0, 0, 1}, {{"BattleMode", "2"}});
    OpenRefuge();
    Kill(2, 3);
    Kill(1, 3);
    RunSeconds(3);
    ASSERT_FALSE(Tribe(1).IsDie()); // the last one went to the refuge
    ASSERT_TRUE(Tribe(2).IsDown());
    // Tribe 1 has had its one revival and is out. Tribe 2, until now waiting for a helper, has
    // none left and moves from the ground to the refuge.
    Kill(1, 3);
    EXPECT_TRUE(Tribe(1).IsEliminated());
    EXPECT_TRUE(Tribe(2).IsInRefuge());
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    RunSeconds(3);
    Kill(2, 3);
    EXPECT_TRUE(Tribe(2).IsEliminated());
    EXPECT_TRUE(CombatUtil::IsStatusEnd());
}

TEST_F(DeathsTest, NobodyWaitsForATribeThatCouldNotBeMade) {
    TribeChooseData missing = m_Player;
    // No tribe can be made from this base id, but the entry still takes id 1. The three from Begin
    // are therefore 2, 3 and 4 here, and the entry has to be in the list before Begin.
    missing.TribeBaseID = 99;
    missing.ObjId = 1;
    missing.Guid = 1001;
    missing.TeamType = TeamType::ONE;
    CombatManager::Instance().GetTribeChooseDataContainer().TribeChooseDataList().push_back(missing);
    Begin(BattleType::CASUAL, {0, 1, 2}, {{"BattleMode", "2"}});
    RunSeconds(1);
    Kill(3, 2);
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    // Only tribe 4 is left now. If the entry without a tribe counted as alive, the battle would go
    // on.
    Kill(2, 4);
    EXPECT_TRUE(CombatUtil::IsStatusEnd());
}

// What altars gave it is lost.
TEST_F(DeathsTest, WhoComesOutOfARefugeIsAsSkilledAsBefore) {
    // The revival takes 1 s, so the 2 s further down are enough to come out again.
    SetTableRows("ObjRefugeBaseAttr", {{{"Id", "1"}, {"MaxReviveCount", "1"}, {"ReviveTime", "1000"}}});
    const TableCells usual{
        {"IsForever", "1"}, {"FadeOutRule", "-1"}, {"ReviveCanBePick", "1"}, {"SuccessPercent", "1000"}};
    std::vector<TableCells> impacts{{{"ImpactID", "1"}}, {{"ImpactID", "2"}}};
    for (TableCells& impact : impacts)
        impact.insert(usual.begin(), usual.end());
    SetTableRows("Impact", impacts);
    // Impact 1 is the one a tribe is born with and must be chosen before Begin makes the tribes.
    // Impact 2 is received later, during the battle, and is the one to be lost.
    m_Player.BornImpactId = 1;
    Begin(BattleType::POISON, {0, 1, 2});
    Obj_Init_Data data;
    data.BaseAttrID = 1;
    data.ObjID = 77;
    ObjManager::Instance().CreateNewObj(ObjType::OBJ_REFUGE, data);
    Tribe(1).ReceiveOwnImpact(2);
    ASSERT_TRUE(Tribe(1).ObjImpactLogic()->HasImpact(2, false));
    // Lets the refuge stand for a second before the kill, as OpenRefuge does, but after impact 2
    // has been received.
    RunSeconds(1);
    Kill(1, 2);
    RunSeconds(1);
    ASSERT_TRUE(Tribe(1).IsInRefuge());
    RunSeconds(2);
    ASSERT_FALSE(Tribe(1).IsDie());
    EXPECT_TRUE(Tribe(1).ObjImpactLogic()->HasImpact(1, false));
    EXPECT_FALSE(Tribe(1).ObjImpactLogic()->HasImpact(2, false));
}

// Impact 1 names 3 as its successor, impacts 2 and 3 name none. When tribe 2 dies with 1 and 2 on
// it, the killer must gain 3 and nothing else, hence the list of one.
TEST_F(DeathsTest, TheKillerTakesOverImpacts) {
    const TableCells usual{{"ContinueTime", "5000"}, {"FadeOutRule", "-1"}, {"SuccessPercent", "1000"}};
    std::vector<TableCells> impacts{{{"TransferId", "3"}}, {{"TransferId", "-1"}}, {{"TransferId", "-1"}}};
    for (size_t i = 0; i < impacts.size(); ++i) {
        // insert leaves keys that exist alone, so each row keeps its own TransferId.
        impacts[i].insert(usual.begin(), usual.end());
        impacts[i]["ImpactID"] = std::to_string(i + 1);
    }
    SetTableRows("Impact", impacts);
    Begin(BattleType::CASUAL, {0, 1, 2});
    for (int32_t impactId : {1, 2})
        Tribe(2).ReceiveImpact(ImpactInfo::Create(impactId, &Tribe(1), -1, -1, 0, true), false);
    // The damage goes through impact 2, which tribe 1 sent, and that makes tribe 1 the killer. The
    // first 100 are survived and hand nothing over; the next 200 kill.
    ImpactAction& blow = *Tribe(2).ObjImpactLogic()->GetImpactById(2);
    blow.HandleLeaveMerDamage(100);
    EXPECT_FALSE(Tribe(1).HasImpact(3, false));
    blow.HandleLeaveMerDamage(200);
    EXPECT_TRUE(Tribe(2).IsDie());
    EXPECT_TRUE(Tribe(1).HasImpact(3, false));
    EXPECT_EQ(Tribe(1).ObjImpactLogic()->ImpactList().size(), 1u);
}

TEST_F(DeathsTest, ATeamIsOutWithItsLastMember) {
    Begin(BattleType::CASUAL, {0, 0, 1, 1}, {{"BattleMode", "2"}});
    Kill(1, 3);
    EXPECT_EQ(Told(), "TribeKill 3 1 down\n");
    RunSeconds(1);
    EXPECT_EQ(ObjManager::Instance().GetObjCount(ObjType::OBJ_GRAVE), 1);
    // With tribe 2 nobody is left to help tribe 1 up, so both go out at once. The lines name tribe
    // 2 first, and tribe 1 is still credited to 3, who had brought him down.
    Kill(2, -1);
    EXPECT_EQ(Told(), "Hunger -1 2 out\nTribeKill 3 1 out\nstage TIMER\nover 2\n");
}

// Nobody moves in this test, so the check for mist can't depend on a change of position; a circle
// that appears later has to be noticed as well.
TEST_F(DeathsTest, TheMistFindsThoseWhoStandStill) {
    Begin(BattleType::POISON, {0, 1});
    RunSeconds(3);
    EXPECT_FALSE(Tribe(1).IsInPoisonArea());
    LetTheMistIn();
    RunSeconds(3);
    EXPECT_TRUE(Tribe(1).IsInPoisonArea());
}

TEST_F(DeathsTest, GhostsGoWithTheSun) {
    // Ghosts could stay for 60 s by this row, so their end after 3 s can only come from the sun,
    // which has collapsed by then.
    SetTableRows("CopySceneTypeSunshine", {{{"SunshineInitRange", "50"}, {"GhostEliminateTime", "60000"}}});
    SetTableRows("Sunshine", {{{"CollapseTime", "3000"}}});
    Begin(BattleType::SUNSHINE, {0, 1, 2});
    CombatUtil::GetSunShineCombatLogic()->CreateSunshineAreaAt(TableManager::GetCopyScenePointByID(1, 0), 1);
    Kill(1, 3);
    Kill(2, 3);
    EXPECT_EQ(Told(), "TribeKill 3 1 ghost\nTribeKill 3 2 ghost\n");
    RunSeconds(2);
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    RunSeconds(2);
    // The order matters: the end is told after the first ghost, before the second one's line. Both
    // keep tribe 3 as killer, although they go by Hunger.
    EXPECT_EQ(Told(), "Hunger 3 1 out\nstage TIMER\nover 1\nHunger 3 2 out\n");
}

TEST_F(DeathsTest, NobodyLyingDeadIsAheadOfWhoStandsWhenTheClockEndsIt) {
    SetTableRows("CopySceneTypeSunshine", {{{"SunshineInitRange", "50"}, {"GhostEliminateTime", "60000"}}});
    // The sun lasts far longer than the 6 s of the battle, so here the clock ends it while a ghost
    // is still lying there.
    SetTableRows("Sunshine", {{{"CollapseTime", "90000"}}});
    Begin(BattleType::SUNSHINE, {0, 1, 2, 3}, {{"ExistTime", "6000"}});
    CombatUtil::GetSunShineCombatLogic()->CreateSunshineAreaAt(TableManager::GetCopyScenePointByID(1, 0), 1);
    // One digit for each Guid in order: the front is the rank of tribe 1, the back that of tribe
    // 4.
    const auto ranks = [] {
        std::string text;
        for (const uint64_t guid : {1001, 1002, 1003, 1004})
            text += std::to_string(CombatManager::Books().GetPlayerRank(guid));
        return text;
    };
    Kill(4, 1);
    EXPECT_EQ(ranks().back(), '4');
    RunSeconds(2);
    Kill(1, 2);
    EXPECT_EQ(ranks().front(), '3');
    EXPECT_EQ(ranks().back(), '4');
    // Tribe 4 stands again, and the 2 s before and 4 s after use up the 6 s. Tribe 1, third until
    // now, is the only one lying at the end and drops to fourth, though he fell later.
    CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = 4, .X = MyFactor::zero, .Z = MyFactor::zero});
    RunSeconds(4);
    ASSERT_TRUE(CombatUtil::IsStatusEnd());
    ASSERT_FALSE(Tribe(4).IsDie());
    EXPECT_EQ(ranks().front(), '4');
}

TEST_F(DeathsTest, WhoCameBackFromTheSunFallsLikeAnyOther) {
    SetTableRows("CopySceneTypeSunshine", {{{"SunshineInitRange", "50"}, {"GhostEliminateTime", "60000"}}});
    SetTableRows("Sunshine", {{{"CollapseTime", "90000"}}});
    Begin(BattleType::SUNSHINE, {0, 1, 2, 3});
    CombatUtil::GetSunShineCombatLogic()->CreateSunshineAreaAt(TableManager::GetCopyScenePointByID(1, 0), 1);
    CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    const PlayerCombatData& player = *books.GetTribeCombatData(1001);
    Kill(1, 3);
    EXPECT_TRUE(player.IsGhost());
    CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = 1, .X = MyFactor::zero, .Z = MyFactor::zero});
    RunSeconds(1);
    ASSERT_FALSE(Tribe(1).IsDie());
    EXPECT_FALSE(player.IsGhost());
    Kill(2, 3);
    // His second fall makes no ghost: he is out at once. Both falls count, each for its own
    // killer, so tribe 3 has two with tribe 2, and tribe 4 has one.
    Kill(1, 4);
    EXPECT_EQ(Told(), "TribeKill 3 1 ghost\nTribeKill 3 2 ghost\nTribeKill 4 1 out\n");
    EXPECT_EQ(books.GetTribeCombatData(1003)->EliminateTribeNum, 2);
    EXPECT_EQ(books.GetTribeCombatData(1004)->EliminateTribeNum, 1);
}

TEST_F(DeathsTest, WhoComesBackInSafetyStandsInNoMist) {
    // Tribe 3 is a team mate, so tribe 1 only goes down and the battle runs on after the kill.
    Begin(BattleType::POISON, {0, 1, 0}, {{"BattleMode", "2"}});
    LetTheMistIn();
    RunSeconds(1);
    ASSERT_TRUE(Tribe(1).IsInPoison());
    Kill(1, 2);
    // X is 50 in whole units, the middle of the circle that LetTheMistIn opens. The mark of the
    // mist was set at the old place and must be gone after a second here.
    CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = 1, .X = MyFactor(50), .Z = MyFactor::zero});
    RunSeconds(1);
    EXPECT_FALSE(Tribe(1).IsDie());
    EXPECT_FALSE(Tribe(1).IsInPoison());
}

TEST_F(DeathsTest, InTheCoinBattleTheDeadComeBackLaterEachTime) {
    Begin(BattleType::COIN, {0, 1});
    // The first wait is 12 s and the second 14 s. Checking one second before and at the time
    // itself pins each down, and the command sent at once must not shorten it.
    for (int32_t wait : {12, 14}) {
        Kill(1, 2);
        EXPECT_EQ(Told(), "TribeKill 2 1 down\n");
        LockstepCmd{LockstepCmdType::REVIVE, 0, 1, {}}.Process(); // which nobody needs to send
        RunSeconds(wait - 1);
        EXPECT_TRUE(Tribe(1).IsDie()) << wait;
        RunSeconds(1);
        EXPECT_FALSE(Tribe(1).IsDie()) << wait;
    }
}

TEST_F(DeathsTest, CoinsFallWithMercenariesAndSomeGoToTheKiller) {
    // Each lost companion drops 3 coins, and the killer gets 40 percent of them, rounded down.
    // When the last one falls, 2 more are added, and the sum is held to at most 7.
    SetTableRows("CopySceneTypeCoin", {{{"WinCoinCount", "999"},
                                        {"MerDropBaseCount", "3"},
                                        {"KillAbsorbPercent", "0.4"},
                                        {"DropBaseCount", "2"},
                                        {"DeadDropMinCount", "1"},
                                        {"DeadDropMaxCount", "7"},
                                        {"DeadDropPercent", "0.5"}}});
    SetTableRows("ObjSumBaseAttr", {{{"Id", "8"}}});
    GlobalSettings settings = GlobalConfig::Values();
    // One id and a value of 1 for all sizes make each object exactly one coin, so counting objects
    // counts coins.
    settings.SmallCoinId = settings.MiddleCoinId = settings.BigCoinId = 8;
    settings.SmallCoinValue = settings.MiddleCoinValue = settings.BigCoinValue = 1;
    GlobalConfig::Use(settings);
    Begin(BattleType::COIN, {0, 1});
    const struct {
        int32_t attacker, last, current, toKiller, around;
    } cases[] = {
        {2, 3, 1, 2, 4},                   // 6, of which 2.4 are cut to 2
        {-1, 3, 1, 0, 6},                  // poison
        {2, 3, 2, 1, 2},  {2, 2, 1, 1, 2}, // of nine companions' coins he gets as many blow by blow
        {2, 3, 3, 0, 0},  {2, 2, 0, 2, 5}, // 6 and 2 more, which are too many
    };
    const auto countCoins = [](int32_t killerId) {
        int32_t count = 0;
        for (const auto& [id, obj] : ObjManager::Instance().AddObjPoolsDic()) {
            // The cast yields null for objects of other kinds, which are passed over. A killer id
            // of -1 finds the coins that belong to nobody.
            const auto* coin = ObjCast<Obj_Summoned>(obj);
            count += coin && coin->KillerObjId() == killerId;
        }
        return count;
    };
    for (const auto& [attacker, last, current, toKiller, around] : cases) {
        // Coins of earlier cases still lie about, so only the difference is compared. In the last
        // case 6 and 2 make 8, cut to 7; 40 percent are 2.8, so 2 go to the killer and 5 lie
        // around.
        const int32_t killerCoins = countCoins(2), freeCoins = countCoins(-1);
        CCEventDefine::CombatDamage.Dispatch({.AttackerObjId = attacker,
                                              .ObjId = 1,
                                              .Damage = 100,
                                              .MerCountBefore = last,
                                              .MerCountAfter = current,
                                              .MerCountMax = 3,
                                              .Level = 1,
                                              .Exp = MyFactor::zero,
                                              .IsDropCoin = true});
        EXPECT_EQ(countCoins(2) - killerCoins, toKiller) << last << " to " << current;
        EXPECT_EQ(countCoins(-1) - freeCoins, around) << last << " to " << current;
    }
}

TEST_F(DeathsTest, WhoFallsLosesWhatFallsOutOfHimAndWinsNothingLyingDead) {
    SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "2"}, {"ResType", "5"}, {"ResValue", "1"}}});
    SetTableRows("CopySceneTypeCoin", {{{"WinCoinCount", "40"},
                                        {"CoinWaitTime", "2000"},
                                        {"MerDropBaseCount", "1"},
                                        {"DeadDropMaxCount", "99"},
                                        {"DeadDropPercent", "0.5"}}});
    GlobalSettings settings = GlobalConfig::Values();
    settings.NewcomerCoinPercent = 100;
    GlobalConfig::Use(settings);
    const auto pay = [](int32_t id, int32_t count) {
        Tribe(id).ChangeSceneItemResNum(2, count, ChangeSceneItemSource::Eat);
    };
    const auto fall = [](int32_t id) {
        // MerCountAfter is left at its default, so all three companions are lost at one blow.
        CCEventDefine::CombatDamage.Dispatch({.ObjId = id, .MerCountBefore = 3, .IsCutCoin = true});
    };
    for (const char* mode : {"1", "2"}) { // alone, and in teams
        Begin(BattleType::COIN, {0, 1, 1}, {{"BattleMode", mode}});
        const CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
        pay(1, 100);
        // One short of the goal of 40. Tribe 1 still has 47 after his fall, 100 less 50 and 3, so
        // only his being dead keeps him from winning in the 4 s below.
        pay(2, 39);
        fall(1);
        EXPECT_EQ(Tribe(1).CurCoinNum(), 47); // half of them, and one for each of the last three
        Kill(1, 3);
        RunSeconds(4);
        EXPECT_FALSE(CombatUtil::IsStatusEnd()) << mode;
        EXPECT_EQ(books.GetHighestCoinPlayerObjID(), 2);
        // The fortieth coin starts the wait of 2 s, which 4 s cover.
        pay(2, 1);
        RunSeconds(4);
        EXPECT_TRUE(CombatUtil::IsStatusEnd()) << mode;
        EXPECT_EQ(books.GetPlayerRank(1002), 1);
        CombatManager::Instance().CleanUp(true);
    }
}

TEST_F(DeathsTest, TheEndLeavesTheWoundedAsTheyAre) {
    // The grave has 50 life and loses 25 a second, so it would be used up in 2 s. That it is still
    // there after 5 s shows that the end stops it.
    SetTableRows(
        "ObjGrave",
        {{{"Id", "12"}, {"FullLife", "100"}, {"StartLifePercent_1", "0.5"}, {"LifeDownSpeed", "25"}}});
    Begin(BattleType::CASUAL, {0, 0, 1}, {{"BattleMode", "2"}});
    Kill(1, 3);
    Kill(3, 2);
    ASSERT_TRUE(CombatUtil::IsStatusEnd());
    Told();
    RunSeconds(5);
    // Both ways out of lying down are tried after the end, final death and revival, and neither
    // may change or tell anything.
    CCEventDefine::CombatTribeDie.Dispatch(1, true);
    CCEventDefine::CombatReviveTribeObj.Dispatch({.ObjId = 1, .X = MyFactor::zero, .Z = MyFactor::zero});
    EXPECT_EQ(Told(), "");
    EXPECT_TRUE(Tribe(1).IsDie());
    EXPECT_FALSE(Tribe(1).IsEliminated());
    EXPECT_EQ(ObjManager::Instance().GetObjCount(ObjType::OBJ_GRAVE), 1);
}

// The first two players come from Begin, the other two are the wave. It is over only when both
// bots are down, as no later wave has a point, and tribe 1 then has three kills with tribe 2.
TEST_F(DeathsTest, WavesOfBotsComeOneAfterTheOther) {
    SetPoints({{{"PointType", "1"}},
               {{"PointType", "1"}, {"WaveCount", "1"}, {"AIScore", "5"}},
               {{"PointType", "1"}, {"WaveCount", "1"}, {"AIScore", "5"}}});
    OvercomeFirstTeam();
    const auto& players = CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList();
    ASSERT_EQ(players.size(), 4u);
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    Kill(players[2]->ObjId, 1);
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    Kill(players[3]->ObjId, 1);
    EXPECT_TRUE(CombatUtil::IsStatusEnd());
    EXPECT_EQ(players[0]->EliminateTribeNum, 3);
}

TEST_F(DeathsTest, AWaveComesUpBesideNobody) {
    // Three points are open to the wave but only two bots come. The first takes the farthest, 60,
    // the second 20, and the one at 10, nearest to tribe 1, stays empty.
    SetPoints({{{"PointType", "1"}},
               {{"PointType", "1"}, {"WaveCount", "1"}, {"AIScore", "5"}, {"PosX", "10"}},
               {{"PointType", "1"}, {"WaveCount", "1"}, {"AIScore", "5"}, {"PosX", "20"}},
               {{"PointType", "1"}, {"WaveCount", "1"}, {"AIScore", "-1"}, {"PosX", "60"}}});
    OvercomeFirstTeam();
    const auto& players = CombatManager::Instance().PlayerCombatDataContainer().PlayerCombatDataList();
    ASSERT_EQ(players.size(), 4u);
    EXPECT_EQ(Tribe(players[2]->ObjId).Position().x, 60000);
    EXPECT_EQ(Tribe(players[3]->ObjId).Position().x, 20000); // the farther one of those that are left
}

TEST_F(DeathsTest, InTheWavesABotFallsAsAPlayerDoesAlsoWithoutOne) {
    for (const bool isShownByBot : {false, true}) {
        // Tribe 2 has a team mate standing, yet must be out at once instead of lying down. The
        // second round makes tribe 1 a bot too, so the rule can't hang on a player being there.
        Begin(BattleType::CHALLENGE, {0, 0, 1}, {{"BattleMode", "2"}});
        Tribe(1).SetIsAI(isShownByBot); // the others are bots
        Kill(2, 3);
        EXPECT_TRUE(Tribe(2).IsEliminated()) << isShownByBot;
        EXPECT_FALSE(CombatUtil::IsStatusEnd()) << isShownByBot;
        Kill(1, 3);
        EXPECT_TRUE(CombatUtil::IsStatusEnd()) << isShownByBot;
        CombatManager::Instance().CleanUp(true);
    }
}

} // namespace
} // namespace client
