/*
 * Holds curves as cubic pieces between keys, and reads them from several short JSON forms. Append
 * turns a named easing into one or more keys with slopes, so Evaluate knows nothing of easings: it
 * finds the two keys around a time and runs a Bezier curve between them. Both searching and
 * appending rely on keys in the order of time. For values of several numbers, ReadCurves fills one
 * curve for each number, with keys at the same times.
 */
#include "engine/animation/AnimationCurve.h"

#include "engine/animation/KeyOrder.h"
#include "engine/data/JsonFields.h"

#include <limits>
#include <span>

namespace engine {

namespace {

// As a slope this marks a jump: Append passes it on unchanged and Interpolate then holds the
// earlier value.
constexpr float kInfinity = std::numeric_limits<float>::infinity();
// With both weights at a third, the handles are evenly spaced in time, so the Bezier parameter
// equals the part of the time that is over and needs no solving.
constexpr float kUnweighted = 0.33333334f;

// A part of an easing in the unit square: where it ends and the slopes at its two ends. All easings are cubics, so keys hold them
// exactly.
struct Piece {
    // A piece starts where the one before it ended, the first one at (0, 0).
    float time, value, startSlope, endSlope;
};

std::span<const Piece> GetPieces(Easing easing) {
    constexpr float kOvershoot = 1.6f;
    // The curve (c + 1)t^3 - ct^2 dips below 0 before it rises and has the slope c + 3 at its end,
    // here 4.6.
    constexpr float kBack = kOvershoot + 3;
    // Each half is scaled equally in time and value, which leaves the slopes as they are: 2.44 + 3
    // = 5.44.
    constexpr float kBackInOut = kOvershoot * 1.525f + 3;
    static constexpr Piece kLinear[] = {{1, 1, 1, 1}};
    static constexpr Piece kStepped[] = {{1, 1, kInfinity, kInfinity}};
    static constexpr Piece kInQuad[] = {{1, 1, 0, 2}};
    static constexpr Piece kOutQuad[] = {{1, 1, 2, 0}};
    // The halves meet at the centre with the same slope, so the motion has no kink there.
    static constexpr Piece kInOutQuad[] = {{0.5f, 0.5f, 0, 2}, {1, 1, 2, 0}};
    static constexpr Piece kInCubic[] = {{1, 1, 0, 3}};
    static constexpr Piece kOutCubic[] = {{1, 1, 3, 0}};
    static constexpr Piece kInOutCubic[] = {{0.5f, 0.5f, 0, 3}, {1, 1, 3, 0}};
    static constexpr Piece kInBack[] = {{1, 1, 0, kBack}};
    static constexpr Piece kOutBack[] = {{1, 1, kBack, 0}};
    static constexpr Piece kInOutBack[] = {{0.5f, 0.5f, 0, kBackInOut}, {1, 1, kBackInOut, 0}};
    // After the first rise each piece starts and ends at 1 with opposite slopes, so it dips and
    // comes back. The second one lasts 1 / 2.75 and falls to 0.75 in its middle.
    static constexpr Piece kOutBounce[] = {
        {1 / 2.75f, 1, 0, 5.5f}, {2 / 2.75f, 1, -2.75f, 2.75f}, {2.5f / 2.75f, 1, -1.375f, 1.375f}, {1, 1, -0.6875f, 0.6875f}};
    switch (easing) {
    case Easing::Linear:
        return kLinear;
    case Easing::Stepped:
        return kStepped;
    case Easing::InQuad:
        return kInQuad;
    case Easing::OutQuad:
        return kOutQuad;
    case Easing::InOutQuad:
        return kInOutQuad;
    case Easing::InCubic:
        return kInCubic;
    case Easing::OutCubic:
        return kOutCubic;
    case Easing::InOutCubic:
        return kInOutCubic;
    case Easing::InBack:
        return kInBack;
    case Easing::OutBack:
        return kOutBack;
    case Easing::InOutBack:
        return kInOutBack;
    case Easing::OutBounce:
        return kOutBounce;
    }
    return kLinear;
}

// One coordinate of a cubic Bezier curve: s = 0 gives a, s = 1 gives d, and b and c pull on the
// way.
float Bezier(float a, float b, float c, float d, float s) {
    const float r = 1 - s;
    return r * r * r * a + 3 * r * r * s * b + 3 * r * s * s * c + s * s * s * d;
}

// Where a weighted way has got to when `part` of its time is over. Time never runs backwards along it, so halving finds the
// place.
float SolveTime(float outWeight, float inWeight, float part) {
    // The weights are clamped to 0..1 by the caller, which keeps time from running backwards.
    // After 24 halvings the range is 2^-24 wide, about as fine as a float near 1.
    float low = 0, high = 1;
    for (int i = 0; i < 24; ++i) {
        const float middle = (low + high) / 2;
        (Bezier(0, outWeight, 1 - inWeight, 1, middle) < part ? low : high) = middle;
    }
    return (low + high) / 2;
}

float Interpolate(const CurveKey& a, const CurveKey& b, float time) {
    // An infinite slope on either side holds the first key's value right up to the second key,
    // where Evaluate moves on to the next pair or the last value.
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent))
        return a.value;
    // Greater than 0, since Evaluate passes a key that is not after the time and one that is.
    const float duration = b.time - a.time;
    // Bit 2 of the mode concerns the way out of a key, bit 1 the way in, so each side of the
    // stretch asks its own key.
    const float outWeight = a.weightedMode & 2 ? Clamp01(a.outWeight) : kUnweighted;
    const float inWeight = b.weightedMode & 1 ? Clamp01(b.inWeight) : kUnweighted;
    float s = (time - a.time) / duration;
    if (a.weightedMode & 2 || b.weightedMode & 1)
        s = SolveTime(outWeight, inWeight, s);
    const float change = b.value - a.value; // from zero: a level stretch gives exactly its value
    // Slope times weight times duration is how far a handle rises or falls. From (0, 0) to (1, 1)
    // with slopes 0 and 2, the inner values are 0 and 1/3, and half way gives 0.25, as squaring
    // does.
    return a.value + Bezier(0, a.outTangent * outWeight * duration, change - b.inTangent * inWeight * duration, change, s);
}

