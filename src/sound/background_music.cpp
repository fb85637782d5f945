/*
 * Carries one audio source from one piece of music to the next. Play begins a clip at once or
 * keeps it waiting while the present one fades out; Update then moves the fade and the pause on
 * and sets the volume from both. The two run independently, so a pause may fall into a fade.
 * Update does nothing until Init has given the source.
 */
#include "sound/background_music.h"

namespace client {

namespace {

constexpr float SHORTEST_FADE = 0.001f; // seconds
constexpr float PAUSE_TIME = 0.5f;

} // namespace

void BackgroundMusic::Init(AudioSource* source, SoundClipPools* pool) {
    m_Source = source;
    m_Pool = pool;
}

void BackgroundMusic::Play(const SoundClipPtr& clip, float fadeOutTime, float fadeInTime) {
    if (!clip || !m_Source)
        return;
    const bool isPlaying = m_Source->IsPlaying();
    const SoundClipPtr& last = m_NextClip ? m_NextClip : m_Clip;
    if (isPlaying && last && last->Row.Id == clip->Row.Id)
        return;
    // FadeLevel divides by m_FadeInTime, so it is read before the next line replaces that. Half a
    // second into a fade-in of 2 the level is 0.25; a fade-out of 4 then starts its timer at 3,
    // which is again 0.25.
    const float faded = 1 - FadeLevel(); // it goes on from as loud as it is now
    m_FadeInTime = fadeInTime;
    if (!isPlaying || fadeOutTime < SHORTEST_FADE)
        return Begin(clip);
    m_FadeTimer = faded * fadeOutTime;
    m_FadeOutTime = fadeOutTime;
    m_FadeMode = FadeMode::FADE_OUT;
    m_NextClip = clip;
}

void BackgroundMusic::Begin(const SoundClipPtr& clip) {
    const int32_t former = CurrentId();
    m_Clip = clip;
    m_NextClip = nullptr;
    m_FadeTimer = 0;
    m_FadeMode = m_FadeInTime < SHORTEST_FADE ? FadeMode::NONE : FadeMode::FADE_IN;
    if (former != clip->Row.Id)
        m_Pool->ForceRemoveClipByID(former);
    m_Source->Stop();
    m_Source->m_Clip = clip->Audioclip;
    m_Source->m_IsLoop = clip->Row.IsLoop;
    m_Source->m_Priority = clip->Row.Priority;
    m_Source->m_Volume = m_FadeMode == FadeMode::FADE_IN ? 0 : clip->Row.Volume * m_PauseLevel;
    if (m_IsEnabled)
        m_Source->Play();
}

void BackgroundMusic::SetEnabled(bool isEnabled) {
    if (std::exchange(m_IsEnabled, isEnabled) == isEnabled || !m_Source)
        return;
    const SoundClipPtr& last = m_NextClip ? m_NextClip : m_Clip;
    if (isEnabled && last) {
        m_FadeInTime = 0;
        // Begin empties m_NextClip before it is done with its parameter, so it gets a copy of the
        // pointer and not a reference to that member.
        Begin(SoundClipPtr(last));
    } else {
        m_Source->Stop();
    }
}

void BackgroundMusic::Pause() {
    // Music that is off isn't marked, since the mark would last and fade it away after the next
    // SetEnabled(true).
    if (m_IsEnabled)
        m_IsPausing = true;
}

void BackgroundMusic::GoOn() {
    m_IsPausing = false; // also one that hasn't come to its end
    SetEnabled(true);
}

void BackgroundMusic::Update(float seconds) {
    if (!m_Source)
        return;
    UpdateFade(seconds);
    UpdatePause(seconds);
    if (!m_Clip || !m_Source->IsPlaying())
        return;
    // Fades run up to the full volume, and the clip's own counts after them.
    const float volume = m_FadeMode == FadeMode::NONE ? m_Clip->Row.Volume : FadeLevel();
    m_Source->m_Volume = volume * m_PauseLevel;
}

float BackgroundMusic::FadeLevel() const {
    if (m_FadeMode == FadeMode::FADE_IN)
        return std::min(m_FadeTimer / m_FadeInTime, 1.0f);
    return m_FadeMode == FadeMode::FADE_OUT ? std::max(1 - m_FadeTimer / m_FadeOutTime, 0.0f) : 1;
}

void BackgroundMusic::UpdateFade(float seconds) {
    if (m_FadeMode == FadeMode::NONE)
        return;
    m_FadeTimer += seconds;
    if (m_FadeMode == FadeMode::FADE_OUT && m_FadeTimer >= m_FadeOutTime)
        Begin(SoundClipPtr(m_NextClip));
    else if (m_FadeMode == FadeMode::FADE_IN && m_FadeTimer >= m_FadeInTime)
        m_FadeMode = FadeMode::NONE;
}

void BackgroundMusic::UpdatePause(float seconds) {
    if (!m_IsEnabled)
        return;
    // A frame of 0.1 seconds moves the level by 0.2. SetEnabled(false) alone leaves the level as
    // it is; a finished pause leaves 0, from which the music rises when it comes back.
    m_PauseLevel = std::clamp(m_PauseLevel + (m_IsPausing ? -seconds : seconds) / PAUSE_TIME, 0.0f, 1.0f);
    if (m_IsPausing && m_PauseLevel <= 0) {
        m_IsPausing = false;
        SetEnabled(false);
    }
}

} // namespace client
