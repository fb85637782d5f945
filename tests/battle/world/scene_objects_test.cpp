/*
 * Takes heaps, items, altars, pedestals, graves and other scene objects through their timers and
 * checks who gets what, and when. Tests fill the table rows that an object reads, make it and the
 * tribes around it, and let time pass. This goes either by whole turns or by ticking the one
 * object with 1000 ms, which leaves other objects and collisions as they were. Expected turns are
 * the time divided by 66 and rounded up, so 1000 ms are 16.
 */
#include "battle/books/combat_data_container.h"
#include "battle/books/tribe_choose_data.h"
#include "battle/flow/combat_manager.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/obj_summoned.h"
#include "battle/world/obj_range.h"
#include "battle/world/scene_fixture.h"
#include "battle/world/scene_objects/obj_altar.h"
#include "battle/world/scene_objects/obj_grass.h"
#include "battle/world/scene_objects/obj_grave.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_refuge.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_resource_heap.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "battle/world/scene_objects/obj_scene_item.h"
#include "config/rows/text_id.h"
#include "core/profiler_helper.h"
#include "event/async_show_center.h"
#include "event/show_handlers.h"

namespace client {
namespace {

// 660 ms in the circle open the heap.
TEST_F(SceneObjectTest, AHeapGoesToWhoStoodThereFirstUndisputed) {
    SetTableRows("ObjResHeapBaseAttr", {{{"Id", "1"},
                                         {"OpenTime", "660"},
                                         {"OpenRadius", "3"},
                                         {"ResDropListId", "1"},
                                         {"AutoReleaseTime", "-1"}}});
    Obj_Init_Data data;
    data.CreatResByDropList = true;
    const auto& heap = Make<Obj_ResourceHeap>(ObjType::OBJ_RES_HEAP, data);
    Obj_Tribe& first = MakeTribeAt(1, 0, TeamType::ONE);
    Turns(1);
    EXPECT_EQ(heap.OpeningTribeObjId(), first.ObjID());
    Obj_Tribe& friendly = MakeTribeAt(0, 1, TeamType::ONE);
    // The turn before this found the opener but added no progress. These five make 330 of the 660
    // ms, and the friend neither hinders nor hastens it.
    Turns(5);
    EXPECT_FLOAT_EQ(heap.GetProgress(), 0.5f);

    Obj_Tribe& enemy = MakeTribeAt(0, 2, TeamType::TWO);
    // Undisputed, 20 turns would be 1320 ms, twice what the heap needs. With an enemy in the
    // circle the progress has to stay close to the half it had.
    Turns(20);
    const float held = heap.GetProgress();
    EXPECT_LT(held, 0.8f);
    EXPECT_EQ(heap.GetOtherTeamEnemy(TeamType::ONE, -1, false), enemy.ObjID());
    enemy.SetPosition({20000, 0, 0});
    first.SetPosition({20000, 0, 0}); // the friend goes on, from the beginning
    Turns(2);
    EXPECT_EQ(heap.OpeningTribeObjId(), friendly.ObjID());
    EXPECT_LT(heap.GetProgress(), held);
    // The blow takes the progress away at once, without a turn. The full 660 ms then run again,
    // which makes the 10 turns below.
    Strike(friendly);
    EXPECT_EQ(heap.GetProgress(), 0);
    EXPECT_EQ(TurnsUntil([&] { return !heap.IsValid(); }), 10);
    EXPECT_EQ(MeatOf(friendly), 3);
    EXPECT_EQ(MeatOf(first), 0);
}

TEST_F(SceneObjectTest, AMagnetPullsAnItemIntoItsTribe) {
    GlobalSettings settings = GlobalConfig::Values();
    settings.MagnetSpeed = MyFactor(5, 1);
    GlobalConfig::Use(settings);
    Obj_Tribe& tribe = MakeTribeAt(4, 0, TeamType::ONE);
    auto& item = Make<Obj_SceneItem>(ObjType::OBJ_SCENE_ITEM);
    Turns(3);
    EXPECT_EQ(item.Position(), MyInt3::zero);
    item.SetMagnetObjId(tribe.ObjID());
    Turns(1);
    // The step is a share of the distance left and not a fixed length: 4000 * 5 * 0.066 = 1320. At
    // a steady 5 units a second it would be 330.
    EXPECT_EQ(item.Position(), MyInt3(1320, 0, 0)); // a third of the way
    TurnsUntil([&] { return MeatOf(tribe) == 1; });
    // A taken item stays for the 100 ms of ByEatReleaseTime, which is 2 turns, and must not be
    // counted again meanwhile.
    EXPECT_EQ(TurnsUntil([&] { return !item.IsValid(); }), 2);
    EXPECT_EQ(MeatOf(tribe), 1);
}

TEST_F(SceneObjectTest, AnItemWhoseTakerFallsOnTheWayIsAnybodys) {
    GlobalSettings settings = GlobalConfig::Values();
    settings.MagnetSpeed = MyFactor(5, 1);
    settings.TribeModelColliderId = 1;
    GlobalConfig::Use(settings);
    SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.5"}}});
    SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
    Obj_Tribe &taker = MakeTribeAt(9, 0, TeamType::ONE), &other = MakeTribeAt(30, 0, TeamType::TWO);
    Obj_Init_Data data;
    data.ObjModelID = 1;
    auto& item = Make<Obj_SceneItem>(ObjType::OBJ_SCENE_ITEM, data);
    item.SetMagnetObjId(taker.ObjID());
    // The first turn covers 0.33 of 9000, which is 2970, and the second 0.33 of the 6030 left. The
    // item is then near 4960, still on its way.
    Turns(2);
    const MyInt3 place = item.Position();
    ASSERT_GT(place.x, 4000);
    taker.ObjAttrLogic()->UpdateHp(0);
    Turns(2);
    EXPECT_EQ(item.Position(), place);
    // The item isn't told of this tribe. The tribe has to draw it by its own range, which works
    // only if the item no longer holds to the one that fell.
    other.SetMagnetRange(MyFactor::one);
    other.SetPosition(place + MyInt3(1000, 0, 0));
    TurnsUntil([&] { return MeatOf(other) == 1; });
    EXPECT_EQ(MeatOf(other), 1);
}

TEST_F(SceneObjectTest, EveryItemTakesTheSameDrawsWhetherOrNotItFlies) {
    const struct {
        int32_t maxDistance;
        int draws;
    } cases[] = {{0, 4}, {3, 5}};
    for (const auto& each : cases) {
        SeedRandom& random = *Singleton<SeedRandom>::GetInstance();
        Obj_Init_Data data;
        data.DropMaxDistance = MyFactor(each.maxDistance, 1);
        Make<Obj_SceneItem>(ObjType::OBJ_SCENE_ITEM, data);
        // The item is made before the seed is set, so only what it draws in the two turns counts.
        // The number after that has to be the one that follows as many plain draws: the fifth for
        // an item that stays where it is, the sixth for one that may fly up to 3 units.
        random.SetSeed(7);
        Turns(2);
        const int32_t next = random.Range(0, 1000000);
        random.SetSeed(7);
        for (int i = 0; i < each.draws; ++i)
            random.Range(0, 1000000);
        EXPECT_EQ(next, random.Range(0, 1000000));
    }
}

// 660 ms in its circle open the altar, for mercenaries.
class AltarTest : public SceneObjectTest {
protected:
    void SetUp() override {
        SceneObjectTest::SetUp();
        // The price is RequireCount plus an addition that depends on the tribe's size: 0 up to two
        // mercenaries, 1 up to four and 5 from there on. A tribe of three pays 1 + 1 = 2.
        SetTableRows("AltarDropData", {{{"Id", "1"},
                                        {"AltarType", "1"},
                                        {"Rate", "10"},
                                        {"RequireType", "1"},
                                        {"RequireCount", "1"},
                                        {"RequireAddType", "1"},
                                        {"RequireAddData", "\"2:0,4:1,6:5\""},
                                        {"DropListId", "1"},
                                        {"MutexBuffId", "-1"}}});
        SetTableRows("ObjAltarBaseAttr", {{{"Id", "1"},
                                           {"AltarType", "1"},
                                           {"OpenTime", "660"},
                                           {"OpenRadius", "3"},
                                           {"OpenTextId", "5"},
                                           {"RefreshCD", "1000"}}});
        GlobalSettings settings = GlobalConfig::Values();
        // The three text IDs 5, 6 and 7 differ, so OpenTextId tells a test what state the altar is
        // in.
        settings.AltarOpeningTipId = 6;
        settings.AltarCanNotOpenTipId = 7;
        GlobalConfig::Use(settings);
        CombatManager::Instance().CleanUp(true);
    }
};

// Three red mercenaries pay two, once no blow interrupts them, and one can't pay again.
TEST_F(AltarTest, TakesMercenariesAndRests) {
    const auto& altar = Make<Obj_Altar>(ObjType::OBJ_ALTAR);
    Obj_Tribe &tribe = MakeTribeAt(1, 0, TeamType::ONE, 3), &rival = MakeTribeAt(2, 0, TeamType::TWO, 3);
    EXPECT_EQ(altar.OpenTextId(), 5);
    TurnsUntil([&] { return altar.OpenTextId() != 5; });
    EXPECT_EQ(altar.GetRequireCount(&tribe), 2);
    EXPECT_EQ(altar.OpenTextId(), TextId::OTHERS_HOLD_IT_UP);
    rival.SetPosition({90000, 0, 0});
    TurnsUntil([&] { return altar.OpenTextId() == 6; });
    Turns(5);
    EXPECT_GT(altar.GetProgress(), 0);
    Strike(tribe);
    EXPECT_EQ(altar.GetProgress(), 0);
    EXPECT_EQ(TurnsUntil([&] { return altar.IsInCD(); }), 10);
    EXPECT_EQ(tribe.GetCurRedMerUpperLimit(), 1);
    EXPECT_EQ(MeatOf(tribe), 3);
    // 15 turns are 990 ms, just short of the 1000 ms of RefreshCD.
    EXPECT_EQ(TurnsUntil([&] { return !altar.IsInCD(); }), 16);
    // Three less two leaves one mercenary. The price for a tribe of one is one, yet the altar
    // refuses it: 30 turns are three times the opening time, and nothing is opened or given.
    Turns(30);
    EXPECT_EQ(altar.OpenTextId(), 7);
    EXPECT_EQ(altar.GetProgress(), 0);
    EXPECT_EQ(MeatOf(tribe), 3);
    for (const auto& [size, price] : {std::pair(1, 1), {2, 1}, {3, 2}, {4, 2}, {5, 6}, {6, 6}, {7, 6}})
        EXPECT_EQ(altar.GetRequireCount(&MakeTribeAt(90, 0, TeamType::TWO, size)), price) << size;
}

// It looks around once a second only.
TEST_F(AltarTest, GivesNothingToWhoHasJustFallen) {
    const auto& altar = Make<Obj_Altar>(ObjType::OBJ_ALTAR);
    Obj_Tribe& tribe = MakeTribeAt(1, 0, TeamType::ONE, 3);
    // Progress grows by a tenth each turn, so this stops at 0.9, one turn before the altar would
    // open.
    TurnsUntil([&] { return altar.GetProgress() > 0.85f; });
    ASSERT_FALSE(altar.IsInCD());
    // The altar may still count the tribe from its last look around, so having been seen there
    // must not be enough when the time is up. 20 turns, 1320 ms, outlast both the rest of the
    // opening and the wait for the next look.
    tribe.ObjAttrLogic()->UpdateHp(0);
    Turns(20);
    EXPECT_FALSE(altar.IsInCD());
    EXPECT_EQ(altar.GetProgress(), 0);
    EXPECT_EQ(MeatOf(tribe), 0);
}

// The ball of one unit around the pedestal's place.
TEST_F(SceneObjectTest, APedestalGivesAWeaponToWhoStandsThereAloneOnceItsGuardIsGone) {
    SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "1"}}});
    SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "5"}, {"MaxHp", "10"}}});
    SetTableRows("ObjSumBaseAttr", {{{"Id", "21"}}, {{"Id", "22"}}});
    SetTableRows("PointCreateSum", {{{"Id", "1"}, {"SumAttrID_01", "\"21,22\""}, {"Weight_01", "1"}}});
    SetTableRows("ObjPedestalBaseAttr", {{{"Id", "1"},
                                          {"CreateSumId", "1"},
                                          {"CDTime", "3000"},
                                          {"GuardBaseId", "5"},
                                          {"GuardPosX", "8"},
                                          {"CanPickEffect", "-1"},
                                          {"CanNotPickEffect", "-1"},
                                          {"PickEffectId", "-1"}}});
    GlobalSettings settings = GlobalConfig::Values();
    settings.TribeModelColliderId = 1;
    GlobalConfig::Use(settings);
    Obj_Init_Data data;
    data.ObjModelID = 1;
    auto& pedestal = Make<Obj_Pedestal>(ObjType::OBJ_PEDESTAL, data);
    Obj_Tribe& tribe = MakeTribeAt(1, 0, TeamType::ONE);
    Turns(1);
    // Ticks the pedestal alone, while collisions stay as the last turn left them. That is why a
    // Turns(1) comes first wherever a tribe was placed or moved.
    const auto second = [&] {
        pedestal.Tick(1000);
        pedestal.LateTick(1000);
    };
    // Together with the turn above, these two bring it to 2066 of the 3000 ms of CDTime. The third
    // second brings the guard.
    second();
    second();
    EXPECT_FALSE(pedestal.CanPickByTribe(tribe.ObjID()));
    second();
    EXPECT_FALSE(pedestal.CanPickByTribe(tribe.ObjID())); // its guard has come
    Obj_Npc* guard = nullptr;
    // The guard's ID is generated, so the test finds it by trying IDs in order.
    for (int32_t id = 0; id < 1000 && !guard; ++id)
        guard = ObjManager::Instance().Find<Obj_Npc>(id);
    ASSERT_TRUE(guard);
    EXPECT_EQ(guard->Position().x, 8000);
    guard->Release();
    // The level chooses from the units 21 and 22: a tribe at level 2 gets the second, as the end
    // of the test checks.
    tribe.SetCurLv(2);
    Obj_Tribe& rival = MakeTribeAt(0, 1, TeamType::TWO);
    Turns(1);
    // Both tribes may take the weapon now, but neither gets it while they stand there together. It
    // is given after the rival has left.
    second();
    EXPECT_TRUE(pedestal.CanPickByTribe(tribe.ObjID()));
    EXPECT_TRUE(pedestal.CanPickByTribe(rival.ObjID()));
    rival.SetPosition({20000, 0, 0});
    Turns(1);
    second();
    EXPECT_FALSE(pedestal.CanPick()); // it cools down
    Turns(1);
    int32_t count = 0;
    for (const Obj_Summoned* unit : ObjRange<Obj_Summoned>()) {
        // Counted because the checks in this loop would pass unnoticed if there were no unit at
        // all.
        ++count;
        EXPECT_EQ(unit->BaseAttrID(), 22);
        EXPECT_TRUE(unit->IsPickedOnPedestal());
        EXPECT_EQ(unit->OwnerTribeObjID(), tribe.ObjID());
    }
    EXPECT_EQ(count, 1);
}

