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

// One, or a draw along a curve: its time is chance, its value the amount. Never less than one.
class RandomAmount {
public:
    RandomAmount() = default;
    explicit RandomAmount(const engine::AnimationCurve& curve) : m_curve(&curve) {} // which stays

    // Both need a curve with keys.
    AmountBounds Bounds() const;
    int64_t Pick() const;

private:
    const engine::AnimationCurve* m_curve = nullptr;
};

} // namespace game::GachaOffline
