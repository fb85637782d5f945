#include "app/update/staged_save_root.h"

#include "core/log_util.h"
#include "files/file_helper.h"
#include "files/file_lock.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <system_error>
#include <unistd.h>
#include <utility>
#include <vector>

namespace client {

namespace fs = std::filesystem;

namespace {

std::string Next() { // all there, and on its way into the root
    return FileHelper::SavePathRoot() + ".next";
}

std::string Gone() {
    return FileHelper::SavePathRoot() + ".gone";
}

// What is there goes, also when it is a folder and the new one a file.
void Replace(const fs::path& file, const fs::path& target) {
    for (fs::path folder = target.parent_path(); !fs::is_directory(folder); folder = folder.parent_path())
        if (fs::exists(folder))
            fs::remove(folder);
    fs::create_directories(target.parent_path());
    if (fs::is_directory(target))
        fs::remove_all(target);
    fs::rename(file, target);
}

// Can be begun again wherever it was cut off. Moving takes no room, and needs no links, which phones refuse.
void TakeOver() {
    const fs::path root = FileHelper::SavePathRoot(), next = Next();
    if (!fs::exists(root))
        return fs::rename(next, root);
    std::vector<fs::path> files;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(next))
        if (!entry.is_directory())
            files.push_back(entry.path());
    for (const fs::path& file : files)
        Replace(file, root / file.lexically_relative(next));
    fs::remove_all(next);
}

// An older client left the former root.
std::vector<std::string> Leftovers() {
    const std::string root = FileHelper::SavePathRoot();
    return {StagedSaveRoot::Path(), Gone(), root + ".old"};
}

bool IsCutOff() {
    return fs::exists(Next()) ||
           std::ranges::any_of(Leftovers(), [](const std::string& folder) { return fs::exists(folder); });
}

void FinishOrUndo() {
    std::error_code ignored; // it is tried again next time
    try {
        if (fs::exists(Next()))
            TakeOver();
    } catch (const fs::filesystem_error& error) {
        LogUtil::ErrorLog(error.what());
        fs::rename(Next(), StagedSaveRoot::Path(), ignored);
        fs::rename(FileHelper::SavePathRoot(), Gone(), ignored); // half a root would be worse than none
    }
    for (const std::string& folder : Leftovers())
        fs::remove_all(folder, ignored);
}

// A power cut must not leave names whose bytes never reached the disk.
void Flush(const std::string& folder) {
    const int handle = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (handle < 0 || syncfs(handle) != 0)
        throw std::system_error(errno, std::generic_category(), folder);
    close(handle);
}

FileLock& Lock() {
    static std::string s_Root;
    static std::optional<FileLock> s_Lock;
    if (std::exchange(s_Root, FileHelper::SavePathRoot()) != FileHelper::SavePathRoot()) {
        FileHelper::CheckTargetPath(s_Root);
        s_Lock.emplace(s_Root + ".lock");
    }
    return *s_Lock;
}

} // namespace

bool StagedSaveRoot::Hold() {
    if (!Lock().TryOwn())
        return false;
    FinishOrUndo(); // whoever had it may have been killed
    return true;
}
bool StagedSaveRoot::Share() {
    Hold();
    return Lock().TryShare();
}

// To own what others share gives up one's own share.
bool StagedSaveRoot::Join() {
    return Lock().TryShare() && !Hold() && Lock().TryShare();
}

void StagedSaveRoot::Recover() {
    if (!IsCutOff())
        return;
    FileLock lock(FileHelper::SavePathRoot() + ".lock");
    if (lock.TryOwn()) // else another client is at it
        FinishOrUndo();
}

std::string StagedSaveRoot::Path() {
    return FileHelper::SavePathRoot() + ".new";
}

std::string StagedSaveRoot::Path(const std::string& localPath) {
    return FileHelper::PathInside(Path(), localPath);
}

int64_t StagedSaveRoot::MissingRoom(const std::string& folder, int64_t bytes, size_t files) {
    constexpr int64_t BLOCK = 4096; // the last one of each file is partly empty
    std::error_code error;
    const fs::space_info space = fs::space(folder, error);
    if (error) // writing will show it
        return 0;
    return std::max<int64_t>(
        bytes + static_cast<int64_t>(files) * BLOCK - static_cast<int64_t>(space.available), 0);
}

void StagedSaveRoot::Begin() {
    Discard();
    fs::create_directories(Path());
}

void StagedSaveRoot::Commit() {
    Flush(Path());
    fs::rename(Path(), Next());
    TakeOver();
}

void StagedSaveRoot::Discard() {
    fs::remove_all(Path());
}

// First out of everybody's sight, so that nobody finds half of it.
void StagedSaveRoot::DeleteSaveRoot() {
    fs::remove_all(Gone());
    if (fs::exists(FileHelper::SavePathRoot()))
        fs::rename(FileHelper::SavePathRoot(), Gone());
    fs::remove_all(Gone());
}

} // namespace client
