// Tells the player, once and in a quiet moment, that progress can't be saved or that an older state was loaded.
#pragma once
#include "engine/core/Component.h"

namespace game {

class ProgressNotice final : public engine::Component {
public:
    static void Describe(engine::Describer<ProgressNotice>& type) { type.Base<Component>(); }
    void EachFrame() override;
};

} // namespace game
