// One piece of motion: values that change over time, and calls on the way.
#pragma once
#include "engine/animation/AnimationCurve.h"
#include "engine/core/Type.h"
#include "engine/display/BoneMotion.h"

#include <string>
#include <vector>

namespace engine {

// One value that animations set, on an object found below the animator's.
struct AnimatedAddress {
    std::string object; // a path; for a bone or a blend shape its name, wherever it is
    std::string member; // "alpha", "colour.a", "Image.enabled"; for a model "position", "rotation", "scale" or "blendShape"
    bool isBone = false;

    bool operator==(const AnimatedAddress&) const = default;
};

// Calls an action of a component of the animator's object, or else of those below it.
struct AnimationEvent {
    float time = 0;
    std::string action;
    ActionArgument argument;
    std::string target; // the path of the one object to call; empty for whoever has the action

    static void Describe(Describer<AnimationEvent>& type);
};

// docs/animation.md describes the files. Assets of this type are content/animations/clips/NAME.json, or stand within a state.
class AnimationClip {
public:
    struct Track {
        AnimatedAddress address;
        std::vector<AnimationCurve> channels; // one for each number of the value, or one for all of them

        Vector4 Sample(float time) const;
    };

    static void Describe(Describer<AnimationClip>& type);
    // False when something did not fit; the rest holds.
    bool Read(JsonReader& reader, const Json& json);

    float GetLength() const { return m_length; } // seconds
    const std::vector<Track>& GetTracks() const { return m_tracks; }
    const std::vector<AnimationEvent>& GetEvents() const { return m_events; } // in the order of time
    // The part that comes from a model's file; none for motion of the UI.
    const BoneMotion* GetBones() const { return m_bones.Get(); }

private:
    bool ReadTracks(JsonReader& reader, const Json& json);
    bool ReadEvents(JsonReader& reader, const Json& json);
    void StretchOverContent();

    float m_length = 0;
    std::vector<Track> m_tracks;
    std::vector<AnimationEvent> m_events;
    Asset<BoneMotion> m_bones;
};

} // namespace engine
