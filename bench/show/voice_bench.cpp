/*
 * Measures the path of a voice in parts and as a whole. Speak and Hear time its two ends alone,
 * and BareCodec gives Opus by itself for comparison. FromMouthToEar puts a server, a lossy relay
 * and two clients into one process: the beeps of one client's microphone go through the relay to
 * the server and back through it to the other client, where an Ear notes when they begin. A single
 * loop serves these four in turn.
 */
#include "local_server/battles/battle_rooms.h"
#include "net/room/battle_connection.h"
#include "show/voice/voice_service.h"
#include "support/beeps.h"
#include "support/lossy_relay.h"

#include <benchmark/benchmark.h>
#include <opus/opus.h>

// What 20 ms of speech cost, against the bare codec; and how long a word needs from one client's microphone
// by way of the server to another's loudspeakers. Goals: 400 us for both ends together, and 150 ms.

namespace client {
namespace {

using namespace ClientBattleCSharpMessage;

void Speak(benchmark::State& state) { // while another speaks, too
    SpokenVoice voice(0);
    int64_t sample = 0, byteCount = 0;
    for (auto _ : state) {
        Speech::Frame said = Tone::At(sample += Speech::FRAME);
        const Speech::Frame heard = said;
        voice.Speak(said, &heard,
                    [&](uint32_t, std::string_view speech) { byteCount += int64_t(speech.size()); });
    }
    benchmark::DoNotOptimize(byteCount);
}
BENCHMARK(Speak);

void Hear(benchmark::State& state) {
    std::vector<std::string> speech;
    SpokenVoice voice(0);
    for (int64_t i = 0; i < 20; ++i) {
        Speech::Frame said = Tone::At(i * Speech::FRAME);
        // Copied into strings before the timing starts, so the loop below pays only for the
        // receiving end.
        voice.Speak(said, nullptr, [&](uint32_t, std::string_view frame) { speech.emplace_back(frame); });
    }
    HeardVoice other;
    uint32_t frame = 100;
    Speech::Frame heard;
    for (auto _ : state) {
        // One frame in and one out per round, as in a steady stream. The frame numbers keep rising
        // while the speech repeats: with 20 frames recorded, 100 and 120 both carry the first.
        other.Receive(frame, speech[frame % speech.size()]);
        ++frame;
        benchmark::DoNotOptimize(other.Next(heard));
    }
}
BENCHMARK(Hear);

void BareCodec(benchmark::State& state) { // one frame there and back
    // Encoder and decoder carry state from frame to frame, so one pair serves the whole loop.
    OpusEncoder* encoder = opus_encoder_create(Speech::RATE, 1, OPUS_APPLICATION_VOIP, nullptr);
    OpusDecoder* decoder = opus_decoder_create(Speech::RATE, 1, nullptr);
    int64_t sample = 0;
    for (auto _ : state) {
        Speech::Frame said = Tone::At(sample += Speech::FRAME);
        uint8_t bytes[256];
        const int32_t size = opus_encode(encoder, said.data(), Speech::FRAME, bytes, sizeof bytes);
        benchmark::DoNotOptimize(opus_decode(decoder, bytes, size, said.data(), Speech::FRAME, 0));
    }
    opus_encoder_destroy(encoder);
    opus_decoder_destroy(decoder);
}
BENCHMARK(BareCodec);

// A client of which only the voice is there.
class Talker : VoiceEngine::Listener {
public:
    Talker(int32_t port, uint32_t authKey) {
        m_Connection.Run([this, authKey](ConnectionThread::Event event) {
            if (event == ConnectionThread::Event::CONNECTED)
                Send(Kestlow::Serialize::Encode(Msg_ShakeHands{{}, authKey}, Msg_ShakeHands::s_Info.id),
                     true);
        });
        m_Connection.Connect("127.0.0.1", port);
        m_Service.StartRealTime(*this);
        m_Service.JoinTeamRoom("room", 15000);
    }
    // Runs before the members go, while m_Service, to which arriving payloads are handed, still
    // stands. After that m_Service goes before m_Connection, through which it sends.
    ~Talker() { m_Connection.Quit(); }
    void Poll() {
        m_Connection.HandleEvents(10);
        m_Service.Poll();
    }
    bool IsInside() const { return m_IsInside; }

