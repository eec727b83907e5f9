// Items of the catalogue, prepared for who recommends some of them: the outfit before a level, and what rivals of a cup wear.
#pragma once
#include "engine/core/Random.h"
#include "fashion/CatalogueItem.h"
#include "match3/rules/TileColour.h"

#include <algorithm>
#include <memory>
#include <vector>

namespace game {

enum class AvailableForRecommendation { NotAvailable, Worn, Owned, Purchasable };

struct CachedItem {
    bool HasColour(TileColour colour) const { return std::ranges::find(m_bonusTileColours, colour) != m_bonusTileColours.end(); }

    const CatalogueItem* m_item = nullptr; // never none
    AvailableForRecommendation m_currentAvailable = AvailableForRecommendation::NotAvailable;
    std::vector<TileColour> m_bonusTileColours; // of its tags, in their order
};

struct CachedItemsExtension {
    template <class Item>
    using Items = std::vector<std::shared_ptr<Item>>;

    // None for an unknown id.
    template <class Item>
    static std::shared_ptr<Item> FindCachedItem(const Items<Item>& items, std::string_view id) {
        const auto found = std::ranges::find_if(items, [&](const auto& item) { return item->m_item->m_itemID == id; });
        return found == items.end() ? nullptr : *found;
    }
    template <class Item>
    static Items<Item> ChooseItemsByColour(Items<Item> items, TileColour colour) {
        std::erase_if(items, [&](const auto& item) { return !item->HasColour(colour); });
        return items;
    }
    // Any of them; next(n) draws from 0 to n - 1. Of heads and makeup only those of the sub-type count.
    template <class Item, class Next>
    static std::shared_ptr<Item> GetRandomCachedItem(Items<Item> items, Next&& next, int subType) {
        std::erase_if(items, [&](const auto& item) {
            const ItemType type = item->m_item->m_itemType;
            return (type == ItemType::Head || type == ItemType::Makeup) && item->m_item->GetSubType().GetNumber() != subType;
        });
        return items.empty() ? nullptr : items[size_t(next(int(items.size())))];
    }
};

} // namespace game
