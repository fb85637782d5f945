/*
 * Checks QuadTree with objects whose bounds the tests set freely, and at the end with a real
 * sphere. Insert hands the object a handler, and the object calls it whenever its bounds change,
 * which is how the tree learns of moves; Remove takes the handler back. The tree keeps pointers,
 * so an object must stay at its address while it is filed. Ids asks through both forms of Query
 * and expects the same order from each.
 */
#include "core/collision/quad_tree.h"

#include "core/collision/my_collision_sphere.h"
#include "core/errors.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <functional>
#include <map>
#include <set>

namespace client {
namespace {

// An object with a number for its name and whatever bounds a test wants.
struct Thing : ICollisionObject {
    Thing(int id, int minX, int minZ, int maxX, int maxZ) : id(id) { Set(minX, minZ, maxX, maxZ); }
    explicit Thing(int id) : id(id) {}

    void Set(int minX, int minZ, int maxX, int maxZ) {
        bounds.Update({minX * 1000, 1000}, {minZ * 1000, 1000}, {maxX * 1000, 1000}, {maxZ * 1000, 1000});
        // Before Insert there is no handler, so the constructor can set the bounds without telling
        // anyone.
        if (handler)
            handler(this);
    }
    const MyBounds2D& Bounds() const override { return bounds; }
    void AddBoundsChanged(const BoundsChangedHandler& added) override { handler = added; }
    void RemoveBoundsChanged(const BoundsChangedHandler& removed) override {
        EXPECT_TRUE(handler == removed);
        handler = nullptr;
    }

