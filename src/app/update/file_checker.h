#pragma once

#include "core/async_process_info.h"
#include "engine/assets/xml_helper.h"

#include <string>
#include <thread>
#include <vector>

namespace client {

// Looks on a thread of its own which files of a list a folder lacks or has otherwise, as after a power cut.
class FileChecker {
public:
    using Files = std::vector<const Md5FileInfo*>;

    FileChecker(std::string root, Files files); // which must stay meanwhile

    const AsyncProcessInfo& Process() const { return m_Process; } // succeeds when all are whole
    const Files& Damaged() const { return m_Damaged; }            // once that is done

private:
    void DoCheckResFiles(const std::string& root, const Files& files, const std::stop_token& stop);

    AsyncProcessInfo m_Process;
    Files m_Damaged;
    std::jthread m_Thread; // last, since it uses the others
};

} // namespace client
