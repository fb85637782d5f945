#pragma once

#include "engine/sound/microphone.h"
#include "engine/sound/sound_stream.h"
#include "show/voice/heard_voice.h"
#include "show/voice/spoken_voice.h"
#include "show/voice/voice_engine.h"

#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <optional>
#include <set>
#include <thread>

namespace client {

// The voices of a battle's people, who hear each other by way of its server. Speech is made and played on a
// thread of its own, and kept nowhere. After a lost connection it enters the room anew by itself.
class VoiceService : public VoiceEngine {
public:
    struct Ways {                                                             // to the outside
        std::function<bool()> IsOpen;                                         // to the server; asked by Poll
        std::function<void(const std::string& packet, bool isReliable)> Send; // called on any thread
        std::function<std::unique_ptr<Microphone>()> OpenMic; // throws, saying why there is none
    };

    explicit VoiceService(Ways ways);
    ~VoiceService() override;

    void Receive(std::string_view packet); // on any thread

    // The room's server knows already who this is.
    void SetAppInfo(const std::string&, const std::string&, const std::string&) override {}
    int32_t Init() override { return 0; }
    void StartRealTime(Listener& listener) override { m_Listener = &listener; }
    void Poll() override;
    bool IsSpeaking() override { return m_Speaking.contains(m_OwnMember); }

    int32_t JoinTeamRoom(const std::string& roomName, int32_t timeoutMilliseconds) override;
    int32_t QuitRoom(const std::string& roomName, int32_t timeoutMilliseconds) override;
    int32_t OpenSpeaker() override;
    int32_t CloseSpeaker() override;
    void TestMic() override {}
    int32_t OpenMic() override { return Set(m_IsMicOpen, true); } // Poll tells if there is none
    int32_t CloseMic() override { return Set(m_IsMicOpen, false); }
    void SetSpeakerVolume(int32_t volume) override { Set(m_SpeakerVolume, volume); }
    void SetMicVolume(int32_t volume) override { Set(m_MicVolume, volume); }
    void ForbidMemberVoice(int32_t memberId, bool isForbidden, const std::string& roomName) override;
    void Pause() override { Set(m_IsPaused, true); }
    void Resume() override { Set(m_IsPaused, false); }

private:
    struct Member {
        HeardVoice voice;
        bool hasSpoken = false; // since the last Poll
    };

    template <typename T>
    int32_t Set(T& value, T wanted) {
        const std::lock_guard guard(m_Lock);
        value = wanted;
        m_News.notify_one();
        return 0;
    }

    // On the main thread.
    void Leave();
    void TellWhomToHear();
    void FollowRoom();
    void TellSpeakers();

    // On the thread.
    void Run();
    void SpeakOrTell();
    bool IsMicWanted() const { return m_IsMicOpen && !m_IsPaused && m_Member != NOBODY; }
    void Speak();
    void Play();
    bool Mix(Speech::Frame& mixed);
    std::optional<Speech::Frame> TakePlayed();

    static constexpr int32_t NOBODY = -1;
    const Ways m_Ways;

    // The main thread's own.
    enum class Step : uint8_t { OUTSIDE, ASKING, INSIDE };
    Listener* m_Listener = nullptr;
    std::string m_Room;                // where the player wants to be, if anywhere
    std::optional<std::string> m_Left; // not told yet
    Step m_Step = Step::OUTSIDE;
    int64_t m_Patience = 0, m_AskingEnd = 0; // nanoseconds
    int32_t m_OwnMember = NOBODY;
    std::set<int32_t> m_Wanted;             // whom the player wants to hear
    std::map<int32_t, int64_t> m_LastWords; // when, by member
    std::set<int32_t> m_Speaking;

    // Everybody's, under the lock.
    std::mutex m_Lock;
    std::condition_variable m_News;
    int32_t m_Member = NOBODY; // as the server says
    bool m_IsSpeakerOpen = false, m_IsMicOpen = false, m_IsPaused = false, m_IsEnding = false;
    bool m_IsMicMissing = false, m_HasSpoken = false; // since the last Poll
    int32_t m_SpeakerVolume = 100, m_MicVolume = 100; // percent
    std::map<int32_t, Member> m_Members;              // who has said something
    std::unique_ptr<SoundStream> m_Stream;
    std::deque<Speech::Frame> m_Played; // which the microphone is about to hear, too

    // The thread's own.
    std::unique_ptr<Microphone> m_Mic;
    std::optional<SpokenVoice> m_Voice;
    uint32_t m_NextFrame = 0;
    int32_t m_EchoLeft = 0; // frames

    std::thread m_Thread;
};

} // namespace client
