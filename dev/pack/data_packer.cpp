#include "pack/data_packer.h"

#include "files/data_container.h"
#include "files/file_helper.h"
#include "files/security_helper.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace client {

namespace fs = std::filesystem;

namespace {

// A folder whose files all go into one bundle, wherever they lie in it.
struct WholeFolder {
    std::string_view folder, bundle;
};
constexpr WholeFolder WHOLE_FOLDERS[] = {{"Lua/", "lua"}, {"Shader/", "shader/commonshader"}};

std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower)
        c = c >= 'A' && c <= 'Z' ? static_cast<char>(c - 'A' + 'a') : c;
    return lower;
}

// The bundle's path below the bundle folder. Files that differ only in their endings share one.
std::string BundleOf(const std::string& path) {
    for (const WholeFolder& whole : WHOLE_FOLDERS) {
        if (path.starts_with(whole.folder))
            return std::string(whole.bundle) + std::string(BUNDLE_EXTENSION);
    }
    size_t marked = path.find(std::string(BUNDLE_EXTENSION) + "/");
    if (marked != path.npos)
        return Lower(path.substr(0, marked + BUNDLE_EXTENSION.size()));
    return Lower(path.substr(0, path.size() - fs::path(path).extension().string().size())) +
           std::string(BUNDLE_EXTENSION);
}

bool IsPartOfName(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_' ||
           c == '-' || c == '.' || c == '/' || (c & 0x80);
}

} // namespace

void DataPacker::Pack(const std::string& dataFolder, const std::string& outputFolder) {
    m_OutputFolder = outputFolder;
    ReadSources(dataFolder);
    for (const Source& source : m_Sources)
        PackSource(source);
    PackBundles();
    RemoveOthers();
}

void DataPacker::ReadSources(const std::string& dataFolder) {
    for (auto entry = fs::recursive_directory_iterator(dataFolder);
         entry != fs::recursive_directory_iterator(); ++entry) {
        if (entry->path().filename().native().starts_with('.')) {
            if (entry->is_directory())
                entry.disable_recursion_pending();
        } else if (!entry->is_directory()) {
            std::optional<std::string> bytes = FileHelper::ReadFileBytes(entry->path(), false);
            if (!bytes)
                throw std::runtime_error("can't read " + entry->path().string());
            m_Sources.push_back({entry->path().lexically_relative(dataFolder), std::move(*bytes)});
        }
    }
    std::ranges::sort(m_Sources, {}, &Source::path);
}

void DataPacker::PackSource(const Source& source) {
    const std::string& path = source.path;
    if (path.starts_with("Tables/") || path.starts_with("Config/")) {
        Write("/" + SecurityHelper::GetEncryptExtensionPath(path), source.bytes, true);
    } else if (path.find('/') == path.npos) {
        Write("/" + path, source.bytes, false);
    } else if (path.starts_with("Prefab/")) {
        m_Bundles[std::string(BUILT_IN_FOLDER) + "/" + BundleOf(path)].push_back(&source);
    } else {
        std::string bundle = BundleOf(path);
        m_Bundles[FileHelper::GetInternalBundleFolder() + "/" + bundle].push_back(&source);
        m_Manifest.AddAsset(path, bundle);
    }
}

void DataPacker::PackBundles() {
    for (const auto& [bundle, sources] : m_Bundles) {
        std::vector<AssetBundleFile::Entry> entries;
        for (const Source* source : sources) {
            entries.push_back({source->path, source->bytes});
            const std::string& inManifest = m_Manifest.BundleOf(source->path);
            if (!inManifest.empty())
                AddDependencies(inManifest, source->bytes);
        }
        Write(bundle, AssetBundleFile::Pack(entries), true);
    }
    std::string folder = FileHelper::GetInternalBundleFolder();
    std::string manifest = m_Manifest.ToText();
    Write(folder + folder, AssetBundleFile::Pack({{"Manifest.txt", manifest}}), true);
}

// A text needs the assets whose paths stand in it.
void DataPacker::AddDependencies(const std::string& bundle, std::string_view text) {
    constexpr size_t LOOKED_AT = 1024, LONGEST_PATH = 200;
    if (text.substr(0, LOOKED_AT).find('\0') != text.npos)
        return;
    for (size_t slash = text.find('/'); slash != text.npos; slash = text.find('/', slash + 1)) {
        size_t start = slash;
        while (start > 0 && slash - start < LONGEST_PATH && IsPartOfName(text[start - 1]))
            --start;
        // The path ends with its line at the latest; a blank may belong to it.
        std::string_view rest = text.substr(slash, LONGEST_PATH);
        size_t lineEnd = slash + std::min(rest.find('\n'), rest.size());
        for (size_t end = lineEnd; end > slash; --end) {
            if (end < lineEnd && IsPartOfName(text[end]))
                continue;
            const std::string& needed = m_Manifest.BundleOf(text.substr(start, end - start));
            if (!needed.empty()) {
                m_Manifest.AddDependency(bundle, needed);
                slash = end - 1;
                break;
            }
        }
    }
}

void DataPacker::Write(const std::string& path, std::string bytes, bool isContainer) {
    if (!m_Written.insert(path).second)
        throw std::runtime_error("two files of data/ would both become " + path);
    std::string file = m_OutputFolder + path;
    if (isContainer)
        bytes = DataContainer::Pack(std::move(bytes));
    std::error_code isNew;
    if (fs::file_size(file, isNew) == bytes.size() && !isNew &&
        FileHelper::ReadFileBytes(file, false) == bytes)
        return;
    if (!FileHelper::WriteFileBytes(file, std::move(bytes)))
        throw std::runtime_error("can't write " + file);
    ++m_WrittenCount;
}

void DataPacker::RemoveOthers() const {
    std::vector<fs::path> others;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(m_OutputFolder)) {
        if (!entry.is_directory() && !m_Written.contains(entry.path().string().substr(m_OutputFolder.size())))
            others.push_back(entry.path());
    }
    for (const fs::path& other : others)
        fs::remove(other);
}

} // namespace client
