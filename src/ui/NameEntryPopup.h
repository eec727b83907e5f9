// Asks the player for a name.
#pragma once
#include "engine/animation/Animator.h"
#include "engine/text/InputField.h"
#include "ui/Popup.h"

#include <string>
#include <vector>

namespace game {

// Words that no name may have. "word" is the word itself, "word*" its beginning, "*word" its end, "*word*" any part.
class ForbiddenWords {
public:
    bool Read(engine::JsonReader& reader, const engine::Json& json);
    // Word by word, or else any of them anywhere: for texts without spaces.
    bool ContainsProfanity(std::string_view text, bool exact) const;

private:
    struct Entry {
        std::string word; // in small letters
        bool isOpenBefore;
        bool isOpenAfter;
        bool Matches(std::string_view text) const;
    };
    std::vector<Entry> m_entries;
};

class NameEntryPopup final : public Popup {
public:
    static void Describe(engine::Describer<NameEntryPopup>& type);
    void WhenEnabled() override;
    void EachFrame() override;

    // Gets a name that is good. The popup stays until the caller closes it.
    void SetSuccess(const engine::Delegate<const std::string&>& callback) { m_success = callback; }
    engine::InputField* GetInputField() const { return m_inputField.Get(); }

    void ButtonSubmitName();
    void CloseButtonPressed();

private:
    void OnInputFieldValueChanged(std::string text);
    // The term that tells what is wrong with the name; empty for a good one.
    static std::string_view FindProblem(std::string_view name);

    engine::Ref<engine::SceneObject> m_confirmButtonObj;
    engine::Ref<engine::InputField> m_inputField;
    engine::Ref<engine::Text> m_errorText;
    engine::Ref<engine::Animator> m_moveAnim; // makes room for the keyboard
    engine::Delegate<const std::string&> m_success;
};

} // namespace game
