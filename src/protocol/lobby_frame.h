#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace client {

// How payloads lie in the stream between a client and its lobby server, both ways: behind a header of 11
// bytes with the number of bytes that follow its first four (highest byte first), 0x11, the message's id (two
// bytes) and the payload's length (four, both lowest byte first).
struct LobbyFrame {
    static constexpr size_t HEADER_SIZE = 11;
    static constexpr uint32_t MOST_PAYLOAD = 4 << 20;

    uint16_t id = 0;
    uint32_t length = 0; // of the payload

    // Of HEADER_SIZE bytes. None when they are no header.
    static std::optional<LobbyFrame> ReadHeader(const char* header);
    void WriteHeader(char* header) const;

    static std::string Of(int32_t id, std::string_view payload);
};

} // namespace client
