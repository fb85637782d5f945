#pragma once

#include "core/math/my_int3.h"

#include <vector>

namespace client {

// A map's ground: a rectangle around the origin, whose heights are given at the corners of square cells. All
// in thousandths of a world unit.
struct MapGround {
    int32_t cellSize = 0;
    int32_t columns = 0, rows = 0; // of cells
    std::vector<int32_t> heights;  // row by row, from the corner with the smallest x and z on

    int32_t HalfWidth() const { return columns * cellSize / 2; } // along x
    int32_t HalfLength() const { return rows * cellSize / 2; }   // along z
    MyInt2 Clamp(MyInt2 position) const;                         // the nearest point of the map
    int32_t Height(MyInt2 position) const;                       // beside the map, as at its edge
};

} // namespace client