    VoiceService& Service() { return m_Service; }

private:
    void Send(const std::string& payload, bool isReliable) {
        using Delivery = BattleConnection::Delivery;
        m_Connection.Send(payload, isReliable ? Delivery::RELIABLE_ORDERED : Delivery::UNORDERED);
    }
    void OnJoinRoomComplete(const VoiceEngine::RoomReport& report) override { m_IsInside = report.IsDone; }
    void OnQuitRoomComplete(const VoiceEngine::RoomReport&) override {}
    void OnMemberVoice(std::span<const VoiceEngine::MemberState>) override {}
    void OnMicMissing() override {}

    std::atomic<bool> m_IsKnown = false;
    bool m_IsInside = false;
    BattleConnection m_Connection{[this](std::string_view payload) {
        // The first byte of a payload is the message's id, so a payload must not be empty. Once
        // the handshake is answered the flag stays true, whatever comes later.
        m_IsKnown = m_IsKnown || payload[0] == Msg_ShakeHandsRet::s_Info.id;
        m_Service.Receive(payload);
    }};
    VoiceService m_Service{{[this] { return m_IsKnown.load(); },
                            [this](const std::string& packet, bool isReliable) { Send(packet, isReliable); },
                            [] { return std::make_unique<BeepingMicrophone>(); }}};
};

void FromMouthToEar(benchmark::State& state) { // with so many percent of the datagrams lost, there and back
    BattleRooms rooms("127.0.0.1");
    BattleRoom::Info info;
    info.rules.isTeamBattle = true; // only mates hear each other unasked
    for (int32_t i = 1; i <= 2; ++i) {
        CommonMessage::Msg_User& user = info.users.emplace_back();
        user.UserId = i;
        user.Guid = uint64_t(i);
    }
    const BattleRoom& room = rooms.Open(info);
    LossyRelay relay(rooms.Port(), double(state.range(0)) / 100, 0);
    Ear ear;
    // The keys come from the opened room, since info was filled without them. Both clients connect
    // to the relay's port, not the server's, so that their datagrams can get lost.
    Talker one(relay.Port(), room.GetInfo().users[0].AuthKey),
        other(relay.Port(), room.GetInfo().users[1].AuthKey);
    // Waiting has to go through here: a plain sleep would leave the server, the relay and both
    // clients unserved.
    const auto until = [&](auto isTrue) {
        while (!isTrue()) {
            rooms.Serve();
            relay.Serve();
            one.Poll();
            other.Poll();
            usleep(200);
        }
    };
    until([&] { return one.IsInside() && other.IsInside(); });
    one.Service().OpenMic();
    other.Service().OpenSpeaker();
    other.Service().ForbidMemberVoice(1, false, "room");
    constexpr int64_t WARM_UP = 3 * Beeps::SECOND;
    until([&, end = Beeps::Now() + WARM_UP] { return Beeps::Now() > end; });
    for (auto _ : state) {
        // The next whole second, at which a beep is taken to start: at 7.3 s that is 8 s, and a
        // beginning heard at 8.12 s gives 120 ms. If that beep is lost, the next one ends the
        // wait, with about 1120 ms. The delay must stay below a second, or an earlier beep would
        // pass for this one.
        const int64_t beep = (Beeps::Now() / Beeps::SECOND + 1) * Beeps::SECOND;
        until([&] { return ear.LastBeginning() > beep; });
        state.SetIterationTime(double(ear.LastBeginning() - beep) / double(Beeps::SECOND));
    }
}
// What counts is the time given to SetIterationTime. Each round waits for a new whole second, so
// 20 rounds take about 20 s for each rate of loss.
BENCHMARK(FromMouthToEar)->Arg(0)->Arg(5)->Iterations(20)->UseManualTime()->Unit(benchmark::kMillisecond);

} // namespace
} // namespace client
