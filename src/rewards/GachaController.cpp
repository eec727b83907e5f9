/*
 * Adds reward lines to a transaction and books a finished transaction on the current player's
 * inventory.
 */
#include "rewards/GachaController.h"

#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

void GachaController::Describe(engine::Describer<GachaController>& type) {
    type.Base<Component>();
}

void GachaController::AddGachaReward(Transaction& transaction, std::string_view item, int amount) {
    transaction.items.emplace_back(item, amount);
}

engine::Routine GachaController::TriggerGacha(Transaction transaction) {
    // Without a profile nothing is booked or saved.
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        profile->Inventory.UnseeItems(transaction);
        profile->Inventory.ApplyTransaction(transaction);
        // Saved after the booking, so that what is written already holds the reward.
        PlayerManager::Instance()->SavePlayerProfile();
    }
    co_return;
}

} // namespace game
