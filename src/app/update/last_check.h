#pragma once

#include "engine/assets/xml_helper.h"

#include <string>

namespace client {

// Reading all saved files at each start to see whether they are whole would take a phone some seconds. So
// what a day's first start has found whole counts as such unless it has another size or has changed since.
// Only a launch that succeeds keeps that: after any other one all files are read again.
class LastCheck {
public:
    static void Begin(); // before files are looked at
    static bool Covers(const std::string& path, const Md5FileInfo& file);
    static void Keep();
};

} // namespace client
