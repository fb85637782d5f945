#include "app/update/file_checker.h"

#include "app/update/last_check.h"
#include "core/log_util.h"
#include "core/text.h"
#include "files/file_helper.h"

#include <filesystem>

namespace client {

FileChecker::FileChecker(std::string root, Files files)
    : m_Thread([this, root = std::move(root), files = std::move(files)](const std::stop_token& stop) {
          DoCheckResFiles(root, files, stop);
          m_Process.FinishProcess(m_Damaged.empty());
      }) {}

bool FileChecker::IsWhole(const std::string& path, const Md5FileInfo& file) {
    std::error_code error;
    if (!std::filesystem::is_regular_file(path, error)) {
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

void FileChecker::DoCheckResFiles(const std::string& root, const Files& files, const std::stop_token& stop) {
    float done = 0;
    for (const Md5FileInfo* file : files) {
        if (stop.stop_requested())
            return;
        const std::string path = root + "/" + file->path;
        if (!LastCheck::Covers(path, *file) && !IsWhole(path, *file))
            m_Damaged.push_back(file);
        m_Process.SetProgress(++done / static_cast<float>(files.size()));
    }
}

} // namespace client
