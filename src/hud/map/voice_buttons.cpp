#include "hud/map/voice_buttons.h"

#include "show/voice/voice_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(VoiceButtons, m_MicBtnSprite, m_SpeakerBtnSprite)
CLIENT_COMPONENT_METHODS(VoiceButtons, OnMicBtnClick, OnSpeakerBtnClick)

void VoiceButtons::Start() {
    GetNode()->SetActive(VoiceManager::HasService());
}

void VoiceButtons::Update() {
    const VoiceManager& voice = VoiceManager::Instance();
    m_MicBtnSprite->SetSpriteName(voice.IsMicOpen() ? "mic_open" : "mic_close");
    m_SpeakerBtnSprite->SetSpriteName(voice.IsSpeakerOpen() ? "speaker_open" : "speaker_close");
}

void VoiceButtons::OnMicBtnClick() {
    VoiceManager::Instance().OnChangeMic();
}

void VoiceButtons::OnSpeakerBtnClick() {
    VoiceManager::Instance().OnChangeSpeaker();
}

} // namespace client
