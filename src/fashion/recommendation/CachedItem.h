// Items of the catalogue, prepared for who recommends some of them: the outfit before a level, and what rivals of a cup wear.
#pragma once
#include "fashion/CatalogueItem.h"
#include "match3/rules/TileColour.h"

#include <algorithm>
#include <functional>
#include <vector>

namespace game {

enum class AvailableForRecommendation { NotAvailable, Worn, Owned, Purchasable };

struct CachedItem {
    bool HasColour(TileColour colour) const { return std::ranges::find(m_bonusTileColours, colour) != m_bonusTileColours.end(); }

    const CatalogueItem* m_item = nullptr; // never none
    AvailableForRecommendation m_currentAvailable = AvailableForRecommendation::NotAvailable;
    std::vector<TileColour> m_bonusTileColours; // of its tags, in their order
};

// What the player does with a recommended item.
enum class InteractionType { None, Interacted, Purchased };

struct CachedRecommendationItem final : CachedItem {
    AvailableForRecommendation m_originalAvailable = AvailableForRecommendation::NotAvailable; // when it was chosen
    bool CanReroll = false;
    game::InteractionType InteractionType = game::InteractionType::None;
};

struct CachedItemsExtension {
    // None for an unknown id.
    template <class Item>
    static Item* FindCachedItem(std::vector<Item>& items, std::string_view id) {
        const auto found = std::ranges::find_if(items, [&](const Item& item) { return item.m_item->m_itemID == id; });
        return found == items.end() ? nullptr : &*found;
    }
    template <class Item>
    static std::vector<Item*> ChooseItemsByColour(std::vector<Item>& items, TileColour colour) {
        std::vector<Item*> chosen;
        for (Item& item : items)
            if (item.HasColour(colour))
                chosen.push_back(&item);
        return chosen;
    }
    // One of them, of the colour if that matters. Of heads and makeup only those of the sub-type count. next(n) draws from 0 to
    // n - 1.
    static const CachedItem* GetRandomCachedItem(const std::vector<CachedItem>& items, const std::function<int(int)>& next,
                                                 bool filterColour, TileColour colour, int subType);
};

} // namespace game
