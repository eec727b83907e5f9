// Hides a change of scenes from the player.
#pragma once
#include "engine/core/Component.h"

#include <string_view>

namespace game {

// Beside an animator with the states "Show" and "Hide". Its object is active while it can be seen.
class LoadingScreenController final : public engine::Component {
public:
    static void Describe(engine::Describer<LoadingScreenController>& type);

    // They end with their animation.
    engine::Routine Show();
    engine::Routine Hide();

private:
    engine::Routine Play(std::string_view state);
};

} // namespace game
