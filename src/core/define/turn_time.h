#pragma once

#include <cstdint>

namespace client {

// Of battle time that passes in a turn, in milliseconds. Servers and clients must agree on it.
inline constexpr int32_t TURN_TIME = 66;

} // namespace client
