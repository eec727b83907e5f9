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
        if (m_next == kCount)
            MakeNumbers();
        return m_numbers[m_next++];
    }
    // From 0 up to, not including, 1.
    double NextDouble() { return double(Next()) / kMax; }
    // From a up to, not including, b. An empty range gives a and takes a number too.
    int Next(int a, int b) { return a + int(NextDouble() * (int64_t(b) - a)); }
    int Next(int b) { return Next(0, b); }
    bool NextOdd() { return Next() & 1; }

private:
    static constexpr int32_t kMax = 2147483647;
    static constexpr int kCount = 55;

    void MakeNumbers();

    int32_t m_numbers[kCount];
    int m_next = kCount;
};

} // namespace game
