/*
 * Keeps one settings file in memory as sections of keys and values, and turns its text into that
 * store and back. InitFile resolves the path and lets ParseIni fill the store; the typed getters
 * look entries up through Find, AddOrUpdate changes them in memory, and SaveIni writes out what
 * ToText makes of them. Names pass through Name on the way in and on lookup, so both sides meet in
 * one spelling. The state is static, and SaveIni needs the local path that InitFile records.
 */
#include "config/settings/ini_helper.h"

#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"

namespace client {

OrderedMap<std::string, IniHelper::Section> IniHelper::m_IniConfigDic;
// Kept as it was given, since SaveIni appends it to the save root; m_strFilePath is the resolved
// place to read from.
std::string IniHelper::m_strLocalPath;
std::string IniHelper::m_strFilePath;
bool IniHelper::m_bIsCaseSensitive = false;

namespace {

constexpr std::string_view TrimStart = " \t";
constexpr std::string_view TrimEnd = " \t\r\n";
constexpr char DELEMITER = '=';

// For blank text the first search gives npos, which min turns into the whole length; the second
// then gives npos too, and npos + 1 wraps to 0, so the result is empty.
std::string_view Trim(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(TrimStart), text.size()));
    return text.substr(0, text.find_last_not_of(TrimEnd) + 1);
}

} // namespace

bool IniHelper::InitFile(const std::string& path, bool isCaseSensitive) {
    // ParseIni only adds to the store, so the old entries have to go first. When it returns false,
    // nothing has been stored.
    m_IniConfigDic.Clear();
    m_strLocalPath = path;
    m_strFilePath = FileHelper::GetFileLoadPath(path, false, true);
    // Has to be set before parsing, because Name reads it for each stored name.
    m_bIsCaseSensitive = isCaseSensitive;
    return ParseIni();
}

bool IniHelper::ParseIni() {
    std::string text = FileHelper::GetFileText(m_strFilePath, true);
    if (text.empty()) {
        LogUtil::ErrorLog("the ini file's text is empty：{0}", m_strFilePath);
        return false;
    }
    Section* current = nullptr;
    std::string section, key, value;
    for (std::string_view line : Text::Split(text, '\n')) {
        line = Trim(line);
        if (line.starts_with('#'))
            continue;
        // Headers are tried before entries, so "[a=b]" opens a section.
        if (TryParseSection(line, section)) {
            current = &m_IniConfigDic[Name(section)];
        } else if (!current) {
            LogUtil::ErrorLog("the ini file's format is error，lost [Section]'s information");
            return false;
        } else if (TryParseConfig(line, key, value)) {
            // Converted before the check for repeats: unless case matters, "Speed=1" and then
            // "SPEED=2" are logged as one repeated key, and 2 stays.
            key = Name(key);
            if (current->Contains(key))
                LogUtil::ErrorLog("the Key[{0}] is appear repeat", key);
            (*current)[key] = value;
        }
    }
    return true;
}

bool IniHelper::TryParseSection(std::string_view line, std::string& section) {
    line = Trim(line);
    if (line.size() < 2 || !line.starts_with('[') || !line.ends_with(']'))
        return false;
    section = line.substr(1, line.size() - 2);
    return true;
}

// Wants exactly one delimiter with text on both sides: "a=b" passes, "a=" and "a=b=c" don't. The
// outputs may be overwritten even when the result is false, so use them only after true.
bool IniHelper::TryParseConfig(std::string_view line, std::string& key, std::string& value) {
    line = Trim(line);
    size_t delimiter = line.find(DELEMITER);
    if (line.size() <= 2 || delimiter == line.npos || line.find(DELEMITER, delimiter + 1) != line.npos)
        return false;
    key = Trim(line.substr(0, delimiter));
    value = Trim(line.substr(delimiter + 1));
    return !key.empty() && !value.empty();
}

void IniHelper::AddOrUpdate(std::string section, std::string key, std::string value) {
    m_IniConfigDic[Name(section)][Name(key)] = std::move(value);
}

std::string IniHelper::ToText() {
    std::string text, readName, readValue;
    for (const auto& [section, entries] : m_IniConfigDic) {
        std::string header = "[" + section + "]";
        if (!TryParseSection(header, readName) || readName != section || section.find('\n') != section.npos)
            throw FormatError("a section can't be named \"" + section + "\"");
        text += header + "\n";
        for (const auto& [key, value] : entries) {
            std::string line = key + DELEMITER + value;
            // An empty value reads back as an absent one, which is as good.
            bool isRead = value.empty() || (TryParseConfig(line, readName, readValue) && readName == key &&
                                            readValue == value);
            // Refuses what would load as something else: key "[a" with value "b]" makes the header
            // "[a=b]", and a value "b " would come back without its blank.
            if (!isRead || line.starts_with('#') || line.find('\n') != line.npos ||
                TryParseSection(line, readName))
                throw FormatError("the file can't hold the line \"" + line + "\"");
            text += line + "\n";
        }
    }
    return text;
}

void IniHelper::SaveIni() {
    try {
        if (m_strLocalPath.empty())
            throw std::runtime_error("no settings file was loaded");
        if (FileHelper::IsPackageAlone()) // it would never be read
            throw std::runtime_error("the package's settings stay as they are");
        std::string path = FileHelper::SavePathRoot() + m_strLocalPath;
        // ToText finishes before WriteFileBytes is entered, so an entry that it refuses stops the
        // save before any writing.
        if (!FileHelper::WriteFileBytes(path, ToText(), true))
            throw std::runtime_error("can't write " + path);
        // Resolved again because the copy just written may now be the one to read.
        m_strFilePath = FileHelper::GetFileLoadPath(m_strLocalPath, false, true);
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("SaveIni Exception: {0}\n{1}", error.what(), LogUtil::CallStack());
    }
}

// The flag changes only in InitFile, which also clears the store, so stored names and looked-up
// names are spelled by the same rule.
std::string IniHelper::Name(std::string_view name) {
    return m_bIsCaseSensitive ? std::string(name) : Text::ToUpper(name);
}

const IniHelper::Section* IniHelper::GetSectionInfo(std::string_view section) {
    return m_IniConfigDic.Find(Name(section));
}

const std::string* IniHelper::Find(std::string_view section, std::string_view key) {
    const Section* entries = GetSectionInfo(section);
    return entries ? entries->Find(Name(key)) : nullptr;
}

std::string IniHelper::GetString(std::string_view section, std::string_view key,
                                 std::string_view defaultValue) {
    // The default stands in for a missing key only; a key stored with an empty value counts as
    // found, here and in the other getters.
    const std::string* value = Find(section, key);
    return value ? *value : std::string(defaultValue);
}
int32_t IniHelper::GetInt(std::string_view section, std::string_view key, int32_t defaultValue) {
    const std::string* value = Find(section, key);
    return value ? Text::ToInt32(*value) : defaultValue;
}
float IniHelper::GetFloat(std::string_view section, std::string_view key, float defaultValue) {
    const std::string* value = Find(section, key);
    return value ? Text::ToFloat(*value) : defaultValue;
}
bool IniHelper::GetBool(std::string_view section, std::string_view key, bool defaultValue) {
    const std::string* value = Find(section, key);
    return value ? Text::ToBool(*value) : defaultValue;
}
MyFactor IniHelper::GetFactor(std::string_view section, std::string_view key, MyFactor defaultValue) {
    const std::string* value = Find(section, key);
    return value ? MyFactor(Text::ToFloat(*value)) : defaultValue;
}

} // namespace client
