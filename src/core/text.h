#pragma once

#include "core/value.h"

#include <cstdint>
#include <string>
#include <string_view>

// Texts are UTF-8. Lengths and positions count 16-bit units, as the game's rules do: one for most characters,
// two for those beyond U+FFFF, which no cut takes apart.
namespace client::Text {

size_t Length(std::string_view text);
// At most `length` units from `start` on; both may lie past the end. Half a character is left out.
std::string Cut(std::string_view text, size_t start, size_t length = SIZE_MAX);
bool IsWellFormed(std::string_view text);      // whether it is UTF-8 throughout
std::u16string ToUtf16(std::string_view text); // malformed bytes become U+FFFD
std::string FromUtf16(std::u16string_view text);

// Letter cases are those of A to Z and leave all else alone, so that names compare alike in every language.
inline constexpr auto LowerLetter = [](char c) {
    return c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
};
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);
bool IsSameIgnoringCase(std::string_view a, std::string_view b);

// A text that runs from right to left, marked so that the sentence around it keeps its own order; others as
// they are.
std::string Isolate(std::string_view text);

// The text without the given characters at both ends.
std::string_view Trim(std::string_view text, std::string_view characters = " \t\r\n\v\f");
// The pieces between the separators: one more than there are separators, so an empty text has one. They look
// into the text.
std::vector<std::string_view> Split(std::string_view text, char separator);

// Replaces "{0}", "{1,3}" (at least three wide, right-aligned; negative is left-aligned) and "{2:D2}" by the
// arguments' texts; "{{" and "}}" stand for braces. Formats: D and X (padded integers), F and N (decimals, N
// with "," between thousands), and patterns of 0, # and "." as in "00.0". Throws FormatError for a malformed
// format and for an argument that is missing.
std::string FormatArgs(std::string_view format, Args args);

template <typename... T>
std::string Format(std::string_view format, const T&... args) {
    if constexpr (sizeof...(T) == 0) {
        return FormatArgs(format, {});
    } else {
        const Value values[] = {Value(args)...};
        return FormatArgs(format, values);
    }
}

// The whole text must be the number, but for white space around it; throw FormatError or OverflowError.
int16_t ToInt16(std::string_view text);
int32_t ToInt32(std::string_view text);
int64_t ToInt64(std::string_view text);
uint64_t ToUInt64(std::string_view text);
int32_t ToInt32Hex(std::string_view text); // up to eight digits, "0x" before them allowed, nothing else
float ToFloat(std::string_view text);
double ToDouble(std::string_view text);
bool ToBool(std::string_view text); // "True" or "False" in any letter case

std::string FromFloat(float value);   // 7 significant digits
std::string FromDouble(double value); // 15

} // namespace client::Text
