/*
 * Turns hexadecimal text into colors and integers, and bytes into hexadecimal text. The two
 * readers catch a failed parse, log it and return a default, so a malformed text costs the caller
 * a log line and not an exception.
 */
#include "core/utils_hex.h"

#include "core/log_util.h"
#include "core/text.h"

namespace client::Utils {

Color GetColorForHex(std::string_view hex) {
    // Lengths and cuts count UTF-16 units, so a character of several UTF-8 bytes isn't cut between
    // its bytes.
    std::u16string units = Text::ToUtf16(hex);
    if (units.size() < 6)
        return {1, 1, 1, 1};
    try {
        auto channel = [&](size_t at) {
            return static_cast<float>(Text::ToInt32Hex(Text::FromUtf16(units.substr(at, 2)))) / 255.0f;
        };
        // "FF8000" gives 1, 128/255 and 0 with an alpha of 1. A lone seventh digit is ignored,
        // since alpha needs two.
        return {channel(0), channel(2), channel(4), units.size() >= 8 ? channel(6) : 1.0f};
    } catch (const FormatError& error) {
        LogUtil::DebugLog("HexToRGB fail: {0}", error.what());
        return {1, 1, 1, 1};
    }
}

int32_t GetIntForHex(std::string_view hex) {
    try {
        return Text::ToInt32Hex(hex);
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog("HexToInt {0} fail: {1}", hex, error.what());
        return 0;
    }
}

} // namespace client::Utils

namespace client::Ombrevin {

std::string Helper::BinToHex(std::span<const uint8_t> bytes, int32_t start, int32_t count) {
    // The sum is taken in 64 bits because two large int32_t could overflow.
    if (start < 0 || count < 1 || bytes.size() < static_cast<uint64_t>(start) + static_cast<uint64_t>(count))
        return "";
    constexpr char DIGITS[] = "0123456789ABCDEF";
    std::string text;
    text.reserve(static_cast<size_t>(count) * 3);
    for (int32_t i = 0; i < count; ++i) {
        uint8_t byte = bytes[static_cast<size_t>(start + i)];
        text += DIGITS[byte >> 4];
        text += DIGITS[byte & 15];
        text += (i + 1) % 16 == 0 ? '\n' : ' ';
    }
    return text;
}

std::string Helper::BinToHex(std::span<const uint8_t> bytes, int32_t start) {
    // A start at or past the end makes the count zero or negative, which the other overload
    // answers with an empty text.
    return BinToHex(bytes, start, static_cast<int32_t>(bytes.size()) - start);
}

} // namespace client::Ombrevin
