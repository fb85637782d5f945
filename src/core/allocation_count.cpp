/*
 * Replaces the global operators new and delete with malloc and free, counting each request on the
 * way, a failed one included.
 */
#include "core/allocation_count.h"

#include <atomic>
#include <cstdlib>
#include <new>

static std::atomic<size_t> s_Allocations = 0;

size_t client::AllocationCount() {
    return s_Allocations;
}

// Both kinds, since both give back through the same operators.
void* operator new(size_t size, const std::nothrow_t&) noexcept {
    // Relaxed is enough: the number orders no other memory between threads.
    s_Allocations.fetch_add(1, std::memory_order_relaxed);
    return std::malloc(size);
}

void* operator new(size_t size) {
    // Counted in there, so not again here.
    if (void* memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
