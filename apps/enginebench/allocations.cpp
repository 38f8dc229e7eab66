/*
 * Replaces the global new and delete with malloc and free and keeps running totals for each
 * thread, which freeing never lowers, so callers compare allocated() before and after their work.
 */
#include <cstdlib>
#include <new>

#include "bench.h"

// Every new of the program comes by here and is counted.

static thread_local bench::Allocations t_allocated;

bench::Allocations bench::allocated() {
    return t_allocated;
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++t_allocated.count;
    t_allocated.bytes += static_cast<int64_t>(size);
    // malloc(0) may return null, which would pass for a failure.
    return std::malloc(size ? size : 1);
}

// Leaves the counting to the nothrow form, so that a request is counted once.
void* operator new(size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
