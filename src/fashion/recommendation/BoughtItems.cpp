/*
 * Adds a bought item to the profile's list for recommendations, after a look into the catalogue
 * and a search for duplicates.
 */
#include "fashion/recommendation/BoughtItems.h"

#include "fashion/CatalogueHandler.h"
#include "player/PlayerProfile.h"

#include <algorithm>

namespace game {

void AddBoughtItemToRecommend(PlayerProfile& profile, std::string_view itemID) {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    const CatalogueItem* const item = handler ? handler->GetCatalogueManager().m_catalogueData.Find(itemID) : nullptr;
    std::vector<BoughtItem>& bought = profile.ItemsRecommendation.m_boughtItems;
    // A second purchase of the same id changes nothing; a new entry goes to the end.
    if (item && std::ranges::find(bought, itemID, &BoughtItem::ItemId) == bought.end())
        bought.push_back({item->m_itemID, item->m_itemType});
}

} // namespace game
