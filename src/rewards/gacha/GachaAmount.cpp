/*
 * Gives the amount of a reward, either as a fixed number or from a curve. Pick draws a random time
 * on the curve and rounds its value, while Bounds finds the lowest and highest value by treating
 * each stretch between two keys as a cubic Bezier. Both end in the same Round, so the limits and
 * the draws are rounded alike. A fixed amount goes back as it is, without that rounding.
 */
#include "rewards/gacha/GachaAmount.h"

#include "engine/core/Random.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

namespace game::GachaOffline {

namespace {

constexpr float kFreeTangent = 1.0f / 3; // how far a slope reaches that has no weight of its own

struct Range {
    float min, max;

    void Add(float value) {
        min = std::min(min, value);
        max = std::max(max, value);
    }
};

using CubicBezier = std::array<float, 4>;

float Evaluate(const CubicBezier& p, float s) {
    const float r = 1 - s;
    return r * r * r * p[0] + 3 * r * r * s * p[1] + 3 * r * s * s * p[2] + s * s * s * p[3];
}

// Only the values of the four control points are needed, since the extremes don't depend on when
// they occur. Bit 2 of the first key's mode gives the leaving slope its own weight, bit 1 of the
// second key's mode the arriving one. Unweighted, from value 1 with tangent 2 over 3 units of
// time, the second point is 1 + 3 * 1/3 * 2 = 3.
CubicBezier GetValues(const engine::CurveKey& from, const engine::CurveKey& to) {
    const float time = to.time - from.time;
    const float out = time * (from.weightedMode & 2 ? from.outWeight : kFreeTangent);
    const float in = time * (to.weightedMode & 1 ? to.inWeight : kFreeTangent);
    return {from.value, from.value + out * from.outTangent, to.value - in * to.inTangent, to.value};
}

void AddExtremes(const CubicBezier& p, Range& range) {
    range.Add(p[0]);
    range.Add(p[3]);
    // Where the derivative, a curve of three points, is zero
    const float q0 = 3 * (p[1] - p[0]), q1 = 3 * (p[2] - p[1]), q2 = 3 * (p[3] - p[2]);
    const float a = q0 - 2 * q1 + q2, b = 2 * (q1 - q0);
    // Without a real solution the root is NaN, both tests below fail and the ends alone count. For
    // the points 0, 3, 0, 0, a is 27, b is -36 and the root 18, so s is 1/3 or 1, and the peak at
    // 1/3 is about 1.33.
    const float root = std::sqrt(b * b - 4 * a * q0);
    for (const float s : {(-b - root) / (2 * a), (-b + root) / (2 * a)})
        if (s >= 0 && s <= 1)
            range.Add(Evaluate(p, s));
}

// Halves go up and the result is at least one: 2.4 gives 2, 2.5 gives 3, 0.2 gives 1.
int64_t Round(float value) {
    return std::max<int64_t>(1, int64_t(double(value) + 0.5));
}

} // namespace

AmountBounds RandomAmount::Bounds() const {
    if (!m_curve)
        return {m_fixed, m_fixed};
    const auto& keys = m_curve->GetKeys();
    if (keys.empty())
        throw std::invalid_argument("An amount without keys");
    // Starting from the first key makes a curve with a single key work too: the loop doesn't run,
    // and both limits are its value.
    Range range{keys[0].value, keys[0].value};
    for (size_t i = 0; i + 1 < keys.size(); ++i)
        AddExtremes(GetValues(keys[i], keys[i + 1]), range);
    return {Round(range.min), Round(range.max)};
}

int64_t RandomAmount::Pick() const {
    if (!m_curve)
        return m_fixed;
    if (!m_curve->HasKeys())
        throw std::invalid_argument("An amount without keys");
    return Round(m_curve->Evaluate(engine::RandomRange(m_curve->GetStartTime(), m_curve->GetEndTime())));
}

} // namespace game::GachaOffline
