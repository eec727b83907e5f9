// Values that change over time as keyed curves, and the named ways in which UI motion eases.
#pragma once
#include "engine/core/Describe.h"
#include "engine/data/Json.h"

#include <vector>

namespace engine {

// How a value gets from one key to the next. "Back" goes a little too far, "Stepped" waits and jumps.
enum class Easing : uint8_t {
    Linear,
    Stepped,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InBack,
    OutBack,
    InOutBack,
    OutBounce,
};

struct CurveKey {
    float time = 0;
    float value = 0;
    float inTangent = 0; // slopes before and after the key; an infinite one makes the value wait and jump
    float outTangent = 0;
    float inWeight = 0; // how far the slopes reach, as a part of the way to the next key, where the mode says so
    float outWeight = 0;
    int weightedMode = 0; // 0 neither, 1 in, 2 out, 3 both

    bool operator==(const CurveKey&) const = default;
    static void Describe(Describer<CurveKey>& type);
};

// Data gives a curve as {"keys": [{"time": 0, "value": 1, "inTangent": ...}, ...]}, or by hand as [[0, 1], [0.5, 1.2, "outBack"]]
// (time, value, easing of the way there), as the name of an easing from 0 to 1, or as a constant number.
class AnimationCurve {
public:
    AnimationCurve() = default;
    explicit AnimationCurve(std::vector<CurveKey> keys);
    static AnimationCurve Constant(float value);
    // One way from a place to another.
    static AnimationCurve FromTo(float startTime, float startValue, float endTime, float endValue,
                                 Easing easing = Easing::Linear);

    // Before the first key its value, after the last one that one's. A curve without keys gives the second argument.
    float Evaluate(float time, float withoutKeys = 0) const;

    bool HasKeys() const { return !m_keys.empty(); }
    const std::vector<CurveKey>& GetKeys() const { return m_keys; }
    float GetStartTime() const { return m_keys.empty() ? 0 : m_keys.front().time; }
    float GetEndTime() const { return m_keys.empty() ? 0 : m_keys.back().time; }
    // Goes on from the last key. The same time again makes the value jump.
    void Append(float time, float value, Easing easing = Easing::Linear);

    bool operator==(const AnimationCurve&) const = default;
    static void Describe(Describer<AnimationCurve>& type);

private:
    std::vector<CurveKey> m_keys; // in the order of time
};

// Reads values of up to four numbers, such as colours and places, in the same short form: a curve for each number.
bool ReadCurves(JsonReader& reader, const Json& json, std::vector<AnimationCurve>& curves);

template <>
struct EnumerationNames<Easing> {
    static constexpr EnumerationValue values[] = {{"linear", 0},    {"stepped", 1}, {"inQuad", 2},     {"outQuad", 3},
                                                  {"inOutQuad", 4}, {"inCubic", 5}, {"outCubic", 6},   {"inOutCubic", 7},
                                                  {"inBack", 8},    {"outBack", 9}, {"inOutBack", 10}, {"outBounce", 11}};
};

template <>
struct JsonForm<AnimationCurve> {
    static bool Read(JsonReader& reader, const Json& json, AnimationCurve& curve);
    static Json Write(const AnimationCurve& curve);
};

} // namespace engine
