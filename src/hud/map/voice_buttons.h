#pragma once

#include "ui/toolkit/ui_picture.h"

namespace client {

// Whether the player speaks to those around him, and whether he hears them. Where the platform has no voice
// service there are no such buttons. Who is out finds them in the corner, beside what chooses whom he
// watches.
class VoiceButtons : public Component {
    CLIENT_COMPONENT(VoiceButtons, Component)
public:
    Ref<UISprite> m_MicBtnSprite, m_SpeakerBtnSprite;

    void OnMicBtnClick();
    void OnSpeakerBtnClick();

    void Start() override;
    void Update() override; // either may change with the other
};

} // namespace client
