/*
 * Sends made-up speech through the speaking and the hearing half of the voice code and judges what
 * comes out by its loudness. The first test puts a network that delays and loses packets between
 * the two and counts gaps in the words. The second feeds others' words back into the microphone
 * and compares the result with and without knowledge of what the loudspeakers played.
 */
#include "show/voice/heard_voice.h"
#include "show/voice/spoken_voice.h"
#include "support/tone.h"

#include <cmath>
#include <gtest/gtest.h>
#include <random>
#include <vector>

namespace client {
namespace {

struct Packet {
    uint32_t frame;
    std::string speech;
};

// One word after the other, with as much silence between them.
std::vector<std::vector<Packet>> Speak(int32_t frameCount, int32_t wordLength) {
    SpokenVoice voice(0);
    std::vector<std::vector<Packet>> sent;
    for (int32_t i = 0; i < frameCount; ++i) {
        Speech::Frame said{};
        // With a word length of 50, frames 0 to 49 hold a tone, 50 to 99 silence, and so on.
        if (i / wordLength % 2 == 0)
            said = Tone::At(i * Speech::FRAME);
        // Each frame gets an entry, even if nothing is sent, so that the index remains the time of
        // sending.
        std::vector<Packet>& packets = sent.emplace_back();
        voice.Speak(said, nullptr, [&](uint32_t frame, std::string_view speech) {
            packets.push_back({frame, std::string(speech)});
        });
    }
    return sent;
}

// Each frame is wanted 20 ms after the one before it, whatever the network does meanwhile.
TEST(HeardVoiceTest, WordsComeWholeThroughABadNetwork) {
    constexpr int32_t WORD = 50, COUNT = 20 * WORD;
    const auto sent = Speak(COUNT, WORD);
    for (const double loss : {0.0, 0.05}) {
        // A fixed seed repeats the same losses and delays at each run.
        std::mt19937 random(3);
        HeardVoice voice;
        std::vector<std::vector<Packet>> onTheWay(COUNT + 3);
        int32_t packetCount = 0, tones = 0, gaps = 0;
        for (int32_t i = 0; i < COUNT; ++i) {
            for (const Packet& packet : sent[size_t(i)]) {
                ++packetCount;
                if (!std::bernoulli_distribution(loss)(random))
                    onTheWay[size_t(i) + random() % 2].push_back(packet);
            }
            for (const Packet& packet : onTheWay[size_t(i)])
                voice.Receive(packet.frame, packet.speech);
            Speech::Frame heard;
            const bool isThere = voice.Next(heard) && Tone::Loudness(heard) > 0.1f;
            tones += isThere;
            const int32_t place = i % (2 * WORD);
            // Only places 11 to 49 of a word count as gaps. The beginning is left out, as the
            // listener may lag behind the speaker.
            gaps += !isThere && place > 10 && place < WORD;
        }
        // Of 1000 frames 500 hold words. Fewer than 750 packets may be sent, fewer than 10 gaps
        // heard and fewer than 600 frames sound.
        EXPECT_LT(packetCount, COUNT * 3 / 4); // silence isn't sent
        EXPECT_LT(gaps, COUNT / 100);
        EXPECT_LT(tones, COUNT * 3 / 5);
    }
}

// The loudspeakers' words come back through the microphone, later and not as loud. Whoever said them would
// hear himself.
TEST(SpokenVoiceTest, LeavesOutWhatOthersSay) {
    constexpr size_t DELAY = 4, COUNT = 500; // frames
    constexpr int32_t WORD = 15;
    std::mt19937 random(5);
    std::vector<Speech::Frame> heard(COUNT);
    for (size_t i = 0; i < COUNT; ++i)
        for (int16_t& sample : heard[i])
            sample = int16_t(i / WORD % 2 == 0 ? int32_t(random() % 16000) - 8000 : 0);
    const auto loudness = [&](bool isKnown) {
        SpokenVoice voice(0);
        HeardVoice other;
        double sum = 0;
        // The microphone picks up what was played four frames earlier at half the strength.
        // Starting at DELAY keeps the unsigned index from wrapping.
        for (size_t i = DELAY; i < COUNT; ++i) {
            Speech::Frame said = heard[i - DELAY];
            for (int16_t& sample : said)
                sample /= 2;
            voice.Speak(said, isKnown ? &heard[i] : nullptr,
                        [&](uint32_t frame, std::string_view speech) { other.Receive(frame, speech); });
            Speech::Frame back;
            if (other.Next(back) && i > COUNT / 2) // it has learnt the way by then
                for (const int16_t sample : back)
                    sum += double(sample) * sample;
        }
        return std::sqrt(sum);
    };
    // Both runs pass through the same codec, so its own losses weigh on both sides and the ratio
    // shows what the known sound takes away.
    EXPECT_LT(loudness(true), loudness(false) / 10);
}

} // namespace
} // namespace client
