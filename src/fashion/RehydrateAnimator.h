// Lets an animator go on where it was after its object was switched off for a while, which otherwise starts it anew.
#pragma once
#include "engine/core/Component.h"

namespace engine {
class Animator;
} // namespace engine

namespace game {

class RehydrateAnimator final : public engine::Component {
public:
    static void Describe(engine::Describer<RehydrateAnimator>& type);
    void WhenStarted() override;
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    struct State {
        uint32_t shortNameHash;
        float normalisedTime;
    };
    engine::Ref<engine::Animator> _animator;
    std::vector<State> _stateInfoByLayer;
    std::vector<float> _parameterValues; // in the order of the controller
};

} // namespace game
