#pragma once

#include "engine/scene/node.h"
#include "engine/sound/sound_device.h"

namespace client {

// Hears the scene from its node, or turned like that from the place that the player looks at. Without one,
// everything sounds as if it were near.
class AudioListener : public Component {
    CLIENT_COMPONENT(AudioListener, Component)
public:
    static AudioListener* Current() { return s_Current; }
    static float Volume() { return s_Volume; } // of all sound
    static void SetVolume(float volume);
    static float EffectVolume() { return s_EffectVolume; } // of all but music
    static void SetEffectVolume(float volume) { s_EffectVolume = volume; }

    void OnEnable() override { s_Current = this; }
    void OnDisable() override {
        if (s_Current == this)
            s_Current = nullptr;
    }

private:
    static inline Ref<AudioListener> s_Current;
    static inline float s_Volume = 1, s_EffectVolume = 1;
};

// Plays one clip at a time, from its node's place.
class AudioSource : public Component {
    CLIENT_COMPONENT(AudioSource, Component)
public:
    AudioClipPtr m_Clip;
    float m_Volume = 1;
    bool m_IsLoop = false;  // counts from the next Play on
    bool m_IsMusic = false; // and no sound effect
    bool m_PlaysAtOnce = false;
    int32_t m_Priority = 128;
    float m_SpatialBlend = 0; // 0: alike everywhere; 1: its distance and direction count fully
    float m_Spread = 0;       // degrees; the wider, the less its direction counts
    float m_MinDistance = 1;  // from there on it grows quieter, to half at twice that

    void Play() { PlayDelayed(0); } // from the beginning
    void PlayDelayed(float seconds);
    void Pause(); // until Resume or Play
    void Resume();
    void Stop();
    bool IsPlaying() const { return m_State == State::WAITING || m_State == State::PLAYING; }

    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void OnPause(bool isPaused) override;
    void LateUpdate() override;

private:
    enum class State : uint8_t { STOPPED, WAITING, PLAYING, PAUSED };

    void Begin();
    void Sound();
    void Follow(); // the volume, and the way to the listener

    State m_State = State::STOPPED;
    float m_Wait = 0;    // seconds of the delay that are left
    float m_Elapsed = 0; // of the clip, where no device tells, and for one that comes later
    SoundVoicePtr m_Voice;
};

} // namespace client
