/*
 * Polls VoiceManager in each Update for the two button sprites and passes clicks on to it. The
 * click handlers touch no sprite themselves, so a change shows with the next Update.
 */
#include "hud/map/voice_buttons.h"

#include "battle/objects/obj_manager.h"
#include "battle/objects/tribe/obj_main_player.h"
#include "show/voice/voice_manager.h"
#include "ui/toolkit/ui_layout.h"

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
    constexpr float CORNER = 108; // the stick has left it free
    const Obj_MainPlayer* player = ObjManager::Instance().MainPlayer();
    // The offset is written again in each Update once the player is out, and nothing here moves it
    // back. A missing anchor or player leaves it alone.
    if (auto* anchor = GetNode()->GetComponent<UIAnchor>(); anchor && player && player->IsEliminated())
        anchor->m_Offset.x = CORNER;
}

void VoiceButtons::OnMicBtnClick() {
    VoiceManager::Instance().OnChangeMic();
}

void VoiceButtons::OnSpeakerBtnClick() {
    VoiceManager::Instance().OnChangeSpeaker();
}

} // namespace client
