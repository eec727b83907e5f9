/*
 * Fills one cell of the wardrobe's grid from a WardrobeItemState and hands the player's taps to
 * the controller. Setup ties cell and state to each other, has the state work out its visibility
 * afresh, and draws lock, price and new mark from that. Release cuts both links, so a pooled cell
 * holds no item. The drawing helpers read m_state unchecked and rely on Setup having run. A tap
 * may end at a popup that explains the lock; otherwise the item goes through the controller's
 * slots, its purchase panel and the character's costume, in that order.
 */
#include "fashion/WardrobeItemContainer.h"

#include "engine/canvas/Image.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemPopup.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeMenu.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "ui/I2Tags.h"
#include "ui/UIVisibilityEvent.h"

namespace game {

namespace {

constexpr engine::Colour kWhite{1, 1, 1, 1};

// An empty variable means the text has no number to fill in. Otherwise the variable is set first,
// so that it is in place when the text is written.
void ShowWith(engine::Text* text, std::string_view variable, const std::string& value, const std::string& written) {
    if (!text)
        return;
    if (!variable.empty())
        I2Tags::Of(*text).SetVariable(variable, value);
    text->SetText(written);
}

} // namespace

// Frame and picture need just the catalogue item and come first. Lock, price and new mark need the
// visibility, which stays empty without a profile or catalogue; the early return keeps the helpers
// from reading it then.
void WardrobeItemContainer::Setup(WardrobeItemState& state) {
    m_state = &state;
    state.Container = this;
    const CatalogueItem& item = *state.m_item;
    if (m_frame)
        m_frame->SetSprite(WardrobeController::GetTierFrame(item.m_tier));
    if (const CatalogueHandler* const handler = m_image ? CatalogueHandler::Instance() : nullptr)
        handler->GetCatalogueManager().ConfigureItemImage(&item, *m_image);
    if (!state.SetupVisibilityInfo() || state.GetVisibility()->Hidden)
        return;
    ShowLock();
    ShowPrice();
    SetupNewIcon();
}

// The cell keeps no flag for being selected, so it is read back from the mark itself. Calling
// SetSelected again also brings the worn mark in line with an ownership that may just have
// changed.
void WardrobeItemContainer::Resetup() {
    if (!m_state)
        return;
    Setup(*m_state);
    SetSelected(m_selected && m_selected->GetObject().IsActiveSelf());
}

// The state outlives its cell. Clearing its Container makes the state's own calls skip the cell
// once that may show something else.
void WardrobeItemContainer::Release() {
    SetSelected(false);
    if (m_state)
        m_state->Container = nullptr;
    m_state = nullptr;
}

void WardrobeItemContainer::ShowLock() {
    const WardrobeItemVisibility& visibility = *m_state->GetVisibility();
    GeneralHelpers::Enable(m_lockedPanel.Get(), visibility.GenericLockVisible);
    // Both kinds of lock share this one picture: white for the generic lock, the colour of the
    // item's tier for the gacha lock. Generic wins if both are set.
    if (m_genericLock) {
        m_genericLock->GetObject().SetActive(visibility.GenericLockVisible || visibility.GachaLockVisible);
        m_genericLock->SetColour(visibility.GenericLockVisible ? kWhite
                                                               : WardrobeController::GetTierColour(m_state->m_item->m_tier));
    }
    if (!visibility.GenericLockVisible || !visibility.UnlockInfo)
        return;
    const UnlockInfo& lock = *visibility.UnlockInfo;
    // A diary lock at level 12 sets LEVEL to "12". The last text serves daily rewards, as Show
    // raises the generic lock just for diary, tournament and daily reward.
    if (lock.m_lockType == LockType::Diary)
        ShowWith(m_unlockLevelText.Get(), "LEVEL", std::to_string(lock.m_diaryLevelNumber), "<CURRENT_LEVEL>");
    else
        ShowWith(m_unlockLevelText.Get(), {}, {}, lock.m_lockType == LockType::Tournament ? "<TOURNAMENT>" : "<DAILY_REWARD>");
}

void WardrobeItemContainer::ShowPrice() {
    const WardrobeItemVisibility& visibility = *m_state->GetVisibility();
    const bool isForSale = !visibility.Owned && !visibility.GachaLockVisible && !visibility.PricePanelText.empty();
    // The tag may be left from the item shown before. It goes off first, and InitDailyDeal below
    // turns it on again for a deal.
    GeneralHelpers::Enable(m_discountTag.Get(), false);
    GeneralHelpers::Enable(m_pricePanel.Get(), isForSale);
    if (isForSale && m_priceText)
        m_priceText->SetText(visibility.PricePanelText);
    if (m_state->IsDailyDeal() && !visibility.Owned)
        InitDailyDeal();
}

// SetupDailyDeal calls this too, on a cell already on display, so the checks made in ShowPrice are
// repeated here. With 500 coins and a discount of 25, the price becomes the coin glyph and "500",
// and PERCENT becomes "25".
void WardrobeItemContainer::InitDailyDeal() {
    const auto& visibility = m_state->GetVisibility();
    if (!m_state->IsDailyDeal() || !visibility || visibility->GenericLockVisible || visibility->GachaLockVisible)
        return;
    const CurrencyDisplay::Values& price = m_state->GetDisplayValues();
    if (m_priceText)
        m_priceText->SetText(std::string(CurrencyDisplay::CurrencyGlyph(price.m_newCurrency)) + price.m_newValue);
    GeneralHelpers::Enable(m_discountTag.Get(), true);
    ShowWith(m_priceTags.Get(), "PERCENT", std::to_string(m_state->GetDailyDeal()->discount), "<SHOP_DISCOUNT>");
}

void WardrobeItemContainer::HidePurchaseUI() {
    GeneralHelpers::Enable(m_pricePanel.Get(), false);
    GeneralHelpers::Enable(m_discountTag.Get(), false);
}

// The tick stands for what is worn, not for what is tried on.
void WardrobeItemContainer::SetSelected(bool isSelected) {
    if (!m_selected)
        return;
    // This mark follows ownership, whatever isSelected says.
    GeneralHelpers::Enable(m_wornMark.Get(), m_state && m_state->GetIfOwned());
    m_selected->GetObject().SetActive(isSelected);
    // Takes the tier's colour but keeps the transparency the picture already has.
    if (isSelected && m_state)
        m_selected->SetColour(WardrobeController::GetTierColour(m_state->m_item->m_tier).WithAlpha(m_selected->GetColour().a));
}

// This and IsNew ask the scene objects, so hiding the price panel or the icon changes the answer
// at once.
bool WardrobeItemContainer::IsBuyable() const {
    return GeneralHelpers::IsEnabled(m_pricePanel.Get());
}
bool WardrobeItemContainer::IsNew() const {
    return GeneralHelpers::IsEnabled(m_newIcon.Get());
}

void WardrobeItemContainer::SetupNewIcon() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const bool isNew = profile && m_state->ShouldShowNewIcon(*profile);
    GeneralHelpers::Enable(m_newIcon.Get(), isNew);
    if (!m_uiVisibilityEvent)
        return;
    m_uiVisibilityEvent->SetTarget(&GetRect());
    // The cell has to sit two levels below the scrolling object, as neither parent is checked.
    m_uiVisibilityEvent->SetViewPort(GetObject().GetParent()->GetParent()->FindRect()); // what the grid scrolls in
    m_uiVisibilityEvent->SetEnabled(isNew);
    // Time gathered for the item shown before must not count for this one.
    m_uiVisibilityEvent->ResetTimer();
}

