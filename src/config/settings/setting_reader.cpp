/*
 * Takes settings as text or simple values from IniHelper's store and converts them to the types
 * that they are kept as. Single values come from a typed getter or pass through a hex helper,
 * lists go through ReadList, and the simple maps are handed to TextHelper. Only the map of lists
 * is taken apart here, with ParseListEntry judging one entry at a time. The store has to be filled
 * beforehand, since a missing key is answered with a default and not reported as missing.
 */
#include "config/settings/setting_reader.h"

#include "config/settings/ini_helper.h"
#include "config/text/text_helper.h"
#include "core/log_util.h"
#include "core/text.h"
#include "core/utils_hex.h"

#include <algorithm>

namespace client::SettingReader {

namespace {

// Splits the text at commas and parses piece by piece. The results gather in a local list, so when
// "1,2,x" throws at its third piece, the caller's list still has its old content.
template <typename T, typename Parse>
void ReadList(std::string_view section, std::string_view key, std::vector<T>& value, Parse parse) {
    std::string text = IniHelper::GetString(section, key, "");
    std::vector<T> read;
    for (std::string_view piece : Text::Split(text, ','))
        read.push_back(parse(piece));
    value = std::move(read);
}

// One entry of a map of lists; false, after errors in the log, when a part of it is no number.
bool ParseListEntry(std::string_view value, size_t index, std::string_view entry, int32_t& key,
                    std::vector<int32_t>& list) {
    // The caller has made sure of exactly one colon. Without one, npos + 1 would wrap to 0, and
    // the whole entry would be read both as the key and as the values.
    size_t colon = entry.find(':');
    bool isGood = true;
    // Errors are caught part by part so that one pass logs them all: "x:1,y" reports the id and
    // also the value at k 1.
    try {
        key = Text::ToInt32(entry.substr(0, colon));
    } catch (const std::runtime_error&) {
        LogUtil::ErrorLog("load str {0} index {1} {2} id error", value, index, entry);
        isGood = false;
    }
    std::vector<std::string_view> pieces = Text::Split(entry.substr(colon + 1), ',');
    for (size_t k = 0; k < pieces.size(); ++k) {
        try {
            // Good numbers are added even after a bad one, so the list may be incomplete when the
            // result is false and must then be dropped.
            list.push_back(Text::ToInt32(pieces[k]));
        } catch (const std::runtime_error&) {
            LogUtil::ErrorLog("load str {0} index {1} {2} value error k {3} {4}", value, index, entry, k,
                              pieces[k]);
            isGood = false;
        }
    }
    return isGood;
}

} // namespace

void GetConfigBoolValue(std::string_view section, std::string_view key, bool& value) {
    value = IniHelper::GetBool(section, key, false);
}
void GetConfigIntValue(std::string_view section, std::string_view key, int32_t& value) {
    value = IniHelper::GetInt(section, key, 0);
}
void GetConfigHexIntValue(std::string_view section, std::string_view key, int32_t& value) {
    value = Utils::GetIntForHex(IniHelper::GetString(section, key, ""));
}
void GetConfigFloatValue(std::string_view section, std::string_view key, float& value) {
    value = IniHelper::GetFloat(section, key, 0);
}
void GetConfigStrValue(std::string_view section, std::string_view key, std::string& value) {
    value = IniHelper::GetString(section, key, "");
}
void GetConfigColorStrValue(std::string_view section, std::string_view key, std::string& value) {
    value = IniHelper::GetString(section, key, "");
}
void GetConfigMyFactorValue(std::string_view section, std::string_view key, MyFactor& value) {
    value = IniHelper::GetFactor(section, key, MyFactor::zero);
}
void GetConfigColorValue(std::string_view section, std::string_view key, Color& value) {
    value = Utils::GetColorForHex(IniHelper::GetString(section, key, ""));
}
void GetConfigIntArrValue(std::string_view section, std::string_view key, std::vector<int32_t>& value) {
    ReadList(section, key, value, Text::ToInt32);
}
void GetConfigFloatArrValue(std::string_view section, std::string_view key, std::vector<float>& value) {
    ReadList(section, key, value, Text::ToFloat);
}
void GetConfigIntListValue(std::string_view section, std::string_view key, std::vector<int32_t>& value) {
    ReadList(section, key, value, Text::ToInt32);
}
void GetConfigStrListValue(std::string_view section, std::string_view key, std::vector<std::string>& value) {
    // The pieces are only views, so each is copied into a string that can outlive the text.
    ReadList(section, key, value, [](std::string_view piece) { return std::string(piece); });
}
void GetConfigIntDicValue(std::string_view section, std::string_view key, SettingType::IntDic& value) {
    TextHelper::LoadIntDictStr(IniHelper::GetString(section, key, ""), ',', ':', value);
}
void GetConfigStrDicValue(std::string_view section, std::string_view key, SettingType::StrDic& value) {
    TextHelper::LoadStringDictStr(IniHelper::GetString(section, key, ""), ',', ':', value);
}

void GetConfigListIntDicValue(std::string_view section, std::string_view key,
                              SettingType::ListIntDic& value) {
    std::string text = IniHelper::GetString(section, key, "");
    // This return comes before Clear, so an empty stored text keeps the old map just as a missing
    // key does. A text of nothing but quotes is not empty here and does clear it.
    if (text.empty())
        return;
    value.Clear();
    // Quotes around the whole text have to go before the split, or they would stick to the first
    // id and the last number and make them unreadable.
    std::vector<std::string_view> entries = Text::Split(Text::Trim(text, "\""), ';');
    for (size_t i = 0; i < entries.size(); ++i) {
        // An entry without exactly one colon, such as an empty piece or "1:2:3", is passed over
        // without a log.
        if (std::count(entries[i].begin(), entries[i].end(), ':') != 1)
            continue;
        // Both are made anew for each entry, so numbers left from a bad one can't slip into the
        // next.
        int32_t id = 0;
        std::vector<int32_t> list;
        // Add is reached only by entries that parsed in full: "1001:1,2;1002:x" stores 1001 with 1
        // and 2, and drops 1002 after logging it.
        if (ParseListEntry(text, i, entries[i], id, list) && !value.Add(id, std::move(list)))
            LogUtil::ErrorLog("load str {0} index {1} add item error ,same key {2}", text, i, id);
    }
}

} // namespace client::SettingReader
