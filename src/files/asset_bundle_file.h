#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// Every bundle's file name ends with this, and so does a folder of data/ that is packed as one bundle.
inline constexpr std::string_view BUNDLE_EXTENSION = ".bundle";
// Below the packaged assets: what is built into the application and never replaced by updates.
inline constexpr std::string_view BUILT_IN_FOLDER = "/Resources";

// What a bundle holds, as it lies in the data container: whole files under their paths below data/.
class AssetBundleFile {
public:
    struct Entry {
        std::string_view path; // "Model/Hero.prefab"
        std::string_view bytes;

        std::string_view Name() const;   // "Hero"
        std::string_view Ending() const; // ".prefab", or empty
    };

    static std::string Pack(const std::vector<Entry>& entries);

    // Throws FormatError for bytes that Pack didn't make.
    explicit AssetBundleFile(std::string bytes);
    AssetBundleFile(const AssetBundleFile&) = delete;

    const std::vector<Entry>& Entries() const { return m_Entries; }
    const Entry* Find(std::string_view path) const;

private:
    std::string m_Bytes;
    std::vector<Entry> m_Entries;
};

// Which bundle holds an asset, and which others a bundle needs. Bundles go by their paths below the bundle
// folder, such as "ui/prefab/login/loginpanel.bundle".
class AssetBundleManifest {
public:
    AssetBundleManifest() = default;
    explicit AssetBundleManifest(std::string_view text); // throws FormatError
    std::string ToText() const;

    void AddAsset(const std::string& path, const std::string& bundle) { m_BundleOfAsset[path] = bundle; }
    void AddDependency(const std::string& bundle, const std::string& needed);

    // Empty for an asset that no bundle holds.
    const std::string& BundleOf(std::string_view assetPath) const;
    // What its assets name, and what those name in turn: each comes after what it needs itself.
    std::vector<std::string> GetAllDependencies(const std::string& bundle) const;

private:
    std::map<std::string, std::string, std::less<>> m_BundleOfAsset;
    std::map<std::string, std::vector<std::string>> m_Needed;
};

} // namespace client
