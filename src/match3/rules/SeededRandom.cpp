#include "match3/rules/SeededRandom.h"

#include <algorithm>
#include <cstdlib>
#include <limits>
#include <utility>

namespace game {

// The numbers of a seed above 161803398 rest on differences that wrap around at 32 bits.
static int32_t Subtract(int32_t a, int32_t b) {
    const auto difference = int32_t(uint32_t(a) - uint32_t(b));
    return difference < 0 ? difference + std::numeric_limits<int32_t>::max() : difference;
}

SeededRandom::SeededRandom(int32_t seed) {
    int32_t previous = 161803398 - (seed == std::numeric_limits<int32_t>::min() ? kMax : std::abs(seed));
    m_numbers[kCount - 1] = previous;
    int32_t next = 1;
    for (int i = 1; i < kCount; ++i) {
        m_numbers[21 * i % kCount - 1] = next;
        next = Subtract(std::exchange(previous, next), next);
    }
    for (int round = 0; round < 4; ++round)
        for (int i = 0; i < kCount; ++i)
            m_numbers[i] = Subtract(m_numbers[i], m_numbers[(i + 31) % kCount]);
}

// Each from the old one in its place and the one 21 places further on, in a circle: the last ones meet new ones there.
void SeededRandom::MakeNumbers() {
    for (int i = 0; i < 34; ++i)
        m_numbers[i] = std::min(Subtract(m_numbers[i], m_numbers[i + 21]), kMax - 1);
    for (int i = 34; i < kCount; ++i)
        m_numbers[i] = std::min(Subtract(m_numbers[i], m_numbers[i - 34]), kMax - 1);
    m_next = 0;
}

} // namespace game
