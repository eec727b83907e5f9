// Thanks players who have updated the app: a popup and some coins for each version that the designers list.
#pragma once
#include "framework/Singleton.h"

namespace game {

class AppUpgradeManager final : public SceneSingleton<AppUpgradeManager> {
public:
    struct UpgradeAction {
        std::string ID;
        std::string NewVersion;
        int Coins = 0;
        std::string Title;
        std::string Message;
        std::string Button;
        static void Describe(engine::Describer<UpgradeAction>& type);
    };
    static void Describe(engine::Describer<AppUpgradeManager>& type);

    bool UpgradeNeeded() const { return NextUpgrade(); }
    // Offers what the player has not had yet, one after the other, and then calls back.
    void TriggerUpgrades(const engine::Delegate<>& callback);

private:
    const UpgradeAction* NextUpgrade() const;
    void PopupClosed();

    std::vector<UpgradeAction> m_actions; // in the order in which they are offered
    engine::Delegate<> m_callback;
};

} // namespace game
