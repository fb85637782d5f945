/*
 * Takes microphone frames one by one through echo cancellation (if something was heard), the Speex
 * preprocessor and the Opus encoder, and sends those that encode to more than two bytes. A first
 * such frame is held in m_First until a second follows; then both go out, and later ones at once,
 * until a silent frame. Frames must come in order, because the encoder and both filters keep state
 * between calls.
 */
#include "show/voice/spoken_voice.h"

#include "protocol/voice_packet.h"

#include <opus/opus.h>
#include <speex/speex_echo.h>
#include <speex/speex_preprocess.h>
#include <utility>

namespace client {

namespace {

// 3200 samples, which is 200 ms; an echo that takes longer isn't cancelled.
constexpr int32_t ECHO_LENGTH = Speech::RATE / 5; // of the way through the loudspeaker, the room and back
constexpr int32_t BIT_RATE = 20000;
constexpr int32_t EFFORT = 5;         // of 10, for phones
constexpr int32_t EXPECTED_LOSS = 10; // percent, against which each frame repeats the one before in short
constexpr int32_t SILENCE = 2;        // bytes; a frame with more has a voice in it

} // namespace

SpokenVoice::SpokenVoice(uint32_t firstFrame)
    : m_Frame(firstFrame),
      m_Encoder(opus_encoder_create(Speech::RATE, 1, OPUS_APPLICATION_VOIP, nullptr), &opus_encoder_destroy),
      m_Echo(speex_echo_state_init(Speech::FRAME, ECHO_LENGTH), &speex_echo_state_destroy),
      m_Cleaner(speex_preprocess_state_init(Speech::FRAME, Speech::RATE), &speex_preprocess_state_destroy) {
    opus_encoder_ctl(m_Encoder.get(), OPUS_SET_BITRATE(BIT_RATE));
    opus_encoder_ctl(m_Encoder.get(), OPUS_SET_COMPLEXITY(EFFORT));
    opus_encoder_ctl(m_Encoder.get(), OPUS_SET_SIGNAL(OPUS_SIGNAL_VOICE));
    opus_encoder_ctl(m_Encoder.get(), OPUS_SET_INBAND_FEC(1));
    opus_encoder_ctl(m_Encoder.get(), OPUS_SET_PACKET_LOSS_PERC(EXPECTED_LOSS));
    opus_encoder_ctl(m_Encoder.get(), OPUS_SET_DTX(1));
    int32_t rate = Speech::RATE;
    speex_echo_ctl(m_Echo.get(), SPEEX_ECHO_SET_SAMPLING_RATE, &rate);
    // Lets the preprocessor lower the echo that the canceller leaves. It keeps the pointer, so
    // m_Echo must outlive m_Cleaner, as the order of the members ensures.
    speex_preprocess_ctl(m_Cleaner.get(), SPEEX_PREPROCESS_SET_ECHO_STATE, m_Echo.get());
}

void SpokenVoice::Speak(Speech::Frame& said, const Speech::Frame* heard, const Send& send) {
    if (heard) {
        // The result is written to said, so the canceller needs its input in a separate copy.
        const Speech::Frame mixed = said;
        speex_echo_cancellation(m_Echo.get(), mixed.data(), heard->data(), said.data());
    }
    speex_preprocess_run(m_Cleaner.get(), said.data());
    std::array<char, VoicePacket::MOST_BODY> bytes;
    const int32_t size =
        opus_encode(m_Encoder.get(), said.data(), Speech::FRAME, reinterpret_cast<uint8_t*>(bytes.data()),
                    static_cast<int32_t>(bytes.size()));
    const std::string_view speech(bytes.data(), static_cast<size_t>(std::max(size, 0)));
    // Silent frames use up numbers, too: after five of them the listener sees a step of 6, which
    // can count as a new word.
    const uint32_t frame = m_Frame++;
    // Taken out on each call, so silence after a lone crackle drops it. Sizes 1, 40, 50, 45 lead
    // to: nothing, held, two sent, one sent. An encoder error is negative and counts as silence.
    const std::string first = std::exchange(m_First, {});
    if (size <= SILENCE) {
        m_IsSpeaking = false;
    } else if (!m_IsSpeaking && first.empty()) {
        m_First = speech;
    } else {
        if (!std::exchange(m_IsSpeaking, true))
            send(frame - 1, first);
        send(frame, speech);
    }
}

} // namespace client
