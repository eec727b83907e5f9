/*
 * Turns the tags in a text into what they stand for. Expansion replaces each tag by a variable's
 * value or a translated term, and repeats this on the result until no tag is left. Localise does
 * it for a text with the variables of the I2Tags beside it, then lets ExtraProcessing finish the
 * markup, which I2TagsFancy uses for bold and line offset by language. Setting a text's own
 * variables has it localised again.
 */
#include "ui/I2Tags.h"

#include "engine/core/Log.h"
#include "engine/data/Translations.h"
#include "engine/text/Text.h"

#include <algorithm>

namespace game {

namespace {

constexpr size_t kMostTags = 100; // at work at once: a term that leads back to itself ends there

void ReplaceAll(std::string& text, std::string_view what, std::string_view with) {
    // The search goes on behind what was put in, so a replacement may contain what it replaces, as
    // the line breaks in ExtraProcessing do. An empty search text would be found again and again
    // and must not be passed.
    for (size_t at = text.find(what); at != std::string::npos; at = text.find(what, at + with.size()))
        text.replace(at, what.size(), with);
}

// The tags are copied with their brackets, as Run changes the text while it goes through them. A
// tag that occurs twice is listed twice.
std::vector<std::string> FindTags(std::string_view text) {
    std::vector<std::string> tags;
    while (const auto tag = engine::FindTermTag(text)) {
        tags.emplace_back(*tag);
        // The found tag is a view into the text, so the distance between the two pointers is where
        // it starts. Cutting to its end lets the next search begin behind it.
        text.remove_prefix(size_t(tag->data() - text.data()) + tag->size());
    }
    return tags;
}

const VariableContext* FindVariable(const StringVariableContextDictionary* variables, std::string_view name) {
    if (!variables)
        return nullptr;
    const auto found = variables->find(name);
    return found == variables->end() ? nullptr : &found->second;
}

StringVariableContextDictionary& GlobalVariables() {
    // It is never deleted, so it can still be used while other static objects are destroyed at
    // exit.
    static auto* variables = new StringVariableContextDictionary;
    return *variables;
}

// One text with all that comes out of it.
class Expansion {
public:
    explicit Expansion(const StringVariableContextDictionary* variables, bool usesGlobals) :
        m_variables(variables), m_usesGlobals(usesGlobals) {}

    // False when there is no end to it.
    bool Run(std::string& text) {
        // This is done anew at each level, so breaks that come out of a term or a variable are
        // turned too.
        ReplaceAll(text, "<br>", "\n");
        ReplaceAll(text, "&nbsp;", "\u00A0");
        const std::vector<std::string> tags = FindTags(text);
        if (tags.empty())
            return true;
        for (const std::string& tag : tags) {
            m_inProgress.push_back(tag);
            ReplaceAll(text, tag, GetValue(tag.substr(1, tag.size() - 2)));
        }
        // If "<A>" stands for "<A>" itself, each level adds one tag, and the 101st ends it. The
        // tags of one text count as well, so a text with 101 of them fails without any loop.
        if (m_inProgress.size() > kMostTags || !Run(text))
            return false;
        // Only this level's tags go, those of the levels above are still being worked on. After a
        // failure nothing is removed, so ListTags can name the tags that led there.
        m_inProgress.resize(m_inProgress.size() - tags.size());
        return true;
    }

    std::string ListTags() const {
        std::string list;
        for (const std::string& tag : m_inProgress)
            list += (list.empty() ? "" : ", ") + tag;
        return list;
    }

private:
    std::string GetValue(const std::string& name) const {
        const VariableContext* variable = FindVariable(m_variables, name);
        // The text's own variable goes before a global one of the same name, and both go before a
        // term. The name comes without its brackets.
        if (!variable && m_usesGlobals)
            variable = FindVariable(&GlobalVariables(), name);
        return variable ? variable->GetValue(name) : std::string(engine::Translations::Get(name));
    }

