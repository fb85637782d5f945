#include "files/security_helper.h"

#include <cstdint>
#include <cstring>

namespace client {

// Data files rest on these four numbers: changed, none of them can be read any more.
constexpr uint32_t LENGTH_OFFSET = 3;
constexpr uint32_t MULTIPLIER = 37;
constexpr uint32_t ADDEND = 0x5A17;
constexpr uint32_t SHIFT = 5;

std::string& SecurityHelper::SimpleEncryptBytes(std::string& orgBytes) {
    auto length = static_cast<uint32_t>(orgBytes.size());
    auto mask = static_cast<uint8_t>(((length - LENGTH_OFFSET) * MULTIPLIER) ^ ((length + ADDEND) >> SHIFT));
    // Eight at a time, which is four times as fast.
    uint64_t masks = mask * 0x0101010101010101u;
    size_t i = 0;
    for (uint64_t eight; i + sizeof eight <= orgBytes.size(); i += sizeof eight) {
        std::memcpy(&eight, orgBytes.data() + i, sizeof eight);
        eight ^= masks;
        std::memcpy(orgBytes.data() + i, &eight, sizeof eight);
    }
    for (; i < orgBytes.size(); ++i)
        orgBytes[i] ^= static_cast<char>(mask);
    return orgBytes;
}

std::string SecurityHelper::GetEncryptExtensionPath(std::string path) {
    if (path.ends_with(".txt") || path.ends_with(".ini"))
        path.replace(path.size() - 4, 4, ".bytes");
    return path;
}

} // namespace client
