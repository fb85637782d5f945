/*
 * Measures, cuts, converts, parses and formats UTF-8 text, with no state kept between calls. What
 * counts or converts characters steps through the text with one decoder, which moves on even over
 * malformed bytes. Number parsing tries a quick path for short plain digits first and leaves white
 * space, signs, long numbers and errors to a slower one built on from_chars. Formatting goes from
 * the braces to the argument, then to its format, and rounds on decimal text. It uses the parsers
 * too, for indexes, widths and digit counts, so their exceptions also come out of formatting.
 */
#include "core/text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <limits>
#include <utility>

namespace client::Text {

namespace {

// Next gives this for a malformed byte and for a real U+FFFD alike; only how far the position
// moved tells them apart.
constexpr char32_t REPLACEMENT = 0xFFFD;

// Reads one character and moves on; a malformed byte reads as U+FFFD and counts as one character.
char32_t Next(std::string_view text, size_t& at) {
    // Past the end reads as 0, which is no continuation byte, so a character cut off by the end
    // fails the check in the loop below.
    auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    unsigned first = byte(at++);
    if (first < 0x80)
        return first;
    // 0x80 to 0xC1 and 0xF5 upwards can't begin a character: they are continuation bytes, or would
    // lead to overlong forms or numbers beyond U+10FFFF.
    size_t more = first >= 0xF0 && first < 0xF5   ? 3
                  : first >= 0xE0 && first < 0xF0 ? 2
                  : first >= 0xC2 && first < 0xE0 ? 1
                                                  : 0;
    if (more == 0)
        return REPLACEMENT;
    // Keeps the lead byte's own bits: five, four or three for one, two or three more bytes. C3 A9
    // gives 3, then 3 << 6 | 0x29 = U+00E9.
    char32_t character = first & (0x3F >> more);
    for (size_t i = 0; i < more; ++i) {
        if ((byte(at + i) & 0xC0) != 0x80)
            return REPLACEMENT;
        character = character << 6 | (byte(at + i) & 0x3F);
    }
    constexpr char32_t SMALLEST[] = {0, 0x80, 0x800, 0x10000};
    // Refuses overlong forms, surrogates and what lies beyond Unicode. E0 80 80 would decode to 0,
    // below 0x800, and so reads as three malformed bytes.
    if (character < SMALLEST[more] || character > 0x10FFFF || (character >= 0xD800 && character < 0xE000))
        return REPLACEMENT;
    // Only a valid character takes its further bytes along. After a failure the position stands
    // one byte on, so loops over a text go forward and pick up again at the next good character.
    at += more;
    return character;
}

// Writes whatever number it is given, so callers must keep surrogates out, as FromUtf16 does.
void Append(std::string& text, char32_t character) {
    if (character < 0x80) {
        text += static_cast<char>(character);
        return;
    }
    int more = character < 0x800 ? 1 : character < 0x10000 ? 2 : 3;
    constexpr unsigned char LEAD[] = {0, 0xC0, 0xE0, 0xF0};
    // The lead byte takes the highest bits and the loop adds six at a time: U+20AC becomes E2, 82,
    // AC.
    text += static_cast<char>(LEAD[more] | character >> (6 * more));
    while (more-- > 0)
        text += static_cast<char>(0x80 | (character >> (6 * more) & 0x3F));
}

size_t Units(char32_t character) {
    return character < 0x10000 ? 1 : 2;
}

// Reads one to eight digits and nothing else. Nearly all numbers of the game's data are made of such, and
// their lengths can't be guessed, so all digits are taken at once.
[[gnu::always_inline]] inline bool ReadDigits(std::string_view digits, int32_t& value) {
    const size_t count = digits.size();
    // An empty text wraps round to a huge count, so this one test refuses it along with more than
    // eight digits, and keeps the shifts below under 64.
    if (count - 1 > 7)
        return false;
    uint64_t bytes; // the last digit in the highest byte, zeros below the first
    // Two reads of four bytes cover four to eight digits. Where they overlap they hold the same
    // digits in the same places, so the OR changes nothing: "12345" is read as "1234" and "2345".
    // This relies on a little-endian machine.
    if (count >= 4) {
        uint32_t first, last;
        std::memcpy(&first, digits.data(), 4);
        std::memcpy(&last, digits.data() + count - 4, 4);
        bytes = uint64_t(last) << 32 | uint64_t(first) << (64 - 8 * count);
    } else {
        auto at = [&](size_t i) { return uint64_t(uint8_t(digits[i])) << (64 - 8 * (count - i)); };
        // First, middle and last cover one to three digits; with fewer than three, some are the
        // same digit read again.
        bytes = at(0) | at(count / 2) | at(count - 1);
    }
    constexpr uint64_t EACH = 0x0101010101010101;
    // Takes '0' only from the bytes in use. The unused ones stay 0 and count as leading zeros.
    bytes -= EACH * '0' << (64 - 8 * count);
    // A byte from 0 to 9 stays below 0x80 when 118 is added, while 10 reaches it. Characters below
    // '0' have wrapped round and carry the top bit already.
    if (((bytes + EACH * (0x80 - 10)) | bytes) & EACH << 7)
        return false;
    // Each step joins neighbours and the next mask drops the sums in between: "12345678" becomes
    // 12, 34, 56, 78, then 1234 and 5678, then 12345678.
    bytes = bytes * (10 << 8 | 1) >> 8; // two digits, four, eight
    bytes = (bytes & 0x00FF00FF00FF00FF) * (100 << 16 | 1) >> 16;
    value = static_cast<int32_t>((bytes & 0x0000FFFF0000FFFF) * (uint64_t(10000) << 32 | 1) >> 32);
    return true;
}

template <typename T>
T ParseInteger(std::string_view text) {
    int32_t plain;
    bool hasMinus = text.starts_with('-');
    // What doesn't fit T goes on to the slower path, which throws the right error: "70000" as
    // int16_t ends in OverflowError there.
    if (ReadDigits(text.substr(hasMinus), plain) && std::in_range<T>(hasMinus ? -plain : plain))
        return static_cast<T>(hasMinus ? -plain : plain);

    std::string_view number = Trim(text);
    // "+-5" keeps its plus, so that from_chars refuses it instead of reading -5.
    if (number.starts_with('+') && !number.starts_with("+-"))
        number.remove_prefix(1);
    // An unsigned type takes "-0" but holds no other negative number.
    bool isNegative = std::is_unsigned_v<T> && number.starts_with('-');
    if (isNegative)
        number.remove_prefix(1);
    T value{};
    auto [end, error] = std::from_chars(number.data(), number.data() + number.size(), value);
    // Comes before the range check: from_chars moves past all digits even when they overflow, so
    // "99999999999x" is a format error and not an overflow.
    if (number.empty() || end != number.data() + number.size() || error == std::errc::invalid_argument)
        throw FormatError("\"" + std::string(text) + "\" is not a whole number");
    if (error == std::errc::result_out_of_range || (isNegative && value != 0))
        throw OverflowError("\"" + std::string(text) + "\" is too large or too small");
    return value;
}

template <typename T>
T ParseDecimal(std::string_view text) {
    // Up to seven digits and their power of ten are exact, so their quotient is the number nearest to the
    // text.
    constexpr T POWERS[] = {1, 10, 100, 1000, 10000, 100000, 1000000, 10000000};
    bool hasMinus = text.starts_with('-');
    // Without a point, find gives npos and the rest of the text is the whole part. "-12.5" parts
    // into "12" and "5".
    std::string_view whole = text.substr(hasMinus, text.find('.') - hasMinus);
    std::string_view decimals = text.substr(std::min(hasMinus + whole.size() + 1, text.size()));
    int32_t left, right = 0;
    // Seven digits at most keep the sum below 10,000,000, which float still holds exactly. "1.05"
    // gives left 1, right 5 and power 100, so 105 / 100; the length of the decimals keeps their
    // leading zero.
    if (whole.size() + decimals.size() < 8 && ReadDigits(whole, left) &&
        (decimals.empty() || ReadDigits(decimals, right))) {
        T power = POWERS[decimals.size()];
        T value = (static_cast<T>(left) * power + static_cast<T>(right)) / power;
        return hasMinus ? -value : value;
    }

    // A copy, as commas are taken out of it: "1,234.5" becomes "1234.5". A comma in first place
    // stays and makes the text fail.
    std::string number(Trim(text));
    // Commas may part the digits before the point.
    if (auto point = std::find(number.begin(), number.end(), '.'); point != number.begin())
        number.erase(std::remove(number.begin() + 1, point, ','), point);
    if (number.starts_with('+') && number.size() > 1 && number[1] != '-')
        number.erase(0, 1);
    T value{};
    const char* last = number.data() + number.size();
    auto [end, error] = std::from_chars(number.data(), last, value);
    bool isPlain = number.find_first_not_of("0123456789+-.eE") == number.npos; // no "inf", "nan"
    if (number.empty() || !isPlain || end != last || error == std::errc::invalid_argument)
        throw FormatError("\"" + std::string(text) + "\" is not a number");
    if (error == std::errc::result_out_of_range) {
        // Too close to zero is zero; only too far from it is an error.
        size_t exponent = number.find_first_of("eE");
        // "1e-999" gives 0 and "1e999" throws. A character does follow the "e", since from_chars
        // took the whole text as a number.
        if (exponent == number.npos || number[exponent + 1] != '-')
            throw OverflowError("\"" + std::string(text) + "\" is too large or too small");
        return 0;
    }
    return value;
}

// Trailing zeros are dropped, and large or tiny numbers get an exponent: 1e20 with 15 digits is
// "1E+20". Negative zero loses its sign.
std::string Significant(double value, int digits) {
    if (std::isnan(value))
        return "NaN";
    if (std::isinf(value))
        return value > 0 ? "Infinity" : "-Infinity";
    char buffer[40];
    char* end = std::to_chars(buffer, buffer + sizeof buffer, value, std::chars_format::general, digits).ptr;
    std::string text(buffer, end);
    size_t exponent = text.find('e');
    if (exponent != text.npos)
        text[exponent] = 'E';
    return text == "-0" ? "0" : text;
}

// Goes by the order of the enumerators: whatever stands from INT32 to UINT64 counts as an integer.
bool IsInteger(ValueKind kind) {
    return kind >= ValueKind::INT32 && kind <= ValueKind::UINT64;
}

double ToNumber(const Value& value) {
    switch (value.Kind()) {
    case ValueKind::INT32:
        return value.Get<int32_t>();
    case ValueKind::UINT32:
        return value.Get<uint32_t>();
    case ValueKind::INT64:
        // May round beyond 2^53. Fixed takes an integer's digits from its own text, so they aren't
        // lost there.
        return static_cast<double>(value.Get<int64_t>());
    case ValueKind::UINT64:
        return static_cast<double>(value.Get<uint64_t>());
    case ValueKind::FLOAT: {
        // By its shortest text, so that 2.675f rounds as the number that people wrote.
        const float number = value.Get<float>();
        return std::isfinite(number) ? ToDouble(FromFloat(number)) : number;
    }
    case ValueKind::DOUBLE:
        return value.Get<double>();
    default:
        throw FormatError("a number format was given for something else");
    }
}

std::string PadZeros(std::string digits, size_t width) {
    // The width counts digits without the sign: "-5" at width 3 becomes "-005".
    size_t sign = digits.starts_with('-') ? 1 : 0;
    if (digits.size() - sign < width)
        digits.insert(sign, width - (digits.size() - sign), '0');
    return digits;
}

// Halves go away from zero, which the decimal text of the number decides, not its binary form.
std::string Fixed(const Value& value, size_t decimals) {
    double number = ToNumber(value);
    if (!std::isfinite(number))
        return Significant(number, 15);
    if (IsInteger(value.Kind()))
        return value.ToText() + (decimals ? "." + std::string(decimals, '0') : "");
    // Shortest digits that read back as the same number, without exponent. Even the tiniest double
    // needs fewer than 350 characters.
    char buffer[400];
    char* end = std::to_chars(buffer, buffer + sizeof buffer, number, std::chars_format::fixed).ptr;
    std::string text(buffer, end);
    size_t point = std::min(text.find('.'), text.size());
    if (point == text.size())
        text += '.';
    // Makes sure that the digit after the last wanted one exists, since it decides the rounding.
    // 2.675 to two decimals looks at the 5, is cut to "2.67" and becomes "2.68".
    text.resize(std::max(text.size(), point + decimals + 2), '0');
    bool isUp = text[point + decimals + 1] >= '5';
    text.resize(point + decimals + (decimals ? 1 : 0));
    size_t i = text.size();
    // Carries leftwards over nines and the point, but stops at a minus. "9.995" to two decimals
    // runs through to "0.00" and gets its 1 in front below: "10.00".
    while (isUp && i > 0 && text[i - 1] != '-') {
        char& digit = text[--i];
        if (digit == '.')
            continue;
        isUp = digit == '9';
        digit = isUp ? '0' : static_cast<char>(digit + 1);
    }
    if (isUp)
        text.insert(i, "1");
    // What was rounded to nothing loses its minus: -0.001 to two decimals is "0.00".
    bool isZero = text.find_first_of("123456789") == text.npos;
    return isZero && text.starts_with('-') ? text.substr(1) : text;
}

std::string Grouped(std::string number) {
    size_t first = number.starts_with('-') ? 1 : 0;
    size_t end = std::min(number.find_first_not_of("0123456789", first), number.size());
    // From right to left, so that an inserted comma doesn't move the places still to come:
    // "1234567" becomes "1234,567", then "1,234,567". "NaN" and "Infinity" have no leading digits
    // and stay as they are.
    for (size_t i = end; i > first + 3;)
        number.insert(i -= 3, 1, ',');
    return number;
}

// Patterns such as "00.0" and "#.##".
std::string Patterned(const Value& value, std::string_view pattern) {
    size_t point = std::min(pattern.find('.'), pattern.size());
    std::string_view decimals = pattern.substr(std::min(point + 1, pattern.size()));
    std::string text = Fixed(value, decimals.size());
    // Only zeros under the closing run of '#' may go: 1.5 is "1.5" with "#.##" but "1.50" with
    // "0.00".
    for (size_t i = decimals.size(); i > 0 && decimals[i - 1] == '#' && text.ends_with('0'); --i)
        text.pop_back();
    if (text.ends_with('.'))
        text.pop_back();
    std::string_view whole = pattern.substr(0, point);
    // Digits are due from the first 0 of the pattern up to the point: "#00" asks for two, "##" for
    // none.
    size_t width = whole.size() - std::min(whole.find('0'), whole.size());
    size_t end = std::min(text.find('.'), text.size());
    std::string padded = PadZeros(text.substr(0, end), width);
    // With no digit due before the point, 0.5 in "#.##" shows as ".5", and zero as an empty text.
    if (width == 0 && (padded == "0" || padded == "-0"))
        padded.pop_back();
    return padded + text.substr(end);
}

std::string Formatted(const Value& value, std::string_view format) {
    if (format.empty() || value.IsNone())
        return value.ToText();
    if (format.find_first_not_of("0#.") == format.npos)
        return Patterned(value, format);
    // SIZE_MAX stands for no count given, so that each letter can choose its own default.
    size_t digits = format.size() > 1 ? static_cast<size_t>(ToInt32(format.substr(1))) : SIZE_MAX;
    if (digits != SIZE_MAX && digits > 99)
        throw FormatError("\"" + std::string(format) + "\" is not a format");
    switch (format[0]) {
    case 'D':
    case 'd':
        if (IsInteger(value.Kind()))
            return PadZeros(value.ToText(), digits == SIZE_MAX ? 0 : digits);
        break;
    case 'X':
    case 'x':
        if (IsInteger(value.Kind())) {
            // Negative numbers show their two's complement at their own width. Going through
            // uint32_t first keeps an int32_t of -1 at eight digits instead of sixteen.
            uint64_t bits = value.Is<uint64_t>()   ? value.Get<uint64_t>()
                            : value.Is<int64_t>()  ? static_cast<uint64_t>(value.Get<int64_t>())
                            : value.Is<uint32_t>() ? value.Get<uint32_t>()
                                                   : static_cast<uint32_t>(value.Get<int32_t>());
            char buffer[20];
            std::string text(buffer, std::to_chars(buffer, buffer + sizeof buffer, bits, 16).ptr);
            return PadZeros(format[0] == 'X' ? ToUpper(text) : text, digits == SIZE_MAX ? 0 : digits);
        }
        break;
    case 'F':
    case 'f':
        return Fixed(value, digits == SIZE_MAX ? 2 : digits);
    case 'N':
    case 'n':
        return Grouped(Fixed(value, digits == SIZE_MAX ? 2 : digits));
    }
    // Unknown letters end here, and so do D and X for anything but integers.
    throw FormatError("\"" + std::string(format) + "\" is no format for this argument");
}

// The text for what stands between two braces: index[,width][:format].
std::string TextBetweenBraces(std::string_view inside, Args args) {
    // The comma is sought only before the colon. "1,-6:F1" parts into index 1, width -6 and format
    // "F1".
    size_t colon = std::min(inside.find(':'), inside.size());
    std::string_view head = inside.substr(0, colon);
    size_t comma = std::min(head.find(','), head.size());
    int32_t index = ToInt32(head.substr(0, comma));
    int32_t width = comma < head.size() ? ToInt32(head.substr(comma + 1)) : 0;
    if (index < 0 || static_cast<size_t>(index) >= args.size())
        throw FormatError("there is no argument {" + std::string(inside) + "}");
    std::string text = Formatted(args[index], inside.substr(std::min(colon + 1, inside.size())));
    size_t length = Length(text);
    // Widened first, as the lowest int32_t has no positive counterpart. Widths of 1000 and more
    // are ignored, not refused.
    size_t wanted = static_cast<size_t>(std::abs(static_cast<int64_t>(width)));
    if (wanted > length && wanted < 1000)
        text.insert(width > 0 ? 0 : text.size(), wanted - length, ' ');
    return text;
}

} // namespace

// Equals the size of what ToUtf16 returns, without building it.
size_t Length(std::string_view text) {
    size_t length = 0;
    for (size_t at = 0; at < text.size();)
        length += Units(Next(text, at));
    return length;
}

std::string Cut(std::string_view text, size_t start, size_t length) {
    // Keeps start + length from wrapping round, which the default length would do for any start
    // but 0.
    size_t end = length > SIZE_MAX - start ? SIZE_MAX : start + length;
    std::string cut;
    size_t unit = 0;
    for (size_t at = 0; at < text.size() && unit < end;) {
        size_t from = at;
        size_t units = Units(Next(text, at));
        // A pair goes in only when both halves lie inside: with "a", a pair and "b", two units
        // from 0 on give just "a". The bytes are copied as they stand, malformed ones too.
        if (unit >= start && unit + units <= end)
            cut.append(text, from, at - from);
        unit += units;
    }
    return cut;
}

bool IsWellFormed(std::string_view text) {
    for (size_t at = 0; at < text.size();) {
        size_t from = at;
        if (Next(text, at) == REPLACEMENT && at == from + 1) // a real U+FFFD takes three bytes
            return false;
    }
    return true;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    for (size_t at = 0; at < text.size();) {
        char32_t character = Next(text, at);
        if (character < 0x10000) {
            units += static_cast<char16_t>(character);
        } else {
            // 0xD7C0 is 0xD800 less 0x10000 >> 10, so no separate subtraction is needed: U+1F600
            // gives D83D and DE00.
            units += static_cast<char16_t>(0xD7C0 + (character >> 10));
            units += static_cast<char16_t>(0xDC00 | (character & 0x3FF));
        }
    }
    return units;
}

std::string FromUtf16(std::u16string_view units) {
    std::string text;
    for (size_t i = 0; i < units.size(); ++i) {
        char32_t unit = units[i];
        bool isPair =
            unit >= 0xD800 && unit < 0xDC00 && i + 1 < units.size() && (units[i + 1] & 0xFC00) == 0xDC00;
        // The increment also takes the second half, so the loop doesn't see it again. A half
        // without its partner becomes U+FFFD, as UTF-8 has no form for it.
        if (isPair)
            Append(text, 0x10000 + ((unit & 0x3FF) << 10) + (units[++i] & 0x3FF));
        else
            Append(text, unit >= 0xD800 && unit < 0xE000 ? REPLACEMENT : unit);
    }
    return text;
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    std::ranges::transform(lower, lower.begin(), LowerLetter);
    return lower;
}

std::string ToUpper(std::string_view text) {
    std::string upper(text);
    for (char& c : upper)
        c = c >= 'a' && c <= 'z' ? static_cast<char>(c - 'a' + 'A') : c;
    return upper;
}

bool IsSameIgnoringCase(std::string_view a, std::string_view b) {
    return std::ranges::equal(a, b, {}, LowerLetter, LowerLetter);
}

std::string Isolate(std::string_view text) {
    // Hebrew, Arabic and their neighbours, and characters that only turn others round.
    constexpr std::pair<char32_t, char32_t> TURNED[] = {
        {0x0590, 0x08FF}, {0x200F, 0x200F}, {0x202A, 0x202E},   {0x2066, 0x2069},
        {0xFB1D, 0xFDFF}, {0xFE70, 0xFEFF}, {0x10800, 0x10FFF}, {0x1E800, 0x1EFFF}};
    constexpr std::string_view BEGIN = "\u2068", END = "\u2069";
    for (size_t i = 0; i < text.size();) {
        const char32_t c = Next(text, i);
        // One such character anywhere has the whole text enclosed. The marks themselves are in the
        // table and count in Length, so isolating twice marks twice.
        if (std::ranges::any_of(TURNED,
                                [c](const auto& range) { return c >= range.first && c <= range.second; }))
            return std::string(BEGIN).append(text).append(END);
    }
    return std::string(text);
}

std::string_view Trim(std::string_view text, std::string_view characters) {
    text.remove_prefix(std::min(text.find_first_not_of(characters), text.size()));
    // When nothing is left, npos + 1 is 0 and the result is empty. The result looks into the
    // caller's text, which must outlive it.
    return text.substr(0, text.find_last_not_of(characters) + 1);
}

std::vector<std::string_view> Split(std::string_view text, char separator) {
    std::vector<std::string_view> pieces;
    // Neighbouring separators give empty pieces: "a,,b" has three.
    for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
        pieces.push_back(text.substr(0, end));
    pieces.push_back(text);
    return pieces;
}

std::string FormatArgs(std::string_view format, Args args) {
    std::string text;
    for (size_t i = 0; i < format.size(); ++i) {
        char c = format[i];
        if (c != '{' && c != '}') {
            text += c;
        } else if (i + 1 < format.size() && format[i + 1] == c) {
            // Doubled braces are looked for first, so "{{0}}" gives "{0}" and reads no argument.
            text += c;
            ++i;
        } else {
            // A single closing brace has no partner by now, so it takes the same error as an
            // opening one that is never closed.
            size_t end = c == '{' ? format.find('}', i) : format.npos;
            if (end == format.npos)
                throw FormatError("a brace without its partner in \"" + std::string(format) + "\"");
            // The argument's text is added without being scanned, so braces in it stay as they
            // are.
            text += TextBetweenBraces(format.substr(i + 1, end - i - 1), args);
            i = end;
        }
    }
    return text;
}

int16_t ToInt16(std::string_view text) {
    return ParseInteger<int16_t>(text);
}
int32_t ToInt32(std::string_view text) {
    return ParseInteger<int32_t>(text);
}
int64_t ToInt64(std::string_view text) {
    return ParseInteger<int64_t>(text);
}
uint64_t ToUInt64(std::string_view text) {
    return ParseInteger<uint64_t>(text);
}
int32_t ToInt32Hex(std::string_view text) {
    std::string_view digits = text;
    if (digits.starts_with("0x") || digits.starts_with("0X"))
        digits.remove_prefix(2);
    // Unsigned, so that all 32 bits can be written: "FFFFFFFF" gives -1.
    uint32_t value = 0;
    auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (digits.empty() || end != digits.data() + digits.size())
        throw FormatError("\"" + std::string(text) + "\" is not a hexadecimal number");
    if (error == std::errc::result_out_of_range)
        throw OverflowError("\"" + std::string(text) + "\" is too large");
    return static_cast<int32_t>(value);
}
float ToFloat(std::string_view text) {
    return ParseDecimal<float>(text);
}
double ToDouble(std::string_view text) {
    return ParseDecimal<double>(text);
}
bool ToBool(std::string_view text) {
    std::string word = ToLower(Trim(text));
    if (word != "true" && word != "false")
        throw FormatError("\"" + std::string(text) + "\" is neither True nor False");
    return word == "true";
}
// ToNumber reads this text back, so the digits kept here also decide how floats round in formats.
std::string FromFloat(float value) {
    return Significant(value, 7);
}
std::string FromDouble(double value) {
    return Significant(value, 15);
}

} // namespace client::Text
