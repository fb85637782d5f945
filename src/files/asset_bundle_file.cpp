/*
 * Gives the bundle name for an asset path, packs files into a bundle and finds them in it, and
 * works out which other bundles a bundle needs. Pack and the constructor of AssetBundleFile are
 * the two ends of one format and must change together. AssetBundleManifest holds direct needs
 * only, and GetAllDependencies follows them anew on each call.
 */
#include "files/asset_bundle_file.h"

#include "core/text.h"
#include "files/byte_reader.h"

#include <algorithm>
#include <functional>

namespace client {

namespace {

// Folders whose files all go into one bundle.
struct WholeFolder {
    std::string_view folder, bundle;
};
constexpr WholeFolder WHOLE_FOLDERS[] = {{"Lua/", "lua.bundle"}, {"Shader/", "shader/commonshader.bundle"}};

} // namespace

std::string ToBundleCase(std::string_view name) {
    return Text::ToLower(name);
}

std::string BundleNameOf(std::string_view assetPath) {
    // These come first and are compared with case: "Lua/ui/a.lua" belongs to lua.bundle,
    // "lua/ui/a.lua" doesn't.
    for (const WholeFolder& whole : WHOLE_FOLDERS) {
        if (assetPath.starts_with(whole.folder))
            return std::string(whole.bundle);
    }
    // The slash makes sure that a folder has the extension, not the file itself. The first such
    // folder from the left is the bundle.
    size_t marked = assetPath.find(std::string(BUNDLE_EXTENSION) + "/");
    if (marked != assetPath.npos)
        return ToBundleCase(assetPath.substr(0, marked + BUNDLE_EXTENSION.size()));
    // "UI/Icon.png" and "UI/Icon.mat" both become "ui/icon" and so share a bundle.
    assetPath.remove_suffix(AssetBundleFile::Entry{assetPath, {}}.Ending().size());
    return ToBundleCase(assetPath) + std::string(BUNDLE_EXTENSION);
}

std::string_view AssetBundleFile::Entry::Name() const {
    // Without a slash rfind gives npos, and npos + 1 is 0: the whole path is the file.
    std::string_view file = path.substr(path.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

std::string_view AssetBundleFile::Entry::Ending() const {
    std::string_view file = path.substr(path.rfind('/') + 1);
    // Includes the dot. Without one, min turns npos into the size, as substr would throw beyond
    // it.
    return file.substr(std::min(file.rfind('.'), file.size()));
}

// The paths and sizes of all entries, then their bytes.
std::string AssetBundleFile::Pack(const std::vector<Entry>& entries) {
    std::string bytes;
    AppendInt32(bytes, static_cast<int64_t>(entries.size()));
    for (const Entry& entry : entries) {
        AppendText(bytes, entry.path);
        AppendInt32(bytes, static_cast<int64_t>(entry.bytes.size()));
    }
    for (const Entry& entry : entries)
        bytes += entry.bytes;
    return bytes;
}

AssetBundleFile::AssetBundleFile(std::string bytes) : m_Bytes(std::move(bytes)) {
    // Reads the member, as the parameter has been moved from.
    ByteReader reader(m_Bytes);
    std::vector<int32_t> sizes;
    for (int32_t count = reader.Int32(); count > 0; --count) {
        m_Entries.push_back({reader.Text(), {}});
        sizes.push_back(reader.Int32());
    }
    // The bytes follow the last header without gaps, so they must be taken in the order of the
    // sizes.
    for (size_t i = 0; i < sizes.size(); ++i)
        m_Entries[i].bytes = reader.Take(sizes[i]);
}

// Compares with case; of equal paths the first wins.
const AssetBundleFile::Entry* AssetBundleFile::Find(std::string_view path) const {
    auto found = std::ranges::find(m_Entries, path, &Entry::path);
    return found == m_Entries.end() ? nullptr : &*found;
}

// "BUNDLE<tab>BUNDLE that it needs", one a line.
AssetBundleManifest::AssetBundleManifest(std::string_view text) {
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\n'));
        // The last line may lack its line break, hence the min.
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        size_t tab = line.find('\t');
        if (tab == line.npos)
            throw FormatError("the bundle manifest has a line \"" + std::string(line) + "\"");
        AddDependency(std::string(line.substr(0, tab)), std::string(line.substr(tab + 1)));
    }
}

std::string AssetBundleManifest::ToText() const {
    std::string text;
    for (const auto& [bundle, neededOnes] : m_Needed) {
        for (const std::string& needed : neededOnes)
            text += bundle + "\t" + needed + "\n";
    }
    return text;
}

void AssetBundleManifest::AddDependency(const std::string& bundle, const std::string& needed) {
    std::vector<std::string>& known = m_Needed[bundle];
    // A bundle that needs only itself keeps an empty list, which ToText leaves out.
    if (needed != bundle && std::ranges::find(known, needed) == known.end())
        known.push_back(needed);
}

// Each needed bundle comes after its own needs, unless they form a circle. If A needs B and C, and
// B needs C, A gets C, B. An unknown bundle gets an empty list.
std::vector<std::string> AssetBundleManifest::GetAllDependencies(const std::string& bundle) const {
    std::vector<std::string> all;
    std::vector<std::string> open{bundle}; // on the way down, so that a circle ends
    std::function<void(const std::string&)> visit = [&](const std::string& from) {
        auto found = m_Needed.find(from);
        if (found == m_Needed.end())
            return;
        for (const std::string& needed : found->second) {
            if (std::ranges::find(all, needed) != all.end() || std::ranges::find(open, needed) != open.end())
                continue;
            open.push_back(needed);
            visit(needed);
            open.pop_back();
            all.push_back(needed);
        }
    };
    visit(bundle);
    return all;
}

} // namespace client
