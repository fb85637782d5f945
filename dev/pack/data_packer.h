#pragma once

#include "engine/assets/xml_helper.h"
#include "files/asset_bundle_file.h"
#include "pack/source.h"

#include <map>
#include <set>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// Turns data/, where people write, into the packaged assets, which the client reads. docs/architecture.md
// says what becomes of each folder.
class DataPacker {
public:
    // Brings the output folder up to date: writes what changed and removes what has no source any more.
    // Throws std::runtime_error naming the file that can't be packed.
    void Pack(const std::string& dataFolder, const std::string& outputFolder);

    int WrittenCount() const { return m_WrittenCount; }

private:
    void ClaimOutput();
    void ReadSources(const std::string& dataFolder);
    void PackSource(const Source& source);
    void PackBundles();
    void AddDependencies(const std::string& bundle, std::string_view text);
    void Write(const std::string& path, std::string bytes, bool isContainer);
    void WriteLists();
    void RemoveOthers() const;

    std::string m_OutputFolder;
    std::vector<Source> m_Sources;                               // in the order of their paths
    std::map<std::string, std::vector<const Source*>> m_Bundles; // by the path below the output folder
    std::set<std::string, std::less<>> m_Assets;                 // what others may need
    AssetBundleManifest m_Manifest;
    std::set<std::string> m_Written;
    Md5FileInfos m_Files; // what updates can replace
    int m_WrittenCount = 0;
};

} // namespace client
