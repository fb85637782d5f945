/*
 * Checks by ear, so to speak: the sources play into a device that renders to memory, and the tests
 * judge the loudness of the samples. Hear runs one engine frame, so that the sources act on what a
 * test has just changed, then renders 0.1 s and measures its second half. Many tests therefore
 * call it once to let a change settle and once more to measure. The last two tests do without the
 * fixture: one loses its loudspeakers and gets new ones, the other has no device at all. Volumes
 * and the frame length are set through static calls, so tests put them back.
 */
#include "engine/make_sound.h"
#include "engine/scene_fixture.h"
#include "engine/sound/audio_source.h"
#include "support/fake_clock.h"
#include "support/wait_until.h"

#include <filesystem>
#include <fstream>
#include <unistd.h>

namespace client {

namespace {

// Hears what the sources play, frame by frame, without a device.
class SoundTest : public SceneTest {
protected:
    // Runs before m_Device is destroyed, so the sources go while their device still exists.
    ~SoundTest() override { NodeTree::Clear(); }

    static AudioSource* Add(float seconds) {
        auto source = Node::Create("Source")->AddComponent<AudioSource>();
        source->m_Clip = std::make_shared<AudioClip>("Tone", MakeTone(seconds));
        return source;
    }

    static constexpr float SILENCE = 1e-3f; // rounding leaves a little noise

    struct Loudness {
        float left = 0, right = 0; // 1: as loud as can be
        float Both() const { return (left + right) / 2; }
    };
    // Of the end of the next frame.
    Loudness Hear() {
        Engine::RunFrame();
        std::vector<int16_t> samples = m_Device.Render(0.1f);
        Loudness loudness;
        // Samples alternate left and right, so the start has to be even: 10 values give 4, not 5.
        // Were it odd, the two sides would be swapped.
        size_t begin = samples.size() / 4 * 2;
        for (size_t i = begin; i < samples.size(); i += 2) {
            loudness.left += float(samples[i]) * float(samples[i]);
            loudness.right += float(samples[i + 1]) * float(samples[i + 1]);
        }
        // The root of the mean square, times the root of 2, is the height of a sine. One with a
        // peak of 16384 has a mean square of 16384² / 2 and comes out as 0.5.
        auto root = [&](float sum) {
            return std::sqrt(2 * sum / float((samples.size() - begin) / 2)) / 32768;
        };
        return {root(loudness.left), root(loudness.right)};
    }

