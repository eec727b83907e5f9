// The values that an animator sets, and what they were before it did.
#pragma once
#include "engine/animation/AnimatedMember.h"
#include "engine/animation/AnimatorController.h"

namespace engine {

// A value belongs to the animator while a playing state has a track for it. What a state leaves alone returns to how it was
// before.
class AnimatedPose {
public:
    using Values = std::vector<Vector4>; // one for each address of the controller

    explicit AnimatedPose(const AnimatorController& controller);

    // Looks for those that the state needs and that were not found yet.
    void Find(SceneObject& root, const AnimatorState& state);

    // To be called for everything that shows, the addresses of playing states first of all, before a new pose is made.
    void Use(const std::vector<size_t>& addresses);
    // The values from which a new pose starts.
    void GetRest(Values& values) const;
    // Puts the state's clip over the values. With root motion the root bone stays above its start.
    void Sample(const AnimatorState& state, float seconds, bool rootMotion, Values& values) const;
    // Goes from `values` towards `others`.
    void Mix(Values& values, const Values& others, float part) const;
    // Adds that part of how far `others` are from rest.
    void Add(Values& values, const Values& others, float part) const;
    // Sets them, and gives back what no state has used since the last time.
    void Write(const Values& values);
    // Leaves everything as it was before.
    void GiveBack();

private:
    struct Member {
        AnimatedMember place;
        Vector4 rest{0, 0, 0, 0};
        bool isRotation = false;
        bool isHeld = false; // its rest value is known and it is being set
        bool isUsed = false;
    };

    const AnimatorController& m_controller;
    std::vector<Member> m_members;
};

} // namespace engine
