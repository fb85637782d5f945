/*
 * Turns sound ids into playing audio sources. A usual effect passes CanPlay, is resolved by
 * FindSoundId, fetched from the pool and put by PlayClip on the channel that ChooseChannel picks.
 * Music goes by way of PlayBGMusic to m_Music, which shares the pool. Init must come first, as it
 * makes the sources and the node that CanPlay asks for, and Update must keep running for the
 * music's fades to move.
 */
#include "sound/sound_manager.h"

#include "battle/objects/obj_cast.h"
#include "battle/objects/obj_manager.h"
#include "battle/objects/obj_summoned.h"
#include "battle/objects/tribe/obj_tribe.h"
#include "config/running_scene.h"
#include "config/settings/global_config.h"
#include "config/tables/tab_obj_tribe_base_attr.h"
#include "config/tables/tab_scene_class.h"
#include "config/tables/tab_sounds_link.h"
#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "event/show_handlers.h"
#include "lobby/user_preference_data.h"

namespace client {

namespace {

constexpr float HEARING_RANGE = 52.6f; // world units
constexpr float LEAST_FACTOR = 0.05f;  // quieter ones aren't played

const Obj_Tribe* TribeOf(int32_t objId) {
    const Obj* object = ObjManager::Instance().FindObjInScene(objId);
    if (const auto* summoned = ObjCast<Obj_Summoned>(object))
        return summoned->GetOwnerTribeObj();
    return ObjCast<Obj_Tribe>(object);
}

// The base id with the tribe's written before it: sound 5 of tribe 12 is 125.
int32_t SoundOfTribe(int32_t baseId, int32_t objId) {
    const Obj_Tribe* tribe = TribeOf(objId);
    if (!tribe || !tribe->ObjTribeBaseAttr())
        return -1;
    // The first power of ten above the base id leaves room for its digits: base 10 takes 100, so
    // tribe 12 gets 1210.
    int32_t place = 1;
    while (place <= baseId)
        place *= 10;
    return tribe->ObjTribeBaseAttr()->Id * place + baseId;
}

int32_t FindSoundId(int32_t nSoundID, int32_t objId) {
    const Tab_SoundsLink* link = TableManager::GetSoundsLinkByID(nSoundID, 0);
    // Links aren't followed twice. An id in neither table becomes -1, for which the pool gives
    // null and PlayClip does nothing.
    if (!link)
        return TableManager::GetSoundsByID(nSoundID, 0) ? nSoundID : -1;
    return link->IsDiffTribe ? SoundOfTribe(link->SoundBaseId, objId) : link->SoundBaseId;
}

} // namespace

void SoundManager::Init() {
    m_Root = Node::Create("Sound");
    m_Root->SurviveSceneLoads();
    for (Channel& channel : m_SFXChannel)
        channel = {Node::Create("Channel", m_Root)->AddComponent<AudioSource>()};
    auto music = m_Root->AddComponent<AudioSource>();
    music->m_IsMusic = true;
    m_Music.Init(music, &m_SoundClipPools);
    if (!UserPreferenceData::IsOpenMusic())
        SetEnableBGM(false);
    SetEnableSFX(UserPreferenceData::IsOpenSoundEffect());

    HandleShow<Show::BgMusicPlay>([this](const auto&) { PlaySceneMusic(); });
    HandleShow<Show::BgMusicPlayWithId>([this](const Show::BgMusicPlayWithId& music) {
        if (m_ChangedSceneMusic < 0) // which events no longer interrupt
            PlayBGMusic(music.ClipId, music.FadeOutTime, music.FadeInTime);
    });
}

void SoundManager::Update() {
    SoundDevice::KeepOpen();
    // In unscaled time, so that fades keep their length when the game's time runs slower or stands
    // still.
    m_Music.Update(Clock::UnscaledDeltaTime());
}

void SoundManager::Release() {
    m_SoundClipPools.CleanUp();
    if (m_Root)
        m_Root->Destroy();
}

bool SoundManager::CanPlay() const {
    return m_Root && !m_IsLoading && AudioListener::Volume() > 0;
}

// ---- effects

void SoundManager::SetEnableSFX(bool isEnabled) {
    m_EnableSFX = isEnabled;
    AudioListener::SetEffectVolume(isEnabled ? 1 : 0);
}

void SoundManager::PlaySoundEffectAtPos(int32_t nSoundID, const Vector3& playSoundPos,
                                        const Vector3& listenerPos, int32_t objId) {
    const Vector3 way = playSoundPos - listenerPos;
    // At 26.3 units the factor is 0.5. It reaches LEAST_FACTOR at 52.6 * 0.95, just under 50
    // units, beyond which the sound isn't even looked up.
    const float factor = 1 - Length(Vector2{way.x, way.z}) / HEARING_RANGE;
    if (nSoundID >= 0 && factor >= LEAST_FACTOR && CanPlay())
        PlayClip(m_SoundClipPools.GetSoundClip(FindSoundId(nSoundID, objId)), factor, &playSoundPos);
}

void SoundManager::PlaySoundEffect(int32_t nSoundID, float volumeFactor, int32_t objId) {
    // CanPlay is asked before the call because FindSoundId reads the tables, which may be loading
    // at the time.
    if (nSoundID >= 0 && CanPlay())
        PlayClip(m_SoundClipPools.GetSoundClip(FindSoundId(nSoundID, objId)), volumeFactor);
}

void SoundManager::PlayCommunicationSound(int32_t soundId) {
    if (soundId < 0 || !CanPlay())
        return;
    if (!TableManager::GetSoundsByID(soundId, 0))
        return LogUtil::DebugLog("sounds id {0} is null", soundId);
    // Stopped before the new one chooses a channel, so that a phrase said twice doesn't count
    // against its own limit. The first time the id is -1, which only channels without a sound
    // carry.
    StopSoundEffect(std::exchange(m_LastCommunicationId, soundId));
    PlayClip(m_SoundClipPools.GetSoundClip(soundId), 1);
}

void SoundManager::PlayClip(const SoundClipPtr& clip, float volumeFactor, const Vector3* place) {
    Channel* channel = clip && m_EnableSFX ? ChooseChannel(*clip) : nullptr;
    if (!channel)
        return;
    const Tab_Sounds& row = clip->Row;
    AudioSource& source = *channel->Source;
    // The chosen channel may still be busy with a sound that has to give way.
    source.Stop();
    source.m_Clip = clip->Audioclip;
    source.m_Volume = row.Volume * volumeFactor;
    source.m_Spread = row.Spread;
    source.m_Priority = row.Priority;
    // Written for each sound, since a channel keeps what its last one set: after a sound with a
    // place, one without must bring this back to 0.
    source.m_SpatialBlend = place ? row.PanLevel : 0;
    if (place)
        source.GetNode()->SetPosition(*place);
    source.m_MinDistance = row.MinDistance;
    source.m_IsLoop = row.IsLoop;
    // The id of the row, after links are resolved; StopSoundEffect compares with this one.
    channel->Id = row.Id;
    source.PlayDelayed(row.Delay);
}

// One at rest, best with the same sound; else the one that plays the least important sound. None while enough
// channels play this one already.
SoundManager::Channel* SoundManager::ChooseChannel(const SoundClip& clip) {
    Channel *idle = nullptr, *sameIdle = nullptr, *victim = nullptr;
    int32_t samePlaying = 0;
    for (Channel& channel : m_SFXChannel) {
        if (!channel.Source)
            return nullptr;
        const bool isPlaying = channel.Source->IsPlaying(), isSame = channel.Id == clip.Row.Id;
        samePlaying += isPlaying && isSame;
        if (!isPlaying && !idle)
            idle = &channel;
        if (!isPlaying && isSame && !sameIdle)
            sameIdle = &channel;
        // A larger number is less important, and among equals the first channel stays chosen. The
        // result counts only when no channel is idle.
        if (!victim || channel.Source->m_Priority > victim->Source->m_Priority)
            victim = &channel;
    }
    // With a limit of 2, a third request while two play is dropped even if channels are free.
    if (samePlaying >= clip.Row.CurMaxPlayingCount)
        return nullptr;
    return sameIdle ? sameIdle : idle ? idle : victim;
}

void SoundManager::StopSoundEffect(int32_t nSoundID) {
    for (Channel& channel : m_SFXChannel) {
        if (channel.Source && channel.Id == nSoundID)
            channel.Source->Stop();
    }
}

void SoundManager::StopAllSoundEffect() {
    for (Channel& channel : m_SFXChannel) {
        if (channel.Source)
            channel.Source->Stop();
    }
}

void SoundManager::OnSceneExit() {
    StopAllSoundEffect();
    for (Channel& channel : m_SFXChannel) {
        channel.Id = -1;
        if (channel.Source)
            channel.Source->m_Clip = nullptr;
    }
    // The channels have let go of their audio above, or they would keep it loaded after the pool
    // is emptied. The music holds its own clip and plays on.
    m_SoundClipPools.CleanUp();
    m_ChangedSceneMusic = -1;
}

// ---- music

void SoundManager::PlayLoginMusic() {
    PlayTabMusic(GlobalConfig::LoginBGMusic());
}

void SoundManager::PlaySceneMusic(int32_t sceneId) {
    // A scene id that is given passes over the changed music. A scene whose BGMusic is negative
    // leaves on what plays.
    if (sceneId == -1 && m_ChangedSceneMusic >= 0)
        return PlayTabMusic(m_ChangedSceneMusic);
    const int32_t id = sceneId == -1 ? RunningScene::Current().SceneId : sceneId;
    const Tab_SceneClass* scene = TableManager::GetSceneClassByID(id, 0);
    if (scene && scene->BGMusic >= 0)
        PlayTabMusic(scene->BGMusic);
}

void SoundManager::ChangeSceneMusic(int32_t tabId) {
    // Asking for the same id again doesn't start anything, and -1 brings back the running scene's
    // own music.
    if (std::exchange(m_ChangedSceneMusic, tabId) != tabId)
        PlaySceneMusic();
}

void SoundManager::PlayTabMusic(int32_t tabId) {
    if (const Tab_Sounds* row = TableManager::GetSoundsByID(tabId, 0))
        PlayBGMusic(tabId, row->FadeOutTime, row->FadeInTime);
    else
        LogUtil::DebugLog("sound name {0} is null", tabId);
}

void SoundManager::PlayBGMusic(int32_t nClipID, float fadeOutTime, float fadeInTime) {
    if (!CanPlay())
        return;
    if (nClipID < 0)
        return LogUtil::ErrorLog("PlayBGM id < 0");
    // The default times of -1 lie below the shortest fade, so such a clip begins at once. Play
    // ignores the null of a sound that can't be had.
    m_Music.Play(m_SoundClipPools.GetSoundClip(nClipID), fadeOutTime, fadeInTime);
}

} // namespace client
