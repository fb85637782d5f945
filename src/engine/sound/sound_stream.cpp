/*
 * Queues blocks of mono samples on one OpenAL source and uses their buffers again. Add and the
 * destructor both go through Waiting, which takes back what was played and keeps m_Queued in step
 * with the source's queue.
 */
#include "engine/sound/sound_stream.h"

#include "engine/sound/sound_device.h"

#include <AL/al.h>
#include <numeric>

namespace client {

SoundStream::SoundStream(int32_t rate) : m_Rate(rate), m_Opening(SoundDevice::CurrentOpening()) {
    alGenSources(1, &m_Source);
    alSourcei(m_Source, AL_SOURCE_RELATIVE, AL_TRUE);
    alSourcef(m_Source, AL_MAX_GAIN, SoundDevice::MONO_GAIN);
    alSourcef(m_Source, AL_GAIN, SoundDevice::MONO_GAIN);
}

SoundStream::~SoundStream() {
    if (IsLost())
        return;
    alSourceStop(m_Source);
    // Stopping marks all queued buffers as played, so this brings them back to m_Free for
    // deletion.
    Waiting();
    alDeleteSources(1, &m_Source);
    alDeleteBuffers(ALsizei(m_Free.size()), m_Free.data());
}

void SoundStream::Add(std::span<const int16_t> samples) {
    Waiting();
    if (m_Free.empty())
        alGenBuffers(1, &m_Free.emplace_back());
    alBufferData(m_Free.back(), AL_FORMAT_MONO16, samples.data(), ALsizei(samples.size_bytes()), m_Rate);
    alSourceQueueBuffers(m_Source, 1, &m_Free.back());
    m_Free.pop_back();
    m_Queued.push_back(samples.size());
    ALint state = 0;
    alGetSourcei(m_Source, AL_SOURCE_STATE, &state);
    // Also starts again after the queue ran dry; the played buffers are gone by then, so nothing
    // is repeated.
    if (state != AL_PLAYING)
        alSourcePlay(m_Source);
}

bool SoundStream::IsLost() const {
    return m_Opening != SoundDevice::CurrentOpening();
}

size_t SoundStream::Waiting() {
    ALint played = 0;
    alGetSourcei(m_Source, AL_BUFFERS_PROCESSED, &played);
    for (; played > 0; --played) {
        alSourceUnqueueBuffers(m_Source, 1, &m_Free.emplace_back());
        m_Queued.erase(m_Queued.begin());
    }
    ALint offset = 0; // in the first of the others
    alGetSourcei(m_Source, AL_SAMPLE_OFFSET, &offset);
    // With blocks of 480 and 480 queued and 100 played of the first, 860 are left.
    return std::accumulate(m_Queued.begin(), m_Queued.end(), size_t{0}) - size_t(offset);
}

} // namespace client
