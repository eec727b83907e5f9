/*
 * Picks fonts by language and role and hands them to texts. SetLanguage raises LanguageChanged;
 * each enabled FontResponder listens to it, asks the manager for the font of its role and sets it
 * on the text beside it. The event is static, so responders can subscribe while there is no
 * manager.
 */
#include "ui/FontManager.h"

#include "engine/data/Translations.h"
#include "engine/text/Font.h"
#include "engine/text/Text.h"

#include <algorithm>

namespace game {

void FontManager::LanguageFont::Describe(engine::Describer<LanguageFont>& type) {
    type.Field<&LanguageFont::Language>("Language").Field<&LanguageFont::Fonts>("Fonts");
}

void FontManager::Describe(engine::Describer<FontManager>& type) {
    type.Base<Component>()
        .Field<&FontManager::m_LanguageFonts>("m_LanguageFonts")
        .Action("SetLanguage", &FontManager::SetLanguage);
}

void FontManager::SetLanguage(const std::string& language) {
    if (engine::Translations::SetLanguage(language))
        engine::Text::SetLanguage(engine::Translations::GetLanguage().code);
    // This comes last because GetFont, which the listeners call, reads the present language from
    // Translations. It is raised even when the language was not changed.
    LanguageChanged.Raise();
}

engine::Asset<engine::Font> FontManager::GetFont(FontUse use) const {
    const auto find = [&](std::string_view language) {
        return std::find_if(m_LanguageFonts.begin(), m_LanguageFonts.end(),
                            [&](const LanguageFont& each) { return each.Language == language; });
    };
    auto fonts = find(engine::Translations::GetLanguage().name);
    // English stands in only for a language without an entry. An entry that lacks a font for this
    // role gives none, and English is not asked.
    if (fonts == m_LanguageFonts.end())
        fonts = find("English");
    return fonts == m_LanguageFonts.end() ? nullptr : fonts->Fonts[size_t(use)];
}

void FontResponder::Describe(engine::Describer<FontResponder>& type) {
    type.Base<Component>().Field<&FontResponder::m_fontUse>("m_fontUse");
}

void FontResponder::WhenEnabled() {
    FontManager::LanguageChanged.Add(engine::Bind<&FontResponder::OnLanguageChanged>(this));
    // The language may have changed while this was disabled and not listening, so it looks once by
    // itself.
    OnLanguageChanged();
}

void FontResponder::WhenDisabled() {
    FontManager::LanguageChanged.Remove(engine::Bind<&FontResponder::OnLanguageChanged>(this));
}

void FontResponder::OnLanguageChanged() {
    const FontManager* manager = FontManager::Instance();
    auto* text = GetComponent<engine::Text>();
    if (auto font = manager ? manager->GetFont(m_fontUse) : nullptr; font && text)
        text->SetFont(std::move(font));
}

} // namespace game
