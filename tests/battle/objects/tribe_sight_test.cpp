/*
 * Runs a battle of three tribes in a row to check two separate questions: whether a tribe senses
 * an enemy and whether it sees one. Both are brought up to date as the battle runs, so each change
 * of range, tracing or position is followed by some seconds before the answer is read. Tribes 1
 * and 2 form a team against tribe 3, and what one of them finds out can serve the other.
 */
#include "battle/world/collision_manager.h"
#include "core/collision/my_collision_tool.h"
#include "support/tribe_battle_fixture.h"

namespace client {
namespace {

// Two against one.
class TribeSightTest : public TribeBattleFixture {
protected:
    // The settings start as a copy of the current ones, so only two values differ from the
    // fixture's. They and the collider's row are in place before Begin creates the battle. The
    // tribes then stand at 20, 40 and 60 units along x, 20 from one to the next.
    TribeSightTest() {
        SetTableRows("ModelCollider", {{{"Id", "1"}, {"SizeParam_1", "0.5"}}});
        GlobalSettings settings = GlobalConfig::Values();
        settings.TribeModelColliderId = 1;
        settings.GrassIntoViewTime = 1500;
        GlobalConfig::Use(settings);
        Begin(BattleType::CASUAL, {0, 0, 1}, {{"BattleMode", "2"}});
        for (int32_t id : {1, 2, 3})
            Tribe(id).SetPosition({id * 20000, 0, 0});
    }

    // Whether the tribe senses that enemy, itself or through its team.
    static const char* Senses(int32_t id, int32_t enemy) {
        if (Tribe(id).CanApperceiveTribe(&Tribe(enemy), false))
            return "itself";
        return Tribe(id).CanApperceiveTribe(&Tribe(enemy), true) ? "team" : "no";
    }
    static std::string SeersOf(int32_t id) {
        std::string seers;
        for (int32_t other : {1, 2, 3})
            if (other != id && Tribe(id).CanSeeMe(&Tribe(other)))
                seers += std::to_string(other) + " ";
        return seers;
    }
};

TEST_F(TribeSightTest, EnemiesAreSensedNearbyByTheTeamAndWhenTraced) {
    const auto setRange = [](int32_t range) {
        Tribe(2).SetAttrValue(AttrType::APPERCEIVERANGE, range, AttrDataType::BASE, true);
    };
    // The range is in hundredths of a unit, positions in thousandths. Tribe 3 is 20 units from
    // tribe 2, so 1990 falls just short and 2010 just reaches it.
    setRange(1990);
    RunSeconds(2);
    EXPECT_STREQ(Senses(2, 3), "no");
    setRange(2010);
    RunSeconds(2);
    EXPECT_STREQ(Senses(2, 3), "itself");
    EXPECT_STREQ(Senses(1, 3), "team");
    // Sensing isn't mutual: tribe 3 learns nothing from being sensed. Only tracing shows it tribe
    // 1, 40 units away, and only while it lasts.
    EXPECT_STREQ(Senses(3, 1), "no");
    Tribe(1).SetTracedBy(Tribe(3), true);
    RunSeconds(2);
    EXPECT_STREQ(Senses(3, 1), "itself");
    Tribe(1).SetTracedBy(Tribe(3), false);
    RunSeconds(2);
    EXPECT_STREQ(Senses(3, 1), "no");
}

TEST_F(TribeSightTest, GrassHidesAfterAMoment) {
    // A sphere of 2 units around the place where tribe 3 already stands.
    MyCollisionShape* grass = MyCollisionTool::CreateCollisionByData(
        {60000, 0, 0}, MyInt3::forward, MyCollisionShapeType::Sphere, {}, {2000, 0, 0}, nullptr, -1, 7);
    CollisionManager::Instance().AddCollision(CollisionTriggerType::DYNAMIC_GRASS, grass);
    EXPECT_EQ(SeersOf(3), "1 2 ");
    // The tribe counts as being in the grass at once but is hidden only after the 1500 ms set
    // above, so it is still seen after one second and no longer after three.
    RunSeconds(1);
    EXPECT_TRUE(Tribe(3).IsInGrass());
    EXPECT_EQ(SeersOf(3), "1 2 ");
    RunSeconds(2);
    EXPECT_EQ(SeersOf(3), "");
    // 25 units would reach tribe 3, but the grass keeps it from being sensed as well.
    Tribe(2).SetAttrValue(AttrType::APPERCEIVERANGE, 2500, AttrDataType::BASE, true);
    RunSeconds(1);
    EXPECT_STREQ(Senses(2, 3), "no");
    Tribe(2).SetPosition({61000, 0, 0}); // into the same grass: the whole team sees it
    RunSeconds(1);
    EXPECT_EQ(SeersOf(3), "1 2 ");
    RunSeconds(1);
    EXPECT_STREQ(Senses(2, 3), "itself");
    Tribe(2).SetPosition({40000, 0, 0});
    RunSeconds(1);
    EXPECT_EQ(SeersOf(3), "");
    Tribe(3).SetPosition({80000, 0, 0});
    RunSeconds(1);
    EXPECT_EQ(SeersOf(3), "1 2 ");
    // The manager has to let go of the shape before it is released, or it would go on using a
    // shape that is no longer held.
    CollisionManager::Instance().RemoveCollision(CollisionTriggerType::DYNAMIC_GRASS, grass);
    grass->Release();
}

} // namespace
} // namespace client
