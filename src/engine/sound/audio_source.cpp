/*
 * Plays a clip from a node and keeps its voice in step with the listener. PlayDelayed waits or
 * calls Begin, which starts the clock and lets Sound get a voice from the device; LateUpdate then
 * counts the time and calls Follow to renew volume and direction. Because m_Elapsed runs on
 * without a voice, a sound can enter later at the right place.
 */
#include "engine/sound/audio_source.h"

#include "core/clock.h"
#include "core/log_util.h"
#include "engine/effects/effect_focus.h"
#include "engine/engine.h"

#include <cmath>

namespace client {

static constexpr float BESIDE = 3; // world units

CLIENT_COMPONENT_FIELDS(AudioListener)
CLIENT_COMPONENT_FIELDS(AudioSource, m_Clip, m_Volume, m_IsLoop, m_IsMusic, m_PlaysAtOnce, m_Priority,
                        m_SpatialBlend, m_Spread, m_MinDistance)
CLIENT_COMPONENT_METHODS(AudioSource, Play, Pause, Resume, Stop)

void AudioListener::SetVolume(float volume) {
    s_Volume = volume;
    if (SoundDevice::Current())
        SoundDevice::Current()->SetVolume(volume);
}

void AudioSource::OnEnable() {
    if (m_PlaysAtOnce)
        Play();
}

void AudioSource::PlayDelayed(float seconds) {
    // Stops before the checks, so the old sound ends even if no new one can start.
    Stop();
    if (!m_Clip || !IsActiveAndEnabled())
        return;
    m_Wait = seconds;
    m_State = State::WAITING;
    if (seconds <= 0)
        Begin();
}

void AudioSource::Begin() {
    m_State = State::PLAYING;
    m_Elapsed = 0;
    Sound();
}

// From where it is by now.
void AudioSource::Sound() {
    m_Voice.reset();
    if (!SoundDevice::Current())
        return;
    try {
        // A loop starts within the clip: 10 seconds into a clip of 4, it enters at 2.
        const float start = m_IsLoop ? std::fmod(m_Elapsed, m_Clip->Length()) : m_Elapsed;
        m_Voice = SoundDevice::Current()->Prepare(m_Clip, m_IsLoop, start);
        Follow();
        m_Voice->SetPaused(Engine::IsPaused());
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("The sound {0} can't be played: {1}", m_Clip->Name(), error.what());
        // Stopped, or LateUpdate would try again and log the error every frame.
        m_State = State::STOPPED;
    }
}

void AudioSource::Stop() {
    m_Voice.reset();
    m_State = State::STOPPED;
}

void AudioSource::Pause() {
    if (!IsPlaying())
        return;
    m_State = State::PAUSED;
    if (m_Voice)
        m_Voice->SetPaused(true);
}

void AudioSource::Resume() {
    if (m_State != State::PAUSED)
        return;
    // Begin is reached here only with m_Wait at zero or below, so a positive rest means the pause
    // came during the delay.
    m_State = m_Wait > 0 ? State::WAITING : State::PLAYING;
    if (m_Voice)
        m_Voice->SetPaused(Engine::IsPaused());
}

void AudioSource::OnPause(bool isPaused) {
    // A source that was paused by itself stays so when the engine goes on.
    if (m_Voice && m_State == State::PLAYING)
        m_Voice->SetPaused(isPaused);
}

void AudioSource::Follow() {
    const AudioListener* listener = AudioListener::Current();
    float volume = m_Volume * (m_IsMusic ? 1 : AudioListener::EffectVolume());
    Vector3 direction;
    if (listener && m_SpatialBlend > 0) {
        // Distance and side are measured from the effect focus if it has a place, else from the
        // listener; the listener's rotation is used either way.
        Vector3 way =
            GetNode()->Position() - EffectFocus::Instance().Place().value_or(listener->GetNode()->Position());
        // Kept above zero, so that a sound right at the listener doesn't divide by zero.
        float least = std::max(m_MinDistance, 1e-3f);
        // With a least distance of 2, a sound 8 away has a quarter of its volume at blend 1, and
        // 0.625 at blend 0.5.
        volume *= Lerp(1, least / std::max(Length(way), least), m_SpatialBlend);
        // What is nearer than that has hardly a side, or it would jump from one to the other.
        Vector3 seen = Inverse(listener->GetNode()->Rotation()) * (way / std::max(Length(way), BESIDE));
        // Straight ahead is heard on both sides alike.
        direction = Lerp(AXIS_Z, seen, m_SpatialBlend * (1 - std::clamp(m_Spread / 360, 0.0f, 1.0f)));
    }
    m_Voice->SetVolume(volume);
    m_Voice->SetDirection(direction);
}

void AudioSource::LateUpdate() {
    float seconds = Clock::UnscaledDeltaTime();
    if (m_State == State::WAITING) {
        m_Wait -= seconds;
        if (m_Wait <= 0)
            Begin();
    } else if (m_State == State::PLAYING) {
        m_Elapsed += seconds;
        const bool isSilent = !m_Voice || m_Voice->IsLost();
        // Without a working voice the clock decides: a single sound ends after its length, while a
        // loop keeps asking for a new voice.
        if (isSilent ? !m_IsLoop && m_Elapsed >= m_Clip->Length() : m_Voice->IsOver())
            return Stop();
        if (isSilent)
            Sound();
        else
            Follow();
    }
}

} // namespace client
