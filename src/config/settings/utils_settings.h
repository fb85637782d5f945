#pragma once

#include "config/settings/global_config.h"
#include "core/my_factor.h"

namespace client::Utils {

// A tribe's speed factor at that place of the settings' list, counted from 1.
inline MyFactor GetSpeedRate(int32_t offset) {
    return MyFactor(GlobalConfig::GetSpeedRate(offset));
}

} // namespace client::Utils
