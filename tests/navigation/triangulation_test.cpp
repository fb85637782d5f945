/*
 * Blocks random overlapping outlines in a Triangulation and compares the outcome with plain
 * geometry. For each seed, ExpectSound checks the links between triangles and their total area,
 * then isBlocked is compared at 300 positions with Depth, which knows nothing of triangles.
 * Outlines must run counterclockwise in x and z, or Depth would not be positive inside.
 */
#include "navigation/triangulation.h"

#include "core/math/int_math.h"
#include "core/math/seed_random.h"

#include <gtest/gtest.h>

namespace client {
namespace {

constexpr int32_t HALF_SIZE = 100000;

using Outline = std::vector<MyInt2>;

// A convex outline with three to eight corners, turned by any angle.
Outline RandomOutline(SeedRandom& random, int32_t maxRadius) {
    int32_t x = random.Range(-70000, 70000);
    int32_t z = random.Range(-70000, 70000);
    int32_t radius = random.Range(200, maxRadius);
    int32_t corners = random.Range(3, 9);
    int32_t angle = random.Range(0, 360);
    Outline outline;
    for (int32_t i = 0; i < corners; ++i) {
        // The negated angle makes the corners run counterclockwise. Integer division keeps whole
        // degrees: seven corners stand at 0, 51, 102, 154 and so on.
        MyInt3 arm = MyInt3(radius, 0, 0).RotateY(-(angle + 360 * i / corners), true);
        outline.push_back({x + arm.x, z + arm.z});
    }
    return outline;
}

// How deep the position lies in the outline; negative outside.
int64_t Depth(const Outline& outline, MyInt2 position) {
    int64_t depth = INT64_MAX;
    MyInt2 from = outline.back();
    for (MyInt2 to : outline) {
        // Orientation is twice a triangle's area, so dividing by the edge's length gives the
        // distance from its line. The smallest one counts, as a single edge with the position on
        // its outer side puts it outside.
        depth = std::min(depth, Orientation(from, to, position) / (to - from).magnitude());
        from = to;
    }
    return depth;
}

void ExpectSound(const Triangulation& triangulation) {
    int64_t area = 0;
    const auto& triangles = triangulation.Triangles();
    for (int32_t i = 0; i < static_cast<int32_t>(triangles.size()); ++i) {
        int64_t size =
            Orientation(triangulation.Corner(i, 0), triangulation.Corner(i, 1), triangulation.Corner(i, 2));
        ASSERT_GT(size, 0) << "triangle " << i;
        area += size;
        for (int32_t edge = 0; edge < 3; ++edge) {
            int32_t beyond = triangles[i].neighbours[edge];
            if (beyond < 0)
                continue;
            // Neighbours must name each other, and they run along their shared edge in opposite
            // directions.
            int32_t back = triangles[beyond].EdgeTo(i);
            ASSERT_EQ(triangles[beyond].neighbours[back], i);
            ASSERT_EQ(triangles[beyond].vertices[back], triangles[i].vertices[Corners::NEXT[edge]]);
            ASSERT_EQ(triangles[beyond].vertices[Corners::NEXT[back]], triangles[i].vertices[edge]);
        }
    }
    // Sizes are doubled areas, hence the 2. With each size positive, a wrong sum would betray a
    // gap or an overlap.
    EXPECT_EQ(area, int64_t{2} * 4 * HALF_SIZE * HALF_SIZE);
}

// Shapes that overlap, touch and cross each other in all ways block just what lies inside of them.
TEST(TriangulationTest, BlocksWhatLiesInsideOfOutlines) {
    for (int32_t seed = 1; seed <= 30; ++seed) {
        SeedRandom random;
        random.SetSeed(seed);
        Triangulation triangulation;
        triangulation.Reset(HALF_SIZE, HALF_SIZE);
        // Opens the ground that the outlines then block. They reach 70000 + 20000 at most and so
        // stay within it.
        triangulation.SetBlocked(Outline{{-90000, -90000}, {90000, -90000}, {90000, 90000}, {-90000, 90000}},
                                 false);
        std::vector<Outline> outlines;
        for (int32_t i = 0; i < 60; ++i) {
            outlines.push_back(RandomOutline(random, i % 2 ? 3000 : 20000));
            triangulation.SetBlocked(outlines.back(), true);
        }
        ASSERT_NO_FATAL_FAILURE(ExpectSound(triangulation)) << "seed " << seed;

        int32_t triangle = 0;
        for (int32_t i = 0; i < 300; ++i) {
            int32_t x = random.Range(-89000, 89000);
            int32_t z = random.Range(-89000, 89000);
            int64_t depth = INT64_MIN;
            // The deepest outline decides: 500 inside one and 2000 outside another is still
            // blocked.
            for (const Outline& outline : outlines)
                depth = std::max(depth, Depth(outline, {x, z}));
            triangle = triangulation.Locate({x, z}, triangle);
            ASSERT_TRUE(triangulation.Contains(triangle, {x, z}));
            if (std::abs(depth) > 3) { // roundings move edges by a thousandth or two
                EXPECT_EQ(triangulation.Triangles()[triangle].isBlocked, depth > 0)
                    << "seed " << seed << " at " << x << ", " << z << ", " << depth << " deep";
            }
        }
    }
}

} // namespace
} // namespace client
