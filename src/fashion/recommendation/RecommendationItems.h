// All that can be recommended to the player in a chapter, and what he has of it.
#pragma once
#include "fashion/recommendation/CachedItem.h"

#include <map>

namespace game {

// What the player does with a recommended item.
enum class InteractionType { None, Interacted, Purchased };

struct CachedRecommendationItem final : CachedItem {
    AvailableForRecommendation m_originalAvailable = AvailableForRecommendation::NotAvailable; // when it was chosen
    bool CanReroll = false;
    game::InteractionType InteractionType = game::InteractionType::None;
};

class RecommendationItems {
public:
    using Item = std::shared_ptr<CachedRecommendationItem>;
    using Items = std::vector<Item>;
    // Hair and heads are never recommended.
    static constexpr ItemType kAccessories[] = {ItemType::Shoes,  ItemType::Wrist,    ItemType::Neck,
                                                ItemType::Makeup, ItemType::Earrings, ItemType::MasksGlasses};

    // Looks through the whole catalogue. Only what a tag gives a colour counts.
    void Setup(const std::string& chapterType);

    // Empty for a kind that is never recommended.
    const Items& Get(ItemType type) const;
    Item Find(ItemType type, std::string_view id) const { return CachedItemsExtension::FindCachedItem(Get(type), id); }
    // Worn or owned.
    Items GetOwned(ItemType type) const;
    // The first outfit that the player has and could change into; none when there is no other.
    Item FindNotWornOutfit() const;
    // Whether the player has another one to put in its place.
    bool HasAlternative(const CachedRecommendationItem& item) const;
    // The player wears it now.
    void SetWorn(const CatalogueItem& item) const;

private:
    std::map<ItemType, Items> m_items;
};

} // namespace game
