/*
 * Chooses the language of the game and remembers it by name. A toggle that is switched on and
 * RestoreLanguage both go through Speak, so the two have the same effect.
 */
#include "ui/LanguageButton.h"

#include "engine/data/BuildFacts.h"
#include "engine/data/Preferences.h"
#include "engine/data/Translations.h"
#include "engine/text/Text.h"
#include "ui/FontManager.h"

namespace game {

using engine::Translations;

namespace {

constexpr std::string_view kPreference = "Language";

// A font manager takes over the whole change if there is one. Otherwise the texts get the new code
// only after the translations have accepted the name.
void Speak(const std::string& language) {
    if (FontManager* const fonts = FontManager::Instance())
        fonts->SetLanguage(language);
    else if (Translations::SetLanguage(language))
        engine::Text::SetLanguage(Translations::GetLanguage().code);
}

// Compares codes but returns a name, because preferences and buttons hold names. An unknown code
// gives the first language, so the list must not be empty.
std::string FindDeviceLanguage() {
    const std::string code = engine::BuildFacts::GetDeviceLanguage();
    for (const engine::Language& language : Translations::GetLanguages())
        if (language.code == code)
            return language.name;
    return Translations::GetLanguages().front().name;
}

} // namespace

void LanguageButton::Describe(engine::Describer<LanguageButton>& type) {
    type.Base<Component>().Field<&LanguageButton::m_language>("m_language");
}

void LanguageButton::RestoreLanguage() {
    Speak(engine::Preferences::GetText(kPreference, FindDeviceLanguage()));
}

void LanguageButton::WhenCreated() {
    if (auto* const toggle = GetComponent<engine::Toggle>())
        toggle->OnChanged().Add(engine::Bind<&LanguageButton::OnChanged>(this));
}

void LanguageButton::WhenEnabled() {
    if (auto* const toggle = GetComponent<engine::Toggle>())
        toggle->SetOn(Translations::GetLanguage().name == m_language, false);
}

void LanguageButton::OnChanged(bool isOn) {
    // A toggle that goes off chooses nothing, so only the one that goes on speaks and saves.
    if (!isOn)
        return;
    Speak(m_language);
    engine::Preferences::SetText(kPreference, m_language);
    engine::Preferences::Save();
}

} // namespace game
