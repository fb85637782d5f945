/*
 * Writes rows into the event table, runs a battle against the clock and compares what players are
 * told, or the state of the poison mode, with the expected second. Rows must be set before
 * Prepare, which starts the battle and can already set off events. Told hands over the messages
 * since its last call, so each check covers just the stretch of time before it. Times in the
 * tables are milliseconds, while the tests advance in seconds.
 */
#include "battle/flow/combat_util.h"
#include "battle/flow/events/combat_event_pool.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/objects/obj_npc.h"
#include "battle/world/obj_range.h"
#include "support/battle_fixture.h"

namespace client {
namespace {

// Table cells are text, so an event type is written as its number.
std::string Number(CombatEventType type) {
    return std::to_string(static_cast<int32_t>(type));
}

using CombatEventsTest = BattleFixture;

TEST_F(CombatEventsTest, RepeatsAfterItsRestAndCountsDownToIt) {
    SetEvents({{{"EventType", Number(CombatEventType::EVENT_OPEN_SAFE_WAY)},
                {"ActivateMinTime", "10000"},
                {"ActivateMaxTime", "10000"},
                {"ReActivateCDMinTime", "30000"},
                {"ReActivateCDMaxTime", "30000"},
                {"IsAutoStartCD", "1"},
                {"NotifyAdvanceTipId", "5"},
                {"NotifyAdvanceTime", "3000"}}});
    Prepare(BattleType::CASUAL);
    for (int round = 0; round < 3; ++round) {
        // The event is due at 10 seconds and then after each rest of 30. Its notice begins 3
        // seconds ahead, so 6 or 26 seconds stay silent, and the next 4 (6 + 4 = 10, 26 + 4 = 30)
        // bring the countdown.
        RunSeconds(round == 0 ? 6 : 26);
        EXPECT_EQ(Told(), "");
        RunSeconds(4);
        EXPECT_EQ(Told(), "tip 5 3\ntip 5 2\ntip 5 1\n");
    }
}

TEST_F(CombatEventsTest, AnEventThatHappensOnceEndsOnce) {
    SetEvents(
        {{{"EventType", Number(CombatEventType::EVENT_OPEN_SAFE_WAY)},
          {"IsOnceEvent", "1"},
          {"NotifyAdvanceTipId", "5"},
          {"NotifyCloseTipId", "6"}},
         {{"EventType", Number(CombatEventType::EVENT_OPEN_SAFE_WAY)},
          {"IsOnceEvent", "1"},
          {"IsAfterCombatStart", "1"},
          {"NotifyAdvanceTipId", "7"}},
         {{"EventType", Number(CombatEventType::EVENT_OPEN_SAFE_WAY)}, // comes only when it is asked for
          {"IsOnceEvent", "1"},
          {"IsTriggerByTime", "0"},
          {"NotifyAdvanceTipId", "8"}}});
    Prepare(BattleType::CASUAL);
    // The first event has no waiting time, so it opens and closes during Prepare. Its tip has no
    // number because there is nothing to count down.
    EXPECT_EQ(Told(), "tip 5 \ntip 6 \n");
    RunSeconds(5);
    EXPECT_EQ(Told(), ""); // the second waits for the battle to open
    // Rows are numbered from 1, so this asks for the third one.
    CombatManager::Instance().AddCombatEvent(3);
    EXPECT_EQ(Told(), "tip 8 \n");
}

TEST_F(CombatEventsTest, AFallenBeastComesBackAfterItsRest) {
    SetTableRows("ObjNpcBaseAttr",
                 {{{"Id", "1"}, {"MaxHp", "10"}, {"AIRuleID", "-1"}, {"BornImpactId", "-1"}}});
    SetPoints({{{"PointType", "6"}, {"DataID", "1"}}});
    SetEvents({{{"EventType", Number(CombatEventType::EVENT_REFRESH_POINT_NPC)},
                {"ActivatePointType", "6"},
                {"ReActivateCDMinTime", "8000"},
                {"ReActivateCDMaxTime", "8000"}}});
    Prepare(BattleType::CASUAL);
    for (int round = 0; round < 3; ++round) {
        // Long enough for the beast to be there in each round, whether it is the first or one that
        // came back.
        RunSeconds(20);
        // Looked up anew each time, because the beast that returns is another object.
        const ObjRange<Obj_Npc> beasts;
        ASSERT_NE(beasts.begin(), beasts.end());
        Obj_Npc& beast = **beasts.begin();
        beast.CutHp(beast.MaxHp(), -1);
        // The test takes the health and reports the death itself. The rest of 8 seconds starts
        // from here: after 6 there is no beast, after 10 there is one again.
        beast.OnDie();
        RunSeconds(6);
        EXPECT_EQ(ObjManager::Instance().GetObjCount(ObjType::OBJ_NPC), 0);
        RunSeconds(4);
        EXPECT_EQ(ObjManager::Instance().GetObjCount(ObjType::OBJ_NPC), 1);
    }
}

TEST_F(CombatEventsTest, CountsDownToTheOpeningAndEndsByTime) {
    SetEvents({{{"EventType", Number(CombatEventType::EVENT_COMBAT_START)},
                {"IsOnceEvent", "1"},
                {"ActivateMinTime", "3000"},
                {"ActivateMaxTime", "3000"},
                {"Param1", "2"},
                {"Param2", "1.5"},
                {"StrParam", "\"Go\""}}});
    Prepare(BattleType::CASUAL, {{"ExistTime", "12000"}});
    EXPECT_FALSE(CombatUtil::IsStatusOpen());
    RunSeconds(3);
    // Param1 is 2, and from the count of 2 on the last value is True. The final line shows the
    // text of StrParam without its quotes, together with the 1.5 of Param2.
    EXPECT_EQ(Told(), "open 3 0 False\nopen 2 0 True\nopen 1 0 True\nopen Go 1.5 True\n");
    EXPECT_TRUE(CombatUtil::IsStatusOpen());
    EXPECT_EQ(CombatManager::Instance().GetOpenAccmulatorTickTime(),
              1000u); // the second of the opening counts
    // The clock moves from 1000 to 11000, still short of the 12000 allowed. One more second, and
    // with it one more TIMER, ends the battle.
    RunSeconds(10);
    EXPECT_EQ(Told(), "stage TIMER\nstage TIMER\nstage TIMER\nstage TIMER\nstage TIMER\nstage TIMER\nstage "
                      "TIMER\nstage TIMER\nstage TIMER\nstage TIMER\n"); // the last ten seconds
    EXPECT_FALSE(CombatUtil::IsStatusEnd());
    RunSeconds(5);
    EXPECT_EQ(Told(), "stage TIMER\nover 1\n");
    EXPECT_TRUE(CombatUtil::IsStatusEnd());
}

TEST_F(CombatEventsTest, SafeAreasLieWithinEachOtherAndCollapse) {
    SetTableRows("CopySceneTypePoison", {{{"PoisonMaxValue", "100"}}});
    std::vector<TableCells> points;
    // A grid of 11 by 11 candidate points, 10 apart, from which centres can be chosen.
    for (int x = -50; x <= 50; x += 10)
        for (int z = -50; z <= 50; z += 10)
            points.push_back({{"PointType", "10"}, {"PosX", std::to_string(x)}, {"PosZ", std::to_string(z)}});
    SetPoints(points);
    const auto once = [](CombatEventType type, TableCells cells) {
        cells.insert({{"EventType", Number(type)}, {"IsOnceEvent", "1"}});
        return cells;
    };
    // Order matters among the first two: the sizes have to be known before the first area is
    // created. Each collapse then moves on to the next size in the list: 60, 40, 25, 10.
    SetEvents({once(CombatEventType::EVENT_INIT_SAFE_AREA,
                    {{"ActivatePointType", "10"}, {"StrParam", "\"60,40,25,10\""}}),
               once(CombatEventType::EVENT_CREATE_SAFE_AREA, {}),
               once(CombatEventType::EVENT_COMBAT_START, {}),
               once(CombatEventType::EVENT_SAFE_AREA_COLLAPSE,
                    {{"ActivateMinTime", "4000"}, {"ActivateMaxTime", "4000"}, {"Param1", "2000"}}),
               once(CombatEventType::EVENT_SAFE_AREA_COLLAPSE,
                    {{"ActivateMinTime", "9000"}, {"ActivateMaxTime", "9000"}, {"Param1", "0"}})});
    Prepare(BattleType::POISON);
    EXPECT_EQ(errors.Take(), "");
    const CombatLogic_Poison& logic = *CombatUtil::GetPoisonCombatLogic();
    ASSERT_TRUE(logic.IsHaveSafeArea());
    EXPECT_EQ(logic.CurSafeAreaRadius(), 60);
    const SafeAreaData next = logic.EndCollapseSafeArea();
    EXPECT_EQ(next.CenterPos, logic.CurSafeAreaCenter()); // as for the two largest
    EXPECT_EQ(CombatUtil::GetPlayerPoisonMaxValue(1), 100);
    EXPECT_EQ(CombatManager::Instance().GetSafeAreaCollapseEventRemainSecond(), 4);

    RunSeconds(4);
    // The first collapse starts at second 4 and takes the 2 seconds of Param1: at 5 the radius is
    // between 60 and 40, at 7 it is 40. While it runs, the remaining time reads -1.
    EXPECT_TRUE(logic.IsSafeAreaCollapsing());
    EXPECT_EQ(CombatManager::Instance().GetSafeAreaCollapseEventRemainSecond(), -1);
    RunSeconds(1);
    EXPECT_LT(logic.CurSafeAreaRadius(), 60);
    EXPECT_GT(logic.CurSafeAreaRadius(), 40);
    RunSeconds(2);
    EXPECT_FALSE(logic.IsSafeAreaCollapsing());
    EXPECT_EQ(logic.CurSafeAreaRadius(), 40);
    // Second 7 now, and the next collapse is due at 9.
    EXPECT_EQ(CombatManager::Instance().GetSafeAreaCollapseEventRemainSecond(), 2);

    const SafeAreaData third = logic.EndCollapseSafeArea();
    const MyInt3 way = third.CenterPos - logic.CurSafeAreaCenter();
    // A circle of 25 stays inside one of 40 as long as the centres are at most 15 apart, which is
    // 15000 in these positions.
    EXPECT_LE(way.magnitude(), 15000); // still within the second
    RunSeconds(3);                     // without a time it jumps
    EXPECT_EQ(logic.CurSafeAreaRadius(), 25);
    EXPECT_EQ(logic.CurSafeAreaCenter(), third.CenterPos);
}

TEST_F(CombatEventsTest, ASafeAreaWithoutPointsOrSizesIsReported) {
    SetPoints({{{"PointType", "10"}}});
    const TableCells event{{"EventType", Number(CombatEventType::EVENT_INIT_SAFE_AREA)},
                           {"IsOnceEvent", "1"}};
    // Two ways to fail: a point that exists but a size that is no number, and a valid size for a
    // point type that has no points.
    for (const auto& [type, radii] : {std::pair("10", "30,x"), std::pair("11", "30")}) {
        TableCells row = event;
        row.insert({{"ActivatePointType", type}, {"StrParam", radii}});
        SetEvents({row});
        Prepare(BattleType::POISON);
        EXPECT_NE(errors.Take(), "") << radii;
        // Creating the area by hand after the failed setup must leave the battle without one
        // instead of making one from half the data.
        CombatUtil::GetPoisonCombatLogic()->CreateFirstSafeArea();
        EXPECT_FALSE(CombatUtil::IsHaveSafeArea());
        // Ends this battle before the next round prepares another.
        SceneLogicManager::Instance().Stop();
    }
}

} // namespace
} // namespace client
