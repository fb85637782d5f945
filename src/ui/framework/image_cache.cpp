#include "ui/framework/image_cache.h"

#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"

#include <algorithm>
#include <filesystem>
#include <map>
#include <vector>

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr const char* ADDRESS = ".url"; // the ending of a file beside the picture

std::string Folder() {
    return FileHelper::Roots().persistentDataPath + "/ImageCache/";
}

// Over 16-bit units, as the files have always been named.
int32_t HashOf(const std::string& url) {
    uint32_t hash = 0;
    for (char16_t unit : Text::ToUtf16(url))
        hash = hash * 31 + unit;
    return static_cast<int32_t>(hash);
}

// A picture, its address and what a client that was killed left of them.
struct Entry {
    fs::file_time_type usedAt = fs::file_time_type::min();
    std::vector<fs::path> files;
};

std::vector<Entry> Entries() {
    std::map<std::string, Entry> entries;
    std::error_code ignored; // others may be tidying up, too
    const auto now = fs::file_time_type::clock::now();
    for (const fs::directory_entry& file : fs::directory_iterator(Folder(), ignored)) {
        const std::string name = file.path().filename();
        Entry& entry = entries[name.substr(0, name.find('.'))];
        entry.files.push_back(file.path());
        const fs::file_time_type changedAt = file.last_write_time(ignored);
        if (changedAt <= now) // a clock that was ahead says nothing
            entry.usedAt = std::max(entry.usedAt, changedAt);
    }
    std::vector<Entry> all;
    for (auto& [name, entry] : entries)
        all.push_back(std::move(entry));
    return all;
}

} // namespace

std::string ImageCache::Path(const std::string& url) {
    return Folder() + std::to_string(HashOf(url));
}

// Addresses that share a file's name are easily made, so the file alone doesn't tell whose face it holds.
std::optional<std::string> ImageCache::Read(const std::string& url) {
    const std::string path = Path(url);
    if (!fs::exists(path) || FileHelper::ReadFileBytes(path + ADDRESS, false) != url)
        return std::nullopt;
    std::error_code ignored; // it only goes earlier
    fs::last_write_time(path, fs::file_time_type::clock::now(), ignored);
    return FileHelper::ReadFileBytes(path, false);
}

void ImageCache::Keep(const std::string& url, const std::string& bytes) {
    const std::string path = Path(url);
    // The address comes last: whatever ends this halfway, no picture stands beside another's.
    if (!FileHelper::WriteFileBytes(path + ADDRESS, "") || !FileHelper::WriteFileBytes(path, bytes) ||
        !FileHelper::WriteFileBytes(path + ADDRESS, url))
        LogUtil::WarningLog("can't keep the picture {0}", path);
    TidyUp();
}

void ImageCache::TidyUp() {
    std::vector<Entry> entries = Entries();
    if (entries.size() <= MOST_KEPT)
        return;
    std::ranges::nth_element(entries, entries.begin() + MOST_KEPT, std::ranges::greater(), &Entry::usedAt);
    std::error_code ignored;
    for (size_t i = MOST_KEPT; i < entries.size(); ++i)
        for (const fs::path& file : entries[i].files)
            fs::remove(file, ignored);
}

} // namespace client
