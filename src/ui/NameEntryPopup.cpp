/*
 * Lets the player type a name, and passes it to the success callback once it holds up. The confirm
 * button follows the field: it is there only while the field has text. Submitting runs
 * FindProblem, whose result is both the term for the error text and the sign whether to go on. The
 * word check uses a ForbiddenWords list found by the current language's name, whose entries Read
 * has split into a word and its open ends.
 */
#include "ui/NameEntryPopup.h"

#include "engine/core/Log.h"
#include "engine/data/Content.h"
#include "engine/data/Translations.h"
#include "engine/display/InputQueue.h"
#include "engine/text/Letters.h"
#include "framework/GeneralHelpers.h"
#include "services/AudioHandler.h"

#include <algorithm>

namespace game {

namespace {

constexpr std::string_view kHidden = "*****"; // in place of a word that nobody should read
constexpr std::string_view kNaughty = "<NAME_ENTRY_NAUGHTY>";

} // namespace

bool ForbiddenWords::Read(engine::JsonReader& reader, const engine::Json& json) {
    std::vector<std::string> words;
    if (!reader.Read(json, words))
        return false;
    for (const std::string& word : words) {
        // "*ab*" becomes "ab", open at both ends. A lone "*" counts only as an opening star, as
        // there is no second character to cut off; it leaves nothing and is skipped. An empty
        // entry would be found in any text.
        std::string_view text = word;
        const bool isOpenBefore = text.starts_with('*'), isOpenAfter = text.size() > 1 && text.ends_with('*');
        text.remove_prefix(isOpenBefore);
        text.remove_suffix(isOpenAfter);
        if (!text.empty())
            m_entries.push_back({engine::ToSmallLetters(text), isOpenBefore, isOpenAfter});
    }
    return true;
}

bool ForbiddenWords::Entry::Matches(std::string_view text) const {
    if (isOpenBefore && isOpenAfter)
        return text.find(word) != std::string_view::npos;
    return isOpenBefore ? text.ends_with(word) : isOpenAfter ? text.starts_with(word) : text == word;
}

bool ForbiddenWords::ContainsProfanity(std::string_view text, bool exact) const {
    const std::string small = engine::ToSmallLetters(text);
    // The loose check ignores the open ends: each entry counts wherever it occurs, even inside a
    // longer word.
    if (!exact)
        return std::ranges::any_of(m_entries, [&](const Entry& entry) { return small.find(entry.word) != std::string::npos; });
    // Cuts the text at spaces: "a b" gives 0 to 1, then 2 to 3, and begin = 4 ends the loop. Two
    // spaces in a row or one at the end yield an empty word, which matches nothing because no
    // entry is empty.
    for (size_t begin = 0; begin <= small.size();) {
        const size_t end = std::min(small.find(' ', begin), small.size());
        const std::string_view word = std::string_view(small).substr(begin, end - begin);
        if (std::ranges::any_of(m_entries, [&](const Entry& entry) { return entry.Matches(word); }))
            return true;
        begin = end + 1;
    }
    return false;
}

void NameEntryPopup::Describe(engine::Describer<NameEntryPopup>& type) {
    type.Base<Popup>()
        .Field<&NameEntryPopup::m_confirmButtonObj>("m_confirmButtonObj")
        .Field<&NameEntryPopup::m_inputField>("m_inputField")
        .Field<&NameEntryPopup::m_errorText>("m_errorText")
        .Field<&NameEntryPopup::m_moveAnim>("m_moveAnim")
        .Action("OnInputFieldValueChanged", &NameEntryPopup::OnInputFieldValueChanged)
        .Action("ButtonSubmitName", &NameEntryPopup::ButtonSubmitName)
        .Action("CloseButtonPressed", &NameEntryPopup::CloseButtonPressed);
}

void NameEntryPopup::WhenEnabled() {
    Popup::WhenEnabled();
    // The field may already hold text when the popup appears, so the button is set for it here and
    // not only after the first change.
    OnInputFieldValueChanged(m_inputField ? m_inputField->GetText() : std::string());
}

void NameEntryPopup::EachFrame() {
    if (m_moveAnim && engine::InputQueue::WantsText())
        m_moveAnim->SetBool("Move", true);
}

void NameEntryPopup::OnInputFieldValueChanged(std::string text) {
    GeneralHelpers::Enable(m_confirmButtonObj.Get(), !text.empty());
}

std::string_view NameEntryPopup::FindProblem(std::string_view name) {
    // The caller trims the name first, so one made of spaces alone arrives here as empty.
    if (name.empty() || name == "'") {
        engine::Log(name.empty() ? "Blank Name" : "Single quote or whitespace as a name");
        return "<NAME_ENTRY_TOO_SHORT>";
    }
    auto words = engine::Asset<ForbiddenWords>::Find(engine::Translations::GetLanguage().name);
    if (!words) {
        engine::LogError("Language " + engine::Translations::GetLanguage().code +
                         " does not have a profanity file. Defaulting to English.");
        // The first language in the list stands in when the current one has no words.
        words = engine::Asset<ForbiddenWords>(engine::Translations::GetLanguages().front().name);
    }
    // The stars are refused as well: ButtonSubmitName puts them into the field after a bad word,
    // and a second press would otherwise submit them as the name.
    if (name != kHidden && !(words && words->ContainsProfanity(name, true)))
        return "";
    engine::Log("Inappropriate Name");
    return kNaughty;
}

void NameEntryPopup::ButtonSubmitName() {
    if (!m_inputField)
        return;
    const std::string name = m_inputField->GetText();
    const std::string_view problem = FindProblem(engine::TrimSpaces(name));
    if (m_errorText) {
        // This runs for a good name too, so that the message of an earlier attempt disappears.
        m_errorText->GetObject().SetActive(!problem.empty());
        m_errorText->SetText(problem);
    }
    // Only a forbidden word is overwritten; a name that is too short stays as typed.
    if (problem == kNaughty)
        m_inputField->SetText(std::string(kHidden));
    if (!problem.empty())
        return;
    engine::Log("Player has chosen name: " + name);
    m_success(name);
}

void NameEntryPopup::CloseButtonPressed() {
    AudioHandler::Play("ui_BRX_button_back");
    Close();
}

} // namespace game
