#pragma once

#include <atomic>

namespace client {

// Names that only these tests know; names.cpp looks them up in place of the system.
inline constexpr const char* SILENT = "silent.example";       // no name server answers, until it's given up
inline constexpr const char* HALF_DEAD = "half-dead.example"; // 127.0.0.2, 127.0.0.3 and 127.0.0.1

inline std::atomic<bool> s_IsLookingUp{false}, s_IsGivenUp{false}; // the silent one

} // namespace client
