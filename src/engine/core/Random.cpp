/*
 * Draws random numbers from a replaceable RandomSource, or from a built-in Mersenne Twister while
 * none is set. SeedRandom reaches only the built-in one.
 */
#include "engine/core/Random.h"

#include <random>

namespace engine {

namespace {
class DefaultSource final : public RandomSource {
public:
    DefaultSource() : m_engine(std::random_device{}()) {}
    uint32_t Next() override { return m_engine(); }
    void Seed(uint64_t seed) { m_engine.seed(uint32_t(seed ^ seed >> 32)); }

private:
    std::mt19937 m_engine;
};
DefaultSource& Default() {
    static DefaultSource source;
    return source;
}
RandomSource* g_source = nullptr;
} // namespace

RandomSource& GetRandomSource() {
    return g_source ? *g_source : Default();
}
void SetRandomSource(RandomSource* source) {
    g_source = source;
}
void SeedRandom(uint64_t seed) {
    Default().Seed(seed);
}

int RandomRange(int a, int b) {
    if (b <= a)
        return a;
    // 64 bits, since the distance between two ints can exceed an int.
    const uint64_t count = uint64_t(int64_t(b) - a);
    // Scales 32 bits to the range: for 0 to 10, a draw of 2147483648 gives 2147483648 * 10 >> 32 =
    // 5.
    return int(a + int64_t(uint64_t(GetRandomSource().Next()) * count >> 32));
}

float RandomUnit() {
    return float(double(GetRandomSource().Next()) / 4294967295.0);
}
float RandomRange(float a, float b) {
    return a + (b - a) * RandomUnit();
}

} // namespace engine
