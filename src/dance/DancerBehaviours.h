// What the states of the dancers' animators do besides moving them.
#pragma once
#include "engine/animation/StateBehaviour.h"
#include "engine/core/Component.h"

namespace game {

// The couple is ready for the next move.
class DanceEnterIdleBehaviour final : public engine::StateBehaviour {
public:
    static void Describe(engine::Describer<DanceEnterIdleBehaviour>& type) { type.Base<StateBehaviour>(); }
    void WhenEntered(engine::Animator& animator) override;
};

// The next line of a talk gets the other gesture.
class AnimTalkBehaviour final : public engine::StateBehaviour {
public:
    static void Describe(engine::Describer<AnimTalkBehaviour>& type) { type.Base<StateBehaviour>(); }
    void WhenEntered(engine::Animator& animator) override;
};

// Whoever stands about draws what to do next.
class MetaEnterIdleBehaviour final : public engine::StateBehaviour {
public:
    static void Describe(engine::Describer<MetaEnterIdleBehaviour>& type) { type.Base<StateBehaviour>(); }
    void WhenLeft(engine::Animator& animator) override;
};

class AnimControlMain;

// On a dancer: hears the events of the clips.
class DancerAnimEventListener final : public engine::Component {
public:
    static void Describe(engine::Describer<DancerAnimEventListener>& type);

private:
    void AnimEvent_AttachCamera(int boneIndex);
    void AnimEvent_DetachCamera();
    void AnimEvent_CameraDim();
    void AnimEvent_DancePause();

    engine::Ref<AnimControlMain> m_ac;
};

} // namespace game
