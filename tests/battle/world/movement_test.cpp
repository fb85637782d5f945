/*
 * Lets single characters walk over small maps turn by turn and checks where they get to and when
 * their callbacks run. Most tests make a Walker with AddWalker, give it an order and then tick its
 * movement logic by hand, largely through TicksUntil. The last two ask the obstacles and the path
 * helper directly. Positions are in thousandths of a unit, while the map text and AddWalker take
 * whole units, so 10000 here is 10 there.
 */
#include "battle/world/movement_logic.h"

#include "battle/world/path_finding_helper.h"
#include "battle/world/world_fixture.h"
#include "core/math/utils_geometry.h"

namespace client {
namespace {

class MovementTest : public WorldTest {
protected:
    class Walker : public Obj_Character {
    public:
        void SetRadius(MyFactor radius) { m_fRadius = radius; }
    };

    // The fixture owns its walkers. They come from PooledTool, so they end through Release and not
    // through delete.
    ~MovementTest() override {
        for (Walker* walker : m_Walkers)
            walker->Release();
    }

    // Walks 10 units a second, which is 0.66 in a turn.
    Walker& AddWalker(float x, float z, ObjType type = ObjType::OBJ_OTHER_PLAYER) {
        Walker* walker = PooledTool::Create<Walker>();
        m_Walkers.push_back(walker);
        Obj_Init_Data data;
        data.ObjType = type;
        data.ObjID = 100 + static_cast<int32_t>(m_Walkers.size());
        data.PosX = MyFactor(x);
        data.PosZ = MyFactor(z);
        data.MoveSpeed = MyFactor(10, 1);
        walker->Init(data);
        walker->ResetSpeed();
        return *walker;
    }

    // Returns the number of turns until it holds.
    template <typename Condition>
    static int TicksUntil(Walker& walker, const Condition& isDone) {
        // The condition is asked before each tick and once after the last, so 0 means that it held
        // from the start, and a condition may also check or record each position on the way. After
        // 1000 turns it gives up, so callers have to check the outcome themselves.
        int turns = 0;
        for (; !isDone() && turns < 1000; ++turns)
            walker.ObjMovementLogic()->Tick(TURN);
        return turns;
    }

