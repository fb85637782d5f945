/*
 * Received packets wait in a Speex jitter buffer, ordered by frame number, and Next takes out 20
 * ms per call and decodes it with Opus, which fills in what is missing. He starts to be heard once
 * two frames wait, and falls silent after too many misses in a row, which empties the buffer.
 * Nothing here locks, so the caller must keep Receive, IsSilent and Next from running at the same
 * time.
 */
#include "show/voice/heard_voice.h"

#include "protocol/voice_packet.h"

#include <cstdlib>
#include <opus/opus.h>
#include <speex/speex_jitter.h>

namespace client {

namespace {

constexpr int32_t MOST_MISSING = 5; // frames in a row; then he has fallen silent

} // namespace

HeardVoice::HeardVoice()
    : m_Waiting(jitter_buffer_init(Speech::FRAME), &jitter_buffer_destroy),
      m_Decoder(opus_decoder_create(Speech::RATE, 1, nullptr), &opus_decoder_destroy) {}

void HeardVoice::Receive(uint32_t frame, std::string_view speech) {
    // Unsigned subtraction read as signed stays right when the number wraps: newest 4294967295 and
    // frame 0 give 1.
    const auto step = static_cast<int32_t>(frame - m_Newest); // below 0 for one that was overtaken
    const bool isNewWord = !m_IsSpeaking && std::abs(step) > MOST_MISSING;
    // With 10 as the newest, frame 12 also restores 11 from its repeated copy. Frame 14 restores
    // only 13; unless 11 and 12 still arrive, the decoder fills them in.
    if (isNewWord)
        jitter_buffer_reset(m_Waiting.get()); // what is left of an old one isn't worth playing
    else if (step > 1 && step <= MOST_MISSING)
        Put(frame - 1, speech, REPEATED);
    Put(frame, speech, OWN);
    if (isNewWord || step > 0)
        m_Newest = frame;
}

void HeardVoice::Put(uint32_t frame, std::string_view speech, Copy copy) {
    JitterBufferPacket packet{};
    packet.data = const_cast<char*>(speech.data()); // it is copied
    packet.len = static_cast<uint32_t>(speech.size());
    packet.timestamp = frame * uint32_t{Speech::FRAME};
    packet.span = Speech::FRAME;
    packet.user_data = copy;
    jitter_buffer_put(m_Waiting.get(), &packet);
}

bool HeardVoice::IsSilent() const {
    constexpr int32_t ENOUGH = 2; // frames, so that the next may be a little late
    int32_t count = 0;
    jitter_buffer_ctl(m_Waiting.get(), JITTER_BUFFER_GET_AVAILABLE_COUNT, &count);
    return !m_IsSpeaking && count < ENOUGH;
}

bool HeardVoice::Next(Speech::Frame& heard) {
    if (IsSilent())
        return false;
    m_IsSpeaking = true;
    if (m_ToInsert > 0) {
        Decode({}, OWN, heard);
        jitter_buffer_remaining_span(m_Waiting.get(), uint32_t(--m_ToInsert) * Speech::FRAME);
        return true;
    }
    std::array<char, VoicePacket::MOST_BODY> bytes;
    JitterBufferPacket packet{};
    packet.data = bytes.data();
    packet.len = bytes.size();
    int32_t offset = 0;
    const int32_t result = jitter_buffer_get(m_Waiting.get(), &packet, Speech::FRAME, &offset);
    const bool isThere = result == JITTER_BUFFER_OK;
    // An insertion of 640 samples is two frames: this call fills in the first, and 640 / 320 - 1 =
    // 1 is left for the next call, which takes nothing from the buffer.
    if (result == JITTER_BUFFER_INSERTION)
        m_ToInsert = static_cast<int32_t>(packet.span) / Speech::FRAME - 1;
    Decode({bytes.data(), isThere ? packet.len : 0}, static_cast<Copy>(packet.user_data), heard);
    jitter_buffer_tick(m_Waiting.get());
    m_MissingCount = isThere ? 0 : m_MissingCount + 1;
    // The sixth miss in a row still yields a frame; he is silent from the next call on.
    if (m_MissingCount > MOST_MISSING) {
        m_IsSpeaking = false;
        m_MissingCount = m_ToInsert = 0;
        jitter_buffer_reset(m_Waiting.get());
    }
    return true;
}

void HeardVoice::Decode(std::string_view speech, Copy copy, Speech::Frame& heard) {
    // Given a null pointer, Opus makes up a lost frame from what it decoded before.
    const auto* bytes = speech.empty() ? nullptr : reinterpret_cast<const uint8_t*>(speech.data());
    const int32_t count = opus_decode(m_Decoder.get(), bytes, static_cast<int32_t>(speech.size()),
                                      heard.data(), Speech::FRAME, bytes && copy == REPEATED);
    if (count != Speech::FRAME) // nonsense, or longer than a frame
        heard.fill(0);
}

} // namespace client
