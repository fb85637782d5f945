#pragma once

#include "core/math/my_factor.h"
#include "core/ordered_map.h"

#include <string>
#include <string_view>

namespace client {

// One settings file as text: sections of keys and values, in the order of their first appearance. Unless
// names are case-sensitive they are kept in capitals. Loading replaces the whole store; nothing here is
// locked.
class IniHelper {
public:
    using Section = OrderedMap<std::string, std::string>;

    // Loads the file of that local path, as FileHelper names them.
    static bool InitFile(const std::string& path, bool isCaseSensitive);
    static bool ParseIni();
    // A line counts after trimming. A section's name is all that stands between its brackets.
    static bool TryParseSection(std::string_view line, std::string& section);
    static bool TryParseConfig(std::string_view line, std::string& key, std::string& value);

    static void AddOrUpdate(std::string section, std::string key, std::string value);
    // Writes the save root's copy, which from then on is the one that loads. What fails is logged, and the
    // file stays as it was; so it does when loading could not read an entry back, or reads only the package.
    static void SaveIni();

    // The given default when the key is absent; FormatError or OverflowError for a value of another type.
    static std::string GetString(std::string_view section, std::string_view key,
                                 std::string_view defaultValue);
    static int32_t GetInt(std::string_view section, std::string_view key, int32_t defaultValue);
    static float GetFloat(std::string_view section, std::string_view key, float defaultValue);
    static bool GetBool(std::string_view section, std::string_view key, bool defaultValue);
    static MyFactor GetFactor(std::string_view section, std::string_view key, MyFactor defaultValue);
    static const Section* GetSectionInfo(std::string_view section); // none when it is absent

private:
    static std::string Name(std::string_view name);
    static const std::string* Find(std::string_view section, std::string_view key);
    static std::string ToText();

    static OrderedMap<std::string, Section> m_IniConfigDic;
    static std::string m_strLocalPath, m_strFilePath;
    static bool m_bIsCaseSensitive;
};

} // namespace client
