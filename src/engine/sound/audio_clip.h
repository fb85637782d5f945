#pragma once

#include "engine/scene/asset.h"

#include <cstdint>
#include <vector>

struct OggVorbis_File;

namespace client {

// Reads a sound's samples one after the other. The bytes must outlive it.
class SoundReader {
public:
    explicit SoundReader(
        std::string_view bytes); // throws std::runtime_error for bytes that are no Ogg Vorbis
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;

    int32_t ChannelCount() const { return m_ChannelCount; }
    int32_t Rate() const { return m_Rate; } // samples a second, of each channel
    int64_t SampleCount() const;            // of each channel

    // Adds up to `count` samples of each channel, which lie side by side. Fewer only at the end.
    void Read(std::vector<int16_t>& samples, size_t count);
    void GoTo(float seconds); // from the beginning

private:
    struct Source {
        std::string_view bytes;
        size_t place = 0;
    };
    Source m_Source;
    std::unique_ptr<OggVorbis_File> m_File;
    int32_t m_ChannelCount = 0, m_Rate = 0;
};

// A sound or a piece of music. It stays packed; long ones are unpacked while they play.
class AudioClip : public Asset {
public:
    AudioClip(std::string name, std::string_view content); // throws std::runtime_error naming it

    const std::string& Bytes() const { return m_Bytes; }
    float Length() const { return m_Length; } // seconds
    int32_t ChannelCount() const { return m_ChannelCount; }

    // What the sound device keeps of a short one.
    mutable std::shared_ptr<void> deviceData;

private:
    std::string m_Bytes;
    float m_Length = 0;
    int32_t m_ChannelCount = 0;
};

using AudioClipPtr = std::shared_ptr<AudioClip>;

} // namespace client
