#include "ui/NameEntryPopup.h"

#include "framework/GeneralHelpers.h"
#include "framework/NumberText.h"
#include "services/AudioHandler.h"

namespace game {

void NameEntryPopup::Describe(engine::Describer<NameEntryPopup>& type) {
    type.Base<Popup>()
        .Field<&NameEntryPopup::m_confirmButtonObj>("m_confirmButtonObj")
        .Field<&NameEntryPopup::m_inputField>("m_inputField")
        .Field<&NameEntryPopup::m_errorText>("m_errorText")
        .Action("OnInputFieldValueChanged", &NameEntryPopup::OnInputFieldValueChanged)
        .Action("ButtonSubmitName", &NameEntryPopup::ButtonSubmitName)
        .Action("CloseButtonPressed", &NameEntryPopup::CloseButtonPressed);
}

void NameEntryPopup::WhenEnabled() {
    Popup::WhenEnabled();
    if (m_inputField)
        OnInputFieldValueChanged(m_inputField->GetText());
}

void NameEntryPopup::OnInputFieldValueChanged(std::string text) {
    GeneralHelpers::Enable(m_confirmButtonObj.Get(), !text.empty());
}

void NameEntryPopup::ButtonSubmitName() {
    const std::string text = m_inputField ? m_inputField->GetText() : std::string();
    const std::string_view name = Trim(text);
    const bool isRefused = name.empty() || name == "'";
    GeneralHelpers::EnableObject(m_errorText.Get(), isRefused);
    if (isRefused && m_errorText)
        m_errorText->SetText("<NAME_ENTRY_TOO_SHORT>");
    else if (!isRefused)
        m_success(text);
}

void NameEntryPopup::CloseButtonPressed() {
    AudioHandler::Play("ui_BRX_button_back");
    Close();
}

} // namespace game
