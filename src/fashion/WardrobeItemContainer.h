// One thing in the wardrobe's grid: its picture, why it is locked, or what it costs.
#pragma once
#include "engine/core/Component.h"

namespace game {

class WardrobeItemContainer final : public engine::Component {
public:
    static void Describe(engine::Describer<WardrobeItemContainer>& type);
};

} // namespace game
