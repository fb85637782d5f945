/*
 * Builds a throwaway project folder from texts, runs a Python check on it and returns what the
 * check prints to its error stream, one entry per line.
 */
#pragma once

#include "support/source_data.h"
#include "support/temp_roots.h"

#include <gmock/gmock.h>

namespace client {

// A folder that a check of dev/check takes for the whole project.
class SmallProject : public testing::Test {
protected:
    void Write(const std::string& path, const std::string& text) {
        const std::filesystem::path file = m_Roots.Folder() + "/" + path;
        std::filesystem::create_directories(file.parent_path());
        std::ofstream(file) << text;
    }
    std::vector<std::string> MistakesOf(const std::string& check) {
        const std::string script = SourceData().parent_path() / "dev/check" / check;
        // The shell empties this file on each run, so a second call in a test doesn't see the
        // first one's mistakes.
        const std::string lines = m_Roots.Folder() + "/mistakes";
        const int result =
            std::system(("python3 " + script + " " + m_Roots.Folder() + " 2> " + lines).c_str());
        std::ifstream file(lines);
        std::vector<std::string> mistakes;
        for (std::string line; std::getline(file, line);)
            mistakes.push_back(line);
        // A check must exit with 0 exactly when it prints no mistake.
        EXPECT_EQ(result == 0, mistakes.empty());
        return mistakes;
    }

    TempRoots m_Roots;
};

} // namespace client
