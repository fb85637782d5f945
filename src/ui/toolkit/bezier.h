#pragma once

#include "engine/math/vector.h"

#include <array>

namespace client {

// A bent way: it sets out towards the second point and arrives from the third.
struct Bezier {
    std::array<Vector3, 4> points;

    Vector3 At(float part) const { // from 0 to 1
        const float rest = 1 - part;
        return points[0] * (rest * rest * rest) + points[1] * (3 * rest * rest * part) +
               points[2] * (3 * rest * part * part) + points[3] * (part * part * part);
    }
};

} // namespace client
