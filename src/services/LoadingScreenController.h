// Hides a change of scenes from the player.
#pragma once
#include "engine/core/Component.h"

#include <string_view>

namespace game {

class LoadingScreenController : public engine::Component {
public:
    static void Describe(engine::Describer<LoadingScreenController>& type) { type.Base<Component>(); }

    // They end when it covers the screen, and when it has gone.
    virtual engine::Routine Show() = 0;
    virtual engine::Routine Hide() = 0;
    virtual bool IsVisible() const = 0;
};

// Beside an animator with the states "Show" and "Hide". Its object is active while it can be seen.
class CurtainLoadingScreen final : public LoadingScreenController {
public:
    static void Describe(engine::Describer<CurtainLoadingScreen>& type) { type.Base<LoadingScreenController>(); }
    engine::Routine Show() override;
    engine::Routine Hide() override;
    bool IsVisible() const override { return GetObject().IsActiveInHierarchy(); }

private:
    engine::Routine Play(std::string_view state);
};

} // namespace game
