/*
 * Finds, reads, writes, copies and extracts the client's files below the roots that CurrentRoots
 * holds for the whole process. GetFileLoadPath chooses between a saved and a packaged file, and
 * LetSavedIn opens the way to the saved ones. ReadFileBytes reads the chosen file and, in
 * container mode, passes it through DecryptFile; WriteFileBytes is the way back, which copying and
 * single-file extraction use too. Helpers report failures as exceptions, and Guard or a method's
 * own catch turns them into a log line and a plain answer. Packed extraction runs in steps that
 * s_StepRunner calls.
 */
#include "files/file_helper.h"

#include "core/errors.h"
#include "core/log_util.h"
#include "core/md5_crypto_service_provider.h"
#include "files/data_container.h"
#include "files/packed_extraction.h"
#include "files/security_helper.h"

#include <algorithm>
#include <atomic>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <system_error>
#include <vector>

namespace client {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view PACKAGE_MARK = "!assets";

// A relative path in the variable counts as unset, hence the test for the slash. With HOME at
// "/home/player" and no variable, "/.cache" gives "/home/player/.cache/battle-client".
std::string FolderFromEnvironment(const char* variable, const char* belowHome) {
    const char* folder = std::getenv(variable);
    if (folder && *folder == '/')
        return std::string(folder) + "/battle-client";
    const char* home = std::getenv("HOME");
    return std::string(home ? home : ".") + belowHome + "/battle-client";
}

// Never destroyed: a thread may load until the process is gone.
FileRoots& CurrentRoots() {
    static FileRoots* s_Roots = new FileRoots(FileRoots::OfThisDevice());
    return *s_Roots;
}

// Without a frame loop, as in tools, a stepwise work runs to its end at once.
void RunToEnd(const FileHelper::Step& step) {
    // The second is the longest that a step may wait, not a pause between steps.
    while (step(std::chrono::seconds(1))) {
    }
}
FileHelper::StepRunner s_StepRunner = RunToEnd;

[[noreturn]] void ThrowErrno(const std::string& what) {
    throw std::system_error(errno, std::generic_category(), what);
}

// Another process may put a new file in its place at any time, so its size only says where to begin.
std::string ReadWhole(const std::string& path) {
    // The extra byte lets the first read fall short: a file of 10 bytes meets a buffer of 11, the
    // read ends with a count of 10, and no second pass is needed.
    std::string bytes(fs::file_size(path) + 1, '\0'); // throws for a folder
    std::ifstream file(path, std::ios::binary);
    size_t count = 0;
    while (file.read(&bytes[count], static_cast<std::streamsize>(bytes.size() - count))) {
        // A full buffer means that the file has grown. What was read stays, and reading goes on
        // behind it in twice the room.
        count = bytes.size();
        bytes.resize(2 * count);
    }
    // Reaching the end also makes the read fail, so only bad() tells a real error from it.
    if (!file.is_open() || file.bad())
        ThrowErrno("can't read " + path);
    bytes.resize(count + static_cast<size_t>(file.gcount()));
    return bytes;
}

void Write(const std::string& path, std::string_view bytes, std::ios::openmode mode) {
    std::ofstream file(path, std::ios::binary | mode);
    // Flushed here because the destructor would swallow a late failure, such as a full disk.
    if (!file || !file.write(bytes.data(), static_cast<std::streamsize>(bytes.size())).flush())
        ThrowErrno("can't write " + path);
}

// The reader of what lies inside the package: its own names lead to plain files here.
std::string PlainPath(const std::string& path) {
    std::string package = FileHelper::Roots().dataPath;
    package += PACKAGE_MARK;
    // With the data path "/opt/game", "/opt/game!assets/Tables/Rank.bytes" becomes
    // "/opt/game/assets/Tables/Rank.bytes". Other paths pass unchanged.
    return path.starts_with(package) ? FileHelper::StreamingAssetsPath() + path.substr(package.size()) : path;
}

bool IsFile(const std::string& path) {
    std::error_code ignored;
    return fs::is_regular_file(path, ignored);
}

// Runs what may fail, logs the failure and tells how it went.
template <typename F>
bool Guard(F&& work) {
    try {
        work();
        return true;
    } catch (const std::exception& error) {
        LogUtil::ErrorLog(error.what());
        return false;
    }
}

// The files or the folders directly inside one. A link to a folder counts as a file: nothing is followed out.
std::vector<std::string> Entries(const std::string& folder, bool isFolders) {
    // Gathered in full before the caller acts on it, since a directory walk doesn't promise what
    // it shows once entries are removed.
    std::vector<std::string> entries;
    for (const fs::directory_entry& entry : fs::directory_iterator(folder)) {
        if (fs::is_directory(entry.symlink_status()) == isFolders)
            entries.push_back(entry.path());
    }
    return entries;
}

void EmptyFolder(const std::string& folder, bool deleteDir) {
    // Removing a link takes away the link alone; what it points to stays.
    for (const std::string& file : Entries(folder, false))
        fs::remove(file);
    for (const std::string& inner : Entries(folder, true)) {
        if (inner.ends_with(".svn"))
            deleteDir = false;
        else
            EmptyFolder(inner, deleteDir);
    }
    if (deleteDir)
        fs::remove_all(folder);
}

} // namespace

