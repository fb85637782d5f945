#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

namespace client {

// The versions of what was installed and of what lies in the save root, as "A.B.C.D": A to C are the
// application's, D the resources'. Read once, and again by Init.
class VersionConfig {
public:
    static constexpr const char* c_VersionConfigPath = "/VersionConfig.vc";

    static void Init();
    static const std::string& GetInnerVersionString();
    static const std::string& GetSaveVersionString(); // empty as long as nothing was saved
    static bool IsSaveVersionFileExist();

    // The first is also true when either can't be read: then the package is taken out anew.
    static bool IsInnerVersionGreaterThanSave(bool bContainsResVersion);
    static bool IsInnerVersionLessThanSave(bool bContainsResVersion);
    static bool IsForOlderApplication(const std::string& version); // than what was installed

    // Of what runs: the saved resources, or those of the package as long as it serves alone.
    static std::string GetGameVersionString(bool bContainsResVersion);
    static uint32_t GetGameVersionNum(bool bContainsResVersion);

    // Throws FormatError for what is no number; 0 for a version of other than three or four parts.
    static uint32_t ConvertVersionToNum(const std::string& strVersion);

private:
    using Numbers = std::array<int32_t, 4>;
    static std::optional<Numbers> ConvertVersionToNumArr(const std::string& strVersion);
    // Below, equal to or above 0; none when either can't be read.
    static std::optional<int32_t> CompareInnerTo(const std::string& version, bool bContainsResVersion);

    static std::string m_StrInnerVersion;
    static std::string m_StrSaveVersion;
};

} // namespace client
