// The game's general source of chance. The levels' seeded generator is another one, kept with the match-3 rules.
#pragma once
#include <cstdint>

namespace engine {

// Gives 32 equally likely bits. Tests set their own.
class RandomSource {
public:
    virtual ~RandomSource() = default;
    virtual uint32_t Next() = 0;
};
RandomSource& GetRandomSource();
// None sets the built-in source back. The source must outlive its use.
void SetRandomSource(RandomSource* source);
// Makes the built-in source repeat itself; without this it starts differently at every run.
void SeedRandom(uint64_t seed);

// From a up to, not including, b; a when the range is empty.
int RandomRange(int a, int b);
// From a to b, both ends included.
float RandomRange(float a, float b);
// From 0 to 1, both ends included.
float RandomUnit();

} // namespace engine
