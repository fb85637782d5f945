#pragma once

#include <string>
#include <vector>

namespace client {

class TableChecker;

// Finds whatever doesn't fit in the plain settings file: one line for each mistake, as in
// "Config/GlobalConfig.ini:12: ...". The tables are those that the settings name rows of.
std::vector<std::string> CheckSettings(const std::string& folder, const TableChecker& tables);

} // namespace client