    const StringVariableContextDictionary* m_variables;
    bool m_usesGlobals;
    std::vector<std::string> m_inProgress;
};

std::optional<std::string> ExpandAll(std::string_view text, Expansion expansion) {
    // The work is done on a copy, because a failed run leaves its text half replaced. Callers then
    // fall back to the text they had.
    std::string result(text);
    if (expansion.Run(result))
        return result;
    engine::LogError("Too many text tags: " + expansion.ListTags());
    return std::nullopt;
}

} // namespace

void VariableContext::Describe(engine::Describer<VariableContext>& type) {
    type.Field<&VariableContext::m_value>("m_value").Field<&VariableContext::m_isTerm>("m_isTerm");
}

std::string VariableContext::GetValue(const std::string& name) const {
    // A callback goes before the stored value, and m_isTerm doesn't matter then. Tags in any of
    // these results are replaced in the next level of Run.
    if (m_valueCallback)
        return m_valueCallback(name);
    return m_isTerm ? std::string(engine::Translations::Get(m_value)) : m_value;
}

void I2Tags::Describe(engine::Describer<I2Tags>& type) {
    type.Base<Component>()
        .Field<&I2Tags::m_relocalizeOnEnable>("m_relocalizeOnEnable")
        .Property<&I2Tags::GetOwnVariables, &I2Tags::SetOwnVariables>("m_variables"); // a copy has its own
}

void I2Tags::WhenEnabled() {
    // This picks up what changed while it was off, such as a global variable, which refreshes no
    // text by itself.
    if (m_relocalizeOnEnable)
        OnModifyLocalization();
}

// Adds the component when the text has none, so the caller can set variables right away. The
// text's object owns it.
I2Tags& I2Tags::Of(engine::Text& text) {
    I2Tags* tags = text.GetComponent<I2Tags>();
    return tags ? *tags : text.GetObject().AddComponent<I2Tags>();
}

void I2Tags::OnModifyLocalization() {
    if (auto* text = GetComponent<engine::Text>())
        text->Localise();
}

void I2Tags::SetVariable(std::string_view name, VariableContext value) {
    if (!m_variables)
        m_variables = std::make_shared<StringVariableContextDictionary>();
    // If the dictionary came through SetVariables, it is shared: the new value is there for all
    // who hold it, but only this text is localised again.
    m_variables->insert_or_assign(std::string(name), std::move(value));
    OnModifyLocalization();
}

void I2Tags::SetVariables(TextVariables variables) {
    m_variables = std::move(variables);
    OnModifyLocalization();
}

StringVariableContextDictionary I2Tags::GetOwnVariables() const {
    return m_variables ? *m_variables : StringVariableContextDictionary();
}
void I2Tags::SetOwnVariables(const StringVariableContextDictionary& variables) {
    // An empty dictionary leaves the present variables alone. Otherwise a copy is made, so that
    // this text shares nothing with the one it came from.
    if (!variables.empty())
        SetVariables(std::make_shared<StringVariableContextDictionary>(variables));
}

// Texts that are already shown keep the old value until they are localised again.
void I2Tags::SetGlobalVariable(std::string_view name, VariableContext value) {
    GlobalVariables().insert_or_assign(std::string(name), std::move(value));
}

std::optional<std::string> I2Tags::Expand(std::string_view text, const StringVariableContextDictionary* variables) {
    return ExpandAll(text, Expansion(variables, true));
}

std::string I2Tags::TranslateText(std::string_view text) {
    // Only terms are looked up here, no variables of either kind. If the expansion fails, the text
    // comes back as it was given.
    return ExpandAll(text, Expansion(nullptr, false)).value_or(std::string(text));
}

std::string I2Tags::Localise(const engine::Text& text, std::string_view written) {
    const I2Tags* tags = text.GetComponent<I2Tags>();
    // A text without this component still gets global variables and terms.
    std::string shown = Expand(written, tags ? tags->m_variables.get() : nullptr).value_or(std::string(written));
    if (tags)
        tags->ExtraProcessing(shown);
    return shown;
}

void I2TagsFancy::LanguageFormat::Describe(engine::Describer<LanguageFormat>& type) {
    type.Field<&LanguageFormat::Language>("Language")
        .Field<&LanguageFormat::LineSpacing>("LineSpacing")
        .Field<&LanguageFormat::BoldOpenTags>("BoldOpenTags")
        .Field<&LanguageFormat::BoldCloseTags>("BoldCloseTags");
}

void I2TagsFancy::Describe(engine::Describer<I2TagsFancy>& type) {
    type.Base<I2Tags>().Field<&I2TagsFancy::m_languageFormats>("m_languageFormats");
}

void I2TagsFancy::ExtraProcessing(std::string& text) const {
    const auto find = [&](std::string_view language) {
        return std::find_if(m_languageFormats.begin(), m_languageFormats.end(),
                            [&](const LanguageFormat& each) { return each.Language == language; });
    };
    auto format = find(engine::Translations::GetLanguage().name);
    // English stands in for a language without a format. If that is missing as well, the text
    // stays as it is, with its plain bold tags.
    if (format == m_languageFormats.end())
        format = find("English");
    if (format == m_languageFormats.end())
        return;
    ReplaceAll(text, "<b>", format->BoldOpenTags);
    ReplaceAll(text, "</b>", format->BoldCloseTags);
    if (format->LineSpacing == 0)
        return;
    char open[32];
    // %g writes at most six significant digits, so the tag fits into the 32 characters.
    std::snprintf(open, sizeof(open), "<voffset=%gem>", double(format->LineSpacing));
    // Each line gets its own pair of tags. With a spacing of 0.5, "a\nb" becomes
    // "<voffset=0.5em>a</voffset>\n<voffset=0.5em>b</voffset>\n". The breaks are replaced before
    // the last one is added, or that one would open a tag that nothing closes.
    ReplaceAll(text, "\n", std::string("</voffset>\n") + open);
    text = open + text + "</voffset>\n";
}

} // namespace game