TEST_F(SceneObjectTest, GrassThatASkillMadeHidesPeopleUntilItsTimeIsOver) {
    SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "2"}}});
    SetTableRows("Model", {{{"Id", "1"}, {"ModelColliderScale", "1"}, {"ModelColliderID_1", "1"}}});
    SetTableRows("ObjGrassBaseAttr", {{{"Id", "1"}, {"MaxExistTime", "5500"}}});
    GlobalSettings settings = GlobalConfig::Values();
    settings.TribeModelColliderId = 1;
    GlobalConfig::Use(settings);
    Obj_Init_Data data;
    data.ObjModelID = 1;
    auto& grass = Make<Obj_Grass>(ObjType::OBJ_GRASS, data);
    const Obj_Tribe& tribe = MakeTribeAt(1, 0, TeamType::ONE);
    Turns(2);
    EXPECT_EQ(tribe.CheckInGrass(), grass.GetGrassCollisionId());
    // The two turns above used 132 ms. Five seconds more make 5132 of the 5500 ms, so the sixth
    // ends the grass.
    int seconds = 0;
    for (; grass.IsValid() && seconds < 20; ++seconds)
        grass.Tick(1000);
    EXPECT_EQ(seconds, 6);
    // The loop ticked just the grass. The tribe learns that it is gone in these turns.
    Turns(2);
    EXPECT_EQ(tribe.CheckInGrass(), -1);
}

