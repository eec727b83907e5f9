// Tells the player the id by which the makers know him, for questions to them.
#pragma once
#include "engine/core/Component.h"

namespace game {

// Beside a text, or an input field from which it can be copied.
class UserIDDisplay final : public engine::Component {
public:
    static void Describe(engine::Describer<UserIDDisplay>& type);
    void WhenEnabled() override;

private:
    bool m_withLabel = false;
};

} // namespace game
