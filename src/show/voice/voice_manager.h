#pragma once

#include "core/game_component.h"
#include "core/singleton.h"
#include "show/voice/voice_engine.h"

#include <map>
#include <set>

namespace client {

// Lets the players of a battle talk to each other. Everybody enters one room; who is heard follows from where
// the tribes stand, so new members begin mute. Who speaks is shown at his tribe. Main thread only.
class VoiceManager : public IGameFrameComponent, private VoiceEngine::Listener {
public:
    static VoiceManager& Instance() { return *Singleton<VoiceManager>::GetInstance(); }

    void Init() override; // JoinRoom does it
    void Update() override;
    void Release() override;
    void CleanUp(); // forgets who is who
    void Pause();
    void Resume();

    static bool HasService(); // without one nobody can join, and the buttons say so

    void JoinRoom(const std::string& roomName);
    void QuitRoom();
    bool IsInRoom() const { return m_IsInRoom; }

    // The buttons. What the player wants is kept, and holds from the next room on, too.
    void OnChangeSpeaker();
    void OnChangeMic();
    bool IsSpeakerOpen() const { return m_IsSpeakerOpen; }
    bool IsMicOpen() const { return m_IsMicOpen; }
    void SetSpeakerVolume(float percent); // from 0 to 1
    void SetMicVolume(float percent);

    void ForbidMemberVoice(int32_t memberId, bool isForbidden);
    void SetVoiceMemberGuid(int32_t memberId, uint64_t guid);
    void RemoveVoiceMemberGuid(int32_t memberId, uint64_t guid);
    int32_t GetVoiceMember(uint64_t guid) const; // -1 for one who isn't there

private:
    void OnJoinRoomComplete(const VoiceEngine::RoomReport& report) override;
    void OnQuitRoomComplete(const VoiceEngine::RoomReport& report) override;
    void OnMemberVoice(std::span<const VoiceEngine::MemberState> members) override;
    void OnMicMissing() override;

    void EnterRoom(const VoiceEngine::RoomReport& report);
    void OpenSpeaker();
    void CloseSpeaker();
    void OpenMic();
    void CloseMic();
    void CheckSelfSpeaking(float seconds);
    void UpdatePlayerVoiceState();
    void ReadPreferences();

    VoiceEngine* m_Engine = nullptr;
    bool m_IsInitialized = false;
    bool m_IsSpeakerOpen = false, m_IsMicOpen = false; // as the player wants them
    bool m_IsInRoom = false;
    std::string m_LastRoomName;
    int32_t m_OwnMemberId = -1;
    float m_CheckSelfSpeakingTime = 0; // seconds until the next look
    std::map<int32_t, int32_t> m_MemberVoiceStates;
    std::map<int32_t, uint64_t> m_MemberGuids;
    std::map<uint64_t, int32_t> m_GuidMembers; // -1 for who left
    std::set<uint64_t> m_HeardGuids; // as the battle has it, also while they or this client are away
};

} // namespace client
