// Brings pictures to the graphics card before they are seen, so that the screens that show them come whole. The menu's have time
// until it rests.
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
    bool m_whileLoading = false;                         // for what is seen as soon as its scene is
};

} // namespace game
