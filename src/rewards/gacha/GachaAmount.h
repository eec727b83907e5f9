// How many of a reward a prize box gives.
#pragma once
#include "engine/animation/AnimationCurve.h"

#include <cstdint>

namespace game::GachaOffline {

struct AmountBounds {
    int64_t min = 0;
    int64_t max = 0;
    bool operator==(const AmountBounds&) const = default;
};

// Always the same, or a draw along a curve: its time is chance, its value the amount, never less than one.
class RandomAmount {
public:
    RandomAmount() = default; // one
    explicit RandomAmount(int64_t fixed) : m_fixed(fixed) {}
    explicit RandomAmount(const engine::AnimationCurve& curve) : m_curve(&curve) {} // which stays

    // Both need a curve with keys.
    AmountBounds Bounds() const;
    int64_t Pick() const;

private:
    int64_t m_fixed = 1;
    const engine::AnimationCurve* m_curve = nullptr;
};

} // namespace game::GachaOffline
