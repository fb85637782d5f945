/*
 * Times nearest-place, line and path queries of NavMesh against the same queries on a DetourMesh,
 * then updating cuts and loading a map. Fixed seeds drive the map, the cuts and the places, so
 * both sides of a pair answer the same questions on the same triangles. Map, cuts, peer and places
 * are made before the timed loop. Distances given as arguments are in world units and are
 * multiplied by 1000 for the mesh.
 */
#include "detour_mesh.h"

#include "core/math/seed_random.h"
#include "navigation/map_source.h"

#include <benchmark/benchmark.h>

namespace client {
namespace {

constexpr int32_t HALF_MAP = 200000; // thousandths of a world unit

MyInt3 RandomPlace(SeedRandom& random) {
    // Drawn in statements of their own, x first; a seed gives the same places as long as this
    // order stays.
    int32_t x = random.Range(-HALF_MAP, HALF_MAP);
    int32_t z = random.Range(-HALF_MAP, HALF_MAP);
    return {x, 0, z};
}

// A map of the largest size, as full as the real ones.
const BattleMap& LargeMap() {
    // Built at the first call and then shared by all benchmarks, so callers that change the mesh
    // need a copy.
    static const BattleMap map = [] {
        SeedRandom random;
        random.SetSeed(4);
        std::string text = "size 400 400\n";
        // Odd numbers give round walls and even ones boxes, 90 of each. A box may read "wall - box
        // 12 -7 size 2 30 height 1 turn 45". Centres are drawn between -190 and 190, some way
        // inside the edge at 200.
        for (int32_t i = 0; i < 180; ++i) {
            text += i % 2 ? "wall - round " : "wall - box ";
            text += std::to_string(random.Range(-190, 190)) + " ";
            text += std::to_string(random.Range(-190, 190));
            if (i % 2) {
                text += " radius " + std::to_string(random.Range(1, 5)) + " height 1\n";
            } else {
                text += " size 2 " + std::to_string(random.Range(5, 50));
                text += " height 1 turn " + std::to_string(random.Range(0, 180)) + "\n";
            }
        }
        return ReadMapSource(text, "");
    }();
    return map;
}

NavCut RandomCut(SeedRandom& random) {
    NavCut cut;
    cut.shape = NavCut::Shape::CIRCLE;
    cut.position = RandomPlace(random);
    // 3 world units, with the circle taken as eight corners.
    cut.radius = 3000;
    cut.corners = 8;
    return cut;
}

// With the buildings and blocks of a battle.
NavMesh CutMesh() {
    // A copy, so the shared map stays without cuts.
    NavMesh mesh = LargeMap().mesh;
    SeedRandom random;
    random.SetSeed(6);
    for (int32_t id = 0; id < 60; ++id)
        mesh.AddCut(id, RandomCut(random));
    // Brings in all 60 cuts at once, so that no pending work is left for the timed loops.
    mesh.Update();
    return mesh;
}

// Pairs of walkable places, `distance` apart.
std::vector<std::pair<MyInt3, MyInt3>> Places(const NavMesh& mesh, int32_t distance) {
    SeedRandom random;
    random.SetSeed(7);
    std::vector<std::pair<MyInt3, MyInt3>> places;
    // Draws again until 256 pairs are found, so the distance has to be one at which walkable pairs
    // exist.
    while (places.size() < 256) {
        MyInt3 from = RandomPlace(random);
        MyInt3 to = from + MyInt3(distance, 0, 0).RotateY(random.Range(0, 360), true);
        // Checks the two ends alone. Walls may stand between them, so lines may be blocked and
        // paths may have to go round.
        if (mesh.IsWalkable(mesh.GetNearest(from)) && mesh.IsWalkable(mesh.GetNearest(to)))
            places.push_back({from, to});
    }
    return places;
}

void Nearest(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    auto places = Places(mesh, 10000);
    size_t i = 0;
    for (auto _ : state)
        benchmark::DoNotOptimize(mesh.GetNearest(places[++i % places.size()].first));
}
BENCHMARK(Nearest);

void DetourNearest(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    // Takes the triangles after the cuts, so the peer has the same holes.
    DetourMesh peer(mesh);
    auto places = Places(mesh, 10000);
    size_t i = 0;
    float point[3];
    for (auto _ : state)
        benchmark::DoNotOptimize(peer.Nearest(places[++i % places.size()].first, point));
}
BENCHMARK(DetourNearest);

void Linecast(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    auto places = Places(mesh, static_cast<int32_t>(state.range(0)) * 1000);
    // The line query takes the node it starts from; finding it here keeps that search out of the
    // time.
    std::vector<int32_t> nodes;
    for (const auto& place : places)
        nodes.push_back(mesh.GetNearest(place.first));
    size_t i = 0;
    for (auto _ : state) {
        const auto& [from, to] = places[++i % places.size()];
        NavHit hit;
        // i was raised in the statement above, so this is the node of the same pair.
        benchmark::DoNotOptimize(mesh.Linecast(from, to, nodes[i % places.size()], hit));
    }
}
BENCHMARK(Linecast)->Arg(1)->Arg(30);

void DetourLinecast(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    DetourMesh peer(mesh);
    auto places = Places(mesh, static_cast<int32_t>(state.range(0)) * 1000);
    // What the peer needs for a query, worked out beforehand just as the nodes are for Linecast.
    struct Line {
        dtPolyRef node;
        float from[3], to[3];
    };
    std::vector<Line> lines(places.size());
    for (size_t i = 0; i < lines.size(); ++i) {
        peer.Nearest(places[i].second, lines[i].to);
        // The polygon of the start is kept, since a raycast sets out from it; for the end the
        // point is enough.
        lines[i].node = peer.Nearest(places[i].first, lines[i].from);
    }
    size_t i = 0;
    for (auto _ : state) {
        const Line& line = lines[++i % lines.size()];
        benchmark::DoNotOptimize(peer.Linecast(line.node, line.from, line.to));
    }
}
BENCHMARK(DetourLinecast)->Arg(1)->Arg(30);

void FindPath(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    auto places = Places(mesh, static_cast<int32_t>(state.range(0)) * 1000);
    // One path object serves all calls instead of a new one for each.
    NavPath path;
    size_t i = 0;
    for (auto _ : state) {
        const auto& [from, to] = places[++i % places.size()];
        benchmark::DoNotOptimize(mesh.FindPath(from, to, path));
    }
}
BENCHMARK(FindPath)->Arg(20)->Arg(50)->Arg(300)->Unit(benchmark::kMicrosecond);

void DetourFindPath(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    DetourMesh peer(mesh);
    auto places = Places(mesh, static_cast<int32_t>(state.range(0)) * 1000);
    size_t i = 0;
    for (auto _ : state) {
        const auto& [from, to] = places[++i % places.size()];
        // Looks up the polygons of both ends as well, so that search is part of this time.
        benchmark::DoNotOptimize(peer.FindPath(from, to));
    }
}
BENCHMARK(DetourFindPath)->Arg(20)->Arg(50)->Arg(300)->Unit(benchmark::kMicrosecond);

void UpdateWithoutChange(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    // CutMesh has already updated, so this is the price of calling Update when nothing is new.
    for (auto _ : state)
        mesh.Update();
}
BENCHMARK(UpdateWithoutChange);

// A new cut costs one step of work, a removed one makes all others anew.
void AddAndRemoveCut(benchmark::State& state) {
    NavMesh mesh = CutMesh();
    SeedRandom random;
    random.SetSeed(9);
    for (auto _ : state) {
        // 1000 is clear of the ids 0 to 59 used by CutMesh. An iteration covers both updates, the
        // one after adding and the one after removing.
        mesh.AddCut(1000, RandomCut(random));
        mesh.Update();
        mesh.RemoveCut(1000);
        mesh.Update();
    }
}
BENCHMARK(AddAndRemoveCut)->Unit(benchmark::kMicrosecond);

void MakeMesh(benchmark::State& state) {
    // Packed once before the loop, so reading the map back is what is timed.
    std::string bytes = LargeMap().ToBytes();
    for (auto _ : state)
        benchmark::DoNotOptimize(BattleMap::FromBytes(bytes).mesh.IsEmpty());
}
BENCHMARK(MakeMesh)->Unit(benchmark::kMicrosecond);

} // namespace
} // namespace client
