// Other fonts for languages that need them. The fonts' own chains help out with single characters; this is for whole alphabets.
#pragma once
#include "engine/core/Asset.h"
#include "engine/core/Event.h"
#include "framework/Singleton.h"

#include <array>
#include <string>
#include <vector>

namespace engine {
class Font;
} // namespace engine

namespace game {

// The roles of fonts.
enum class FontUse { Main, Handwritten, Alpha54, BebasNeue, Handletterink, HanyiSenti, JRHand, Sallita, Tahu };

class FontManager final : public SceneSingleton<FontManager> {
public:
    struct LanguageFont {
        std::string Language;                             // its name
        std::array<engine::Asset<engine::Font>, 9> Fonts; // by role; none keeps what the text has

        static void Describe(engine::Describer<LanguageFont>& type);
    };
    static void Describe(engine::Describer<FontManager>& type);

    static inline engine::Event<> LanguageChanged;

    // Changes the language if the game has it, and has all texts look at their fonts again.
    void SetLanguage(const std::string& language);
    // For the present language, or for English when it has no fonts of its own; none when the text keeps its font.
    engine::Asset<engine::Font> GetFont(FontUse use) const;

private:
    std::vector<LanguageFont> m_LanguageFonts;
};

// Gives the text beside it the font of its role.
class FontResponder final : public engine::Component {
public:
    static void Describe(engine::Describer<FontResponder>& type);
    void WhenEnabled() override;
    void WhenDisabled() override;

private:
    void OnLanguageChanged();

    FontUse m_fontUse = FontUse::Main;
};

} // namespace game

template <>
struct engine::EnumerationNames<game::FontUse> {
    static constexpr EnumerationValue values[] = {{"Main", 0},      {"Handwritten", 1},   {"Alpha54", 2},
                                                  {"BebasNeue", 3}, {"Handletterink", 4}, {"HanyiSenti", 5},
                                                  {"JRHand", 6},    {"Sallita", 7},       {"Tahu", 8}};
};
