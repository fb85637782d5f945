/*
 * Checks MD5 digests, given as upper-case hexadecimal, both for whole streams and for data added
 * in pieces.
 */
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
    // With 55 bytes, the marker byte and the eight-byte length just fill a block of 64; with 56
    // they no longer fit.
    EXPECT_EQ(Md5(std::string(56, 'a')), "3B0C8AC703F828B04C6C197006D17218");
    EXPECT_EQ(Md5(std::string(1000000, 'a')), "7707D6AE4E027C70EEA2A935C2296F21");
}

TEST(MD5CryptoServiceProvider, PiecesOfAnyLengthGiveTheSameDigest) {
    std::string text(300, 'x');
    // The sizes lie below, at and above the block of 64, so that pieces end inside blocks and run
    // across them.
    for (size_t piece : {1, 7, 63, 64, 65, 200}) {
        MD5CryptoServiceProvider provider;
        for (size_t at = 0; at < text.size(); at += piece)
            provider.Add(text.data() + at, std::min(piece, text.size() - at));
        EXPECT_EQ(provider.CaculateMD5Value().ToString(), Md5(text)) << piece;
    }
}

} // namespace
} // namespace client
