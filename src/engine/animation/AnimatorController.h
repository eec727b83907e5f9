// What an animator can play: states, and what leads from one to the next.
#pragma once
#include "engine/animation/AnimationClip.h"
#include "engine/animation/StateBehaviour.h"

#include <memory>
#include <string>
#include <vector>

namespace engine {

// Instead of the index of a state or parameter that does not exist.
constexpr size_t kNoSuchIndex = ~size_t(0);

struct AnimatorParameter {
    enum class Kind : uint8_t { Bool, Integer, Float, Trigger };

    std::string name;
    uint32_t hash;
    Kind kind;
    float start; // what it is until somebody sets it
};

struct AnimatorCondition {
    enum class Test : uint8_t { Equal, NotEqual, Less, LessOrEqual, Greater, GreaterOrEqual };

    size_t parameter;
    Test test;
    float value;
};

struct AnimatorTransition {
    static constexpr float kAnyTime = -1;

    size_t state = 0;
    std::vector<AnimatorCondition> conditions; // all must hold
    float exitTime = kAnyTime;                 // the part of the old state that must be over
    float blend = 0;                           // seconds

    static void Describe(Describer<AnimatorTransition>& type);
};

struct AnimatorState {
    std::string name;
    uint32_t hash = 0;
    Asset<AnimationClip> clip; // none for a state that only waits
    float speed = 1;
    size_t speedParameter = kNoSuchIndex; // multiplies the speed
    bool loops = false;
    std::vector<AnimatorTransition> transitions;
    std::vector<std::unique_ptr<StateBehaviour>> behaviours;
    // Which of the controller's addresses each track of the clip sets; behind them those of the clip's bones.
    std::vector<size_t> addresses;

    static void Describe(Describer<AnimatorState>& type);
};

struct AnimatorLayer {
    std::string name;
    float weight = 1;
    bool isAdditive = false;           // adds to the layers below how far its clips differ from the object at rest
    std::vector<AnimatorState> states; // it starts with the first one
    std::vector<AnimatorTransition> fromAnyState;

    static void Describe(Describer<AnimatorLayer>& type);
};

// docs/animation.md describes the files. Assets of this type are content/animations/NAME.json.
class AnimatorController {
public:
    // False when something did not fit; the rest holds.
    bool Read(JsonReader& reader, const Json& json);

    const std::vector<AnimatorParameter>& GetParameters() const { return m_parameters; }
    const std::vector<AnimatorLayer>& GetLayers() const { return m_layers; }
    // Everything that any of its clips sets.
    const std::vector<AnimatedAddress>& GetAddresses() const { return m_addresses; }

    // Both give kNoSuchIndex for an unknown name.
    size_t FindParameter(uint32_t hash) const;
    size_t FindState(size_t layer, uint32_t hash) const;

private:
    class Reader;

    std::vector<AnimatorParameter> m_parameters;
    std::vector<AnimatorLayer> m_layers;
    std::vector<AnimatedAddress> m_addresses;
};

} // namespace engine
