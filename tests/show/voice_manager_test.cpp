#include "show/voice/voice_manager.h"

#include "battle/flow/lockstep/lockstep_manager.h"
#include "config/running_scene.h"
#include "event/async_show_center.h"
#include "lobby/user_preference_data.h"
#include "support/temp_roots.h"
#include "support/tribe_fixture.h"

#include <gmock/gmock.h>

namespace client {

namespace {

using testing::HasSubstr;

// A service that notes what it is asked for.
struct FakeVoice : VoiceEngine, VoiceHost {
    VoiceEngine* GetVoiceEngine() override { return this; }

    void SetAppInfo(const std::string&, const std::string&, const std::string&) override {}
    int32_t Init() override { return 0; }
    void StartRealTime(Listener& listener) override { m_Listener = &listener; }
    void Poll() override {
        if (std::exchange(m_IsJoining, false))
            m_Listener->OnJoinRoomComplete({true, 1, m_Room, 7});
        if (std::exchange(m_IsQuitting, false))
            m_Listener->OnQuitRoomComplete({true, 2, m_Room, 7});
        m_Listener->OnMemberVoice(m_Members);
    }
    bool IsSpeaking() override { return m_IsSpeaking; }
    int32_t JoinTeamRoom(const std::string& room, int32_t) override {
        m_Room = room;
        m_IsJoining = true;
        return Note("join");
    }
    int32_t QuitRoom(const std::string&, int32_t) override {
        m_IsQuitting = true;
        return Note("quit");
    }
    int32_t OpenSpeaker() override { return Note("speaker"); }
    int32_t CloseSpeaker() override { return Note("no-speaker"); }
    void TestMic() override {}
    int32_t OpenMic() override { return Note("mic"); }
    int32_t CloseMic() override { return Note("no-mic"); }
    void SetSpeakerVolume(int32_t volume) override { m_Volume = volume; }
    void SetMicVolume(int32_t) override {}
    void ForbidMemberVoice(int32_t id, bool isForbidden, const std::string&) override {
        Note((isForbidden ? "mute" : "hear") + std::to_string(id));
    }
    void Pause() override { throw std::runtime_error("broken"); }
    void Resume() override {}

    int32_t Note(const std::string& call) {
        m_Calls += (m_Calls.empty() ? "" : " ") + call;
        return 0;
    }
    std::string Take() { return std::exchange(m_Calls, {}); }

    Listener* m_Listener = nullptr;
    bool m_IsJoining = false, m_IsQuitting = false, m_IsSpeaking = false;
    std::vector<MemberState> m_Members;
    std::string m_Room, m_Calls;
    int32_t m_Volume = 0;
};

class VoiceManagerTest : public TribeFixture {
protected:
    void SetUp() override {
        TribeFixture::SetUp();
        LockstepManager::Instance().Init();
        LockstepManager::Instance().PreStartLockstep();
        RunningScene::Current().SceneId = 10;
        UserPreferenceData::SetSpeakerIsOpen(true);
        UserPreferenceData::SetMicIsOpen(false);
        m_Errors.Take();
    }
    void TearDown() override {
        RunningScene::Current() = {};
        LockstepManager::Instance().StopLockstep();
        TribeFixture::TearDown();
    }
    void Join() {
        m_Manager.JoinRoom("voice_room_5");
        m_Manager.Update();
    }

    TempRoots m_Roots;
    FakeVoice m_Voice;
    VoiceManager m_Manager;
};

TEST_F(VoiceManagerTest, ButtonsKeepWhatThePlayerWants) {
    Join();
    EXPECT_TRUE(m_Manager.IsInRoom());
    EXPECT_EQ(m_Voice.Take(), "join speaker");
    m_Manager.OnChangeMic();
    EXPECT_EQ(m_Voice.Take(), "mic");
    m_Manager.OnChangeSpeaker(); // takes the microphone along
    EXPECT_EQ(m_Voice.Take(), "no-speaker no-mic");
    EXPECT_TRUE(UserPreferenceData::MicIsOpen());
    m_Manager.OnChangeSpeaker(); // and brings it back
    EXPECT_EQ(m_Voice.Take(), "speaker mic");
    m_Manager.OnChangeSpeaker();
    m_Manager.OnChangeMic(); // nobody talks without hearing
    EXPECT_EQ(m_Voice.Take(), "no-speaker no-mic mic speaker");

    m_Manager.Release();
    EXPECT_TRUE(m_Manager.IsInRoom()); // until the service says so
    m_Manager.Update();
    EXPECT_FALSE(m_Manager.IsInRoom());
    m_Manager.QuitRoom();
    EXPECT_EQ(m_Voice.Take(), "quit");
    m_Manager.Pause();
    EXPECT_EQ(m_Errors.Take(), "VoiceManager Pause Exception Occured\n");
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
    EXPECT_EQ(m_Voice.Take(), "join quit");
    m_Manager.Update();
    EXPECT_FALSE(m_Manager.IsInRoom());
}

TEST_F(VoiceManagerTest, MembersAreKnownByTheirPlayers) {
    m_Manager.JoinRoom("voice_room_5");
    m_Manager.SetVoiceMemberGuid(3, 300);
    m_Manager.SetVoiceMemberGuid(7, 700); // this client
    m_Manager.Update();
    EXPECT_EQ(m_Voice.Take(), "join speaker mute3"); // until somebody comes near
    m_Manager.SetVoiceMemberGuid(4, 300);            // joined again: one member
    EXPECT_EQ(m_Manager.GetVoiceMember(300), 4);
    m_Manager.RemoveVoiceMemberGuid(3, 300);
    EXPECT_EQ(m_Manager.GetVoiceMember(300), 4);
    m_Manager.RemoveVoiceMemberGuid(4, 300);
    EXPECT_EQ(m_Manager.GetVoiceMember(300), -1);
    m_Manager.ForbidMemberVoice(4, false);
    m_Manager.ForbidMemberVoice(7, true); // never one's own
    EXPECT_EQ(m_Voice.Take(), "hear4");
}

TEST(MissingVoiceTest, WithoutAServiceNobodyJoinsAndTheButtonsSaySo) {
    struct : BattleHost {
        void ShowBattleNoticeTip(int32_t, std::span<const Value>) override { ++m_Tips; }
        int32_t m_Tips = 0;
    } host;
    TempRoots roots;
    VoiceManager manager;
    manager.JoinRoom("voice_room_5");
    manager.Update();
    EXPECT_FALSE(manager.IsInRoom());
    manager.OnChangeMic();
    manager.OnChangeSpeaker();
    EXPECT_EQ(host.m_Tips, 2);
    EXPECT_TRUE(UserPreferenceData::SpeakerIsOpen());
}

} // namespace
} // namespace client
