/*
 * Checks the settings file line by line, reading each value the way the client does, and gathers
 * the mistakes as text. SETTINGS, expanded from the client's own list, pairs each setting with a
 * function that checks it. A value is first put into IniHelper and then read back from there by
 * that function; what this throws as a std::runtime_error and what it logs as an error both end in
 * Report. Last come the settings that no line has set. The tables must have been checked before,
 * as row ids are looked up in them.
 */
#include "check/settings_checker.h"

#include "check/table_checker.h"
#include "config/settings/global_config.h"
#include "config/settings/ini_helper.h"
#include "config/settings/setting_reader.h"
#include "core/log_util.h"
#include "core/text.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <map>
#include <set>

namespace client {

namespace {

struct Setting {
    std::string_view section, key;
    void (*check)(std::string_view section, std::string_view key, const std::string& text);
    std::string_view table; // whose row it names
};

void CheckColors(const std::string& text) {
    for (std::string_view code : Text::Split(text, ',')) {
        if (code.size() != 6 && code.size() != 8)
            throw FormatError("\"" + std::string(code) + "\" is no colour: six or eight digits");
        Text::ToInt32Hex(code);
    }
}

// Reads the value as the client does; what the client only logs counts, too.
template <typename T, void (*Read)(std::string_view, std::string_view, T&)>
void CheckValue(std::string_view section, std::string_view key, const std::string& text) {
    // Read gets only the section and the key, not the text, so the caller must have stored the
    // value under them.
    T value{};
    Read(section, key, value);
    if constexpr (std::is_same_v<T, float> || std::is_same_v<T, MyFactor>) {
        if (text.find(',') != std::string::npos) // would be left out
            throw FormatError("fractions have a point: " + text);
    } else if constexpr (requires { value.Size(); }) {
        char separator = std::is_same_v<T, SettingType::ListIntDic> ? ';' : ',';
        // Compares the entries read with the pieces in the text: "1:5,2" has two pieces, so a
        // reader that takes only the first of them gives 1, and that is a mistake.
        if (!text.empty() && value.Size() != Text::Split(Text::Trim(text, "\""), separator).size())
            throw FormatError("an entry is no key, \":\" and value");
    } else if constexpr (std::is_same_v<T, Color>) {
        CheckColors(text);
    } else if constexpr (std::is_same_v<T, std::string>) {
        // Colours kept as strings have the same type as plain strings; only the reader function
        // tells them apart.
        if (Read == SettingReader::GetConfigColorStrValue)
            CheckColors(text);
    }
}

// The list is included with both macros defined, so each of its lines becomes one element. The
// type word picks the C++ type as well as the reader: Int gives SettingType::Int and
// GetConfigIntValue. A ROW_ID is read as a number and names its table, too.
constexpr Setting SETTINGS[] = {
#define SETTING(section, type, key, ...)                                                                     \
    {#section, #key, &CheckValue<SettingType::type, SettingReader::GetConfig##type##Value>, ""},
#define ROW_ID(section, table, key)                                                                          \
    {#section, #key, &CheckValue<int32_t, SettingReader::GetConfigIntValue>, #table},
#include "config/settings/setting_list.inc"
};

const Setting* FindSetting(const std::string& section, const std::string& key) {
    auto found = std::ranges::find_if(SETTINGS, [&](const Setting& s) {
        // Keys may differ in case, but the section must match to the letter; CheckLine turns it to
        // capitals first.
        return s.section == section && Text::IsSameIgnoringCase(s.key, key);
    });
    return found == std::end(SETTINGS) ? nullptr : found;
}

std::set<std::string> FindPictures(const std::string& folder) {
    std::set<std::string> names;
    // A picture is a file straight inside a folder with this ending: Main.atlas/Sword.png gives
    // Sword.
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder))
        if (entry.path().parent_path().extension() == ".atlas")
            names.insert(entry.path().stem());
    return names;
}

// Is the log's host for as long as it lives, so errors that the readers only log arrive in
// ReportError while m_Line is still that of the value. Good for one Check, since the line numbers
// and the section are not reset.
class SettingsChecker : LogHost {
public:
    SettingsChecker(const std::string& folder, const TableChecker& tables)
        : m_Tables(tables), m_Pictures(FindPictures(folder)) {
        LogUtil::SetHost(this);
    }
    ~SettingsChecker() override { LogUtil::SetHost(nullptr); }