class GraveTest : public SceneObjectTest {
protected:
    void SetUp() override {
        SceneObjectTest::SetUp();
        // The first death starts at 50 of 100 life. Alone, a grave loses 5 a second; with a friend
        // within 3 units it gains 10. The death is announced when the life has run out, the
        // revival when it is full.
        SetTableRows("ObjGrave", {{{"Id", "1"},
                                   {"FullLife", "100"},
                                   {"LifeDownSpeed", "5"},
                                   {"LifeUpSpeed", "10"},
                                   {"SaveRadius", "3"},
                                   {"StartLifePercent_1", "0.5"},
                                   {"StartLifePercent_4", "0.1"},
                                   {"DeadAnimId", "-1"},
                                   {"ReviveEffectId", "-1"},
                                   {"GroundEffectId", "-1"}}});
        m_Listening.To<&GraveTest::OnDie>(CCEventDefine::CombatTribeDie, this);
        m_Listening.To<&GraveTest::OnRevive>(CCEventDefine::CombatReviveTribeObj, this);
    }
    void OnDie(int32_t objId, bool) { m_Dead = objId; }
    void OnRevive(const Events::Revival& revival) {
        m_Revived = revival.ObjId;
        ObjManager::Instance().Find<Obj_Tribe>(m_Revived)->StopAllEffect(); // as a new life does
    }
    // The number of deaths decides how full a grave starts, so the book is brought to exactly that
    // number by adding the difference. With 1 in it, asking for 9 adds 8. The grave lies at the
    // origin, wherever the tribe is.
    Obj_Grave& MakeGrave(Obj_Tribe& fallen, int32_t deaths) {
        CombatDataContainer& books = CombatManager::Instance().PlayerCombatDataContainer();
        books.TryAddTribeCombatData(fallen.Guid(), fallen.ObjID(), TribeChooseData(), false);
        books.TryAddDieTimes(fallen.Guid(), deaths - books.GetTribeDieTimes(fallen.Guid()));
        Obj_Init_Data data;
        data.OwnerObjID = fallen.ObjID();
        data.TeamType = fallen.GetTeamType();
        return Make<Obj_Grave>(ObjType::OBJ_GRAVE, data);
    }

