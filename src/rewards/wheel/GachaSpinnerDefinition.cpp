/*
 * Loads a prize wheel from JSON and draws its winner by weight. Load turns away wheels with gaps,
 * so the other methods can index segments and levels without checking. The offer's upgrade numbers
 * choose the level of a segment, and that level supplies both its weight and its amount. Spin
 * writes the winning index and the prize into the transaction.
 */
#include "rewards/wheel/GachaSpinnerDefinition.h"

#include "engine/core/Random.h"
#include "framework/JSONBundle.h"
#include "player/PlayerProfile.h"
#include "rewards/gacha/GachaOfflineManager.h"
#include "shop/ShopOfferInstance.h"
#include "ui/TimeToText.h"

#include <algorithm>

namespace game {

void GachaSpinnerLevel::Describe(engine::Describer<GachaSpinnerLevel>& type) {
    type.Field<&GachaSpinnerLevel::Amount>("Amount").Field<&GachaSpinnerLevel::Weight>("Weight");
}
void GachaSpinnerSegment::Describe(engine::Describer<GachaSpinnerSegment>& type) {
    type.Field<&GachaSpinnerSegment::Items>("Items")
        .Field<&GachaSpinnerSegment::GachaBox>("GachaBox")
        .Field<&GachaSpinnerSegment::Levels>("Levels")
        .Field<&GachaSpinnerSegment::Icon>("Icon");
}
void GachaSpinnerDefinition::Describe(engine::Describer<GachaSpinnerDefinition>& type) {
    type.Field<&GachaSpinnerDefinition::ID>("ID").Field<&GachaSpinnerDefinition::Segments>("Segments");
}

std::string GachaSpinnerSegment::DescribeAmount(int32_t amount) const {
    return GetItem() == PlayerProfile::ms_InfiniteLivesID ? TimeToText::GetDuration(amount) : std::to_string(amount);
}

std::optional<GachaSpinnerDefinition> GachaSpinnerDefinition::Load(const ShopOfferInstance& offer) {
    GachaSpinnerDefinition wheel;
    if (offer.Items.empty() || !JSONBundle("Economy", "gachaspinners/" + offer.Items.front().ID + ".json").LoadBundle(wheel))
        return {};
    // GetItem reads Items.front() and GetLevelIndex clamps to the last level, and neither works on
    // an empty list.
    const auto isBroken = [](const GachaSpinnerSegment& segment) { return segment.Items.empty() || segment.Levels.empty(); };
    if (wheel.Segments.empty() || std::ranges::any_of(wheel.Segments, isBroken))
        return {};
    return wheel;
}

size_t GachaSpinnerDefinition::GetLevelIndex(const ShopOfferInstance& offer, size_t segment) const {
    // The offer may list fewer upgrades than there are segments; the rest stay at level 0. With
    // three levels, an upgrade of 5 gives index 2.
    const int32_t level = segment < offer.SpinnerUpgrades.size() ? offer.SpinnerUpgrades[segment] : 0;
    return size_t(std::clamp(level, 0, int32_t(Segments[segment].Levels.size()) - 1));
}

bool GachaSpinnerDefinition::Spin(const ShopOfferInstance& offer, Transaction& transaction) const {
    int total = 0;
    for (size_t i = 0; i < Segments.size(); ++i)
        total += GetLevel(offer, i).Weight;
    if (total <= 0)
        return false;
    // Weights 5, 3 and 2 with a draw of 6: 6 - 5 = 1 goes on, 1 - 3 = -2 stops at segment 1. A
    // segment of weight 0 can't win, as it leaves the draw at 0 or more.
    int drawn = engine::RandomRange(0, total);
    size_t winner = 0;
    while ((drawn -= GetLevel(offer, winner).Weight) >= 0)
        ++winner;
    transaction.spinnerSegment = int32_t(winner);
    const GachaSpinnerSegment& won = Segments[winner];
    if (won.IsBox())
        GachaOfflineManager::AddGachaBox(transaction, won.GachaBox, transaction.AnalyticsInfo.currentEnvironment);
    else
        transaction.items.emplace_back(won.GetItem(), GetLevel(offer, winner).Amount);
    return true;
}

} // namespace game
