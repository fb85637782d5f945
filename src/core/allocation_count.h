#pragma once

#include <cstddef>

namespace client {

// Allocations of this program so far. Only programs that call this count them.
size_t AllocationCount();

} // namespace client
