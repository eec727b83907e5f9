/*
 * Turns the designers' initial inventory into items for the profile, and starts the opening
 * tutorial first where the prologue is due.
 */
#include "boot/NewPlayer.h"

#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "player/Transaction.h"
#include "tutorials/FtueManager.h"

namespace game {

void InitialiseProfileIfNew() {
    std::vector<InventoryItem> items;
    for (const InitialItem& item : Match3Settings::Instance().InitialInventory)
        items.emplace_back(item.ID, item.Count);
    PlayerManager& players = *PlayerManager::Instance();
    // Asked before the items are handed over, because the answer depends on whether the inventory
    // still counts as new.
    if (IsPrologueDue())
        FtueManager::BeginStartingTutorial(players.GetPlayerProfile()->FtueProgress);
    players.InitialiseProfileIfNew(items);
}

bool IsPrologueDue() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return FtueManager::Enabled && profile &&
           (profile->Inventory.IsNewProfile() || FtueManager::IsInStartingTutorial(profile->FtueProgress));
}

} // namespace game
