#include "match3/rules/SeededRandom.h"

#include <limits>

namespace game {

SeededRandom::SeededRandom(int32_t seed) : m_table{} {
    // The sequence of a seed above 161803398 rests on differences that wrap around at 32 bits.
    const auto subtract = [](int32_t a, int32_t b) {
        const auto difference = int32_t(uint32_t(a) - uint32_t(b));
        return difference < 0 ? difference + kMax : difference;
    };
    const int32_t size = seed == std::numeric_limits<int32_t>::min() ? kMax : seed < 0 ? -seed : seed;
    int32_t previous = 161803398 - size;
    m_table[55] = previous;
    int32_t next = 1;
    for (int i = 1; i < 55; ++i) {
        m_table[21 * i % 55] = next;
        const int32_t difference = subtract(previous, next);
        previous = next;
        next = difference;
    }
    for (int round = 0; round < 4; ++round)
        for (int i = 1; i < 56; ++i)
            m_table[i] = subtract(m_table[i], m_table[1 + (i + 30) % 55]);
}

} // namespace game
