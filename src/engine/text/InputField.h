// One line of text that the player types. It takes only what the label's font can draw.
#pragma once
#include "engine/canvas/Control.h"
#include "engine/data/DesignerEvent.h"
#include "engine/text/Text.h"

namespace engine {

class InputField final : public Control {
public:
    static void Describe(Describer<InputField>& type);
    InputField() : Control(1) {}

    const std::string& GetText() const { return m_text; }
    void SetText(std::string text, bool notify = true);
    // A text that can only be read can't be selected either.
    bool IsReadOnly() const { return m_readOnly; }
    void SetReadOnly(bool readOnly) { m_readOnly = readOnly; }
    bool IsSelected() const { return m_isEditing; }

    DesignerEvent<>& OnSelected() { return m_onSelected; }
    DesignerEvent<std::string>& OnChanged() { return m_onChanged; }
    // The player has finished: by the Enter key or by touching something else.
    DesignerEvent<std::string>& OnEnded() { return m_onEnded; }
    // After that, if it was the Enter key.
    DesignerEvent<>& OnConfirmed() { return m_onConfirmed; }

    void WhenEnabled() override;
    void WhenDisabled() override;
    void WhenSelected(PointerEvent& event) override;
    void WhenDeselected(PointerEvent& event) override;
    void WhenTyped(const std::string& text) override;
    bool WhenKeyPressed(const KeyInput& input) override;

private:
    std::string TakeDrawn(std::string_view text) const;
    void Change(const std::string& text, size_t caret);
    void ShowText();
    void ShowCaret();
    void TellPlace() const;
    Routine Blink();

    std::string m_text;
    Ref<Text> m_label;
    Ref<SceneObject> m_placeholder; // shown while there is no text
    Ref<SceneObject> m_caret;       // below the label; shown while the player types
    int m_characterLimit = 0;       // 0: none
    bool m_readOnly = false;
    DesignerEvent<> m_onSelected;
    DesignerEvent<std::string> m_onChanged;
    DesignerEvent<std::string> m_onEnded;
    DesignerEvent<> m_onConfirmed;

    bool m_isEditing = false;
    size_t m_caretPlace = 0; // in bytes
    RoutineHandle m_blinking;
};

} // namespace engine