// A number, a switch, "#F2564F" or [x, y, z]
bool ReadNumbers(JsonReader& reader, const Json& json, std::vector<float>& numbers) {
    if (json.IsNumber() || json.GetKind() == Json::Kind::Bool) {
        numbers = {json.IsNumber() ? float(json.GetNumber()) : float(json.GetBool())};
        return true;
    }
    // Text is a colour and always gives four numbers, so the other keys of the same list need four
    // as well.
    if (json.IsText()) {
        Colour colour;
        const bool good = reader.Read(json, colour);
        numbers = {colour.r, colour.g, colour.b, colour.a};
        return good;
    }
    // Sample puts the numbers into a Vector4, hence at most four.
    return reader.Read(json, numbers) && !numbers.empty() && numbers.size() <= 4;
}

// [time, value] or [time, value, easing]
bool AppendKey(JsonReader& reader, const Json& json, std::vector<AnimationCurve>& curves) {
    const std::vector<Json>& parts = json.GetItems();
    std::vector<float> numbers;
    Easing easing = Easing::Linear;
    if (parts.size() < 2 || parts.size() > 3 || !parts[0].IsNumber()) {
        reader.Report(json, "a key is [time, value] or [time, value, easing]");
        return false;
    }
    if (!ReadNumbers(reader, parts[1], numbers) || (parts.size() == 3 && !reader.Read(parts[2], easing)))
        return false;
    const auto time = float(parts[0].GetNumber());
    // The first key decides how many curves there are, unless the caller has already made some.
    if (curves.empty())
        curves.resize(numbers.size());
    // An equal time is allowed and makes a jump. HasKeys is asked first because an empty curve
    // reports the end time 0, which would refuse a first key before 0.
    if (curves.size() != numbers.size() || (curves.front().HasKeys() && time < curves.front().GetEndTime())) {
        reader.Report(json, "keys stand in the order of time and have values of one kind");
        return false;
    }
    for (size_t i = 0; i < curves.size(); ++i)
        curves[i].Append(time, numbers[i], easing);
    return true;
}

} // namespace

void CurveKey::Describe(Describer<CurveKey>& type) {
    type.Field<&CurveKey::time>("time")
        .Field<&CurveKey::value>("value")
        .Field<&CurveKey::inTangent>("inTangent")
        .Field<&CurveKey::outTangent>("outTangent")
        .Field<&CurveKey::inWeight>("inWeight")
        .Field<&CurveKey::outWeight>("outWeight")
        .Field<&CurveKey::weightedMode>("weightedMode");
}

void AnimationCurve::Describe(Describer<AnimationCurve>& type) {
    type.Field<&AnimationCurve::m_keys>("keys");
}

