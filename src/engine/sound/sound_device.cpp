#include "engine/sound/sound_device.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <cstdlib>
#include <dlfcn.h>
#include <stdexcept>

namespace client {

namespace {

constexpr float LONGEST_WHOLE = 4;          // seconds; longer clips are unpacked while they play
constexpr int32_t PART_COUNT = 4;           // of a long one, which wait to be played
constexpr float PART_LENGTH = 0.4f;         // seconds
constexpr int64_t FADE_LENGTH = 50'000'000; // nanoseconds; within a part of them the volume has gone down

SoundDevice* s_Current = nullptr;

void Ignore(const char* /*file*/, int /*line*/, const char* /*function*/, int /*error*/,
            const char* /*format*/, ...) {}

// Before they start. Where there is no sound card, the libraries below would tell the terminal so in a dozen
// lines; one from us is enough.
void PrepareLibraries() {
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    setenv("PULSE_LATENCY_MSEC", "40", 0); // else words reach a friend a third later
    if (void* cards = dlopen("libasound.so.2", RTLD_NOW))
        if (void* setter = dlsym(cards, "snd_lib_error_set_handler"))
            reinterpret_cast<int (*)(decltype(&Ignore))>(setter)(&Ignore);
}

ALenum FormatOf(int32_t channelCount) {
    return channelCount == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16;
}

void Fill(ALuint buffer, const std::vector<int16_t>& samples, const SoundReader& reader) {
    alBufferData(buffer, FormatOf(reader.ChannelCount()), samples.data(),
                 ALsizei(samples.size() * sizeof(int16_t)), reader.Rate());
}

// The whole of a short clip.
struct WholeSound {
    explicit WholeSound(const AudioClip& clip) {
        SoundReader reader(clip.Bytes());
        std::vector<int16_t> samples;
        reader.Read(samples, size_t(reader.SampleCount()));
        alGenBuffers(1, &buffer);
        Fill(buffer, samples, reader);
    }
    ~WholeSound() {
        if (s_Current == device) // else it went with its device
            alDeleteBuffers(1, &buffer);
    }
    SoundDevice* device = s_Current;
    ALuint buffer = 0;
};

class Voice : public SoundVoice {
public:
    Voice(AudioClipPtr clip, bool isLoop) : m_Clip(std::move(clip)), m_IsLoop(isLoop) {
        alGenSources(1, &m_Source);
        alSourcei(m_Source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(m_Source, AL_ROLLOFF_FACTOR, 0); // whoever plays it sees to its distance
        alSourcef(m_Source, AL_MAX_GAIN, SoundDevice::MONO_GAIN);
    }
    ~Voice() override {
        alSourceStop(m_Source);
        alSourcei(m_Source, AL_BUFFER, 0);
        alDeleteSources(1, &m_Source);
    }
    void SetVolume(float volume) override {
        float own = m_Clip->ChannelCount() == 1 ? SoundDevice::MONO_GAIN : 1;
        alSourcef(m_Source, AL_GAIN, std::max(volume, 0.0f) * own);
    }
    void SetDirection(const Vector3& way) override {
        alSource3f(m_Source, AL_POSITION, way.x, way.y, -way.z);
    }
    void SetPaused(bool isPaused) override {
        ALint state = Get(AL_SOURCE_STATE);
        if (isPaused && state == AL_PLAYING)
            alSourcePause(m_Source);
        else if (!isPaused && (state == AL_PAUSED || state == AL_INITIAL))
            alSourcePlay(m_Source); // one that plays or is over would begin anew
    }
    bool IsHeard() const { return Get(AL_SOURCE_STATE) == AL_PLAYING; }

protected:
    ALint Get(ALenum what) const {
        ALint value = 0;
        alGetSourcei(m_Source, what, &value);
        return value;
    }

    AudioClipPtr m_Clip;
    bool m_IsLoop;
    ALuint m_Source = 0;
};

class WholeVoice : public Voice {
public:
    WholeVoice(const AudioClipPtr& clip, bool isLoop) : Voice(clip, isLoop) {
        auto whole = std::static_pointer_cast<WholeSound>(clip->deviceData);
        if (!whole || whole->device != s_Current)
            clip->deviceData = whole = std::make_shared<WholeSound>(*clip);
        alSourcei(m_Source, AL_BUFFER, ALint(whole->buffer));
        alSourcei(m_Source, AL_LOOPING, isLoop);
    }
    bool IsOver() override { return Get(AL_SOURCE_STATE) == AL_STOPPED; }
};

class StreamedVoice : public Voice {
public:
    StreamedVoice(const AudioClipPtr& clip, bool isLoop) : Voice(clip, isLoop), m_Reader(clip->Bytes()) {
        alGenBuffers(PART_COUNT, m_Parts);
        for (ALuint part : m_Parts)
            Queue(part);
    }
    ~StreamedVoice() override {
        alSourceStop(m_Source);
        alSourcei(m_Source, AL_BUFFER, 0);
        alDeleteBuffers(PART_COUNT, m_Parts);
    }

