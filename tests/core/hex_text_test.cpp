/*
 * Checks the MD5 digest, the hex dump and the reading of hex colours and numbers. The digest is
 * fed both from a stream and in pieces, and both ways must agree. Input that can't be read gives a
 * fixed answer, an empty text, white or 0, and no exception.
 */
#include "core/hex_text.h"
#include "core/log_util.h"
#include "core/md5_crypto_service_provider.h"

#include <gtest/gtest.h>

#include <sstream>

namespace client {
namespace {

std::string Md5(const std::string& text) {
    std::istringstream stream(text);
    return MD5CryptoServiceProvider::ComputeHash(stream);
}

TEST(MD5CryptoServiceProvider, ComputesTheStandardDigest) {
    EXPECT_EQ(Md5(""), "D41D8CD98F00B204E9800998ECF8427E");
    EXPECT_EQ(Md5("abc"), "900150983CD24FB0D6963F7D28E17F72");
    // Either side of the length at which the padding needs a block of its own.
    EXPECT_EQ(Md5(std::string(55, 'a')), "EF1772B6DFF9A122358552954AD0DF65");
    // Padding takes at least nine bytes, one marker and eight for the length: 55 + 9 fills a block
    // of 64 exactly, 56 + 9 needs a second.
    EXPECT_EQ(Md5(std::string(56, 'a')), "3B0C8AC703F828B04C6C197006D17218");
    EXPECT_EQ(Md5(std::string(1000000, 'a')), "7707D6AE4E027C70EEA2A935C2296F21");
}

TEST(MD5CryptoServiceProvider, PiecesOfAnyLengthGiveTheSameDigest) {
    std::string text(300, 'x');
    // Lengths around 64 leave a block one byte short, full or one byte over between calls.
    for (size_t piece : {1, 7, 63, 64, 65, 200}) {
        MD5CryptoServiceProvider provider;
        for (size_t at = 0; at < text.size(); at += piece)
            provider.Add(text.data() + at, std::min(piece, text.size() - at));
        EXPECT_EQ(provider.CaculateMD5Value().ToString(), Md5(text)) << piece;
    }
}

TEST(HexText, DumpsBytesSixteenToALine) {
    std::vector<uint8_t> bytes{10, 255};
    // A space follows each byte, the last one too; after the sixteenth a line break takes its
    // place if more follow.
    EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, 0), "0A FF ");
    EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, 1, 1), "FF ");
    bytes.assign(17, 0);
    EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, 0), "00 00 00 00 00 00 00 00 00 00 00 00 00 00 00 00\n00 ");
    // With 17 bytes, 10 + 8 runs past the end, and 1 + INT32_MAX would overflow if the two were
    // simply added.
    for (auto [start, count] : {std::pair(17, 0), {-1, 2}, {0, 0}, {10, 8}, {1, INT32_MAX}})
        EXPECT_EQ(Ombrevin::Helper::BinToHex(bytes, start, count), "") << start;
}

TEST(HexText, ReadsColours) {
    const Color white{1, 1, 1, 1};
    EXPECT_EQ(GetColorForHex("FF0000"), (Color{1, 0, 0, 1}));
    EXPECT_EQ(GetColorForHex("00ff0080"), (Color{0, 1, 0, 128 / 255.0f}));
    // A seventh character alone is no alpha, so it is ignored.
    EXPECT_EQ(GetColorForHex("0000FFz"), (Color{0, 0, 1, 1}));
    // "-10000" and "0x0000" have the right length, but a sign or prefix is not a digit here.
    for (const char* bad : {"", "FF000", "#FF0000", "GG0000", "-10000", "0x0000"})
        EXPECT_EQ(GetColorForHex(bad), white) << bad;
}

TEST(HexText, ReadsNumbers) {
    EXPECT_EQ(GetIntForHex("1A"), 26);
    EXPECT_EQ(GetIntForHex("0x1a"), 26);
    // Eight digits fill all 32 bits and wrap to a negative number; a ninth is refused.
    EXPECT_EQ(GetIntForHex("FFFFFFFF"), -1);
    for (const char* bad : {"", "XYZ", "1FFFFFFFF", "-1", " 1"})
        EXPECT_EQ(GetIntForHex(bad), 0) << bad;
}

} // namespace
} // namespace client
