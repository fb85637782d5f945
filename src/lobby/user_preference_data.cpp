/*
 * Reads and writes the device's settings, with a getter and a setter generated from the entries of
 * preference_list.inc. The getters go through the Load overloads and the setters through the Store
 * overloads, chosen by the entry's type; flags for levels and guide events build their keys at run
 * time from a fixed prefix.
 */
#include "lobby/user_preference_data.h"

#include "config/settings/global_config.h"
#include "config/text/text_helper.h"
#include "core/game_setting.h"
#include "files/preferences.h"
#include "lobby/lobby_host.h"

#include <algorithm>

namespace client {

namespace {

bool Load(std::string_view key, bool standard) {
    // Bools are kept as ints: 1 or more reads as true, 0 and negative values as false.
    return Preferences::GetInt(key, standard ? 1 : 0) > 0;
}
int32_t Load(std::string_view key, int32_t standard) {
    return Preferences::GetInt(key, standard);
}
float Load(std::string_view key, float standard) {
    return Preferences::GetFloat(key, standard);
}
std::string Load(std::string_view key, const std::string& standard) {
    return Preferences::GetString(key, standard);
}

// Each Store saves at once, so setting many values in a row saves once for each.
void Store(const std::string& key, bool value) {
    Preferences::SetInt(key, value ? 1 : 0);
    Preferences::Save();
}
void Store(const std::string& key, int32_t value) {
    Preferences::SetInt(key, value);
    Preferences::Save();
}
void Store(const std::string& key, float value) {
    Preferences::SetFloat(key, value);
    Preferences::Save();
}
void Store(const std::string& key, const std::string& value) {
    Preferences::SetString(key, value);
    Preferences::Save();
}

// Level 7 is kept under KeyUnlockLevel7. Changing a prefix would leave the flags stored so far
// unread.
const std::string LEVEL_KEY = "KeyUnlockLevel", GUIDE_KEY = "KeyNewPlayerGuideFlag_";

std::string LevelKey(int32_t level) {
    return LEVEL_KEY + std::to_string(level);
}
std::string GuideKey(const std::string& guideEventName) {
    return GUIDE_KEY + guideEventName;
}

// The list is expanded here for its keys alone, so DeletKey knows a new entry without further
// work.
constexpr std::string_view KEYS[] = {
#define PREFERENCE(type, property, key, standard) key,
#include "lobby/preference_list.inc"
};

} // namespace

#define PREFERENCE(type, property, key, standard) PREFERENCE_APPLIED(type, property, key, standard, void())
// type(standard) picks the Load overload: a bare string literal would turn into bool rather than
// std::string. apply runs after Store and may use value; PREFERENCE passes void(), which does
// nothing.
#define PREFERENCE_APPLIED(type, property, key, standard, apply)                                             \
    type UserPreferenceData::property() {                                                                    \
        return Load(key, type(standard));                                                                    \
    }                                                                                                        \
    void UserPreferenceData::Set##property(const type& value) {                                              \
        Store(key, value);                                                                                   \
        apply;                                                                                               \
    }
#include "lobby/preference_list.inc"

bool UserPreferenceData::GetUnlockEffectPlayState(int32_t level) {
    return Load(LevelKey(level), false);
}
void UserPreferenceData::SetUnlockEffectPlayState(int32_t level, bool state) {
    Store(LevelKey(level), state);
}
bool UserPreferenceData::GetNewPlayerGuideFinishFlag(const std::string& guideEventName) {
    return Load(GuideKey(guideEventName), false);
}
void UserPreferenceData::SetNewPlayerGuideFinishFlag(const std::string& guideEventName, bool isFinish) {
    Store(GuideKey(guideEventName), isFinish);
}

void UserPreferenceData::DeletKey(const std::string& key) {
    // Deletes only keys that belong here: listed ones, or those that begin with a prefix, such as
    // KeyUnlockLevel7. Other keys are silently ignored.
    if (std::ranges::count(KEYS, key) > 0 || key.starts_with(LEVEL_KEY) || key.starts_with(GUIDE_KEY))
        Preferences::DeleteKey(key);
}

} // namespace client
