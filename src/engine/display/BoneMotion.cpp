/*
 * Turns the keys of an animation into tracks of evenly spaced keys, and reads poses back from
 * them. AddTrack copies keys that already stand evenly and samples uneven ones anew; AddKey stores
 * each, with rotations packed into 16-bit numbers. Sample then finds the two neighbours of a
 * moment with one division and blends them. A track that was added holds at least one key, which
 * Sample relies on when it takes 1 from the count.
 */
#include "engine/display/BoneMotion.h"

#include <cassert>
#include <glm/geometric.hpp>

namespace engine {

namespace {

constexpr float kUnevenStep = 1.f / 30; // for keys that don't stand evenly
constexpr float kPacked = 32767;

// The keys of a model file.
struct Keys {
    std::span<const float> times;
    std::span<const float> values;
    size_t width; // floats a key

    Vector4 Get(size_t index) const {
        Vector4 value(0);
        for (size_t i = 0; i < width; ++i)
            value[int(i)] = values[index * width + i];
        return value;
    }
    // Allows each time to be off by a hundredth of a step. It divides by the number of keys less
    // one, so it needs two; AddTrack asks only after it has found a duration above 0.
    bool AreEven() const {
        const float step = (times.back() - times.front()) / float(times.size() - 1);
        for (size_t i = 0; i < times.size(); ++i)
            if (std::abs(times[i] - times.front() - float(i) * step) > step * 0.01f)
                return false;
        return true;
    }
    bool AreAllEqual() const {
        for (size_t i = width; i < values.size(); ++i)
            if (std::abs(values[i] - values[i - width]) > 1e-6f)
                return false;
        return true;
    }
    Vector4 Sample(float time) const {
        const auto after = size_t(std::upper_bound(times.begin(), times.end(), time) - times.begin());
        // Before the first key the first one holds, from the last one on the last. In between,
        // upper_bound leaves times[after - 1] <= time < times[after], so the two times differ.
        if (after == 0 || after == times.size())
            return Get(after ? after - 1 : 0);
        const Vector4 a = Get(after - 1);
        const Vector4 b = Get(after);
        // A quaternion and its negative are the same turn; flipping b when the dot product is
        // negative blends along the shorter way. The result isn't of length 1 yet: AddKey sees to
        // that.
        return Lerp(a, width == 4 && glm::dot(a, b) < 0 ? -b : b, InverseLerp(times[after - 1], times[after], time));
    }
};

Vector4 Unpack(const std::array<int16_t, 4>& rotation) {
    return Vector4(rotation[0], rotation[1], rotation[2], rotation[3]) / kPacked;
}

void AddKey(BoneMotion::Track& track, Vector4 value) {
    if (track.part != BoneMotion::Part::Rotation)
        return track.vectors.push_back(Vector3(value));
    // A key without length or with numbers that aren't finite can't be normalised and becomes the
    // identity, no turn. After this each component lies within -1..1, so the product with kPacked
    // fits into 16 bits.
    const float length = glm::length(value);
    value = length > 0 && std::isfinite(length) ? value / length : Vector4(0, 0, 0, 1); // a broken file
    // Neighbours lie on the same side, so that the way between them is the short one.
    if (!track.rotations.empty() && glm::dot(Unpack(track.rotations.back()), value) < 0)
        value = -value;
    auto& packed = track.rotations.emplace_back();
    for (int i = 0; i < 4; ++i)
        packed[size_t(i)] = int16_t(std::lround(value[i] * kPacked));
}

} // namespace

void BoneMotion::AddTrack(std::string bone, Part part, std::span<const float> times, std::span<const float> values) {
    const Keys keys{times, values, part == Part::Rotation ? size_t(4) : part == Part::BlendShape ? size_t(1) : size_t(3)};
    assert(values.size() == times.size() * keys.width);
    if (times.empty())
        return;
    m_length = std::max(m_length, times.back());
    // The step of 1 stays when only one key is kept, so that Sample doesn't divide by 0.
    Track& track = m_tracks.emplace_back(Track{std::move(bone), part, times.front(), 1, {}, {}});
    const float duration = times.back() - times.front();
    if (!(duration > 0) || keys.AreAllEqual())
        return AddKey(track, keys.Get(0));
    const bool areEven = keys.AreEven();
    // Rounding up keeps the step at or below kUnevenStep and puts the last key on the end: 0.25 s
    // give 7.5, so 8 steps of 0.03125 s and 9 keys.
    const size_t steps = areEven ? times.size() - 1 : size_t(std::ceil(duration / kUnevenStep));
    track.step = duration / float(steps);
    part == Part::Rotation ? track.rotations.reserve(steps + 1) : track.vectors.reserve(steps + 1);
    for (size_t i = 0; i <= steps; ++i)
        AddKey(track, areEven ? keys.Get(i) : keys.Sample(track.start + float(i) * track.step));
}

Vector4 BoneMotion::Sample(const Track& track, float time) const {
    const bool isRotation = track.part == Part::Rotation;
    const size_t last = (isRotation ? track.rotations.size() : track.vectors.size()) - 1;
    const float place = std::clamp((time - track.start) / track.step, 0.f, float(last));
    // Stays one before the last key, so that the end is reached with a part of 1. With 4 keys from
    // 0 at steps of 0.5, time 1.25 gives place 2.5, key 2 and part 0.5; time 9 gives place 3, key
    // 2 and part 1. A single key is blended with itself.
    const auto key = std::min(size_t(place), last ? last - 1 : 0);
    const size_t next = std::min(key + 1, last);
    const float part = place - float(key);
    if (isRotation)
        return glm::normalize(Lerp(Unpack(track.rotations[key]), Unpack(track.rotations[next]), part));
    return Vector4(Lerp(track.vectors[key], track.vectors[next], part), 0);
}

// The pointer leads into m_tracks, so a later AddTrack may leave it dangling.
const BoneMotion::Track* BoneMotion::FindRoot() const {
    for (const Track& track : m_tracks)
        if (track.part == Part::Position)
            return &track;
    return nullptr;
}

} // namespace engine
