// A small picture of a prize box, with the tag that tells what it mostly holds.
#pragma once
#include "engine/core/Component.h"

#include <string_view>

namespace engine {
class Image;
}

namespace game {

class GachaBoxDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<GachaBoxDisplay>& type);

    void Setup(std::string_view gachaID);

private:
    engine::Ref<engine::Image> m_box;
    engine::Ref<engine::Image> m_tagIcon;
    engine::Ref<engine::Image> m_tagString;
};

} // namespace game
