/*
 * Checks the conversions between bytes, colours or integers and hexadecimal text. Input that can't
 * be read never throws here: a bad range gives an empty text, a bad colour white and a bad number
 * 0.
 */
#include "core/utils_hex.h"

#include <gtest/gtest.h>

namespace client {
namespace {

TEST(UtilsHex, DumpsBytesSixteenToALine) {
    std::vector<uint8_t> bytes{10, 255};
    EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, 0), "0A FF ");
    EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, 1, 1), "FF ");
    bytes.assign(17, 0);
    EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, 0), "00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00\n00 ");
    // A range must lie wholly inside the 17 bytes: 10 + 8 is 18, one too many, and 1 + INT32_MAX
    // doesn't even fit in 32 bits.
    for (auto [start, count] : {std::pair(17, 0), {-1, 2}, {0, 0}, {10, 8}, {1, INT32_MAX}})
        EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, start, count), "") << start;
}

TEST(UtilsHex, ReadsColours) {
    const Color white{1, 1, 1, 1};
    EXPECT_EQ(Utils::GetColorForHex("FF0000"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(Utils::GetColorForHex("00ff0080"), (Color{0, 1, 0, 128 / 255.0f}));
    EXPECT_EQ(Utils::GetColorForHex("0000FFz"), (Color{0, 0, 1, 1}));
    for (const char* bad : {"", "FF000", "#FF0000", "GG0000", "-10000", "0x0000"})
        EXPECT_EQ(Utils::GetColorForHex(bad), white) << bad;
}

TEST(UtilsHex, ReadsNumbers) {
    EXPECT_EQ(Utils::GetIntForHex("1A"), 26);
    EXPECT_EQ(Utils::GetIntForHex("0x1a"), 26);
    // All 32 bits set read as -1, while the nine digits below need 33 bits and give 0.
    EXPECT_EQ(Utils::GetIntForHex("FFFFFFFF"), -1);
    for (const char* bad : {"", "XYZ", "1FFFFFFFF", "-1", " 1"})
        EXPECT_EQ(Utils::GetIntForHex(bad), 0) << bad;
}

} // namespace
} // namespace client
