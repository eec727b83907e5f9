/*
 * Looks up terms in the texts of the current language, then in those of the first language, and
 * replaces tags like <PLAY> within longer texts. All functions share one state, which is read at
 * the first use. An empty list of languages means that it has to be read, and Reload relies on
 * this. Views and pointers into the texts hold only until the language changes or the state is
 * read again.
 */
#include "engine/data/Translations.h"

#include "engine/data/Content.h"

#include <algorithm>
#include <unordered_map>

namespace engine {

namespace {

// Being transparent, it lets a string_view be looked up without making a string.
struct TermHash {
    using is_transparent = void;
    size_t operator()(std::string_view term) const { return std::hash<std::string_view>()(term); }
};
using Terms = std::unordered_map<std::string, std::string, TermHash, std::equal_to<>>;

struct State {
    std::vector<Language> languages;
    // An index into languages. At 0 the translated terms stay empty, as own has them.
    size_t current = 0;
    Terms own;        // of the game's own language
    Terms translated; // of the current one, when that is another
    Event<> changed;
};

Terms ReadTerms(const Language& language) {
    Terms terms;
    auto file = ReadContent("texts", language.name);
    if (!file)
        return terms;
    for (const auto& [term, text] : file->json.GetMembers()) {
        if (!text.IsText())
            file->reader.Report(text, "\"" + term + "\" is no text");
        terms.emplace(term, text.GetText());
    }
    return terms;
}

void ReadLanguages(State& state) {
    if (const auto file = ReadContent("data", "Languages"))
        for (const Json& language : file->json.GetItems())
            state.languages.push_back({language["name"].GetText(), language["code"].GetText()});
    // The list must not stay empty: the first entry is used below, and TheState would read
    // everything again at each call.
    if (state.languages.empty())
        state.languages.push_back({"English", "en"});
    state.own = ReadTerms(state.languages.front());
}

State& TheState() {
    static auto* state = new State;
    if (state->languages.empty())
        ReadLanguages(*state);
    return *state;
}

const std::string* Find(std::string_view term) {
    const State& state = TheState();
    if (const auto found = state.translated.find(term); found != state.translated.end())
        return &found->second;
    const auto found = state.own.find(term);
    return found == state.own.end() ? nullptr : &found->second;
}

// A term whose text leads back to itself ends here.
constexpr int kDeepest = 20;

void Append(std::string& result, std::string_view text, int depth) {
    // At the deepest level the rest is added as it stands, tags included.
    while (const auto tag = depth < kDeepest ? FindTermTag(text) : std::nullopt) {
        const size_t begin = size_t(tag->data() - text.data());
        result += text.substr(0, begin);
        // The brackets are cut off: of the 6 characters of "<PLAY>", the 4 from index 1 remain.
        // The text found may hold tags of its own. A term without a text appears as its bare name.
        Append(result, Translations::Get(tag->substr(1, tag->size() - 2)), depth + 1);
        text.remove_prefix(begin + tag->size());
    }
    result += text;
}

} // namespace

std::span<const Language> Translations::GetLanguages() {
    return TheState().languages;
}
const Language& Translations::GetLanguage() {
    return TheState().languages[TheState().current];
}
Event<>& Translations::OnLanguageChanged() {
    return TheState().changed;
}

bool Translations::SetLanguage(std::string_view name) {
    State& state = TheState();
    const auto found =
        std::find_if(state.languages.begin(), state.languages.end(), [&](const Language& each) { return each.name == name; });
    if (found == state.languages.end())
        return false;
    const size_t index = size_t(found - state.languages.begin());
    // Choosing the current language again neither reads its file nor raises the event.
    if (std::exchange(state.current, index) == index)
        return true;
    state.translated = index ? ReadTerms(*found) : Terms();
    // Raised last, so that listeners already get the new texts.
    state.changed.Raise();
    return true;
}

bool Translations::Has(std::string_view term) {
    // Also true when only the first language has the term.
    return Find(term);
}

std::string_view Translations::Get(std::string_view term) {
    const std::string* text = Find(term);
    // Without a text, the view is the caller's own term and lives no longer than that.
    return text ? *text : term;
}

std::string Translations::ReplaceTerms(std::string_view text) {
    std::string result;
    Append(result, text, 0);
    return result;
}

void Translations::Reload() {
    State& state = TheState();
    state.languages.clear();
    state.translated.clear();
    // Back to the first language, as the old index may not fit the new list. The event is not
    // raised, and the files are read at the next use.
    state.current = 0;
}

std::optional<std::string_view> FindTermTag(std::string_view text) {
    static constexpr std::string_view kFirst = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_";
    static constexpr std::string_view kOthers = "ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789_abcdefghijklmnopqrstuvwxyz- ";
    for (size_t begin = text.find('<'); begin != std::string_view::npos; begin = text.find('<', begin + 1)) {
        // The first test keeps the second from looking past the end. A small letter after the
        // bracket, as in "<b>", makes no term.
        if (begin + 1 == text.size() || kFirst.find(text[begin + 1]) == std::string_view::npos)
            continue;
        const size_t end = text.find_first_not_of(kOthers, begin + 2);
        // A term has at least two characters: in "<OK>" the end is 3, more than 2, while in "<A>"
        // it is 2. After a failure the search goes on at the next bracket, so "<A <PLAY>" still
        // gives "<PLAY>".
        if (end != std::string_view::npos && text[end] == '>' && end > begin + 2)
            return text.substr(begin, end + 1 - begin);
    }
    return std::nullopt;
}

} // namespace engine
