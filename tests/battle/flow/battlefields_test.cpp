/*
 * Plays whole local battles on the game's real data and looks at what is special about each scene:
 * gates, dens, sun wheels, a wandering elk. A test starts one scene, runs it to a given second and
 * then inspects the live objects, the navigation mesh or the walls. The battle's objects are
 * reached through global managers, so the helpers need a running battle. Whatever a battle reports
 * as an error fails the test at its end.
 */
#include "battle/local_battle.h"
#include "battle/objects/obj_npc.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "battle/world/collision_manager.h"
#include "battle/world/obj_range.h"
#include "battle/world/obstacle_manager.h"
#include "battle/world/scene_objects/obj_energy_point.h"
#include "battle/world/scene_objects/obj_pedestal.h"
#include "battle/world/scene_objects/obj_resource_building.h"
#include "battle/world/scene_objects/obj_scene_block.h"
#include "config/tables/tab_copy_scene_point.h"
#include "config/tables/tab_npc_ai_rule.h"
#include "config/tables/tab_obj_npc_base_attr.h"
#include "config/tables/table_manager.h"
#include "core/collision/my_collision_shape.h"
#include "core/define/point_type.h"
#include "event/event_define.h"
#include "support/error_lines.h"
#include "support/game_data.h"

#include <algorithm>
#include <cmath>
#include <gmock/gmock.h>

namespace client {
namespace {

// The game's own battles, with what makes each of them another place.
class BattlefieldsTest : public testing::Test {
protected:
    // Turns per second, used to convert times into turn counts.
    static constexpr uint32_t SECOND = 15;
    static constexpr int32_t MAMMOTH = 5, ELK = 6;

    // Runs while the battle still exists, so it covers everything reported up to the end of the
    // test body.
    void TearDown() override { EXPECT_EQ(m_Errors.Take(), ""); }

    // The fixed seed makes a battle repeatable, which the exact times and counts in the tests rely
    // on.
    void Fight(int32_t copySceneId) {
        m_Battle.emplace(LocalBattleInfo{.CopySceneId = copySceneId, .PlayerCount = 20, .Seed = 3});
    }
    // Takes a point in time, not a duration: after RunUntil(20), RunUntil(70) plays 50 more
    // seconds, or 750 turns. A second that has already passed does nothing.
    void RunUntil(uint32_t second) {
        while (m_Battle->TurnCount() < second * SECOND)
            m_Battle->RunTurn();
    }
    template <typename T>
    static int32_t CountOf() {
        int32_t count = 0;
        for ([[maybe_unused]] const T* each : ObjRange<T>())
            ++count;
        return count;
    }
    static std::vector<MyInt3> PlacesOf(int32_t beastId) {
        std::vector<MyInt3> places;
        for (const Obj_Npc* beast : ObjRange<Obj_Npc>())
            if (beast->BaseAttrID() == beastId)
                places.push_back(beast->Position());
        return places;
    }
    // Measures on the ground and ignores height. A scene without birth points would give the
    // starting value of 1000.
    static float ToNearestStart(int32_t copySceneId, Vector3 place) {
        float nearest = 1000;
        for (const auto& [id, rows] : TableManager::GetCopyScenePoint())
            if (rows[0]->CopySceneId == copySceneId &&
                rows[0]->PointType == static_cast<int32_t>(PointType::POINT_BORN))
                nearest = std::min(nearest, std::hypot(rows[0]->PosX - place.x, rows[0]->PosZ - place.z));
        return nearest;
    }
    // Whether one gets from the middle of the camp to that place before it.
    static bool IsCampOpen() {
        NavPath path;
        ObstacleManager::Instance().Mesh().FindPath({8000, 0, 20000}, {12000, 0, -12000}, path);
        // A path may end short of its goal, so having points isn't enough. Its last point must
        // have passed the gate at z -5500 and come within 1000 of the goal's z of -12000.
        return !path.points.empty() && path.points.back().z < -11000;
    }
    // Whether something thrown would stop at the middle of its southern gate.
    static bool IsGateInTheWay() {
        // Asks the collision walls, which are separate from the navigation mesh: a gate has to
        // block both and later free both.
        const auto& walls = *CollisionManager::Instance().GetCollisionListByType(CollisionTriggerType::WALL);
        return std::ranges::any_of(walls,
                                   [](const auto* wall) { return wall->Intersects({12000, 500, -5500}); });
    }

