// A line of what a prize box holds: so much for certain, so much more perhaps.
#pragma once
#include "backend/rest/GachaSummary.h"
#include "fashion/CatalogueItem.h"

namespace game {

// The numbers follow from the order here and are written out again in the name table below, so a
// new kind belongs at the end of both; put in front of Boosters it would shift every later number
// away from its name.
enum class GachaItemType : int32_t {
    Coins,
    Diamonds,
    Outfits,
    Accessories,
    Boosters,
    Hair,
    Heels,
    Trainers,
    Boots,
    FaceMakeup,
    LipsMakeup,
    Earrings,
    MasksGlasses,
    Neck,
    Wrist,
    SkinColour,
    EyeColour,
    HairColour,
    TournamentTickets,
    GenericMakeup,
    GenericShoes,
    GenericItem,
};

struct GachaSummaryItem {
    struct Range {
        int32_t min = 0;
        int32_t max = 0;
        bool operator==(const Range&) const = default;
    };

    // With 2 to 3 guaranteed and 0 to 5 potential, true gives {2, 3} and false {0, 5}; the two are
    // not added up.
    Range GetRange(bool guaranteed) const {
        return guaranteed ? Range{GuaranteedMin, GuaranteedMax} : Range{PotentialMin, PotentialMax};
    }
    bool operator==(const GachaSummaryItem&) const = default;

    // None for a kind that this game doesn't know.
    static std::optional<GachaSummaryItem> FromBackend(const rest::GachaSummaryItem& line);

    GachaItemType Type = GachaItemType::Coins;
    CatalogueItem::Tier Tier = CatalogueItem::Tier::Common;
    int32_t GuaranteedMin = 0;
    int32_t GuaranteedMax = 0;
    int32_t PotentialMin = 0;
    int32_t PotentialMax = 0;
};

} // namespace game

// Names and numbers are matched by hand: "Hair" is 5 because five kinds stand before it in the
// enum. Renaming an enumerator leaves its text here as it was.
template <>
struct engine::EnumerationNames<game::GachaItemType> {
    static constexpr EnumerationValue values[] = {
        {"Coins", 0},
        {"Diamonds", 1},
        {"Outfits", 2},
        {"Accessories", 3},
        {"Boosters", 4},
        {"Hair", 5},
        {"Heels", 6},
        {"Trainers", 7},
        {"Boots", 8},
        {"FaceMakeup", 9},
        {"LipsMakeup", 10},
        {"Earrings", 11},
        {"MasksGlasses", 12},
        {"Neck", 13},
        {"Wrist", 14},
        {"SkinColour", 15},
        {"EyeColour", 16},
        {"HairColour", 17},
        {"TournamentTickets", 18},
        {"GenericMakeup", 19},
        {"GenericShoes", 20},
        {"GenericItem", 21},
    };
};
