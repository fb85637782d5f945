#pragma once

#include <string>

namespace client {

// The data that belongs to the client: where it lies, and how programs without a launch screen read it.
namespace ClientData {

void SetRoots(const std::string& dataDir); // for what is downloaded and kept; empty for the usual place
void PrepareScripts();                     // before the first one is loaded
void Load();                               // settings, tables and scripts

} // namespace ClientData

} // namespace client
