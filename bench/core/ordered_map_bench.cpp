/*
 * Compares OrderedMap with std::unordered_map in walking over all entries and in finding one by
 * its id. Both hold 700 entries when measured, so the times stand for equal work.
 */
#include "core/ordered_map.h"

#include <benchmark/benchmark.h>

#include <unordered_map>

namespace client {
namespace {

// A battle's objects by their ids, of which some have gone.
constexpr int32_t COUNT = 700;

struct Unit {
    int32_t hp = 1;
};

template <typename Map>
void Walk(benchmark::State& state, const Map& map) {
    // Adding up id and hp forces the walk to read each entry and follow its pointer, so no unit
    // may be null here.
    int64_t sum = 0;
    for (auto _ : state) {
        for (auto& [id, unit] : map)
            sum += id + unit->hp;
    }
    benchmark::DoNotOptimize(sum);
    state.SetItemsProcessed(state.iterations() * COUNT);
}

void OrderedMapWalk(benchmark::State& state) {
    std::vector<Unit> units(COUNT);
    OrderedMap<int32_t, Unit*> map;
    // Adds 743 entries and then removes 43 of them, ids 0, 16, 32 and so on up to 672. The walk
    // thus meets 700 entries in a map that has seen removals.
    for (int32_t i = 0; i < COUNT + COUNT / 16; ++i)
        map.Add(i, &units[i % COUNT]);
    for (int32_t i = 0; i < COUNT / 16; ++i)
        map.Remove(i * 16);
    Walk(state, map);
}
BENCHMARK(OrderedMapWalk);

void UnorderedMapWalk(benchmark::State& state) {
    std::vector<Unit> units(COUNT);
    std::unordered_map<int32_t, Unit*> map;
    for (int32_t i = 0; i < COUNT; ++i)
        map.emplace(i, &units[i]);
    Walk(state, map);
}
BENCHMARK(UnorderedMapWalk);

template <typename Find>
void Finds(benchmark::State& state, Find find) {
    int32_t id = 0;
    for (auto _ : state) {
        benchmark::DoNotOptimize(find(id));
        // 37 and 700 share no factor, so the ids come out of order and all 700 are asked for
        // before one repeats.
        id = (id + 37) % COUNT;
    }
}

void OrderedMapFind(benchmark::State& state) {
    OrderedMap<int32_t, Unit*> map;
    // The units may be null, since finding does not follow them.
    for (int32_t i = 0; i < COUNT; ++i)
        map.Add(i, nullptr);
    Finds(state, [&map](int32_t id) { return map.Find(id); });
}
BENCHMARK(OrderedMapFind);

void UnorderedMapFind(benchmark::State& state) {
    std::unordered_map<int32_t, Unit*> map;
    for (int32_t i = 0; i < COUNT; ++i)
        map.emplace(i, nullptr);
    // Needs an id that is present, as the result of find is used unchecked. Finds stays within 0
    // to 699.
    Finds(state, [&map](int32_t id) { return &map.find(id)->second; });
}
BENCHMARK(UnorderedMapFind);

} // namespace
} // namespace client
