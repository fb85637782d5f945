#pragma once

#include "show/voice/speech.h"

#include <functional>
#include <memory>
#include <string>
#include <string_view>

struct OpusEncoder;
struct SpeexEchoState_;
struct SpeexPreprocessState_;

namespace client {

// The player's own voice on its way from the microphone to the others: without noise, without what the
// loudspeakers say meanwhile, and without silence.
class SpokenVoice {
public:
    using Send = std::function<void(uint32_t frame, std::string_view speech)>;

    explicit SpokenVoice(uint32_t firstFrame); // higher than any that was sent

    // `heard` is what others said just before; none while they are silent. Sends nothing, one or two frames.
    void Speak(Speech::Frame& said, const Speech::Frame* heard, const Send& send);
    uint32_t NextFrame() const { return m_Frame; }

private:
    template <typename T>
    using Owned = std::unique_ptr<T, void (*)(T*)>;

    uint32_t m_Frame;
    bool m_IsSpeaking = false;
    std::string m_First; // the frame that may begin a word, or be a mere crackle
    Owned<OpusEncoder> m_Encoder;
    Owned<SpeexEchoState_> m_Echo;
    Owned<SpeexPreprocessState_> m_Cleaner;
};

} // namespace client
