#include "app/update/staged_save_root.h"

#include "files/file_helper.h"
#include "files/file_lock.h"

#include <fcntl.h>
#include <filesystem>
#include <optional>
#include <system_error>
#include <unistd.h>
#include <utility>

namespace client {

namespace fs = std::filesystem;

namespace {

std::string Former() {
    return FileHelper::SavePathRoot() + ".old";
}

std::string Gone() {
    return FileHelper::SavePathRoot() + ".gone";
}

// Files are only ever replaced, never changed in place, so both roots can share them. Not every phone lets
// them.
void Link(const fs::path& from, const fs::path& to) {
    std::error_code error;
    fs::create_hard_link(from, to, error);
    if (error)
        fs::copy_file(from, to);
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
    return Lock().TryOwn();
}
bool StagedSaveRoot::Share() {
    return Lock().TryShare();
}

void StagedSaveRoot::Recover() {
    const std::string root = FileHelper::SavePathRoot();
    const bool isCutOff = fs::exists(Former()) || fs::exists(Gone()) || fs::exists(Path());
    if (!isCutOff)
        return;
    FileLock lock(root + ".lock");
    if (!lock.TryOwn()) // another client is at it
        return;
    if (!fs::exists(root) && fs::exists(Former()))
        fs::rename(Former(), root);
    fs::remove_all(Former());
    fs::remove_all(Gone());
    Discard();
}

std::string StagedSaveRoot::Path() {
    return FileHelper::SavePathRoot() + ".new";
}

std::string StagedSaveRoot::Path(const std::string& localPath) {
    return FileHelper::PathInside(Path(), localPath);
}

void StagedSaveRoot::Begin(bool isCopy) {
    Discard();
    fs::create_directories(Path());
    const fs::path root = FileHelper::SavePathRoot();
    if (!isCopy || !fs::exists(root))
        return;
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(root)) {
        const fs::path target = Path() / entry.path().lexically_relative(root);
        if (entry.is_directory())
            fs::create_directories(target);
        else if (entry.is_regular_file())
            Link(entry.path(), target);
    }
}

void StagedSaveRoot::Commit() {
    const std::string root = FileHelper::SavePathRoot();
    Flush(Path());
    fs::remove_all(Former());
    if (fs::exists(root))
        fs::rename(root, Former());
    fs::rename(Path(), root);
    fs::remove_all(Former());
}

void StagedSaveRoot::Discard() {
    fs::remove_all(Path());
}

// First out of everybody's sight, since half a root would be worse than none.
void StagedSaveRoot::DeleteSaveRoot() {
    fs::remove_all(Gone());
    if (fs::exists(FileHelper::SavePathRoot()))
        fs::rename(FileHelper::SavePathRoot(), Gone());
    fs::remove_all(Gone());
}

} // namespace client
