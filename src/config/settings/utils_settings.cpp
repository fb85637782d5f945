#include "config/settings/utils_settings.h"

#include <algorithm>

namespace client::Utils {

namespace {

Color Blend(Color from, Color to, float t) {
    t = std::clamp(t, 0.0f, 1.0f);
    return {from.r + (to.r - from.r) * t, from.g + (to.g - from.g) * t, from.b + (to.b - from.b) * t,
            from.a + (to.a - from.a) * t};
}

} // namespace

Color GetHungerColor(float percent) {
    const auto& [min, middle, max] = s_HungerColors;
    float low = GlobalConfig::HungerMinPercent(), high = GlobalConfig::HungerMaxPercent();
    if (!(percent > low)) // also what is no number
        return min;
    if (percent >= high)
        return max;
    // Between the thresholds, so neither span is empty.
    if (percent < 0.5f)
        return Blend(min, middle, (percent - low) / (0.5f - low));
    return Blend(middle, max, (percent - 0.5f) / (high - 0.5f));
}

} // namespace client::Utils
