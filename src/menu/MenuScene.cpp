/*
 * Announces the menu by a message when it starts, switches the listed components, the listed
 * objects and the menu's swipes together, and reads and writes the count of objectives in the
 * current player's profile.
 */
#include "menu/MenuScene.h"

#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>

namespace game {

void MenuScene::Describe(engine::Describer<MenuScene>& type) {
    type.Base<Component>()
        .StartsLast()
        .Field<&MenuScene::m_menuController>("m_menuController")
        .Field<&MenuScene::m_busyBehaviours>("m_busyBehaviours")
        .Field<&MenuScene::m_busyGameObjects>("m_busyGameObjects")
        .Action("SetBusy", &MenuScene::SetBusy);
}

void MenuScene::WhenStarted() {
    InstantMessageSystem::SendMessage(START_KEY);
}

void MenuScene::SetBusy(bool busy) {
    // The flag is turned round for all three: busy switches them off, and a later call with false
    // switches them on.
    GeneralHelpers::Enable(m_busyBehaviours, !busy);
    GeneralHelpers::Enable(m_busyGameObjects, !busy);
    if (m_menuController)
        m_menuController->Enable(!busy);
}

int MenuScene::GetObjectivesCompleted() const {
    const PlayerProfile* const profile = GetPlayerProfile();
    // No profile and a negative count both read as 0, so a stored -1 never reaches the caller.
    return profile ? std::max(int(profile->ObjectivesCompleted), 0) : 0;
}

void MenuScene::SetObjectivesCompleted(int count) {
    if (PlayerProfile* const profile = GetPlayerProfile())
        profile->ObjectivesCompleted = count;
}

PlayerProfile* MenuScene::GetPlayerProfile() const {
    return PlayerManager::CurrentProfile();
}

} // namespace game
