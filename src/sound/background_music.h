#pragma once

#include "engine/sound/audio_source.h"
#include "sound/sound_clip_pool.h"

namespace client {

// The one piece of music that plays, and how it gives way to the next.
class BackgroundMusic {
public:
    void Init(AudioSource* source, SoundClipPools* pool);

    // Fades out what plays, then fades the clip in. Asking again for what plays or comes next changes
    // nothing. Times are seconds; below a thousandth there is no fade.
    void Play(const SoundClipPtr& clip, float fadeOutTime, float fadeInTime);
    bool IsEnabled() const { return m_IsEnabled; }
    // What is asked for meanwhile waits in silence.
    void SetEnabled(bool isEnabled);
    // The same with half a second to fade away or come back.
    void Pause();
    void GoOn();
    void Update(float seconds);

    int32_t CurrentId() const { return m_Clip ? m_Clip->Row.Id : -1; }

private:
    enum class FadeMode : uint8_t { NONE, FADE_IN, FADE_OUT };

    void Begin(const SoundClipPtr& clip);
    void UpdateFade(float seconds);
    void UpdatePause(float seconds);
    float FadeLevel() const; // 1: no fade

    Ref<AudioSource> m_Source;
    SoundClipPools* m_Pool = nullptr;
    SoundClipPtr m_Clip, m_NextClip; // the latter while the former fades out
    bool m_IsEnabled = true;

    FadeMode m_FadeMode = FadeMode::NONE;
    float m_FadeOutTime = 0, m_FadeInTime = 0, m_FadeTimer = 0;

    bool m_IsPausing = false;
    float m_PauseLevel = 0; // of what the fades say; after the start it rises
};

} // namespace client
