#pragma once

#include <cstddef>
#include <cstdint>
#include <iosfwd>
#include <string>

namespace client {

// The MD5 text of files, by which the update tells changed ones. It guards against damage, not against
// forgery.
class MD5CryptoServiceProvider {
public:
    struct Digest {
        uint32_t A = 0x67452301, B = 0xEFCDAB89, C = 0x98BADCFE, D = 0x10325476;
        std::string ToString() const; // 32 upper-case digits
    };

    // From the stream's position to its end. Throws std::ios_base::failure when reading fails.
    static std::string ComputeHash(std::istream& inputStream);

    // For content that comes in pieces.
    void Add(const void* bytes, size_t count);
    Digest CaculateMD5Value() const; // of everything added so far

private:
    static void PerformTransformation(Digest& digest, const uint8_t* block);

    Digest m_digest;
    uint8_t m_Rest[64]; // what does not fill a block yet
    uint64_t m_Length = 0;
};

} // namespace client
