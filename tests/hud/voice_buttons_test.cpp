/*
 * Checks the microphone and speaker buttons: they hide where there is no voice service, and
 * otherwise their pictures follow what is open. Opening the microphone opens the speaker, and
 * closing the speaker closes the microphone.
 */
#include "hud/map/voice_buttons.h"

#include "show/voice/voice_manager.h"
#include "support/fake_voice.h"
#include "support/panel_screen.h"

namespace client {
namespace {

TEST(VoiceButtonsTest, ShowWhatIsOpenWhereThereIsAService) {
    PanelScreen screen(1280, 720);
    const auto add = [] {
        Node* node = Node::Create("Voice", UIManager::Instance()->GetNode());
        auto* buttons = node->AddComponent<VoiceButtons>();
        buttons->m_MicBtnSprite = Node::Create("Mic", node)->AddComponent<UISprite>();
        buttons->m_SpeakerBtnSprite = Node::Create("Speaker", node)->AddComponent<UISprite>();
        return buttons;
    };
    // Added before any service exists; it takes a frame until the buttons see that and hide their
    // node.
    const VoiceButtons* useless = add();
    screen.Run(1);
    EXPECT_FALSE(useless->GetNode()->IsActive());

    FakeVoice service;
    VoiceButtons* buttons = add();
    const auto looks = [&] {
        screen.Run(1);
        return buttons->m_MicBtnSprite->SpriteName() + " " + buttons->m_SpeakerBtnSprite->SpriteName();
    };
    // The voice manager is shared and may have the speaker open already, so it is closed first to
    // give a known start.
    if (VoiceManager::Instance().IsSpeakerOpen())
        buttons->OnSpeakerBtnClick();
    EXPECT_EQ(looks(), "mic_close speaker_close");
    buttons->OnMicBtnClick(); // who speaks wants to hear the answer
    EXPECT_EQ(looks(), "mic_open speaker_open");
    buttons->OnSpeakerBtnClick();
    EXPECT_EQ(looks(), "mic_close speaker_close");
}

} // namespace
} // namespace client
