// Picks clothes out of the catalogue for somebody who dances in a chapter: the player, or the rivals that the game invents.
#pragma once
#include "fashion/CatalogueHandler.h"
#include "fashion/recommendation/CachedItem.h"

#include <string>

namespace game {

struct WardrobeUtility {
    using FilterFunc = AvailableForRecommendation (*)(const CatalogueItem& item, const std::string& chapterType);

    // Whatever women can have in such a chapter, whoever owns it.
    static AvailableForRecommendation CheckIfAvailableForChapter(const CatalogueItem& item, const std::string& chapterType);
    // The colours of tiles that an item helps with, one for each tag that has one.
    static std::vector<TileColour> GetBonusTileColours(const CatalogueItem& item);

    // What the filter lets through of a kind, in the order of the catalogue. Without a colour an item is left out, or carries
    // kColourless.
    static constexpr TileColour kColourless = TileColour(12);
    template <class Cached>
    static CachedItemsExtension::Items<Cached> CheckItems(ItemType type, const std::string& chapterType, FilterFunc filter,
                                                          bool ignoreColorless) {
        CachedItemsExtension::Items<Cached> items;
        const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
        if (!catalogue)
            return items;
        catalogue->GetCatalogueManager().m_catalogueData.Enumerate(
            [&](const CatalogueItem& item) {
                const AvailableForRecommendation available = filter(item, chapterType);
                std::vector<TileColour> colours = GetBonusTileColours(item);
                if (available == AvailableForRecommendation::NotAvailable || (colours.empty() && ignoreColorless))
                    return true;
                if (colours.empty())
                    colours.push_back(kColourless);
                Cached& cached = *items.emplace_back(std::make_shared<Cached>());
                cached.m_item = &item;
                cached.m_currentAvailable = available;
                cached.m_bonusTileColours = std::move(colours);
                return true;
            },
            type);
        return items;
    }
};

} // namespace game
