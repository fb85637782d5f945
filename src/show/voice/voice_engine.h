#pragma once

#include "core/host.h"

#include <cstdint>
#include <span>
#include <string>

namespace client {

// The real-time voice service, as the platform provides it. What is asked for answers with a result code, 0
// for success; what comes of it is told while Poll runs.
class VoiceEngine {
public:
    struct RoomReport {
        bool IsDone = false; // else the code says why not
        int32_t Code = 0;
        std::string RoomName;
        int32_t MemberId = -1; // this client's own
    };
    struct MemberState {
        int32_t MemberId = -1;
        int32_t State = 0; // another than 0: speaks
    };
    class Listener {
    public:
        virtual void OnJoinRoomComplete(const RoomReport& report) = 0;
        virtual void OnQuitRoomComplete(const RoomReport& report) = 0;
        virtual void OnMemberVoice(std::span<const MemberState> members) = 0; // all who can be heard
        virtual void OnMicMissing() = 0; // the one that was to be opened, or is gone; it is closed now

    protected:
        ~Listener() = default;
    };

    virtual ~VoiceEngine() = default;
    virtual void SetAppInfo(const std::string& appId, const std::string& appKey,
                            const std::string& openId) = 0;
    virtual int32_t Init() = 0;
    virtual void StartRealTime(Listener& listener) = 0;
    virtual void Poll() = 0;
    virtual bool IsSpeaking() = 0; // the player himself

    virtual int32_t JoinTeamRoom(const std::string& roomName, int32_t timeoutMilliseconds) = 0;
    virtual int32_t QuitRoom(const std::string& roomName, int32_t timeoutMilliseconds) = 0;
    virtual int32_t OpenSpeaker() = 0;
    virtual int32_t CloseSpeaker() = 0;
    virtual void TestMic() = 0;
    virtual int32_t OpenMic() = 0;
    virtual int32_t CloseMic() = 0;
    virtual void SetSpeakerVolume(int32_t volume) = 0;
    virtual void SetMicVolume(int32_t volume) = 0;
    virtual void ForbidMemberVoice(int32_t memberId, bool isForbidden, const std::string& roomName) = 0;
    virtual void Pause() = 0;
    virtual void Resume() = 0;
};

// Whoever knows the platform has its voice service, if there is one.
class VoiceHost : public Host<VoiceHost> {
public:
    virtual ~VoiceHost() = default;
    virtual VoiceEngine* GetVoiceEngine() { return nullptr; }
};

} // namespace client
