// The clockwork of an animator: which states play, how far they are, and what leads to the next one. It knows no objects.
#pragma once
#include "engine/animation/AnimatorController.h"

#include <vector>

namespace engine {

class AnimatorMachine {
public:
    struct Playback {
        const AnimatorState* state = nullptr;
        double time = 0; // in lengths of the state; one that doesn't loop stays at 1
        double pass = 0; // whole lengths that are over
        size_t nextEvent = 0;

        float GetClipSeconds() const;
    };
    struct Layer {
        explicit Layer(const AnimatorLayer& data_) : data(&data_), weight(data_.weight) {}

        const AnimatorLayer* data;
        float weight;
        Playback current;
        Playback next; // without a state unless it blends in
        double blendSeconds = 0;
        double blended = 0; // 0 to 1
        bool leavesByItself = false;
        bool isInterrupted = false; // the current state stands still since the blend was cut short
    };
    // What is to be called once the values are set: an event, or the behaviours of a state.
    struct Notice {
        enum class Kind : uint8_t { Entered, Left, Event } kind;
        const AnimatorState* state;
        const AnimationEvent* event = nullptr;
    };

    explicit AnimatorMachine(const AnimatorController& controller);
    // Parameters and states as the controller has them. The weights of the layers stay.
    void Restart();

    std::vector<float>& GetParameters() { return m_parameters; }
    std::vector<Layer>& GetLayers() { return m_layers; }
    const std::vector<Layer>& GetLayers() const { return m_layers; }
    // In the order in which they came up. Whoever makes the calls takes them off the list.
    std::vector<Notice>& GetNotices() { return m_notices; }

    void Step(double seconds);
    // Whether nothing will happen before somebody sets something.
    bool IsAtRest() const;
    // What leaves by itself, at its exit time, has all its events called.
    void Change(Layer& layer, const AnimatorState& state, double blendSeconds, double time, bool byItself = false);
    void JumpToEnd(Layer& layer);
    double GetLength(const AnimatorState& state) const; // seconds at its speed; endless when that is 0

    // How far the root bones went since the last call.
    Vector3 TakeRootMove() { return std::exchange(m_rootMove, Vector3(0, 0, 0)); }

private:
    struct Exit {
        const AnimatorTransition* transition = nullptr;
        double seconds = 0;
    };

    void StepLayer(Layer& layer, double seconds);
    // False when the blend goes on.
    bool Blend(Layer& layer, double& seconds);
    void FinishBlend(Layer& layer);
    void MoveOn(Playback& playback, double seconds, double weight);
    void RaiseEvents(Playback& playback, double clipSeconds);
    void Start(Playback& playback, const AnimatorState& state, double time);
    void Leave(const Layer& layer);

    Exit FindExit(const Layer& layer) const;
    double GetSecondsUntil(const AnimatorTransition& transition, const Playback& playback) const;
    bool Holds(const AnimatorCondition& condition) const;
    bool IsTrigger(const AnimatorCondition& condition) const;
    void Take(Layer& layer, const AnimatorTransition& transition);

    const AnimatorController& m_controller;
    std::vector<float> m_parameters;
    std::vector<Layer> m_layers;
    std::vector<Notice> m_notices;
    Vector3 m_rootMove{0, 0, 0};
};

} // namespace engine
