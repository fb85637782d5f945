#pragma once

#include "core/math/float_types.h"

#include <cmath>

namespace client {

// Colours are written as the eye sees them (sRGB); light adds up only when it is linear.

inline float ToLinear(float value) {
    return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
}
inline float ToSrgb(float value) {
    return value <= 0.0031308f ? value * 12.92f : 1.055f * std::pow(value, 1 / 2.4f) - 0.055f;
}
inline Color ToLinear(const Color& color) {
    return {ToLinear(color.r), ToLinear(color.g), ToLinear(color.b), color.a};
}

} // namespace client
