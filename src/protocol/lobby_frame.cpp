/*
 * Builds and parses the 11-byte header in front of each lobby payload, byte by byte, so neither
 * the buffer's alignment nor the machine's byte order matters.
 */
#include "protocol/lobby_frame.h"

namespace client {

namespace {

constexpr char MARKER = 0x11;
constexpr uint32_t COUNTED_HEADER = 7; // bytes of it that its first number counts

uint32_t ReadLow(const char* bytes, int count) {
    uint32_t value = 0;
    for (int i = count - 1; i >= 0; --i)
        value = value << 8 | static_cast<uint8_t>(bytes[i]);
    return value;
}

void WriteLow(char* bytes, uint32_t value, int count) {
    for (int i = 0; i < count; ++i, value >>= 8)
        bytes[i] = static_cast<char>(value);
}

} // namespace

std::optional<LobbyFrame> LobbyFrame::ReadHeader(const char* header) {
    const uint32_t length = ReadLow(header + 7, 4);
    // The first number has its highest byte first, so it is read lowest first and then swapped.
    // For a payload of 5 bytes it is 00 00 00 0C: read as 0x0C000000, swapped to 12, which is 5 +
    // 7.
    if (header[4] != MARKER || __builtin_bswap32(ReadLow(header, 4)) != length + COUNTED_HEADER)
        return std::nullopt;
    return LobbyFrame{static_cast<uint16_t>(ReadLow(header + 5, 2)), length};
}

void LobbyFrame::WriteHeader(char* header) const {
    WriteLow(header, __builtin_bswap32(length + COUNTED_HEADER), 4);
    header[4] = MARKER;
    WriteLow(header + 5, id, 2);
    WriteLow(header + 7, length, 4);
}

std::string LobbyFrame::Of(int32_t id, std::string_view payload) {
    std::string frame(HEADER_SIZE, '\0');
    LobbyFrame{static_cast<uint16_t>(id), static_cast<uint32_t>(payload.size())}.WriteHeader(frame.data());
    return frame += payload;
}

} // namespace client