    SoundDevice m_Device{SoundDevice::Target::MEMORY};
};

TEST_F(SoundTest, VolumesFadeAndDelaysWait) {
    // Two seconds outlast the test: 18 frames of 0.1 s without the paused ones, less the delay of
    // 0.15 s, use up 1.65 s.
    AudioSource* source = Add(2);
    EXPECT_LT(Hear().Both(), SILENCE);
    source->PlayDelayed(0.15f);
    EXPECT_LT(Hear().Both(), SILENCE);
    EXPECT_TRUE(source->IsPlaying());
    // The measured half of this second frame spans 0.15 to 0.2 s, just after the delay. A source
    // that still waits already counts as playing.
    float full = Hear().Both();
    EXPECT_GT(full, 0.2f);
    for (float volume : {0.8f, 0.5f, 0.2f, 0.0f}) {
        source->m_Volume = volume;
        // Not measured, since the volume is still on its way to the new value.
        Hear();
        EXPECT_NEAR(Hear().Both(), full * volume, 0.02f);
    }
    source->m_Volume = 1;
    AudioListener::SetVolume(0.5f);
    Hear();
    EXPECT_NEAR(Hear().Both(), full * 0.5f, 0.02f);
    // Back to 1, or the comparison with the full loudness further down would find half of it.
    AudioListener::SetVolume(1);
    AudioListener::SetEffectVolume(0);
    Hear();
    EXPECT_LT(Hear().Both(), SILENCE);
    // As music the source no longer heeds the effect volume, which is still 0 here.
    source->m_IsMusic = true;
    Hear();
    EXPECT_NEAR(Hear().Both(), full, 0.02f);
    AudioListener::SetEffectVolume(1);

    source->Pause();
    Hear();
    EXPECT_LT(Hear().Both(), SILENCE);
    EXPECT_FALSE(source->IsPlaying());
    source->Resume();
    Hear();
    EXPECT_GT(Hear().Both(), 0.2f);
    source->GetNode()->SetActive(false);
    // No frame to settle this time: the end of the very next one has to be silent.
    EXPECT_LT(Hear().Both(), SILENCE);
}

TEST_F(SoundTest, ClipsEndUnlessTheyGoRound) {
    for (float length : {0.3f, 4.5f}) { // the longer one is unpacked while it plays
        AudioSource* source = Add(length);
        source->Play();
        int32_t frames = 0;
        // The limit of 100 frames, 10 s, ends the loop even if the clip never does.
        while (source->IsPlaying() && frames < 100) {
            // The last 0.2 s may be quiet, as the clip can end within a measured frame. With 0.3
            // s, frame 0 must be loud and frame 2 need not be.
            EXPECT_TRUE(Hear().Both() > 0.2f || frames * 0.1f > length - 0.2f) << frames;
            ++frames;
        }
        EXPECT_NEAR(float(frames) * 0.1f, length, 0.25f);
        source->m_IsLoop = true;
        source->Play();
        // 6 s: twenty rounds of the short clip, and past the end of the long one.
        for (int32_t i = 0; i < 60; ++i)
            ASSERT_GT(Hear().Both(), 0.15f) << i;
        // The looping source has to go, or it would sound through the next length's measurements.
        source->GetNode()->DestroyNow();
    }
}

TEST_F(SoundTest, WhatIsFarIsQuietAndHasASide) {
    Node* ear = Node::Create("Ear");
    ear->AddComponent<AudioListener>();
    AudioSource* source = Add(2);
    source->m_IsLoop = true;
    source->m_SpatialBlend = 1;
    source->Play();
    auto hearAt = [&](Vector3 place) {
        source->GetNode()->SetPosition(place);
        Hear();
        return Hear();
    };
    Loudness ahead = hearAt({0, 0, 1}), far = hearAt({0, 0, 4}), right = hearAt({1, 0, 0});
    EXPECT_NEAR(ahead.left, ahead.right, 0.02f);
    // Four times as far is a quarter as loud.
    EXPECT_NEAR(far.Both(), ahead.Both() / 4, 0.02f);
    EXPECT_GT(right.right, right.left * 3);
    ear->SetEuler({0, 180, 0});
    // The ear has turned round, so what was on its right is now on its left.
    EXPECT_GT(hearAt({1, 0, 0}).left, right.left * 3);
    source->m_SpatialBlend = 0;
    // Without spatial blend neither distance nor side counts: 90 away sounds like 1 away.
    EXPECT_NEAR(hearAt({90, 0, 0}).Both(), ahead.Both(), 0.03f);
}

TEST_F(SoundTest, NothingSoundsInTheBackgroundAndNothingBeginsAnew) {
    AudioSource *before = Add(2), *meanwhile = Add(2);
    before->Play();
    Hear();
    auto isSilent = [&] {
        std::vector<int16_t> samples = m_Device.Render(0.5f);
        // Leaves out the first 5000 samples of each side, in which the sound may still fade. The
        // 0.5 s must yield more than that. The bound of 30 in 32768 is a little below SILENCE.
        return std::ranges::all_of(samples.begin() + 10000, samples.end(),
                                   [](int16_t sample) { return std::abs(sample) < 30; });
    };
    for (int32_t i = 0; i < 3; ++i) {
        Engine::SetPaused(true);
        // What is started or resumed during the pause must stay silent until the pause ends.
        meanwhile->Play();
        before->Pause();
        before->Resume();
        EXPECT_TRUE(isSilent());
        Engine::SetPaused(false);
        before->OnPause(false); // told once more
        EXPECT_GT(Hear().Both(), 0.2f);
    }
    // It has played 0.4 s, and the one begun last 0.1 s.
    meanwhile->Stop();
    int32_t frames = 0;
    for (; before->IsPlaying(); ++frames)
        Hear();
    // 2 s less 0.4 s leave about 16 frames. Had the 1.5 s rendered during the pauses counted too,
    // one would be left.
    EXPECT_NEAR(frames, 17, 2);
}

TEST_F(SoundTest, StoppingDoesNotClick) {
    AudioSource* source = Add(2);
    source->Play();
    Hear();
    source->Stop();
    std::vector<int16_t> samples = m_Device.Render(0.2f);
    int32_t steepest = 0;
    // Compares each left sample with the left one before it, two places back.
    for (size_t i = 2; i < samples.size(); i += 2)
        steepest = std::max(steepest, std::abs(samples[i] - samples[i - 2]));
    EXPECT_GT(steepest, 500);  // it still sounds for a moment
    // A loudness above 0.2 means a peak above 6500, so cutting the tone off at its crest would be
    // a far bigger step than this.
    EXPECT_LT(steepest, 1500); // as steep as the tone itself at most
    EXPECT_LT(std::abs(samples.back()), 2);
}

TEST_F(SoundTest, OneChannelIsAsLoudAsTwo) {
    std::vector<float> loudness;
    for (int32_t channelCount : {1, 2}) {
        AudioSource* source = Add(1);
        source->m_Clip = std::make_shared<AudioClip>("Tone", MakeTone(1, 440, channelCount));
        source->Play();
        Hear();
        loudness.push_back(Hear().Both());
        source->Stop();
        // Lets the stopped source fade out, so that it adds nothing to the next measurement.
        Hear();
    }
    EXPECT_NEAR(loudness[0] / loudness[1], 1, 0.03f);
}

// Loudspeakers that write a file instead. Where its disk is full they are gone, as if somebody had pulled
// them out.
class Loudspeakers : public testing::Environment {
public:
    void SetUp() override { // before any test: the sound library reads its settings once
        const std::string settings = File() + ".conf";
        // The stream is a temporary, so the settings are written and closed by the end of this
        // line.
        std::ofstream(settings) << "drivers = wave\n[wave]\nfile = " << File() << "\n";
        setenv("ALSOFT_CONF", settings.c_str(), 1);
    }
    // XDG_DATA_HOME has to be set before this is called.
    static std::string File() { return std::getenv("XDG_DATA_HOME") + std::string("/sound"); }
    // The library keeps opening the same file name, and the link decides where that leads. The old
    // link must go first, as create_symlink fails on a name that exists.
    static void Connect(const std::string& target) {
        std::filesystem::remove(File());
        std::filesystem::create_symlink(target, File());
    }
};
// The test framework owns the object and deletes it. Being initialised with the program's globals,
// it is registered before the tests run.
[[maybe_unused]] const auto* const LOUDSPEAKERS = testing::AddGlobalTestEnvironment(new Loudspeakers);

TEST(LostSoundTest, MusicGoesOnOverTheNextLoudspeakers) {
    const std::string recorded = Loudspeakers::File() + ".wav";
    // Every write to /dev/full fails for want of space, which is how the device gets lost.
    Loudspeakers::Connect("/dev/full");
    SoundDevice device(SoundDevice::Target::SPEAKERS);
    FakeClock clock;
    Clock::SetFixedDelta(0.1f);
    auto source = Node::Create("Source")->AddComponent<AudioSource>();
    source->m_Clip = std::make_shared<AudioClip>("Music", MakeTone(6)); // unpacked while it plays
    source->m_IsLoop = true;
    source->Play();
    const auto runUntil = [&](bool isHeard) {
        return WaitUntil([&] { return (SoundDevice::Current() != nullptr) == isHeard; },
                         [] {
                             // Real time has to pass, as the library writes its sound on a thread
                             // of its own.
                             usleep(10000);
                             SoundDevice::KeepOpen();
                             Engine::RunFrame();
                         });
    };
    EXPECT_TRUE(runUntil(false));
    EXPECT_TRUE(source->IsPlaying());
    Loudspeakers::Connect(recorded);
    // The sleeps above don't add to this clock, so the time until the new loudspeakers are tried
    // is added by hand.
    clock.nanoseconds += 2'000'000'000;
    EXPECT_TRUE(runUntil(true));
    const auto isRecorded = [&] {
        std::ifstream file(recorded, std::ios::binary);
        const std::string bytes(std::istreambuf_iterator<char>(file), {});
        // Silence is written as zeros and the file's header is short, so this many other bytes
        // must be sound.
        return std::ranges::count_if(bytes, [](char byte) { return byte != 0; }) > 20000;
    };
    EXPECT_TRUE(WaitUntil(isRecorded, [] {
        usleep(10000);
        Engine::RunFrame();
    }));
    // The nodes outlive the test's local variables, so they are cleared while the device still
    // exists.
    NodeTree::Clear();
    Clock::SetFixedDelta(0);
}

TEST(SilentSoundTest, SourcesKeepTheirTimeWithoutADevice) {
    Clock::SetFixedDelta(0.1f);
    auto source = Node::Create("Source")->AddComponent<AudioSource>();
    source->m_Clip = std::make_shared<AudioClip>("Tone", MakeTone(0.25f));
    source->Play();
    Engine::RunFrame();
    EXPECT_TRUE(source->IsPlaying());
    // After one frame 0.1 s of the 0.25 s have passed, after these three 0.4 s.
    for (int32_t i = 0; i < 3; ++i)
        Engine::RunFrame();
    EXPECT_FALSE(source->IsPlaying());
    NodeTree::Clear();
    EXPECT_THAT([] { AudioClip("Sound/Bad.ogg", "noise"); },
                testing::ThrowsMessage<std::runtime_error>(
                    testing::StrEq("Sound Sound/Bad.ogg: no Ogg Vorbis sound")));
}

} // namespace
} // namespace client
