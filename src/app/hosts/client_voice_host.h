#pragma once

#include "show/voice/voice_service.h"

namespace client {

// Online battles have voices, which go by way of their server. In others nobody would hear the player.
class ClientVoiceHost : public VoiceHost {
public:
    using MicMaker = std::function<std::unique_ptr<Microphone>()>;
    explicit ClientVoiceHost(MicMaker openMic = [] { return Microphone::Open(Speech::RATE); });
    ~ClientVoiceHost() override;
    VoiceEngine* GetVoiceEngine() override;

private:
    VoiceService m_Service;
};

} // namespace client
