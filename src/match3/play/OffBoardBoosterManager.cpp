#include "match3/play/OffBoardBoosterManager.h"

#include "match3/play/BoardManager.h"
#include "match3/play/BoosterChoicePopup.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/PurchaseServices.h"

namespace game {

void OffBoardBoosterManager::Describe(engine::Describer<OffBoardBoosterManager>& type) {
    type.Base<Component>()
        .Field<&OffBoardBoosterManager::m_boosterInfo>("m_boosterInfo")
        .Field<&OffBoardBoosterManager::m_boosterChoicePopup>("m_boosterChoicePopup");
}

int64_t OffBoardBoosterManager::GetCount(const OffBoardBoosterInfo::BoosterInfo& booster) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    return profile ? profile->Inventory.Get(booster.m_inventoryID).Count() : 0;
}

bool OffBoardBoosterManager::Consume(std::string_view inventoryID) {
    if (std::exchange(m_doNotConsume, false))
        return true;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return false;
    Transaction transaction(TransactionType::ConsumeBooster, BoardProperties::Match3Mode);
    transaction.items.emplace_back(inventoryID, 0, 1);
    if (!profile->Inventory.ApplyTransaction(transaction))
        return false;
    PurchaseServices::Get().AddRefundable(inventoryID, 1);
    return true;
}

void OffBoardBoosterManager::EnableNoConsume(bool enable) {
    if (BoardManager::IsTutorialRunning())
        m_doNotConsume = enable;
}

bool OffBoardBoosterManager::Purchase(const OffBoardBoosterInfo::BoosterInfo& booster, PurchaseCallback whenDone) {
    const OffBoardBoosterPurchase* const terms =
        Match3Settings::Instance().GetOffBoardBoosterPurchase(int(booster.m_boosterType));
    return terms && PurchaseServices::Get().PurchaseAction({.type = booster.m_purchaseType,
                                                            .cost = terms->m_currencyAmount,
                                                            .currency = CurrencyType(terms->m_currencyType),
                                                            .environment = BoardProperties::Match3Mode,
                                                            .whenDone = std::move(whenDone)});
}

} // namespace game