    // Members are destroyed in reverse order, so the battle goes first, then the data it uses, and
    // the error collector last.
    ErrorLines m_Errors;
    GameData m_Data;
    std::optional<LocalBattle> m_Battle;
};

TEST_F(BattlefieldsTest, GatesShutTheCampForAMinute) {
    Fight(11);
    RunUntil(20);
    EXPECT_EQ(CountOf<Obj_SceneBlock>(), 3);
    EXPECT_FALSE(IsCampOpen());
    EXPECT_TRUE(IsGateInTheWay());
    // Ten seconds past the minute, which leaves the gates some time to go.
    RunUntil(70);
    EXPECT_EQ(CountOf<Obj_SceneBlock>(), 0);
    EXPECT_TRUE(IsCampOpen());
    EXPECT_FALSE(IsGateInTheWay());
}

TEST_F(BattlefieldsTest, DensKeepPacks) {
    Fight(12);
    RunUntil(25);
    EXPECT_EQ(CountOf<Obj_ResourceBuilding>(), 5);
    EXPECT_GT(CountOf<Obj_Npc>(), 15);
    // No beast may stand so close to a birth point that its attack range reaches a fighter who has
    // just appeared.
    for (const Obj_Npc* beast : ObjRange<Obj_Npc>())
        EXPECT_GT(ToNearestStart(12, beast->Position().vec3()),
                  TableManager::GetNpcAIRuleByID(beast->Row()->AIRuleID, 0)->AttackRange);
}

TEST_F(BattlefieldsTest, SunWheelsWakeMammoths) {
    Fight(14);
    RunUntil(45);
    EXPECT_EQ(CountOf<Obj_EnergyPoint>(), 4);
    // The wheels are in place but nothing has woken yet. Without this check, mammoths present from
    // the start would pass as well.
    EXPECT_TRUE(PlacesOf(MAMMOTH).empty());
    RunUntil(75);
    EXPECT_FALSE(PlacesOf(MAMMOTH).empty());
}

TEST_F(BattlefieldsTest, AnElkCrossesTheValleyBetweenFourStands) {
    Fight(16);
    RunUntil(30);
    const std::vector<MyInt3> before = PlacesOf(ELK);
    ASSERT_EQ(before.size(), 1u);
    RunUntil(35);
    const std::vector<MyInt3> after = PlacesOf(ELK);
    ASSERT_EQ(after.size(), 1u);
    // Positions are in thousandths: 5 seconds at 2 units make 10000. This is the straight distance
    // between both places, so a bend in the way shortens it, hence the tolerance.
    EXPECT_NEAR(static_cast<double>((after[0] - before[0]).magnitude()), 10000, 1500); // 2 units a second
    EXPECT_EQ(CountOf<Obj_Pedestal>(), 4);
}

TEST_F(BattlefieldsTest, WhoIsHelpedUpStaysAPerson) {
    // Built directly because Fight has no parameter for the number of people.
    m_Battle.emplace(LocalBattleInfo{.CopySceneId = 13, .PlayerCount = 10, .Seed = 3, .PeopleCount = 1});
    RunUntil(20);
    Obj_Tribe& person = **ObjRange<Obj_Tribe>().begin();
    // Falls twice, since being a person has to survive a revival and not just the first fall. The
    // turn at the end lets the battle work on the revived fighter before he falls again.
    for (int32_t fall = 0; fall < 2; ++fall) {
        person.KillSelf();
        ASSERT_TRUE(person.IsDie());
        CCEventDefine::CombatReviveTribeObj.Dispatch(
            {.ObjId = person.ObjID(), .X = MyFactor::zero, .Z = MyFactor::zero});
        EXPECT_FALSE(person.IsDie());
        EXPECT_FALSE(person.IsAI());
        m_Battle->RunTurn();
    }
}

} // namespace
} // namespace client
