/*
 * Plays one sound for each time it is enabled, in the LateUpdate that follows, with or without a
 * place.
 */
#include "sound/effect_sound.h"

#include "engine/effects/effect_focus.h"
#include "sound/sound_manager.h"

namespace client {

CLIENT_COMPONENT_FIELDS(EffectSound, m_SoundId, m_HasPlace)

void EffectSound::LateUpdate() {
    if (!std::exchange(m_IsDue, false))
        return;
    if (!m_HasPlace)
        return SoundManager::Instance().PlaySoundEffect(m_SoundId);
    const Vector3 place = GetNode()->Position();
    // Without a focus the sound is its own listener: the distance is 0 and the factor 1.
    SoundManager::Instance().PlaySoundEffectAtPos(m_SoundId, place,
                                                  EffectFocus::Instance().Place().value_or(place));
}

} // namespace client