    std::vector<Walker*> m_Walkers;
};

TEST_F(MovementTest, WalksAroundWhatIsInTheWay) {
    LoadMap("wall Long box 0 0 size 2 20 height 3");
    Walker& walker = AddWalker(-10, 0);
    int arrivals = 0;
    walker.MoveTo({10000, 0, 0}, [&] { ++arrivals; });
    int32_t farthest = 0;
    const int turns = TicksUntil(walker, [&] {
        farthest = std::max(farthest, std::abs(walker.Position().z));
        // The wall covers x from -1000 to 1000 and z from -10000 to 10000. Being past one of these
        // edges is enough, and the limits leave a thousandth for rounding.
        EXPECT_TRUE(std::abs(walker.Position().x) > 999 || std::abs(walker.Position().z) > 9999)
            << walker.Position().ToString();
        return arrivals > 0;
    });
    EXPECT_EQ(arrivals, 1);
    EXPECT_LE(Utils::GetHorizontalDistance(walker.Position(), {10000, 0, 0}), MyFactor::half);
    EXPECT_GT(farthest, 9999);
    // Round one end of the wall it is 13.45 + 2 + 13.45 = 28.9 units, less the half unit by which
    // it may stop short. At 0.66 a turn that makes about 43 turns.
    EXPECT_LT(turns, 50); // 28.4 units
    EXPECT_FALSE(walker.IsMoving());
}

TEST_F(MovementTest, FindsItsWayAnewWhenSomethingThrewItOffThePath) {
    LoadMap("wall Long box 0 0 size 2 20 height 3");
    Walker& walker = AddWalker(-10, 0);
    bool isThere = false;
    walker.MoveTo({10000, 0, 0}, [&] { isThere = true; });
    TicksUntil(walker, [&] { return walker.Position().x > 0; });
    // The corner the walker has yet to pass is at x 1 and z 10 or -10. A straight line to it from
    // here would meet the wall's near side at z 7.8, inside the wall, so keeping to the old path
    // would fail the check below.
    walker.SetPosition({-8000, 0, 0});
    TicksUntil(walker, [&] {
        EXPECT_TRUE(std::abs(walker.Position().x) > 999 || std::abs(walker.Position().z) > 9999)
            << walker.Position().ToString();
        return isThere;
    });
    EXPECT_TRUE(isThere);
}

TEST_F(MovementTest, AWalkIntoAWallEndsBesideIt) {
    LoadMap("wall Long box 0 0 size 6 20 height 3");
    Walker& walker = AddWalker(-10, 0);
    int arrivals = 0;
    // The goal is inside the wall, which reaches from x -3 to 3. The walk has to end at the near
    // side and still report its end, after about 7 / 0.66 = 11 turns.
    walker.MoveTo({-1000, 0, 0}, [&] { ++arrivals; });
    EXPECT_LT(TicksUntil(walker, [&] { return arrivals > 0; }), 20); // 7 units
    EXPECT_LE(Utils::GetHorizontalDistance(walker.Position(), {-3000, 0, 0}), MyFactor::half);
    EXPECT_FALSE(walker.IsMoving());
}

TEST_F(MovementTest, AWalkOfNoLengthEndsAtOnceAndOnlyOnce) {
    Walker& walker = AddWalker(0, 0);
    int ends = 0;
    // 0.05 units count as being there already, so the callback runs within MoveTo, before any
    // tick.
    walker.MoveTo({50, 0, 0}, [&] { ++ends; });
    EXPECT_EQ(ends, 1);
    walker.MoveToDirection(MyInt3::forward);
    walker.StopMove();
    EXPECT_EQ(ends, 1);
}

TEST_F(MovementTest, FollowsAnObjectAndStopsWhenItIsGone) {
    Walker& walker = AddWalker(0, 0);
    ObjManager::Instance().CreateNewObj(ObjType::OBJ_SCENE_MODEL, [] {
        Obj_Init_Data data;
        data.ObjID = 7;
        data.PosX = MyFactor(5, 1);
        return data;
    }());
    Obj* target = ObjManager::Instance().FindObjInScene(7);
    ASSERT_TRUE(target);
    bool isOver = false;
    walker.MoveTo(7, ObjType::OBJ_SCENE_MODEL, [&] { isOver = true; });
    TicksUntil(walker, [&] { return walker.Position().x > 4000; });
    // The target jumps 10 units aside just before it is reached. The walker has to turn after it,
    // and the callback must not run for the place the target has left.
    target->SetPosition({5000, 0, 10000});
    TicksUntil(walker, [&] { return walker.Position().z > 9000; });
    EXPECT_FALSE(isOver);
    target->Release();
    EXPECT_LE(TicksUntil(walker, [&] { return isOver; }), 5); // at its path's end
}

TEST_F(MovementTest, SlidesAlongWallsTheWayItWasGoing) {
    LoadMap("wall Long box 0 10 size 40 2 height 3");
    Walker& walker = AddWalker(0, 0);
    // The wall's near side is at z 9. It stops the forward part of the direction, and the smaller
    // part to the right carries the walker on along it.
    walker.MoveToDirection(MyInt3(1000, 0, 3000));
    TicksUntil(walker, [&] { return walker.Position().x > 10000; });
    const auto isBeforeWall = testing::AllOf(testing::Gt(8000), testing::Le(9000));
    EXPECT_THAT(walker.Position().z, isBeforeWall);
    // A sharp turn of the stick decides the way anew.
    walker.MoveToDirection(MyInt3(-3000, 0, 1000));
    TicksUntil(walker, [&] { return walker.Position().x < 5000; });
    EXPECT_THAT(walker.Position().z, isBeforeWall);
    EXPECT_TRUE(walker.IsMoving());
}

TEST_F(MovementTest, LeavesACornerWhereTheStickSlowlyTurnsTo) {
    LoadMap("wall Notch line -20 0, 0 20, 20 0 width 2 height 3");
    Walker& walker = AddWalker(0, 0);
    walker.MoveToDirection(MyInt3::forward);
    for (int i = 0; i < 60; ++i)
        walker.ObjMovementLogic()->Tick(TURN);
    const MyInt3 corner = walker.Position();
    // The right wall runs down from the corner at 45 degrees. Until the stick passes 45 degrees
    // too, which it doesn't in these 21 turns, its push along that wall points into the corner, so
    // the walker has to stay there.
    for (int32_t x = 0; x <= 1000; x += 50) { // to the right, by three degrees a turn
        walker.MoveToDirection(MyInt3(x, 0, 1000));
        walker.ObjMovementLogic()->Tick(TURN);
    }
    EXPECT_LE(Utils::GetHorizontalDistance(corner, walker.Position()), MyFactor(2, 1));
    // From here on x outweighs z, so a part of the push points down along the right wall and leads
    // out of the corner.
    for (int32_t z = 950; z >= 0; z -= 50) {
        walker.MoveToDirection(MyInt3(1000, 0, z));
        walker.ObjMovementLogic()->Tick(TURN);
    }
    EXPECT_GT(walker.Position().x, corner.x + 5000);
}

TEST_F(MovementTest, TribesKeepToTheMapAndToTheGround) {
    LoadMap("hill 30 0 radius 30 height 8");
    Walker& walker = AddWalker(10, 0);
    walker.MoveToDirection(MyInt3::right);
    // 100 turns are good for 66 units, from x 10 to 76, but the map ends at 40.
    for (int i = 0; i < 100; ++i) {
        walker.ObjMovementLogic()->Tick(TURN);
        const MyInt3 position = walker.Position();
        ASSERT_LE(position.x, 40000);
        ASSERT_EQ(position.y, ObstacleManager::Instance().Mesh().GroundHeight(position));
    }
    EXPECT_GT(walker.Position().x, 38000);
}

TEST_F(MovementTest, ATweenMoveTakesItsTimeAndGivesTheSpeedBack) {
    // In turns of 66 ms, 330 ms are exactly 5, 300 ms are 4.5 and round up, and 340 ms need a
    // sixth.
    const struct {
        float length;
        int turns;
    } cases[] = {{3.3f, 5}, {3.0f, 5}, {3.4f, 6}}; // 330, 300 and 340 ms
    for (const auto& each : cases) {
        Walker& walker = AddWalker(0, 0, ObjType::OBJ_MERCENARY);
        bool isOver = false;
        walker.TweenMove({each.length, 0.0f, 0.0f}, MyFactor(10, 1), [&] { isOver = true; }, false);
        walker.MoveToDirection(MyInt3::forward); // refused meanwhile
        EXPECT_EQ(TicksUntil(walker, [&] { return isOver; }), each.turns);
        EXPECT_NEAR(walker.Position().x, each.length * 1000, 2);
        EXPECT_EQ(walker.Position().z, 0);
        EXPECT_EQ(walker.GetAttrMoveSpeed(), MyFactor(10, 1));
    }
    // One that is cut short, too.
    Walker& walker = AddWalker(0, 0);
    walker.MoveToDirection(MyInt3::forward);
    // This speed differs from the walker's own 10, so one that isn't given back would show below.
    walker.TweenMove({20000, 0, 0}, MyFactor(30, 1), nullptr, false);
    walker.StopMove();
    EXPECT_EQ(walker.GetAttrMoveSpeed(), MyFactor(10, 1));
    EXPECT_FALSE(walker.IsOnTweenMove());
}

TEST_F(MovementTest, ObstaclesTakeGroundFromTheNextTurnOn) {
    SetTableRows("Obstacle", {{{"Id", "1"}, {"Type", "0"}, {"Param_01", "20"}, {"Param_02", "2"}},
                              {{"Id", "2"}, {"Type", "1"}, {"Param_01", "5"}, {"Param_02", "8.9"}}});
    ObstacleManager& obstacles = ObstacleManager::Instance();
    const auto isFree = [&] {
        NavHit hit;
        return !obstacles.Mesh().Linecast({0, 0, 0}, {0, 0, 20000}, -1, hit);
    };
    EXPECT_EQ(obstacles.AddObstacle(9, {}, MyFactor::zero), -1);
    const int32_t box = obstacles.AddObstacle(1, {0, 0, 10000}, MyFactor::zero);
    const int32_t round = obstacles.AddObstacle(2, {0, 0, 10000}, MyFactor::zero);
    // Both obstacles are known by now but still take no ground. That comes with the update, here
    // forced.
    EXPECT_TRUE(isFree());
    obstacles.ForceUpdate();
    EXPECT_FALSE(isFree());

    // The way forks to the side at which there is room, and the ground below a blocked place is beside it.
    const MyInt3 way = PathFindingHelper::TryGetWalkablePos(-1, {}, {0, 0, 20000});
    EXPECT_GT(way.x, 0);
    EXPECT_GT(way.z, 0);
    obstacles.RemoveObstacle(box);
    obstacles.RemoveObstacle(round);
    obstacles.ForceUpdate();
    EXPECT_TRUE(isFree());
}

TEST_F(MovementTest, PathsAreAskedForUpToADistance) {
    GlobalSettings settings;
    settings.MaxPathFindDistance = 20;
    GlobalConfig::Use(settings);
    EXPECT_EQ(PathFindingHelper::GetMaxPathPos(-1, {1000, 0, 0}, {21000, 0, 0}), MyInt3(21000, 0, 0));
    // 30 units are asked for and 20 allowed, so the goal is cut back to 1 + 20 = 21. The case
    // above is just at the limit and stays as it is.
    EXPECT_EQ(PathFindingHelper::GetMaxPathPos(-1, {1000, 0, 0}, {31000, 0, 0}), MyInt3(21000, 0, 0));
}

} // namespace
} // namespace client