void WardrobeItemContainer::MarkAsSeen() {
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
        profile->Inventory.AddSeenItem(m_state->m_item->m_itemID);
}

void WardrobeItemContainer::DisableNewNotification() {
    if (!m_state)
        return;
    GeneralHelpers::Enable(m_newIcon.Get(), false);
    if (m_uiVisibilityEvent)
        m_uiVisibilityEvent->SetEnabled(false);
    // Recorded before the message and the tab refresh, so that whoever reads the seen items in
    // answer finds this one among them.
    MarkAsSeen();
    InstantMessageSystem::SendMessage(WardrobeController::WARDROBE_ITEM_NEWICON_UPDATE);
    if (TabManager* const tabs = TabManager::Instance())
        tabs->RefreshTabNotificationIcons();
}

// Needs a visibility, which TapItem checks beforehand. Gacha items pass with false, because their
// lock type is Unlocked; so they can be tried on.
bool WardrobeItemContainer::ExplainLock() const {
    const auto& lock = m_state->GetVisibility()->UnlockInfo;
    if (!lock || lock->m_lockType == LockType::Unlocked || m_state->GetIfOwned())
        return false;
    SimplePopupCreator popup;
    // Stands for daily rewards, which need no variable; the other two lock types replace it.
    std::string text = "<LOCKED_DAILYREWARD>";
    if (lock->m_lockType == LockType::Tournament) {
        text = "<LOCKED_TOURNAMENT>";
        popup.SetVariables({{"LEAGUE", std::to_string(lock->m_tournamentTier)}});
    } else if (lock->m_lockType == LockType::Diary) {
        text = "<LOCKED_DIARY>";
        popup.SetVariables({{"LEVEL", std::to_string(lock->m_diaryLevelNumber)}});
    }
    CreatePopupForCatalogueItem(popup, *m_state->m_item, "<LOCKED>", std::move(text));
    return true;
}

