#pragma once

#include <string>

namespace client {

// The form in which tables, settings and asset bundles lie on disk: a few header texts, then the scrambled
// content. All integers are 32-bit little-endian.
class DataContainer {
public:
    static std::string Pack(std::string content);
    // Replaces the container by its content. False, and the bytes stay, when they are no container of ours;
    // throws FormatError when the header leads outside the file.
    static bool Unpack(std::string& bytes);
};

} // namespace client
