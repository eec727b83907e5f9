// Brings pictures to the graphics card while the menu rests, so that the screens that show them come whole at the first visit.
#pragma once
#include "engine/core/Component.h"
#include "engine/display/Texture.h"

namespace game {

class PicturesAhead final : public engine::Component {
public:
    static void Describe(engine::Describer<PicturesAhead>& type);
    void EachFrame() override;

private:
    std::vector<engine::Asset<engine::Texture>> m_pages; // of sprites
};

} // namespace game
