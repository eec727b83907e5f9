/*
 * Picks an outfit and up to two accessories for a level and notes them in the player's profile, so
 * that the same level brings them back. Begin empties the slots and must come before Choose, which
 * loads the saved picks or makes new ones: purchases first, then random items, the accessories in
 * the outfit's colour. New and rerolled picks go through Take, which fills the slot and the record
 * together, until LevelWon drops the record. The items are shared with RecommendationItems, so a
 * change of their state shows here at once.
 */
#include "fashion/recommendation/LevelRecommendation.h"

#include "engine/core/Random.h"
#include "framework/MiscUtil.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <algorithm>

namespace game {

namespace {

// Needs a current profile. What callers write through the reference lands in it.
ItemsRecommendation& GetRecord() {
    return PlayerManager::CurrentProfile()->ItemsRecommendation;
}

const RecommendationItems::Item& PickAny(const RecommendationItems::Items& items) {
    return items[size_t(engine::RandomRange(0, int(items.size())))];
}

} // namespace

void LevelRecommendation::Begin(Level level) {
    m_level = std::move(level);
    m_recommended = {};
}

void LevelRecommendation::Choose() {
    if (RecommendedItems* const saved = FindSaved())
        return Load(*saved);
    ChooseOutfit();
    // The outfit has to be there already: its first bonus tile colour decides which random
    // accessories fit, so it must have at least one.
    ChooseAccessories(GetOutfit()->m_bonusTileColours.front());
}

int LevelRecommendation::CountWorn() const {
    return int(std::ranges::count_if(
        m_recommended, [](const Item& item) { return item && item->m_currentAvailable == AvailableForRecommendation::Worn; }));
}

RecommendedItems* LevelRecommendation::FindSaved() const {
    ItemsRecommendation& record = GetRecord();
    if (m_level.environment == RecommendationEnvironment::Tournament)
        return record.PreviousTournamentSeed == m_level.tournamentSeed ? &record.m_itemsRecommendedForTournament : nullptr;
    const auto level = record.m_campaignRecommendedItems.find(m_level.id);
    return level == record.m_campaignRecommendedItems.end() ? nullptr : &level->second;
}

// New clothes push chance finds aside.
void LevelRecommendation::Load(RecommendedItems& saved) {
    for (size_t slot = 0; slot < m_recommended.size(); ++slot) {
        RecommendedItem& item = saved.Items[slot];
        RecommendedItem& last = saved.Items.back();
        const bool mayChange = item.RecommendedItemType == RecommendedItemType::Random;
        // Slot 1 is filled before slot 2, so IsTaken can't see yet what the last slot will keep.
        // FindBought is told its kind, or both slots could end up with shoes.
        const bool isLastKept = slot == 1 && last.RecommendedItemType != RecommendedItemType::Random;
        const Item bought = mayChange ? FindBought(slot == 0, isLastKept ? last.ItemType : ItemType::None) : nullptr;
        // Say slot 1 has random shoes, slot 2 a random wrist item, and another wrist item was
        // bought. The swap moves the shoes to slot 2, and Take writes the purchase over the old
        // wrist item in slot 1. Without the swap the shoes would be lost and both slots would hold
        // wrist items.
        if (bought && slot == 1 && last.ItemType == bought->m_item->m_itemType)
            std::swap(item, last); // it takes the place of its like, not of the other accessory
        if (bought)
            Take(slot, bought, RecommendedItemType::Bought);
        else
            m_recommended[slot] = LoadItem(slot, item);
    }
}

// Null when the item is not among those of this chapter; the slot then stays empty. CanReroll is
// worked out anew, as the player may own other things by now.
LevelRecommendation::Item LevelRecommendation::LoadItem(size_t slot, const RecommendedItem& saved) const {
    const Item item = m_items.Find(slot == 0 ? ItemType::Outfit : saved.ItemType, saved.ItemId);
    if (item)
        item->CanReroll = saved.RecommendedItemType != RecommendedItemType::Reroll && m_items.HasAlternative(*item);
    return item;
}

bool LevelRecommendation::IsTaken(ItemType kind) const {
    return std::ranges::any_of(m_recommended, [&](const Item& item) { return item && item->m_item->m_itemType == kind; });
}

// The first new thing that the player can wear here; of accessories, one of a kind that has no place yet and gets none.
LevelRecommendation::Item LevelRecommendation::FindBought(bool isOutfit, ItemType kept) const {
    if (m_level.environment != RecommendationEnvironment::Campaign)
        return nullptr;
    for (const BoughtItem& bought : GetRecord().m_boughtItems) {
        if ((bought.ItemType == ItemType::Outfit) != isOutfit || IsTaken(bought.ItemType) ||
            (kept != ItemType::None && bought.ItemType == kept))
            continue;
        // A purchase that can't be found for this chapter is passed over but stays on the list, so
        // another level can still offer it.
        if (const Item item = m_items.Find(bought.ItemType, bought.ItemId))
            return item;
    }
    return nullptr;
}

void LevelRecommendation::ChooseOutfit() {
    const Item bought = FindBought(true);
    Take(0, bought ? bought : PickAny(m_items.Get(ItemType::Outfit)),
         bought ? RecommendedItemType::Bought : RecommendedItemType::Random);
}

void LevelRecommendation::ChooseAccessories(TileColour colour) {
    // Counts down from slot 2 and stops at 0, which is the outfit's. Purchases go in whatever
    // their colour. With a bought necklace in slot 2, slot 1 gets the first shuffled kind other
    // than Neck that has an item of the colour, or stays empty.
    size_t slot = 2;
    while (slot > 0) {
        const Item bought = FindBought(false);
        if (!bought)
            break;
        Take(slot--, bought, RecommendedItemType::Bought);
    }
    std::vector<ItemType> kinds(std::begin(RecommendationItems::kAccessories), std::end(RecommendationItems::kAccessories));
    MiscUtil::Shuffle(kinds);
    for (const ItemType kind : kinds) {
        const RecommendationItems::Items items = CachedItemsExtension::ChooseItemsByColour(m_items.Get(kind), colour);
        if (slot > 0 && !IsTaken(kind) && !items.empty())
            Take(slot--, PickAny(items), RecommendedItemType::Random);
    }
}

// The item must not be null. A slot filled by a reroll can't be rerolled again, and the record
// keeps that for the next visit.
void LevelRecommendation::Take(size_t slot, const Item& item, RecommendedItemType how) {
    m_recommended[slot] = item;
    item->m_originalAvailable = item->m_currentAvailable;
    item->CanReroll = how != RecommendedItemType::Reroll && m_items.HasAlternative(*item);
    RecommendedItem saved;
    saved.ItemId = item->m_item->m_itemID;
    saved.ItemType = item->m_item->m_itemType;
    saved.RecommendedItemType = how;
    ItemsRecommendation& record = GetRecord();
    if (m_level.environment != RecommendationEnvironment::Tournament) {
        record.m_campaignRecommendedItems[m_level.id].Items[slot] = saved;
        return;
    }
    record.m_itemsRecommendedForTournament.Items[slot] = saved;
    record.PreviousTournamentSeed = m_level.tournamentSeed;
}

// Draws from owned items of the same kind, so the two accessories stay different in kind; colour
// plays no part. The slot must be 0 to 2.
bool LevelRecommendation::Reroll(size_t slot) {
    if (!m_recommended[slot])
        return false;
    RecommendationItems::Items others = m_items.GetOwned(m_recommended[slot]->m_item->m_itemType);
    std::erase(others, m_recommended[slot]);
    if (others.empty())
        return false;
    Take(slot, PickAny(others), RecommendedItemType::Reroll);
    return true;
}

// Goes round Take, so the record keeps the earlier outfit and the next Choose starts from that one
// again.
bool LevelRecommendation::ChooseNotWornOutfit() {
    const Item other = m_items.FindNotWornOutfit();
    if (other)
        m_recommended.front() = other;
    return other != nullptr;
}

void LevelRecommendation::LevelWon(const std::string& levelId) {
    ItemsRecommendation& record = GetRecord();
    const auto level = record.m_campaignRecommendedItems.find(levelId);
    if (level == record.m_campaignRecommendedItems.end())
        return;
    // A purchase that was rerolled away is no longer marked Bought here, so it stays new and can
    // come up at a later level.
    for (const RecommendedItem& item : level->second.Items)
        if (item.RecommendedItemType == RecommendedItemType::Bought)
            std::erase_if(record.m_boughtItems, [&](const BoughtItem& bought) { return bought.ItemId == item.ItemId; });
    record.m_campaignRecommendedItems.erase(level);
    PlayerManager::SavePlayerProfile();
}

} // namespace game
