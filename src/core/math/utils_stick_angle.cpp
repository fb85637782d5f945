/*
 * Turns a stick's offset into an angle, and that into a sector number.
 */
#include "core/math/utils_stick_angle.h"

#include "core/math/utils_geometry.h"

#include <cmath>

namespace client::Utils {

float GetAngleByPos(float posY, float posX) {
    float angle = std::atan2(posY, posX);
    return angle < 0 ? angle + FULL_TURN : angle;
}

int32_t GetAngleAreaIndex(float posY, float posX, float unitAngle) {
    // Half a sector is added first: with quarter-turn sectors, 350 degrees becomes 395, wraps to
    // 35 and falls in sector 0.
    float angle = unitAngle * 0.5f + GetAngleByPos(posY, posX);
    if (angle >= FULL_TURN)
        angle -= FULL_TURN;
    return angle < 0 ? 0 : PortableMath::TruncateToInt(std::floor(angle / unitAngle));
}

} // namespace client::Utils
