#pragma once

#include <string>
#include <vector>

namespace client {

// Finds whatever doesn't fit in the plain settings file: one line for each mistake, as in
// "Config/GlobalConfig.ini:12: ...".
std::vector<std::string> CheckSettings(const std::string& folder);

} // namespace client
