/*
 * Runs one update of the save root as a chain of coroutines: get the server's list, compare it
 * with what is saved, download what is lacking into a cache, check it there and take it over
 * through StagedSaveRoot. The steps share the class's static members, and both file lists hold
 * pointers into s_dicCacheDataInfo, so they are good only until that list is read anew. A step
 * that can't go on throws UpdateFailure; Run turns that into a result and hands it to
 * FinishUpdate. When the player must agree first, the run ends but keeps its lists for
 * ConfirmDownload.
 */
#include "app/update/update_helper.h"

#include "app/platform/platform_helper.h"
#include "app/update/file_checker.h"
#include "app/update/last_check.h"
#include "app/update/staged_save_root.h"
#include "config/text/text_helper.h"
#include "config/version_config.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "core/text.h"
#include "engine/scene/background_work.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "files/file_helper.h"
#include "lobby/user_account_data.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <optional>
#include <set>

namespace client {

namespace fs = std::filesystem;

namespace {

using Result = UpdateHelper::UpdateResult;

constexpr int64_t LARGEST_FILE = 256 << 20; // bytes, which it takes of the memory while it comes

// Ends a run.
struct UpdateFailure {
    // Also decides in FinishUpdate whether the cache is deleted or kept for the next run.
    Result result;
    std::string text;
};

std::string CachePath(const std::string& localPath) {
    return FileHelper::Roots().temporaryCachePath + "/ZZZ" + localPath;
}
// The list lies in the cache beside /ResData, not below it, so the sweep in TakeStock leaves it
// alone.
std::string CacheFile(const Md5FileInfo& file) {
    return FileHelper::PathInside(CachePath("/ResData"), file.path);
}

// Of the first launch in this process; a later one keeps it.
const std::string& RemoteRoot() {
    static const std::string s_Root =
        UserAccountData::CurUpdateUrlData ? UserAccountData::CurUpdateUrlData->HotUpdateResUrl : "";
    return s_Root;
}

// Moving takes no room. On another disk only a copy will do.
bool Move(const std::string& file, const std::string& target) {
    std::error_code error;
    FileHelper::CheckTargetPath(target);
    fs::rename(file, target, error);
    return !error || FileHelper::CopyPathFile(file, target, false);
}

bool HasContent(const std::string& path, const Md5FileInfo& file) {
    return fs::is_regular_file(path) &&
           Text::ToLower(FileHelper::GetMD5Hash(path)) == Text::ToLower(file.md5);
}

// Which of the files the cache lacks. All else in it goes.
FileChecker::Files TakeStock(const FileChecker::Files& files) {
    // Kept in normal form, as are the paths found on disk, since the two may be spelled
    // differently and a mismatch would delete a good file.
    std::set<fs::path> fetched;
    FileChecker::Files missing;
    for (const Md5FileInfo* file : files) {
        const std::string path = CacheFile(*file);
        if (HasContent(path, *file))
            fetched.insert(fs::path(path).lexically_normal());
        else
            missing.push_back(file);
    }
    std::error_code ignored; // there may be no cache
    for (const fs::directory_entry& entry : fs::recursive_directory_iterator(CachePath("/ResData"), ignored))
        if (!entry.is_directory() && !fetched.contains(entry.path().lexically_normal()))
            fs::remove(entry.path(), ignored);
    return missing;
}

std::string Tip(int32_t id) {
    return TextHelper::GetLaunchTipByID(id).value_or("");
}

} // namespace

bool UpdateHelper::IsSaveVersionFileExist() {
    return !FileHelper::GetSaveFileLoadPath(LIST_PATH).empty();
}

bool UpdateHelper::IsSavedWhole() {
    Md5FileInfos files;
    if (!XmlHelper::ReadVersionFileToDic(FileHelper::SavePathRoot() + LIST_PATH, files))
        return false;
    LastCheck::Begin();
    for (const auto& [name, file] : files)
        if (!LastCheck::IsWhole(FileHelper::SavePathRoot() + "/" + name, file))
            return false;
    return true;
}

Routine UpdateHelper::StartUpdate() {
    s_Downloader = nullptr;
    s_totalNeedDownloadSize = 0;
    s_curUpdateStep = UpdateStep::NONE;
    s_curUpdateResult = UpdateResult::NONE;
    co_await Run(CheckResVersion());
}

// Needs a StartUpdate that ended with WAIT_CONFIRM_DOWNLOAD: only then does FinishUpdate leave the
// lists that DownloadRemoteRes works through. If a download fails and the server has a new list by
// then, the run may end with the same question again.
Routine UpdateHelper::ConfirmDownload() {
    co_await Run(ByLatestList(DownloadRemoteRes()));
}

Routine UpdateHelper::Run(Routine steps) {
    UpdateResult result = UpdateResult::SUCCESS;
    try {
        co_await steps;
        // Asking ends the steps normally, without an exception, so just the step tells it from
        // success.
        if (s_curUpdateStep == UpdateStep::ASK_IS_DOWNLOAD)
            result = UpdateResult::WAIT_CONFIRM_DOWNLOAD;
    } catch (const UpdateFailure& failure) {
        LogUtil::ErrorLog(failure.text);
        result = failure.result;
    } catch (...) { // the disk's
        LogUtil::ErrorLog("copy cache res data to save path error! {0}", CurrentErrorText());
        result = UpdateResult::COPY_CACHE_RESDATA_TO_SAVE_FAIL;
    }
    FinishUpdate(result);
}

Routine UpdateHelper::CheckResVersion() {
    co_await GetRemoteList();
    co_await ByLatestList(CompareResDataInfoList());
}

// A server that gets its next version meanwhile lacks files of the list, but has another one, too.
Routine UpdateHelper::ByLatestList(Routine steps) {
    // A handler can't co_await, so the failure is kept and dealt with after it.
    std::optional<UpdateFailure> failure;
    try {
        co_await steps;
    } catch (const UpdateFailure& error) {
        if (s_Downloader->IsDiskFailing() || s_Downloader->IsLineFailing())
            throw;
        failure = error;
    }
    if (!failure)
        co_return;
    // Hashed before GetRemoteList writes the new list to the same path. The same hash means that
    // the server has nothing newer, and the first failure stands; otherwise everything is compared
    // afresh, as often as the list changes between two failures.
    const std::string list = FileHelper::GetMD5Hash(CachePath(LIST_PATH));
    co_await GetRemoteList();
    if (FileHelper::GetMD5Hash(CachePath(LIST_PATH)) == list)
        throw *failure;
    co_await ByLatestList(CompareResDataInfoList());
}

Routine UpdateHelper::GetRemoteList() {
    constexpr int64_t LONGEST_LIST = 32 << 20;
    co_await FrameEnd();
    s_curUpdateStep = UpdateStep::GET_FILE_LIST;
    DoShowUpdateProgress(0);
    s_Downloader = DownloadManager::Instance().GetDownloader();
    s_Downloader->AddDownload(RemoteRoot() + LIST_PATH, CachePath(LIST_PATH), LONGEST_LIST);
    co_await Fetch(UpdateResult::GET_REMOTE_RESDATAINFO_FAIL, "download remote res version failed ");
    ReadRemoteList();
}

Routine UpdateHelper::Fetch(UpdateResult failure, const char* what) {
    co_await Downloader::StartDownload(s_Downloader);
    // A failing disk gets its own result, whatever was being fetched, since that one makes
    // FinishUpdate empty the cache.
    if (!s_Downloader->IsDownloadSuccess())
        throw UpdateFailure{s_Downloader->IsDiskFailing() ? UpdateResult::COPY_CACHE_RESDATA_TO_SAVE_FAIL
                                                          : failure,
                            what + s_Downloader->GetFailedErrorInfo()};
}

Routine UpdateHelper::CompareResDataInfoList() {
    // The version check comes first because it can end the run before the saved files are checked
    // or the bulk is downloaded. Nothing to change counts as success.
    co_await RefuseOlderFiles();
    co_await FindChanges();
    if (s_listUpdateFiles.empty())
        co_return;
    co_await FindFetched();
    CheckRoom();
    // With all files already in the cache there is nothing to pay for, so no question is asked,
    // and DownloadRemoteRes goes on to check and store them.
    if (s_listToDownload.empty() || PlatformHelper::IsDeviceWifiReachable()) {
        co_await DownloadRemoteRes();
    } else {
        s_curUpdateStep = UpdateStep::ASK_IS_DOWNLOAD;
        DoShowUpdateProgress(0);
    }
}

// An empty one throws all away: the next launch takes the package's files again.
void UpdateHelper::ReadRemoteList() {
    s_dicCacheDataInfo.Clear();
    if (!XmlHelper::ReadVersionFileToDic(CachePath(LIST_PATH), s_dicCacheDataInfo))
        throw UpdateFailure{UpdateResult::LOAD_CACHE_RESDATAINFO_ERROR, "the list of files can't be read"};
    for (const auto& [path, file] : s_dicCacheDataInfo) {
        // The size is later passed to AddDownload and added to the sum for CheckRoom, so a
        // negative one mustn't pass. A file of exactly 256 << 20 = 268435456 bytes is still
        // accepted.
        if (file.size < 0 || file.size > LARGEST_FILE)
            throw UpdateFailure{UpdateResult::LOAD_CACHE_RESDATAINFO_ERROR,
                                Text::Format("{0} can't have {1} bytes", path, file.size)};
    }
    if (s_dicCacheDataInfo.IsEmpty()) {
        StagedSaveRoot::DeleteSaveRoot();
        throw UpdateFailure{UpdateResult::CHECK_FILES_MD5_FAILED, "the list of files is empty"};
    }
}

// By those of an older version this program would fight unlike everybody there. The version file tells,
// before anything else comes.
Routine UpdateHelper::RefuseOlderFiles() {
    const Md5FileInfo* file = s_dicCacheDataInfo.Find(VersionConfig::c_VersionConfigPath + 1);
    // A saved file equal to the server's brings no other version, so there is nothing to judge. A
    // list without this file is let through.
    if (!file || HasContent(FileHelper::SavePathRoot() + VersionConfig::c_VersionConfigPath, *file))
        co_return;
    // What comes here stays in the cache, where FindFetched finds it, so it isn't downloaded
    // twice.
    if (!HasContent(CacheFile(*file), *file)) {
        s_Downloader = DownloadManager::Instance().GetDownloader();
        s_Downloader->AddDownload(RemoteRoot() + "/" + file->path, CacheFile(*file), file->size);
        co_await Fetch(UpdateResult::DOWNLOAD_REMOTE_RESDATA_FAIL, "download version file failed ");
    }
    const std::string version = FileHelper::GetFileText(CacheFile(*file), false);
    if (VersionConfig::IsForOlderApplication(version))
        throw UpdateFailure{UpdateResult::OLDER_APPLICATION, "the server's files are still of " + version};
}

// Those that the server has otherwise by now, and those that were damaged since they came.
Routine UpdateHelper::FindChanges() {
    Md5FileInfos saved;
    // Without a readable old list all files count as changed.
    if (IsSaveVersionFileExist() &&
        !XmlHelper::ReadVersionFileToDic(FileHelper::SavePathRoot() + LIST_PATH, saved))
        saved.Clear();
    s_listUpdateFiles.clear();
    FileChecker::Files others;
    // With a=1, b=2 saved and a=1, b=3, c=4 on the server, b and c go to the update and a to the
    // others. Those are still checked on disk, as a matching list doesn't show damage.
    for (const auto& [path, file] : s_dicCacheDataInfo) {
        const Md5FileInfo* old = saved.Find(path);
        (old && old->md5 == file.md5 ? others : s_listUpdateFiles).push_back(&file);
    }
    LogUtil::DebugLog("enter check is exist error files in save res");
    s_curUpdateStep = UpdateStep::CHECK_SAVE_RES_IS_OK;
    LastCheck::Begin();
    const FileChecker checker(FileHelper::SavePathRoot(), std::move(others));
    while (!checker.Process().IsDone()) {
        DoShowUpdateProgress(checker.Process().Progress());
        co_await FrameEnd();
    }
    DoShowUpdateProgress(1);
    std::ranges::copy(checker.Damaged(), std::back_inserter(s_listUpdateFiles));
}

// An update that was cut off goes on where it was.
Routine UpdateHelper::FindFetched() {
    // Hashing big files takes long, so it runs beside the frames; s_listToDownload may be read
    // only after the wait.
    const auto work = BackgroundWork::Start([] { s_listToDownload = TakeStock(s_listUpdateFiles); });
    co_await work;
    s_totalNeedDownloadSize = 0;
    for (const Md5FileInfo* file : s_listToDownload)
        s_totalNeedDownloadSize += file->size;
}

// Before anybody waits for a download in vain.
void UpdateHelper::CheckRoom() {
    const FileRoots& roots = FileHelper::Roots();
    // Downloads arrive below the first folder. Each folder is asked alone for the whole sum, as
    // the two may be on different disks. What the cache holds already isn't counted: it has its
    // room.
    for (const std::string& folder : {roots.temporaryCachePath, roots.persistentDataPath}) {
        s_MissingRoom = StagedSaveRoot::MissingRoom(folder, s_totalNeedDownloadSize, s_listToDownload.size());
        if (s_MissingRoom > 0)
            throw UpdateFailure{UpdateResult::NO_ROOM,
                                Text::Format("{0} lacks {1} bytes", folder, s_MissingRoom)};
    }
}

Routine UpdateHelper::DownloadRemoteRes() {
    co_await FrameEnd();
    LogUtil::DebugLog("enter start download remote res");
    s_curUpdateStep = UpdateStep::DOWNLOAD_RES;
    s_Downloader = DownloadManager::Instance().GetDownloader(
        s_totalNeedDownloadSize, DelegateDownloadProgress::Of<&UpdateHelper::OnDownloadRemoteResProgress>());
    for (const Md5FileInfo* file : s_listToDownload)
        s_Downloader->AddDownload(RemoteRoot() + "/" + file->path, CacheFile(*file), file->size);
    co_await Fetch(UpdateResult::DOWNLOAD_REMOTE_RESDATA_FAIL, "download res file list error info: ");
    // Now serves as the check: it hashes the cache again, and a file with the wrong content is
    // deleted there and listed as still to download. So a later run fetches it afresh.
    co_await FindFetched();
    if (!s_listToDownload.empty())
        throw UpdateFailure{UpdateResult::CHECK_FILES_MD5_FAILED,
                            "the server sent a wrong " + s_listToDownload.front()->path};
    co_await CopyCacheResDataToSavePath();
}

// First beside the old files, and then all at once among them.
Routine UpdateHelper::CopyCacheResDataToSavePath() {
    LogUtil::DebugLog("enter copy cache res data to save path");
    s_curUpdateStep = UpdateStep::COPY_RES;
    DoShowUpdateProgress(0);
    co_await FrameEnd();
    StagedSaveRoot::Begin();
    int32_t shownPercent = 0;
    for (size_t i = 0; i < s_listUpdateFiles.size(); ++i) {
        const Md5FileInfo& file = *s_listUpdateFiles[i];
        // All changed files are moved, those fetched by an earlier run, too. The old ones stay in
        // use until Commit, so an exception here costs the root nothing.
        if (!Move(CacheFile(file), StagedSaveRoot::Path(file.path)))
            throw UpdateFailure{UpdateResult::COPY_CACHE_RESDATA_TO_SAVE_FAIL, "can't store " + file.path};
        // A frame is given up only when the whole percent grows. With 1000 files that is at i =
        // 10, 20 and so on up to 990, thus 99 frames instead of 1000; with 3 files it shows 33 and
        // 66.
        const auto percent = static_cast<int32_t>(i * 100 / s_listUpdateFiles.size());
        if (percent <= shownPercent)
            continue;
        shownPercent = percent;
        DoShowUpdateProgress(static_cast<float>(percent) * 0.01f);
        co_await FrameEnd();
    }
    LogUtil::DebugLog("enter generate save res data");
    s_curUpdateStep = UpdateStep::GEN_SAVE_RESDATAINFO;
    DoShowUpdateProgress(1);
    // Names all files of the server, not just the moved ones, because FindChanges takes it next
    // time for the state of the whole root. It is staged with them, so that list and files change
    // together in Commit.
    if (!XmlHelper::GenerateResFileList(StagedSaveRoot::Path() + LIST_PATH, s_dicCacheDataInfo))
        throw UpdateFailure{UpdateResult::GEN_SAVE_RESDATAINFO_FAIL, "generate save res data fail!"};
    StagedSaveRoot::Commit();
}

void UpdateHelper::FinishUpdate(UpdateResult result) {
    s_curUpdateStep = UpdateStep::FINISH;
    s_curUpdateResult = result;
    s_Downloader = nullptr;
    // The lists and the cache must outlive the question, for ConfirmDownload uses them.
    if (result == UpdateResult::WAIT_CONFIRM_DOWNLOAD)
        return;
    // What has come needn't come again, whatever the server said since. A disk that refuses some gets room.
    if (result == UpdateResult::SUCCESS || result == UpdateResult::COPY_CACHE_RESDATA_TO_SAVE_FAIL ||
        result == UpdateResult::GEN_SAVE_RESDATAINFO_FAIL)
        FileHelper::DeleteFolder(CachePath(""), true);
    FileHelper::DeleteFolder(StagedSaveRoot::Path(), true);
    // The two lists point into s_dicCacheDataInfo and so go before it.
    s_listToDownload.clear();
    s_listUpdateFiles.clear();
    s_dicCacheDataInfo.Clear();
}

void UpdateHelper::DoShowUpdateProgress(float fProgress) {
    constexpr int32_t GETTING_LIST = 0, ASKING = 1, COPYING = 14, CHECKING = 19;
    const auto tell = [&](int32_t tip) {
        CCEventDefine::UI_LaunchProgressUpdate.Dispatch(fProgress, Tip(tip));
    };
    switch (s_curUpdateStep) {
    case UpdateStep::GET_FILE_LIST:
        return tell(GETTING_LIST);
    case UpdateStep::ASK_IS_DOWNLOAD:
        return CCEventDefine::UI_LaunchResUpdateAskIsDownload.Dispatch(
            Text::Format(Tip(ASKING), TextHelper::GetFileSizeStr(s_totalNeedDownloadSize)));
    case UpdateStep::COPY_RES:
    case UpdateStep::GEN_SAVE_RESDATAINFO:
        return tell(COPYING);
    case UpdateStep::CHECK_SAVE_RES_IS_OK:
        return tell(CHECKING);
    // DOWNLOAD_RES tells its progress through OnDownloadRemoteResProgress instead, and other steps
    // show nothing.
    default:
        return;
    }
}

void UpdateHelper::OnDownloadRemoteResProgress(float fProgress, int64_t alreadyDownloadSize, float fSpeed) {
    constexpr int32_t DOWNLOADING = 2;
    CCEventDefine::UI_LaunchProgressUpdate.Dispatch(
        fProgress, Text::Format(Tip(DOWNLOADING), TextHelper::GetFileSizeStr(alreadyDownloadSize),
                                TextHelper::GetFileSizeStr(s_totalNeedDownloadSize),
                                TextHelper::GetDownloadSpeedStr(fSpeed)));
}

} // namespace client
