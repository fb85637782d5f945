#pragma once

#include "core/math/seed_random.h"
#include "core/singleton.h"

#include <iterator>
#include <utility>
#include <vector>

// Choices of the battle's random source.
namespace client {

// The place of one of so many items; for a single one nothing is drawn.
inline size_t DrawIndex(size_t count) {
    return static_cast<size_t>(Singleton<SeedRandom>::GetInstance()->Range(0, static_cast<int32_t>(count)));
}

// One of the list's items, which loses it.
template <typename T>
T TakeRandom(std::vector<T>& list) {
    const auto drawn = list.begin() + static_cast<ptrdiff_t>(DrawIndex(list.size()));
    T item = std::move(*drawn);
    list.erase(drawn);
    return item;
}

// The item that a draw from all weights together falls on, or the end. A draw equal to a weight still chooses
// that item, so the first has a little more than its share and the last a little less.
template <typename Items, typename Draw, typename WeightOf>
auto PickByWeight(Items& items, Draw draw, const WeightOf& weightOf) {
    auto item = std::begin(items);
    for (; item != std::end(items) && weightOf(*item) < draw; ++item)
        draw -= weightOf(*item);
    return item;
}

} // namespace client
