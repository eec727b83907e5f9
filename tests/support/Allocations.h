// How often the test's own thread asks for memory.
#pragma once
#include <cstdint>

namespace test {

// Since the thread began. Whoever calls this links an operator new that counts.
uint64_t CountAllocations();

} // namespace test
