#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>

namespace client {

// Another server has the players now, and what this one remembers is old.
struct PlayersTaken : std::runtime_error {
    using runtime_error::runtime_error;
};

// The file of players, and whose it is. Two servers at once would lose some of them. So one claims it, and
// whoever comes later learns where that one is, and keeps it going for as long as this object lives. All of
// that are locks on a file beside the players', which end with their processes, however those end.
//
// The players may lie on a drive that several computers share. There one may be switched off without a word,
// and its locks stay, so a server also shows time and again that it lives. Where the drive has no locks, a
// file of this computer has them. Who only slept finds another one's mark, and can't write any more.
class PlayersFile {
public:
    // By any of its names. Waits until another server has told its port.
    explicit PlayersFile(const std::string& name);
    ~PlayersFile();
    PlayersFile(const PlayersFile&) = delete;

    const std::string& Path() const { return m_Path; } // behind all links
    bool IsMine() const { return m_OthersPort == 0; }
    int32_t OthersPort() const { return m_OthersPort; }
    const std::string& OthersVersion() const { return m_OthersVersion; }   // empty for one that tells none
    const std::string& OthersComputer() const { return m_OthersComputer; } // empty for this one

    // For whose it is. All of them ask the drive, which may rest: battles don't wait for them.
    void TellPort(int32_t port, const std::string& version);
    bool IsNeeded(); // by others, too; once it isn't, nobody comes any more
    // Seconds without a sign of life, after which other computers take a server for dead.
    static constexpr int32_t LIFE_LASTS = 60;
    // Both are false while the drive doesn't answer, and throw PlayersTaken once another server has the file.
    bool ShowLife();
    bool Write(std::string_view text, int64_t time); // as a whole, and as if at that time

private:
    // Bytes of the file: who has locked them is the server, uses it, or has told its port.
    enum Part : int64_t { SERVER, USERS, PORT };
    bool Lock(Part part, bool isShared = false);
    bool IsLocked(Part part) const; // by others
    bool Claim();
    bool JoinOther();
    void ReadOther(int file);
    bool IsOtherDead() const;
    void Reopen();
    void TakeOver() const;
    void Tell(int file, int32_t port, const std::string& version) const;
    bool HasMyMark(const std::string& note) const;

    std::string m_Path, m_NotePath;
    std::string m_Mark; // of this object
    int m_Note = -1;    // beside the players, for all computers
    int m_Locks = -1;   // the same file, or one of this computer
    int32_t m_OthersPort = 0;
    std::string m_OthersVersion, m_OthersComputer;
};

} // namespace client
