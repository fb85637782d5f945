/*
 * Reads a folder of sources, lets AssetMaker turn them into client files and writes those that
 * differ from what the output folder holds. Pack's order matters: PackSource sorts the sources
 * into single files and bundles before PackBundles looks for dependencies among the known assets,
 * and Write notes the paths and checksums that WriteLists and RemoveOthers go by. The bundles
 * point into m_Sources, which must not change after AssetMaker is done.
 */
#include "pack/data_packer.h"

#include "core/md5_crypto_service_provider.h"
#include "files/byte_reader.h"
#include "files/data_container.h"
#include "files/file_helper.h"
#include "files/security_helper.h"
#include "navigation/map_source.h"
#include "pack/asset_maker.h"

#include <algorithm>
#include <filesystem>
#include <stdexcept>

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr const char* MARK = "/.packed";

bool IsPartOfName(char c) {
    return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') || c == '_' ||
           c == '-' || c == '.' || c == '/' || (c & 0x80);
}

} // namespace

void DataPacker::Pack(const std::string& dataFolder, const std::string& outputFolder) {
    m_OutputFolder = outputFolder;
    ClaimOutput();
    ReadSources(dataFolder);
    // Beside the output folder and not in it, or RemoveOthers would delete the kept sounds: for
    // "assets" it is "assets_made".
    AssetMaker(outputFolder + "_made").Make(m_Sources);
    for (const Source& source : m_Sources)
        PackSource(source);
    PackBundles();
    WriteLists();
    RemoveOthers();
}

// Whatever has no source is removed, so the folder must be the packer's own from its first run on.
void DataPacker::ClaimOutput() {
    fs::path mark = m_OutputFolder + MARK;
    // A folder that holds something but not the mark is refused before anything is written. An
    // empty or a new one gets the mark, which is noted as written so that RemoveOthers spares it.
    if (fs::exists(m_OutputFolder) && !fs::is_empty(m_OutputFolder) && !fs::exists(mark))
        throw std::runtime_error(m_OutputFolder + " holds other files; pack into an empty folder");
    if (!fs::exists(mark) && !FileHelper::WriteFileBytes(mark, ""))
        throw std::runtime_error("can't write to " + m_OutputFolder);
    m_Written.insert(MARK);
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
            const std::string path = entry->path().lexically_relative(dataFolder);
            // Read line by line: what follows the end of the last one would be one more.
            if (path.starts_with(BUILT_IN_SOURCES) && path.ends_with(".txt") && bytes->ends_with('\n'))
                bytes->pop_back();
            m_Sources.push_back({path, std::move(*bytes)});
        }
    }
    // A folder is walked in no certain order; sorting gives the bundles the same order of entries
    // on each run.
    std::ranges::sort(m_Sources, {}, &Source::path);
}

void DataPacker::PackSource(const Source& source) {
    const std::string& path = source.path;
    if (path.starts_with("Tables/") || path.starts_with("Config/")) {
        Write("/" + SecurityHelper::GetEncryptExtensionPath(path), source.bytes, true);
    } else if (path.starts_with("Map/") && path.ends_with(".map")) {
        // Map/Valley.map becomes /Map/Valley.bytes. Its scenery, if AssetMaker made some, comes as
        // sources of its own and goes into bundles.
        Write("/" + path.substr(0, path.size() - 4) + ".bytes", ReadMapSource(source.bytes, path).ToBytes(),
              true);
    } else if (path.find('/') == path.npos) {
        Write("/" + path, source.bytes, false);
    } else {
        std::string folder = FileHelper::GetInternalBundleFolder();
        // Built-in sources stay out of m_Assets, so nothing is recorded as depending on them and
        // they aren't searched for paths.
        if (path.starts_with(BUILT_IN_SOURCES))
            folder = BUILT_IN_FOLDER;
        else
            m_Assets.insert(path);
        m_Bundles[folder + "/" + BundleNameOf(path)].push_back(&source);
    }
}

