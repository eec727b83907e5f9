#include "rewards/gacha/GachaController.h"

#include "backend/CallResults.h"
#include "fashion/CatalogueHandler.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaRewardText.h"

namespace game {

void GachaController::Describe(engine::Describer<GachaController>& type) {
    type.Base<Component>();
}

void GachaController::AddGachaReward(Transaction& reward, std::string_view rewardText, int amount) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    if (!profile || !handler)
        return;
    const CatalogueManager& catalogue = handler->GetCatalogueManager();
    std::string id = PickGachaItem(rewardText, catalogue, profile->IsFemale);
    const CatalogueItem* const item = profile->CheckIfOwnItem(id) ? catalogue.m_catalogueData.Find(id) : nullptr;
    if (!item || item->m_cost <= 0) {
        reward.items.emplace_back(id, amount);
        return;
    }
    const int64_t percentage = Match3Settings::Instance().GachaDuplicateCatalogueItemCurrencyConversionPercentage;
    reward.convertedFrom.resize(reward.items.size());
    reward.convertedFrom.push_back(std::move(id));
    reward.items.emplace_back(PlayerProfile::ms_SoftCurrencyID, std::max<int64_t>(1, percentage * item->m_cost / 100));
}

engine::Routine GachaController::TriggerGacha(OpenGachaParams, TransactionEnvironment, GachaSuccessCallback) {
    co_return;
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