AnimationCurve::AnimationCurve(std::vector<CurveKey> keys) : m_keys(std::move(keys)) {
    // Evaluate searches by halving, which needs the keys in order.
    SortByTime(m_keys);
}

AnimationCurve AnimationCurve::Constant(float value) {
    return AnimationCurve({{.value = value}});
}

AnimationCurve AnimationCurve::FromTo(float startTime, float startValue, float endTime, float endValue, Easing easing) {
    AnimationCurve curve({{.time = startTime, .value = startValue}});
    curve.Append(endTime, endValue, easing);
    return curve;
}

void AnimationCurve::Append(float time, float value, Easing easing) {
    // There is no stretch to ease over, and a duration of 0 would divide by zero below. The easing
    // is ignored; of two keys at one time Evaluate uses the later one, so the value jumps.
    if (m_keys.empty() || time <= m_keys.back().time) {
        m_keys.push_back({.time = time, .value = value});
        return;
    }
    // A copy, because push_back below may move the keys in memory.
    const CurveKey start = m_keys.back();
    const float duration = time - start.time;
    const float change = value - start.value;
    const auto slope = [&](float inUnitSquare) {
        // Scales a slope from the unit square to this stretch: 2 over a change of 10 in 2 seconds
        // becomes 10. An infinite one is kept as it is, since multiplied by a change of 0 it would
        // no longer be a number.
        return std::isinf(inUnitSquare) ? inUnitSquare : inUnitSquare * change / duration;
    };
    // Each piece sets the slope out of the key before it and adds the key at its end. InOutQuad
    // from (0, 0) to (1, 10) adds (0.5, 5) and (1, 10).
    for (const Piece& piece : GetPieces(easing)) {
        m_keys.back().outTangent = slope(piece.startSlope);
        m_keys.push_back({.time = start.time + duration * piece.time,
                          .value = start.value + change * piece.value,
                          .inTangent = slope(piece.endSlope)});
    }
}

float AnimationCurve::Evaluate(float time, float withoutKeys) const {
    if (m_keys.empty())
        return withoutKeys;
    // Written as "not after" so that a time that is not a number also gives the first value.
    if (!(time > m_keys.front().time))
        return m_keys.front().value;
    // The first key after the time. The check above makes sure that one stands before it, so
    // next[-1] exists.
    const auto next =
        std::upper_bound(m_keys.begin(), m_keys.end(), time, [](float t, const CurveKey& key) { return t < key.time; });
    return next == m_keys.end() ? m_keys.back().value : Interpolate(next[-1], *next, time);
}

bool ReadCurves(JsonReader& reader, const Json& json, std::vector<AnimationCurve>& curves) {
    // Anything but a list is one curve for all numbers: a constant, an easing or an object with
    // full keys.
    if (!json.IsList())
        return reader.Read(json, curves.emplace_back());
    // A bad key is left out and the ones after it are still read.
    bool good = true;
    for (const Json& key : json.GetItems())
        good &= AppendKey(reader, key, curves);
    return good;
}

bool JsonForm<AnimationCurve>::Read(JsonReader& reader, const Json& json, AnimationCurve& curve) {
    // Null leaves the curve as it was.
    if (json.IsNull())
        return true;
    if (json.IsNumber()) {
        curve = AnimationCurve::Constant(float(json.GetNumber()));
        return true;
    }
    if (json.IsText()) {
        Easing easing{};
        const bool good = reader.Read(json, easing);
        curve = AnimationCurve::FromTo(0, 0, 1, 1, easing);
        return good;
    }
    if (json.IsObject())
        return reader.ReadFields(json, &curve, TypeOf<AnimationCurve>());
    if (!json.IsList()) {
        reader.Report(json, "a curve is a list of keys, an easing or a number");
        return false;
    }
    // Starting with one empty curve makes AppendKey refuse keys of several numbers, and leaves a
    // curve to take when the list is empty.
    std::vector<AnimationCurve> curves(1);
    const bool good = ReadCurves(reader, json, curves);
    curve = std::move(curves.front());
    return good;
}

Json JsonForm<AnimationCurve>::Write(const AnimationCurve& curve) {
    // Writes the long form, since the short one has no place for slopes and weights. Read takes it
    // back through its object branch.
    Json json = Json::Object();
    json.Set("keys", WriteJson(curve.GetKeys()));
    return json;
}

} // namespace engine
