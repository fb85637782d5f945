#pragma once

#include <cstdint>
#include <string>

namespace client {

// Two servers at once on one file of players would lose some of them. So one claims it, and whoever comes
// later learns where that one is, and keeps it going for as long as this object lives. All of that are locks
// on a file beside the players', which end with their processes, however those end.
//
// The players may lie on a drive that several computers share. There one may be switched off without a word,
// and its locks stay, so a server also shows time and again that it lives. Where the drive has no locks, a
// file of this computer has them.
class PlayersClaim {
public:
    explicit PlayersClaim(const std::string& playersFile); // waits until another server has told its port
    ~PlayersClaim();
    PlayersClaim(const PlayersClaim&) = delete;

    bool IsMine() const { return m_OthersPort == 0; }
    int32_t OthersPort() const { return m_OthersPort; }
    const std::string& OthersVersion() const { return m_OthersVersion; }   // empty for one that tells none
    const std::string& OthersComputer() const { return m_OthersComputer; } // empty for this one

    // For whose claim it is.
    void TellPort(int32_t port, const std::string& version);
    bool IsNeeded(); // by others, too; once it isn't, nobody comes any more
    bool ShowLife(); // at any time; false once another computer has taken it for dead

private:
    // Bytes of the file: who has locked them is the server, uses it, or has told its port.
    enum Part : int64_t { SERVER, USERS, PORT };
    bool Lock(Part part, bool isShared = false);
    bool IsLocked(Part part) const; // by others
    bool Claim();
    bool JoinOther();
    bool ReadOther(int file);
    bool IsOtherDead() const;
    void Reopen();

    std::string m_Path;
    int m_Note = -1;  // beside the players, for all computers
    int m_Locks = -1; // the same file, or one of this computer
    int32_t m_OthersPort = 0;
    std::string m_OthersVersion, m_OthersComputer;
    std::string m_Told;
    int64_t m_ShownAt = 0; // milliseconds
};

} // namespace client
