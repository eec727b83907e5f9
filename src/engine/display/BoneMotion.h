// How an animation of a model moves its bones and its face.
#pragma once
#include "engine/core/Maths.h"

#include <array>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Keys are kept at even steps, so that a pose is found without a search. Those of a model file are assets, named after the model
// and its animation ("characters/woman/waltz").
class BoneMotion {
public:
    enum class Part : uint8_t { Position, Rotation, Scale, BlendShape };
    struct Track {
        std::string bone; // the name of the object that is moved, or of the blend shape
        Part part;
        float start; // seconds of the first key, and from each key to the next
        float step;
        std::vector<Vector3> vectors;                  // keys of positions and scales; of blend shapes the first number counts
        std::vector<std::array<int16_t, 4>> rotations; // keys of rotations: x, y, z, w as parts of 32767
    };

    // The keys as model files have them: seconds in ascending order, and three floats a key, for rotations four (x, y, z, w), for
    // blend shapes one. The
    // first track of positions is the one that root motion takes to the object.
    void AddTrack(std::string bone, Part part, std::span<const float> times, std::span<const float> values);

    float GetLength() const { return m_length; }
    const std::vector<Track>& GetTracks() const { return m_tracks; }
    // Positions and scales leave w at 0; rotations are normalised. The time is held within the length.
    Vector4 Sample(const Track& track, float time) const;
    // None when no bone changes its place.
    const Track* FindRoot() const;

private:
    std::vector<Track> m_tracks;
    float m_length = 0;
};

} // namespace engine
