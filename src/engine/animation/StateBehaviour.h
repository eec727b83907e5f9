// Code that runs when animators enter or leave a state.
#pragma once
#include "engine/core/Describe.h"

namespace engine {

class Animator;

// Named in the state's data, with its described members as settings. All animators of a controller share one: it keeps no state
// of its own.
class StateBehaviour : public Object {
public:
    static void Describe(Describer<StateBehaviour>& type);

    // The state has begun, or blends in.
    virtual void WhenEntered(Animator& /*animator*/) {}
    // The next state has taken over completely.
    virtual void WhenLeft(Animator& /*animator*/) {}
};

} // namespace engine
