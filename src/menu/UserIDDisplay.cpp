/*
 * Writes the current player's id into the text and the input field on the same object, whichever
 * of them are there, each time the component is enabled.
 */
#include "menu/UserIDDisplay.h"

#include "engine/text/InputField.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

void UserIDDisplay::Describe(engine::Describer<UserIDDisplay>& type) {
    type.Base<Component>().Field<&UserIDDisplay::m_withLabel>("m_withLabel");
}

void UserIDDisplay::WhenEnabled() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Id "42" gives "UserID: 42" with the label and "42" without. If no profile is there, "Error"
    // takes the place of the id.
    const std::string id = (m_withLabel ? "UserID: " : "") + (profile ? std::string(profile->OstrelID) : "Error");
    if (auto* const text = GetComponent<engine::Text>())
        text->SetText(id);
    if (auto* const field = GetComponent<engine::InputField>())
        field->SetText(id, false);
}

} // namespace game
