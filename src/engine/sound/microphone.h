#pragma once

#include <cstdint>
#include <memory>
#include <span>

namespace client {

// What is said beside the device, with one channel. It is only open as long as this lives.
class Microphone {
public:
    // The device's own. Takes its time; throws std::runtime_error when there is none.
    static std::unique_ptr<Microphone> Open(int32_t rate); // samples a second

    virtual ~Microphone() = default;
    // The next ones, or false while not so many have come. Throws std::runtime_error when it was pulled out.
    virtual bool Read(std::span<int16_t> samples) = 0;
};

} // namespace client
