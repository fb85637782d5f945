#pragma once

#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>

namespace client {

// The project's data/, where people write, from wherever below the project the program was started.
inline std::filesystem::path SourceData() {
    std::filesystem::path folder = std::filesystem::current_path();
    while (!std::filesystem::exists(folder / "data/Lua") && folder.has_relative_path())
        folder = folder.parent_path();
    return folder / "data";
}

inline std::string ReadFile(const std::filesystem::path& path) {
    std::stringstream bytes;
    bytes << std::ifstream(path, std::ios::binary).rdbuf();
    return bytes.str();
}

} // namespace client
