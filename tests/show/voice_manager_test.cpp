/*
 * Checks how the voice manager joins and leaves rooms, switches microphone and speaker, and
 * decides which members are heard. A fake service writes down each request as a word, and the
 * tests compare these words with the manager's own state and the saved preferences. Joining and
 * quitting are only requested at first; the answer takes effect in a later Update, or when a test
 * calls the service's listener itself. The running scene matters as well, since outside a battle
 * the manager leaves the room by itself.
 */
#include "show/voice/voice_manager.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "config/running_scene.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "event/listening.h"
#include "lobby/user_preference_data.h"
#include "support/fake_voice.h"
#include "support/temp_roots.h"
#include "support/tribe_fixture.h"

#include <gmock/gmock.h>

#include <optional>

namespace client {

namespace {

using testing::HasSubstr;

class VoiceManagerTest : public TribeFixture {
protected:
    void SetUp() override {
        TribeFixture::SetUp();
        LockstepManager::Instance().Init();
        LockstepManager::Instance().PreStartLockstep();
        // A scene is needed to stay in a room: with the default one the manager quits right after
        // joining.
        RunningScene::Current().SceneId = 10;
        // Preferences are set anew each time, because pressing the buttons changes them.
        UserPreferenceData::SetSpeakerIsOpen(true);
        UserPreferenceData::SetMicIsOpen(false);
        m_Errors.Take();
    }
    void TearDown() override {
        RunningScene::Current() = {};
        LockstepManager::Instance().StopLockstep();
        TribeFixture::TearDown();
    }
    // The request alone doesn't put the client into the room; the Update after it does.
    void Join() {
        m_Manager.JoinRoom("voice_room_5");
        m_Manager.Update();
    }