    int id;
    MyBounds2D bounds;
    BoundsChangedHandler handler;
};

std::vector<int> Ids(QuadTree& tree, MyFactor range = {2000, 1}, MyInt3 pos = MyInt3::zero) {
    std::vector<ICollisionObject*> list;
    tree.Query(pos, range, list);
    std::vector<int> ids;
    for (ICollisionObject* object : list)
        ids.push_back(static_cast<Thing*>(object)->id);
    std::vector<int> visited;
    tree.Query(
        pos, range,
        [&](ICollisionObject*, ICollisionObject* found) {
            visited.push_back(static_cast<Thing*>(found)->id);
        },
        nullptr);
    EXPECT_EQ(ids, visited);
    return ids;
}

using Order = std::vector<int>;

class QuadTreeTest : public testing::Test {
protected:
    Thing& Add(Thing thing) {
        // The tree gets the address of the copy in the map, not of the parameter, which ends with
        // this call. Later insertions don't move the elements of a std::map.
        Thing& added = things.emplace(thing.id, thing).first->second;
        tree.Insert(&added);
        return added;
    }
    // Declared before the tree and so destroyed after it: the things are still there when the tree
    // goes.
    std::map<int, Thing> things;
    QuadTree tree{MyFactor(50.0f), MyFactor(50.0f), 10};
};

TEST_F(QuadTreeTest, ReportsANodesOwnObjectsThenItsQuarters) {
    EXPECT_EQ(Ids(tree), Order());
    Add({0, -60, -60, 60, 60}); // the root: 150 wide around the first object
    // South-east, south-west, north-east and north-west corners; then the root is full.
    Add({1, 40, 40, 41, 41});
    Add({2, -41, 40, -40, 41});
    Add({3, 40, -41, 41, -40});
    Add({4, -41, -41, -40, -40});
    for (int id = 5; id < 10; ++id)
        Add({id, 10, 10, 10 + id, 10 + id});
    EXPECT_EQ(Ids(tree), (Order{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    Add({10, -1, 20, 1, 21}); // splits; it lies across the middle, as the first one does
    // With ten objects the root was full, and the eleventh splits it. Objects 0 and 10 lie across
    // the middle and stay in the root, so they come first. The quarters follow as north-west with
    // 4, north-east with 3, south-west with 2 and south-east with the rest.
    EXPECT_EQ(Ids(tree), (Order{0, 10, 4, 3, 2, 1, 5, 6, 7, 8, 9}));

    // Objects keep their place while they stay in their leaf, and go to the end when they are filed anew.
    things.at(1).Set(45, 45, 46, 46);
    things.at(0).Set(-59, -60, 60, 60);
    EXPECT_EQ(Ids(tree), (Order{10, 0, 4, 3, 2, 1, 5, 6, 7, 8, 9}));
    things.at(4).Set(40, 40, 41, 41);
    EXPECT_EQ(Ids(tree), (Order{10, 0, 3, 2, 1, 5, 6, 7, 8, 9, 4}));

    // Ten are left, so the quarters merge into the root.
    tree.Remove(&things.at(2));
    EXPECT_EQ(Ids(tree), (Order{10, 0, 3, 1, 5, 6, 7, 8, 9, 4}));
    // This crosses the middle, which would have filed the object anew before the merge. Now one
    // node holds all ten, so its place stays the same.
    things.at(3).Set(44, 44, 45, 45);
    EXPECT_EQ(Ids(tree), (Order{10, 0, 3, 1, 5, 6, 7, 8, 9, 4}));
}

TEST_F(QuadTreeTest, TouchingCounts) {
    Add({1, 0, 0, 50, 50}); // the root grows twice before it contains this strictly
    // The query's square starts at 60 - 10 = 50, just where the object ends. With a range of 9.999
    // it starts at 50.001 and misses.
    EXPECT_EQ(Ids(tree, MyFactor(10, 1), {60000, 0, 60000}), (Order{1}));
    EXPECT_EQ(Ids(tree, MyFactor(9999, 1000), {60000, 0, 60000}), Order());
    std::vector<int> found;
    tree.Query({50, 1}, {-10, 1}, {51, 1}, {0, 1}, [&](auto*, auto*) { found.push_back(1); }, nullptr);
    EXPECT_EQ(found, (Order{1}));
}

TEST_F(QuadTreeTest, BoundsWithoutASizeOrPlaceDoNoHarm) {
    Thing& unset = Add(Thing(1));
    EXPECT_EQ(Ids(tree), Order());
    Add({2, 7, 7, 7, 7});         // a point makes the first root
    Add({3, 500, 500, 400, 400}); // the wrong way round
    Add({4, -400, 500, -500, 400});
    Add({5, 2000000000 / 1000, 0, 2000000001 / 1000, 1});
    unset.Set(8, 8, 9, 9);
    EXPECT_EQ(Ids(tree, {600, 1}), (Order{4, 2, 1, 3}));
    // Set isn't used here, so the handler has to be called by hand. Without bounds the object
    // drops out of the results, yet the tree still holds it and the Remove below must succeed.
    unset.bounds = MyBounds2D();
    unset.handler(&unset);
    EXPECT_EQ(Ids(tree, {600, 1}), (Order{4, 2, 3}));
    tree.Remove(&unset);
    EXPECT_THROW(QuadTree({1, 1000}, {1, 1000}, 1), ArgumentError);
}

TEST_F(QuadTreeTest, RefusesWhatItHoldsAndWhatItDoesNot) {
    Thing& thing = Add({1, 0, 0, 1, 1});
    EXPECT_THROW(tree.Insert(&thing), ArgumentError);
    EXPECT_EQ(Ids(tree), (Order{1}));
    tree.Remove(&thing);
    EXPECT_FALSE(thing.handler);
    EXPECT_THROW(tree.Remove(&thing), KeyNotFoundError);
}

TEST_F(QuadTreeTest, AVisitorMayChangeTheTree) {
    for (int id = 0; id < 30; ++id)
        Add({id, id, id, id + 1, id + 1});
    Order visited;
    size_t inner = 0;
    std::function<void(ICollisionObject*, ICollisionObject*)> visit = [&](auto*, ICollisionObject* found) {
        int id = static_cast<Thing*>(found)->id;
        visited.push_back(id);
        // A complete query inside the running one. Each visit that removes a thing also adds one,
        // so it finds 30 every time.
        inner += Ids(tree).size();
        if (id % 2 == 0 && things.count(id + 1)) {
            tree.Remove(&things.at(id + 1)); // the next one: it must not be reported any more
            things.erase(id + 1);
            things.at(id).Set(-id, -id, 1 - id, 1 - id);
            Add({100 + id, 0, 0, 1, 1});
        }
    };
    Order expected;
    for (int id : Ids(tree)) {
        // An odd id is left out if its even neighbour was visited before it, since that visit
        // removes it. The things added on the way have ids from 100 up and must not appear in the
        // running query.
        if (id % 2 == 0 || std::find(expected.begin(), expected.end(), id - 1) == expected.end())
            expected.push_back(id);
    }
    tree.Query(MyInt3::zero, {100, 1}, visit, nullptr);
    EXPECT_EQ(visited, expected);
    EXPECT_EQ(inner, 30 * expected.size());
    EXPECT_LT(expected.size(), 20u);
    // Remove throws for an object that the tree doesn't hold, so this also shows that the map and
    // the tree agree.
    for (auto& [id, thing] : things)
        tree.Remove(&thing);
}

// Against a plain list, and with one answer for every machine.
TEST_F(QuadTreeTest, FindsExactlyWhatOverlapsThroughoutABattle) {
    SeedRandom random;
    random.SetSeed(7);
    auto place = [&random](Thing& thing) {
        int x = random.Range(-700, 700);
        int z = random.Range(-700, 700);
        int size = random.Range(0, 30);
        thing.Set(x, z, x + size, z + size);
    };
    uint64_t hash = 0;
    for (int step = 0; step < 4000; ++step) {
        int id = random.Range(0, 300);
        auto held = things.find(id);
        if (held == things.end()) {
            Thing thing(id);
            place(thing);
            Add(thing);
        } else if (random.Range(0, 4) == 0) {
            tree.Remove(&held->second);
            things.erase(held);
        } else {
            place(held->second);
        }
        int x = random.Range(-700, 700);
        Order found = Ids(tree, {100, 1}, {x * 1000, 0, 0});
        for (int i : found)
            hash = (hash ^ i) * 0x100000001B3u;
        std::set<int> expected;
        for (auto& [i, thing] : things) {
            const MyBounds2D& b = thing.bounds;
            // Both comparisons include equality, because bounds that only touch the query's square
            // are found too.
            if (b.MinX() <= x + 100 && b.MaxX() >= x - 100 && b.MinY() <= 100 && b.MaxY() >= -100)
                expected.insert(i);
        }
        ASSERT_EQ(std::set<int>(found.begin(), found.end()), expected) << step;
        // The set above would hide an object reported twice; the count doesn't.
        ASSERT_EQ(found.size(), expected.size());
    }
    EXPECT_EQ(hash, 10811295448087660259u);
}

TEST(QuadTree, OutlivesItsShapesAndIsOutlivedByThem) {
    auto tree = std::make_unique<QuadTree>(MyFactor(50, 1), MyFactor(50, 1), 10);
    MyCollisionSphere* sphere = PooledTool::Create<MyCollisionSphere>();
    tree->Insert(sphere);
    tree.reset();
    // The sphere was still filed when the tree was destroyed, so the tree must have taken its
    // handler back, or this move would call into freed memory.
    sphere->UpdateShape({1, 2, 3}, MyInt3::forward);

    tree = std::make_unique<QuadTree>(MyFactor(50, 1), MyFactor(50, 1), 10);
    tree->Insert(sphere);
    sphere->UpdateShape({1, 2, 3}, MyInt3::forward);
    std::vector<ICollisionObject*> list;
    tree->Query(MyInt3::zero, MyFactor::one, list);
    EXPECT_EQ(list, std::vector<ICollisionObject*>{sphere});
    // Now the sphere goes first, and the pools are emptied as well. The tree is destroyed only at
    // the end of the scope and must not reach for the sphere then.
    sphere->Release();
    PooledTool::CleanUpAll();
}

} // namespace
} // namespace client
