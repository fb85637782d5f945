#include "app/update/last_check.h"

#include "files/file_helper.h"

#include <filesystem>
#include <fstream>
#include <optional>
#include <utility>

namespace client {

namespace fs = std::filesystem;

namespace {

using Time = fs::file_time_type;

std::optional<Time> s_ReadAt;     // when all files were last read, if that still counts
std::optional<Time> s_ToRemember; // of this launch

std::string Mark() { // whose own time tells it
    return FileHelper::SavePathRoot() + ".checked";
}

} // namespace

void LastCheck::Begin() {
    std::error_code error;
    const Time now = Time::clock::now(), readAt = fs::last_write_time(Mark(), error);
    const bool isRecent = !error && readAt <= now && now - readAt < std::chrono::hours(24);
    const bool isTaken = fs::remove(Mark(), error); // else it would outlast a launch that fails
    s_ReadAt = isRecent && isTaken ? std::optional(readAt) : std::nullopt;
    s_ToRemember = s_ReadAt.value_or(now);
}

bool LastCheck::Covers(const std::string& path, const Md5FileInfo& file) {
    std::error_code error;
    return s_ReadAt && fs::last_write_time(path, error) < *s_ReadAt && !error &&
           static_cast<int64_t>(fs::file_size(path, error)) == file.size;
}

void LastCheck::Keep() {
    const std::optional<Time> readAt = std::exchange(s_ToRemember, std::nullopt);
    if (!readAt)
        return;
    std::error_code error;
    std::ofstream(Mark()).close();
    fs::last_write_time(Mark(), *readAt, error);
    if (error)
        fs::remove(Mark(), error);
}

} // namespace client
