/*
 * Writes a message about what is still open to the player: stars not yet earned, the next rank,
 * clothes to buy. The work is done once at each enabling, so changes made while it is shown wait
 * for the next one. Without a profile, tracker or text nothing is touched.
 */
#include "diary/WhatWaits.h"

#include "dance/DanceProgressManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/recommendation/RecommendationItems.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/I2Tags.h"

namespace game {

namespace {
constexpr int kStarsOfLevel = 3;

// They are offered to her before levels.
int CountClothesForSale(const PlayerProfile& profile) {
    const CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    int count = 0;
    const auto look = [&](const CatalogueItem& item) {
        // The whole test counts as 1 or 0, so an item is added only if it passes each part.
        // Outfits and accessories share the one total.
        count += item.m_cost > 0 && item.m_currency != CurrencyType::Gacha && !item.m_hidden &&
                 item.m_femaleItem == profile.IsFemale && !profile.CheckIfOwnItem(item.m_itemID) &&
                 catalogue.CheckIfUnlockedItem(item);
        return true;
    };
    catalogue.m_catalogueData.Enumerate(look, ItemType::Outfit);
    for (const ItemType type : RecommendationItems::kAccessories)
        catalogue.m_catalogueData.Enumerate(look, type);
    return count;
}
} // namespace

void WhatWaits::Describe(engine::Describer<WhatWaits>& type) {
    type.Base<Component>().Field<&WhatWaits::m_text>("m_text");
}

void WhatWaits::WhenEnabled() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
    if (!profile || !progress || !m_text)
        return;
    // After 10 completed levels with 24 stars, 3 * 10 - 24 = 6 are hidden. If the next rank needs
    // 28, NUM becomes 4.
    const int stars = profile->GetDanceStars(), hidden = kStarsOfLevel * progress->CompletedLevels() - stars;
    const DanceProgressManager* const ranks = DanceProgressManager::Instance();
    const RankSettings::Rank* const next = ranks ? ranks->GetNextRank() : nullptr;
    const bool canRise = next && next->StarsNeeded > stars;
    I2Tags& tags = I2Tags::Of(*m_text);
    tags.SetVariable("STAR_COUNT", int64_t(hidden));
    if (canRise) {
        tags.SetVariable("NUM", int64_t(next->StarsNeeded - stars));
        tags.SetVariable("LEAGUE", VariableContext(next->RankName, true));
    }
    // Having no hidden stars comes first, even when a higher rank is within reach.
    std::string text = hidden <= 0 ? "<OPEN_EVERY_DAY_ALL>" : canRise ? "<OPEN_EVERY_DAY_RANK>" : "<OPEN_EVERY_DAY_MORE>";
    if (const int clothes = CountClothesForSale(*profile)) {
        tags.SetVariable("COUNT", int64_t(clothes));
        text += " <OPEN_EVERY_DAY_CLOTHES>";
    }
    m_text->SetText(text);
}

} // namespace game
