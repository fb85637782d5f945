#pragma once

#include "core/math/seed_random.h"
#include "core/singleton.h"

#include <algorithm>

// What the bots' activities draw from the battle's random source.
namespace client {

inline SeedRandom& Random() {
    return *Singleton<SeedRandom>::GetInstance();
}

// Tables may hold the bounds in the wrong order.
template <typename T>
T RandomBetween(T a, T b) {
    return Random().Range(std::min(a, b), std::max(a, b));
}

} // namespace client
