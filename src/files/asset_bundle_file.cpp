#include "files/asset_bundle_file.h"

#include "files/byte_reader.h"

#include <algorithm>
#include <functional>

namespace client {

std::string_view AssetBundleFile::Entry::Name() const {
    std::string_view file = path.substr(path.rfind('/') + 1);
    return file.substr(0, file.rfind('.'));
}

std::string_view AssetBundleFile::Entry::Ending() const {
    std::string_view file = path.substr(path.rfind('/') + 1);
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
    ByteReader reader(m_Bytes);
    std::vector<int32_t> sizes;
    for (int32_t count = reader.Int32(); count > 0; --count) {
        m_Entries.push_back({reader.Text(), {}});
        sizes.push_back(reader.Int32());
    }
    for (size_t i = 0; i < sizes.size(); ++i)
        m_Entries[i].bytes = reader.Take(sizes[i]);
}

const AssetBundleFile::Entry* AssetBundleFile::Find(std::string_view path) const {
    auto found = std::ranges::find(m_Entries, path, &Entry::path);
    return found == m_Entries.end() ? nullptr : &*found;
}

// "asset PATH<tab>BUNDLE" and "needs BUNDLE<tab>BUNDLE", one a line.
AssetBundleManifest::AssetBundleManifest(std::string_view text) {
    constexpr std::string_view ASSET = "asset ", NEEDS = "needs ";
    while (!text.empty()) {
        std::string_view line = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(line.size() + 1, text.size()));
        size_t tab = line.find('\t');
        if (tab == line.npos || !(line.starts_with(ASSET) || line.starts_with(NEEDS)))
            throw FormatError("the bundle manifest has a line \"" + std::string(line) + "\"");
        std::string first(line.substr(ASSET.size(), tab - ASSET.size())), second(line.substr(tab + 1));
        if (line.starts_with(ASSET))
            AddAsset(first, second);
        else
            AddDependency(first, second);
    }
}

std::string AssetBundleManifest::ToText() const {
    std::string text;
    for (const auto& [path, bundle] : m_BundleOfAsset)
        text += "asset " + path + "\t" + bundle + "\n";
    for (const auto& [bundle, neededOnes] : m_Needed) {
        for (const std::string& needed : neededOnes)
            text += "needs " + bundle + "\t" + needed + "\n";
    }
    return text;
}

void AssetBundleManifest::AddDependency(const std::string& bundle, const std::string& needed) {
    std::vector<std::string>& known = m_Needed[bundle];
    if (needed != bundle && std::ranges::find(known, needed) == known.end())
        known.push_back(needed);
}

const std::string& AssetBundleManifest::BundleOf(std::string_view assetPath) const {
    static const std::string NO_BUNDLE;
    auto found = m_BundleOfAsset.find(assetPath);
    return found == m_BundleOfAsset.end() ? NO_BUNDLE : found->second;
}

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
