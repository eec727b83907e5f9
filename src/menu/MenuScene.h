// Tells the game that the menu has begun.
#pragma once
#include "engine/core/Component.h"

namespace game {

class MenuScene final : public engine::Component {
public:
    static void Describe(engine::Describer<MenuScene>& type);
    void WhenStarted() override;
};

} // namespace game
