/*
 * Plays both the voice engine and the host that supplies it, so that voice code can run without a
 * real service. Calls such as joining or opening the microphone are noted as words that Take()
 * hands out and clears. A test sets m_IsSpeaking and m_Members to choose what the engine reports.
 */
#pragma once

#include "show/voice/voice_engine.h"

#include <stdexcept>
#include <string>
#include <utility>
#include <vector>

namespace client {

// A service that notes what it is asked for.
struct FakeVoice : VoiceEngine, VoiceHost {
    VoiceEngine* GetVoiceEngine() override { return this; }

    void SetAppInfo(const std::string&, const std::string&, const std::string&) override {}
    int32_t Init() override { return 0; }
    void StartRealTime(Listener& listener) override { m_Listener = &listener; }
    // Joining and quitting are confirmed only here, after the call has returned, and a join comes
    // before a quit. Each flag is cleared before its callback, so a request made inside the
    // callback isn't lost. StartRealTime must have set the listener first.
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

    // Words are parted by blanks, as in "join speaker mic". The 0 serves as the result of the
    // calls that return one.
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

} // namespace client