    int32_t m_Dead = -1, m_Revived = -1;
    Listening m_Listening;
};

TEST_F(GraveTest, RunsOutUnlessAFriendStandsBy) {
    Obj_Tribe& fallen = MakeTribeAt(20, 0, TeamType::ONE);
    MakeTribeAt(1, 0, TeamType::TWO); // no friend
    MakeGrave(fallen, 1);
    // 50 life at 5 a second last 10 seconds, which are 151.5 turns and round up. The enemy is
    // within the radius but doesn't help.
    EXPECT_EQ(TurnsUntil([&] { return m_Dead != -1; }), 152);
    EXPECT_EQ(m_Dead, fallen.ObjID());
    EXPECT_EQ(m_Revived, -1);

    Obj_Grave& grave = MakeGrave(fallen, 1);
    MakeTribeAt(0, 2, TeamType::ONE);
    // The missing 50 life at 10 a second take 5 seconds, which are 76 of these turns. The enemy
    // still stands there and doesn't hinder the friend.
    EXPECT_EQ(TurnsUntil([&] { return m_Revived != -1; }), 78);
    EXPECT_TRUE(grave.IsMemberHelping());
    // The ninth death takes the value for the fourth, the last one in the row.
    EXPECT_FLOAT_EQ(MakeGrave(fallen, 9).CurPercent(), 0.1f);
}

