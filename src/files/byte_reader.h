#pragma once

#include "core/errors.h"

#include <cstdint>
#include <string>
#include <string_view>

namespace client {

// Reads a file's little-endian numbers and counted texts in order. Throws FormatError, and never reads
// outside, when the file is shorter than it says.
class ByteReader {
public:
    explicit ByteReader(std::string_view bytes) : m_Bytes(bytes) {}

    size_t Position() const { return m_At; }
    size_t Left() const { return m_Bytes.size() - m_At; }

    int32_t Int32() {
        std::string_view bytes = Take(4);
        uint32_t value = 0;
        for (size_t i = 4; i-- > 0;)
            value = value << 8 | static_cast<unsigned char>(bytes[i]);
        return static_cast<int32_t>(value);
    }

    std::string_view Take(int64_t size) {
        if (size < 0 || static_cast<uint64_t>(size) > Left())
            throw FormatError("a length of " + std::to_string(size) + " at byte " + std::to_string(m_At) +
                              " leads past the end, at " + std::to_string(m_Bytes.size()));
        std::string_view taken = m_Bytes.substr(m_At, static_cast<size_t>(size));
        m_At += taken.size();
        return taken;
    }

    std::string_view Text() { return Take(Int32()); }

private:
    std::string_view m_Bytes;
    size_t m_At = 0;
};

inline void AppendInt32(std::string& bytes, int64_t value) {
    for (int shift = 0; shift < 32; shift += 8)
        bytes += static_cast<char>(value >> shift);
}

// The text with its length in front, as ByteReader::Text reads it.
inline void AppendText(std::string& bytes, std::string_view text) {
    AppendInt32(bytes, static_cast<int64_t>(text.size()));
    bytes += text;
}

} // namespace client
