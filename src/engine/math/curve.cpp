/*
 * Builds curves from keys or from text and sets the slopes from which At draws the line between
 * two keys. Parse finds the way and the keys, the constructor checks the times and works out
 * slopes, and ReadField supplies the number of floats in a value.
 */
#include "engine/math/curve.h"

#include "core/errors.h"
#include "core/text.h"

namespace client {

namespace {

template <typename V>
constexpr size_t WIDTH = sizeof(V) / sizeof(float);

// Treats a value as a row of floats, so V may consist of nothing but floats.
template <typename V>
float* Numbers(V& value) {
    return reinterpret_cast<float*>(&value);
}

template <typename V>
V ReadValue(std::string_view text, int32_t width) {
    V value{};
    int32_t count = 0;
    for (std::string_view word : Text::Split(text, ' ')) {
        if (word.empty())
            continue;
        // Checked before the write, which keeps it inside the value as long as width is at most
        // WIDTH<V>. Doubled blanks give empty words and don't count.
        if (count == width)
            throw FormatError("\"" + std::string(text) + "\" should be " + std::to_string(width) +
                              " numbers");
        Numbers(value)[count++] = Text::ToFloat(word);
    }
    if (count != width)
        throw FormatError("\"" + std::string(text) + "\" should be " + std::to_string(width) + " numbers");
    return value;
}

// Between its neighbours, but level where the value turns.
template <typename V>
void SmoothSlopes(std::vector<typename CurveOf<V>::Key>& keys) {
    // The first and the last key keep the slopes they came with, which are 0 from Parse.
    for (size_t i = 1; i + 1 < keys.size(); ++i) {
        auto &before = keys[i - 1], &key = keys[i], &after = keys[i + 1];
        for (size_t n = 0; n < WIDTH<V>; ++n) {
            float rise = Numbers(key.value)[n] - Numbers(before.value)[n];
            float next = Numbers(after.value)[n] - Numbers(key.value)[n];
            // Values 0, 1, 4 at times 0, 1, 2 rise by 1 and 3, so the middle slope is 4 / 2 = 2.
            // For 1, 2, 0 the product is negative and the slope 0.
            float slope = rise * next > 0 ? (rise + next) / (after.time - before.time) : 0;
            Numbers(key.slopeBefore)[n] = Numbers(key.slopeAfter)[n] = slope;
        }
    }
}

} // namespace

template <typename V>
CurveOf<V>::CurveOf(std::vector<Key> keys, Way way) : m_Keys(std::move(keys)), m_IsStep(way == Way::STEP) {
    for (size_t i = 1; i < m_Keys.size(); ++i) {
        // Written as a negation so that a NaN fails, too. Equal times would make the divisions
        // here and in At divide by 0.
        if (!(m_Keys[i].time > m_Keys[i - 1].time))
            throw FormatError("a curve's times must grow");
        // With the same slope at both ends At's cubic becomes a straight line: from 2 at 0.5 to 0
        // at 1 it is -4.
        if (way == Way::LINEAR)
            m_Keys[i].slopeBefore = m_Keys[i - 1].slopeAfter =
                (m_Keys[i].value - m_Keys[i - 1].value) * (1 / (m_Keys[i].time - m_Keys[i - 1].time));
    }
    if (way == Way::SMOOTH)
        SmoothSlopes<V>(m_Keys);
}

template <typename V>
CurveOf<V> CurveOf<V>::Parse(std::string_view text, int32_t width) {
    text = Text::Trim(text);
    Way way = Way::SMOOTH;
    for (auto [word, meant] : {std::pair("linear ", Way::LINEAR), std::pair("step ", Way::STEP)}) {
        if (text.starts_with(word)) {
            way = meant;
            text.remove_prefix(std::string_view(word).size());
        }
    }
    if (text.find(':') == text.npos)
        return CurveOf(ReadValue<V>(text, width));
    std::vector<Key> keys;
    for (std::string_view part : Text::Split(text, ',')) {
        size_t colon = part.find(':');
        if (colon == part.npos)
            throw FormatError("\"" + std::string(part) + "\" should be a time, \":\" and a value");
        keys.push_back({Text::ToFloat(part.substr(0, colon)), ReadValue<V>(part.substr(colon + 1), width)});
    }
    return CurveOf(std::move(keys), way);
}

// The member templates are defined only in this source, so another V needs its own line here to
// link.
template class CurveOf<float>;
template class CurveOf<Vector4>;

void ReadField(std::string_view text, Curve& curve) {
    curve = Curve::Parse(text, 1);
}
void ReadField(std::string_view text, CurveOf<Vector4>& curve) {
    curve = CurveOf<Vector4>::Parse(text, 4);
}

} // namespace client
