#include "files/security_helper.h"

#include <cstdint>

namespace client {

// Data files rest on these four numbers: changed, none of them can be read any more.
constexpr uint32_t LENGTH_OFFSET = 3;
constexpr uint32_t MULTIPLIER = 37;
constexpr uint32_t ADDEND = 0x5A17;
constexpr uint32_t SHIFT = 5;

std::string& SecurityHelper::SimpleEncryptBytes(std::string& orgBytes) {
    auto length = static_cast<uint32_t>(orgBytes.size());
    auto mask = static_cast<char>(((length - LENGTH_OFFSET) * MULTIPLIER) ^ ((length + ADDEND) >> SHIFT));
    for (char& byte : orgBytes)
        byte ^= mask;
    return orgBytes;
}

std::string SecurityHelper::GetEncryptExtensionPath(std::string path) {
    if (path.ends_with(".txt") || path.ends_with(".ini"))
        path.replace(path.size() - 4, 4, ".bytes");
    return path;
}

} // namespace client
