#include "rewards/gacha/GachaController.h"

#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

void GachaController::Describe(engine::Describer<GachaController>& type) {
    type.Base<Component>();
}

void GachaController::AddGachaReward(Transaction& reward, std::string_view rewardText, int amount) {
    reward.items.emplace_back(rewardText, amount);
}

engine::Routine GachaController::TriggerGacha(Transaction transaction, TransactionEnvironment, bool needsApply, BoxType,
                                              engine::Delegate<> onApplied) {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile || !needsApply)
        co_return;
    profile->Inventory.UnseeItems(transaction);
    if (!profile->Inventory.ApplyTransaction(transaction))
        co_return;
    onApplied();
    PlayerManager::Instance()->SavePlayerProfile();
}

} // namespace game
