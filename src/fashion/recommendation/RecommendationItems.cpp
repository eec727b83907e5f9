/*
 * Sorts the catalogue's items by what they are to the player in a chapter: worn, owned or for
 * sale. Setup has to come first: it builds a list for each kind with the verdicts of CheckItem,
 * and the other methods search those lists. The entries are shared pointers, so SetWorn changes
 * them for whoever holds one.
 */
#include "fashion/recommendation/RecommendationItems.h"

#include "fashion/CharacterCostumeSwapper.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/WardrobeUtility.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

namespace {

using enum AvailableForRecommendation;

// What the player doesn't own must be unlocked and not of the Gacha currency, or it is out. Worn
// goes before the other states. An unlocked item that costs 0 counts as Owned even if the player
// never got it; at a cost of 50 it would be Purchasable.
AvailableForRecommendation CheckItem(const CatalogueItem& item, const std::string& chapterType) {
    const PlayerProfile& profile = *PlayerManager::CurrentProfile();
    const bool isOwned = profile.CheckIfOwnItem(item.m_itemID);
    if ((!isOwned && item.m_hidden) || !item.SuitableForChapterType(chapterType) || item.m_femaleItem != profile.IsFemale ||
        item.GetSubType() == OutfitType::Training)
        return NotAvailable;
    const bool isForSale =
        item.m_currency != CurrencyType::Gacha && CatalogueHandler::Instance()->GetCatalogueManager().CheckIfUnlockedItem(item);
    if (!isOwned && !isForSale)
        return NotAvailable;
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    const auto costume = heroine ? heroine->GetPlayerCostume() : nullptr;
    if (costume && costume->IsEquiped(&item))
        return Worn;
    return isOwned || item.m_cost == 0 ? Owned : Purchasable;
}

} // namespace

void RecommendationItems::Setup(const std::string& chapterType) {
    m_items.clear();
    // CheckItem reads the profile, so without one the lists stay empty and searches find nothing.
    if (!PlayerManager::CurrentProfile())
        return;
    const auto find = [&](ItemType type) {
        m_items[type] = WardrobeUtility::CheckItems<CachedRecommendationItem>(type, chapterType, &CheckItem, true);
    };
    find(ItemType::Outfit);
    for (const ItemType type : kAccessories)
        find(type);
}

const RecommendationItems::Items& RecommendationItems::Get(ItemType type) const {
    static const Items kNone;
    const auto found = m_items.find(type);
    return found == m_items.end() ? kNone : found->second;
}

// The list is a copy that callers may thin out, as Reroll does; the items in it are still the
// shared ones.
RecommendationItems::Items RecommendationItems::GetOwned(ItemType type) const {
    Items owned = Get(type);
    std::erase_if(owned, [](const Item& item) { return item->m_currentAvailable != Worn && item->m_currentAvailable != Owned; });
    return owned;
}

RecommendationItems::Item RecommendationItems::FindNotWornOutfit() const {
    const Items& outfits = Get(ItemType::Outfit);
    const auto found = std::ranges::find(outfits, Owned, &CachedRecommendationItem::m_currentAvailable);
    return found == outfits.end() ? nullptr : *found;
}

// Compares addresses, so the item must come from these lists: a copy of an owned item would take
// its own original for an alternative.
bool RecommendationItems::HasAlternative(const CachedRecommendationItem& item) const {
    return std::ranges::any_of(GetOwned(item.m_item->m_itemType), [&](const Item& other) { return other.get() != &item; });
}

void RecommendationItems::SetWorn(const CatalogueItem& item) const {
    const CostumeSlot slot = CostumeSlotUtil::SlotForItem(&item);
    for (const Item& other : Get(item.m_itemType)) {
        // Stepping down comes before the id is compared. If the item is worn already, it turns
        // Owned and then Worn again in the same pass; the other way round it would end as Owned.
        if (other->m_currentAvailable == Worn && CostumeSlotUtil::SlotForItem(other->m_item) == slot &&
            other->m_item->m_femaleItem == item.m_femaleItem)
            other->m_currentAvailable = Owned;
        if (other->m_item->m_itemID == item.m_itemID)
            other->m_currentAvailable = Worn;
    }
}

} // namespace game
