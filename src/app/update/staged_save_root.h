#pragma once

#include <string>

namespace client {

// The next save root, put together beside the present one and put in its place as a whole. Whenever the
// client ends in between, its next start finds either the old files or the new ones.
//
// Several clients may share a root, which then stays as it is.
class StagedSaveRoot {
public:
    static bool Hold();  // alone, to change it; false while another client has it
    static bool Share(); // to play from it; false while another client changes it

    // Before anything is read from the save root: finishes or undoes an exchange that was cut off.
    static void Recover();

    static std::string Path();
    static std::string
    Path(const std::string& localPath); // of a file in it; throws when that leads out of it

    // All of these throw when the disk doesn't let them.
    static void Begin(bool isCopy); // of the present one, or empty
    static void Commit();
    static void Discard();
    static void DeleteSaveRoot(); // the package's files serve again
};

} // namespace client
