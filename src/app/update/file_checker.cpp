/*
 * Checks a list of files one by one on its own thread, collects those LastCheck doesn't find
 * whole, and reports success if there are none.
 */
#include "app/update/file_checker.h"

#include "app/update/last_check.h"

namespace client {

FileChecker::FileChecker(std::string root, Files files)
    : m_Thread([this, root = std::move(root), files = std::move(files)](const std::stop_token& stop) {
          DoCheckResFiles(root, files, stop);
          m_Process.FinishProcess(m_Damaged.empty());
      }) {}

void FileChecker::DoCheckResFiles(const std::string& root, const Files& files, const std::stop_token& stop) {
    float done = 0;
    for (const Md5FileInfo* file : files) {
        if (stop.stop_requested())
            return;
        if (!LastCheck::IsWhole(root + "/" + file->path, *file))
            m_Damaged.push_back(file);
        // Counted up first, so the last file gives 1; an empty list never divides.
        m_Process.SetProgress(++done / static_cast<float>(files.size()));
    }
}

} // namespace client