FileRoots FileRoots::OfThisDevice() {
    std::error_code ignored;
    fs::path program = fs::read_symlink("/proc/self/exe", ignored).parent_path();
    fs::path folder = program;
    // A program in "/opt/game/bin" finds "/opt/game" when the assets lie in "/opt/game/assets". At
    // "/" no relative part is left, which ends the climb, and the program's own folder is taken.
    while (folder.has_relative_path() && !fs::is_directory(folder / "assets", ignored))
        folder = folder.parent_path();
    return {(folder.has_relative_path() ? folder : program).string(),
            FolderFromEnvironment("XDG_DATA_HOME", "/.local/share"),
            FolderFromEnvironment("XDG_CACHE_HOME", "/.cache")};
}

void FileHelper::SetRoots(FileRoots roots) {
    CurrentRoots() = std::move(roots);
}
const FileRoots& FileHelper::Roots() {
    return CurrentRoots();
}
void FileHelper::LetSavedIn() {
    // The flag is a plain bool so that FileRoots can still be copied and assigned. It may change
    // while other threads load, so this access and the one in IsPackageAlone must both stay
    // atomic.
    std::atomic_ref(CurrentRoots().isPackageAlone) = false;
}
bool FileHelper::IsPackageAlone() {
    return std::atomic_ref(CurrentRoots().isPackageAlone);
}
std::string FileHelper::StreamingAssetsPath() {
    return Roots().dataPath + "/assets";
}
std::string FileHelper::SavePathRoot() {
    return Roots().persistentDataPath + "/ResData";
}

std::string FileHelper::GetSaveFileLoadPath(const std::string& localPath) {
    std::string path = SavePathRoot() + localPath;
    return IsFile(path) ? path : std::string();
}

std::string FileHelper::GetInnerFileLoadPath(const std::string& localPath, bool bIsCanWwwRead) {
    if (bIsCanWwwRead)
        return StreamingAssetsPath() + localPath;
    return Roots().dataPath + std::string(PACKAGE_MARK) + localPath;
}

std::string FileHelper::GetFileLoadPath(const std::string& localPath, bool bIsCanWwwRead, bool) {
    // The ending is changed before the lookup, so "/Tables/Rank.txt" is sought as
    // "/Tables/Rank.bytes" in the save root and among the packaged assets alike.
    std::string path = SecurityHelper::GetEncryptExtensionPath(localPath);
    std::string saved = IsPackageAlone() ? "" : GetSaveFileLoadPath(path);
    return saved.empty() ? GetInnerFileLoadPath(path, bIsCanWwwRead) : saved;
}

