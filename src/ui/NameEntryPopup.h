// Asks for the name that the story calls the player.
#pragma once
#include "engine/text/InputField.h"
#include "ui/Popup.h"

namespace game {

class NameEntryPopup final : public Popup {
public:
    static void Describe(engine::Describer<NameEntryPopup>& type);
    void WhenEnabled() override;

    // Called with a name that can be used. The popup stays open until somebody closes it.
    void SetSuccess(engine::Delegate<const std::string&> success) { m_success = std::move(success); }
    engine::InputField* GetInputField() const { return m_inputField.Get(); }

    void OnInputFieldValueChanged(std::string text);
    void ButtonSubmitName();
    void CloseButtonPressed();

private:
    engine::Ref<engine::SceneObject> m_confirmButtonObj;
    engine::Ref<engine::InputField> m_inputField;
    engine::Ref<engine::Text> m_errorText;
    engine::Delegate<const std::string&> m_success;
};

} // namespace game
