// What a prize box promises, worked out from its slots by going through every way in which it can open.
#pragma once
#include "rewards/gacha/GachaBoxes.h"
#include "shop/GachaSummaryItem.h"

#include <map>

namespace game::GachaOffline {

// How much of one thing the box gives: at all, in every opening, and in some openings on top of that.
struct SummaryItem {
    SummaryItemTypeComplex Type;
    int64_t AbsoluteMin = 0;
    int64_t AbsoluteMax = 0;
    int64_t GuaranteedMin = 0;
    int64_t GuaranteedMax = 0;
    int64_t PotentialMin = 0;
    int64_t PotentialMax = 0;

    bool operator==(const SummaryItem&) const = default;

    // Both or one of the two. An empty one changes nothing; the types must be equal else.
    static SummaryItem And(const SummaryItem& a, const SummaryItem& b);
    static SummaryItem Or(SummaryItem a, SummaryItem b);
    // The same where another opening may give none.
    SummaryItem NotGuaranteed() const;
};

using Summary = std::map<SummaryItemTypeComplex, SummaryItem>;

// Those that are not empty, as screens show them.
std::vector<GachaSummaryItem> MakeSummaryItems(const Summary& summary);

struct GachaSim {
    // All that the box may give this player; empty when some way of opening it comes to a slot with nothing for him. Throws for a
    // box that may give nothing at all, as for one that is written wrongly.
    static Summary GetSummary(const GachaBox& box, const Player& player);
    // Whether the box always has something for this player in each slot.
    static bool IsGachaAvailable(const GachaBox& box, const Player& player);
    // The same for anybody who may have everything in the catalogue.
    static bool AllowAny(const GachaBox& box, const CatalogueData& catalogue);
};

} // namespace game::GachaOffline
