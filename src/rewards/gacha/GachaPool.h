// The rewards that one option of a box has for a player at that moment.
#pragma once
#include "fashion/CatalogueItem.h"
#include "player/Transaction.h"
#include "rewards/gacha/GachaAmount.h"

namespace game::GachaOffline {

// What a reward counts as in the summary of a box.
enum class SummaryItemType {
    Invalid,
    Coins,
    Diamonds,
    TournamentTickets,
    Outfits,
    Accessories,
    Boosters,
    Nothing,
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
    GenericMakeup,
    GenericShoes,
    GenericItem,
};

struct SummaryItemTypeComplex {
    SummaryItemType Type = SummaryItemType::Invalid;
    CatalogueItem::Tier Tier = CatalogueItem::Tier::Common;

    bool IsInvalid() const { return Type == SummaryItemType::Invalid; }
    auto operator<=>(const SummaryItemTypeComplex&) const = default;
};

// The enumerations of the game that options sort their rewards by; -1 for none.
struct CombinedType {
    std::string_view ID; // of a currency or a booster, which stand for themselves
    int kind = -1;       // a GachaAccessoryType or a DanceType
    int tier = -1;

    auto operator<=>(const CombinedType&) const = default;
};

struct PoolItem {
    std::string_view ID; // the pool lives no longer than the tables it comes from
    float weight = 1;
    RandomAmount amount{};
    GachaOffline::CombinedType CombinedType{}; // rewards with the same one are alike
    SummaryItemTypeComplex SummaryType{};
};

class InventoryPool {
public:
    bool IsEmpty() const { return m_items.empty(); }
    const std::vector<PoolItem>& GetItems() const& { return m_items; }
    void GetItems() const&& = delete; // they go with the pool
    void Add(const PoolItem& item) { m_items.push_back(item); }
    // Gives those from that one on an equal part of the weight.
    void ShareWeight(size_t first, float weight);
    // Draws one and adds it to the transaction. The pool must not be empty.
    void Select(Transaction& transaction) const;

private:
    std::vector<PoolItem> m_items;
};

// From 0 up to, not including, 1.
float RandomFloat();

} // namespace game::GachaOffline
