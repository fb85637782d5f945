#pragma once

#include "app/update/downloader.h"
#include "engine/assets/xml_helper.h"

#include <string>
#include <vector>

namespace client {

// Brings the save root to the state that the update server's list describes. Files are downloaded beside it
// and checked, and take its place as a whole: whatever goes wrong, the old ones stay. One run at a time, main
// thread only.
class UpdateHelper {
public:
    enum class UpdateStep : int32_t {
        NONE = 0,
        GET_FILE_LIST = 1,
        COMPARE_RES = 2,
        ASK_IS_DOWNLOAD = 3,
        DOWNLOAD_RES = 4,
        COPY_RES = 5,
        GEN_SAVE_RESDATAINFO = 6,
        CHECK_SAVE_RES_IS_OK = 7,
        FINISH = 8
    };
    enum class UpdateResult : int32_t {
        NONE = 0,
        SUCCESS = 1,
        GET_REMOTE_RESDATAINFO_FAIL = 2,
        LOAD_CACHE_RESDATAINFO_ERROR = 3,
        WAIT_CONFIRM_DOWNLOAD = 4,
        DOWNLOAD_REMOTE_RESDATA_UNCOMPLETE = 5,
        DOWNLOAD_REMOTE_RESDATA_FAIL = 6,
        COPY_CACHE_RESDATA_TO_SAVE_FAIL = 7,
        GEN_SAVE_RESDATAINFO_FAIL = 8,
        CHECK_FILES_MD5_FAILED = 9,
        NO_ROOM = 10,          // MissingRoom tells how much
        OLDER_APPLICATION = 11 // is what the server's files are for
    };

    static constexpr const char* LIST_PATH = "/VersionData/ResData.info"; // below each root

    // Each tells its outcome by CurUpdateResult. A download over a paid connection waits for the player's
    // word.
    static Routine StartUpdate();
    static Routine ConfirmDownload();
    static UpdateResult CurUpdateResult() { return s_curUpdateResult; }
    static int64_t MissingRoom() { return s_MissingRoom; } // bytes

    static bool IsSaveVersionFileExist(); // the list of what was saved
    static bool IsSavedWhole();           // by that list

private:
    static Routine Run(Routine steps);
    static Routine CheckResVersion();
    static Routine ByLatestList(Routine steps);
    static Routine CompareResDataInfoList();
    static Routine GetRemoteList();
    static Routine Fetch(UpdateResult failure, const char* what);
    static void ReadRemoteList();
    static Routine RefuseOlderFiles();
    static Routine FindChanges();
    static Routine FindFetched();
    static void CheckRoom();
    static Routine DownloadRemoteRes();
    static Routine CopyCacheResDataToSavePath();
    static void FinishUpdate(UpdateResult result);
    static void DoShowUpdateProgress(float fProgress);
    static void OnDownloadRemoteResProgress(float fProgress, int64_t alreadyDownloadSize, float fSpeed);

    static inline UpdateStep s_curUpdateStep = UpdateStep::NONE;
    static inline UpdateResult s_curUpdateResult = UpdateResult::NONE;
    static inline Md5FileInfos s_dicCacheDataInfo; // the server's list
    static inline std::vector<const Md5FileInfo*> s_listUpdateFiles;
    static inline std::vector<const Md5FileInfo*> s_listToDownload; // those that haven't come yet
    static inline int64_t s_totalNeedDownloadSize = 0;
    static inline int64_t s_MissingRoom = 0;
    static inline std::shared_ptr<Downloader> s_Downloader;
};

} // namespace client
