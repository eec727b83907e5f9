/*
 * Shows or hides the settings buttons by where the game is. Each button registers with
 * SettingsEnabler when it starts; the enabler looks up the place, keeps it in three flags and
 * passes them to the button, which compares them with its own settings. When an enabler is enabled
 * it looks again and goes through all registered buttons.
 */
#include "menu/SettingsButton.h"

#include "engine/core/Scene.h"
#include "match3/play/BoardManager.h"
#include "match3/rules/BoardProperties.h"

namespace game {

void SettingsButton::Describe(engine::Describer<SettingsButton>& type) {
    type.Base<Component>()
        .Field<&SettingsButton::m_enabledInMenu>("m_enabledInMenu")
        .Field<&SettingsButton::m_enabledInMatch3>("m_enabledInMatch3")
        .Field<&SettingsButton::m_enabledInMatch3CampaignGameplay>("m_enabledInMatch3CampaignGameplay");
}

void SettingsButton::WhenStarted() {
    SettingsEnabler::RegisterSettingsButton(*this);
}

void SettingsButton::WhenDestroyed() {
    // The enabler's list must not keep a button that is gone, as WhenEnabled calls each one in it.
    SettingsEnabler::RemoveSettingsButton(*this);
}

void SettingsButton::HandleVisibility(bool inMenu, bool inMatch3, bool inCampaignGameplay) {
    // One match is enough. With the Game scene there and a board outside a tournament, the last
    // two flags both hold, so m_enabledInMatch3 alone already shows the button.
    GetObject().SetActive((inMenu && m_enabledInMenu) || (inMatch3 && m_enabledInMatch3) ||
                          (inCampaignGameplay && m_enabledInMatch3CampaignGameplay));
}

void SettingsEnabler::RegisterSettingsButton(SettingsButton& button) {
    m_settingsButtons.push_back(&button);
    UpdateLocation();
    button.HandleVisibility(m_inMenu, m_inMatch3, m_inMatch3CampaignGamePlay);
}

void SettingsEnabler::RemoveSettingsButton(SettingsButton& button) {
    std::erase(m_settingsButtons, &button);
}

void SettingsEnabler::UpdateLocation() {
    m_inMenu = engine::Scene::Find("Menu");
    m_inMatch3 = engine::Scene::Find("Game");
    // Any mode but Tournament counts as campaign, provided that a board exists.
    m_inMatch3CampaignGamePlay =
        engine::FindComponentOfType<BoardManager>() && BoardProperties::Match3Mode != TransactionEnvironment::Tournament;
}

void SettingsEnabler::WhenEnabled() {
    UpdateLocation();
    for (SettingsButton* const button : m_settingsButtons)
        button->HandleVisibility(m_inMenu, m_inMatch3, m_inMatch3CampaignGamePlay);
}

} // namespace game
