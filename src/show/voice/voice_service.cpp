/*
 * Carries a room's voices in packets. The main thread's requests set flags and send control
 * packets, Receive hands arriving frames to their members, and a thread of its own in Run reads
 * the microphone, sends speech, and mixes and plays what others say. They share members and flags
 * under m_Lock, and m_News wakes the worker. The steps OUTSIDE, ASKING and INSIDE change on the
 * main thread, where Poll moves them on and tells the listener.
 */
#include "show/voice/voice_service.h"

#include "core/clock.h"
#include "core/log_util.h"
#include "engine/sound/sound_device.h"
#include "protocol/voice_packet.h"

#include <algorithm>
#include <utility>

namespace client {

namespace {

using Kind = VoicePacket::Kind;

constexpr std::chrono::milliseconds WORK_INTERVAL{5};
constexpr int64_t MILLISECOND = 1'000'000;        // nanoseconds
constexpr int64_t BREATH = 400 * MILLISECOND;     // between two words; who needs no longer still speaks
constexpr size_t LEAST_AHEAD = Speech::RATE / 33; // samples, so that the device always has some
constexpr size_t MOST_MEMBERS = 64;               // no battle has more people
constexpr size_t MOST_PLAYED = 6;                 // frames that the microphone is behind the loudspeakers
constexpr int32_t ECHO_TIME = 15;                 // frames until the last one has faded

int16_t Limited(int32_t sample) {
    return static_cast<int16_t>(std::clamp(sample, INT16_MIN, INT16_MAX));
}

} // namespace

// The thread starts right here and uses the other members, so m_Thread has to be declared after
// them.
VoiceService::VoiceService(Ways ways) : m_Ways(std::move(ways)), m_Thread([this] { Run(); }) {}

VoiceService::~VoiceService() {
    Set(m_IsEnding, true);
    m_Thread.join();
}

// ---- the main thread's

int32_t VoiceService::JoinTeamRoom(const std::string& roomName, int32_t timeoutMilliseconds) {
    m_Room = roomName;
    m_Patience = timeoutMilliseconds * MILLISECOND;
    // Nothing is sent in this case: m_Member is still known, so the next Poll reports the join at
    // once. From outside, FollowRoom sends ENTER on the next Poll with an open connection.
    if (m_Step == Step::INSIDE)
        m_Step = Step::ASKING; // tells once more who this is
    return 0;
}

int32_t VoiceService::QuitRoom(const std::string&, int32_t) {
    if (m_Step != Step::OUTSIDE)
        m_Ways.Send(VoicePacket{Kind::LEAVE}.Write(), true);
    Leave();
    m_Room.clear();
    return 0;
}

void VoiceService::Leave() {
    // m_Room itself stays, so after a lost connection FollowRoom asks for the same room again once
    // it is open. QuitRoom clears the name, but only after this copy is made for the report.
    m_Left = m_Room;
    m_Step = Step::OUTSIDE;
    m_OwnMember = NOBODY;
    m_Wanted.clear();
    // m_Speaking isn't cleared, so the next TellSpeakers sees a difference and reports that nobody
    // speaks.
    m_LastWords.clear();
    const std::lock_guard guard(m_Lock);
    m_Member = NOBODY;
    m_IsSpeakerOpen = m_IsMicOpen = m_HasSpoken = false;
    m_Members.clear();
    m_Stream.reset();
    m_News.notify_one();
}

int32_t VoiceService::OpenSpeaker() {
    Set(m_IsSpeakerOpen, true);
    TellWhomToHear();
    return 0;
}

int32_t VoiceService::CloseSpeaker() {
    Set(m_IsSpeakerOpen, false);
    TellWhomToHear();
    m_LastWords.clear();
    // Cleared together with m_LastWords, so TellSpeakers reports no change for this; VoiceManager
    // empties its own table on success.
    m_Speaking.clear();
    return 0;
}

void VoiceService::ForbidMemberVoice(int32_t memberId, bool isForbidden, const std::string&) {
    if (isForbidden ? m_Wanted.erase(memberId) == 0 : !m_Wanted.insert(memberId).second)
        return;
    TellWhomToHear();
    const std::lock_guard guard(m_Lock);
    m_Members.erase(memberId); // what he said until now
}

void VoiceService::TellWhomToHear() {
    // The packet carries the whole list rather than a change, and an empty one while the speaker
    // is closed.
    std::string members;
    for (const int32_t member : m_Wanted)
        if (m_IsSpeakerOpen && members.size() < VoicePacket::MOST_BODY)
            VoicePacket::AddNumber(members, static_cast<uint32_t>(member));
    m_Ways.Send(VoicePacket{Kind::HEAR, 0, 0, members}.Write(), true);
}

void VoiceService::Poll() {
    FollowRoom();
    TellSpeakers();
    const bool isMicMissing = [this] {
        const std::lock_guard guard(m_Lock);
        return std::exchange(m_IsMicMissing, false);
    }();
    if (isMicMissing)
        m_Listener->OnMicMissing();
}

void VoiceService::FollowRoom() {
    const bool isOpen = m_Ways.IsOpen();
    if (m_Step != Step::OUTSIDE && !isOpen)
        Leave();
    if (const auto room = std::exchange(m_Left, std::nullopt))
        m_Listener->OnQuitRoomComplete({true, 0, *room, NOBODY});
    const int64_t now = Clock::MonotonicNanoseconds();
    if (m_Step == Step::OUTSIDE && isOpen && !m_Room.empty()) {
        m_Step = Step::ASKING;
        m_AskingEnd = now + m_Patience;
        // Comes before the request goes out, because Receive may store the answer right after it.
        Set(m_Member, NOBODY); // whatever an earlier answer said
        m_Ways.Send(VoicePacket{Kind::ENTER}.Write(), true);
    }
    if (m_Step != Step::ASKING)
        return;
    {
        const std::lock_guard guard(m_Lock);
        m_OwnMember = m_Member;
    }
    if (m_OwnMember != NOBODY) {
        // Set before the listener is told, since VoiceManager may call QuitRoom from there, and
        // setting it afterwards would undo that. The lock is released by now because Leave takes
        // it.
        m_Step = Step::INSIDE;
        m_Listener->OnJoinRoomComplete({true, 0, m_Room, m_OwnMember});
    } else if (now > m_AskingEnd) {
        constexpr int32_t NO_ANSWER = 1;
        m_Step = Step::OUTSIDE;
        // Taking the name out of m_Room keeps the next Poll from asking again by itself.
        m_Listener->OnJoinRoomComplete({false, NO_ANSWER, std::exchange(m_Room, {}), NOBODY});
    }
}

void VoiceService::TellSpeakers() {
    const int64_t now = Clock::MonotonicNanoseconds();
    {
        const std::lock_guard guard(m_Lock);
        if (std::exchange(m_HasSpoken, false))
            m_LastWords[m_OwnMember] = now;
        for (auto& [id, member] : m_Members)
            if (std::exchange(member.hasSpoken, false))
                m_LastWords[id] = now;
    }
    // Bridges the gaps between words: who was last heard at 1000 ms still counts at 1400 ms and
    // drops out just after.
    std::erase_if(m_LastWords, [&](const auto& words) { return now > words.second + BREATH; });
    std::set<int32_t> speaking;
    std::vector<MemberState> states;
    for (const auto& [id, time] : m_LastWords) {
        speaking.insert(id);
        states.push_back({id, 1});
    }
    if (std::exchange(m_Speaking, speaking) != speaking)
        m_Listener->OnMemberVoice(states);
}

// ---- the connection's

void VoiceService::Receive(std::string_view payload) {
    const auto packet = VoicePacket::Read(payload);
    if (!packet)
        return;
    const std::lock_guard guard(m_Lock);
    if (packet->kind == Kind::ENTER)
        m_Member = packet->member;
    if (packet->kind != Kind::SPEECH || !m_IsSpeakerOpen || m_IsPaused || !SoundDevice::Current())
        return;
    // With 64 members known, frames of a further one are dropped while the known ones still get
    // through.
    if (m_Members.size() < MOST_MEMBERS || m_Members.contains(packet->member))
        m_Members[packet->member].voice.Receive(packet->frame, packet->body);
    m_News.notify_one();
}

// ---- the work beside

void VoiceService::Run() {
    const auto isSpeaking = [](const auto& member) { return !member.second.voice.IsSilent(); };
    std::unique_lock lock(m_Lock);
    while (!m_IsEnding) {
        lock.unlock();
        SpeakOrTell();
        Play();
        lock.lock();
        // A notification sent during the work finds nobody waiting, so the flag is read again;
        // otherwise the thread could sleep on and the destructor would wait for it forever.
        if (m_IsEnding)
            return;
        // Looks in at least every 5 ms while there is a microphone or a voice to serve, and
        // otherwise sleeps until notified. The check and the wait share one lock, so speech that
        // Receive adds isn't missed in between. Waking without cause costs just one more round.
        if (m_Mic || IsMicWanted() || std::ranges::any_of(m_Members, isSpeaking))
            m_News.wait_for(lock, WORK_INTERVAL);
        else
            m_News.wait(lock);
    }
}

void VoiceService::SpeakOrTell() {
    try {
        Speak();
    } catch (const std::exception& error) {
        LogUtil::DebugLog("nobody hears the player: {0}", error.what());
        // Closing it and clearing m_IsMicOpen keeps the next round from failing again at once;
        // Poll then tells the listener, once.
        m_Mic.reset();
        const std::lock_guard guard(m_Lock);
        m_IsMicOpen = false;
        m_IsMicMissing = true;
    }
}

void VoiceService::Speak() {
    int32_t volume;
    {
        const std::lock_guard guard(m_Lock);
        volume = IsMicWanted() ? m_MicVolume : -1;
    }
    if (volume < 0) {
        m_Mic.reset();
        return;
    }
    if (!m_Mic) {
        m_Mic = m_Ways.OpenMic();
        // Numbers go on from the last opening, so listeners don't take the new frames for
        // overtaken ones. What was played before is dropped below, because it doesn't match what
        // this microphone hears.
        m_Voice.emplace(m_NextFrame);
        const std::lock_guard guard(m_Lock);
        m_Played.clear();
    }
    const auto send = [this](uint32_t frame, std::string_view speech) {
        m_Ways.Send(VoicePacket{Kind::SPEECH, 0, frame, speech}.Write(), false);
        const std::lock_guard guard(m_Lock);
        m_HasSpoken = true;
    };
    for (Speech::Frame said; m_Mic->Read(said);) {
        for (int16_t& sample : said)
            sample = Limited(sample * volume / 100);
        const auto played = TakePlayed();
        m_Voice->Speak(said, played ? &*played : nullptr, send);
        m_NextFrame = m_Voice->NextFrame();
    }
}

// What the loudspeakers got while the microphone heard its next frame; nothing after some silence.
std::optional<Speech::Frame> VoiceService::TakePlayed() {
    const std::lock_guard guard(m_Lock);
    Speech::Frame played{};
    if (!m_Played.empty()) {
        played = m_Played.front();
        m_Played.pop_front();
    }
    // A frame with sound sets 15 and leaves 14, so up to 14 silent ones still go to the echo
    // canceller while the room fades; after that it gets nothing.
    if (std::ranges::any_of(played, [](int16_t sample) { return sample != 0; }))
        m_EchoLeft = ECHO_TIME;
    if (m_EchoLeft == 0)
        return std::nullopt;
    --m_EchoLeft;
    return played;
}

// While the microphone is open silence is played, too, so that the way from here to there stays equally long.
void VoiceService::Play() {
    const std::lock_guard guard(m_Lock);
    if (!m_IsSpeakerOpen || m_IsPaused || !SoundDevice::Current())
        return m_Stream.reset();
    if (m_Stream && m_Stream->IsLost())
        m_Stream.reset();
    Speech::Frame mixed;
    // Mix takes frames out of the members' buffers, so it is asked only when there is room. An
    // empty stream gets 320 silent and 320 mixed samples, and 640 is above the 484 of LEAST_AHEAD,
    // so one round is enough.
    while ((!m_Stream || m_Stream->Waiting() < LEAST_AHEAD) && (Mix(mixed) || m_Mic)) {
        if (!m_Stream)
            m_Stream = std::make_unique<SoundStream>(Speech::RATE);
        if (m_Stream->Waiting() == 0)
            m_Stream->Add(Speech::Frame{}); // the next frames may come a little later than this one
        m_Stream->Add(mixed);
        m_Played.push_back(mixed);
        // Keeps the latest 120 ms, also while no microphone takes them out.
        if (m_Played.size() > MOST_PLAYED)
            m_Played.pop_front();
    }
}

// False when all are silent.
bool VoiceService::Mix(Speech::Frame& mixed) {
    // Added up in 32 bits and limited only at the end: 64 voices of at most 32768 give 2097152,
    // which still fits when multiplied by a volume of 100.
    std::array<int32_t, Speech::FRAME> sum{};
    bool hasAny = false;
    for (auto& [id, member] : m_Members) {
        Speech::Frame heard;
        if (!member.voice.Next(heard))
            continue;
        // Set when a frame is mixed, not when it arrives, so TellSpeakers shows a member as
        // speaking about when he is heard.
        hasAny = member.hasSpoken = true;
        std::ranges::transform(sum, heard, sum.begin(), std::plus());
    }
    std::ranges::transform(sum, mixed.begin(),
                           [this](int32_t sample) { return Limited(sample * m_SpeakerVolume / 100); });
    return hasAny;
}

} // namespace client
