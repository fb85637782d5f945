/*
 * Places things, walls, ground and grass in a small world and checks which contacts are told in a
 * turn, to whom and in which order. A contact reads as receiver, what it touches and the bit of
 * its kind: "3>1:32" tells 3 that it touches the NPC 1. Walls and ground have -1 in place of an
 * id. Things are moved or switched between turns, and TouchesOfTurn plays the next one.
 */
#include "battle/world/world_fixture.h"

namespace client {
namespace {

using enum ObjType;
using testing::ElementsAre;
using testing::IsEmpty;

class CollisionTest : public WorldTest {};

TEST_F(CollisionTest, TellsEachTurnOfContactsInTheirOrder) {
    LoadMap("wall Hut box 3 0 size 4 4 height 3\nterrain Cliff round -3 0 radius 2 height 3");
    Add(OBJ_NPC, 1, 0, 1, 0);
    Add(OBJ_MERCENARY, 2, 0.5f, 1, 0);
    Add(OBJ_SUMMONED, 3, 0.9f, 1, 0);  // in reach of all but the cliff
    Add(OBJ_SUMMONED, 4, -0.8f, 1, 0); // of all but the hut and the mercenary
    Add(OBJ_SUMMONED, 5, 0, 1, 20);    // of nothing
    Add(OBJ_SCENE_ITEM, 6, -1, 1, 1);  // of the cliff

    // Ordered by the kind that is touched, and within a kind by receiver. The scene item hears of
    // the cliff but not of the NPC close by.
    const auto touches = ElementsAre("3>1:32", "4>1:32", "3>2:16", "3>-1:64", "4>-1:128", "6>-1:128");
    EXPECT_THAT(TouchesOfTurn(), touches);
    // Contacts are not remembered: what still touches is told again in the next turn.
    EXPECT_THAT(TouchesOfTurn(), touches);
}

TEST_F(CollisionTest, SummonedUnitsTellEachOther) {
    Add(OBJ_SUMMONED, 1, 0, 1, 0);
    Thing& second = Add(OBJ_SUMMONED, 2, 1, 1, 0);
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>2:4", "2>1:4"));
    second.SetPosition({2.0f, 1.0f, 0.0f});
    EXPECT_THAT(TouchesOfTurn(), IsEmpty());
    second.SetPosition({0.0f, 1.0f, 0.0f});
    second.DisableCollision();
    EXPECT_THAT(TouchesOfTurn(), IsEmpty());
}

TEST_F(CollisionTest, AWallOnlyStopsTheShapeForWalls) {
    LoadMap("wall Long box 0 0 size 30 1 height 3");
    // The wall ends at x = 15 and its side is at z = 0.5, which leaves 0.4 to the middle of the
    // thing.
    Thing& thrown = Add(OBJ_SUMMONED, 1, 14.5f, 1, 0.9f); // at its end, far from its middle
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>-1:64"));
    thrown.DisableCollisionWithWall();
    EXPECT_THAT(TouchesOfTurn(), IsEmpty());
}

// Among more walls than are looked at together.
TEST_F(CollisionTest, EveryWallIsFeltUpToItsEnds) {
    // The same wall as a line, with seven rocks too far off to be touched. They only make the
    // number of walls larger.
    std::string map = "wall Long line -15 0, 15 0 width 1 height 3\n";
    for (int x = -30; x <= 30; x += 10)
        map += "wall Rock round " + std::to_string(x) + " 30 radius 1 height 3\n";
    LoadMap(map);
    Add(OBJ_SUMMONED, 1, 14.5f, 1, 0.9f);
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>-1:64"));
}

TEST_F(CollisionTest, AShapeIsWhereItsOwnerIs) {
    Thing& first = Add(OBJ_SUMMONED, 1, 0, 1, 0);
    first.SetPosition({5.0f, 1.0f, 0.0f});
    // Takes the shape to where its owner was put. The NPC made next stands there, not at the
    // origin.
    first.LateTickOver(); // made and placed in the same turn
    Add(OBJ_NPC, 2, 5, 1, 0);
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>2:32"));

    first.DisableCollision();
    first.SetPosition({9.0f, 1.0f, 0.0f});
    EXPECT_THAT(TouchesOfTurn(), IsEmpty());
    // The shape was not moved along while it was off, so switching it on must fetch the position
    // at once.
    first.EnableCollision(); // after its own tick, in which it might have been placed
    EXPECT_EQ(first.GetCollisionShape()->WorldPos(), first.Position());
}

TEST_F(CollisionTest, ALongShapeReachesWhatItsEndsTouch) {
    Add(OBJ_SUMMONED, 1, 0, 0, 0, 2);
    // Much farther than a round shape reaches here: elsewhere in these tests 1.4 is already too
    // far.
    Add(OBJ_NPC, 2, 3.8f, 0, 0);
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>2:32"));
}

TEST_F(CollisionTest, WhatFallsLandsOnTheGround) {
    LoadMap("hill 0 0 radius 20 height 6");
    Thing& item = Add(OBJ_SCENE_ITEM, 1, 0, 0, 0);
    const int32_t ground = ObstacleManager::Instance().Mesh().GroundHeight({});
    // Makes sure that the hill is really below, so that the heights that follow are not those of
    // flat ground.
    ASSERT_GT(ground, 5000);
    item.SetPosition({0, ground, 0});
    EXPECT_THAT(TouchesOfTurn(), IsEmpty()); // where things lie before they fly
    // One thousandth below the surface is a contact; exactly on it is none.
    item.SetPosition({0, ground - 1, 0});
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>-1:128"));
}

TEST_F(CollisionTest, ReceiversMayReleaseWhatIsStillToBeTold) {
    Thing& first = Add(OBJ_SUMMONED, 1, 0, 1, 0);
    Thing& second = Add(OBJ_SUMMONED, 2, 0, 1, 0.5f);
    Add(OBJ_SUMMONED, 3, 0.5f, 1, 0);
    Add(OBJ_NPC, 4, 0, 1, 0);
    // Called during the telling, with contacts of both still to come. Those must be dropped, while
    // the third thing still gets its own.
    first.onTouch = [&] {
        second.ReleaseCollisionLogic();
        first.ReleaseCollisionLogic();
    };
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>4:32", "3>4:32"));
}

TEST_F(CollisionTest, FindsTheGrassAroundAnObjectsMiddle) {
    LoadMap("hill 10 0 radius 12 height 4\ngrass Tall box 0 0 size 20 2 height 1");
    CollisionManager& world = CollisionManager::Instance();
    Thing& tribe = Add(OBJ_OTHER_PLAYER, 1, 9, 0, 0.9f);
    const int32_t mapGrass = tribe.CheckInGrass();
    EXPECT_NE(mapGrass, -1);

    // The grass ends at z = 1, so 1.1 is beside it. What counts is the middle of the tribe, not
    // its edge.
    tribe.SetPosition({9.0f, 4.0f, 1.1f}); // up the slope, and just beside it
    TouchesOfTurn();
    EXPECT_EQ(tribe.CheckInGrass(), -1);
    EXPECT_FALSE(world.IsGrassLastChanged());

    // Grass that grows is there from the next turn on.
    MyCollisionShape* grown = MyCollisionTool::CreateCollisionByData(
        {9000, 0, 1000}, MyInt3::forward, MyCollisionShapeType::Sphere, {}, {1000, 0, 0}, nullptr, -1, 77);
    world.AddCollision(CollisionTriggerType::DYNAMIC_GRASS, grown);
    EXPECT_EQ(tribe.CheckInGrass(), -1);
    TouchesOfTurn();
    EXPECT_TRUE(world.IsGrassLastChanged());
    EXPECT_EQ(tribe.CheckInGrass(), 77);
    tribe.SetPosition({9.0f, 4.0f, 0.9f});
    TouchesOfTurn();
    // Here both kinds of grass cover the tribe, and that of the map goes first.
    EXPECT_EQ(tribe.CheckInGrass(), mapGrass);
    // Taken out of the world before it is released, so that the world does not keep a shape that
    // is gone.
    world.RemoveCollision(CollisionTriggerType::DYNAMIC_GRASS, grown);
    grown->Release();
}

TEST_F(CollisionTest, ShapesKeepTheScaleOfTheirModel) {
    Thing& unit = Add(OBJ_SUMMONED, 1, 0, 1, 0);
    Add(OBJ_NPC, 2, 1.4f, 1, 0);
    EXPECT_THAT(TouchesOfTurn(), IsEmpty());
    unit.UpdateCollisionScale(MyFactor(2, 1));
    unit.SetPosition({-0.1f, 1.0f, 0.0f});
    // Now 1.5 apart, farther than before, but the doubled shape has a radius of 1 instead of a
    // half.
    EXPECT_THAT(TouchesOfTurn(), ElementsAre("1>2:32"));
    EXPECT_EQ(unit.GetCollisionShape()->AvgCollisionRadius(), 1000);
}

} // namespace
} // namespace client
