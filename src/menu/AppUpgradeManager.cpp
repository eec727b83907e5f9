/*
 * Finds the first listed upgrade that is newer than the profile's LastAppVersion, shows its popup
 * and pays its coins when that popup closes. LastAppVersion is the sole record of progress:
 * PopupClosed moves it forward, saves, and calls TriggerUpgrades again. The round ends with the
 * callback once NextUpgrade finds nothing.
 */
#include "menu/AppUpgradeManager.h"

#include "framework/SemVer.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/PurchaseServices.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>

namespace game {

void AppUpgradeManager::UpgradeAction::Describe(engine::Describer<UpgradeAction>& type) {
    type.Field<&UpgradeAction::ID>("ID")
        .Field<&UpgradeAction::NewVersion>("NewVersion")
        .Field<&UpgradeAction::Coins>("Coins")
        .Field<&UpgradeAction::Title>("Title")
        .Field<&UpgradeAction::Message>("Message")
        .Field<&UpgradeAction::Button>("Button");
}

void AppUpgradeManager::Describe(engine::Describer<AppUpgradeManager>& type) {
    type.Base<Component>().Field<&AppUpgradeManager::m_actions>("m_actions");
}

const AppUpgradeManager::UpgradeAction* AppUpgradeManager::NextUpgrade() const {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return nullptr;
    const SemVer latest = SemVer::ParseOrZero(profile->LastAppVersion);
    // The first match in list order wins, not the lowest version, so the list should ascend. With
    // 1.2.0 in the profile, a list of 1.1.0, 1.3.0, 1.5.0 offers 1.3.0 and then 1.5.0; with 1.5.0
    // listed before 1.3.0, the latter would be passed over.
    const auto next = std::ranges::find_if(
        m_actions, [&](const UpgradeAction& action) { return SemVer::ParseOrZero(action.NewVersion) > latest; });
    return next == m_actions.end() ? nullptr : &*next;
}

void AppUpgradeManager::TriggerUpgrades(const engine::Delegate<>& callback) {
    m_callback = callback;
    const UpgradeAction* const action = NextUpgrade();
    if (!action)
        return callback();
    SimplePopupCreator popup;
    popup.SetupPopupForType(action->Title, action->Message, {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{action->Button, true}});
    popup.SetClosedCallback(engine::Bind<&AppUpgradeManager::PopupClosed>(this));
    // Without a popup PopupClosed will not run, so the caller is answered here. The version stays
    // as it was, and the same upgrade is offered next time.
    if (!popup.CreatePopup())
        callback();
}

void AppUpgradeManager::PopupClosed() {
    // The upgrade is looked up afresh, since the profile may have changed while the popup was
    // open. A result also proves that there is a current profile, which the next line relies on.
    if (const UpgradeAction* const action = NextUpgrade()) {
        PlayerProfile& profile = *PlayerManager::CurrentProfile();
        if (action->Coins > 0) {
            Transaction reward(TransactionType::AppUpgrade, TransactionEnvironment::Unknown);
            reward.id = "appupgrade:" + profile.OstrelID + ":" + action->ID;
            reward.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, action->Coins);
            PurchaseServices::Get().TransactionNotifier(reward);
            profile.Inventory.ApplyTransaction(reward);
        }
        // This must come before the next TriggerUpgrades, even for an upgrade without coins, or
        // the same popup would open again without end.
        profile.LastAppVersion = action->NewVersion;
        PlayerManager::SavePlayerProfile();
    }
    TriggerUpgrades(engine::Delegate<>(m_callback));
}

} // namespace game
