#pragma once

#include "local_server/players/player.h"
#include "local_server/players/players_file.h"

#include <future>
#include <memory>
#include <string_view>

namespace client {

struct PlayersText;

// All players, in one file that is replaced as a whole: whenever the server is killed, it finds them as they
// were after the last question that it answered. Who can't be read there is as the file before it has him.
class PlayerStore {
public:
    // The file is made with the first player. Throws when it has something in it that can't be read at all.
    explicit PlayerStore(std::shared_ptr<PlayersFile> file);
    ~PlayerStore();

    // Players stay where they are.
    Player* Find(uint64_t guid);
    Player* FindByAccount(std::string_view account);
    // Or by one that looks the same. His own doesn't count for who chooses a new one.
    Player* FindByName(const std::string& name, const Player* owner = nullptr);
    Player& Add(Player player); // and gives him his guid
    const std::vector<std::unique_ptr<Player>>& All() const { return m_Players; }
    void KeepApart(); // those whose names look the same

    void NoteChange() { ++m_Changes; } // of any player
    // Whether all changes are in the file, and that can't be somebody else's by now. Else the answer is on
    // its way, and whoever asks does other things until then: a disk may be slow, or full. To be asked time
    // and again; throws PlayersTaken.
    bool IsSaved();
    bool Save(); // waits for the disk
    // Before this start, in milliseconds since 1970. 0 for never, or if somebody has signed in later: one of
    // the two was told by a clock that was wrong.
    int64_t LastSaved() const { return m_LastSaved; }

    // Beside the file, and not where another one lies already: somebody may still mend it.
    static std::string PlaceForBroken(const std::string& file);

private:
    void Mend(PlayersText& found);
    std::vector<Player> Copy() const;
    bool Write(const std::vector<Player>& players, int64_t time);
    template <typename T>
    Player* FindWith(T Player::* member, const auto& value);

    // What is known of the file, or will be once the visit to its drive has gone well.
    struct State {
        uint64_t changes = 0;          // of m_Changes: those that it has
        double shownLife = -1'000'000; // when, in seconds
    };

    std::shared_ptr<PlayersFile> m_File;
    std::string m_Text; // what the file holds; the visit has it for itself
    int64_t m_LastSaved = 0;
    std::vector<std::unique_ptr<Player>> m_Players;
    uint64_t m_Changes = 0;
    State m_State, m_Next;
    std::future<bool> m_Visit; // on a thread of its own, and one at a time
    double m_NextTry = 0;
};

} // namespace client
