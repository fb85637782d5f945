#pragma once

#include <cstdint>

namespace client {

// The rows of the table Sounds that code names; all others are named by other tables and by scripts.
namespace SoundId {

inline constexpr int32_t PRESS = 1;   // of a button
inline constexpr int32_t REFUSED = 3; // what was asked for can't be done

inline constexpr int32_t SHIELD_HIT = 212;
inline constexpr int32_t WARNING = 401; // a foe strikes at the player
inline constexpr int32_t MY_BLOW = 402; // the player has hit
inline constexpr int32_t JOINED = 405;  // his band grows
inline constexpr int32_t FALLEN = 406;  // and becomes smaller
inline constexpr int32_t MIST = 407;    // it bites
inline constexpr int32_t STEPS = 408;   // of his band; goes round
inline constexpr int32_t STRONGER = 414;
inline constexpr int32_t HEAP = 507; // he has opened one
inline constexpr int32_t BATTLE_BEGINS = 701;
inline constexpr int32_t LAST_THREE_MUSIC = 904;

} // namespace SoundId

} // namespace client
