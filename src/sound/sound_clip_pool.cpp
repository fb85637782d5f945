/*
 * Loads sounds by their table ids and keeps them in a short list, so that asking again costs a
 * search and not a load. GetSoundClip stamps each clip with the time that RemoveLastUnUsedClip
 * later compares. Ownership is shared, so a clip dropped here lives on while somebody holds it.
 */
#include "sound/sound_clip_pool.h"

#include "config/tables/table_manager.h"
#include "core/clock.h"
#include "core/log_util.h"
#include "engine/assets/resource_manager.h"

#include <algorithm>

namespace client {

static int32_t IdOf(const SoundClipPtr& clip) {
    return clip->Row.Id;
}

SoundClipPtr SoundClipPools::GetSoundClip(int32_t nSoundId) {
    if (nSoundId < 0)
        return nullptr;
    const auto found = std::ranges::find(m_SoundClips, nSoundId, IdOf);
    SoundClipPtr clip = found != m_SoundClips.end() ? *found : nullptr;
    if (!clip) {
        // The limit is soft: if all 16 are in use nothing goes, and the list grows to 17. Room is
        // made before loading, so a load that fails may still cost an old clip.
        if (m_SoundClips.size() >= MAX_CLIP_COUNT)
            RemoveLastUnUsedClip();
        clip = Load(nSoundId);
        if (!clip)
            return nullptr;
        m_SoundClips.push_back(clip);
    }
    clip->LastActiveTime = Clock::RealtimeSinceStartup();
    return clip;
}

SoundClipPtr SoundClipPools::Load(int32_t nSoundId) const {
    const Tab_Sounds* row = TableManager::GetSoundsByID(nSoundId, 0);
    if (!row || row->ResPath.empty()) {
        LogUtil::ErrorLog(row ? "sound id {0} resPath is null" : "sound id {0} is null", nSoundId);
        return nullptr;
    }
    auto audio = std::dynamic_pointer_cast<AudioClip>(
        ResourceManager::LoadResource(row->ResPath, AssetClass::SOUND, AssetType::SOUND, false));
    if (!audio) {
        LogUtil::ErrorLog("sound clip {0} is null", row->ResPath);
        return nullptr;
    }
    return std::make_shared<SoundClip>(SoundClip{*row, std::move(audio)});
}

void SoundClipPools::RemoveLastUnUsedClip() {
    // A count of 1 is the list's own pointer. The clip is taken by reference here, as a copy would
    // raise the count and make each one look held.
    const auto isInUse = [](const SoundClipPtr& clip) { return clip->Row.IsLoop || clip.use_count() > 1; };
    auto oldest = m_SoundClips.end();
    for (auto clip = m_SoundClips.begin(); clip != m_SoundClips.end(); ++clip) {
        if (!isInUse(*clip) &&
            (oldest == m_SoundClips.end() || (*clip)->LastActiveTime < (*oldest)->LastActiveTime))
            oldest = clip;
    }
    if (oldest != m_SoundClips.end())
        m_SoundClips.erase(oldest);
}

void SoundClipPools::ForceRemoveClipByID(int32_t uid) {
    std::erase_if(m_SoundClips, [uid](const SoundClipPtr& clip) { return IdOf(clip) == uid; });
}

} // namespace client
