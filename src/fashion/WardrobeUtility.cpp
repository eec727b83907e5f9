/*
 * Answers two questions about a catalogue item, for CheckItems in the header: may it be used in a
 * chapter, and which tile colours do its tags give.
 */
#include "fashion/WardrobeUtility.h"

#include "match3/levels/BoardGeneratorData.h"

namespace game {

using enum AvailableForRecommendation;

AvailableForRecommendation WardrobeUtility::CheckIfAvailableForChapter(const CatalogueItem& item,
                                                                       const std::string& chapterType) {
    const CatalogueHandler* const catalogue = CatalogueHandler::Instance();
    if (!catalogue || !item.m_femaleItem || item.m_hidden || !item.SuitableForChapterType(chapterType) ||
        item.GetSubType() == OutfitType::Training)
        return NotAvailable;
    const auto lock = catalogue->GetCatalogueManager().GetUnlockInfo(&item);
    if (!lock || lock->m_lockType == LockType::DailyReward)
        return NotAvailable;
    // Gacha currency rules an item out when its lock is Unlocked; under another lock type it
    // passes.
    const bool isOnlyInBoxes = lock->m_lockType == LockType::Unlocked && item.m_currency == CurrencyType::Gacha;
    return isOnlyInBoxes ? NotAvailable : Owned;
}

std::vector<TileColour> WardrobeUtility::GetBonusTileColours(const CatalogueItem& item) {
    const engine::Asset<TileColourTags> table("TileColourTags");
    std::vector<TileColour> colours;
    // Two tags of one colour give that colour twice; without a match the list stays empty.
    for (const std::string& tag : item.m_tags)
        if (const TileColour colour = table->GetColourBoosterColour(tag); colour != TileColourNone)
            colours.push_back(colour);
    return colours;
}

} // namespace game
