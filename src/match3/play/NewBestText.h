// Tells by how much the results beat the player's best score of the level; hides itself when they don't.
#pragma once
#include "engine/core/Component.h"

namespace game {

// On a text below the results.
class NewBestText final : public engine::Component {
public:
    static void Describe(engine::Describer<NewBestText>& type);
    void WhenEnabled() override;
};

} // namespace game
