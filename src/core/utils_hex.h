#pragma once

#include "core/math/float_types.h"

#include <cstddef>
#include <cstdint>
#include <span>
#include <string>
#include <string_view>

namespace client::Utils {

// "RRGGBB" or "RRGGBBAA"; longer texts are cut. White for a shorter text and for one that is not hexadecimal.
Color GetColorForHex(std::string_view hex);
// Up to eight digits, "0x" before them allowed; eight can give a negative number. 0, and an error in the log,
// for anything else.
int32_t GetIntForHex(std::string_view hex);

} // namespace client::Utils

namespace client::Ombrevin {

// Shows bytes as "0A FF ", with a line end in place of every 16th blank. Empty when the range is empty or
// leaves the bytes.
class Helper {
public:
    static std::string BinToHex(std::span<const uint8_t> bytes, int32_t start, int32_t count);
    static std::string BinToHex(std::span<const uint8_t> bytes, int32_t start);
};

} // namespace client::Ombrevin
