/*
 * Checks walking queries on maps read from short source texts: nearest nodes, straight lines,
 * shortest ways, and cuts that block ground for a while. Map() turns such a text into a BattleMap,
 * and the tests question its NavMesh in thousandths, so 5.3 in the text is 5300 here. Expected
 * values are worked out from the wall sizes or come from the slow search in ShortestLength. Random
 * cases start from fixed seeds, so a failure repeats. An added cut changes the mesh at the next
 * Update(), not before.
 */
#include "navigation/map_source.h"

#include "core/math/int_math.h"
#include "core/math/seed_random.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {

// GoogleTest picks this up when it prints a failed comparison.
void PrintTo(MyInt3 position, std::ostream* out) {
    *out << position.ToString();
}

namespace {

using testing::ElementsAre;

// Takes a ground position as x and z. The height stays 0, so a comparison with At() demands a
// height of 0 as well.
MyInt3 At(int32_t x, int32_t z) {
    return {x, 0, z};
}

// Walls keep 0.3 around them free, so this one ends at 5.3 and 10.3.
BattleMap Map(const std::string& lines) {
    // The map is centred on zero, so a size of 80 ends it at 40000 each way.
    return ReadMapSource("size 80 80\n" + lines, "test.map");
}

TEST(NavMeshTest, FindsTheGroundBelowAPosition) {
    BattleMap map = Map("hill 20 20 radius 10 height 2\nwall - box 0 0 size 10 20 height 3\n");
    const NavMesh& mesh = map.mesh;
    int32_t node = mesh.GetNearest({20000, 9000, 20000});
    EXPECT_TRUE(mesh.IsWalkable(node));
    EXPECT_TRUE(mesh.Contains(node, {20000, -50, 20000}));
    EXPECT_EQ(mesh.ClosestPoint(node, {20000, 9000, 20000}), MyInt3(20000, 2000, 20000));
    // The ground is linear between two corners: 2000 at the top and 1411 at the next one give 3411
    // / 2, which integer division makes 1705.
    EXPECT_EQ(mesh.GroundHeight(At(22000, 20000)), (2000 + 1411) / 2); // half way to the next corner

    // Blocked ground has nodes too. A position in the wall finds the node that holds it, and
    // IsWalkable tells it from free ground.
    int32_t wall = mesh.GetNearest(At(1000, 2000));
    EXPECT_FALSE(mesh.IsWalkable(wall));
    EXPECT_TRUE(mesh.Contains(wall, At(1000, 2000)));
    EXPECT_TRUE(mesh.IsWalkable(mesh.GetNearest(At(5300, 2000)))); // the wall's edge
    EXPECT_TRUE(mesh.IsWalkable(mesh.GetNearest(At(5300, 10300))));
    // An edge belongs to the walkable side: 5300 is free, 5299 is wall. Positions off the map,
    // even at the ends of the integer range, must still give a blocked answer.
    EXPECT_FALSE(mesh.IsWalkable(mesh.GetNearest(At(5299, 2000))));
    EXPECT_FALSE(mesh.IsWalkable(mesh.GetNearest(At(40001, 0))));
    EXPECT_FALSE(mesh.IsWalkable(mesh.GetNearest(At(INT32_MAX, INT32_MIN))));

    // A mesh without nodes answers -1, and the other queries have to take that -1 as a node nobody
    // can walk on.
    NavMesh empty;
    NavHit hit;
    NavPath path;
    EXPECT_EQ(empty.GetNearest(At(0, 0)), -1);
    EXPECT_FALSE(empty.IsWalkable(-1));
    EXPECT_FALSE(empty.Linecast(At(0, 0), At(1, 1), -1, hit));
    EXPECT_FALSE(empty.FindPath(At(0, 0), At(1, 1), path));
}

// Rounding to whole thousandths could push a closest point just over a slanted edge, so each
// result is put back to Contains() with the same node. Round and turned walls supply such edges. A
// position already in the node must keep its x and z.
TEST(NavMeshTest, ClosestPointsLieInTheNode) {
    BattleMap map = Map("wall - round 3 4 radius 5 height 1\nwall - box -20 9 size 9 2 height 1 turn 33\n");
    SeedRandom random;
    random.SetSeed(3);
    for (int32_t i = 0; i < 3000; ++i) {
        // Range leaves out its upper end, so the count of triangles is never drawn as a node.
        int32_t node = random.Range(0, static_cast<int32_t>(map.mesh.Triangles().Triangles().size()));
        int32_t x = random.Range(-40000, 40000);
        int32_t z = random.Range(-40000, 40000);
        MyInt3 closest = map.mesh.ClosestPoint(node, At(x, z));
        EXPECT_TRUE(map.mesh.Contains(node, closest));
        if (map.mesh.Contains(node, At(x, z))) {
            EXPECT_EQ(closest.xz(), MyInt2(x, z));
        }
    }
}

TEST(NavMeshTest, LinesStopAtWalls) {
    BattleMap map = Map("wall - box 0 0 size 10 20 height 3\nwall - box 20 0 size 10 10 height 3 turn 45\n");
    // A line that is not stopped reports its own end and a zero tangent. A stopped one reports
    // where it met the wall and a direction of length 1000 along it, on the side the line was
    // heading to.
    struct Case {
        MyInt3 from, to;
        bool isStopped;
        MyInt3 point, tangent;
    };
    // The first line climbs 4000 over 40000, so after the 14700 from -20000 to the edge at -5300
    // it is at 1470. The second mirrors it: 4000 - 1470 = 2530, with the tangent turned round. At
    // the corner (-5300, 10300) the direction decides: a line that stays outside goes on, one that
    // would enter is stopped there.
    const Case cases[] = {
        {At(-20000, 0), At(20000, 4000), true, At(-5300, 1470), At(0, 1000)},
        {At(-20000, 4000), At(20000, 0), true, At(-5300, 2530), At(0, -1000)},
        {At(-20000, 0), At(-5300, 0), false, At(-5300, 0), {}},        // up to the wall
        {At(-5300, 0), At(-5300, 30000), false, At(-5300, 30000), {}}, // along it
        {At(-5300, 20000), At(-5300, -20000), false, At(-5300, -20000), {}},
        {At(-15300, 300), At(5300, 20900), false, At(5300, 20900), {}},          // touching its corner
        {At(-15300, 20300), At(4700, 300), true, At(-5300, 10300), At(1000, 0)}, // into its corner
        {At(-5300, 0), At(-5299, 0), true, At(-5300, 0), At(0, 1000)},
        {At(0, 0), At(-20000, 0), false, At(-20000, 0), {}},         // out of the wall
        {At(0, 0), At(0, -45000), true, At(0, -40000), At(1000, 0)}, // and off the map
        {At(20000, 20000), At(21000, 0), true, At(20658, 6836), At(714, -700)},
    };
    for (const Case& line : cases) {
        SCOPED_TRACE("from " + line.from.ToString() + " to " + line.to.ToString());
        // A hint must not change the answer, be it -1, some other node or a large number.
        for (int32_t hint : {-1, 0, 7, 100000}) {
            NavHit hit;
            EXPECT_EQ(map.mesh.Linecast(line.from, line.to, hint, hit), line.isStopped);
            EXPECT_EQ(hit.point, line.point);
            EXPECT_EQ(hit.tangent, line.tangent);
        }
    }
}

// Whoever keeps walking against a wall slides along it, whatever its angle, and never gets stuck or inside.
TEST(NavMeshTest, TangentsLeadAlongWalls) {
    for (int32_t angle = 1; angle < 180; angle += 7) {
        SCOPED_TRACE(angle);
        BattleMap map = Map("wall - box 0 0 size 70 2 height 1 turn " + std::to_string(angle) + "\n");
        MyInt3 along = MyInt3::right.RotateY(angle, true), away = MyInt3::forward.RotateY(angle, true);
        // Starts 25000 back along the wall and 2000 off its middle. Half the thickness and the
        // kept room take 1300, which leaves 700. Heading 1 in 50 towards the wall, each step of
        // 350 comes 7 nearer, so the wall is met after about 100 of the 120 turns and the tangent
        // has to take over.
        MyInt3 position = along * -25 + away * 2 + MyInt3(0, 0, 0);
        MyInt3 start = position, towards = (along - away * MyFactor(1, 50)).Normalize();
        for (int32_t turn = 0; turn < 120; ++turn) {
            MyInt3 direction = towards;
            NavHit hit;
            int32_t tries = 0;
            // Looks 700 ahead but steps only 350, so a step ends within what the line has checked.
            // A stopped line is tried again along its tangent; the third one stopped in the same
            // turn counts as stuck.
            while (map.mesh.Linecast(position, position + direction * MyFactor(700, 1000), -1, hit) &&
                   ++tries < 3)
                direction = hit.tangent;
            ASSERT_LT(tries, 3) << "stuck after " << turn;
            position += direction * MyFactor(350, 1000);
            ASSERT_TRUE(map.mesh.IsWalkable(map.mesh.GetNearest(position)));
        }
        // 120 steps of 350 make 42000 at best, so sliding may cost less than 2000 of the way.
        EXPECT_GT((position - start).magnitude(), 40000);
    }
}

// Collects the places where a shortest way can bend. Vertices whose nearest node is blocked lie
// inside walls and are left out.
std::vector<MyInt2> Corners(const NavMesh& mesh) {
    std::vector<MyInt2> corners;
    for (const Triangulation::Vertex& vertex : mesh.Triangles().Vertices()) {
        if (mesh.IsWalkable(mesh.GetNearest(At(vertex.position.x, vertex.position.y))))
            corners.push_back(vertex.position);
    }
    return corners;
}

// By trying every line between corners.
int32_t ShortestLength(const NavMesh& mesh, MyInt2 start, MyInt2 end) {
    std::vector<MyInt2> places = Corners(mesh);
    places.push_back(end);
    // This is Dijkstra's search. lengths[i] is the shortest way found so far from start to
    // places[i], INT32_MAX while none is known. Both vectors shrink together, so an index means
    // the same place in each.
    std::vector<int32_t> lengths(places.size(), INT32_MAX);
    MyInt2 from = start;
    int32_t length = 0;
    while (from != end) {
        size_t next = 0;
        for (size_t i = 0; i < places.size(); ++i) {
            int32_t longer = length + Distance(from, places[i]);
            NavHit hit;
            if (longer < lengths[i] &&
                !mesh.Linecast(At(from.x, from.y), At(places[i].x, places[i].y), -1, hit))
                lengths[i] = longer;
            if (lengths[i] < lengths[next])
                next = i;
        }
        // If even the nearest remaining place is unreached, walls shut the end off from the start.
        if (places.empty() || lengths[next] == INT32_MAX)
            return INT32_MAX;
        // The nearest place is final, as a detour over a farther one could only be longer. The
        // next round measures from here, until the end itself is taken.
        from = places[next];
        length = lengths[next];
        places.erase(places.begin() + next);
        lengths.erase(lengths.begin() + next);
    }
    return length;
}

// Heights are left out, and each section is rounded on its own. Fewer than two points give 0.
int32_t LengthOf(const std::vector<MyInt3>& points) {
    int32_t length = 0;
    for (size_t i = 1; i < points.size(); ++i)
        length += Distance(points[i - 1].xz(), points[i].xz());
    return length;
}

TEST(NavMeshTest, FindsTheShortestWay) {
    SeedRandom random;
    random.SetSeed(8);
    int32_t found = 0;
    for (int32_t round = 0; round < 30; ++round) {
        std::string lines;
        for (int32_t i = 0; i < 16; ++i) {
            lines += "wall - box " + std::to_string(random.Range(-36, 37));
            lines += " " + std::to_string(random.Range(-36, 37));
            lines += " size 3 " + std::to_string(random.Range(2, 20));
            lines += " height 1 turn " + std::to_string(random.Range(0, 180)) + "\n";
        }
        BattleMap map = Map(lines);
        for (int32_t i = 0; i < 4; ++i) {
            MyInt2 ends[2];
            for (MyInt2& end : ends) {
                end.x = random.Range(-39000, 39000);
                end.y = random.Range(-39000, 39000);
            }
            MyInt3 start = At(ends[0].x, ends[0].y), end = At(ends[1].x, ends[1].y);
            // FindPath moves an end that lies in a wall to the wall's edge, which would spoil the
            // comparisons with both ends below.
            if (!map.mesh.IsWalkable(map.mesh.GetNearest(start)) ||
                !map.mesh.IsWalkable(map.mesh.GetNearest(end)))
                continue;
            int32_t shortest = ShortestLength(map.mesh, ends[0], ends[1]);
            NavPath path;
            ASSERT_TRUE(map.mesh.FindPath(start, end, path));
            // FindPath succeeds even where the goal is shut off; its path then stops short of it.
            if (shortest == INT32_MAX) {
                EXPECT_NE(path.points.back(), end);
                continue;
            }
            ++found;
            EXPECT_EQ(path.points.front(), start);
            EXPECT_EQ(path.points.back(), end);
            // Room is kept around corners, which makes a way longer.
            int32_t turns = static_cast<int32_t>(path.points.size()) - 2;
            // Each of the turns + 1 sections may lose up to a thousandth to rounding. With four
            // points turns is 2, so the length may lie between shortest - 3 and shortest + 2800.
            EXPECT_GE(LengthOf(path.points), shortest - turns - 1);
            EXPECT_LE(LengthOf(path.points), shortest + turns * 1400);
            for (size_t j = 1; j < path.points.size(); ++j) {
                NavHit hit;
                EXPECT_FALSE(map.mesh.Linecast(path.points[j - 1], path.points[j], -1, hit));
            }
        }
    }
    // At most 120 pairs are drawn and some are skipped, so this makes sure that enough of them
    // were really compared.
    EXPECT_GT(found, 40);
}

// Two rooms with a gate between them. Walls keep 0.3 free around them, which leaves it 3.4 wide.
const char* const ROOMS = "wall - box 0 22 size 2 36 height 3\nwall - box 0 -20 size 2 40 height 3\n";

// Fills the gap exactly: turned by 90 degrees, the 3400 run along z from 300 to 3700, and the 1500
// reach from -750 to 750 in x. That is why a path shut off by it ends at -750.
NavCut Gate() {
    NavCut gate;
    gate.position = At(0, 2000);
    gate.size = {3400, 1500};
    gate.direction = MyFactor(90, 1);
    return gate;
}

// Writes ten numbers for each triangle: whether it is blocked, then a neighbour and a corner's
// position three times. Equal lists mean equal numbering too, not just the same shape.
std::vector<int32_t> NumbersOf(const Triangulation& triangulation) {
    std::vector<int32_t> numbers;
    for (int32_t i = 0; i < static_cast<int32_t>(triangulation.Triangles().size()); ++i) {
        numbers.push_back(triangulation.Triangles()[i].isBlocked);
        for (int32_t corner = 0; corner < 3; ++corner) {
            numbers.push_back(triangulation.Triangles()[i].neighbours[corner]);
            numbers.push_back(triangulation.Corner(i, corner).x);
            numbers.push_back(triangulation.Corner(i, corner).y);
        }
    }
    return numbers;
}

TEST(NavMeshTest, CutsComeAndGo) {
    BattleMap map = Map(ROOMS);
    NavMesh& mesh = map.mesh;
    const MyInt3 left = At(-20000, 2000), right = At(20000, 2000);
    const std::vector<int32_t> uncut = NumbersOf(mesh.Triangles());
    NavPath path;
    ASSERT_TRUE(mesh.FindPath(left, right, path));
    EXPECT_THAT(path.points, ElementsAre(left, right));

    // Cut 6 is never removed, so the later comparison with uncut also shows that it changes
    // nothing.
    mesh.AddCut(6, NavCut()); // of no size
    mesh.Update();
    EXPECT_EQ(NumbersOf(mesh.Triangles()), uncut);

    mesh.AddCut(7, Gate());
    ASSERT_TRUE(mesh.FindPath(left, right, path));
    EXPECT_EQ(path.points.back(), right); // not before the update
    mesh.Update();
    ASSERT_TRUE(mesh.FindPath(left, right, path));
    EXPECT_THAT(path.points, ElementsAre(left, At(-750, 2000))); // as near as one gets
    EXPECT_FALSE(mesh.IsWalkable(mesh.GetNearest(At(0, 2000))));

    // No cut has the id 8, so removing it must do nothing.
    mesh.RemoveCut(8);
    mesh.RemoveCut(7);
    mesh.Update();
    EXPECT_EQ(NumbersOf(mesh.Triangles()), uncut);
    ASSERT_TRUE(mesh.FindPath(left, right, path));
    EXPECT_THAT(path.points, ElementsAre(left, right));
}

TEST(NavMeshTest, CutsLeaveNoTrace) {
    BattleMap map = Map(ROOMS);
    BattleMap other = Map(ROOMS);
    SeedRandom random;
    random.SetSeed(5);
    std::vector<NavCut> cuts;
    // Some cuts lie beyond the map's edge at 40000, and some have a negative radius or fewer than
    // three corners. The mesh has to cope with these as well.
    for (int32_t id = 0; id < 60; ++id) {
        NavCut cut;
        cut.shape = id % 2 ? NavCut::Shape::CIRCLE : NavCut::Shape::RECTANGLE;
        cut.position.x = random.Range(-42000, 42000);
        cut.position.z = random.Range(-42000, 42000);
        cut.direction = MyFactor(random.Range(0, 360), 1);
        cut.radius = random.Range(-500, 5000);
        cut.corners = random.Range(0, 12);
        cut.size = {cut.radius * 2, cut.radius};
        map.mesh.AddCut(id, cut);
        map.mesh.Update();
        cuts.push_back(cut);
    }
    // One mesh took 60 cuts one by one and now loses 40; the other gets just the 20 with ids
    // divisible by 3, in a single update. Equal numbers show that the result depends on the cuts
    // held, not on how they came and went.
    for (int32_t id = 0; id < 60; ++id) {
        if (id % 3)
            map.mesh.RemoveCut(id);
        else
            other.mesh.AddCut(id, cuts[id]);
    }
    map.mesh.Update();
    other.mesh.Update();
    EXPECT_EQ(NumbersOf(map.mesh.Triangles()), NumbersOf(other.mesh.Triangles()));
}

TEST(NavMeshTest, WaysKeepClearOfCorners) {
    BattleMap map = Map(ROOMS);
    NavPath path;
    ASSERT_TRUE(map.mesh.FindPath(At(-2000, 30000), At(2000, 30000), path));
    // The wall between the two ends reaches down to the gate, so the way has a start, one turn on
    // each side of the wall, and an end.
    ASSERT_EQ(path.points.size(), 4);
    EXPECT_LT(path.points[1].z, 3300); // the corner is at 3.7
    EXPECT_LT(path.points[2].z, 3300);
    std::vector<MyInt3> positions;
    // The nodes hold both ends of each straight section, so a turn appears twice: three sections
    // give six entries.
    for (const NavPath::Node& node : path.nodes) {
        positions.push_back(node.position);
        EXPECT_TRUE(map.mesh.Contains(node.node, node.position));
    }
    EXPECT_THAT(positions, ElementsAre(path.points[0], path.points[1], path.points[1], path.points[2],
                                       path.points[2], path.points[3]));

    // From inside of one wall to inside of another.
    ASSERT_TRUE(map.mesh.FindPath(At(400, 20000), At(-500, -20000), path));
    // An end inside a wall is moved to the nearest walkable place. The edges lie 1300 to either
    // side, so 400 becomes 1300 and -500 becomes -1300.
    EXPECT_EQ(path.points.front(), At(1300, 20000));
    EXPECT_EQ(path.points.back(), At(-1300, -20000));
}

} // namespace
} // namespace client
