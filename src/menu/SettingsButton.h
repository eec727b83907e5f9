// Buttons of the settings that are there in some scenes only.
#pragma once
#include "engine/core/Component.h"

#include <vector>

namespace game {

class SettingsButton final : public engine::Component {
public:
    static void Describe(engine::Describer<SettingsButton>& type);
    void WhenStarted() override;
    void WhenDestroyed() override;
    void HandleVisibility(bool inMenu, bool inMatch3, bool inCampaignGameplay);

private:
    bool m_enabledInMenu = false;
    bool m_enabledInMatch3 = false;
    bool m_enabledInMatch3CampaignGameplay = false;
};

// On what shows them: each time it comes up, it finds out where the player is.
class SettingsEnabler final : public engine::Component {
public:
    static void Describe(engine::Describer<SettingsEnabler>& type) { type.Base<Component>(); }
    void WhenEnabled() override;

    static void RegisterSettingsButton(SettingsButton& button);
    static void RemoveSettingsButton(SettingsButton& button);
    static void UpdateLocation();

private:
    static inline std::vector<SettingsButton*> m_settingsButtons;
    static inline bool m_inMenu = false;
    static inline bool m_inMatch3 = false;
    static inline bool m_inMatch3CampaignGamePlay = false;
};

} // namespace game
