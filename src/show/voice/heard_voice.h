#pragma once

#include "show/voice/speech.h"

#include <memory>
#include <string_view>

struct JitterBuffer_;
struct OpusDecoder;

namespace client {

// Another's voice on its way from the network to the loudspeakers: evens out when its frames come, and fills
// in those that are lost.
class HeardVoice {
public:
    HeardVoice();

    void Receive(uint32_t frame, std::string_view speech);
    bool IsSilent() const;           // has nothing to say yet
    bool Next(Speech::Frame& heard); // the next 20 ms; false while it is silent

private:
    enum Copy : uint32_t { OWN, REPEATED }; // whether a packet is read for its frame or for the one before

    void Put(uint32_t frame, std::string_view speech, Copy copy);
    void Decode(std::string_view speech, Copy copy, Speech::Frame& heard); // of nothing: what may have been

    template <typename T>
    using Owned = std::unique_ptr<T, void (*)(T*)>;

    Owned<JitterBuffer_> m_Waiting;
    Owned<OpusDecoder> m_Decoder;
    uint32_t m_Newest = 0;
    int32_t m_MissingCount = 0; // in a row
    int32_t m_ToInsert = 0;     // frames, so that late ones come in time from now on
    bool m_IsSpeaking = false;
};

} // namespace client