    std::vector<std::string> Check(const std::string& text) {
        for (std::string_view line : Text::Split(text, '\n')) {
            ++m_Line;
            CheckLine(Text::Trim(line));
        }
        // The settings that are missing belong to no line, and Report leaves out the number when
        // it is 0.
        m_Line = 0;
        for (const Setting& setting : SETTINGS) {
            if (!m_LineOf.contains(&setting))
                Report(Text::Format("[{0}] lacks {1}", setting.section, setting.key));
        }
        return std::move(m_Mistakes);
    }

private:
    void CheckLine(std::string_view line) {
        std::string key, value;
        if (line.starts_with('#'))
            return;
        if (IniHelper::TryParseSection(line, key)) {
            // Kept even if the section is unknown; each setting below it is then reported as well.
            m_Section = Text::ToUpper(key);
            if (std::ranges::none_of(SETTINGS, [&](const Setting& s) { return s.section == m_Section; }))
                Report("there is no section " + key);
        } else if (m_Section.empty()) {
            Report("only remarks may stand before the first section, not even empty lines");
        } else if (line.ends_with('=') && std::ranges::count(line, '=') == 1) {
            // An empty value, as in "key=", is taken here before TryParseConfig sees the line.
            // With a second "=" the line goes on to the tests below.
            CheckSetting(std::string(Text::Trim(line.substr(0, line.size() - 1))), "");
        } else if (IniHelper::TryParseConfig(line, key, value)) {
            CheckSetting(key, value);
        } else if (!line.empty()) {
            Report("this is neither \"key=value\" with a single \"=\", nor a section or a remark");
        }
    }

    void CheckSetting(const std::string& key, const std::string& value) {
        const Setting* setting = FindSetting(m_Section, key);
        if (!setting) {
            Report(Text::Format("[{0}] has no setting {1}", m_Section, key));
            return;
        }
        // emplace keeps the entry that is there, so a third copy still points to the line of the
        // first. The value of a copy is checked like any other.
        auto [earlier, isNew] = m_LineOf.emplace(setting, m_Line);
        if (!isNew)
            Report(Text::Format("{0} stands in line {1} already", key, earlier->second));
        IniHelper::AddOrUpdate(m_Section, key, value);
        try {
            setting->check(setting->section, setting->key, value);
            if (!setting->table.empty() && !m_Tables.HasRow(setting->table, Text::ToInt32(value)))
                Report(Text::Format("{0}: {1} has no row {2}", key, setting->table, value));
            // Looks at the list's spelling of the key, so the capitals in the file don't matter.
            // The value may name several pictures.
            if (setting->key.ends_with("Icon") && !value.empty())
                for (const std::string_view name : Text::Split(value, ','))
                    if (!m_Pictures.contains(std::string(name)))
                        Report(Text::Format("{0}: no atlas has a picture {1}", key, name));
        } catch (const std::runtime_error& error) {
            Report(key + ": " + error.what());
        }
    }

    void ReportError(const std::string& text) override { Report(text); }

    void Report(const std::string& mistake) {
        std::string place = "Config/GlobalConfig.ini:";
        if (m_Line > 0)
            place += std::to_string(m_Line) + ":";
        m_Mistakes.push_back(place + " " + mistake);
    }

    const TableChecker& m_Tables;
    const std::set<std::string> m_Pictures;
    // Keyed by the setting's address within SETTINGS, which FindSetting hands out; the value is
    // the line that set it first.
    std::map<const Setting*, int32_t> m_LineOf;
    std::string m_Section;
    int32_t m_Line = 0;
    std::vector<std::string> m_Mistakes;
};

} // namespace

std::vector<std::string> CheckSettings(const std::string& folder, const TableChecker& tables) {
    std::ifstream file(folder + GlobalConfig::GLOBALCONFIG_PATH, std::ios::binary);
    if (!file)
        return {"Config/GlobalConfig.ini: the file is missing"};
    return SettingsChecker(folder, tables).Check(std::string(std::istreambuf_iterator<char>(file), {}));
}

} // namespace client
