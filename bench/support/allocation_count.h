#pragma once

#include <cstddef>

namespace client {

// Allocations of this program so far.
size_t AllocationCount();

} // namespace client
