#pragma once

#include <cstdlib>
#include <new>

// Counts the allocations of a whole benchmark program, so only one of its files may include this.

inline thread_local size_t allocations = 0;

// The standard `delete` frees what malloc gave.
[[gnu::noinline]] void* operator new(size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
