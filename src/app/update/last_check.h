#pragma once

#include "engine/assets/xml_helper.h"

#include <string>

namespace client {

// Reading all saved files at each start to see whether they are whole would take a phone some seconds. So
// what is only shown counts as such unless it has another size or has changed since the last start, and is
// read once the client has started. What battles are computed from is small and always read.
//
// Only a launch that succeeds keeps that: after any other one all files are read again.
class LastCheck {
public:
    static void Begin();                                                   // before files are looked at
    static bool IsWhole(const std::string& path, const Md5FileInfo& file); // reads it unless that is covered
    static void Keep();
    static void ReadCovered(); // in the background; after damage the next start reads all, and mends it
};

} // namespace client
