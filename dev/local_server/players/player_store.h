#pragma once

#include "local_server/players/player.h"

#include <memory>
#include <string_view>

namespace client {

// All players, in one file that is replaced as a whole: whenever the server is killed, it finds them as they
// were after the last question that it answered. When the file can't be read, the one before it counts.
class PlayerStore {
public:
    explicit PlayerStore(std::string file); // made with the first player

    // Players stay where they are.
    Player* Find(uint64_t guid);
    Player* FindByAccount(std::string_view account);
    Player* FindByName(std::string_view name);
    Player& Add(Player player); // and gives him his guid
    const std::vector<std::unique_ptr<Player>>& All() const { return m_Players; }

    bool Save(); // what has changed

private:
    bool Read(const std::string& file); // tells what is wrong with it
    template <typename T>
    Player* FindWith(T Player::*member, const auto& value);

    std::string m_File;
    std::string m_Saved; // what the file holds
    std::vector<std::unique_ptr<Player>> m_Players;
};

} // namespace client
