#pragma once

#include "engine/math/vector.h"
#include "engine/sound/audio_clip.h"

namespace client {

// One sound being played. It begins paused.
class SoundVoice {
public:
    virtual ~SoundVoice() = default;
    virtual void SetVolume(float volume) = 0;
    // From where it comes, as the listener has x to the right, y up and z ahead. Only clips with one channel
    // heed it.
    virtual void SetDirection(const Vector3& direction) = 0;
    virtual void SetPaused(bool isPaused) = 0;
    virtual bool IsOver() = 0;       // and unpacks what comes next: ask once a frame
    virtual bool IsLost() const = 0; // with the loudspeakers it was made for; nothing is heard of it any more
};

// Cut off, a sound would click: it falls silent within some milliseconds and ends then.
struct FadeOut {
    void operator()(SoundVoice* voice) const;
};
using SoundVoicePtr = std::unique_ptr<SoundVoice, FadeOut>;

// The loudspeakers, or a memory in their place for who wants to look at what would be heard. Without any
// device, sources keep their time in silence. Loudspeakers can vanish, and others come.
class SoundDevice {
public:
    enum class Target : uint8_t { SPEAKERS, MEMORY };
    explicit SoundDevice(Target target); // throws std::runtime_error saying why there is none
    ~SoundDevice();

    static SoundDevice* Current();        // the one that can be heard now, or none
    static int32_t CurrentOpening();      // another number once it was lost, and all that was made for it
    static void KeepOpen();               // once a frame
    static void SetPaused(bool isPaused); // else it mixes silence all the time, and a phone never rests

    SoundVoicePtr Prepare(AudioClipPtr clip, bool isLoop, float start = 0); // seconds from its beginning
    void SetVolume(float volume);                                           // of everything
    // What the next seconds sound like: two channels, left and right, of RATE samples a second. Only into
    // memory.
    std::vector<int16_t> Render(float seconds);
    static constexpr int32_t RATE = 44100;
    static constexpr float MONO_GAIN = 1.66f; // makes sounds of one channel as loud as those of two

private:
    friend struct FadeOut;
    struct State;
    void Open();  // throws std::runtime_error
    void Close(); // and all that was made for it is gone

    const Target m_Target;
    std::unique_ptr<State> m_State; // none while it is lost
    float m_Volume = 1;
    int64_t m_NextTry = 0; // nanoseconds
};

} // namespace client
