/*
 * Times the trees that find neighbours: the quad tree against Box2D's dynamic tree with moving
 * units, and the building and querying of the k-d tree against building the Box2D tree. Crowd
 * yields the same units on each run, and Shapes turns them into pooled spheres for the project's
 * trees, while the Box2D side makes boxes from the same numbers. Counter adds up what the queries
 * report, and its mean per iteration shows whether a tree found anything at all.
 */
#include "core/collision/kd_tree.h"
#include "core/collision/my_collision_sphere.h"
#include "core/collision/quad_tree.h"
#include "core/math/seed_random.h"
#include "core/pooled_tool.h"

#include <benchmark/benchmark.h>
#include <box2d/b2_dynamic_tree.h>

namespace client {
namespace {

constexpr int32_t BATTLE = 260; // the NPCs and items of a full battle
constexpr int32_t COUNT = 3000;
constexpr int32_t HALF_MAP = 200000; // thousandths of a world unit

// Units that run about the map, a third of a world unit a turn.
struct Crowd {
    // Each draw has a statement of its own, which fixes the order. A draw added or moved changes
    // all the units after it.
    explicit Crowd(int64_t count) {
        m_Random.SetSeed(1);
        for (int64_t i = 0; i < count; ++i) {
            int32_t x = m_Random.Range(-HALF_MAP, HALF_MAP);
            int32_t z = m_Random.Range(-HALF_MAP, HALF_MAP);
            position.push_back({x, 0, z});
            int32_t stepX = m_Random.Range(-300, 300);
            int32_t stepZ = m_Random.Range(-300, 300);
            step.push_back({stepX, 0, stepZ});
            radius.push_back(m_Random.Range(300, 1500));
        }
    }
    // Moves first and turns back afterwards, so a unit is outside for one turn at most: from
    // 199900 a step of 300 leads to 200200, the step becomes -300, and the next turn is back at
    // 199900.
    void Move() {
        for (size_t i = 0; i < position.size(); ++i) {
            position[i] += step[i];
            // x and z only; the units stay on the ground.
            for (int32_t axis : {0, 2}) {
                if (position[i][axis] > HALF_MAP || position[i][axis] < -HALF_MAP)
                    step[i][axis] = -step[i][axis];
            }
        }
    }

