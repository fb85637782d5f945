#pragma once

#include <memory>
#include <string>

namespace client {

class PlayersFile;

// A server lets in its own version only, and two servers can't have one file of players. So while one of
// another version has it, a server goes on with a copy beside it, a branch. Who finds the file free gathers
// them again: each player goes on as he was where he had fought more battles, or else signed in last. Who is
// a friend in one of them stays one.
class PlayerBranches {
public:
    // The file that clients of that version play with: this one, or its branch.
    static std::shared_ptr<PlayersFile> Claim(const std::string& name, const std::string& version);

    static std::string FileFor(const std::string& playersFile, const std::string& version); // no other's name
    // Both for whoever has claimed the first file. One that is there already is gone on with.
    static void Begin(const std::string& branch, const std::string& playersFile);
    static void Gather(const std::shared_ptr<PlayersFile>& file);
};

} // namespace client
