#pragma once

#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

namespace client {

// Sound with one channel that is made while it plays, beside all others. Needs a sound device, and is lost
// with it. Any thread may fill it, one at a time.
class SoundStream {
public:
    explicit SoundStream(int32_t rate); // samples a second
    ~SoundStream();
    SoundStream(const SoundStream&) = delete;

    void Add(std::span<const int16_t> samples); // some milliseconds of them; it plays from the first on
    size_t Waiting();                           // samples that the device hasn't taken yet
    bool IsLost() const;

private:
    int32_t m_Rate, m_Opening;
    uint32_t m_Source = 0;
    std::vector<uint32_t> m_Free; // buffers
    std::vector<size_t> m_Queued; // their samples, the oldest first
};

} // namespace client