TEST_F(GraveTest, WhoIsHelpedUpShowsIt) {
    // Static, so that the handlers can set it without a capture. The fixture stops the tribe's
    // effects when the revival is announced, so the light stays on only if the grave plays its
    // effect after that.
    static bool isLit = false;
    SetTableRows("ObjGrave", {{{"Id", "1"},
                               {"FullLife", "100"},
                               {"StartLifePercent_1", "1"},
                               {"DeadAnimId", "-1"},
                               {"ReviveEffectId", "42"},
                               {"GroundEffectId", "-1"}}});
    HandleShow<Show::PlayEffect>([](const Show::PlayEffect& play) { isLit = play.EffectId == 42; });
    HandleShow<Show::StopAllEffect>([](const Show::StopAllEffect&) { isLit = false; });
    MakeGrave(MakeTribeAt(20, 0, TeamType::ONE), 1);
    TurnsUntil([&] { return m_Revived != -1; });
    ProfilerHelper::StartWatch();
    Singleton<AsyncShowCenter>::GetInstance()->Update();
    EXPECT_TRUE(isLit);
}

TEST_F(SceneObjectTest, ARefugeRevivesEachTribeAFewTimes) {
    SetTableRows("ObjRefugeBaseAttr", {{{"Id", "1"},
                                        {"MaxReviveCount", "2"},
                                        {"ReviveTime", "5000"},
                                        {"MovePlayerTime", "1000"},
                                        {"ReviveEffectId", "-1"}}});
    Obj_Tribe& tribe = MakeTribeAt(20, 0, TeamType::ONE);
    auto& refuge = Make<Obj_Refuge>(ObjType::OBJ_REFUGE);
    for (int i = 0; i < 2; ++i) {
        tribe.SetPosition({20000, 0, 0});
        EXPECT_TRUE(refuge.TryReviveTribe(&tribe));
        EXPECT_FALSE(refuge.TryReviveTribe(&tribe)); // being revived
        // Both times run from the start of the revival: 1000 ms are 16 turns up to the move, and
        // 5000 ms are 76 turns up to the end, which leaves 60 after the move.
        EXPECT_EQ(TurnsUntil([&] { return tribe.Position() == refuge.Position(); }), 16);
        EXPECT_EQ(TurnsUntil([&] { return refuge.GetProgress(&tribe) == 0; }), 60);
    }
    EXPECT_FALSE(refuge.TryReviveTribe(&tribe));
    EXPECT_EQ(refuge.GetAlreadyReviveCount(&tribe), 2);
}

