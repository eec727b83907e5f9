/*
 * Works out what the player may do with one catalogue item and what it costs today.
 * SetupVisibilityInfo takes a snapshot from profile and catalogue, and the queries read that
 * snapshot until it is taken again. A daily deal is kept beside it, with its prices ready as text.
 * Changes are passed on to the container if there is one.
 */
#include "fashion/WardrobeItemState.h"

#include "fashion/CatalogueHandler.h"
#include "fashion/WardrobeItemContainer.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

namespace game {

void WardrobeItemVisibility::InitItemVisibilityInfo(const PlayerProfile& profile, const CatalogueManager& catalogue,
                                                    const CatalogueItem& item) {
    *this = {};
    Owned = profile.CheckIfOwnItem(item.m_itemID);
    // Hidden items still show up for a player who owns them.
    Hidden = item.m_hidden && !Owned;
    // Owned items leave with UnlockInfo and price empty, so no lock or price is shown for them.
    if (item.m_hidden || Owned)
        return;
    UnlockInfo = catalogue.GetUnlockInfo(&item);
    if (UnlockInfo)
        Show(item);
    else
        Hidden = true;
}

// Needs UnlockInfo to be filled. An unlocked Hair for 300 coins gets the coin glyph and "300"; an
// item of a type not sold here gets the gacha lock, yet Locked stays false.
void WardrobeItemVisibility::Show(const CatalogueItem& item) {
    const bool isSoldHere =
        item.m_itemType == ItemType::Hair || item.m_itemType == ItemType::Head || item.m_itemType == ItemType::HairColour;
    switch (UnlockInfo->m_lockType) {
    case LockType::Unlocked:
        // Asked before the cost, or a gacha item with cost 0 would count as owned.
        if (item.m_currency == CurrencyType::Gacha)
            Locked = GachaLockVisible = true;
        else if (item.m_cost == 0)
            Owned = true;
        else if (isSoldHere)
            PricePanelText = std::string(CurrencyDisplay::CurrencyGlyph(item.m_currency)) + std::to_string(item.m_cost);
        else
            GachaLockVisible = true;
        return;
    case LockType::Diary:
        // A diary item whose chapter may not be shown yet is hidden rather than locked.
        Hidden = !UnlockServices::Get().IsLockedItemVisible(UnlockInfo->m_diaryChapterID);
        Locked = GenericLockVisible = !Hidden;
        return;
    case LockType::Tournament:
    case LockType::DailyReward:
        Locked = GenericLockVisible = true;
        return;
    }
    Hidden = true;
}

void WardrobeItemVisibility::OwnItem() {
    Hidden = GenericLockVisible = GachaLockVisible = false;
    Owned = true;
}

bool WardrobeItemState::SetupVisibilityInfo() {
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Emptied first, so that no old answer survives when the profile is gone.
    m_visibility.reset();
    if (handler && profile)
        m_visibility.emplace().InitItemVisibilityInfo(*profile, handler->GetCatalogueManager(), *m_item);
    return m_visibility.has_value();
}

// False for what the profile already owns, since UnlockInfo stays empty there.
bool WardrobeItemState::IsFreeUnlockedItem() const {
    return m_item->m_cost == 0 && m_item->m_currency != CurrencyType::Gacha && m_visibility && m_visibility->UnlockInfo &&
           m_visibility->UnlockInfo->m_lockType == LockType::Unlocked;
}

int WardrobeItemState::CurrentCost() const {
    if (!IsDailyDeal())
        return m_item->m_cost;
    // Diamonds win: 5 diamonds and 200 coins give 5. SetupDailyDeal picks the currency by the same
    // rule, and the two must agree.
    return m_deal->now.Diamonds >= 1 ? m_deal->now.Diamonds : m_deal->now.Coins;
}

void WardrobeItemState::SetActive(bool active) {
    // Remembered even without a container.
    m_visibleByFilter = active;
    if (Container)
        Container->GetObject().SetActive(active);
}

void WardrobeItemState::SetupDailyDeal(const WardrobeDeal& deal) {
    if (GetIfOwned())
        return;
    const Cost& now = deal.now;
    const Cost& before = deal.before;
    m_deal = deal;
    // Cleared so that a price of zero leaves no text from an earlier deal.
    m_displayValues = {};
    if (now.Diamonds >= 1 || now.Coins >= 1) {
        m_displayValues.m_newCurrency = now.Diamonds >= 1 ? CurrencyType::Diamonds : CurrencyType::Coins;
        m_displayValues.m_newValue = std::to_string(now.Diamonds >= 1 ? now.Diamonds : now.Coins);
    }
    // Judged apart from the new price, so a deal may go from 50 diamonds to 800 coins.
    if (before.Diamonds > 0 || before.Coins > 0) {
        m_displayValues.m_origCurrency = before.Diamonds > 0 ? CurrencyType::Diamonds : CurrencyType::Coins;
        m_displayValues.m_origValue = std::to_string(before.Diamonds > 0 ? before.Diamonds : before.Coins);
    }
    if (Container)
        Container->InitDailyDeal();
}

// Changes the data alone; the cell shows the old price until its Resetup.
void WardrobeItemState::RemoveDailyDeal() {
    m_deal.reset();
    m_displayValues = {};
}

void WardrobeItemState::OwnItem() {
    if (DressRecommendation* const recommendation = DressRecommendation::Instance())
        recommendation->OnItemEquipped(*m_item, false);
    if (Container)
        Container->HidePurchaseUI();
    if (m_visibility)
        m_visibility->OwnItem();
}

// Owned items can be new as well, as long as they haven't been seen.
bool WardrobeItemState::ShouldShowNewIcon(const PlayerProfile& profile) const {
    return IsUnlockedAndPotentiallyVisible() && m_item->m_femaleItem && !profile.Inventory.IsSeenItem(m_item->m_itemID);
}

} // namespace game
