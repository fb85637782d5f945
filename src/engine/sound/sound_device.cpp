/*
 * Plays clips through OpenAL, either on loudspeakers or into memory. Prepare makes a voice that
 * holds a short clip in one buffer, or one that unpacks a long clip part by part whenever IsOver
 * is asked. A voice let go while it is heard moves to the device's list of endings, where it fades
 * before it is deleted. KeepOpen notices a lost device and tries to open another. Close raises
 * s_Opening, and whatever was made under an earlier number then leaves OpenAL alone.
 */
#include "engine/sound/sound_device.h"

#include "core/clock.h"
#include "core/log_util.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <atomic>
#include <cstdlib>
#include <dlfcn.h>
#include <stdexcept>

namespace client {

namespace {

constexpr float LONGEST_WHOLE = 4;          // seconds; longer clips are unpacked while they play
constexpr int32_t PART_COUNT = 4;           // of a long one, which wait to be played
constexpr float PART_LENGTH = 0.4f;         // seconds
constexpr int64_t FADE_LENGTH = 50'000'000; // nanoseconds; within a part of them the volume has gone down

SoundDevice* s_Device = nullptr;               // also while it is lost
std::atomic<SoundDevice*> s_Current = nullptr; // voices of people are played on a thread of their own
// Raised by Close. Voices and buffers remember the number they were made under; a different one
// means that their OpenAL names are no longer theirs to use or delete.
std::atomic<int32_t> s_Opening = 0;

void Ignore(const char* /*file*/, int /*line*/, const char* /*function*/, int /*error*/,
            const char* /*format*/, ...) {}

// Before they start. Where there is no sound card, the libraries below would tell the terminal so in a dozen
// lines; one from us is enough.
void PrepareLibraries() {
    // The last argument, 0, keeps a value that the environment already has.
    setenv("ALSOFT_LOGLEVEL", "0", 0);
    setenv("PULSE_LATENCY_MSEC", "40", 0); // else words reach a friend a third later
    // Looked up at run time, so that the program also starts where this library is missing. The
    // handle stays open, as the library must remain loaded while it has our handler.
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
    // Needs a current context. The samples can go afterwards, since alBufferData copies them.
    explicit WholeSound(const AudioClip& clip) {
        SoundReader reader(clip.Bytes());
        std::vector<int16_t> samples;
        reader.Read(samples, size_t(reader.SampleCount()));
        alGenBuffers(1, &buffer);
        Fill(buffer, samples, reader);
    }
    ~WholeSound() {
        if (opening == s_Opening) // else it went with its device
            alDeleteBuffers(1, &buffer);
    }
    const int32_t opening = s_Opening;
    ALuint buffer = 0;
};

// Once it is lost, its numbers may be those of other sounds.
class Voice : public SoundVoice {
public:
    Voice(AudioClipPtr clip, bool isLoop) : m_Clip(std::move(clip)), m_IsLoop(isLoop) {
        alGenSources(1, &m_Source);
        // Positions count from the listener, so that SetDirection needs no listener position.
        alSourcei(m_Source, AL_SOURCE_RELATIVE, AL_TRUE);
        alSourcef(m_Source, AL_ROLLOFF_FACTOR, 0); // whoever plays it sees to its distance
        // The usual upper limit of 1 would cut off the MONO_GAIN that SetVolume multiplies in.
        alSourcef(m_Source, AL_MAX_GAIN, SoundDevice::MONO_GAIN);
    }
    ~Voice() override {
        if (IsLost())
            return;
        // The source must let go of its buffer first: OpenAL refuses to delete one in use, and
        // m_Clip, released after this body, may be the last to hold it.
        alSourceStop(m_Source);
        alSourcei(m_Source, AL_BUFFER, 0);
        alDeleteSources(1, &m_Source);
    }
    bool IsLost() const override { return m_Opening != s_Opening; }
    void SetVolume(float volume) override {
        if (IsLost())
            return;
        float own = m_Clip->ChannelCount() == 1 ? SoundDevice::MONO_GAIN : 1;
        alSourcef(m_Source, AL_GAIN, std::max(volume, 0.0f) * own);
    }
    void SetDirection(const Vector3& way) override {
        // OpenAL looks along negative z, while here z points ahead: (1, 0, 2) becomes (1, 0, -2).
        if (!IsLost())
            alSource3f(m_Source, AL_POSITION, way.x, way.y, -way.z);
    }
    void SetPaused(bool isPaused) override {
        if (IsLost())
            return;
        ALint state = Get(AL_SOURCE_STATE);
        if (isPaused && state == AL_PLAYING)
            alSourcePause(m_Source);
        else if (!isPaused && (state == AL_PAUSED || state == AL_INITIAL))
            alSourcePlay(m_Source); // one that plays or is over would begin anew
    }
    bool IsHeard() const { return !IsLost() && Get(AL_SOURCE_STATE) == AL_PLAYING; }

protected:
    ALint Get(ALenum what) const {
        ALint value = 0;
        alGetSourcei(m_Source, what, &value);
        return value;
    }

