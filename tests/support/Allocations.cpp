#include "support/Allocations.h"

#include <cstdlib>
#include <new>

namespace {
thread_local uint64_t g_count = 0;
}

uint64_t test::CountAllocations() {
    return g_count;
}

void* operator new(size_t size) {
    ++g_count;
    if (void* memory = std::malloc(size ? size : 1))
        return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}
