/*
 * Spares a launch from hashing files that an earlier one found whole, by means of a marker file
 * whose modification time is that launch's start. Begin takes the marker away, IsWhole compares
 * files with its time, and Keep puts a new one down. ReadCovered hashes what was skipped and has
 * to follow Keep, which could otherwise bring back a marker that damage had removed.
 */
#include "app/update/last_check.h"

#include "core/log_util.h"
#include "core/text.h"
#include "engine/scene/background_work.h"
#include "files/file_helper.h"
#include "script/lua_manager.h"

#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace client {

namespace fs = std::filesystem;

namespace {

using Time = fs::file_time_type;
using Files = std::vector<std::pair<std::string, Md5FileInfo>>; // by their paths

std::optional<Time> s_Last; // start whose files were whole, if that still counts
std::optional<Time> s_Now;  // this one, until it is kept
Files s_Covered;

std::string Mark() { // whose own time tells it
    return FileHelper::SavePathRoot() + ".checked";
}

bool IsOnlyShown(const Md5FileInfo& file) {
    const std::string bundles = FileHelper::GetInternalBundleFolder().substr(1) + "/";
    // Files in the bundle folder qualify, except those named after the Lua bundle, which are
    // hashed each time.
    return file.path.starts_with(bundles) && !file.path.starts_with(bundles + LuaConst::luaBundleName + ".");
}

bool Covers(const std::string& path, const Md5FileInfo& file) {
    std::error_code error;
    // A failed last_write_time gives the earliest time there is, which would pass as old, hence
    // the look at error. A failed file_size becomes -1 and matches no real size.
    return s_Last && IsOnlyShown(file) && fs::last_write_time(path, error) < *s_Last && !error &&
           static_cast<int64_t>(fs::file_size(path, error)) == file.size;
}

bool HasItsContent(const std::string& path, const Md5FileInfo& file) {
    std::error_code error;
    if (!fs::is_regular_file(path, error)) {
        LogUtil::ErrorLog("check save res error : file {0} doesn't exist", file.path);
        return false;
    }
    const std::string md5 = FileHelper::GetMD5Hash(path);
    if (Text::ToLower(md5) == Text::ToLower(file.md5))
        return true;
    LogUtil::ErrorLog("check save res error : file {0} real md5({1}) is not equal with md5({2}) in xml", path,
                      md5, file.md5);
    return false;
}

// One by one: others have work for the background, too.
void ReadNext(const std::shared_ptr<Files>& files) {
    if (files->empty())
        return;
    // Each job starts the next, so only one at a time uses the shared list. Damage ends the chain,
    // since without the marker the next start reads everything anyway.
    BackgroundWork::Start([files] {
        const auto [path, file] = std::move(files->back());
        files->pop_back();
        std::error_code ignored;
        if (!HasItsContent(path, file))
            fs::remove(Mark(), ignored);
        else
            ReadNext(files);
    });
}

} // namespace

void LastCheck::Begin() {
    std::error_code error;
    s_Covered.clear();
    // Taken before any file is looked at, so that one changed during this launch is newer than the
    // marker.
    s_Now = Time::clock::now();
    const Time last = fs::last_write_time(Mark(), error);
    // A marker from the future, as after the clock was set back, would make changed files look
    // old.
    const bool isPast = !error && last <= *s_Now;
    const bool isTaken = fs::remove(Mark(), error); // else it would outlast a launch that fails
    s_Last = isPast && isTaken ? std::optional(last) : std::nullopt;
}

bool LastCheck::IsWhole(const std::string& path, const Md5FileInfo& file) {
    if (!Covers(path, file))
        return HasItsContent(path, file);
    s_Covered.emplace_back(path, file);
    return true;
}

void LastCheck::Keep() {
    // Emptied, so that a second Keep without a new Begin does nothing.
    const std::optional<Time> now = std::exchange(s_Now, std::nullopt);
    if (!now)
        return;
    std::error_code error;
    std::ofstream(Mark()).close();
    fs::last_write_time(Mark(), *now, error);
    // A marker that kept its time of writing would also cover files changed during the launch, so
    // it goes.
    if (error)
        fs::remove(Mark(), error);
}

void LastCheck::ReadCovered() {
    ReadNext(std::make_shared<Files>(std::exchange(s_Covered, {})));
}

} // namespace client
