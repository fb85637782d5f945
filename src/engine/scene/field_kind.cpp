/*
 * Parses texts into field values and writes the values back as text, with overloads of ReadField
 * and WriteField for the types and ReadChoice and WriteChoice for enums. Vectors, rotations and
 * plain colours are split into numbers by ReadFloats, and floats are written by Shortest, so that
 * a number survives the way out and back. The checks made here end in a FormatError. Apart from
 * the AssetSource pointer, nothing is kept between calls.
 */
#include "engine/scene/field_kind.h"

#include "core/text.h"

#include <charconv>

namespace client {

namespace {

// Not owned: Set only stores the pointer and nothing here deletes it. Get gives null until the
// first Set.
AssetSource* s_Source = nullptr;

[[noreturn]] void ThrowNo(const char* what, std::string_view text) {
    throw FormatError("\"" + std::string(text) + "\" is no " + what);
}

// The numbers of a text, between blanks or commas.
template <size_t N>
size_t ReadFloats(std::string_view text, float (&values)[N]) {
    // Takes one number off the front per turn. "1, 2" gives "1", leaves ", 2", skips the comma and
    // the blank together and gives "2", so the count is 2. Empty text gives 0. Values past the
    // count stay as the caller left them, which the colour reader relies on.
    size_t count = 0;
    for (;;) {
        size_t start = text.find_first_not_of(" ,");
        if (start == std::string_view::npos)
            return count;
        text.remove_prefix(start);
        std::string_view number = text.substr(0, text.find_first_of(" ,"));
        // Checked before the write, so a number too many throws instead of landing behind the
        // array.
        if (count == N)
            throw FormatError("more than " + std::to_string(N) + " numbers");
        values[count++] = Text::ToFloat(number);
        text.remove_prefix(number.size());
    }
}

template <size_t N>
void ReadExactly(std::string_view text, float (&values)[N]) {
    // Only too few numbers get here, since ReadFloats throws by itself on too many.
    if (ReadFloats(text, values) != N)
        throw FormatError("\"" + std::string(text) + "\" should be " + std::to_string(N) + " numbers");
}

// The shortest text that reads back as the same number.
std::string Shortest(float value) {
    char buffer[32];
    // to_chars writes no closing zero, so the string has to end at the pointer it returns.
    return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}

template <typename... T>
std::string Joined(float first, T... others) {
    // Each further number brings its own blank in front: 1, 2.5 and 3 become "1 2.5 3", which
    // ReadFloats can split again.
    return (Shortest(first) + ... + (" " + Shortest(others)));
}

} // namespace

void AssetSource::Set(AssetSource* source) {
    s_Source = source;
}
AssetSource* AssetSource::Get() {
    return s_Source;
}

namespace detail {

void ReadField(std::string_view text, bool& value) {
    // Only these two exact spellings count. The value is left alone when the text is neither.
    if (text != "true" && text != "false")
        ThrowNo("\"true\" or \"false\"", text);
    value = text == "true";
}
void ReadField(std::string_view text, int64_t& value) {
    value = Text::ToInt64(text);
}
void ReadField(std::string_view text, uint64_t& value) {
    value = Text::ToUInt64(text);
}
void ReadField(std::string_view text, float& value) {
    value = Text::ToFloat(text);
}
void ReadField(std::string_view text, double& value) {
    value = Text::ToDouble(text);
}
void ReadField(std::string_view text, std::string& value) {
    value = text;
}

void ReadField(std::string_view text, Vector2& value) {
    float v[2];
    ReadExactly(text, v);
    value = {v[0], v[1]};
}
void ReadField(std::string_view text, Vector3& value) {
    float v[3];
    size_t count = ReadFloats(text, v);
    // A single number stands for all three axes, so "2" reads as 2, 2, 2. None or two are refused
    // below, and four already fail in ReadFloats.
    if (count == 1)
        v[1] = v[2] = v[0];
    else if (count != 3)
        throw FormatError("\"" + std::string(text) + "\" should be one or three numbers");
    value = {v[0], v[1], v[2]};
}
void ReadField(std::string_view text, Vector4& value) {
    float v[4];
    ReadExactly(text, v);
    value = {v[0], v[1], v[2], v[3]};
}
void ReadField(std::string_view text, Quaternion& value) {
    float v[3];
    // Rotations are kept in text as three Euler angles, not as the four parts of the quaternion.
    ReadExactly(text, v);
    value = Quaternion::FromEuler({v[0], v[1], v[2]});
}

void ReadField(std::string_view text, Color& value) {
    // Alpha starts at 1, so it stays opaque when the text has only three numbers or six hex
    // digits.
    float v[4] = {0, 0, 0, 1};
    if (text.starts_with('#')) {
        std::string_view digits = text.substr(1);
        if (digits.size() != 6 && digits.size() != 8)
            ThrowNo("colour", text);
        // Two hex digits make one channel: "#ff8000" gives 255, 128 and 0, which become 1, about
        // 0.502 and 0.
        for (size_t i = 0; i < digits.size() / 2; ++i) {
            const char* pair = digits.data() + i * 2;
            uint8_t part = 0;
            // Parsing must use up both digits. A pair such as "0g" stops after the first one and
            // is refused.
            if (std::from_chars(pair, pair + 2, part, 16).ptr != pair + 2)
                ThrowNo("colour", text);
            v[i] = static_cast<float>(part) / 255;
        }
    } else if (ReadFloats(text, v) < 3) {
        ThrowNo("colour", text);
    }
    value = {v[0], v[1], v[2], v[3]};
}

int32_t ReadChoice(std::string_view text, std::span<const EnumMember> choices) {
    std::string all;
    for (const EnumMember& choice : choices) {
        if (choice.name == text)
            return choice.value;
        // The names passed over are gathered for the error message, which so lists every choice
        // once none has matched.
        all += (all.empty() ? "" : ", ") + std::string(choice.name);
    }
    throw FormatError("\"" + std::string(text) + "\" is none of " + all);
}

std::string WriteField(bool value) {
    return value ? "true" : "false";
}
std::string WriteField(int64_t value) {
    return std::to_string(value);
}
std::string WriteField(uint64_t value) {
    return std::to_string(value);
}
std::string WriteField(float value) {
    return Shortest(value);
}
std::string WriteField(double value) {
    char buffer[32];
    return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, value).ptr);
}
std::string WriteField(const std::string& value) {
    return value;
}
std::string WriteField(const Vector2& value) {
    return Joined(value.x, value.y);
}
std::string WriteField(const Vector3& value) {
    return Joined(value.x, value.y, value.z);
}
std::string WriteField(const Vector4& value) {
    return Joined(value.x, value.y, value.z, value.w);
}
std::string WriteField(const Quaternion& value) {
    // Goes through the Vector3 overload, so the text holds the three angles that ReadField expects
    // for a rotation.
    return WriteField(value.ToEuler());
}
std::string WriteField(const Color& value) {
    // Written as four plain numbers with the alpha included, even if the colour was read from the
    // "#" form.
    return Joined(value.r, value.g, value.b, value.a);
}

std::string WriteChoice(int32_t value, std::span<const EnumMember> choices) {
    for (const EnumMember& choice : choices) {
        // When two names share a value, the first in the list is written.
        if (choice.value == value)
            return std::string(choice.name);
    }
    // A value without a name is written as its number rather than refused.
    return std::to_string(value);
}

void ThrowTooLarge(std::string_view text) {
    throw FormatError("\"" + std::string(text) + "\" is out of range");
}

} // namespace detail

} // namespace client
