#pragma once

#include <array>
#include <cstdint>

namespace client {

// Speech is worked on in pieces of 20 ms, with one channel.
struct Speech {
    static constexpr int32_t RATE = 16000; // samples a second
    static constexpr int32_t FRAME = RATE / 50;
    using Frame = std::array<int16_t, FRAME>;
};

} // namespace client
