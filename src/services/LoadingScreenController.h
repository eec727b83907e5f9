// Hides a change of scenes from the player.
#pragma once
#include "engine/core/Component.h"

namespace game {

class LoadingScreenController : public engine::Component {
public:
    static void Describe(engine::Describer<LoadingScreenController>& type) { type.Base<Component>(); }

    // They end when it covers the screen, and when it has gone.
    virtual engine::Routine Show() = 0;
    virtual engine::Routine Hide() = 0;
    virtual bool IsVisible() const = 0;
};

} // namespace game
