// Keeps a text true that tells what the player has, such as "<COINS_OWNED>".
#pragma once
#include "engine/core/Component.h"

namespace game {

// Beside the text.
class InventoryText final : public engine::Component {
public:
    static void Describe(engine::Describer<InventoryText>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

    // The variables COINS_OWNED, DIAMONDS_OWNED and STARS_OWNED, for all texts.
    static void DefineVariables();

private:
    bool Refresh();
};

} // namespace game
