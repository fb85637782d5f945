#pragma once

#include "core/async_process_info.h"

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <system_error>

namespace client {

// Where files live on this device.
struct FileRoots {
    std::string dataPath;           // the application's own folder; its "assets" are only ever read
    std::string persistentDataPath; // the player's data: downloads, preferences, logs
    std::string temporaryCachePath;
    bool isPackageAlone = false; // nothing in the save root serves, or not yet

    // The nearest folder with assets from the program's own upwards, and the player's data and cache folders
    // as the desktop defines them.
    static FileRoots OfThisDevice();
};

// The client's files. A file is named by its local path, such as "/Tables/Rank.txt", and lies in the save
// root (extracted and downloaded files), which wins once it serves, or among the packaged assets. Tables,
// settings and bundles are read in container mode (`bIsEncrypted`): scrambled, and ".txt" and ".ini" as
// ".bytes".
//
// What fails is logged and answers none, empty or false. Any thread may call.
class FileHelper {
public:
    // To be called before other threads use files; without it the device's own roots hold.
    static void SetRoots(FileRoots roots);
    static const FileRoots& Roots();
    // From here on saved files serve before packaged ones. Other threads may use files meanwhile.
    static void LetSavedIn();
    static bool IsPackageAlone();
    static std::string StreamingAssetsPath();
    static std::string SavePathRoot();

    static std::string GetSaveFileLoadPath(const std::string& localPath); // empty without such a file
    // The packaged file's plain path or, without `bIsCanWwwRead`, its name within the package. FileHelper
    // reads both.
    static std::string GetInnerFileLoadPath(const std::string& localPath, bool bIsCanWwwRead);
    static std::string GetFileLoadPath(const std::string& localPath, bool bIsCanWwwRead = true,
                                       bool bIsEncrypted = true);
    static std::string GetInternalBundleFolder() { return "/Android"; }

    static std::optional<std::string> ReadFileBytes(const std::string& filePath, bool bIsEncrypted);
    static std::string GetFileText(const std::string& filePath, bool bIsEncrypted);
    static bool GetFileInt(const std::string& filePath, int32_t& retInt, bool bIsEncrypted);
    static bool DecryptFile(const std::string& filePath, std::string srcBytes, std::string& destBytes);

    static bool WriteFileText(const std::string& filePath, std::string_view msg); // appends a line
    // Replaces the file in one step: whoever reads it meanwhile, or after a crash, finds it old or new.
    static bool WriteFileBytes(const std::string& filePath, std::string fileBytes, bool bIsEncrypted = false);
    // For what can't be had again. It is on the disk before it takes its place, and only its owner may read
    // it. The file before stays beside it, by this ending. Equal bytes aren't written. A failure is logged
    // unless the caller asks for it.
    static bool WriteLasting(const std::string& filePath, std::string_view fileBytes,
                             std::error_code* failure = nullptr);
    static constexpr const char* FORMER = ".old";
    // The same in two steps, for who must make sure of something before the second one. Both throw what
    // fails.
    static void WriteFlushed(const std::string& path, std::string_view fileBytes);
    static void PutInPlace(const std::string& finished, const std::string& filePath);

    // True for every path: reading a file is the only check that means anything.
    static bool CheckIsFileExist(const std::string&, bool) { return true; }
    static bool CheckTargetPath(std::string targetPath); // makes the folders that the file will need
    static void DeleteFolder(const std::string& path, bool deleteDir);
    // Throws filesystem_error for a missing source folder.
    static void CopyPathFolder(const std::string& srcFolderPath, const std::string& destFolderPath,
                               const std::string& srcRootPath, bool bIsEncrypted);
    static bool CopyPathFile(std::string srcFilePath, const std::string& destFilePath, bool bIsEncrypted);

    static std::string GetMD5Hash(const std::string& pathName); // 32 upper-case hexadecimal digits

    // "{root}/{path}" for a path that came from outside. Throws FormatError when it would leave the root.
    static std::string PathInside(const std::string& root, std::string_view path);

    // Finishes `asyncPI` only when the copy fails: after a good one the caller has more to do.
    static void ExtractSingleFile(const std::string& srcFilePath, const std::string& outputPath,
                                  const AsyncProcessInfoPtr& asyncPI);
    // Assembles the files that a packed index lists, on a thread of its own.
    static void ExtractPackedFile(const std::string& srcFileInfoPath, const std::string& outputPath,
                                  const AsyncProcessInfoPtr& asyncPI);

    // Calls a step at once and then again and again, frame by frame, until it answers false, and lets it wait
    // as long as the frame has time. Without a runner the step is called to its end at once.
    using Step = std::function<bool(std::chrono::nanoseconds mayWait)>;
    using StepRunner = std::function<void(Step step)>;
    static void SetStepRunner(StepRunner runner);
};

} // namespace client