std::optional<std::string> FileHelper::ReadFileBytes(const std::string& filePath, bool bIsEncrypted) {
    std::string path = bIsEncrypted ? SecurityHelper::GetEncryptExtensionPath(filePath) : filePath;
    std::string bytes;
    // A file by exactly this name goes first. Only without one is the path taken as a name within
    // the package, and if that fails too, ReadWhole throws and Guard logs it.
    if (!Guard([&] { bytes = ReadWhole(IsFile(path) ? path : PlainPath(path)); }))
        return std::nullopt;
    // The bytes move into the parameter before the result is assigned, so one string can be both
    // source and target.
    if (bIsEncrypted && !DecryptFile(path, std::move(bytes), bytes))
        return std::nullopt;
    return bytes;
}

std::string FileHelper::GetFileText(const std::string& filePath, bool bIsEncrypted) {
    // A failed read and an empty file look alike here. Callers that must tell them apart need
    // ReadFileBytes.
    return ReadFileBytes(filePath, bIsEncrypted).value_or(std::string());
}

bool FileHelper::GetFileInt(const std::string& filePath, int32_t& retInt, bool bIsEncrypted) {
    try {
        // When the conversion throws, nothing has been assigned yet and retInt keeps its value.
        retInt = Text::ToInt32(GetFileText(filePath, bIsEncrypted));
        return true;
    } catch (const std::runtime_error&) {
        LogUtil::ErrorLog("parse int error path:" + filePath);
        return false;
    }
}

bool FileHelper::DecryptFile(const std::string& filePath, std::string srcBytes, std::string& destBytes) {
    try {
        // Bytes that are no container answer false without a log line, while a broken header is
        // logged below. Either way destBytes isn't assigned.
        if (!DataContainer::Unpack(srcBytes))
            return false;
        destBytes = std::move(srcBytes);
        return true;
    } catch (const FormatError& error) {
        LogUtil::ErrorLog("DecryptFile {0} failed for reason: {1}", filePath, error.what());
        return false;
    }
}

bool FileHelper::WriteFileText(const std::string& filePath, std::string_view msg) {
    // The folders come first, since opening a file for output doesn't make them.
    return CheckTargetPath(filePath) &&
           Guard([&] { Write(filePath, std::string(msg) + "\n", std::ios::app); });
}

bool FileHelper::WriteFileBytes(const std::string& filePath, std::string fileBytes, bool bIsEncrypted) {
    std::string path = bIsEncrypted ? SecurityHelper::GetEncryptExtensionPath(filePath) : filePath;
    // It lies beside the target because a rename works only within one file system.
    std::string unfinished = path + ".tmp";
    bool isWritten =
        CheckTargetPath(path) && Guard([&] {
            Write(unfinished, bIsEncrypted ? DataContainer::Pack(std::move(fileBytes)) : fileBytes,
                  std::ios::trunc);
            fs::rename(unfinished, path);
        });
    std::error_code ignored;
    if (!isWritten)
        fs::remove(unfinished, ignored); // a full disk needs its room
    return isWritten;
}

bool FileHelper::CheckTargetPath(std::string targetPath) {
    std::replace(targetPath.begin(), targetPath.end(), '\\', '/');
    size_t last = targetPath.rfind('/');
    // "a.txt" and "/a.txt" need no new folder, while "/data/ui/a.txt" makes "/data/ui". Folders
    // that exist already are no failure.
    if (last == targetPath.npos || last == 0)
        return true;
    return Guard([&] { fs::create_directories(targetPath.substr(0, last)); });
}

void FileHelper::DeleteFolder(const std::string& path, bool deleteDir) {
    Guard([&] {
        if (fs::is_directory(path))
            EmptyFolder(path, deleteDir);
    });
}

