// Everything that chance decides in a level comes from here, so that a level's seeds and the player's moves repeat it exactly.
#pragma once
#include <cstdint>

namespace game {

// Knuth's subtractive generator. One seed gives the same numbers on every device, for good: levels are made from them.
class SeededRandom {
public:
    explicit SeededRandom(int32_t seed = 0);

    // From 0 to 2147483646.
    int32_t Next() {
        m_first = m_first == 55 ? 1 : m_first + 1;
        m_second = m_second == 55 ? 1 : m_second + 1;
        auto number = int32_t(uint32_t(m_table[m_first]) - uint32_t(m_table[m_second]));
        if (number == kMax)
            --number;
        if (number < 0)
            number += kMax;
        return m_table[m_first] = number;
    }
    // From 0 up to, not including, 1.
    double NextDouble() { return double(Next()) / kMax; }
    // From a up to, not including, b. An empty range gives a and takes a number too.
    int Next(int a, int b) { return a + int(NextDouble() * (int64_t(b) - a)); }
    int Next(int b) { return Next(0, b); }
    bool NextOdd() { return Next() & 1; }

private:
    static constexpr int32_t kMax = 2147483647;

    int32_t m_table[56];
    int32_t m_first = 0;
    int32_t m_second = 21;
};

} // namespace game
