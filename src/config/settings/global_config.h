#pragma once

#include "config/settings/setting_types.h"

#include <optional>
#include <span>

namespace client {

struct Field;

// One value for each setting, by its key.
struct GlobalSettings {
#define SETTING(section, type, key, ...) SettingType::type key{__VA_ARGS__};
#define SQUARE(property, key) int32_t property = 0;
#include "config/settings/setting_list.inc"
};

// The game's settings, read once from the settings file at launch. All but Load belong to the main thread.
class GlobalConfig {
public:
    static constexpr const char* GLOBALCONFIG_PATH = "/Config/GlobalConfig.ini";

    // False, after an error in the log, when the file or a value can't be read; settings before that value
    // are new then, all others old.
    static bool Init();
    // The same in two steps, for a thread that loads beside the frames: they read the old settings until Use.
    static bool Load(GlobalSettings& settings);
    static void Use(GlobalSettings settings) { s_Settings = std::move(settings); }
    static void InitConfig(); // from the store; throws for a value that can't be read
    static void Save();
    // Changes the text in the store; its setting follows at the next InitConfig.
    static void AddOrUpdate(std::string section, std::string key, std::string value);

#define SETTING(section, type, key, ...)                                                                     \
    static SettingType::Read<SettingType::type> key() { return s_Settings.key; }
#define SETTING_AS(section, type, key, property)                                                             \
    static SettingType::Read<SettingType::type> property() { return s_Settings.key; }
#define LOOKUP(section, type, key)
#define SQUARE(property, key)                                                                                \
    static int32_t property() { return s_Settings.property; }
#include "config/settings/setting_list.inc"

    // All properties by name, for scripts; they are read from Values().
    static std::span<const Field> Properties();
    static const GlobalSettings& Values() { return s_Settings; }

    // Counts and ages start at 1; those outside the list read as its nearest end.
    static int32_t GetPlayerDeadResHeapIdByAge(int32_t age);
    static float GetSpeedRate(int32_t count);
    static int32_t GetTribeHpWidth(int32_t count);
    static int32_t GetScenePoisonMerCountDeltaTime(int32_t merCount);
    static int32_t GetScenePoisonMerCountValue(int32_t merCount);
    static int32_t GetScenePoisonMerSpeedMulti(int32_t merCount);

    // Indexes start at 0.
    static int32_t FillingSoundId(int32_t index);          // -1 outside the list
    static std::string TeamColorOrder(int32_t index);      // "ffffff" beyond the list
    static int32_t TeamColorModelOrder(int32_t index);     // -1 beyond the list
    static std::string TeamColorHpBarOrder(int32_t index); // "myself" beyond the list
    static std::string TeamBuffColor(int32_t index);       // "ffffff" beyond the list

    static int32_t GetNpcLockPriority(int32_t type); // the kind's place in the list, or -1
    static Color GetTalentSlotColor(int32_t slot);
    static int32_t GetTalentSlotNameId(int32_t slot);
    static int32_t GetImmuneGroupTipTextId(int32_t nGroupId);
    static bool CanShowBreakBodyTip(int32_t buffId);
    // Scrambles the login messages; all servers know it. Scripts don't.
    static const std::string& LoginMessageKey() { return s_Settings.LoginMessageKey; }
    static bool CheckAccountPassword(const std::string& account, const std::string& password);
    // Whether a countdown that fell from `last` to `current` passed a moment at which the tip opens by
    // itself.
    static bool CanOpenSunTip(int32_t last, int32_t current);
    static std::string GetBadgeLevelIcon(int32_t level);
    static std::optional<std::vector<int32_t>> GetGuideMainPlayerClothesIds(int32_t tribeBaseAttrId);

private:
    static GlobalSettings s_Settings;
};

} // namespace client
