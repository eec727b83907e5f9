// What the wardrobe knows of each item: whether the player may see, wear or buy it, and today's price.
#pragma once
#include "fashion/CatalogueItem.h"
#include "fashion/UnlockInfo.h"
#include "fashion/WardrobeShop.h"
#include "ui/CurrencyDisplay.h"

namespace game {

class CatalogueManager;
class PlayerProfile;
class WardrobeItemContainer;

struct WardrobeItemVisibility {
    void InitItemVisibilityInfo(const PlayerProfile& profile, const CatalogueManager& catalogue, const CatalogueItem& item);
    void OwnItem();

    std::optional<game::UnlockInfo> UnlockInfo;
    bool Owned = false;              // also what is free and open to all
    bool GenericLockVisible = false; // not yet
    bool GachaLockVisible = false;   // only from prize boxes
    std::string PricePanelText;      // of what the wardrobe sells
    bool Locked = false;
    bool Hidden = false;

private:
    void Show(const CatalogueItem& item);
};

class WardrobeItemState {
public:
    explicit WardrobeItemState(const CatalogueItem& item) : m_item(&item) { SetupVisibilityInfo(); }

    // False while there is no profile: nothing is known then.
    bool SetupVisibilityInfo();
    const std::optional<WardrobeItemVisibility>& GetVisibility() const { return m_visibility; }
    bool GetIfOwned() const { return m_visibility && m_visibility->Owned; }
    bool IsUnlockedAndPotentiallyVisible() const { return m_visibility && !m_visibility->Hidden && !m_visibility->Locked; }
    bool IsFreeUnlockedItem() const;
    int CurrentCost() const;
    CurrencyType Currency() const { return m_item->m_currency; }

    // Whether the chosen category shows it.
    void SetActive(bool active);
    bool VisibleByFilter() const { return m_visibleByFilter; }

    void SetupDailyDeal(const WardrobeDeal& deal);
    void RemoveDailyDeal();
    bool IsDailyDeal() const { return m_deal.has_value(); }
    const std::optional<WardrobeDeal>& GetDailyDeal() const { return m_deal; }
    const CurrencyDisplay::Values& GetDisplayValues() const { return m_displayValues; }

    void OwnItem();
    // New things are marked until the player has seen them.
    bool ShouldShowNewIcon(const PlayerProfile& profile) const;

    const CatalogueItem* const m_item; // never none
    engine::Ref<WardrobeItemContainer> Container;

private:
    std::optional<WardrobeItemVisibility> m_visibility;
    bool m_visibleByFilter = false;
    std::optional<WardrobeDeal> m_deal;
    CurrencyDisplay::Values m_displayValues; // of the deal
};

} // namespace game
