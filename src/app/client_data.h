#pragma once

#include <string>

namespace client {

// The data that belongs to the client: where it lies, and how programs without a launch screen read it.
namespace ClientData {

// For what is downloaded and kept; empty for the usual place. Until they are let in, saved files serve
// nobody: they may be damaged, or for another program.
void SetRoots(const std::string& dataDir);
// Once they are up to date, nobody changes them, and this program can read them. Without a service the
// package's go on serving where the saved ones are for another program.
void LetSavedIn();
void PrepareScripts(); // before the first one is loaded
void Load();           // settings, tables and scripts

} // namespace ClientData

} // namespace client
