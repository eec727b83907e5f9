// What is heard when the button beside it is pressed.
#pragma once
#include "engine/canvas/InputTarget.h"

namespace game {

class ButtonSound final : public engine::InputTarget {
public:
    static void Describe(engine::Describer<ButtonSound>& type);
    void WhenClicked(engine::PointerEvent& event) override;

private:
    std::string m_sound = "ui_BRX_button_generic";
};

} // namespace game
