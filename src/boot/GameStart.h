// Opens the menu as soon as the player's profile is there.
#pragma once
#include "engine/core/Component.h"

namespace game {

class GameStart final : public engine::Component {
public:
    static void Describe(engine::Describer<GameStart>& type) { type.Base<Component>(); }
    void WhenStarted() override { StartRoutine(Run()); }

private:
    engine::Routine Run();
    engine::Routine AskBackend();
};

} // namespace game
