/*
 * Replaces the program's global operator new and counts, for each thread apart, the requests that
 * reach it, failed ones too.
 */
#include "support/Allocations.h"

#include <cstdlib>
#include <new>

namespace {
thread_local uint64_t g_count = 0;
}

uint64_t test::CountAllocations() {
    return g_count;
}

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++g_count;
    // malloc(0) may return null, which would pass for a failure.
    return std::malloc(size ? size : 1);
}
void* operator new(size_t size) {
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
