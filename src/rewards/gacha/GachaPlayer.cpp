/*
 * Decides which catalogue items a box may give to a player, and keeps them sorted by kind and
 * tier. The first request with a given checkOwnership walks the catalogue once, asks
 * CanReceiveItem about each suitable item and fills a table; later requests just index it. Changes
 * to the inventory therefore don't show in a player who has already been asked.
 */
#include "rewards/gacha/GachaPlayer.h"

#include "fashion/CatalogueManager.h"
#include "match3/rules/Match3Settings.h"
#include "player/Inventory.h"
#include "tournaments/TournamentUIManager.h"
#include "ui/CurrencyDisplay.h"

namespace game::GachaOffline {

namespace {

bool IsSuitableForGacha(const CatalogueItem& item) {
    // Something sold for coins or diamonds needs a price above zero, while an item of the Gacha
    // currency qualifies at any cost.
    if (item.m_currency == CurrencyType::Coins || item.m_currency == CurrencyType::Diamonds)
        return item.m_cost > 0;
    return item.m_currency == CurrencyType::Gacha;
}

bool CanBeConvertedToCurrency(const CatalogueItem& item) {
    return item.m_cost > 0 && !CurrencyDisplay::CurrencyID(item.m_currency).empty();
}

} // namespace

const Player::Items& Player::GetOutfits(CatalogueItem::Tier tier, bool checkOwnership) const {
    return Find(0, tier, checkOwnership);
}
const Player::Items& Player::GetAccessories(GachaAccessoryType type, CatalogueItem::Tier tier, bool checkOwnership) const {
    return Find(size_t(type) + 1, tier, checkOwnership);
}

const Player::Items& Player::Find(size_t kind, CatalogueItem::Tier tier, bool checkOwnership) const {
    std::optional<Stock>& stock = m_stock[checkOwnership];
    if (!stock) {
        stock.emplace();
        GetCatalogue().Enumerate([&](const CatalogueItem& item) {
            const auto accessory = item.GetGachaAccessoryType();
            // The slot is kind * 3 + tier, with outfits as kind 0 and accessories moved up by one.
            // Accessory type 2 in tier 1 lands in (2 + 1) * 3 + 1 = 10, where GetAccessories looks
            // for it.
            if ((accessory || item.m_itemType == ItemType::Outfit) && size_t(item.m_tier) < kTiers && IsSuitableForGacha(item) &&
                CanReceiveItem(item, checkOwnership) == PurchaseState::Available)
                (*stock)[(accessory ? size_t(*accessory) + 1 : 0) * kTiers + size_t(item.m_tier)].push_back(&item);
            return true;
        });
    }
    return stock->at(kind * kTiers + size_t(tier));
}

const CatalogueData& ThePlayer::GetCatalogue() const {
    return m_catalogue.m_catalogueData;
}

PurchaseState ThePlayer::CanReceiveItem(const CatalogueItem& item, bool checkOwnership) const {
    // Without checkOwnership, an owned item that has a price in a displayable currency can still
    // come up, as a duplicate to convert.
    if ((checkOwnership || !CanBeConvertedToCurrency(item)) && m_inventory.Get(item.m_itemID).Count() > 0)
        return PurchaseState::Purchased;
    return m_catalogue.CheckIfUnlockedItem(item) ? PurchaseState::Available : PurchaseState::Locked;
}

bool ThePlayer::CanReceiveTournamentTickets() const {
    return TournamentUIManager::AreTournamentsUnlocked();
}

int ThePlayer::GetDuplicatePercentage() const {
    return Match3Settings::Instance().GachaDuplicateCatalogueItemCurrencyConversionPercentage;
}

} // namespace game::GachaOffline
