#pragma once

#include "engine/math/vector.h"

#include <cstdint>
#include <string_view>
#include <vector>

namespace client {

// A value over time, drawn through keys. As text, "3" is always 3, and "0: 1, 0.5: 2, 1: 0" has a key at each
// of these times. Between the keys it is smooth, and level at its ends and where it turns; "linear" or "step"
// before the keys says otherwise.
template <typename V>
class CurveOf {
public:
    struct Key {
        float time = 0;
        V value{};
        V slopeBefore{}, slopeAfter{};
    };
    enum class Way : uint8_t { SMOOTH, LINEAR, STEP, AS_GIVEN }; // with the keys' own slopes

    CurveOf() = default;
    CurveOf(V constant) : m_Keys{{0, constant}} {}
    explicit CurveOf(std::vector<Key> keys, Way way = Way::SMOOTH);
    // Each value has so many numbers. Throws FormatError.
    static CurveOf Parse(std::string_view text, int32_t width);

    const std::vector<Key>& Keys() const { return m_Keys; }
    float Length() const { return m_Keys.empty() ? 0 : m_Keys.back().time; }
    bool IsStep() const { return m_IsStep; }

    V At(float time) const { // beyond the ends as at the ends
        if (m_Keys.size() == 1 || m_Keys.empty() || !(time > m_Keys.front().time))
            return m_Keys.empty() ? V{} : m_Keys.front().value;
        if (time >= m_Keys.back().time)
            return m_Keys.back().value;
        size_t low = 0, high = m_Keys.size() - 1;
        while (high - low > 1) {
            size_t middle = (low + high) / 2;
            (m_Keys[middle].time <= time ? low : high) = middle;
        }
        const Key &a = m_Keys[low], &b = m_Keys[high];
        if (m_IsStep)
            return a.value;
        float length = b.time - a.time, t = (time - a.time) / length;
        float back = t - 1, rise = t * t * (3 - 2 * t);
        return a.value * (1 - rise) + b.value * rise + a.slopeAfter * (t * back * back * length) +
               b.slopeBefore * (t * t * back * length);
    }

private:
    std::vector<Key> m_Keys; // in the order of their times
    bool m_IsStep = false;
};

using Curve = CurveOf<float>;

void ReadField(std::string_view text, Curve& curve);
// Red, green, blue and alpha over time, as in "0: 1 0.5 0 1, 1: 1 0 0 0".
void ReadField(std::string_view text, CurveOf<Vector4>& curve);

} // namespace client
