#pragma once

#include <cstdint>
#include <string>

namespace client {

class PlayerStore;
struct Player;

// What stands against a player's name; the numbers are those of the refusals that clients know.
enum class NameVerdict : int32_t { GOOD = 0, TAKEN = 1, FORBIDDEN = 2, WRONG_LENGTH = 3 };

// Nobody may look like somebody else: "[-]Oak" or "Oak " beside "Oak". Its owner may write it another way.
NameVerdict JudgeName(PlayerStore& players, const std::string& name, const Player* owner = nullptr);
// The same for names that one can't tell apart, such as "René" with an accent of its own.
std::string LookOf(const std::string& name);
std::string SoughtName(const std::string& name); // also without accents, and in any letter case
std::string PlainName(const std::string& name);  // without the blanks that keyboards add

} // namespace client
