/*
 * Checks each frame for a notice waiting in PlayerManager and turns it into a text popup with an
 * OK button, once the menu scene is there and nothing covers it.
 */
#include "ui/ProgressNotice.h"

#include "engine/core/Scene.h"
#include "player/PlayerManager.h"
#include "ui/SimplePopupCreator.h"

namespace game {

void ProgressNotice::EachFrame() {
    PlayerManager* const player = engine::Scene::Find("Menu") ? PlayerManager::Instance() : nullptr;
    if (!player || !player->HasProgressNotice() || PopupManager::IsSceneCovered())
        return;
    // Taken only after the checks above, so a notice that comes at a bad moment stays with the
    // player manager.
    const bool isOlder = player->TakeProgressNotice() == PlayerManager::ProgressNotice::OlderState;
    const std::string term = isOlder ? "PROGRESS_OLDER" : "PROGRESS_NOT_SAVED";
    SimplePopupCreator popup;
    popup.SetupPopupForType("<" + term + "_TITLE>", "<" + term + "_TEXT>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddOKButton();
    popup.CreatePopup();
}

} // namespace game
