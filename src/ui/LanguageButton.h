// The player's language.
#pragma once
#include "engine/canvas/Toggle.h"

#include <string>

namespace game {

// Beside the toggle of one language in the settings.
class LanguageButton final : public engine::Component {
public:
    static void Describe(engine::Describer<LanguageButton>& type);
    void WhenEnabled() override;
    void WhenCreated() override;

    // Speaks the language that was chosen last, or else the device's if the game knows it. For the start.
    static void RestoreLanguage();

private:
    void OnChanged(bool isOn);

    std::string m_language; // its name, as "Greek"
};

} // namespace game
