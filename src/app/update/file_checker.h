#pragma once

#include "core/async_process_info.h"
#include "engine/assets/xml_helper.h"

#include <thread>

namespace client {

// Looks on a thread of its own whether a folder has all files of a list. Of most bundles it only asks that
// they are there; scripts, tables and all else must be what the list says.
class FileChecker {
public:
    // The list must stay as it is meanwhile. An empty one fails.
    FileChecker(std::string root, const Md5FileInfos& files);

    const AsyncProcessInfo& Process() const { return m_Process; }

    static bool IsWhole(const std::string& path, const Md5FileInfo& file);
    static bool CheckNeedComputeHash(const std::string& filePath);

private:
    bool DoCheckResFiles(const std::string& root, const Md5FileInfos& files, const std::stop_token& stop);

    AsyncProcessInfo m_Process;
    std::jthread m_Thread; // last, since it uses the other
};

} // namespace client
