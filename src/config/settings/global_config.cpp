/*
 * Fills the settings from the store behind IniHelper and answers the lookups that need more than a
 * plain value. ReadSettings and Properties each include setting_list.inc under macros of their
 * own, so one line in that list yields both the read and the script field. Init and Load open the
 * file first; InitConfig only reads the store again, which is how a change made by AddOrUpdate
 * gets into the settings. The lookups work on the shared s_Settings and take no lock.
 */
#include "config/settings/global_config.h"

#include "config/settings/ini_helper.h"
#include "config/settings/setting_reader.h"
#include "core/field.h"
#include "core/log_util.h"
#include "core/text.h"
#include "core/utils_hex.h"

#include <algorithm>

namespace client {

// Holds the defaults given in the setting list until a read or Use replaces them.
GlobalSettings GlobalConfig::s_Settings;

namespace {

void ReadSettings(GlobalSettings& settings) {
    // Names the setting being read, so that an error can say which one failed.
    std::string reading;
    try {
// The type's name is pasted into the reader's: a type X is read by SettingReader::GetConfigXValue.
#define SETTING(section, type, key, ...)                                                                     \
    reading = "[" #section "] " #key ": ";                                                                   \
    SettingReader::GetConfig##type##Value(#section, #key, settings.key);
// A key of 5 gives a property of 25. The statements run in the order of the list, so a square must
// stand below its key there, or it is made from the value before this read.
#define SQUARE(property, key) settings.property = settings.key * settings.key;
#include "config/settings/setting_list.inc"
    } catch (const FormatError& error) {
        // Thrown again as the same type, so callers can still tell the two kinds apart. Other
        // exceptions pass through without the setting's name.
        throw FormatError(reading + error.what());
    } catch (const OverflowError& error) {
        throw OverflowError(reading + error.what());
    }
}

} // namespace

bool GlobalConfig::Init() {
    return Load(s_Settings);
}

bool GlobalConfig::Load(GlobalSettings& settings) {
    if (!IniHelper::InitFile(GLOBALCONFIG_PATH, false))
        return false;
    try {
        // Writes into the given object setting by setting. A loading thread therefore passes an
        // object of its own and hands it to Use only after true.
        ReadSettings(settings);
        return true;
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("Global Config Init Failed, Exception:{0}", error.what());
        return false;
    }
}

void GlobalConfig::InitConfig() {
    ReadSettings(s_Settings);
}

void GlobalConfig::Save() {
    IniHelper::SaveIni();
}

void GlobalConfig::AddOrUpdate(std::string section, std::string key, std::string value) {
    IniHelper::AddOrUpdate(std::move(section), std::move(key), std::move(value));
}

std::span<const Field> GlobalConfig::Properties() {
    // LOOKUP lines expand to nothing, so scripts don't get those settings. A SETTING_AS line
    // appears under its property's name but reads the member named by its key.
    static constexpr Field s_Properties[] = {
#define SETTING(section, type, key, ...) CLIENT_FIELD(GlobalSettings, key),
#define SETTING_AS(section, type, key, property) CLIENT_FIELD_AS(GlobalSettings, key, #property),
#define LOOKUP(section, type, key)
#define SQUARE(property, key) CLIENT_FIELD(GlobalSettings, property),
#include "config/settings/setting_list.inc"
    };
    return s_Properties;
}

namespace {

// The value for the nth count or age, from 1 on.
template <typename T>
T Nth(const std::vector<T>& list, int32_t n, T none, std::string_view message) {
    // This must come before the clamp, whose upper bound would be -1 for an empty list, below its
    // lower bound.
    if (list.empty()) {
        if (!message.empty())
            LogUtil::ErrorLog(message);
        return none;
    }
    // With the list 3, 5, 8, a count of 2 gives 5, 0 gives 3 and 9 gives 8. The subtraction is
    // done in 64 bits because the lowest int32_t minus 1 would overflow.
    return list[static_cast<size_t>(std::clamp<int64_t>(int64_t{n} - 1, 0, std::ssize(list) - 1))];
}

std::optional<std::string> PieceAt(const std::string& list, int32_t index) {
    std::vector<std::string_view> pieces = Text::Split(list, ',');
    if (index < 0 || index >= std::ssize(pieces))
        return std::nullopt;
    // The pieces are views into the list's text, so the one found is copied before it leaves. For
    // "a,b" index 1 gives "b", while 2 and -1 give nothing.
    return std::string(pieces[static_cast<size_t>(index)]);
}

} // namespace

int32_t GlobalConfig::GetPlayerDeadResHeapIdByAge(int32_t age) {
    return Nth(s_Settings.PlayerDeadResHeapId, age, -1, "player dead res heap id is null");
}
float GlobalConfig::GetSpeedRate(int32_t count) {
    return Nth(s_Settings.SpeedRate, count, 0.0f, "");
}
int32_t GlobalConfig::GetTribeHpWidth(int32_t count) {
    return Nth(s_Settings.TribeHpWidth, count, 0, "");
}
int32_t GlobalConfig::GetScenePoisonMerCountDeltaTime(int32_t merCount) {
    return Nth(s_Settings.ScenePoisonMerCountDeltaTime, merCount, 0,
               "scene poison mer count delta time array list is null or empty");
}
int32_t GlobalConfig::GetScenePoisonMerCountValue(int32_t merCount) {
    return Nth(s_Settings.ScenePoisonMerCountValue, merCount, 0,
               "scene poison mer count value array list is null or empty");
}
int32_t GlobalConfig::GetScenePoisonMerSpeedMulti(int32_t merCount) {
    return Nth(s_Settings.ScenePoisonMerSpeedMulti, merCount, 0,
               "scene poison mer speed multi array list is null or empty");
}

int32_t GlobalConfig::FillingSoundId(int32_t index) {
    const std::vector<int32_t>& list = s_Settings.FillingSoundId;
    return index >= 0 && index < std::ssize(list) ? list[static_cast<size_t>(index)] : -1;
}
std::string GlobalConfig::TeamColorOrder(int32_t index) {
    return PieceAt(s_Settings.TeamColorOrder, index).value_or("ffffff");
}
std::string GlobalConfig::TeamColorHpBarOrder(int32_t index) {
    return PieceAt(s_Settings.TeamColorHpBarOrder, index).value_or("myself");
}
std::string GlobalConfig::TeamBuffColor(int32_t index) {
    return PieceAt(s_Settings.TeamBuffColor, index).value_or("ffffff");
}
int32_t GlobalConfig::TeamColorModelOrder(int32_t index) {
    try {
        // An index beyond the list takes the text "-1" through the same parse and logs nothing.
        // Only a piece that fails to parse ends in the catch.
        return Text::ToInt32(PieceAt(s_Settings.TeamColorModelOrder, index).value_or("-1"));
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog("TeamColorModelOrder of GlobalConfig had error in index={0}. {1}", index,
                          error.what());
        return -1;
    }
}

int32_t GlobalConfig::GetNpcLockPriority(int32_t type) {
    const std::vector<int32_t>& list = s_Settings.NpcLockPriority;
    if (list.empty())
        LogUtil::ErrorLog("get npc lock priority error list is null");
    // In the list 4, 7, 2 the type 7 gives 1. A type listed twice counts at its first place, and
    // an empty list falls through to -1.
    auto found = std::find(list.begin(), list.end(), type);
    return found == list.end() ? -1 : static_cast<int32_t>(found - list.begin());
}

Color GlobalConfig::GetTalentSlotColor(int32_t slot) {
    if (const std::string* color = s_Settings.TalentSlotColor.Find(slot))
        return Utils::GetColorForHex(*color);
    LogUtil::ErrorLog("Get talent slot color faild by slot {0}", slot);
    // Opaque white stands in for a slot without a color.
    return {1, 1, 1, 1};
}

int32_t GlobalConfig::GetTalentSlotNameId(int32_t slot) {
    if (const int32_t* id = s_Settings.TalentSlotNameIds.Find(slot))
        return *id;
    LogUtil::ErrorLog("Get talent slot name id faild by slot {0}", slot);
    return -1;
}

int32_t GlobalConfig::GetImmuneGroupTipTextId(int32_t nGroupId) {
    // A group without a text is an ordinary case here and isn't logged, unlike a missing talent
    // slot.
    const int32_t* id = s_Settings.ImmuneGroupData.Find(nGroupId);
    return id ? *id : -1;
}

bool GlobalConfig::CanShowBreakBodyTip(int32_t buffId) {
    const std::vector<int32_t>& ignored = s_Settings.IgnorePriorityBuffIds;
    // True for each id that is not listed, so an empty list lets all of them show.
    return std::find(ignored.begin(), ignored.end(), buffId) == ignored.end();
}

bool GlobalConfig::CheckAccountPassword(const std::string& account, const std::string& password) {
    const std::vector<std::string>&accounts = s_Settings.TestAccount, &passwords = s_Settings.TestPassword;
    if (account.empty() || password.empty())
        return false;
    auto found = std::find(accounts.begin(), accounts.end(), account);
    // Accounts and passwords are paired by index. The size check has to come before the access,
    // since the list of passwords may be the shorter one.
    return found != accounts.end() && found - accounts.begin() < std::ssize(passwords) &&
           passwords[static_cast<size_t>(found - accounts.begin())] == password;
}

bool GlobalConfig::CanOpenSunTip(int32_t last, int32_t current) {
    const std::vector<int32_t>& times = s_Settings.SunTipAutoOpenTimeList;
    // Without this test a list of just -1 would match a fall from 0 to -1.
    bool isOff = times.size() == 1 && times[0] == -1; // among others -1 is a moment like any
    // The range includes current and leaves out last. A fall from 10 to 7 matches 7, 8 and 9 but
    // not 10, which belonged to the step that reached it, so consecutive steps don't match one
    // moment twice.
    return last != current && !isOff && std::any_of(times.begin(), times.end(), [=](int32_t time) {
               return current <= time && time < last;
           });
}

std::string GlobalConfig::GetBadgeLevelIcon(int32_t level) {
    const std::vector<int32_t>& levels = s_Settings.BadgeLevel;
    const std::vector<std::string>& icons = s_Settings.BadgeLevelIcon;
    // Walks down from the end to the last entry not above the level, so the levels must ascend.
    // With 1, 5, 10 and level 7, i stops at 2 and icons[1] is returned. Level 0 ends at i = 0,
    // which is logged, as is an entry that has no icon.
    size_t i = levels.size();
    while (i > 0 && levels[i - 1] > level)
        --i;
    if (i > 0 && i <= icons.size())
        return icons[i - 1];
    LogUtil::ErrorLog("get badge level icon error by level {0}", level);
    return "";
}

std::optional<std::vector<int32_t>> GlobalConfig::GetGuideMainPlayerClothesIds(int32_t tribeBaseAttrId) {
    // The ids are copied, so the caller's list is unaffected when the settings are replaced. An
    // entry with an empty list differs from no entry, which gives nullopt.
    if (const std::vector<int32_t>* ids = s_Settings.GuideMainPlayerClothesIds.Find(tribeBaseAttrId))
        return *ids;
    LogUtil::ErrorLog("get GuideMainPlayer error tribe base id {0}", tribeBaseAttrId);
    return std::nullopt;
}

} // namespace client
