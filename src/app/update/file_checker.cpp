#include "app/update/file_checker.h"

#include "core/log_util.h"
#include "core/text.h"
#include "files/asset_bundle_file.h"
#include "files/file_helper.h"
#include "script/lua_manager.h"

#include <chrono>
#include <filesystem>

namespace client {

FileChecker::FileChecker(std::string root, const Md5FileInfos& files)
    : m_Thread([this, root = std::move(root), &files](const std::stop_token& stop) {
          m_Process.FinishProcess(DoCheckResFiles(root, files, stop));
      }) {}

bool FileChecker::CheckNeedComputeHash(const std::string& filePath) {
    static const std::string s_Scripts = LuaConst::luaBundleName + std::string(BUNDLE_EXTENSION);
    const bool isBundle = filePath.ends_with(BUNDLE_EXTENSION) || filePath.ends_with(".manifest");
    return !isBundle || filePath.find(s_Scripts) != filePath.npos;
}

bool FileChecker::IsWhole(const std::string& path, const Md5FileInfo& file) {
    const std::string md5 = FileHelper::GetMD5Hash(path);
    if (Text::ToLower(md5) == Text::ToLower(file.md5))
        return true;
    LogUtil::ErrorLog("check save res error : file {0} real md5({1}) is not equal with md5({2}) in xml", path,
                      md5, file.md5);
    return false;
}

bool FileChecker::DoCheckResFiles(const std::string& root, const Md5FileInfos& files,
                                  const std::stop_token& stop) {
    constexpr float HASHED = 1, LOOKED_AT = 0.1f;
    const auto weight = [](const std::string& path) {
        return CheckNeedComputeHash(path) ? HASHED : LOOKED_AT;
    };
    float total = 0, done = 0;
    for (const auto& [path, file] : files)
        total += weight(path);
    if (total == 0) {
        LogUtil::ErrorLog("check save res error : totalCount is 0");
        return false;
    }
    for (const auto& [path, file] : files) {
        const std::string place = root + "/" + path;
        std::error_code error;
        if (!std::filesystem::is_regular_file(place, error)) {
            LogUtil::ErrorLog("check save res error : file {0} doesn't exist", path);
            return false;
        }
        if (CheckNeedComputeHash(path) && !IsWhole(place, file))
            return false;
        done += weight(path);
        m_Process.SetProgress(done / total);
        if (stop.stop_requested())
            return false;
    }
    return true;
}

} // namespace client
