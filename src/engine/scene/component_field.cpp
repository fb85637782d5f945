/*
 * Turns the text of a template into the value of a plain member. ReadMember picks the overload by
 * the member's type, sends enumerations to ReadChoice and narrows integers itself. Vectors,
 * rotations and numeric colours share ReadFloats, which splits the text, while its callers decide
 * how many numbers they accept. A wrong count or an unknown word ends in a FormatError, thrown
 * before the member is written.
 */
#include "engine/scene/component_field.h"

#include "core/text.h"

#include <charconv>

namespace client {

namespace {

[[noreturn]] void ThrowNo(const char* what, std::string_view text) {
    throw FormatError("\"" + std::string(text) + "\" is no " + what);
}

// The numbers of a text, between blanks or commas.
template <size_t N>
size_t ReadFloats(std::string_view text, float (&values)[N]) {
    // Slots past the returned count keep what the caller put there. Separators may repeat: "1,, 2"
    // gives two numbers.
    size_t count = 0;
    for (;;) {
        size_t start = text.find_first_not_of(" ,");
        if (start == std::string_view::npos)
            return count;
        text.remove_prefix(start);
        std::string_view number = text.substr(0, text.find_first_of(" ,"));
        // Checked before the write, so a fourth number for a Vector3 throws instead of running
        // past the array.
        if (count == N)
            throw FormatError("more than " + std::to_string(N) + " numbers");
        values[count++] = Text::ToFloat(number);
        text.remove_prefix(number.size());
    }
}

template <size_t N>
void ReadExactly(std::string_view text, float (&values)[N]) {
    if (ReadFloats(text, values) != N)
        throw FormatError("\"" + std::string(text) + "\" should be " + std::to_string(N) + " numbers");
}

} // namespace

namespace detail {

void ReadField(std::string_view text, bool& value) {
    if (text != "true" && text != "false")
        ThrowNo("\"true\" or \"false\"", text);
    value = text == "true";
}
// ReadMember sends integers other than uint64_t through here and checks the range afterwards: 300
// for a uint8_t is read, then ends in ThrowTooLarge.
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

// Within quotes, which keep blanks around the text, "\n" and "\"" stand for a line end and a quote.
void ReadField(std::string_view text, std::string& value) {
    // A lone quote both starts and ends with one; the length test keeps it as plain text.
    if (text.size() < 2 || !text.starts_with('"') || !text.ends_with('"')) {
        value = text;
        return;
    }
    value.clear();
    for (size_t i = 1; i + 1 < text.size(); ++i) {
        // A backslash right before the closing quote stays as it is: in "a\" the size is 4 and i
        // is 2, so i + 2 < 4 fails. An escaped character other than n stands for itself, so two
        // backslashes give one.
        if (text[i] == '\\' && i + 2 < text.size())
            value += text[++i] == 'n' ? '\n' : text[i];
        else
            value += text[i];
    }
}

void ReadField(std::string_view text, Vector2& value) {
    float v[2];
    ReadExactly(text, v);
    value = {v[0], v[1]};
}
void ReadField(std::string_view text, Vector3& value) {
    float v[3];
    size_t count = ReadFloats(text, v);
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
    ReadExactly(text, v);
    value = Quaternion::FromEuler({v[0], v[1], v[2]});
}

void ReadField(std::string_view text, Color& value) {
    // Six digits or three numbers leave the last slot alone, so alpha stays 1.
    float v[4] = {0, 0, 0, 1};
    if (text.starts_with('#')) {
        std::string_view digits = text.substr(1);
        if (digits.size() != 6 && digits.size() != 8)
            ThrowNo("colour", text);
        for (size_t i = 0; i < digits.size() / 2; ++i) {
            const char* pair = digits.data() + i * 2;
            uint8_t part = 0;
            // Parsing must reach the end of the pair, or "1g" would pass as 1. A good "80" is 128
            // and becomes 128 / 255, about 0.502.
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
    // Gathers the names passed over, which only the error needs.
    std::string all;
    for (const EnumMember& choice : choices) {
        if (choice.name == text)
            return choice.value;
        all += (all.empty() ? "" : ", ") + std::string(choice.name);
    }
    throw FormatError("\"" + std::string(text) + "\" is none of " + all);
}

void ThrowTooLarge(std::string_view text) {
    throw FormatError("\"" + std::string(text) + "\" is out of range");
}

} // namespace detail

} // namespace client
