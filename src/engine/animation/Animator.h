// Plays the states of a controller on the object and on what lies below it.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Hash.h"

#include <memory>
#include <string>
#include <string_view>

namespace engine {

class AnimatorController;

// A frame's step of all animators.
void StepAnimators();

// The name of a state or parameter, or its hash.
struct AnimatorName {
    constexpr AnimatorName(uint32_t hash_) : hash(hash_) {}
    constexpr AnimatorName(std::string_view text_) : hash(HashName(text_)), text(text_) {}
    constexpr AnimatorName(const char* text_) : AnimatorName(std::string_view(text_)) {}
    AnimatorName(const std::string& text_) : AnimatorName(std::string_view(text_)) {}

    uint32_t hash;
    std::string_view text; // for messages
};

struct AnimatorStateInfo {
    uint32_t shortNameHash = 0; // HashName of the state's name; 0 for no state
    float normalisedTime = 0;   // 1 is the end, where a state that doesn't loop stays; others go on to 2, 3 ...
    float length = 0;           // seconds at the state's speed
    float speed = 1;
    bool loops = false;

    bool Is(AnimatorName name) const { return shortNameHash == name.hash; }
};

// Starts anew whenever its object becomes active: parameters and states are then those of the controller. Switching only the
// component off makes a pause. What is set while the object is inactive is lost. An unknown name is ignored and logged once.
//
// Events arrive exactly once a pass, however long a frame is. They, and the calls of state behaviours, come in the frame's
// animator step, after the values are set. An animator that has nothing left to do costs nothing until it is told something.
class Animator final : public Component {
public:
    static void Describe(Describer<Animator>& type);
    Animator();
    ~Animator() override;
    void WhenEnabled() override;
    void WhenStarted() override;

    const Asset<AnimatorController>& GetController() const { return m_controller; }
    void SetController(Asset<AnimatorController> controller);

    // A trigger stays set until a transition uses it.
    void SetTrigger(AnimatorName name) { SetParameter(name, 1); }
    void ResetTrigger(AnimatorName name) { SetParameter(name, 0); }
    void SetBool(AnimatorName name, bool value) { SetParameter(name, value); }
    void SetInteger(AnimatorName name, int value) { SetParameter(name, float(value)); }
    void SetFloat(AnimatorName name, float value) { SetParameter(name, value); }
    bool GetBool(AnimatorName name) { return GetFloat(name) != 0; } // also whether a trigger is set
    int GetInteger(AnimatorName name) { return int(GetFloat(name)); }
    float GetFloat(AnimatorName name);

    // Goes to a state at once, at a part of its length.
    void Play(AnimatorName state, int layer = 0, float normalisedTime = 0);
    // Blends into a state over a part of that state's length; 0 is a cut.
    void CrossFade(AnimatorName state, float blend, int layer = 0, float normalisedTime = 0);
    // Ends the state that is playing. Its events still arrive.
    void JumpToEnd(int layer = 0);

    // For who waits for the end of a state: also true when there is no such state, so that nobody waits for ever.
    bool HasEnded(AnimatorName state, int layer = 0);

    // While one state blends into another, the current one is the first.
    AnimatorStateInfo GetCurrentState(int layer = 0);
    AnimatorStateInfo GetNextState(int layer = 0);
    bool IsInTransition(int layer = 0) { return GetNextState(layer).shortNameHash; }

    int GetLayerCount() const;
    // How far the layer covers those before it. It outlasts a deactivation.
    void SetLayerWeight(int layer, float weight);
    float GetSpeed() const { return m_speed; }
    void SetSpeed(float speed);
    // Whether the root bone's way over the ground moves the object instead of the bone.
    bool HasRootMotion() const { return m_rootMotion; }
    void SetRootMotion(bool moves) { m_rootMotion = moves; }

    // Moves time on by hand.
    void Advance(float seconds);

private:
    friend void StepAnimators();
    struct Playing; // the controller at work

    // Starts anew when that is due. False without a controller.
    bool IsReady();
    void Wake();
    void Step(float seconds);
    float* FindParameter(AnimatorName name);
    void SetParameter(AnimatorName name, float value);
    AnimatorStateInfo GetInfo(int layer, bool next);

    void SetTriggerByName(std::string name) { SetTrigger(name); }
    void PlayByName(std::string name) { Play(name); }

    Asset<AnimatorController> m_controller;
    std::shared_ptr<Playing> m_playing; // none without a controller
    float m_speed = 1;
    uint32_t m_activation = 0; // of the object, when it last started anew
    bool m_rootMotion = false;
    bool m_hasStarted = false;
    bool m_isAwake = false;  // there is something to do
    bool m_isListed = false; // among those that are stepped
};

} // namespace engine
