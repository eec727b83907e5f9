/*
 * Edits one line of UTF-8 text, with the caret kept as a byte offset. Being selected starts the
 * editing; after that typed text and erasing keys go through Change, which lets SetText show the
 * text and tell the listeners before it places the caret. Each change of text, caret or selection
 * ends in ShowCaret, which starts the blinking afresh. Being deselected or disabled ends the
 * editing and raises m_onEnded.
 */
#include "engine/text/InputField.h"

#include "engine/canvas/Input.h"
#include "engine/text/Letters.h"

#include <algorithm>

namespace engine {

namespace {
constexpr double kBlinkSeconds = 0.5;

// As layouts count them.
size_t CountCodes(std::string_view text) {
    // Counts the bytes that begin a code point; the others in UTF-8 have the form 10xxxxxx. An "é"
    // of two bytes counts once.
    return size_t(std::count_if(text.begin(), text.end(), [](char byte) { return (uint8_t(byte) & 0xC0) != 0x80; }));
}

size_t GetNext(std::string_view text, size_t place) {
    const std::vector<size_t> ends = FindCharacterEnds(text);
    // The first end behind the place. In "aé" the characters end at 1 and 3, so from 1 it goes to
    // 3; at the end of the text it stays.
    const auto next = std::upper_bound(ends.begin(), ends.end(), place);
    return next == ends.end() ? text.size() : *next;
}

size_t GetPrevious(std::string_view text, size_t place) {
    const std::vector<size_t> ends = FindCharacterEnds(text);
    // The last end before the place: in "aé" from 3 back to 1, and from 1 to 0.
    const auto end = std::lower_bound(ends.begin(), ends.end(), place);
    return end == ends.begin() ? 0 : *(end - 1);
}
} // namespace

void InputField::Describe(Describer<InputField>& type) {
    type.Base<Control>()
        .Field<&InputField::m_text>("text")
        .Field<&InputField::m_label>("label")
        .Field<&InputField::m_placeholder>("placeholder")
        .Field<&InputField::m_caret>("caret")
        .Field<&InputField::m_characterLimit>("characterLimit")
        .Field<&InputField::m_readOnly>("readOnly")
        .Field<&InputField::m_onSelected>("onSelected")
        .Field<&InputField::m_onChanged>("onChanged")
        .Field<&InputField::m_onEnded>("onEnded")
        .Field<&InputField::m_onConfirmed>("onConfirmed");
}

void InputField::SetText(std::string text, bool notify) {
    // The same text again raises no event and leaves the caret alone, so a listener may set it
    // without starting a circle.
    if (m_text == text)
        return;
    m_text = std::move(text);
    // The old offset could lie beyond the new text or inside one of its characters.
    m_caretPlace = m_text.size();
    ShowText();
    if (notify)
        m_onChanged.Raise(m_text);
}

void InputField::WhenEnabled() {
    Control::WhenEnabled();
    // The player's "<b>" has to stay three characters, or the caret's count of codes would not fit
    // the label's layout.
    if (Text* label = m_label.Get())
        label->SetRichText(false);
    ShowText();
}

void InputField::WhenDisabled() {
    Control::WhenDisabled();
    if (!m_isEditing)
        return;
    PointerEvent event;
    WhenDeselected(event); // nobody else tells a component that is off
    Input::Select(nullptr);
}

void InputField::WhenSelected(PointerEvent& /*event*/) {
    if (m_readOnly || !CanBeUsed())
        return;
    m_isEditing = true;
    m_caretPlace = m_text.size();
    InputQueue::SetWantsText(true);
    SetSelected(true);
    ShowText();
    m_onSelected.Raise();
}

void InputField::WhenDeselected(PointerEvent& /*event*/) {
    // The flag is cleared first, so that ShowText hides the caret and a second call, as
    // WhenDisabled may cause, doesn't raise the event again.
    if (!std::exchange(m_isEditing, false))
        return;
    InputQueue::SetWantsText(false);
    SetSelected(false);
    ShowText();
    m_onEnded.Raise(m_text);
}

void InputField::WhenTyped(const std::string& text) {
    if (!m_isEditing)
        return;
    std::string added = TakeDrawn(text);
    if (m_characterLimit > 0) {
        const size_t taken = FindCharacterEnds(m_text).size();
        // Code may have set a text longer than the limit. With 7 characters and a limit of 5 the
        // difference would wrap round to a huge number, so the room is 0.
        const size_t room = size_t(m_characterLimit) > taken ? size_t(m_characterLimit) - taken : 0;
        // Drops whole characters from the end: with room for 2, five typed ones lose the last
        // three.
        while (FindCharacterEnds(added).size() > room)
            added.resize(GetPrevious(added, added.size()));
    }
    std::string whole = m_text;
    whole.insert(m_caretPlace, added);
    Change(whole, m_caretPlace + added.size());
}

std::string InputField::TakeDrawn(std::string_view text) const {
    // Without a label, or with one that has no font, the default font decides.
    const Font& font = m_label && m_label->GetFont() ? *m_label->GetFont() : Font::GetDefault();
    std::string drawn;
    size_t begin = 0;
    for (const size_t end : FindCharacterEnds(text)) {
        const std::string_view character = text.substr(begin, end - begin);
        // Leaves out control characters such as line breaks and tabs. Without the cast, bytes
        // above 127 could be negative and count as such too.
        if (uint8_t(character.front()) >= ' ' && font.Draws(character))
            drawn += character;
        begin = end;
    }
    return drawn;
}

bool InputField::WhenKeyPressed(const KeyInput& input) {
    if (!m_isEditing)
        return false;
    // Removes the bytes between two places and leaves the caret at the first. At either end of the
    // text both places are the same, so nothing changes and no event is raised.
    const auto erase = [&](size_t from, size_t to) { Change(m_text.substr(0, from) + m_text.substr(to), from); };
    const auto moveTo = [&](size_t place) {
        m_caretPlace = place;
        ShowCaret();
    };
    switch (input.key) {
    case Key::Enter:
        // The selection goes first, so that the end of the editing is told before the
        // confirmation.
        Input::Select(nullptr);
        m_onConfirmed.Raise();
        break;
    case Key::Back:
        Input::Select(nullptr);
        break;
    case Key::Backspace:
        erase(GetPrevious(m_text, m_caretPlace), m_caretPlace);
        break;
    case Key::Delete:
        erase(m_caretPlace, GetNext(m_text, m_caretPlace));
        break;
    case Key::Left:
        moveTo(GetPrevious(m_text, m_caretPlace));
        break;
    case Key::Right:
        moveTo(GetNext(m_text, m_caretPlace));
        break;
    case Key::Home:
        moveTo(0);
        break;
    case Key::End:
        moveTo(m_text.size());
        break;
    default: // letters come as text
        break;
    }
    // While editing, it claims even the keys it has no use for.
    return true;
}

void InputField::Change(const std::string& text, size_t caret) {
    // SetText moves the caret to the end and calls the listeners, so the wanted place can only be
    // set afterwards. If a listener put in another text, that offset may not fit it.
    SetText(text);
    if (m_text != text)
        return; // a listener knew better
    m_caretPlace = caret;
    ShowCaret();
}

void InputField::ShowText() {
    if (Text* label = m_label.Get())
        label->SetText(m_text);
    if (SceneObject* placeholder = m_placeholder.Get())
        placeholder->SetActive(m_text.empty() && !m_isEditing);
    ShowCaret();
}

void InputField::ShowCaret() {
    // A routine still running from before would hide the caret in its own rhythm. Started anew, it
    // leaves the caret visible for the first half second after each move.
    m_blinking.Stop();
    TellPlace();
    SceneObject* caret = m_caret.Get();
    if (!caret)
        return;
    caret->SetActive(m_isEditing);
    if (!m_isEditing || !m_label || !caret->FindRect())
        return;
    // The layout counts codes, not bytes: behind "né" the caret is at byte 3 but at code 2. The
    // label must have the current text by now, so ShowText sets that first.
    const Rect place = m_label->GetLayout().GetCharacterRect(CountCodes(std::string_view(m_text).substr(0, m_caretPlace)));
    caret->GetTransform().SetPosition(m_label->GetTransform().TransformPoint({place.x, place.Centre().y, 0}));
    caret->FindRect()->SetSize(Axis::Vertical, place.height);
    m_blinking = StartRoutine(Blink());
}

void InputField::TellPlace() const {
    if (!m_isEditing || !GetObject().FindRect())
        return;
    const std::array<Vector3, 4> corners = GetObject().FindRect()->GetWorldCorners();
    // Corners 0 and 2 lie opposite each other, so their difference is the size.
    InputQueue::SetTextPlace({corners[0].x, corners[0].y, corners[2].x - corners[0].x, corners[2].y - corners[0].y});
}

Routine InputField::Blink() {
    // Begins with false because ShowCaret has just shown the caret; the first change has to hide
    // it.
    for (bool isShown = false;; isShown = !isShown) {
        co_yield Seconds(kBlinkSeconds);
        TellPlace(); // it may make room for a keyboard
        if (m_caret)
            m_caret->SetActive(isShown);
    }
}

} // namespace engine
