#include "app/update/update_helper.h"

#include "app/platform/platform_helper.h"
#include "app/update/file_checker.h"
#include "app/update/staged_save_root.h"
#include "config/text/text_helper.h"
#include "core/errors.h"
#include "core/log_util.h"
#include "event/async_show_center.h"
#include "event/event_define.h"
#include "files/file_helper.h"
#include "lobby/user_account_data.h"

#include <algorithm>

namespace client {

namespace {

using Result = UpdateHelper::UpdateResult;

constexpr int64_t LARGEST_FILE = 256 << 20; // bytes, which it takes of the memory while it comes

// Ends a run.
struct UpdateFailure {
    Result result;
    std::string text;
};

std::string CachePath(const std::string& localPath) {
    return FileHelper::Roots().temporaryCachePath + "/ZZZ" + localPath;
}
std::string CacheFile(const Md5FileInfo& file) {
    return FileHelper::PathInside(CachePath("/ResData"), file.path);
}

// Of the first launch in this process; a later one keeps it.
const std::string& RemoteRoot() {
    static const std::string s_Root =
        UserAccountData::CurUpdateUrlData ? UserAccountData::CurUpdateUrlData->HotUpdateResUrl : "";
    return s_Root;
}

std::string Tip(int32_t id) {
    return TextHelper::GetLaunchTipByID(id).value_or("");
}

} // namespace

bool UpdateHelper::IsSaveVersionFileExist() {
    return !FileHelper::GetSaveFileLoadPath(LIST_PATH).empty();
}

Routine UpdateHelper::StartUpdate() {
    s_Downloader = nullptr;
    s_totalNeedDownloadSize = 0;
    s_curUpdateStep = UpdateStep::NONE;
    s_curUpdateResult = UpdateResult::NONE;
    co_await Run(CheckResVersion());
}

Routine UpdateHelper::ConfirmDownload() {
    co_await Run(DownloadRemoteRes());
}

Routine UpdateHelper::Run(Routine steps) {
    UpdateResult result = UpdateResult::SUCCESS;
    try {
        co_await steps;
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
    constexpr int64_t LONGEST_LIST = 32 << 20;
    co_await FrameEnd();
    FileHelper::DeleteFolder(CachePath(""), true);
    s_curUpdateStep = UpdateStep::GET_FILE_LIST;
    DoShowUpdateProgress(0);
    s_Downloader = DownloadManager::Instance().GetDownloader();
    s_Downloader->AddDownload(RemoteRoot() + LIST_PATH, CachePath(LIST_PATH), LONGEST_LIST);
    co_await Downloader::StartDownload(s_Downloader);
    if (!s_Downloader->IsDownloadSuccess())
        throw UpdateFailure{UpdateResult::GET_REMOTE_RESDATAINFO_FAIL,
                            "download remote res version failed " + s_Downloader->GetFailedErrorInfo()};
    if (!CompareResDataInfoList())
        co_return;
    if (s_listUpdateFiles.empty())
        co_await CheckIsExistErrorFiles(FileHelper::SavePathRoot());
    else
        co_await DownloadRemoteRes();
}

bool UpdateHelper::CompareResDataInfoList() {
    s_dicCacheDataInfo.Clear();
    if (!XmlHelper::ReadVersionFileToDic(CachePath(LIST_PATH), s_dicCacheDataInfo))
        throw UpdateFailure{UpdateResult::LOAD_CACHE_RESDATAINFO_ERROR, "the list of files can't be read"};
    for (const auto& [path, file] : s_dicCacheDataInfo) {
        if (file.size < 0 || file.size > LARGEST_FILE)
            throw UpdateFailure{UpdateResult::LOAD_CACHE_RESDATAINFO_ERROR,
                                Text::Format("{0} can't have {1} bytes", path, file.size)};
    }
    Md5FileInfos saved;
    if (IsSaveVersionFileExist() &&
        !XmlHelper::ReadVersionFileToDic(FileHelper::SavePathRoot() + LIST_PATH, saved))
        saved.Clear();
    FindChanges(saved);
    if (s_listUpdateFiles.empty() || PlatformHelper::IsDeviceWifiReachable())
        return true;
    s_curUpdateStep = UpdateStep::ASK_IS_DOWNLOAD;
    DoShowUpdateProgress(0);
    return false;
}

void UpdateHelper::FindChanges(const Md5FileInfos& saved) {
    s_listUpdateFiles.clear();
    s_totalNeedDownloadSize = 0;
    for (const auto& [path, file] : s_dicCacheDataInfo) {
        const Md5FileInfo* old = saved.Find(path);
        if (old && old->md5 == file.md5)
            continue;
        s_listUpdateFiles.push_back(&file);
        s_totalNeedDownloadSize += file.size;
    }
}

Routine UpdateHelper::DownloadRemoteRes() {
    co_await FrameEnd();
    LogUtil::DebugLog("enter start download remote res");
    s_curUpdateStep = UpdateStep::DOWNLOAD_RES;
    s_Downloader = DownloadManager::Instance().GetDownloader(
        s_totalNeedDownloadSize, DelegateDownloadProgress::Of<&UpdateHelper::OnDownloadRemoteResProgress>());
    for (const Md5FileInfo* file : s_listUpdateFiles)
        s_Downloader->AddDownload(RemoteRoot() + "/" + file->path, CacheFile(*file), file->size);
    co_await Downloader::StartDownload(s_Downloader);
    if (!s_Downloader->IsDownloadSuccess())
        throw UpdateFailure{UpdateResult::DOWNLOAD_REMOTE_RESDATA_FAIL,
                            "download res file list error info: " + s_Downloader->GetFailedErrorInfo()};
    co_await CopyCacheResDataToSavePath();
}

// What came is checked before it stands beside the old files, and all of them once more before they count.
Routine UpdateHelper::CopyCacheResDataToSavePath() {
    LogUtil::DebugLog("enter copy cache res data to save path");
    s_curUpdateStep = UpdateStep::COPY_RES;
    DoShowUpdateProgress(0);
    co_await FrameEnd();
    StagedSaveRoot::Begin(true);
    int32_t shownPercent = 0;
    for (size_t i = 0; i < s_listUpdateFiles.size(); ++i) {
        const Md5FileInfo& file = *s_listUpdateFiles[i];
        if (!FileChecker::IsWhole(CacheFile(file), file))
            throw UpdateFailure{UpdateResult::CHECK_FILES_MD5_FAILED, "the server sent a wrong " + file.path};
        if (!FileHelper::CopyPathFile(CacheFile(file), StagedSaveRoot::Path(file.path), false))
            throw UpdateFailure{UpdateResult::COPY_CACHE_RESDATA_TO_SAVE_FAIL, "can't copy " + file.path};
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
    if (!XmlHelper::GenerateResFileList(StagedSaveRoot::Path() + LIST_PATH, s_dicCacheDataInfo))
        throw UpdateFailure{UpdateResult::GEN_SAVE_RESDATAINFO_FAIL, "generate save res data fail!"};
    co_await CheckIsExistErrorFiles(StagedSaveRoot::Path());
    StagedSaveRoot::Commit();
}

// A damaged root goes as a whole: the next launch takes the package's files again.
Routine UpdateHelper::CheckIsExistErrorFiles(std::string root) {
    LogUtil::DebugLog("enter check is exist error files in save res");
    s_curUpdateStep = UpdateStep::CHECK_SAVE_RES_IS_OK;
    FileChecker checker(root, s_dicCacheDataInfo);
    while (!checker.Process().IsDone()) {
        DoShowUpdateProgress(checker.Process().Progress());
        co_await FrameEnd();
    }
    if (!checker.Process().IsSuccess()) {
        StagedSaveRoot::DeleteSaveRoot();
        throw UpdateFailure{UpdateResult::CHECK_FILES_MD5_FAILED, "check save res error"};
    }
    DoShowUpdateProgress(1);
}

void UpdateHelper::FinishUpdate(UpdateResult result) {
    s_curUpdateStep = UpdateStep::FINISH;
    s_curUpdateResult = result;
    s_Downloader = nullptr;
    if (result == UpdateResult::WAIT_CONFIRM_DOWNLOAD)
        return;
    FileHelper::DeleteFolder(CachePath(""), true);
    FileHelper::DeleteFolder(StagedSaveRoot::Path(), true);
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
