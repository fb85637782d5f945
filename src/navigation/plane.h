#pragma once

#include "core/math/my_int3.h"

#include <algorithm>

// Points of the ground plane, x to the right and z, as y, up. Exact up to 1000 world units from the origin.
namespace client {

// Positive when c lies to the left of the line from a to b. Also twice the triangle's area.
constexpr int64_t Orientation(MyInt2 a, MyInt2 b, MyInt2 c) {
    return static_cast<int64_t>(b.x - a.x) * (c.y - a.y) - static_cast<int64_t>(b.y - a.y) * (c.x - a.x);
}

constexpr MyInt2 Sum(MyInt2 a, MyInt2 b) {
    return {a.x + b.x, a.y + b.y};
}

constexpr int64_t SquareDistance(MyInt2 a, MyInt2 b) {
    return (a - b).sqrMagnitudeLong();
}

constexpr int32_t Distance(MyInt2 a, MyInt2 b) {
    return (a - b).magnitude();
}

// a + (b - a) * nom / den, rounded.
constexpr MyInt2 Between(MyInt2 a, MyInt2 b, int64_t nom, int64_t den) {
    return {a.x + IntMath::Scale(b.x - a.x, nom, den), a.y + IntMath::Scale(b.y - a.y, nom, den)};
}

// Where the line through a and b crosses the one through c and d, rounded. They must not be parallel.
constexpr MyInt2 Crossing(MyInt2 a, MyInt2 b, MyInt2 c, MyInt2 d) {
    int64_t before = Orientation(c, d, a), after = Orientation(c, d, b);
    return Between(a, b, before, before - after);
}

// The point between a and b that is nearest to the position, rounded.
constexpr MyInt2 NearestBetween(MyInt2 a, MyInt2 b, MyInt2 position) {
    int64_t length = SquareDistance(a, b);
    return Between(a, b, std::clamp<int64_t>(MyInt2::DotLong(position - a, b - a), 0, length), length);
}

} // namespace client
