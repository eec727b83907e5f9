// What is recommended for a level: an outfit, then two accessories. Any may be missing. The profile remembers them until the
// level is won: who comes back finds the same.
#pragma once
#include "fashion/RecommendationEnvironment.h"
#include "fashion/recommendation/RecommendationItems.h"
#include "player/ItemsRecommendation.h"

#include <array>

namespace game {

class LevelRecommendation {
public:
    using Item = RecommendationItems::Item;
    // By what the profile knows the level.
    struct Level {
        RecommendationEnvironment environment = RecommendationEnvironment::Campaign;
        std::string id;             // of the story's
        int32_t tournamentSeed = 0; // of the others
    };

    explicit LevelRecommendation(const RecommendationItems& items) : m_items(items) {}

    // Another level, for which nothing is recommended yet.
    void Begin(Level level);
    // What was recommended for it before, else something new. There must be outfits to choose from.
    void Choose();
    const std::array<Item, 3>& GetItems() const { return m_recommended; }
    const Item& GetOutfit() const { return m_recommended.front(); }
    int CountWorn() const;

    // Something else of that kind that the player has. False when there is nothing.
    bool Reroll(size_t slot);
    // For this time only. False when the player has no other outfit.
    bool ChooseNotWornOutfit();

    // What was new is so no longer, once a level was won with it.
    static void LevelWon(const std::string& levelId);

private:
    RecommendedItems* FindSaved() const;
    void Load(RecommendedItems& saved);
    Item LoadItem(size_t slot, const RecommendedItem& saved) const;
    void ChooseOutfit();
    void ChooseAccessories(TileColour colour);
    Item FindBought(bool isOutfit, ItemType kept = ItemType::None) const;
    bool IsTaken(ItemType kind) const;
    void Take(size_t slot, const Item& item, RecommendedItemType how);

    const RecommendationItems& m_items;
    Level m_level;
    std::array<Item, 3> m_recommended;
};

} // namespace game
