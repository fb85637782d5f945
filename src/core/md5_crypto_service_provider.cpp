/*
 * Computes MD5 over data that arrives in pieces of whatever size. Add passes each full block of 64
 * bytes to PerformTransformation, which updates the running digest, and keeps the remainder in
 * m_Rest. CaculateMD5Value pads that remainder and finishes on a copy, and ComputeHash drives both
 * from a stream and returns the digest as text.
 */
#include "core/md5_crypto_service_provider.h"

#include "core/text.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <istream>
#include <vector>

namespace client {

namespace {

// floor(2^32 * |sin(i + 1)|), as RFC 1321 lists them.
constexpr uint32_t T[64] = {
    0xd76aa478, 0xe8c7b756, 0x242070db, 0xc1bdceee, 0xf57c0faf, 0x4787c62a, 0xa8304613, 0xfd469501,
    0x698098d8, 0x8b44f7af, 0xffff5bb1, 0x895cd7be, 0x6b901122, 0xfd987193, 0xa679438e, 0x49b40821,
    0xf61e2562, 0xc040b340, 0x265e5a51, 0xe9b6c7aa, 0xd62f105d, 0x02441453, 0xd8a1e681, 0xe7d3fbc8,
    0x21e1cde6, 0xc33707d6, 0xf4d50d87, 0x455a14ed, 0xa9e3e905, 0xfcefa3f8, 0x676f02d9, 0x8d2a4c8a,
    0xfffa3942, 0x8771f681, 0x6d9d6122, 0xfde5380c, 0xa4beea44, 0x4bdecfa9, 0xf6bb4b60, 0xbebfbc70,
    0x289b7ec6, 0xeaa127fa, 0xd4ef3085, 0x04881d05, 0xd9d4d039, 0xe6db99e5, 0x1fa27cf8, 0xc4ac5665,
    0xf4292244, 0x432aff97, 0xab9423a7, 0xfc93a039, 0x655b59c3, 0x8f0ccc92, 0xffeff47d, 0x85845dd1,
    0x6fa87e4f, 0xfe2ce6e0, 0xa3014314, 0x4e0811a1, 0xf7537e82, 0xbd3af235, 0x2ad7d2bb, 0xeb86d391};

// Reads the lowest byte first: 01 02 03 04 gives 0x04030201. The last byte is widened to unsigned
// before its shift, as it may reach the sign bit of an int.
uint32_t Word(const uint8_t* bytes) {
    return bytes[0] | bytes[1] << 8 | bytes[2] << 16 | static_cast<uint32_t>(bytes[3]) << 24;
}

// One round of 16 steps; the four words change places after every step. Unrolled it takes a quarter of the
// instructions, which shows on phones: they read all files to see whether they are whole.
template <typename Mix>
void Round(uint32_t (&w)[4], const uint32_t* x, const uint32_t* t, int first, int stride,
           const int (&shifts)[4], Mix mix) {
#pragma GCC unroll 16
    // Indices move instead of the words: step 0 changes w[0], step 1 w[3], step 2 w[2]. After 16
    // steps the roles are back where they began, ready for the next round. The strides passed in
    // are odd, so each round uses every one of the 16 message words once.
    for (int i = 0; i < 16; ++i) {
        uint32_t& a = w[-i & 3];
        uint32_t b = w[(1 - i) & 3], c = w[(2 - i) & 3], d = w[(3 - i) & 3];
        a = b + std::rotl(a + mix(b, c, d) + x[(first + i * stride) & 15] + t[i], shifts[i & 3]);
    }
}

} // namespace

std::string MD5CryptoServiceProvider::Digest::ToString() const {
    // The digest's bytes run from the low end of each word, while X8 prints the high end first, so
    // 0x67452301 must be swapped to print as 01234567. The digits are upper case, which matters
    // when comparing text.
    auto swapped = [](uint32_t x) { return x << 24 | (x & 0xFF00) << 8 | (x >> 8 & 0xFF00) | x >> 24; };
    return Text::Format("{0:X8}{1:X8}{2:X8}{3:X8}", swapped(A), swapped(B), swapped(C), swapped(D));
}

void MD5CryptoServiceProvider::PerformTransformation(Digest& digest, const uint8_t* block) {
    uint32_t x[16];
    for (int i = 0; i < 16; ++i)
        x[i] = Word(block + 4 * i);
    // The rounds work on a copy, because the digest's old values are added to their result at the
    // end, wrapping in 32 bits.
    uint32_t w[4] = {digest.A, digest.B, digest.C, digest.D};
    using U = uint32_t;
    Round(w, x, T, 0, 1, {7, 12, 17, 22}, [](U b, U c, U d) { return (b & c) | (~b & d); });
    Round(w, x, T + 16, 1, 5, {5, 9, 14, 20}, [](U b, U c, U d) { return (b & d) | (c & ~d); });
    Round(w, x, T + 32, 5, 3, {4, 11, 16, 23}, [](U b, U c, U d) { return b ^ c ^ d; });
    Round(w, x, T + 48, 0, 7, {6, 10, 15, 21}, [](U b, U c, U d) { return c ^ (b | ~d); });
    digest.A += w[0];
    digest.B += w[1];
    digest.C += w[2];
    digest.D += w[3];
}

void MD5CryptoServiceProvider::Add(const void* bytes, size_t count) {
    const uint8_t* from = static_cast<const uint8_t*>(bytes);
    // Taken before m_Length grows, since m_Length % 64 is also the number of bytes waiting in
    // m_Rest. After 100 bytes 36 wait; 50 more complete a block with 28 and leave 22, which is 150
    // % 64.
    size_t filled = m_Length % 64;
    m_Length += count;
    if (filled > 0) {
        size_t taken = std::min(count, 64 - filled);
        std::memcpy(m_Rest + filled, from, taken);
        if (filled + taken < 64)
            return;
        PerformTransformation(m_digest, m_Rest);
        from += taken;
        count -= taken;
    }
    for (; count >= 64; from += 64, count -= 64)
        PerformTransformation(m_digest, from);
    if (count > 0)
        std::memcpy(m_Rest, from, count);
}

MD5CryptoServiceProvider::Digest MD5CryptoServiceProvider::CaculateMD5Value() const {
    size_t filled = m_Length % 64;
    // The 0x80 mark and eight length bytes need nine places: 55 waiting bytes just fit in one
    // block, 56 take a second.
    size_t size = filled < 56 ? 64 : 128;
    uint8_t padded[128] = {};
    std::memcpy(padded, m_Rest, filled);
    padded[filled] = 0x80;
    for (size_t i = 0; i < 8; ++i)
        padded[size - 8 + i] = static_cast<uint8_t>(m_Length * 8 >> 8 * i);
    // Working on a copy leaves the running state alone, so more data can be added afterwards.
    Digest digest = m_digest;
    for (size_t at = 0; at < size; at += 64)
        PerformTransformation(digest, padded + at);
    return digest;
}

std::string MD5CryptoServiceProvider::ComputeHash(std::istream& inputStream) {
    MD5CryptoServiceProvider provider;
    std::vector<char> buffer(65536);
    do {
        inputStream.read(buffer.data(), static_cast<std::streamsize>(buffer.size()));
        // The last read usually falls short and sets the failure state, yet gcount still tells how
        // many bytes came, so they are added before the loop tests the stream.
        provider.Add(buffer.data(), static_cast<size_t>(inputStream.gcount()));
    } while (inputStream);
    // Both the end of the data and a read error stop the loop; only the end yields a hash.
    if (!inputStream.eof())
        throw std::ios_base::failure("the stream can't be read");
    return provider.CaculateMD5Value().ToString();
}

} // namespace client
