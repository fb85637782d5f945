#pragma once

#include "files/file_helper.h"

#include <cstdlib>
#include <filesystem>
#include <string>

namespace client {

// Lets a test have file roots of its own, gone with it.
class TempRoots {
public:
    TempRoots() : m_Old(FileHelper::Roots()) {
        std::string pattern = std::filesystem::temp_directory_path() / "client_test_XXXXXX";
        m_Folder = mkdtemp(pattern.data());
        FileHelper::SetRoots({m_Folder + "/app", m_Folder + "/user", m_Folder + "/cache"});
    }
    ~TempRoots() {
        FileHelper::SetRoots(m_Old);
        std::filesystem::remove_all(m_Folder);
    }
    TempRoots(const TempRoots&) = delete;

    const std::string& Folder() const { return m_Folder; }

private:
    FileRoots m_Old;
    std::string m_Folder;
};

} // namespace client
