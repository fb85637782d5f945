#pragma once

#include "core/game_component.h"
#include "core/singleton.h"
#include "sound/background_music.h"

#include <array>

namespace client {

// Plays all sounds by their ids: effects on a few channels that are used again and again, and the music.
// Main thread only.
class SoundManager : public IGameFrameComponent {
public:
    static SoundManager& Instance() { return *Singleton<SoundManager>::GetInstance(); }

    void Init() override;
    void Update() override;
    void Release() override;

    // Nothing new is played meanwhile: the tables are being loaded on another thread.
    void SetLoading(bool isLoading) { m_IsLoading = isLoading; }

    // ---- effects. An id of the table SoundsLink stands for another sound, which may differ with the tribe
    // of the object that it belongs to. `volumeFactor` runs from 0 to 1.
    void PlaySoundEffect(int32_t nSoundID, float volumeFactor = 1, int32_t objId = -1);
    // The farther the quieter, and not at all beyond some fifty units. Heights don't count. It has a side as
    // far as its row says.
    void PlaySoundEffectAtPos(int32_t nSoundID, const Vector3& playSoundPos, const Vector3& listenerPos,
                              int32_t objId = -1);
    void PlayCommunicationSound(int32_t soundId); // a quick chat's, in place of the last one
    void StopSoundEffect(int32_t nSoundID);
    void StopAllSoundEffect();
    bool EnableSFX() const { return m_EnableSFX; }
    void SetEnableSFX(bool isEnabled); // also those that belong to a scene, such as a fire's

    // ---- music
    void PlayLoginMusic();
    void PlaySceneMusic(int32_t sceneId = -1); // -1: of the running scene
    void ChangeSceneMusic(int32_t tabId);      // in place of the running scene's own, until that is left
    void PlayTabMusic(int32_t tabId);          // with the fades of its table row
    void PlayBGMusic(int32_t nClipID, float fadeOutTime = -1, float fadeInTime = -1);
    bool EnableBGM() const { return m_Music.IsEnabled(); }
    void SetEnableBGM(bool isEnabled) { m_Music.SetEnabled(isEnabled); }
    void BGMPause() { m_Music.Pause(); }
    void BGMGoesOn() { m_Music.GoOn(); }

    void OnSceneExit(); // ends the effects and forgets the sounds; the music goes on

private:
    struct Channel {
        Ref<AudioSource> Source;
        int32_t Id = -1; // of the sound that it was given last
    };

    bool CanPlay() const;
    void PlayClip(const SoundClipPtr& clip, float volumeFactor, const Vector3* place = nullptr);
    Channel* ChooseChannel(const SoundClip& clip);

    static constexpr size_t SFX_CHANNELS_COUNT = 15;
    std::array<Channel, SFX_CHANNELS_COUNT> m_SFXChannel;
    BackgroundMusic m_Music;
    SoundClipPools m_SoundClipPools;
    Ref<Node> m_Root;
    bool m_EnableSFX = true;
    bool m_IsLoading = false;
    int32_t m_LastCommunicationId = -1;
    int32_t m_ChangedSceneMusic = -1;
};

} // namespace client
