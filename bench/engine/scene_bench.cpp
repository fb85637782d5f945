/*
 * Times how fast world matrices follow when nodes of a large tree move, and what a frame costs
 * with many components. The matrix benchmark and the tree use the same shape and the same local
 * transforms, which makes their times comparable. Moves are followed by a read of every node's
 * world matrix, so that the work falls inside the timed loop. NodeTree is shared by the
 * benchmarks, so they empty it before they build and again when they are done.
 */
#include "core/clock.h"
#include "engine/engine.h"
#include "engine/scene/node_tree.h"

#include <benchmark/benchmark.h>

namespace client {

namespace {

constexpr int32_t NODES = 10'000;
// The parent of node i is (i - 1) / CHILDREN: nodes 1 to 4 hang on 0, and node 5 on 1.
constexpr int32_t CHILDREN = 4; // of each node

// The floor: as many matrix products, parent by parent.
void MatrixProducts(benchmark::State& state) {
    std::vector<Matrix4> locals(NODES), worlds(NODES);
    for (int32_t i = 0; i < NODES; ++i)
        locals[i] = Matrix4::From({1, 2, float(i % 7)}, Quaternion::FromEuler({0, float(i), 0}));
    for (auto _ : state) {
        // Changes the root on each pass, so the products below have new input.
        locals[0].m[12] += 1;
        worlds[0] = locals[0];
        // A parent has a smaller index than its children, so one pass forward finds its matrix
        // already up to date.
        for (int32_t i = 1; i < NODES; ++i)
            worlds[i] = worlds[(i - 1) / CHILDREN] * locals[i];
        // Together with the clobber this keeps the compiler from dropping the writes to worlds.
        benchmark::DoNotOptimize(worlds.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(MatrixProducts);

std::vector<Node*> MakeTree() {
    NodeTree::Clear();
    std::vector<Node*> nodes;
    for (int32_t i = 0; i < NODES; ++i) {
        // The parent is already in the list, since (i - 1) / CHILDREN is below i.
        Node* node = Node::Create("node", i == 0 ? nullptr : nodes[(i - 1) / CHILDREN]);
        node->SetLocalPosition({1, 2, float(i % 7)});
        node->SetLocalEuler({0, float(i), 0});
        nodes.push_back(node);
    }
    return nodes;
}

void ReadAll(const std::vector<Node*>& nodes) {
    for (const Node* node : nodes)
        benchmark::DoNotOptimize(&node->LocalToWorld());
}

// The top node moves, and with it all others.
void MoveTree(benchmark::State& state) {
    std::vector<Node*> nodes = MakeTree();
    for (auto _ : state) {
        nodes[0]->SetLocalPosition(nodes[0]->LocalPosition() + AXIS_X);
        ReadAll(nodes);
    }
    NodeTree::Clear();
}
BENCHMARK(MoveTree);

// Each node moves relative to its parent.
void MoveEachNode(benchmark::State& state) {
    std::vector<Node*> nodes = MakeTree();
    for (auto _ : state) {
        // Moves all nodes before the first read, so no matrix is asked for halfway.
        for (Node* node : nodes)
            node->SetLocalPosition(node->LocalPosition() + AXIS_X);
        ReadAll(nodes);
    }
    NodeTree::Clear();
}
BENCHMARK(MoveEachNode);

// Has no Update of its own; the gap between it and Busy shows what the overridden call costs.
class Idle : public Component {
    CLIENT_COMPONENT(Idle, Component)
};
CLIENT_COMPONENT_FIELDS(Idle)

class Busy : public Component {
    CLIENT_COMPONENT(Busy, Component)
public:
    void Update() override { ++m_Count; }
    int32_t m_Count = 0;
};
CLIENT_COMPONENT_FIELDS(Busy)

// A whole frame without a window, with so many components.
template <typename T>
void Frame(benchmark::State& state) {
    NodeTree::Clear();
    for (int64_t i = 0; i < state.range(0); ++i)
        Node::Create("node")->AddComponent<T>();
    for (auto _ : state)
        Engine::RunFrame();
    NodeTree::Clear();
}
// With 0 components this gives the cost of an empty frame, to be taken off the others.
BENCHMARK(Frame<Idle>)->Arg(0)->Arg(1000);
BENCHMARK(Frame<Busy>)->Arg(1000);

} // namespace

} // namespace client