TEST_F(SceneObjectTest, ABlockLeavesWithItsObstacleWhenItHasFaded) {
    SetTableRows("Obstacle", {{{"Id", "1"}, {"Param_01", "10"}, {"Param_02", "10"}}});
    // In steps of 1000 ms a fade of 2500 needs three. One of no length still takes a tick, so
    // StartFadeOut doesn't remove the block by itself.
    const struct {
        const char* fadeOutTime;
        int seconds;
    } cases[] = {{"2500", 3}, {"1000", 1}, {"0", 1}};
    for (const auto& each : cases) {
        SetTableRows("ObjSceneBlockBaseAttr",
                     {{{"Id", "1"}, {"ObstacleId", "1"}, {"FadeOutTime", each.fadeOutTime}}});
        auto& block = Make<Obj_SceneBlock>(ObjType::OBJ_SCENE_BLOCK);
        block.Tick(1000);
        EXPECT_TRUE(block.IsValid());
        block.StartFadeOut();
        int seconds = 0;
        for (; block.IsValid(); ++seconds)
            block.Tick(1000);
        EXPECT_EQ(seconds, each.seconds);
    }
}

TEST_F(SceneObjectTest, ABuildingBringsTheNextNpcsWhenTheLastOneIsGone) {
    SetTableRows("ObjNpcBaseAttr", {{{"Id", "5"}, {"MaxHp", "10"}}});
    SetTableRows("ObjResBuildingBaseAttr", {{{"Id", "1"},
                                             {"ObstacleId1", "-1"},
                                             {"ObstacleId2", "-1"},
                                             {"ObstacleId3", "-1"},
                                             {"NpcId11", "2"},
                                             {"NpcPosZ1", "5"},
                                             {"NpcId12", "2"},
                                             {"NpcPosX2", "-5"},
                                             {"NpcId13", "-1"},
                                             {"NpcId14", "-1"},
                                             {"RefreshNpcMinTime", "3000"},
                                             {"RefreshNpcMaxTime", "3000"}}});
    Obj_Init_Data data;
    data.Dir = MyFactor(90, 1); // faces along x
    auto& building = Make<Obj_ResourceBuilding>(ObjType::OBJ_RES_BUILDING, data);
    const auto npcs = [] {
        std::vector<MyInt3> places;
        for (int i = 0; i < 400; ++i)
            if (const Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(i))
                places.push_back(npc->Position());
        return places;
    };
    int seconds = 0;
    for (; npcs().empty() && seconds < 100; ++seconds)
        building.Tick(1000);
    ASSERT_EQ(npcs().size(), 2u);
    // The building is turned by 90 degrees, so the place 5 ahead of it comes to lie at x 5, and
    // the one at -5 on its own x axis at z 5. A hundredth of a unit is left for rounding.
    EXPECT_NEAR(npcs()[0].x, 5000, 10);
    EXPECT_NEAR(npcs()[1].z, 5000, 10);
    for (int i = 0; i < 400; ++i)
        if (Obj_Npc* npc = ObjManager::Instance().Find<Obj_Npc>(i))
            npc->Release();
    // The shortest and the longest wait are both 3000 ms, so chance has no say. Two seconds must
    // bring nothing, and the third brings both NPCs again.
    for (int i = 0; i < 2; ++i)
        building.Tick(1000);
    EXPECT_TRUE(npcs().empty());
    building.Tick(1000);
    EXPECT_EQ(npcs().size(), 2u);
}

} // namespace
} // namespace client
