/*
 * Checks how a map's source text becomes walls, terrain, water, grass and a mesh to walk on. The
 * source gives lengths in metres and the map holds them as whole thousandths. The tests cover
 * reading, the messages about mistakes, equal results on different machines, and the way through
 * the binary file and back. Those that need many cases draw them from SeedRandom with a fixed
 * seed, so a failure can be repeated.
 */
#include "navigation/battle_map.h"

#include "core/errors.h"
#include "core/math/seed_random.h"
#include "support/sample_map.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace client {
namespace {

using testing::HasSubstr;

TEST(BattleMapTest, ReadsWhatStandsOnTheGround) {
    BattleMap map = ReadMapSource("# A camp\n"
                                  "size 80 40\n"
                                  "hill 0 0 radius 10 height -1.5\n"
                                  "wall Fence line 10 0, 10 10, 20.5 10 width 1 height 2 # two sides\n"
                                  "terrain Rock round 0 0 radius 1.25 height 2\n"
                                  "water Pond box -20 0 size 6 4 height 1 turn 90\n"
                                  "grass Tall box 0 10 size 6 4 height 1\n"
                                  "grass Tall round 0 -10 radius 2 height 1\n",
                                  "");
    // A line of three points gives two walls, one for each side.
    ASSERT_EQ(map.walls.size(), 2);
    EXPECT_EQ(map.walls[0].look, "Fence");
    EXPECT_EQ(map.walls[0].forward, MyInt3::forward);
    // Both sides reach half a width past the corner to close it. The first is 10 m plus 0.5, so
    // 10500 long; the second runs from 9.5 to 20.5, which puts its middle at 15000.
    EXPECT_EQ(map.walls[0].size, MyInt3(1000, 2000, 10500)); // with the corner
    EXPECT_EQ(map.walls[1].position, MyInt3(15000, 0, 10000));
    ASSERT_EQ(map.terrain.size(), 1);
    EXPECT_TRUE(map.terrain[0].isRound);
    // A round thing is given by its radius but kept by its full width: 1.25 m becomes 2500.
    EXPECT_EQ(map.terrain[0].size, MyInt3(2500, 2000, 2500));
    // It stands at the hill's centre, where the ground is 1.5 m below zero, and so takes that
    // height.
    EXPECT_EQ(map.terrain[0].position.y, -1500);
    ASSERT_EQ(map.water.size(), 1);
    EXPECT_EQ(map.water[0].forward, MyInt3::right);
    ASSERT_EQ(map.grass.size(), 2);
    EXPECT_EQ(map.grass[0].grassId, 1);
    // Each patch gets a number of its own, counted from 1, even if both look the same.
    EXPECT_EQ(map.grass[1].grassId, 2);
    auto isWalkable = [&](int32_t x, int32_t z) {
        return map.mesh.IsWalkable(map.mesh.GetNearest({x, 0, z}));
    };
    EXPECT_FALSE(isWalkable(10000, 5000));
    EXPECT_FALSE(isWalkable(0, 1000));
    // Turned by 90 degrees, the pond reaches 3 m along z and 2 m along x. A point 3.2 m off along
    // z is still barred by the margin around it, while one 2.5 m off along x is free.
    EXPECT_FALSE(isWalkable(-20000, 3200));
    EXPECT_TRUE(isWalkable(-22500, 0));
    // Inside the tall grass, which hides nothing from the mesh and bars nobody.
    EXPECT_TRUE(isWalkable(0, 10000));
}

TEST(BattleMapTest, NamesTheLineOfAMistake) {
    // The first part is the source, the second a piece of the expected message. Lines count from
    // 1. On a map 40 deep the sides lie at 20, so a hill at 21 is beside it, and 0.1234 has more
    // places than thousandths can hold.
    const std::pair<const char*, const char*> cases[] = {
        {"", "Test.map: no line tells the map's size"},
        {"\nwall", "Test.map:2: the map's size must come first"},
        {"size 80 81", "Test.map:1: a map's sides"},
        {"size 80 0", "a length must be above 0"},
        {"size 80 40\nwal", "Test.map:2: \"wal\" is no thing on a map"},
        {"size 80 40\nhill 0 0 radius 1", "something is missing"},
        {"size 80 40\nhill 0 0 height 1", "\"height\" should be radius"},
        {"size 80 40\nhill 0 0 radius 1 height 1 2", "\"2\" is too much"},
        {"size 80 40\nhill 0 21 radius 1 height 1", "beside the map"},
        {"size 80 40\nhill 0 0.1234 radius 1 height 1", "\"0.1234\" is no number"},
        {"size 80 40\nhill 0 1e3 radius 1 height 1", "\"1e3\" is no number"},
        {"size 80 40\nwall A pyramid", "\"pyramid\" should be box, round or line"},
        {"size 80 40\nwall A line 0 0 width 1 height 1", "two points"},
        {"size 80 40\nwall A box 0 0 size 900 1 height 1", "too far"},
    };
    for (const auto& [text, message] : cases) {
        try {
            ReadMapSource(text, "Test.map");
            ADD_FAILURE() << text;
        } catch (const FormatError& error) {
            // The piece is enough, so the rest of the wording may change. A source that is read
            // without complaint fails the test above.
            EXPECT_THAT(error.what(), HasSubstr(message));
        }
    }
}

// Also where this runs as an ARM program.
TEST(BattleMapTest, IsTheSameOnEveryMachine) {
    BattleMap map = ReadMapSource("size 200 200\n"
                                  "hill -30 20.25 radius 47 height 9\n"
                                  "wall - line -80 60, -20 71.5, 3 33, 3 -40, 60 -90 width 1.7 height 3\n"
                                  "wall - box 40 10 size 35 18 height 3 turn 33.3\n"
                                  "wall - box 52 17 size 9 30 height 3 turn -71\n"
                                  "water - round -50 -30 radius 22.22 height 1\n",
                                  "");
    uint64_t sum = 0;
    // The order of the numbers counts as well as their values. Unsigned arithmetic wraps on
    // overflow, so it gives the same sum everywhere.
    auto add = [&](int64_t number) { sum = (sum ^ static_cast<uint64_t>(number)) * 0x100000001b3u; };
    // Unsigned, because whether a plain char has a sign differs between machines and would change
    // the sum.
    for (unsigned char byte : map.ToBytes())
        add(byte);
    SeedRandom random;
    random.SetSeed(1);
    // The cuts stay in the mesh, each under its own id, so later paths run through ever more of
    // them.
    for (int32_t id = 0; id < 40; ++id) {
        NavCut cut;
        cut.shape = NavCut::Shape::CIRCLE;
        cut.corners = 7;
        cut.radius = random.Range(500, 4000);
        cut.position.x = random.Range(-100000, 100000);
        cut.position.z = random.Range(-100000, 100000);
        map.mesh.AddCut(id, cut);
        // Brings the new cut into the mesh before the path and the line are looked for.
        map.mesh.Update();
        MyInt3 ends[2];
        for (MyInt3& end : ends) {
            end.x = random.Range(-100000, 100000);
            end.z = random.Range(-100000, 100000);
        }
        NavPath path;
        map.mesh.FindPath(ends[0], ends[1], path);
        for (MyInt3 point : path.points)
            add(point.GetHashCode());
        NavHit hit;
        add(map.mesh.Linecast(ends[0], ends[1], -1, hit));
        add(hit.point.GetHashCode());
        add(hit.tangent.GetHashCode());
    }
    // Stands for the map's bytes, the random numbers, the paths and the hits together. A
    // deliberate change to any of them needs a new number here.
    EXPECT_EQ(sum, 11117669208599068364u);
}

TEST(BattleMapTest, KeepsAllInItsFile) {
    std::string bytes = SampleMap().ToBytes();
    EXPECT_EQ(BattleMap::FromBytes(bytes).ToBytes(), bytes);

    // A damaged one is told or does no harm.
    SeedRandom random;
    random.SetSeed(2);
    for (int32_t i = 0; i < 300; ++i) {
        std::string damaged = bytes;
        // The other number is at least 1, so the byte really changes. Every tenth copy is cut
        // short as well.
        damaged[random.Range(0, static_cast<int32_t>(bytes.size()))] ^=
            static_cast<char>(random.Range(1, 256));
        if (i % 10 == 0)
            damaged.resize(random.Range(0, static_cast<int32_t>(bytes.size())));
        try {
            BattleMap map = BattleMap::FromBytes(damaged);
            NavPath path;
            // Reading may accept a damaged map, so it is used too. A FormatError is fine, while
            // any other exception fails the test.
            map.mesh.FindPath({-90000, 0, 90000}, {90000, 0, -90000}, path);
        } catch (const FormatError&) {
        }
    }
    EXPECT_THROW(BattleMap::Load("Nowhere"), FormatError);
}

} // namespace
} // namespace client
