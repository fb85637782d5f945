/*
 * Builds KdTree from collision shapes and checks which of them a query reports, and in what order.
 * A shape's id is its index in the fixture's list when it is added, so results can be compared as
 * plain numbers. Build takes a snapshot of the positions: a shape that moves later is still found
 * at its old place until the next Build.
 */
#include "core/collision/kd_tree.h"

#include "core/collision/my_collision_tool.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"

#include <gtest/gtest.h>

#include <algorithm>

namespace client {
namespace {

using Order = std::vector<int>;

class KdTreeTest : public testing::Test {
protected:
    ~KdTreeTest() override {
        for (MyCollisionShape* shape : shapes)
            shape->Release();
    }

    MyCollisionShape* Add(MyInt3 location, int32_t radius = 500,
                          MyCollisionShapeType kind = MyCollisionShapeType::Sphere) {
        int32_t id = static_cast<int32_t>(shapes.size());
        shapes.push_back(MyCollisionTool::CreateCollisionByData(location, MyInt3::forward, kind, MyInt3::zero,
                                                                {radius, radius, radius}, nullptr, id, -1));
        return shapes.back();
    }

    Order Ids(MyInt3 pos, MyFactor range, const Order* ignored = nullptr) {
        std::vector<ICollisionObject*> list;
        tree.Query(pos, range, list, ignored);
        Order ids;
        for (ICollisionObject* object : list)
            ids.push_back(static_cast<MyCollisionShape*>(object)->ObjId());
        return ids;
    }

    std::vector<MyCollisionShape*> shapes;
    KdTree tree;
};

TEST_F(KdTreeTest, ReachesByWholeUnits) {
    tree.Build(shapes);
    EXPECT_EQ(Ids({}, {100, 1}), Order());
    Add({3200, 0, 0});
    Add({3000, 0, 0});
    Add({0, 0, 3160});
    Add({0, 4000, 0});
    tree.Build(shapes);
    // Positions are in thousandths of a unit. Range 2 plus radius 0.5 would end at 2.5, yet 3 and
    // 3.16 are found and 3.2 isn't: their squares are 9, 9.98 and 10.24, and only whole parts up
    // to 9 pass. The shape 4 units up is missed, so height counts as well.
    EXPECT_EQ(Ids({}, {2, 1}), (Order{1, 2}));
    Order ignored{1};
    EXPECT_EQ(Ids({}, {2, 1}, &ignored), (Order{2}));
}

TEST_F(KdTreeTest, LooksAtTheFartherHalfFirst) {
    for (int32_t x : {-9, -8, -7, 7, 8, 9})
        Add({x * 1000, 0, 0});
    tree.Build(shapes);
    EXPECT_EQ(Ids({5000, 0, 0}, {50, 1}), (Order{0, 1, 2, 3, 4, 5}));
    EXPECT_EQ(Ids({-5000, 0, 0}, {50, 1}), (Order{3, 4, 5, 0, 1, 2}));
    // The range doesn't reach the left half, so only the right one is reported.
    EXPECT_EQ(Ids({8000, 0, 0}, {2, 1}), (Order{3, 4, 5}));
}

TEST_F(KdTreeTest, IsASnapshotWithoutTheReleased) {
    for (int32_t i = 0; i < 20; ++i)
        Add({i * 1000, 0, 0});
    tree.Build(shapes);
    shapes[3]->UpdateShape({900000, 0, 0}, MyInt3::forward);
    shapes[4]->Release();
    EXPECT_EQ(Ids({4000, 0, 0}, {3, 2}), (Order{5, 6, 2, 3}));

    // The fixture's destructor releases what is in the list, and this shape has been released
    // already.
    shapes.erase(shapes.begin() + 4);
    std::vector<MyCollisionShape*> few(shapes.begin(), shapes.begin() + 2);
    few.push_back(nullptr);
    Order visited;
    tree.Build(few);
    tree.Query(
        {}, {100, 1},
        [&](MyCollisionShape* asking, MyCollisionShape* found) {
            EXPECT_EQ(asking, shapes[0]);
            visited.push_back(found->ObjId());
            visited.push_back(static_cast<int>(Ids({}, {100, 1}).size()));
            tree.Build({});
        },
        shapes[0]);
    // Two visits, each with the id found and the size of a query made inside the visit. The first
    // visit empties the tree, so the second inner query finds nothing, yet the running query still
    // goes through its old contents. The null entry is passed over.
    EXPECT_EQ(visited, (Order{0, 2, 1, 0}));
}

TEST_F(KdTreeTest, FindsEverythingInOneOrderForAllMachines) {
    SeedRandom random;
    random.SetSeed(11);
    for (int i = 0; i < 1000; ++i) {
        int32_t x = random.Range(-300000, 300000);
        int32_t z = random.Range(-300000, 300000);
        int32_t radius = random.Range(100, 3000);
        Add({x, 0, z}, radius, i % 3 ? MyCollisionShapeType::Sphere : MyCollisionShapeType::Box);
    }
    tree.Build(shapes);
    uint64_t hash = 0;
    for (int i = 0; i < 500; ++i) {
        int32_t x = random.Range(-300000, 300000);
        int32_t z = random.Range(-300000, 300000);
        Order found = Ids({x, 0, z}, {40, 1});
        for (int id : found)
            hash = (hash ^ id) * 0x100000001B3u;
        // binary_search needs sorted ids. The sort comes after the hash, which depends on the
        // order in which the query reported them.
        std::sort(found.begin(), found.end());
        for (MyCollisionShape* shape : shapes) {
            // Within the plain range none may be missing.
            if ((shape->WorldPos() - MyInt3(x, 0, z)).magnitude() <= 39000) {
                EXPECT_TRUE(std::binary_search(found.begin(), found.end(), shape->ObjId()));
            }
        }
    }
    EXPECT_EQ(hash, 5317356101567482106u);
}

} // namespace
} // namespace client
