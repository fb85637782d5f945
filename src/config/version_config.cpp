/*
 * Reads the installed and the saved version from files of the same name, keeps both texts in
 * static fields and compares them part by part. The comparisons go through CompareInnerTo, which
 * gives no value for an unreadable version, so that each caller picks its own answer for that
 * case. The version shown and its packed number come from whichever of the two texts is in use.
 * After the files change, Init has to run before the new versions are seen.
 */
#include "config/version_config.h"

#include "core/text.h"
#include "files/file_helper.h"

#include <sstream>
#include <vector>

namespace client {

std::string VersionConfig::m_StrInnerVersion;
std::string VersionConfig::m_StrSaveVersion;

namespace {

std::string ReadVersion(const std::string& path) {
    return path.empty() ? "" : FileHelper::GetFileText(path, false);
}

std::vector<std::string> PartsOf(const std::string& version) {
    std::vector<std::string> parts;
    std::istringstream stream(version);
    for (std::string part; std::getline(stream, part, '.');)
        parts.push_back(part);
    // std::getline yields nothing after a final dot, so the empty last part is added by hand:
    // "1.2.3." has four parts, the last of them empty, and doesn't pass for "1.2.3". An empty
    // version has no parts.
    if (version.ends_with('.'))
        parts.emplace_back();
    return parts;
}

} // namespace

void VersionConfig::Init() {
    // Both texts are cleared first because the getters read a file only while their text is empty.
    m_StrInnerVersion.clear();
    m_StrSaveVersion.clear();
    GetInnerVersionString();
    GetSaveVersionString();
}

const std::string& VersionConfig::GetInnerVersionString() {
    // An empty text doubles as "not read yet", so a missing or empty file is looked up again at
    // each call. The reference returned stays valid, but its text changes with Init.
    if (m_StrInnerVersion.empty())
        m_StrInnerVersion = ReadVersion(FileHelper::GetInnerFileLoadPath(c_VersionConfigPath, true));
    return m_StrInnerVersion;
}

const std::string& VersionConfig::GetSaveVersionString() {
    if (m_StrSaveVersion.empty())
        m_StrSaveVersion = ReadVersion(FileHelper::GetSaveFileLoadPath(c_VersionConfigPath));
    return m_StrSaveVersion;
}

bool VersionConfig::IsSaveVersionFileExist() {
    return !FileHelper::GetSaveFileLoadPath(c_VersionConfigPath).empty();
}

std::optional<VersionConfig::Numbers> VersionConfig::ConvertVersionToNumArr(const std::string& strVersion) {
    const std::vector<std::string> parts = PartsOf(strVersion);
    Numbers numbers{};
    if (parts.size() != numbers.size())
        return std::nullopt;
    // A part that is refused with a runtime_error makes the whole version unreadable instead of
    // ending the caller.
    try {
        for (size_t i = 0; i < numbers.size(); ++i)
            numbers[i] = Text::ToInt32(parts[i]);
        return numbers;
    } catch (const std::runtime_error&) {
        return std::nullopt;
    }
}

std::optional<int32_t> VersionConfig::CompareInnerTo(const std::string& version, bool bContainsResVersion) {
    const auto inner = ConvertVersionToNumArr(GetInnerVersionString());
    const auto other = ConvertVersionToNumArr(version);
    if (!inner || !other)
        return std::nullopt;
    for (size_t i = 0; i < (bContainsResVersion ? 4u : 3u); ++i)
        if ((*inner)[i] != (*other)[i])
            return (*inner)[i] < (*other)[i] ? -1 : 1;
    return 0;
}

bool VersionConfig::IsInnerVersionGreaterThanSave(bool bContainsResVersion) {
    return CompareInnerTo(GetSaveVersionString(), bContainsResVersion).value_or(1) > 0;
}
bool VersionConfig::IsInnerVersionLessThanSave(bool bContainsResVersion) {
    // An unreadable version counts as equal here, so it is never taken for a newer save.
    return CompareInnerTo(GetSaveVersionString(), bContainsResVersion).value_or(0) < 0;
}
bool VersionConfig::IsForOlderApplication(const std::string& version) {
    return CompareInnerTo(version, false).value_or(0) > 0;
}

std::string VersionConfig::GetGameVersionString(bool bContainsResVersion) {
    const bool isPackage = FileHelper::IsPackageAlone() || GetSaveVersionString().empty();
    const std::string& version = isPackage ? GetInnerVersionString() : GetSaveVersionString();
    return bContainsResVersion ? version : version.substr(0, version.rfind('.'));
}

uint32_t VersionConfig::GetGameVersionNum(bool bContainsResVersion) {
    return ConvertVersionToNum(GetGameVersionString(bContainsResVersion));
}

// Parts above 15 spill into the one before; servers expect it so.
uint32_t VersionConfig::ConvertVersionToNum(const std::string& strVersion) {
    const std::vector<std::string> parts = PartsOf(strVersion);
    if (parts.size() != 3 && parts.size() != 4)
        return 0;
    uint32_t number = 0;
    for (size_t i = 0; i < parts.size(); ++i)
        number |= static_cast<uint32_t>(Text::ToInt32(parts[i])) << (16 - 4 * i);
    return number;
}

} // namespace client
