#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace client {

// Every bundle's file name ends with this, and so does a folder of data/ that is packed as one bundle.
inline constexpr std::string_view BUNDLE_EXTENSION = ".bundle";
// An asset named without an ending is a template.
inline constexpr std::string_view TEMPLATE_ENDING = ".template";

// Assets go by their paths below data/. These lie here below the packaged assets; no update replaces them.
inline constexpr std::string_view BUILT_IN_SOURCES = "Prefab/", BUILT_IN_FOLDER = "/Resources";

// The bundle that holds an asset, by its path below the bundle folder: "UI/Prefab/Login/LoginPanel.template"
// lies in "ui/prefab/login/loginpanel.bundle".
std::string BundleNameOf(std::string_view assetPath);
// Bundles have lower-case names.
std::string ToBundleCase(std::string_view name);

// What a bundle holds, as it lies in the data container: whole files under their paths below data/.
class AssetBundleFile {
public:
    struct Entry {
        std::string_view path; // "Model/Hero.template"
        std::string_view bytes;

        std::string_view Name() const;   // "Hero"
        std::string_view Ending() const; // ".template", or empty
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

// Which other bundles a bundle needs. They go by their paths below the bundle folder.
class AssetBundleManifest {
public:
    static constexpr std::string_view ASSET_PATH = "Manifest"; // in its bundle

    AssetBundleManifest() = default;
    explicit AssetBundleManifest(std::string_view text); // throws FormatError
    std::string ToText() const;

    void AddDependency(const std::string& bundle, const std::string& needed);
    // What its assets name, and what those name in turn: each comes after what it needs itself.
    std::vector<std::string> GetAllDependencies(const std::string& bundle) const;

private:
    std::map<std::string, std::vector<std::string>> m_Needed;
};

} // namespace client