    TempRoots m_Roots;
    // Declared before the manager, so the service outlives it on destruction.
    FakeVoice m_Voice;
    VoiceManager m_Manager;
};

TEST_F(VoiceManagerTest, ButtonsKeepWhatThePlayerWants) {
    Join();
    EXPECT_TRUE(m_Manager.IsInRoom());
    // Take also empties the record, so each check sees only the requests since the last one.
    EXPECT_EQ(m_Voice.Take(), "join speaker");
    m_Manager.OnChangeMic();
    EXPECT_EQ(m_Voice.Take(), "mic");
    m_Manager.OnChangeSpeaker(); // takes the microphone along
    EXPECT_EQ(m_Voice.Take(), "no-speaker no-mic");
    // Closing the speaker silences the microphone but leaves the wish for it in place. That wish
    // is what brings it back with the speaker.
    EXPECT_TRUE(UserPreferenceData::MicIsOpen());
    m_Manager.OnChangeSpeaker(); // and brings it back
    EXPECT_EQ(m_Voice.Take(), "speaker mic");
    m_Manager.OnChangeSpeaker();
    m_Manager.OnChangeMic(); // nobody talks without hearing
    EXPECT_EQ(m_Voice.Take(), "no-speaker no-mic mic speaker");

    m_Manager.QuitRoom();
    EXPECT_TRUE(m_Manager.IsInRoom()); // until the service says so
    m_Manager.Update();
    EXPECT_FALSE(m_Manager.IsInRoom());
    m_Manager.QuitRoom();
    // The second QuitRoom came when the room was already left and must send nothing, hence a
    // single quit.
    EXPECT_EQ(m_Voice.Take(), "quit");
    m_Manager.Pause();
    EXPECT_EQ(m_Errors.Take(), "VoiceManager Pause Exception Occured\n");
}

TEST_F(VoiceManagerTest, TheNextClientOfAProcessHasAServiceOfItsOwn) {
    // Made after the fixture's service, this one takes the requests until it is destroyed.
    std::optional<FakeVoice> former(std::in_place);
    Join();
    // Release quits at once, without waiting for an Update, while the former service still exists.
    m_Manager.Release();
    EXPECT_EQ(former->Take(), "join speaker quit");
    EXPECT_FALSE(m_Manager.IsInRoom());
    former.reset();
    // An Update between the two services must do no harm, nor send anything to the new one.
    m_Manager.Update();
    Join();
    EXPECT_EQ(m_Voice.Take(), "join speaker");
}

TEST_F(VoiceManagerTest, AClosedSpeakerAlsoClosesTheMicrophoneOfTheNextRoom) {
    UserPreferenceData::SetSpeakerIsOpen(false);
    UserPreferenceData::SetMicIsOpen(true);
    Join();
    EXPECT_EQ(m_Voice.Take(), "join");
    EXPECT_FALSE(m_Manager.IsMicOpen());
}

TEST_F(VoiceManagerTest, WhoHasLeftTheBattleLeavesTheRoom) {
    RunningScene::Current() = {};
    Join();
    // The Update that completes the join also sees that no battle is running and asks to quit
    // before the speaker is opened. The next Update brings the answer.
    EXPECT_EQ(m_Voice.Take(), "join quit");
    m_Manager.Update();
    EXPECT_FALSE(m_Manager.IsInRoom());
}

TEST_F(VoiceManagerTest, MembersAreKnownByTheirPlayers) {
    // A member made known before joining is kept and muted as soon as the room is there.
    m_Manager.SetVoiceMemberGuid(3, 300); // in a turn of long ago
    m_Manager.JoinRoom("voice_room_5");
    m_Manager.SetVoiceMemberGuid(7, 700); // this client
    m_Manager.Update();
    EXPECT_EQ(m_Voice.Take(), "join speaker mute3"); // until somebody comes near
    m_Manager.SetVoiceMemberGuid(4, 300);            // joined again: one member
    EXPECT_EQ(m_Manager.GetVoiceMember(300), 4);
    // Word of the old membership's end comes late. It must not remove member 4, who now stands for
    // the same player; only the pair that still holds does.
    m_Manager.RemoveVoiceMemberGuid(3, 300);
    EXPECT_EQ(m_Manager.GetVoiceMember(300), 4);
    m_Manager.RemoveVoiceMemberGuid(4, 300);
    EXPECT_EQ(m_Manager.GetVoiceMember(300), -1);
    m_Manager.ForbidMemberVoice(4, false);
    m_Manager.ForbidMemberVoice(7, true); // never one's own
    EXPECT_EQ(m_Voice.Take(), "hear4");
}

// The battle says only once who comes near.
TEST_F(VoiceManagerTest, ALostConnectionLeavesNobodyMute) {
    Join();
    m_Manager.SetVoiceMemberGuid(3, 300);
    m_Manager.SetVoiceMemberGuid(4, 400);
    // Being heard belongs to the player, not to the member number: after coming back as 5, player
    // 300 needs no second permission.
    m_Manager.ForbidMemberVoice(3, false);
    m_Manager.RemoveVoiceMemberGuid(3, 300);
    m_Manager.SetVoiceMemberGuid(5, 300); // he comes back
    m_Voice.Take();
    // The service reports the end of the room though nobody asked for it, as when the connection
    // breaks.
    m_Voice.m_Listener->OnQuitRoomComplete({true, 0, "voice_room_5", -1});
    EXPECT_FALSE(m_Manager.IsInRoom());
    Join();
    // On joining again the manager repeats what it remembers: 400 was never let through and is
    // muted, 300 is heard under his new number.
    EXPECT_EQ(m_Voice.Take(), "join speaker mute4 hear5");
}

TEST_F(VoiceManagerTest, WithoutAMicrophoneHeIsNotShownAsOpen) {
    Join();
    m_Manager.OnChangeMic();
    EXPECT_TRUE(m_Manager.IsMicOpen());
    // The state shown and the wish saved part here: the button shows a closed microphone, while
    // the preference stays open.
    m_Voice.m_Listener->OnMicMissing();
    EXPECT_FALSE(m_Manager.IsMicOpen());
    EXPECT_TRUE(m_Manager.IsSpeakerOpen());
    EXPECT_TRUE(UserPreferenceData::MicIsOpen()); // for when there is one
}

TEST(MissingVoiceTest, WithoutAServiceNobodyJoinsAndTheButtonsSaySo) {
    // No fake is made here, so the manager has no service to turn to. Each button answers with a
    // tip instead, and the speaker's preference isn't switched.
    int32_t tips = 0;
    Listening listening;
    listening.To(CCEventDefine::ShowBattleNoticeTip, EventHandler([&](Args) { ++tips; }));
    TempRoots roots;
    VoiceManager manager;
    manager.JoinRoom("voice_room_5");
    manager.Update();
    EXPECT_FALSE(manager.IsInRoom());
    manager.OnChangeMic();
    manager.OnChangeSpeaker();
    EXPECT_EQ(tips, 2);
    EXPECT_TRUE(UserPreferenceData::SpeakerIsOpen());
}

} // namespace
} // namespace client
