/*
 * Finds the nearest point on a map's ground, and the height there from the corners of the cell
 * around it.
 */
#include "navigation/map_ground.h"

#include <algorithm>

namespace client {

MyInt2 MapGround::Clamp(MyInt2 position) const {
    return {std::clamp(position.x, -HalfWidth(), HalfWidth()),
            std::clamp(position.y, -HalfLength(), HalfLength())};
}

int32_t MapGround::Height(MyInt2 position) const {
    if (heights.empty())
        return 0;
    MyInt2 inside = Clamp(position);
    int32_t x = inside.x + HalfWidth(), z = inside.y + HalfLength();
    // On the far edges the division gives one cell too many; min() stays in the last one, whose
    // corners exist.
    int32_t column = std::min(x / cellSize, columns - 1), row = std::min(z / cellSize, rows - 1);
    x -= column * cellSize;
    z -= row * cellSize;
    // Each cell is two flat triangles, which meet between its nearest and its farthest corner.
    const int32_t* near = &heights[row * (columns + 1) + column];
    const int32_t* far = near + columns + 1;
    // With cells of 4000, near 0 and 400 and far[1] 1000, the point x 3000, z 1000 gives (400 *
    // 3000 + 600 * 1000) / 4000 = 450.
    int64_t rise = x > z ? int64_t{near[1] - near[0]} * x + int64_t{far[1] - near[1]} * z
                         : int64_t{far[0] - near[0]} * z + int64_t{far[1] - far[0]} * x;
    return near[0] + static_cast<int32_t>(IntMath::Divide(rise, cellSize));
}

} // namespace client