    SeedRandom m_Random;
    // Entries with the same index in position, step and radius belong to one unit.
    std::vector<MyInt3> position, step;
    std::vector<int32_t> radius;
};

// Owns its shapes and releases them at the end, so a copy would release them twice. A tree that
// holds them must be done with them before that.
struct Shapes {
    explicit Shapes(const Crowd& crowd) {
        for (size_t i = 0; i < crowd.position.size(); ++i) {
            all.push_back(PooledTool::Create<MyCollisionSphere>());
            static_cast<MyCollisionSphere*>(all[i])->SetRadius(crowd.radius[i]);
            all[i]->UpdateShape(crowd.position[i], MyInt3::forward);
        }
    }
    ~Shapes() {
        for (MyCollisionShape* shape : all)
            shape->Release();
    }
    std::vector<MyCollisionShape*> all;
};

struct Counter {
    void Count(ICollisionObject*, ICollisionObject*) { ++count; }
    void CountShape(MyCollisionShape*, MyCollisionShape*) { ++count; }
    // Box2D goes on with a query as long as this returns true, and a count raised from 0 or more
    // converts to true. So all hits are counted.
    bool QueryCallback(int32_t) { return ++count; }
    int64_t count = 0;
};

void QuadTreeTurn(benchmark::State& state) {
    Crowd crowd(state.range(0));
    Shapes shapes(crowd);
    QuadTree tree(MyFactor(50.0f), MyFactor(50.0f), 10);
    for (MyCollisionShape* shape : shapes.all)
        tree.Insert(shape);
    Counter counter;
    auto visitor = QuadTreeQueryCallback::Of<&Counter::Count>(&counter);
    for (auto _ : state) {
        crowd.Move();
        // The shapes alone are told of the new places; no call to the tree is made for the move.
        // Box2DTreeTurn has to move each proxy itself.
        for (size_t i = 0; i < shapes.all.size(); ++i)
            shapes.all[i]->UpdateShape(crowd.position[i], MyInt3::forward);
        // The radius is in thousandths and the query takes world units: 1500 becomes 1.5.
        for (MyCollisionShape* shape : shapes.all)
            tree.Query(shape->WorldPos(), MyFactor(shape->AvgCollisionRadius(), 1000), visitor, shape);
    }
    // Takes the shapes out while they are still held; Shapes releases them only after the tree is
    // gone.
    for (MyCollisionShape* shape : shapes.all)
        tree.Remove(shape);
    state.counters["found"] = static_cast<double>(counter.count) / state.iterations();
}
BENCHMARK(QuadTreeTurn)->Arg(BATTLE)->Arg(COUNT)->Unit(benchmark::kMicrosecond);

void Box2DTreeTurn(benchmark::State& state) {
    const int32_t count = static_cast<int32_t>(state.range(0));
    Crowd crowd(count);
    b2DynamicTree tree;
    std::vector<int32_t> proxies;
    // Reads the crowd by reference, so it gives the box for the present place. A unit at x = 1500
    // with radius 500 reaches from 1.0 to 2.0.
    auto boxOf = [&crowd](int32_t i) {
        b2Vec2 centre(crowd.position[i].x * 0.001f, crowd.position[i].z * 0.001f);
        b2Vec2 half(crowd.radius[i] * 0.001f, crowd.radius[i] * 0.001f);
        return b2AABB{centre - half, centre + half};
    };
    for (int32_t i = 0; i < count; ++i)
        proxies.push_back(tree.CreateProxy(boxOf(i), nullptr));
    Counter counter;
    for (auto _ : state) {
        crowd.Move();
        // The step is passed as the displacement, by which Box2D stretches the stored box, so a
        // proxy need not be inserted anew on each move.
        for (int32_t i = 0; i < count; ++i)
            tree.MoveProxy(proxies[i], boxOf(i), {crowd.step[i].x * 0.001f, crowd.step[i].z * 0.001f});
        // Tests boxes that Box2D has enlarged, and each unit finds its own too, so this count need
        // not match the quad tree's.
        for (int32_t i = 0; i < count; ++i)
            tree.Query(&counter, boxOf(i));
    }
    state.counters["found"] = static_cast<double>(counter.count) / state.iterations();
}
BENCHMARK(Box2DTreeTurn)->Arg(BATTLE)->Arg(COUNT)->Unit(benchmark::kMicrosecond);

void KdTreeBuild(benchmark::State& state) {
    Crowd crowd(COUNT);
    Shapes shapes(crowd);
    KdTree tree;
    // Builds again and again in the same tree from shapes that do not move.
    for (auto _ : state)
        tree.Build(shapes.all);
}
BENCHMARK(KdTreeBuild)->Unit(benchmark::kMicrosecond);

void KdTreeQueries(benchmark::State& state) {
    Crowd crowd(COUNT);
    Shapes shapes(crowd);
    KdTree tree;
    // Built once, outside the clock, so only the queries are timed.
    tree.Build(shapes.all);
    Counter counter;
    auto visitor = KdTreeQueryCallback::Of<&Counter::CountShape>(&counter);
    for (auto _ : state) {
        for (MyCollisionShape* shape : shapes.all)
            tree.Query(shape->WorldPos(), MyFactor(shape->AvgCollisionRadius(), 1000), visitor, shape);
    }
    state.counters["found"] = static_cast<double>(counter.count) / state.iterations();
}
BENCHMARK(KdTreeQueries)->Unit(benchmark::kMicrosecond);

void Box2DTreeBuild(benchmark::State& state) {
    Crowd crowd(COUNT);
    for (auto _ : state) {
        // A fresh tree for each iteration, so its construction and destruction are timed too.
        b2DynamicTree tree;
        for (int32_t i = 0; i < COUNT; ++i) {
            b2Vec2 centre(crowd.position[i].x * 0.001f, crowd.position[i].z * 0.001f);
            // Boxes without extent, as only the building matters here.
            tree.CreateProxy({centre, centre}, nullptr);
        }
    }
}
BENCHMARK(Box2DTreeBuild)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
