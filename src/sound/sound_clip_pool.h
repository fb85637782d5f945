#pragma once

#include "config/tables/tab_sounds.h"
#include "engine/sound/audio_clip.h"

#include <memory>
#include <vector>

namespace client {

// A loaded sound, with the table row that says how it is played.
struct SoundClip {
    Tab_Sounds Row;
    AudioClipPtr Audioclip;
    float LastActiveTime = 0; // when it was last asked for, in real time
};
using SoundClipPtr = std::shared_ptr<SoundClip>;

// Keeps the sounds that were played last, by their ids. Beyond the limit the one longest unused goes, but
// none that goes round, and none that somebody still holds, as the music does.
class SoundClipPools {
public:
    static constexpr size_t MAX_CLIP_COUNT = 16;

    SoundClipPtr GetSoundClip(int32_t nSoundId); // none for one that can't be had, which is logged
    void ForceRemoveClipByID(int32_t uid);
    void CleanUp() { m_SoundClips.clear(); }
    size_t Count() const { return m_SoundClips.size(); }

private:
    SoundClipPtr Load(int32_t nSoundId) const;
    void RemoveLastUnUsedClip();

    std::vector<SoundClipPtr> m_SoundClips;
};

} // namespace client
