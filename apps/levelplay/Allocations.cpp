// Counts what the program asks of the memory, to show that a frame without events asks nothing.

#include "levelplay.h"

#include <cstdlib>
#include <new>

namespace {

int64_t allocations = 0;

} // namespace

int64_t allocationCount() {
    return allocations;
}

void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++allocations;
    return std::malloc(size ? size : 1);
}

void operator delete(void* memory) noexcept {
    std::free(memory);
}

void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
