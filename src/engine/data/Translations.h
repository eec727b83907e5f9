// What the game says, in each language that content/data/Languages.json lists: content/texts/English.json has {"TERM": "text"}.
#pragma once
#include "engine/core/Event.h"

#include <optional>
#include <span>
#include <string>
#include <string_view>

namespace engine {

struct Language {
    std::string name; // "Greek", also the name of its file
    std::string code; // "el"
};

struct Translations {
    // The first one is the game's own: it also helps out with terms that another language lacks.
    static std::span<const Language> GetLanguages();
    static const Language& GetLanguage();
    // By name. An unknown one is refused.
    static bool SetLanguage(std::string_view name);
    // After the language has changed.
    static Event<>& OnLanguageChanged();

    static bool Has(std::string_view term);
    // The text, or the term itself when there is none. It holds until the language changes.
    static std::string_view Get(std::string_view term);
    // The text with each "<TERM>" in it replaced, also those that come with the translations.
    static std::string ReplaceTerms(std::string_view text);

    // Forgets all that was read.
    static void Reload();
};

// "<PLAY>" in a text, with its brackets. Markup such as "<b>" begins with a small letter and is no such tag.
std::optional<std::string_view> FindTermTag(std::string_view text);

} // namespace engine
