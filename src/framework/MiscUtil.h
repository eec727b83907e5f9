// Chance over lists, and a question about the device.
#pragma once
#include "engine/core/Random.h"
#include "engine/data/BuildFacts.h"

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <numeric>
#include <utility>
#include <vector>

namespace game {

struct MiscUtil {
    // Swaps each item with one at or after it. draw(a, b) gives a number from a up to, not including, b.
    template <class List, class Draw>
    static void Shuffle(List& list, Draw&& draw) {
        const int count = int(list.size());
        for (int i = 0; i < count; ++i) {
            using std::swap;
            swap(list[size_t(i)], list[size_t(draw(i, count))]);
        }
    }
    template <class List>
    static void Shuffle(List& list) {
        Shuffle(list, [](int a, int b) { return engine::RandomRange(a, b); });
    }

    // From min up to, not including, max; min when the two are equal. The source gives 32 bits at a time.
    static int64_t LongRandom(int64_t min, int64_t max, engine::RandomSource& source) {
        const uint64_t low = source.Next();
        const int64_t drawn = int64_t(uint64_t(source.Next()) << 32 | low);
        const int64_t rest = drawn % std::max<int64_t>(max - min, 1);
        return min + (rest < 0 ? -rest : rest);
    }
    // From low up to, not including, high.
    static float GetRandomFloat(float low, float high, engine::RandomSource& source) {
        return float(double(source.Next()) / 4294967296.0 * (double(high) - double(low)) + double(low));
    }

    // Fills the list with the numbers from 0 to count - 1 in random order; a count of 0 leaves it as it was.
    static void InitRandomIndices(std::vector<int>& list, int count) {
        if (count <= 0)
            return;
        std::vector<int> undrawn(static_cast<size_t>(count));
        std::iota(undrawn.begin(), undrawn.end(), 0);
        list.clear();
        while (!undrawn.empty()) {
            const auto drawn = undrawn.begin() + engine::RandomRange(0, int(undrawn.size()));
            list.push_back(*drawn);
            undrawn.erase(drawn);
        }
    }

    // By the name of its model: one with a notch.
    static bool IsTallNarrowScreen() { return engine::BuildFacts::GetDeviceModel().find("iPhone10") != std::string::npos; }
};

} // namespace game
