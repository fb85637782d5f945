#pragma once

#include <cstdint>
#include <string>

namespace client {

// New files for the save root, put together beside it and then taken over all at once. Whenever the client
// ends in between, its next start finds either the old files or the new ones.
//
// Several clients may share a root, which then stays as it is.
class StagedSaveRoot {
public:
    static bool Hold();  // alone, to change it; false while another client has it
    static bool Share(); // to play from it; false while another client changes it
    static bool Join();  // the same where others play from it; false where nobody else is left

    // Before anything is read from the save root: finishes or undoes a change that was cut off.
    static void Recover();

    static std::string Path();
    static std::string
    Path(const std::string& localPath); // of a file in it; throws when that leads out of it

    // How many bytes more must be free on the folder's disk until such files fit there; none when they do.
    static int64_t MissingRoom(const std::string& folder, int64_t bytes, size_t files);

    // All of these throw when the disk doesn't let them.
    static void Begin();
    static void Commit(); // the root's other files stay
    static void Discard();
    static void DeleteSaveRoot(); // the package's files serve again
};

} // namespace client
