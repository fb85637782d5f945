#pragma once

#include <string>

namespace client {

// Scrambles what the data container holds. It keeps data files from being read or changed in passing; it is
// no encryption.
class SecurityHelper {
public:
    // Both work in place and are the same operation: twice gives back the bytes.
    static std::string& SimpleEncryptBytes(std::string& orgBytes);
    static std::string& SimpleDecryptBytes(std::string& orgBytes) { return SimpleEncryptBytes(orgBytes); }

    // Tables and settings lie on disk as ".bytes": ".txt" and ".ini" become that, all else stays.
    static std::string GetEncryptExtensionPath(std::string path);
};

} // namespace client
