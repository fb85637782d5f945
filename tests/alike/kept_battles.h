#pragma once

#include "core/md5_crypto_service_provider.h"
#include "support/source_data.h"

#include <algorithm>
#include <array>
#include <cstdio>
#include <sstream>
#include <string>

namespace client {

inline std::string SumOf(const std::string& text) {
    constexpr size_t DIGITS = 8;
    MD5CryptoServiceProvider md5;
    md5.Add(text.data(), text.size());
    return md5.CaculateMD5Value().ToString().substr(0, DIGITS);
}

// battles.golden: what battles are made of and how they went, in sections. Its first line names the version
// whose clients fight them so, with a sum of all that follows. So no version has two kinds of battles: of two
// branches that raised it alike, the second to be merged has a conflict in that line.
class KeptBattles {
public:
    KeptBattles(std::string file, std::string version) // battles.golden and VersionConfig.vc
        : m_File(std::move(file)), m_Version(std::move(version)) {}

    static KeptBattles Read() { return {ReadFile(FilePath()), ReadFile(VersionPath())}; }
    bool Write() const {
        return (std::ofstream(FilePath()) << m_File) && (std::ofstream(VersionPath()) << m_Version);
    }

    const std::string& File() const { return m_File; }
    const std::string& VersionText() const { return m_Version; }
    std::string Section(const std::string& heading) const {
        const size_t start = m_File.find("\n" + heading + "\n");
        const size_t end = m_File.find("\n\n", start + 1);
        return start == m_File.npos
                   ? ""
                   : m_File.substr(start + heading.size() + 2, end - start - heading.size() - 1);
    }
    bool FitVersion() const {
        const size_t end = m_File.find("\n\n");
        return end != m_File.npos &&
               m_File.substr(0, end) == FirstLine(Newest(m_Version), m_File.substr(end + 2));
    }

    // All of them anew. Whatever differs raises the version, and so does what was merged.
    void Keep(const std::string& sections) {
        Version version = Newest(m_Version + "\n" + m_File);
        if (!m_File.substr(0, m_File.find('\n')).ends_with(" with " + SumOf(sections)))
            version = After(version);
        m_File = FirstLine(version, sections) + "\n\n" + sections;
        m_Version = Text(version) + "." + std::to_string(version[3]);
    }

private:
    using Version = std::array<int, 4>;

    static std::filesystem::path FilePath() {
        return SourceData().parent_path() / "tests/alike/battles.golden";
    }
    static std::filesystem::path VersionPath() { return SourceData() / "VersionConfig.vc"; }

    // A merge may have left several.
    static Version Newest(const std::string& text) {
        Version newest{};
        std::istringstream lines(text);
        for (std::string line; std::getline(lines, line);) {
            Version each{};
            const char* start = line.c_str() + (line.starts_with("version ") ? 8 : 0);
            if (std::sscanf(start, "%d.%d.%d.%d", &each[0], &each[1], &each[2], &each[3]) >= 3)
                newest = std::max(newest, each);
        }
        return newest;
    }
    // Servers also get it as a number, with four bits for each of the middle parts. The last part is for
    // updates that leave battles as they are.
    static Version After(const Version& version) {
        const int count = version[0] * 256 + version[1] * 16 + version[2] + 1;
        return {count / 256, count / 16 % 16, count % 16, 0};
    }
    static std::string Text(const Version& version) {
        return std::to_string(version[0]) + "." + std::to_string(version[1]) + "." +
               std::to_string(version[2]);
    }
    static std::string FirstLine(const Version& version, const std::string& sections) {
        return "version " + Text(version) + " with " + SumOf(sections);
    }

    std::string m_File, m_Version;
};

} // namespace client
