#pragma once

#include <cstdint>
#include <string>

namespace client {

// Two servers at once on one file of players would lose some of them. So one claims it, and whoever comes
// later learns where that one is, and keeps it going for as long as this object lives. All of that are locks
// on a file beside the players', which end with their processes, however those end.
class PlayersClaim {
public:
    explicit PlayersClaim(const std::string& playersFile); // waits until another server has told its port
    ~PlayersClaim();
    PlayersClaim(const PlayersClaim&) = delete;

    bool IsMine() const { return m_OthersPort == 0; }
    int32_t OthersPort() const { return m_OthersPort; }
    const std::string& OthersVersion() const { return m_OthersVersion; } // empty for one that tells none

    // For whose claim it is.
    void TellPort(int32_t port, const std::string& version);
    bool IsNeeded(); // by others, too; once it isn't, nobody comes any more

private:
    // Bytes of the file: who has locked them is the server, uses it, or has told its port.
    enum Part : int64_t { SERVER, USERS, PORT };
    bool Lock(Part part, bool isShared = false);
    bool IsLocked(Part part) const; // by others
    bool JoinOther();

    int m_File;
    int32_t m_OthersPort = 0;
    std::string m_OthersVersion;
};

} // namespace client
