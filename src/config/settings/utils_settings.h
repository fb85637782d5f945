#pragma once

#include "config/settings/global_config.h"
#include "core/math/my_factor.h"

namespace client::Utils {

// A tribe's speed factor at that place of the settings' list, counted from 1.
inline MyFactor GetSpeedRate(int32_t offset) {
    return MyFactor(GlobalConfig::GetSpeedRate(offset));
}

// From starving to full. Who shows the hunger sets them from the settings at its start.
struct HungerColors {
    Color min{1, 0, 0, 1}, middle{1, 1, 0, 1}, max{0, 1, 0, 1};
};
inline HungerColors s_HungerColors;

// `percent` runs from 0 to 1; the middle colour stands at a half.
Color GetHungerColor(float percent);

} // namespace client::Utils
