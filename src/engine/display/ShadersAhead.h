// Builds the shaders of surfaces while the player looks at something else.
#pragma once
#include "engine/core/Component.h"

namespace engine {

// In a scene that is there before any place: one in a frame, since each takes long.
class ShadersAhead final : public Component {
public:
    static void Describe(Describer<ShadersAhead>& type) { type.Base<Component>(); }
    void EachFrame() override;

private:
    bool m_hasBeenShown = false; // the first picture doesn't wait for it
};

} // namespace engine
