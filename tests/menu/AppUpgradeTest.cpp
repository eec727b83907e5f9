/*
 * Gives a player who last ran 1.7.2 a list of four thanks, then runs frames and closes what pops
 * up until nothing is owed. The fixture registers types, loads the scene and waits for the profile
 * before it adds the list, and the test sets the old version before it asks the manager anything.
 * The coins, the popups and the stored version at the end show which entries were taken.
 */
#include "engine/EngineTypes.h"
#include "engine/data/SceneLoading.h"
#include "menu/AppUpgradeManager.h"
#include "menu/MenuTypes.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/ServiceTypes.h"
#include "support/PlayerFolder.h"
#include "support/SceneText.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopup.h"
#include "ui/UiTypes.h"

namespace {

class AppUpgrade : public test::PlayerFolder {
protected:
    AppUpgrade() {
        engine::RegisterEngineTypes();
        game::RegisterServiceTypes();
        game::RegisterUiTypes();
        game::RegisterMenuTypes();
        engine::LoadScene("Interface");
        // The profile arrives some frames after the scene, and the test dereferences it unchecked.
        while (!game::PlayerManager::CurrentProfile())
            RunFrames();
        test::LoadSceneText(R"([{"name": "Thanks", "AppUpgradeManager": {"m_actions": [
            {"ID": "a", "NewVersion": "1.8.0", "Coins": 500}, {"ID": "b", "NewVersion": "1.9.0", "Coins": 1000},
            {"ID": "c", "NewVersion": "1.7.0", "Coins": 9}, {"ID": "d", "NewVersion": "1.9.1"}]}}])");
    }
};

// Of the four entries 1.7.0 is older than 1.7.2 and drops out, though it stands third in the list.
// The others bring three popups and 500 + 1000 + 0 = 1500 coins.
TEST_F(AppUpgrade, ThanksOnceForEachVersion) {
    game::PlayerProfile& player = *game::PlayerManager::CurrentProfile();
    player.LastAppVersion = "1.7.2";
    auto& upgrades = *game::AppUpgradeManager::Instance();
    ASSERT_TRUE(upgrades.UpgradeNeeded());
    upgrades.TriggerUpgrades({});
    int popups = 0;
    for (int frame = 0; frame < 600; ++frame) {
        RunFrames();
        auto* const popup = dynamic_cast<game::SimplePopup*>(game::PopupManager::Instance()->GetPopup(0));
        // Looks at frames 0, 100 and so on to 500, so a popup that lingers while it closes isn't
        // counted twice.
        if (!popup || frame % 100)
            continue;
        ++popups;
        popup->Close();
    }
    EXPECT_EQ(popups, 3);
    EXPECT_FALSE(upgrades.UpgradeNeeded());
    EXPECT_EQ(player.LastAppVersion, "1.9.1");
    EXPECT_EQ(player.Inventory.Get("coins").Count(), 1500);
}

} // namespace
