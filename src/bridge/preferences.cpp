/*
 * Exposes stored preferences to scripts as properties of one class. Besides a few fixed members,
 * the entries come from the preference list, included in the middle of the table.
 */
#include "bridge/bridge.h"
#include "lobby/user_preference_data.h"
#include "script/expose.h"

namespace client {

// What a number reads as that was never stored.
static int32_t DefalutInt() {
    return 0;
}

void ExposePreferences() {
    using C = UserPreferenceData;
    // From each row only the property's name is used, and the class must have a matching Set
    // function.
    static constexpr ScriptMember members[] = {
        ScriptBinder<&DefalutInt, C>::Property("DefalutInt"), SCRIPT_METHOD(C, DeletKey),
        SCRIPT_METHOD(C, GetUnlockEffectPlayState),           SCRIPT_METHOD(C, SetUnlockEffectPlayState),
        SCRIPT_METHOD(C, GetNewPlayerGuideFinishFlag),        SCRIPT_METHOD(C, SetNewPlayerGuideFinishFlag),
#define PREFERENCE(type, property, key, standard) SCRIPT_PROPERTY(C, property, Set##property),
#include "lobby/preference_list.inc"
    };
    Expose<C>("Game.GlobeData.UserPreferenceData", members);
}

} // namespace client
