// A player as prize boxes see him: what he may get and what he has.
#pragma once
#include "fashion/CatalogueData.h"

#include <array>
#include <span>

namespace game {

class Inventory;
class CatalogueManager;

namespace GachaOffline {

enum class PurchaseState { Unknown, Available, Purchased, Locked };
// How the contents of a box are put into words: each kind by itself, accessories together, or shoes, hair and makeup apart.
enum class SummaryMode { Detailed, AccessoryType, ShoesHairMakeup };

class Player {
public:
    virtual ~Player() = default;

    virtual const CatalogueData& GetCatalogue() const = 0;
    // An item that could be turned into currency counts as owned only when that is asked for.
    virtual PurchaseState CanReceiveItem(const CatalogueItem& item, bool checkOwnership) const = 0;
    virtual bool CanReceiveTournamentTickets() const = 0;
    virtual SummaryMode GetSummaryMode() const { return SummaryMode::ShoesHairMakeup; }
    virtual bool SummarisesByTier() const { return true; }
    // Of the price of an item that he has already.
    virtual int GetDuplicatePercentage() const { return 100; }

    // What boxes may give him, in the order of the catalogue. Asked for once and then kept: a player lasts for one opening, or
    // for as many as nothing changes for him.
    using Items = std::vector<const CatalogueItem*>;
    const Items& GetOutfits(CatalogueItem::Tier tier, bool checkOwnership) const;
    const Items& GetAccessories(GachaAccessoryType type, CatalogueItem::Tier tier, bool checkOwnership) const;

private:
    static constexpr size_t kTiers = 3;
    static constexpr size_t kKinds = 10; // the outfits come first
    using Stock = std::array<Items, kTiers * kKinds>;
    const Items& Find(size_t kind, CatalogueItem::Tier tier, bool checkOwnership) const;

    mutable std::array<std::optional<Stock>, 2> m_stock; // without and with a look at what he owns
};

// The one who plays.
class ThePlayer final : public Player {
public:
    ThePlayer(const CatalogueManager& catalogue, const Inventory& inventory) : m_catalogue(catalogue), m_inventory(inventory) {}

    const CatalogueData& GetCatalogue() const override;
    PurchaseState CanReceiveItem(const CatalogueItem& item, bool checkOwnership) const override;
    bool CanReceiveTournamentTickets() const override;
    int GetDuplicatePercentage() const override;

private:
    const CatalogueManager& m_catalogue;
    const Inventory& m_inventory;
};

// Anybody: the state holds for every item.
class HypotheticalPlayer final : public Player {
public:
    explicit HypotheticalPlayer(const CatalogueData& catalogue, PurchaseState state = PurchaseState::Available,
                                SummaryMode mode = SummaryMode::ShoesHairMakeup, bool byTier = true) :
        m_catalogue(catalogue), m_purchaseState(state), m_summaryMode(mode), m_summariseByTier(byTier) {}

    const CatalogueData& GetCatalogue() const override { return m_catalogue; }
    PurchaseState CanReceiveItem(const CatalogueItem&, bool) const override { return m_purchaseState; }
    bool CanReceiveTournamentTickets() const override { return m_purchaseState == PurchaseState::Available; }
    SummaryMode GetSummaryMode() const override { return m_summaryMode; }
    bool SummarisesByTier() const override { return m_summariseByTier; }

private:
    const CatalogueData& m_catalogue;
    PurchaseState m_purchaseState;
    SummaryMode m_summaryMode;
    bool m_summariseByTier;
};

} // namespace GachaOffline
} // namespace game
