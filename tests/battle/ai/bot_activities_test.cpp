/*
 * Puts bots into small battles and checks what they decide to do and where that takes them. Start
 * gets one team number for each tribe, and table values that make one activity as good as sure,
 * mostly by a rate of 9000. Then tribes and things are placed, and either single thoughts are
 * asked for with Wishes or time passes with RunSeconds. The watched bot is tribe 1. Tables and
 * settings are filled in before Start, so that the battle finds them.
 */
#include "battle/ai/bot_fixture.h"

#include "battle/books/combat_data_container.h"
#include "battle/flow/combat_util.h"
#include "battle/flow/drop_manager.h"
#include "battle/flow/modes/combat_logic_poison.h"
#include "battle/flow/modes/combat_logic_sunshine.h"
#include "battle/objects/creation/creation.h"

namespace client {
namespace {

using enum AIPlayerSubStateType;

class BotActivitiesTest : public BotTest {
protected:
    BotActivitiesTest() {
        // The one kind of thing in these battles: what lies around and what comes out of the heap
        // are both counted by its Id 1.
        SetTableRows("ObjSceneItemBaseAttr", {{{"Id", "1"},
                                               {"CharModelID", "1"},
                                               {"ResType", "6"},
                                               {"ResValue", "1"},
                                               {"StartAnimId", "-1"},
                                               {"TerrainAnimId", "-1"},
                                               {"NormalAnimId", "-1"},
                                               {"ByEatAnimId", "-1"},
                                               {"OutTrailId", "-1"},
                                               {"FallTrailId", "-1"},
                                               {"GetImpactId", "-1"}}});
        // The settings are copied, changed and put back whole, so that all other values stay as
        // the fixture left them.
        GlobalSettings settings = GlobalConfig::Values();
        settings.TribeModelColliderId = 1;
        settings.MagnetRange = MyFactor::one;
        settings.MagnetSpeed = MyFactor(5, 1);
        settings.ScenePoisonMerSpeedMulti = {1};
        GlobalConfig::Use(settings);
    }
};

TEST_F(BotActivitiesTest, ItWandersWithinItsRing) {
    Start(BattleType::CASUAL, {0},
          {{"RandomMove",
            {{"RandomMoveRate", "9000"}, {"RandomMoveMinDistance", "4"}, {"RandomMoveMaxDistance", "6"}}}});
    for (int32_t i = 0; i < 5; ++i) {
        const MyInt3 start = Tribe(1).Position();
        Wishes(1);
        ASSERT_EQ(Brain(1).CurAIType(), APSST_RANDOM_MOVE);
        // Its walk goes on without the brain, so that the distance after three seconds is that of
        // a single walk.
        Tribe(1).EnableAILogic(false); // no second walk
        RunSeconds(3);
        // The ring reaches from 4 to 6 metres. Its middle is 5, and 1.2 leaves 0.2 beyond either
        // edge for where it comes to a stop.
        EXPECT_NEAR(DistanceFrom(1, start), 5, 1.2);
    }
}

// Nothing else would lead it to who hides.
TEST_F(BotActivitiesTest, ItGoesToTheNearestOfTheLastFiveRivals) {
    // Four teams of two: tribe 2 is its friend, 3 to 8 are rivals. They stand 30 to 80 metres
    // away, and none can be seen.
    Start(BattleType::CASUAL, {0, 0, 1, 1, 2, 2, 3, 3}, {{"RandomMove", {{"RandomMoveRate", "9000"}}}},
          {{"BattleMode", "2"}});
    for (int32_t id = 2; id <= 8; ++id) {
        Place(id, static_cast<float>(id) * 10, 0);
        Tribe(id).SetIsImpactEnableVisible(false);
    }
    RunSeconds(5);
    // With six rivals left it does not set out.
    EXPECT_LT(DistanceFrom(1, MyInt3::zero), 1);
    // Now five are left, and the nearest of them is tribe 4 at 40 metres.
    Tribe(3).KillSelf();
    RunSeconds(15);
    EXPECT_LT(DistanceFrom(1, Tribe(4).Position()), 1);
}

TEST_F(BotActivitiesTest, ItLooksForARivalNoLongerThanUntilItHasFoundHim) {
    Start(BattleType::CASUAL, {0, 1}, {{"RandomMove", {{"RandomMoveRate", "9000"}}}}, {{"BattleMode", "1"}});
    Place(2, 40, 0);
    RunSeconds(15);
    // It comes nearer from 40 metres but stops at a distance: had it walked on to the rival's own
    // place, as in the test before, the lower bound would fail.
    EXPECT_LT(DistanceFrom(1, Tribe(2).Position()), 13);
    EXPECT_GT(DistanceFrom(1, Tribe(2).Position()), 8);
}

TEST_F(BotActivitiesTest, TheHurtRunFromTheirEnemy) {
    // Nobody hurts the bot here: with EscapeHpPercent at 1 even full health counts as hurt. The
    // enemy at 3 metres is within the 5 that make it run.
    Start(BattleType::CASUAL, {0, 1},
          {{"Escape",
            {{"EscapeHpPercent", "1"},
             {"EscapeTargetMinDistance", "5"},
             {"EscapeRateTargetMinDistance", "9000"},
             {"EscapeMinLength", "8"},
             {"EscapeMaxLength", "10"},
             {"EscapeMoveWaitTime", "1000"}}}});
    Place(2, -3, 0);
    Wishes(1); // its target comes with the second thought
    Wishes(1);
    EXPECT_EQ(Brain(1).CurAIType(), APSST_ESCAPE);
    EXPECT_LE(SecondsBusy(1, APSST_ESCAPE), 5);
    // The enemy stands on the side of negative x, so it runs towards positive x. Lengths of 8 to
    // 10 metres have their middle at 9000, and z stays near 0, as it runs straight away from him.
    EXPECT_NEAR(Tribe(1).Position().x, 9000, 1700);
    EXPECT_NEAR(Tribe(1).Position().z, 0, 100);
}

TEST_F(BotActivitiesTest, ItGoesForWhatLiesAround) {
    Start(BattleType::CASUAL, {0},
          {{"PickRes",
            {{"FindResRadius", "20"}, {"PickResMaxDistance", "20"}, {"PickResRateMaxDistance", "9000"}}}});
    // Places are in thousandths of a metre: two things lie 8 and 9 metres away, within the radius
    // of 20, and the third at 40. So two are picked up, not three.
    CombatUtil::CreateResource(1, -1, 8000, 0, MyFactor::zero, MyFactor::zero);
    CombatUtil::CreateResource(1, -1, 0, 9000, MyFactor::zero, MyFactor::zero);
    CombatUtil::CreateResource(1, -1, 40000, 0, MyFactor::zero, MyFactor::zero); // too far away
    RunSeconds(15);
    EXPECT_EQ(Tribe(1).GetSceneItemResNumById(1), 2);
}

TEST_F(BotActivitiesTest, ItOpensHeapsAndStaysUntilItHas) {
    // The heap's row names drop list 1, which names drop data 1; from there come the three things
    // counted at the end.
    SetTableRows("DropData", {{{"Id", "1"}, {"Candidates001", "1:0,1,3,3"}}});
    SetTableRows("DropList", {{{"Id", "1"}, {"Rate01", "100"}, {"Data01", "1"}, {"Data02", "-1"}}});
    // Called once both drop tables are filled, and before a heap can ask for its contents.
    DropManager::Instance().Init();
    SetTableRows("ObjResHeapBaseAttr", {{{"Id", "1"},
                                         {"OpenTime", "3000"},
                                         {"OpenRadius", "3"},
                                         {"ResDropListId", "1"},
                                         {"AutoReleaseTime", "-1"}}});
    Start(BattleType::CASUAL, {0},
          {{"OpenHeap",
            {{"FindHeapRange", "20"},
             {"OpenHeapMaxDistance", "20"},
             {"OpenHeapRateMaxDistance", "9000"},
             {"OpenHeapStandWaitTime", "1000"}}}});
    CombatUtil::CreateSceneResHeap(1, ObjPlace::At({12000, 0, 0}), {});
    // The steps follow the clock: after one second it is on its way, after four it stands within
    // the heap's radius of 3 metres. Opening takes 3000 milliseconds, so after eight seconds it
    // has the contents. Had it walked off in between, they would be missing.
    RunSeconds(1);
    EXPECT_EQ(Brain(1).CurAIType(), APSST_OPEN_HEAP);
    RunSeconds(3);
    EXPECT_LT(DistanceFrom(1, {12000, 0, 0}), 3);
    EXPECT_FALSE(Tribe(1).IsMoving());
    RunSeconds(4);
    EXPECT_EQ(Tribe(1).GetSceneItemResNumById(1), 3);
}

TEST_F(BotActivitiesTest, ItRevivesAFriend) {
    Start(BattleType::CASUAL, {0, 0, 1},
          {{"HealFriend",
            {{"HealFriendRate", "9000"},
             {"HealFriendMoveStandWaitTime", "1000"},
             {"HealFriendStandRetryCount", "2"},
             {"HealFriendSafePercent", "0.8"}}}},
          {{"BattleMode", "2"}});
    // The friend falls 8 metres away, while the only rival is far off at 50, so that nothing keeps
    // the bot from helping.
    Place(2, 8, 0);
    Place(3, 50, 0);
    Tribe(2).KillSelf();
    RunSeconds(3);
    EXPECT_TRUE(Tribe(1).IsHealingFriend());
}

TEST_F(BotActivitiesTest, ItGoesToWhereItWillBeSafe) {
    Start(BattleType::POISON, {0, 1},
          {{"MoveToSafe", {{"MoveToSafeRateOverMaxDistance", "9000"}}},
           {"PickRes", {{"PickResMoveWaitTime", "1000"}}}});
    CombatLogic_Poison& poison = *CombatUtil::GetPoisonCombatLogic();
    // Both areas are added before the first is created. The bot already stands in the wide one, so
    // only the coming one, 5 metres wide around x = 20, can be what draws it.
    poison.AddSafeAreaData(MyInt3::zero, MyFactor(90, 1));
    poison.AddSafeAreaData({20000, 0, 0}, MyFactor(5, 1));
    poison.CreateFirstSafeArea();
    Wishes(1);
    EXPECT_EQ(Brain(1).CurAIType(), APSST_MOVE_TO_SAFE_PLACE);
    // Being less than 5 metres from the centre means being inside the coming area.
    RunSeconds(5);
    EXPECT_LT(DistanceFrom(1, {20000, 0, 0}), 5);
}

TEST_F(BotActivitiesTest, AGhostGoesIntoTheSunAndComesBackToLife) {
    // The sun gives 50 every 500 milliseconds up to 100, so about one second in it is enough. A
    // ghost would be eliminated only after 60 seconds, long after this test is over.
    SetTableRows("CopySceneTypeSunshine", {{{"SunshineInitRange", "10"},
                                            {"SunReviveDeltaTime", "500"},
                                            {"SunReviveAddValue", "50"},
                                            {"SunReviveMaxValue", "100"},
                                            {"GhostEliminateTime", "60000"},
                                            {"GhostReviveImpactId", "-1"}}});
    SetTableRows("Sunshine", {{{"CollapseTime", "60000"}}});
    GlobalSettings settings = GlobalConfig::Values();
    settings.GhostMoveSpeed = MyFactor(8, 1);
    GlobalConfig::Use(settings);
    Start(
        BattleType::SUNSHINE, {0, 1, 2},
        {{"Sunshine",
          {{"GhostMoveToSunshineRate", "9000"}, {"SunReviveRate", "9000"}, {"ReviveFinishMaxTime", "500"}}}});
    CombatLogic_SunShine& sun = *CombatUtil::GetSunShineCombatLogic();
    // The sunny area is made by hand, before the fall, so that the ghost has a place to go to.
    sun.SetAddSunshine(1000, 1);
    sun.CreateSunshineAreaAt(TableManager::GetCopyScenePointByID(1, 0), 1);
    // 30 metres from the middle is 20 outside the sun's range of 10. At a ghost's speed of 8 that
    // takes about two and a half seconds, so it is still a ghost after the first second and has
    // time enough in the eight that follow.
    Place(1, 30, 0);
    Tribe(1).KillSelf();
    RunSeconds(1);
    EXPECT_TRUE(Tribe(1).IsGhost());
    RunSeconds(8);
    EXPECT_FALSE(Tribe(1).IsDie());
    // It came back to life inside the sun's range, not out where it fell.
    EXPECT_LT(DistanceFrom(1, MyInt3::zero), 10);
}

} // namespace
} // namespace client
