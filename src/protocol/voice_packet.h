#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace client {

// What a client and its battle's server exchange for people's voices, beside the messages on the same
// connection: the first byte belongs to none of them.
struct VoicePacket {
    enum class Kind : uint8_t {
        ENTER = 64, // asks the server in, which answers with the client's member id
        LEAVE,
        HEAR,  // those whom the client wants to hear: their member ids
        SPEECH // 20 ms of it
    };
    static constexpr size_t MOST_BODY = 240;

    Kind kind = Kind::ENTER;
    int32_t member = 0;      // whom it is about; only the server's word counts
    uint32_t frame = 0;      // of the speech, one more every 20 ms, also of silent ones
    std::string_view body{}; // what is said, as the codec has it

    std::string Write() const {
        std::string payload(1, static_cast<char>(kind));
        AddNumber(payload, static_cast<uint32_t>(member));
        AddNumber(payload, frame);
        return payload.append(body);
    }
    static bool Is(std::string_view payload) {
        return !payload.empty() && payload[0] >= static_cast<char>(Kind::ENTER) &&
               payload[0] <= static_cast<char>(Kind::SPEECH);
    }
    // None for one that nobody would write. Its body lies in the payload.
    static std::optional<VoicePacket> Read(std::string_view payload) {
        constexpr size_t HEAD = 1 + 2 * NUMBER;
        if (!Is(payload) || payload.size() < HEAD || payload.size() > HEAD + MOST_BODY)
            return std::nullopt;
        return VoicePacket{static_cast<Kind>(payload[0]), static_cast<int32_t>(NumberAt(payload, 1)),
                           NumberAt(payload, 1 + NUMBER), payload.substr(HEAD)};
    }

    // The lowest byte comes first.
    static constexpr size_t NUMBER = 4;
    static void AddNumber(std::string& bytes, uint32_t number) {
        for (size_t i = 0; i < NUMBER; ++i)
            bytes += static_cast<char>(number >> 8 * i);
    }
    static uint32_t NumberAt(std::string_view bytes, size_t place) {
        uint32_t number = 0;
        for (size_t i = 0; i < NUMBER; ++i)
            number |= uint32_t{static_cast<uint8_t>(bytes[place + i])} << 8 * i;
        return number;
    }
};

} // namespace client