    AudioClipPtr m_Clip;
    bool m_IsLoop;
    const int32_t m_Opening = s_Opening;
    ALuint m_Source = 0;
};

class WholeVoice : public Voice {
public:
    WholeVoice(const AudioClipPtr& clip, bool isLoop, float start) : Voice(clip, isLoop) {
        // The unpacked sound stays with the clip, so that later voices share its buffer. One from
        // an earlier opening is replaced, and its destructor then leaves the old buffer name
        // alone.
        auto whole = std::static_pointer_cast<WholeSound>(clip->deviceData);
        if (!whole || whole->opening != s_Opening)
            clip->deviceData = whole = std::make_shared<WholeSound>(*clip);
        alSourcei(m_Source, AL_BUFFER, ALint(whole->buffer));
        alSourcei(m_Source, AL_LOOPING, isLoop);
        alSourcef(m_Source, AL_SEC_OFFSET, start);
    }
    // A voice that hasn't begun is AL_INITIAL and a paused one AL_PAUSED, so neither counts as
    // over.
    bool IsOver() override { return Get(AL_SOURCE_STATE) == AL_STOPPED; }
};

class StreamedVoice : public Voice {
public:
    StreamedVoice(const AudioClipPtr& clip, bool isLoop, float start)
        : Voice(clip, isLoop), m_Reader(clip->Bytes()) {
        // All parts are filled before playing begins, which gives up to 1.6 seconds in hand.
        m_Reader.GoTo(start);
        alGenBuffers(PART_COUNT, m_Parts);
        for (ALuint part : m_Parts)
            Queue(part);
    }
    ~StreamedVoice() override {
        if (IsLost())
            return;
        // Runs before the destructor of Voice, which is too late for the parts: they can only be
        // deleted once the source has dropped its queue.
        alSourceStop(m_Source);
        alSourcei(m_Source, AL_BUFFER, 0);
        alDeleteBuffers(PART_COUNT, m_Parts);
    }

