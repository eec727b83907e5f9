// Below the diary's last page: what is left to do for somebody who has read it all.
#pragma once
#include "engine/core/Component.h"

namespace engine {
class Text;
} // namespace engine

namespace game {

class WhatWaits final : public engine::Component {
public:
    static void Describe(engine::Describer<WhatWaits>& type);
    void WhenEnabled() override;

private:
    engine::Ref<engine::Text> m_text;
};

} // namespace game
