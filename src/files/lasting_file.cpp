// How FileHelper writes what can't be had again, such as the player's account.

#include "core/log_util.h"
#include "files/file_helper.h"

#include <cerrno>
#include <fcntl.h>
#include <filesystem>
#include <system_error>
#include <unistd.h>

namespace client {

namespace fs = std::filesystem;

namespace {

bool WriteAll(int file, std::string_view bytes) {
    while (!bytes.empty()) {
        const ssize_t written = write(file, bytes.data(), bytes.size());
        if (written <= 0)
            return false;
        bytes.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

// Where the disk can, what was renamed in the folder stays so.
void FlushNames(const std::string& folder) {
    const int file = open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (file < 0)
        return;
    fsync(file);
    close(file);
}

// Older clients left it open. What is somebody else's stays as it is.
void CloseToOthers(const std::string& path) {
    std::error_code ignored;
    fs::permissions(path, fs::perms::owner_read | fs::perms::owner_write, ignored);
}

// Unless it is a wreck. Not every phone can.
void KeepFormer(const std::string& path) {
    std::error_code ignored;
    const std::string former = path + FileHelper::FORMER;
    if (!fs::exists(path) || fs::file_size(path) == 0)
        return;
    CloseToOthers(path);
    fs::remove(former, ignored);
    fs::create_hard_link(path, former, ignored);
}

} // namespace

// To the disk, and for nobody else.
void FileHelper::WriteFlushed(const std::string& path, std::string_view fileBytes) {
    fs::remove(path); // which might be open to others
    const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    const bool isWritten = file >= 0 && WriteAll(file, fileBytes) && fsync(file) == 0;
    const std::error_code error(errno, std::generic_category());
    if (file >= 0)
        close(file);
    if (!isWritten)
        throw std::system_error(error, "can't write " + path);
}

void FileHelper::PutInPlace(const std::string& finished, const std::string& filePath) {
    KeepFormer(filePath);
    fs::rename(finished, filePath);
    FlushNames(fs::absolute(filePath).parent_path());
}

bool FileHelper::WriteLasting(const std::string& filePath, std::string_view fileBytes,
                              std::error_code* failure) {
    const std::string unfinished = filePath + ".tmp";
    std::error_code ignored;
    try {
        fs::create_directories(fs::absolute(filePath).parent_path());
        if (fs::exists(filePath) && ReadFileBytes(filePath, false) == fileBytes) {
            CloseToOthers(filePath);
            return true;
        }
        WriteFlushed(unfinished, fileBytes);
        PutInPlace(unfinished, filePath);
        return true;
    } catch (const std::system_error& error) {
        if (failure)
            *failure = error.code();
        else
            LogUtil::ErrorLog(error.what());
        fs::remove(unfinished, ignored); // a full disk needs its room
        return false;
    }
}

} // namespace client
