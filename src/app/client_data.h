#pragma once

#include <string>

namespace client {

// The data that belongs to the client: where it lies, and how programs without a launch screen read it.
namespace ClientData {

// For what is downloaded and kept; empty for the usual place. Until they are let in, saved files serve
// nobody: they may be damaged, or for another program.
void SetRoots(const std::string& dataDir);
// Once they are up to date and nobody changes them. False when only a newer program can read them.
bool LetSavedIn();
void PrepareScripts(); // before the first one is loaded
void Load();           // settings, tables and scripts

} // namespace ClientData

} // namespace client
