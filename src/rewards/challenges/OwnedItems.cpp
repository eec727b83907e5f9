/*
 * Counts what the loaded profile owns by going through the catalogue and asking the inventory
 * about each item. Count fills one tally of outfits by style and one of other items by type, and
 * the getters only look up or add what these hold. Without a profile or a catalogue, both are
 * empty and each answer is 0.
 */
#include "rewards/challenges/OwnedItems.h"

#include "fashion/CatalogueHandler.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <numeric>

namespace game {

namespace {

int Sum(const auto& counts) {
    return std::accumulate(counts.begin(), counts.end(), 0, [](int sum, const auto& count) { return sum + count.second; });
}
// Count makes entries only for what is owned, so a missing key means 0.
int Find(const auto& counts, auto key) {
    const auto found = counts.find(key);
    return found == counts.end() ? 0 : found->second;
}

} // namespace

OwnedItems OwnedItems::Count() {
    OwnedItems owned;
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (!profile || !catalogue)
        return owned;
    catalogue->GetCatalogueManager().m_catalogueData.Enumerate([&](const CatalogueItem& item) {
        if (profile->Inventory.Get(item.m_itemID).Count() <= 0)
            return true;
        if (item.m_itemType != ItemType::Outfit) {
            if (!item.m_unlockedByDefault && item.m_cost > 0)
                ++owned.m_others[item.m_itemType];
            return true;
        }
        if (!item.HasChapterTypeRestriction() && item.m_danceType != DanceType::Any)
            ++owned.m_outfits[item.m_danceType];
        // An outfit whose tags name two styles adds 1 to each, and so 2 to the sum. Tags that name
        // no style are passed over.
        for (const std::string& tag : item.m_chapterTypeTags)
            if (const auto style = FindEnum<DanceType>(tag))
                ++owned.m_outfits[*style];
        return true;
    });
    return owned;
}

int OwnedItems::Get(ItemType type, DanceType style) const {
    if (type != ItemType::Outfit)
        return Find(m_others, type);
    return style == DanceType::Any ? Sum(m_outfits) : Find(m_outfits, style);
}

int OwnedItems::GetAll() const {
    return Sum(m_outfits) + Sum(m_others);
}

} // namespace game