    bool IsOver() override {
        // Parts that were played are refilled and go to the end of the queue. At the end of the
        // clip Queue leaves them out, so the queue runs dry and the voice is over.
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
    // Counts are per channel, while m_Samples holds the values of all channels. At 44100 a part
    // has 17640 samples; if a looping stereo clip yields only 10000 values, that is 5000 samples,
    // and the other 12640 are read from its beginning, without a gap.
    void Queue(ALuint part) {
        auto count = size_t(PART_LENGTH * float(m_Reader.Rate()));
        m_Samples.clear();
        m_Reader.Read(m_Samples, count);
        if (m_IsLoop && m_Samples.size() < count * size_t(m_Reader.ChannelCount())) {
            m_Reader.GoTo(0);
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

    // This clock follows the sound that is mixed, so a fade doesn't run out while the device is
    // paused, and in memory it only advances with Render.
    int64_t Now() const { // nanoseconds of sound
        ALCint64SOFT now = 0;
        alcGetInteger64vSOFT(device, ALC_DEVICE_CLOCK_SOFT, 1, &now);
        return now;
    }
    bool IsConnected() const {
        ALCint isConnected = ALC_TRUE;
        alcGetIntegerv(device, ALC_CONNECTED, 1, &isConnected);
        return isConnected != ALC_FALSE;
    }
    void Sweep() {
        std::erase_if(endings, [now = Now()](const Ending& each) { return each.end <= now; });
    }

    // The order matters: voices need the current context to delete their sources, a context must
    // not be current when it is destroyed, and the device closes last.
    ~State() {
        endings.clear();
        alcMakeContextCurrent(nullptr);
        if (context)
            alcDestroyContext(context);
        if (device)
            alcCloseDevice(device);
    }
};

SoundDevice::SoundDevice(Target target) : m_Target(target) {
    if (s_Device)
        throw std::runtime_error("there is a sound device already");
    Open();
    s_Device = this;
}

void SoundDevice::Open() {
    auto state = std::make_unique<State>();
    // A loopback device has no format of its own. This one matches what Render allots: two
    // channels of 16 bits at RATE.
    const ALCint form[] = {ALC_FORMAT_CHANNELS_SOFT,
                           ALC_STEREO_SOFT,
                           ALC_FORMAT_TYPE_SOFT,
                           ALC_SHORT_SOFT,
                           ALC_FREQUENCY,
                           RATE,
                           ALC_HRTF_SOFT,
                           ALC_FALSE,
                           0};
    if (m_Target == Target::MEMORY) {
        auto open = reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(
            alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        state->render =
            reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(nullptr, "alcRenderSamplesSOFT"));
        state->device = open && state->render ? open(nullptr) : nullptr;
    } else {
        PrepareLibraries();
        state->device = alcOpenDevice(nullptr);
    }
    if (state->device)
        state->context = alcCreateContext(state->device, m_Target == Target::MEMORY ? form : nullptr);
    // When this throws, the local state closes what was opened so far, and m_State remains as it
    // was.
    if (!state->context || !alcMakeContextCurrent(state->context))
        throw std::runtime_error("No sound can be played: there is no device for it");
    m_State = std::move(state);
    // A new context starts at full volume, so the remembered one is set again.
    SetVolume(m_Volume);
    s_Current = this;
}

// The number is raised last: the fading voices in m_State still count as valid while they are
// deleted and so clean up properly. Voices held elsewhere are lost from then on.
void SoundDevice::Close() {
    s_Current = nullptr;
    m_State.reset();
    ++s_Opening;
}

// Between the loss and the next try lies a moment, in which other loudspeakers take the place of these, and
// everybody notices it.
void SoundDevice::KeepOpen() {
    constexpr int64_t INTERVAL = 1'000'000'000;
    const int64_t now = Clock::MonotonicNanoseconds();
    // The interval only holds back attempts to open; a device in use is checked at each call.
    // After a loss at 10 s the first attempt comes at 11 s.
    if (!s_Device || (!s_Current && now < s_Device->m_NextTry))
        return;
    if (s_Current && s_Device->m_State->IsConnected())
        return;
    s_Device->m_NextTry = now + INTERVAL;
    if (s_Current) {
        LogUtil::WarningLog("The sound device is gone");
        return s_Device->Close();
    }
    try {
        s_Device->Open();
    } catch (const std::runtime_error&) { // maybe later
    }
}

void SoundDevice::SetPaused(bool isPaused) {
    if (s_Current)
        (isPaused ? alcDevicePauseSOFT : alcDeviceResumeSOFT)(s_Device->m_State->device);
}

// The deleter of SoundVoicePtr. A voice that is paused, over or lost is deleted at once. One that
// is heard isn't lost, so the device's state still exists to take it over.
void FadeOut::operator()(SoundVoice* voice) const {
    std::unique_ptr<SoundVoice> owned(voice);
    if (!static_cast<Voice*>(voice)->IsHeard())
        return;
    SoundDevice::State& device = *s_Device->m_State;
    device.Sweep();
    // The mixer glides to a new gain instead of jumping, and FADE_LENGTH gives it the time.
    voice->SetVolume(0); // the device leads there
    device.endings.push_back({std::move(owned), device.Now() + FADE_LENGTH});
}

SoundDevice::~SoundDevice() {
    Close();
    s_Device = nullptr;
}

SoundDevice* SoundDevice::Current() {
    return s_Current;
}

int32_t SoundDevice::CurrentOpening() {
    return s_Opening;
}

// Needs an open device. Voices that have faded out are only deleted here and in FadeOut, so some
// may linger until the next sound.
SoundVoicePtr SoundDevice::Prepare(AudioClipPtr clip, bool isLoop, float start) {
    m_State->Sweep();
    if (clip->Length() > LONGEST_WHOLE)
        return SoundVoicePtr(new StreamedVoice(clip, isLoop, start));
    return SoundVoicePtr(new WholeVoice(clip, isLoop, start));
}

void SoundDevice::SetVolume(float volume) {
    m_Volume = volume;
    alListenerf(AL_GAIN, std::max(volume, 0.0f));
}

// For half a second, 22050 samples a channel make 44100 values. Without a render function, as with
// loudspeakers, they stay zero.
std::vector<int16_t> SoundDevice::Render(float seconds) {
    auto count = size_t(seconds * RATE);
    std::vector<int16_t> samples(count * 2);
    if (m_State->render)
        m_State->render(m_State->device, samples.data(), ALCsizei(count));
    return samples;
}

} // namespace client
