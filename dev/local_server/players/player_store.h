#pragma once

#include "local_server/players/player.h"

#include <chrono>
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
    explicit PlayerStore(std::string file);
    ~PlayerStore();

    // Players stay where they are.
    Player* Find(uint64_t guid);
    Player* FindByAccount(std::string_view account);
    // Or by one that looks the same. His own doesn't count for who chooses a new one.
    Player* FindByName(const std::string& name, const Player* owner = nullptr);
    Player& Add(Player player); // and gives him his guid
    const std::vector<std::unique_ptr<Player>>& All() const { return m_Players; }

    void NoteChange() { m_IsChanged = true; } // of any player
    // Whether all changes are in the file. Else they are on their way there, and whoever asks does other
    // things until then: a disk may be slow, or full.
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
    bool Write(const std::vector<Player>& players);
    template <typename T>
    Player* FindWith(T Player::* member, const auto& value);

    std::string m_File;
    std::string m_Saved; // what the file holds
    int64_t m_LastSaved = 0;
    std::vector<std::unique_ptr<Player>> m_Players;
    bool m_IsChanged = false;    // since the last saving began
    std::future<bool> m_Writing; // which has m_Saved for itself
    std::chrono::steady_clock::time_point m_NextTry;
};

} // namespace client
