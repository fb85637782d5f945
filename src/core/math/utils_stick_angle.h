#pragma once

#include <cstdint>

// Where a stick or a touch points, in radians. These need libm, so the battle has no use for them.
namespace client::Utils {

float GetAngleByPos(float posY, float posX); // from 0 to a full turn
// Which sector of that width holds the direction; sector 0 is centred on the x axis.
int32_t GetAngleAreaIndex(float posY, float posX, float unitAngle);

} // namespace client::Utils