void FileHelper::CopyPathFolder(const std::string& srcFolderPath, const std::string& destFolderPath,
                                const std::string& srcRootPath, bool bIsEncrypted) {
    for (const std::string& file : Entries(srcFolderPath, false)) {
        if (file.ends_with(".meta"))
            continue;
        // The root stays the same through the recursion, so subfolders are kept: below the root
        // "/src", "/src/UI/a.txt" gives "/UI/a.txt". The min keeps substr from throwing when the
        // root is longer than the file's path.
        std::string relative = file.substr(std::min(srcRootPath.size(), file.size()));
        CopyPathFile(file, destFolderPath + SecurityHelper::GetEncryptExtensionPath(relative),
                     bIsEncrypted && !file.ends_with(".vc"));
    }
    for (const std::string& folder : Entries(srcFolderPath, true)) {
        if (!folder.ends_with(".svn"))
            CopyPathFolder(folder, destFolderPath, srcRootPath, bIsEncrypted);
    }
}

bool FileHelper::CopyPathFile(std::string srcFilePath, const std::string& destFilePath, bool bIsEncrypted) {
    std::replace(srcFilePath.begin(), srcFilePath.end(), '\\', '/');
    if (!IsFile(srcFilePath))
        return false;
    // Read as it lies, even when the copy is to be scrambled: WriteFileBytes does the packing.
    std::optional<std::string> bytes = ReadFileBytes(srcFilePath, false);
    return bytes && WriteFileBytes(destFilePath, std::move(*bytes), bIsEncrypted);
}

std::string FileHelper::GetMD5Hash(const std::string& pathName) {
    try {
        std::ifstream file(pathName, std::ios::binary);
        if (!file)
            ThrowErrno("can't open " + pathName);
        return MD5CryptoServiceProvider::ComputeHash(file);
    } catch (const std::exception& error) {
        LogUtil::ErrorLog("read md5 file error :" + pathName + " e: " + error.what());
        // Can't be mistaken for a hash, which has 32 digits.
        return "";
    }
}

std::string FileHelper::PathInside(const std::string& root, std::string_view path) {
    std::string plain(path);
    // Turned before the checks, so that "..\x" shows its ".." as a part of its own.
    std::replace(plain.begin(), plain.end(), '\\', '/');
    bool isInside = !plain.empty() && plain.front() != '/' && plain.find('\0') == plain.npos;
    // Whole parts are compared: "a/../b" is refused, although it would stay inside, and "a..b" is
    // an ordinary name.
    for (const fs::path& part : fs::path(plain))
        isInside = isInside && part != "..";
    if (!isInside)
        throw FormatError("the path \"" + plain + "\" leads out of " + root);
    return root + "/" + plain;
}

void FileHelper::ExtractSingleFile(const std::string& srcFilePath, const std::string& outputPath,
                                   const AsyncProcessInfoPtr& asyncPI) {
    // Copied as it lies, so a container stays a container.
    std::optional<std::string> bytes = ReadFileBytes(srcFilePath, false);
    if (!bytes || !WriteFileBytes(outputPath, std::move(*bytes)))
        asyncPI->FinishProcess(false);
}

void FileHelper::ExtractPackedFile(const std::string& srcFileInfoPath, const std::string& outputPath,
                                   const AsyncProcessInfoPtr& asyncPI) {
    std::optional<std::string> index = ReadFileBytes(srcFileInfoPath, false);
    std::vector<PackFileInfo> packs;
    try {
        // Assigned only when the whole index was read and checked. A failed read, a broken index
        // and one without entries therefore all leave packs empty and end in the same failure
        // below.
        if (index)
            packs = ReadPackedIndex(*index, outputPath);
    } catch (const std::runtime_error& error) {
        LogUtil::ErrorLog("the packed index {0} is broken: {1}", srcFileInfoPath, error.what());
    }
    if (packs.empty()) {
        asyncPI->FinishProcess(false);
        return;
    }
    // Shared because a std::function must be copyable. The step keeps the extraction alive, and
    // when its last copy goes, the destructor stops and joins the worker.
    auto extraction = std::make_shared<PackedExtraction>(packs, asyncPI);
    s_StepRunner([extraction](std::chrono::nanoseconds mayWait) { return extraction->Step(mayWait); });
}

void FileHelper::SetStepRunner(StepRunner runner) {
    // Calling an empty std::function would throw, so an empty runner brings back the default.
    s_StepRunner = runner ? std::move(runner) : RunToEnd;
}

} // namespace client