void WardrobeItemContainer::TapItem() {
    WardrobeController* const wardrobe = WardrobeController::Instance();
    if (!m_state || !m_state->GetVisibility() || !wardrobe || WardrobeMenu::Get().IsLeavingWardrobe())
        return;
    if (!m_state->GetVisibility()->Locked) {
        if (IsNew())
            DisableNewNotification();
        else
            MarkAsSeen();
    }
    if (ExplainLock())
        return;
    WardrobeItemState& state = *m_state;
    if (state.GetIfOwned()) {
        // What is owned is worn and saved right away, and whatever was being tried on in its slot
        // is no longer pending.
        wardrobe->UpdatePreviousItem(state);
        wardrobe->RemovePendingItem(state);
        if (DressRecommendation* const recommendation = DressRecommendation::Instance())
            recommendation->OnItemEquipped(*state.m_item, false);
    } else {
        wardrobe->UpdatePendingItem(state);
    }
    wardrobe->MarkAsSelected(state);
    // Ownership is asked again here because UpdatePendingItem may just have given the item away
    // for free. The pending slots are up to date by now, which the panel's sum for buying all
    // depends on.
    wardrobe->SetPurchasePanel(&state, !state.GetIfOwned());
    wardrobe->SwapItem(*state.m_item);
}

void WardrobeItemContainer::Describe(engine::Describer<WardrobeItemContainer>& type) {
    type.Base<Component>()
        .Field<&WardrobeItemContainer::m_lockedPanel>("m_lockedPanel")
        .Field<&WardrobeItemContainer::m_genericLock>("m_genericLock")
        .Field<&WardrobeItemContainer::m_newIcon>("m_newIcon")
        .Field<&WardrobeItemContainer::m_unlockLevelText>("m_unlockLevelText")
        .Field<&WardrobeItemContainer::m_selected>("m_selected")
        .Field<&WardrobeItemContainer::m_wornMark>("m_wornMark")
        .Field<&WardrobeItemContainer::m_pricePanel>("m_pricePanel")
        .Field<&WardrobeItemContainer::m_priceText>("m_priceText")
        .Field<&WardrobeItemContainer::m_image>("m_image")
        .Field<&WardrobeItemContainer::m_frame>("m_frame")
        .Field<&WardrobeItemContainer::m_discountTag>("m_discountTag")
        .Field<&WardrobeItemContainer::m_priceTags>("m_priceTags")
        .Field<&WardrobeItemContainer::m_uiVisibilityEvent>("m_uiVisibilityEvent")
        .Action("TapItem", &WardrobeItemContainer::TapItem)
        .Action("DisableNewNotification", &WardrobeItemContainer::DisableNewNotification);
}

} // namespace game