void DataPacker::PackBundles() {
    for (const auto& [bundle, sources] : m_Bundles) {
        std::vector<AssetBundleFile::Entry> entries;
        for (const Source* source : sources) {
            entries.push_back({source->path, source->bytes});
            if (m_Assets.contains(source->path))
                AddDependencies(BundleNameOf(source->path), source->bytes);
        }
        Write(bundle, AssetBundleFile::Pack(entries), true);
    }
    std::string folder = FileHelper::GetInternalBundleFolder();
    std::string manifest = m_Manifest.ToText();
    // The manifest is complete once the loop is done. Its bundle has the name of the folder it
    // lies in: for /Data it is /Data/Data.
    Write(folder + folder, AssetBundleFile::Pack({{AssetBundleManifest::ASSET_PATH, manifest}}), true);
}

// A text needs the assets whose paths stand in it.
void DataPacker::AddDependencies(const std::string& bundle, std::string_view text) {
    constexpr size_t LOOKED_AT = 1024, LONGEST_PATH = 200;
    if (text.substr(0, LOOKED_AT).find('\0') != text.npos)
        return;
    // From a slash the start goes back over the characters of a name, then ends are tried from the
    // longest to the shortest. In "Icon/Big Star.png 3" the whole line is no asset, but "Icon/Big
    // Star.png" is. Ends within a name are skipped, so Icon/Star isn't found in Icon/Stars.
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
            std::string path(text.substr(start, end - start));
            // The second test leaves the ending in path, so BundleNameOf gets the name of the
            // asset that was found.
            if (m_Assets.contains(path) || m_Assets.contains(path += TEMPLATE_ENDING)) {
                m_Manifest.AddDependency(bundle, BundleNameOf(path));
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
    // The checksum and size are those of the packed bytes, as they lie on the disk. Built-in files
    // get no entry, so the lists leave them out.
    if (!path.starts_with(BUILT_IN_FOLDER)) {
        MD5CryptoServiceProvider md5;
        md5.Add(bytes.data(), bytes.size());
        const std::string local = fs::path(path).relative_path();
        m_Files.Add(local, {md5.CaculateMD5Value().ToString(), static_cast<int64_t>(bytes.size()), local});
    }
    std::error_code error; // a missing file has no size
    if (fs::file_size(file, error) == bytes.size() && FileHelper::ReadFileBytes(file, false) == bytes)
        return;
    if (!FileHelper::WriteFileBytes(file, std::move(bytes)))
        throw std::runtime_error("can't write " + file);
    ++m_WrittenCount;
}

// What the first start copies out of the package, so that updates can replace it, and the list that they
// compare theirs with. The version file is copied by itself, last.
void DataPacker::WriteLists() {
    // Made before Write adds the list's own entry, since a list can't hold its own checksum.
    const std::string list = XmlHelper::ToText(m_Files), listPath = "VersionData/ResData.info";
    std::string index, files;
    int32_t count = 0;
    const auto add = [&](const std::string& path, size_t size) {
        AppendInt32(files, 0); // unused
        AppendText(files, path);
        AppendInt32(files, 1); // piece
        AppendText(files, path);
        AppendInt32(files, 0);
        AppendInt32(files, static_cast<int32_t>(size));
        ++count;
    };
    for (const auto& [path, file] : m_Files)
        if (path != "VersionConfig.vc")
            add(path, static_cast<size_t>(file.size));
    add(listPath, list.size());
    // The count stands first but is known last, so the entries are gathered apart. Ten files with
    // the version file among them give nine, and the list itself makes ten again.
    AppendInt32(index, count);
    Write("/" + listPath, list, false);
    Write("/EncryptedMap.db", index + files, false);
}

void DataPacker::RemoveOthers() const {
    // Gathered first, as deleting while the folder is walked could upset the iterator. Folders
    // stay, even when they become empty.
    std::vector<fs::path> others;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(m_OutputFolder)) {
        std::string path = "/" + entry.path().lexically_relative(m_OutputFolder).string();
        if (!entry.is_directory() && !m_Written.contains(path))
            others.push_back(entry.path());
    }
    for (const fs::path& other : others)
        fs::remove(other);
}

} // namespace client
