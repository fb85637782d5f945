/*
 * Checks that the battle modes follow their table rows: how the sun moves and shrinks, how circles
 * are measured, how a win by coins or by the clock is counted down, and how heap points are taken
 * and given back. Rows, events and settings come first, because Prepare builds the battle from
 * them. Then RunSeconds or Tick lets time pass, and CombatUtil, the shared CombatManager or Told()
 * shows the outcome. Told() hands out only the lines since its last call, so its place among the
 * steps matters.
 */
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/events/combat_event.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "config/settings/global_config.h"
#include "event/event_define.h"
#include "support/battle_fixture.h"

namespace client {
namespace {

// Table cells are text, so an event type goes in as the decimal number of its enum value.
std::string Number(CombatEventType type) {
    return std::to_string(static_cast<int32_t>(type));
}

class CombatModesTest : public BattleFixture {
protected:
    static TableCells Start() {
        return {{"EventType", Number(CombatEventType::EVENT_COMBAT_START)}, {"IsOnceEvent", "1"}};
    }
};

// The plan can be reckoned by hand: 1 s of delay, two moves of 2 s with 1 s of rest after each, 4
// s of shrinking and 1 s of rest make 12 s.
TEST_F(CombatModesTest, TheSunWandersShrinksAndGoesByItsPlan) {
    // Moves must be 25 to 35 long, which leaves the draw no choice: from the origin only (30, 0)
    // fits, as (30, 30) is about 42 away, and from there the next is (30, 30).
    SetPoints({{{"PointType", "20"}},
               {{"PointType", "21"}, {"PosX", "30"}},
               {{"PointType", "21"}, {"PosX", "30"}, {"PosZ", "30"}},
               {{"PointType", "21"}, {"PosX", "-90"}}});
    SetEvents({{{"EventType", Number(CombatEventType::EVENT_CREATE_SUNSHINE_AREA)},
                {"IsOnceEvent", "1"},
                {"ActivatePointType", "20"},
                {"Param2", "21"}},
               Start()});
    SetTableRows("CopySceneTypeSunshine",
                 {{{"SunshineInitRange", "50"}, {"SunshineFirstDelayTime", "1000"}}});
    const TableCells moves{{"MoveMinCount", "2"},     {"MoveMaxCount", "3"}, {"MoveMinDistance", "25"},
                           {"MoveMaxDistance", "35"}, {"MoveTime", "2000"},  {"MoveOverWaitTime", "1000"}};
    TableCells first = moves, second = moves;
    first.insert(
        {{"Id", "1"}, {"CollapseRange", "10"}, {"CollapseTime", "4000"}, {"CollapseOverWatiTime", "1000"}});
    // It draws two moves as well, which the plan has already.
    second.insert(
        {{"Id", "2"}, {"CollapseRange", "0"}, {"CollapseTime", "0"}, {"CollapseOverWatiTime", "9000"}});
    // The course drops from 10 straight to 0, so the row with -1 between the two leaves no trace
    // in it.
    SetTableRows("Sunshine", {first, {{"Id", "3"}, {"CollapseRange", "-1"}}, second});
    Prepare(BattleType::SUNSHINE);
    EXPECT_EQ(errors.Take(), "");
    // Read before any second has run, so it is the whole 12 s; the 9 s of rest after the last
    // collapse don't count.
    EXPECT_EQ(CombatUtil::GetSunshineCollapseReamainSec(), 12);

    std::string course;
    for (int second = 0; second < 14; ++second) {
        // Positions are in thousandths and the division cuts the rest off, so a centre slightly
        // short of 15 shows as 14.
        course += std::to_string(CombatUtil::GetSunshineAreaCenterPosition().x / 1000) + "/" +
                  std::to_string(CombatUtil::GetSunshineAreaCenterPosition().z / 1000) + "/" +
                  std::to_string(CombatUtil::GetSunshineAreaRadius().floorInt()) + " ";
        RunSeconds(1);
    }
    EXPECT_EQ(course, "0/0/50 0/0/50 15/0/50 30/0/50 30/0/50 30/14/50 30/29/50 30/30/50 30/30/40 30/30/30 "
                      "30/30/20 30/30/10 30/30/10 30/30/0 ");
    EXPECT_FALSE(CombatUtil::HasSunRevive());
    EXPECT_EQ(CombatUtil::GetSunshineNextActionType(), SunshineActionType::SAT_NONE);
}

// A circle of 10.9 reaches less than 10 units for a radius of a half, less than 9 for a radius of
// one, and nowhere for a radius of 10, not even in its middle. The limit itself is already
// outside.
TEST_F(CombatModesTest, CirclesReachWholeUnitsFar) {
    Prepare(BattleType::POISON);
    EXPECT_TRUE(CombatUtil::CheckInCurSafeArea(MyInt3(99000, 0, 0), MyFactor::zero)); // there is none yet
    CombatUtil::GetPoisonCombatLogic()->AddSafeAreaData(MyInt3::zero, MyFactor(10900, 1000));
    CombatUtil::GetPoisonCombatLogic()->CreateFirstSafeArea();
    const struct {
        int32_t x;
        MyFactor radius;
        bool isInside;
    } cases[] = {
        {9999, MyFactor::half, true}, {10000, MyFactor::half, false}, {8999, MyFactor::one, true},
        {9000, MyFactor::one, false}, {0, MyFactor(10, 1), false},
    };
    for (const auto& [x, radius, isInside] : cases)
        EXPECT_EQ(CombatUtil::CheckInCurSafeArea(MyInt3(x, 0, 0), radius), isInside) << x;
}

// The goal is 50, half of the 100 in the table. Falling to 49 starts the wait afresh, so the 60
// coins must be held for 3 s of their own, and the battle ends in the second after.
TEST_F(CombatModesTest, CoinsMustBeHeldToWin) {
    SetEvents({Start()});
    SetTableRows("CopySceneTypeCoin", {{{"WinCoinCount", "100"}, {"CoinWaitTime", "3000"}}});
    GlobalSettings settings;
    settings.NewcomerCoinPercent = 50; // all are newcomers here
    GlobalConfig::Use(settings);
    Prepare(BattleType::COIN);
    // The settings are put back at once, yet 50 coins still suffice below: the goal is fixed while
    // the battle is prepared.
    GlobalConfig::Use({});
    CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    books.TryAddTribeCombatData(7, 100, TribeChooseData(), false);
    PlayerCombatData& player = *books.GetTribeCombatData(7);
    player.SetCoinNum(50);
    RunSeconds(3);
    player.SetCoinNum(49); // lost in between
    RunSeconds(1);
    player.SetCoinNum(60);
    EXPECT_EQ(Told(), "stage TIMER\nstage TIMER\nstage TIMER\n");
    RunSeconds(3);
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    EXPECT_EQ(CombatUtil::CurBattleCoinProgressValue(), 1);
    RunSeconds(1);
    EXPECT_TRUE(CombatUtil::IsStatusEnd());
}

// The leader would need 9 s, but the clock stops at 5. Both run at once, and a line for each would
// make six in 3 s instead of three.
TEST_F(CombatModesTest, OfTwoEndsOnlyTheNearerIsTold) {
    SetEvents({Start()});
    SetTableRows("CopySceneTypeCoin", {{{"WinCoinCount", "100"}, {"CoinWaitTime", "9000"}}});
    GlobalSettings settings;
    settings.NewcomerCoinPercent = 50;
    GlobalConfig::Use(settings);
    Prepare(BattleType::COIN, {{"ExistTime", "5000"}});
    GlobalConfig::Use({});
    CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
    books.TryAddTribeCombatData(7, 100, TribeChooseData(), false);
    books.GetTribeCombatData(7)->SetCoinNum(50);
    RunSeconds(3);
    EXPECT_EQ(Told(), "stage TIMER\nstage TIMER\nstage TIMER\n") << "by the clock, not by the leader";
}

TEST_F(CombatModesTest, WavesCountTheirLastSecondsToo) {
    SetEvents({Start()});
    Prepare(BattleType::CHALLENGE, {{"ExistTime", "12000"}});
    RunSeconds(1);
    // Drops what the first second told, with 11 s left; the next three, down to 8 s, must bring
    // one line each.
    Told();
    RunSeconds(3);
    EXPECT_EQ(Told(), "stage TIMER\nstage TIMER\nstage TIMER\n");
}

// Two of the three points carry sub type 3, one in its first field and one in its fourth, so two
// heaps find a place. Points are numbered by row from 1, and releasing point 2 frees the second
// row.
TEST_F(CombatModesTest, HeapPointsAreTakenUntilTheirHeapIsGone) {
    SetPoints({{{"PointType", "15"}, {"PointSubType_1", "3"}},
               {{"PointType", "15"}, {"PointSubType_4", "3"}},
               {{"PointType", "15"}, {"PointSubType_1", "4"}}});
    SetTableRows("DropData", {{{"Id", "9"}, {"Candidates001", "1:4,70,1,1"}}});
    SetTableRows("ObjResHeapBaseAttr", {{{"Id", "70"}, {"Icon", "Heap"}}});
    Prepare(BattleType::CASUAL);
    CombatManager& manager = CombatManager::Instance();
    OrderedMap<int32_t, int32_t> heaps;
    manager.RandomHeapPointBySubType(3, 5, 990, 9, heaps);
    EXPECT_EQ(errors.Take(), "");
    EXPECT_EQ(heaps.Size(), 2u);
    EXPECT_EQ(*heaps.Find(1), 70);
    ASSERT_EQ(manager.UsedHeapPointList().size(), 2u);
    const ResHeapPointInfo& heap = *manager.UsedHeapPointList()[0];
    EXPECT_EQ(heap.Icon, "Heap");
    // The 990 given above is used up by fifteen turns: the percent can be shown before each of
    // them, but no longer after the last, when it has reached 1.
    for (int turn = 1; turn <= 15; ++turn) {
        EXPECT_TRUE(heap.CanShowPercent()) << turn;
        manager.Tick(TURN);
    }
    EXPECT_FALSE(heap.CanShowPercent());
    EXPECT_EQ(heap.GetPercent(), 1);

    // The map still holds two entries; it must come back empty, not with the old ones, when no
    // point is free.
    manager.RandomHeapPointBySubType(3, 5, 990, 9, heaps);
    EXPECT_TRUE(heaps.IsEmpty());
    CCEventDefine::CombatReleaseResHeapPoint.Dispatch({.AgeId = 0, .PointId = 2, .OwnerObjId = -1});
    EXPECT_EQ(manager.UsedHeapPointList().size(), 1u);
    manager.RandomHeapPointBySubType(3, 5, 990, 9, heaps);
    EXPECT_TRUE(heaps.Contains(2));
}

// Heaps are due at 10 s and 20 s, a third only at 30 s, past the 25 s watched. An end at 19 s or
// exactly 20 s shuts the second out, 21 s lets it in, and -1 cuts nothing off.
TEST_F(CombatModesTest, OnlyHeapsThatComeAreAnnounced) {
    SetPoints({{{"PointType", "15"}, {"PointSubType_1", "3"}}});
    SetTableRows("DropData", {{{"Id", "9"}, {"Candidates001", "1:4,70,1,1"}}});
    SetTableRows("ObjResHeapBaseAttr", {{{"Id", "70"}, {"AutoReleaseTime", "0"}}}); // gone at once
    const struct {
        const char* finishTime;
        int announced;
    } cases[] = {{"19000", 1}, {"20000", 1}, {"21000", 2}, {"-1", 2}};
    for (const auto& [finishTime, announced] : cases) {
        SetEvents({{{"EventType", Number(CombatEventType::EVENT_REFRESH_RES_HEAP)},
                    {"PointSubType", "3"},
                    {"ActivateMinTime", "10000"},
                    {"ActivateMaxTime", "10000"},
                    {"ReActivateCDMinTime", "10000"},
                    {"ReActivateCDMaxTime", "10000"},
                    {"IsAutoStartCD", "1"},
                    {"FinishTime", finishTime},
                    {"Param1", "1"},
                    {"Param2", "3000"},
                    {"Param3", "9"}}});
        Prepare(BattleType::CASUAL);
        int count = 0;
        for (int second = 0, before = 0; second < 25; ++second) {
            RunSeconds(1);
            const int now = static_cast<int>(CombatManager::Instance().UsedHeapPointList().size());
            // Counts rises of the list, not its size, so a mark that stays for several seconds is
            // counted once.
            count += now > before;
            before = now;
        }
        EXPECT_EQ(count, announced) << finishTime;
        EXPECT_TRUE(CombatManager::Instance().UsedHeapPointList().empty()) << finishTime;
    }
}

// The three entries share owner 1, so HeapObjId has to decide. Matching by owner alone could take
// away 5, or all of them, instead of 6.
TEST_F(CombatModesTest, EachHeapOfAPlayerTakesItsOwnMarkAlong) {
    Prepare(BattleType::COIN);
    CombatManager& manager = CombatManager::Instance();
    for (int32_t heap : {5, 6, 7}) {
        ResHeapPointInfo info;
        info.ObjId = 1;
        info.HeapObjId = heap;
        manager.AddUsedHeapPoint(info);
    }
    CCEventDefine::CombatReleaseResHeapPoint.Dispatch({.PointId = -1, .OwnerObjId = 1, .HeapObjId = 6});
    ASSERT_EQ(manager.UsedHeapPointList().size(), 2u);
    EXPECT_EQ(manager.UsedHeapPointList()[0]->HeapObjId, 5);
    EXPECT_EQ(manager.UsedHeapPointList()[1]->HeapObjId, 7);
}

} // namespace
} // namespace client
