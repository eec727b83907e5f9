#include "shop/ShopManager.h"

#include "ui/SimplePopup.h"

namespace game {

void ShopManager::Describe(engine::Describer<ShopManager>& type) {
    type.Base<Component>();
}

void ShopManager::AddShopOffersListener(const NewShopOffers& listener) {
    m_onNewShopOffers.Add(listener);
    StartRoutine(RefreshShopOffers());
}

std::shared_ptr<ShopOfferInstance> ShopManager::GetOffer(std::string_view) const {
    return nullptr;
}
engine::Routine ShopManager::RefreshShopOffers() {
    co_return;
}
bool ShopManager::IsOfferNew(const ShopOfferInstance&) const {
    return false;
}
void ShopManager::CheckDailyDealPurchase(std::string_view) {}
int ShopManager::DailyDealTimer() const {
    return 0;
}
int ShopManager::DailyGiftTimer() const {
    return -1;
}
void ShopManager::CheckAndShowNotificationPermissionPopup() {}

SimplePopup* ShopManager::PurchaseAction(const ActionPurchase& purchase) {
    purchase.whenDone(PurchaseResult::Cancelled);
    return nullptr;
}
std::shared_ptr<Purchaseable> ShopManager::CreateActionPurchaseable(ActionPurchaseType, int cost, CurrencyType currency,
                                                                    TransactionEnvironment environment) {
    auto purchase = std::make_shared<Purchaseable>();
    (currency == CurrencyType::Diamonds ? purchase->DiamondCost : purchase->CoinCost) = cost;
    purchase->Environment = environment;
    return purchase;
}
void ShopManager::TryPurchase(std::shared_ptr<Purchaseable>, Popup*, const PurchaseCallback& whenDone, bool) {
    whenDone(PurchaseResult::Cancelled);
}
void ShopManager::PurchaseShopItems(const std::vector<std::string>&, TransactionEnvironment, const PurchaseCallback& whenDone,
                                    const ShopOffers&) {
    whenDone(PurchaseResult::Cancelled);
}
void ShopManager::PurchaseInventoryShopOffer(const ShopOfferInstance&, TransactionEnvironment, const PurchaseCallback& whenDone) {
    whenDone(PurchaseResult::Cancelled);
}
SimplePopup* ShopManager::PurchaseCoins(int, int, TransactionEnvironment, std::string, std::string) {
    return nullptr;
}
void ShopManager::PurchaseDiaryReward(const DiaryReward&, const engine::Delegate<const Purchaseable&>&) {}
void ShopManager::PurchaseTournamentSkipCooldown(CurrencyType, int, const PurchaseCallback& whenDone) {
    whenDone(PurchaseResult::Cancelled);
}
void ShopManager::TournamentCooldownExpiredHack() {}
void ShopManager::RegisterWardrobeItemBought(const Transaction&) {}

void ShopManager::PurchaseGacha(const Cost&, std::string, std::string, Popup*) {}
void ShopManager::DailyGiftGacha(bool, std::string, std::string) {}
void ShopManager::OpenGachaPurchasePopup(const ShopOfferInstance&) {}
Popup* ShopManager::OpenGachaPreview(std::string_view, const std::vector<GachaSummaryItem>&, std::string_view) {
    return nullptr;
}
void ShopManager::OpenGachaSpinnerPurchasePopup(const ShopOfferInstance&) {}
void ShopManager::PurchaseSpinner(const ShopOfferInstance&, const PurchaseCallback& whenDone) {
    whenDone(PurchaseResult::Cancelled);
}

engine::Routine ShopManager::PurchaseItem(std::shared_ptr<IAPEvent>) {
    co_return;
}
void ShopManager::CompleteDelayedTransaction(const std::string&, const Transaction&) {}

void ShopManager::AddRefundable(std::string_view itemID, int amount) {
    if (amount <= 0)
        return;
    for (InventoryItem& item : m_refundable)
        if (item.id == itemID) {
            item.counter.gained += amount;
            return;
        }
    m_refundable.emplace_back(itemID, amount);
}

engine::Event<int, int>& ShopManager::TournamentCurrencySpent() {
    static engine::Event<int, int> event;
    return event;
}

void ShopManager::TransactionNotifier(const Transaction&, std::optional<engine::Vector3>) {}
void ShopManager::FlyCurrency(int, int, std::optional<engine::Vector3>) {}

} // namespace game
