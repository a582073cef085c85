#pragma once

// Replaces the allocation functions of the program: for one file of a bench only.

#include <cstdlib>

/// Only of the thread that draws: the driver has threads of its own.
static thread_local size_t allocations = 0;

[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept {
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