    bool IsOver() override {
        for (ALint played = Get(AL_BUFFERS_PROCESSED); played > 0; --played) {
            ALuint part = 0;
            alSourceUnqueueBuffers(m_Source, 1, &part);
            Queue(part);
        }
        if (Get(AL_SOURCE_STATE) != AL_STOPPED)
            return false;
        if (Get(AL_BUFFERS_QUEUED) == 0)
            return true;
        alSourcePlay(m_Source); // a frame took longer than all that was unpacked
        return false;
    }

private:
    void Queue(ALuint part) {
        auto count = size_t(PART_LENGTH * float(m_Reader.Rate()));
        m_Samples.clear();
        m_Reader.Read(m_Samples, count);
        if (m_IsLoop && m_Samples.size() < count * size_t(m_Reader.ChannelCount())) {
            m_Reader.Restart();
            m_Reader.Read(m_Samples, count - m_Samples.size() / size_t(m_Reader.ChannelCount()));
        }
        if (m_Samples.empty())
            return;
        Fill(part, m_Samples, m_Reader);
        alSourceQueueBuffers(m_Source, 1, &part);
    }

    SoundReader m_Reader;
    ALuint m_Parts[PART_COUNT] = {};
    std::vector<int16_t> m_Samples;
};

} // namespace

struct SoundDevice::State {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    LPALCRENDERSAMPLESSOFT render = nullptr;

    struct Ending {
        std::unique_ptr<SoundVoice> voice;
        int64_t end; // by the device's clock
    };
    std::vector<Ending> endings;

    int64_t Now() const { // nanoseconds of sound
        ALCint64SOFT now = 0;
        alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &now);
        return now;
    }
    void Sweep() {
        std::erase_if(endings, [now = Now()](const Ending& each) { return each.end <= now; });
    }

    ~State() {
        endings.clear();
        alcMakeContextCurrent(nullptr);
        if (context)
            alcDestroyContext(context);
        if (device)
            alcCloseDevice(device);
    }
};

SoundDevice::SoundDevice(Target target) : m_State(std::make_unique<State>()) {
    if (s_Current)
        throw std::runtime_error("there is a sound device already");
    const ALCint form[] = {ALC_FORMAT_CHANNELS_SOFT,
                           ALC_STEREO_SOFT,
                           ALC_FORMAT_TYPE_SOFT,
                           ALC_SHORT_SOFT,
                           ALC_FREQUENCY,
                           RATE,
                           ALC_HRTF_SOFT,
                           ALC_FALSE,
                           0};
    if (target == Target::MEMORY) {
        auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
            alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        m_State->render =
            reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        m_State->device = open && m_State->render ? open(nullptr) : nullptr;
    } else {
        PrepareLibraries();
        m_State->device = alcOpenDevice(nullptr);
    }
    if (m_State->device)
        m_State->context = alcCreateContext(m_State->device, target == Target::MEMORY ? form : nullptr);
    if (!m_State->context || !alcMakeContextCurrent(m_State->context))
        throw std::runtime_error("No sound can be played: there is no device for it");
    s_Current = this;
}

void FadeOut::operator()(SoundVoice* voice) const {
    std::unique_ptr<SoundVoice> owned(voice);
    if (!s_Current || !static_cast<Voice*>(voice)->IsHeard())
        return;
    SoundDevice::State& device = *s_Current->m_State;
    device.Sweep();
    voice->SetVolume(0); // the device leads there
    device.endings.push_back({std::move(owned), device.Now() + FADE_LENGTH});
}

SoundDevice::~SoundDevice() {
    s_Current = nullptr;
}

SoundDevice* SoundDevice::Current() {
    return s_Current;
}

SoundVoicePtr SoundDevice::Prepare(AudioClipPtr clip, bool isLoop) {
    m_State->Sweep();
    if (clip->Length() > LONGEST_WHOLE)
        return SoundVoicePtr(new StreamedVoice(clip, isLoop));
    return SoundVoicePtr(new WholeVoice(clip, isLoop));
}

void SoundDevice::SetVolume(float volume) {
    alListenerf(AL_GAIN, std::max(volume, 0.0f));
}

std::vector<int16_t> SoundDevice::Render(float seconds) {
    auto count = size_t(seconds * RATE);
    std::vector<int16_t> samples(count * 2);
    if (m_State->render)
        m_State->render(m_State->device, samples.data(), ALCsizei(count));
    return samples;
}

} // namespace client
