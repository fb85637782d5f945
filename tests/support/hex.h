/*
 * Turns bytes into readable hex text for tests, and back.
 */
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace client {

// "0A FF" and back.
inline std::string ToHex(std::string_view bytes) {
    std::string hex;
    for (unsigned char byte : bytes) {
        if (!hex.empty())
            hex += ' ';
        hex += "0123456789ABCDEF"[byte >> 4];
        hex += "0123456789ABCDEF"[byte & 15];
    }
    return hex;
}

inline std::string FromHex(std::string_view hex) {
    std::string bytes;
    // Steps over two digits and a separator, so "0AFF" without the blank gives only the first
    // byte.
    for (size_t i = 0; i + 1 < hex.size(); i += 3)
        bytes += static_cast<char>(std::stoi(std::string(hex.substr(i, 2)), nullptr, 16));
    return bytes;
}

} // namespace client
