#pragma once

#include <cstdint>
#include <string>

namespace client {

// The device's preferences: IsOpenMusic() reads one, SetIsOpenMusic(value) stores it for good and applies it.
// preference_list.inc has them all. Main thread only.
class UserPreferenceData {
public:
#define PREFERENCE(type, property, key, standard)                                                            \
    static type property();                                                                                  \
    static void Set##property(const type& value);
#include "lobby/preference_list.inc"

    // The effect that a new level unlocks was played.
    static bool GetUnlockEffectPlayState(int32_t level);
    static void SetUnlockEffectPlayState(int32_t level, bool state);
    static bool GetNewPlayerGuideFinishFlag(const std::string& guideEventName);
    static void SetNewPlayerGuideFinishFlag(const std::string& guideEventName, bool isFinish);

    // One of these, and nothing else that the device remembers. Lasts from the next change on.
    static void DeletKey(const std::string& key);
};

} // namespace client
