// Fills terms and variables into texts. Every text does so by itself; a text with variables of its own has this component beside
// it.
#pragma once
#include "engine/core/Component.h"
#include "ui/VariableContext.h"

#include <optional>
#include <string_view>
#include <vector>

namespace engine {
class Text;
} // namespace engine

namespace game {

class I2Tags : public engine::Component {
public:
    static void Describe(engine::Describer<I2Tags>& type);
    void WhenEnabled() override;

    // The component beside that text, added where there is none.
    static I2Tags& Of(engine::Text& text);

    // Shows the text anew: after a change of variables that it shares, or of what their callbacks tell.
    void OnModifyLocalization();
    // Replaces the variable, and the text shows it.
    void SetVariable(std::string_view name, VariableContext value);
    // Takes a set that others may share; none empties it.
    void SetVariables(TextVariables variables);

    // For all texts. What a text has of its own comes first, terms come last.
    static void SetGlobalVariable(std::string_view name, VariableContext value);

    // The text with all its tags filled in, also those that come with the values. None, with an error in the log, when that does
    // not end.
    static std::optional<std::string> Expand(std::string_view text, const StringVariableContextDictionary* variables);
    // The same with terms alone.
    static std::string TranslateText(std::string_view text);

    // What texts show: the localiser of engine::Text.
    static std::string Localise(const engine::Text& text, std::string_view written);

    // A last step for texts of this kind.
    virtual void ExtraProcessing(std::string& /*text*/) const {}

private:
    StringVariableContextDictionary GetOwnVariables() const;
    void SetOwnVariables(const StringVariableContextDictionary& variables);

    TextVariables m_variables;
    bool m_relocalizeOnEnable = false;
};

// Changes bold words and the height of lines where a language needs it.
class I2TagsFancy final : public I2Tags {
public:
    struct LanguageFormat {
        std::string Language;  // its name
        float LineSpacing = 0; // in ems
        std::string BoldOpenTags;
        std::string BoldCloseTags;

        static void Describe(engine::Describer<LanguageFormat>& type);
    };
    static void Describe(engine::Describer<I2TagsFancy>& type);
    void ExtraProcessing(std::string& text) const override;

private:
    std::vector<LanguageFormat> m_languageFormats;
};

} // namespace game
