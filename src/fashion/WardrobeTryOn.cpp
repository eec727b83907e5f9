// The wardrobe: what the player puts on, tries on and buys.
#include "engine/canvas/Button.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "fashion/CatalogueItemPopup.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeItemContainer.h"
#include "framework/GeneralHelpers.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "player/Transaction.h"

namespace game {

using engine::Bind;

// Does nothing for an empty slot or for a state that has no cell at the moment. It acts on
// whatever is selected now, so the old mark has to go before selected is changed.
void WardrobeController::Slot::Mark(bool isSelected) const {
    if (selected && selected->Container)
        selected->Container->SetSelected(isSelected);
}

// May give none, which the callers check. The slots belong to this same character, so the flag and
// the slots have to change together.
CharacterCustomisation* WardrobeController::GetCharacter() const {
    return m_isFemaleCustomization ? CharacterCustomisation::InstanceFemale() : CharacterCustomisation::InstanceMale();
}

// Changes the player's real costume, unlike SwapItem. The callers pass what is owned by then. All
// items go on before the one save of costume and profile.
void WardrobeController::EquipToCostumeAndSave(const std::vector<const CatalogueItem*>& items) {
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    if (!costume)
        return;
    for (const CatalogueItem* item : items)
        costume->Equip(item);
    character->SaveCostume(TransactionEnvironment::Wardrobe);
    PlayerManager::SavePlayerProfile();
}

void WardrobeController::ShowPlayerCostume() {
    // Dropping the copy ends the trying on, even if there is no character to redraw. The next
    // SwapItem then starts from the saved costume again.
    m_characterCostume = nullptr;
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    if (costume && !character->IsRendererCostumeActive(costume.get()))
        character->SetRendererCostume(costume, false);
}

void WardrobeController::SwapItem(const CatalogueItem& item) {
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    if (!costume)
        return;
    // The first item tried on makes a copy, and later ones go onto the same copy. Someone saved in
    // A who tries on B and then C from other slots sees B and C together, while the saved costume
    // still has A.
    if (!m_characterCostume) {
        m_characterCostume = std::make_shared<Costume>(*costume);
        character->SetRendererCostume(m_characterCostume, false);
    }
    m_characterCostume->Equip(&item);
    character->SwapSingleOutfitWithAnim(*m_characterCostume, item);
}

void WardrobeController::UpdatePreviousItem(WardrobeItemState& state) {
    Slot& slot = FindSlot(*state.m_item);
    // Tapping what is worn already would otherwise save costume and profile again for nothing. The
    // ids are compared, not the states.
    if (slot.previous && slot.previous->m_item->m_itemID == state.m_item->m_itemID)
        return;
    slot.previous = &state;
    EquipToCostumeAndSave({state.m_item});
}

void WardrobeController::UpdatePendingItem(WardrobeItemState& state) {
    // Needs a visibility. Asking for the lock as well as the cost keeps a gacha item with cost 0
    // from being given away here.
    if (state.m_item->m_cost != 0 || state.GetVisibility()->Locked) {
        FindSlot(*state.m_item).pending = &state;
        return;
    }
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // What is free goes into the inventory by a transaction without a price, unless it is there
    // already.
    if (profile && !profile->CheckIfOwnItem(state.m_item->m_itemID)) {
        Transaction gift(TransactionType::ShopItem, TransactionEnvironment::Wardrobe);
        gift.items = {{state.m_item->m_itemID, 1}};
        profile->Inventory.ApplyTransaction(gift);
    }
    state.OwnItem();
    // Comes after the gift, so that the profile saved in here holds the new item too.
    EquipToCostumeAndSave({state.m_item});
}

// A second tap on what is tried on offers it.
void WardrobeController::MarkAsSelected(WardrobeItemState& state) {
    Slot& slot = FindSlot(*state.m_item);
    if (slot.selected == &state && !state.GetIfOwned())
        ShowInfoPopup(state);
    else
        slot.Mark(false);
    // Changed between the two calls to Mark: the first clears the cell selected before, the second
    // marks the new one.
    slot.selected = &state;
    slot.Mark(true);
}

// Searches the map without adding a slot, so a type that has none, or one with nothing selected,
// gives null.
const CatalogueItem* WardrobeController::GetSelectedItem(ItemType type, ItemSubType subType) const {
    const auto found = m_slots.find(GetUniqueKeyForType(type, subType));
    return found == m_slots.end() || !found->second.selected ? nullptr : found->second.selected->m_item;
}

// previous is what a slot falls back to when the trying on ends. Each is cleared first, so a slot
// for which the costume has nothing, or for which there is no costume, falls back to nothing.
void WardrobeController::SetPreviousToWearing() {
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    for (auto& [key, slot] : m_slots)
        slot.previous = nullptr;
    for (size_t slot = 0; costume && slot < kCostumeSlots; ++slot)
        if (const CatalogueItem* const item = costume->GetOutfitItem(CostumeSlot(slot)))
            FindSlot(*item).previous = FindWardrobeItemState(*item);
}

void WardrobeController::WardrobeSeen() {
    // The fallback is taken before the listeners hear of the wardrobe being seen.
    SetPreviousToWearing();
    if (!m_categories.empty())
        OnWardrobeSeen.Raise(m_categories.front().type, m_categories.front().subType);
}

void WardrobeController::UpdateWardrobeWithNewItem(const CatalogueItem& item) {
    WardrobeItemState* const state = FindWardrobeItemState(item);
    if (!state)
        return;
    // Done for either character's items, because the state has to know of its new owner even while
    // the other one is being dressed.
    state->SetupVisibilityInfo();
    if (item.m_femaleItem != m_isFemaleCustomization)
        return; // the slots are those of who is being dressed
    Slot& slot = FindSlot(item);
    slot.Mark(false);
    slot.selected = slot.previous = state;
    ModifyWardrobeByCurrentType();
}

// Builds the slots anew from the saved costume of the current character. This drops pending items
// without asking, which is why SwapCharacters calls BuyPendingItems first.
void WardrobeController::EnableGenderItems() {
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    for (auto& [key, slot] : m_slots) {
        // Has to come before the slot is emptied, since Mark finds the cell through selected.
        slot.Mark(false);
        slot = {};
    }
    VisitStates([&](WardrobeItemState& state) {
        if (!costume || !costume->IsEquiped(state.m_item))
            return;
        Slot& slot = FindSlot(*state.m_item);
        slot.selected = slot.previous = &state;
        slot.Mark(true);
    });
    GeneralHelpers::Enable(m_femaleMark.Get(), m_isFemaleCustomization);
    GeneralHelpers::Enable(m_maleMark.Get(), !m_isFemaleCustomization);
}

void WardrobeController::SwapCharacters() {
    // With something pending, the popup opens and the swap doesn't go on. Otherwise the call has
    // put the saved costume back on the character who is about to leave, which must happen before
    // the flag turns.
    if (BuyPendingItems())
        return;
    m_isFemaleCustomization = !m_isFemaleCustomization;
    EnableGenderItems();
    Show(m_categories);
    TabManager* const tabs = TabManager::Instance();
    if (!tabs)
        return;
    tabs->RefreshTabNotificationIcons();
    // The new character may have nothing in the categories on show; then the outfit tab is opened
    // instead of an empty grid. With no categories at all this is true as well.
    if (std::ranges::none_of(m_categories, [&](const Category& shown) { return HasItems(shown.type, shown.subType); })) {
        tabs->ClearPreviousStates();
        tabs->ChangeState(TabManager::TabState::Outfit);
    }
}

// ---- Buying

// Its price, or the way to it where it isn't sold.
void WardrobeController::SetPurchasePanel(WardrobeItemState* state, bool showBuy) {
    // An owned item shows its description, unless that is hidden. A missing one that is for sale
    // gets the buy button and its price; a missing one that isn't gets the way to it and the
    // locked text. None closes all of these.
    m_currentItem = state;
    const bool isMissing = state && showBuy;
    const bool isForSale = isMissing && IsForSale(*state);
    if (m_itemInfo) {
        m_itemInfo->GetObject().SetActive(state && (isMissing || !state->m_item->m_hideDescription));
        if (state)
            m_itemInfo->Setup(*state->m_item);
        else
            m_itemInfo->Hide();
    }
    GeneralHelpers::Enable(m_purchasePanel.Get(), isMissing);
    GeneralHelpers::EnableObject(m_buyButton.Get(), isForSale);
    GeneralHelpers::EnableObject(m_howToGetButton.Get(), isMissing && !isForSale);
    GeneralHelpers::EnableObject(m_purchaseText.Get(), isMissing && !isForSale);
    if (m_purchaseText && isMissing)
        m_purchaseText->SetText("<LOCKED>");
    if (m_price && isForSale)
        SetupPriceText(*m_price, GetCurrency(*state), std::to_string(state->CurrentCost()));
    // Last, and for owned items too, because the sum depends on all the pending slots and not just
    // on this item.
    ShowBuyAll();
}

void WardrobeController::SetupPriceText(engine::Text& text, CurrencyType currency, std::string_view cost) {
    text.SetText(std::string(CurrencyDisplay::CurrencyGlyph(currency)) + std::string(cost));
    text.GetObject().SetActive(true);
}

void WardrobeController::ShowInfoPopup() {
    if (m_currentItem)
        ShowInfoPopup(*m_currentItem);
}

void WardrobeController::ShowInfoPopup(WardrobeItemState& state) {
    const auto& visibility = state.GetVisibility();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const bool isOwned = profile && profile->CheckIfOwnItem(state.m_item->m_itemID);
    // A gacha item can't be bought, so the popup below just tells where it comes from. A daily
    // deal on it goes to the purchase instead.
    if (isOwned || !visibility || !visibility->GachaLockVisible || state.IsDailyDeal())
        return ShowPurchaseInfoPopup(state, TransactionEnvironment::Wardrobe, {});
    SimplePopupCreator popup;
    popup.SetupPopupForType("<UNLOCK_ITEMS>", "<WARDROBE_UNLOCK_THROUGH_GIFTS>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<CONTINUE_BUTTON>", true}});
    popup.CreatePopup();
}

void WardrobeController::ShowItemPurchasePopup(const CatalogueItem& item, TransactionEnvironment environment,
                                               PurchaseCallback callback) {
    // An item the wardrobe doesn't know is answered with Cancelled, so the caller isn't left
    // waiting.
    if (WardrobeItemState* const state = FindWardrobeItemState(item))
        ShowPurchaseInfoPopup(*state, environment, std::move(callback));
    else
        callback(PurchaseResult::Cancelled);
}

void WardrobeController::ShowPurchaseInfoPopup(WardrobeItemState& state, TransactionEnvironment environment,
                                               PurchaseCallback callback) {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Callback and item are stored before the shop is asked, because it may answer within the
    // call, as the plain WardrobeShop does.
    m_onPurchaseCallback = std::move(callback);
    m_itemToPurchase = &state;
    // Deals go straight to the shop, without the popup below. That popup can therefore use the
    // catalogue's price.
    if (state.IsDailyDeal())
        return WardrobeShop::Get().PurchaseDeal(*state.GetDailyDeal(), environment, Bind<&WardrobeController::OnPurchased>(this));
    SimplePopupCreator popup;
    if (profile && profile->CheckIfOwnItem(state.m_item->m_itemID)) {
        CreatePopupForCatalogueItem(popup, *state.m_item, "<SHOP_OWNED>");
        return;
    }
    // Kept for OnPurchaseItem, which gets nothing but the popup when the button is pressed.
    m_purchaseEnvironment = environment;
    const std::string price =
        std::string(CurrencyDisplay::CurrencyGlyph(state.m_item->m_currency)) + std::to_string(state.m_item->m_cost);
    popup.AddButtons({{price, true, Bind<&WardrobeController::OnPurchaseItem>(this)}});
    popup.NeedsCurrency = true;
    CreatePopupForCatalogueItem(popup, *state.m_item, "<PURCHASE>");
}

void WardrobeController::OnPurchaseItem(Popup&) {
    if (!m_itemToPurchase)
        return OnPurchased(PurchaseResult::Cancelled);
    WardrobeShop::Get().PurchaseItems({m_itemToPurchase->m_item->m_itemID}, {}, m_purchaseEnvironment,
                                      Bind<&WardrobeController::OnPurchased>(this));
}

void WardrobeController::OnPurchased(PurchaseResult result) {
    // Item and callback are both taken out of their members before use, so the callback may start
    // another purchase without having it wiped afterwards.
    WardrobeItemState* const state = std::exchange(m_itemToPurchase, nullptr);
    if (state && result == PurchaseResult::Success) {
        state->OwnItem();
        // The deal has to be gone before Resetup, or ShowPrice would draw the discount again where
        // the item isn't yet known as owned.
        state->RemoveDailyDeal();
        MarkItemAsOwned(*state);
        if (state->Container)
            state->Container->Resetup();
    }
    const PurchaseCallback callback = std::exchange(m_onPurchaseCallback, {});
    callback(result);
}

void WardrobeController::MarkItemAsOwned(WardrobeItemState& state) {
    Slot& slot = FindSlot(*state.m_item);
    // With nothing tried on in this slot, a bought item is not put on; the costume stays as it
    // was.
    if (!slot.pending)
        return;
    // The item is still pending here, but OwnItem has run, so IsForSale leaves it out of the sum
    // for buying all.
    SetPurchasePanel(&state, false);
    slot.pending = nullptr;
    slot.previous = &state;
    EquipToCostumeAndSave({state.m_item});
    ShowOff({state.m_item});
}

void WardrobeController::ShowOff(const std::vector<const CatalogueItem*>& items) {
    if (CharacterCustomisation* const character = GetCharacter())
        character->ShowOff(items);
}

// What only prize boxes hold, or the story hasn't brought yet, can be tried on but not bought.
bool WardrobeController::IsForSale(const WardrobeItemState& state) {
    // PricePanelText is filled just for Hair, Head and HairColour that are unlocked and have a
    // price. A deal makes an item of another type buyable too.
    return !state.GetIfOwned() && state.GetVisibility() &&
           (state.IsDailyDeal() || !state.GetVisibility()->PricePanelText.empty());
}
CurrencyType WardrobeController::GetCurrency(const WardrobeItemState& state) {
    // A deal may ask for another currency than the catalogue: an item for diamonds that costs 500
    // coins today gives Coins. CurrentCost gives the amount that belongs to it.
    return state.IsDailyDeal() ? state.GetDisplayValues().m_newCurrency : state.Currency();
}

std::vector<WardrobeItemState*> WardrobeController::FindItemsToBuy() const {
    std::vector<WardrobeItemState*> items;
    // Things tried on that can't be bought stay pending but are left out.
    for (const auto& [key, slot] : m_slots)
        if (slot.pending && IsForSale(*slot.pending))
            items.push_back(slot.pending);
    return items;
}

void WardrobeController::ShowBuyAll() {
    const std::vector<WardrobeItemState*> items = FindItemsToBuy();
    const auto isPaidInCoins = [](const WardrobeItemState* item) { return GetCurrency(*item) == CurrencyType::Coins; };
    // A single item has its own buy button. Two for 300 and 450 coins show 750; if one of them
    // costs diamonds, the button is hidden, and the sum below, which would mix currencies, isn't
    // used.
    const bool isShown = items.size() > 1 && std::ranges::all_of(items, isPaidInCoins); // one sum, one currency
    if (!m_buyAllPrice)
        return;
    if (engine::SceneObject* const button = m_buyAllPrice->GetObject().GetParent())
        button->SetActive(isShown);
    int cost = 0;
    for (const WardrobeItemState* item : items)
        cost += item->CurrentCost();
    if (isShown)
        SetupPriceText(*m_buyAllPrice, CurrencyType::Coins, std::to_string(cost));
}

void WardrobeController::BuyItems() {
    // Stored before the call for the same reason as with a single item: the answer may come at
    // once.
    m_itemsToPurchase = FindItemsToBuy();
    if (m_itemsToPurchase.empty())
        return;
    std::vector<std::string> items;
    WardrobeShop::Deals deals;
    // Deals are handed over whole, since their price isn't the catalogue's; the rest go by id.
    for (const WardrobeItemState* item : m_itemsToPurchase)
        if (item->IsDailyDeal())
            deals.push_back(*item->GetDailyDeal());
        else
            items.push_back(item->m_item->m_itemID);
    WardrobeShop::Get().PurchaseItems(items, deals, TransactionEnvironment::Wardrobe,
                                      Bind<&WardrobeController::PurchaseFinishedCallback>(this));
}

void WardrobeController::PurchaseFinishedCallback(PurchaseResult result) {
    const std::vector<WardrobeItemState*> items = std::exchange(m_itemsToPurchase, {});
    // Anything but success, a cancelled purchase included, takes off all that was tried on.
    if (result == PurchaseResult::Success)
        MarkItemsAsOwned(items);
    else
        SwapIntoPrevious();
}

void WardrobeController::MarkItemsAsOwned(const std::vector<WardrobeItemState*>& items) {
    std::vector<const CatalogueItem*> clothes;
    for (WardrobeItemState* const item : items) {
        item->OwnItem();
        item->RemoveDailyDeal();
        if (item->Container)
            item->Container->Resetup();
        Slot& slot = FindSlot(*item->m_item);
        slot.previous = item;
        slot.pending = nullptr;
        clothes.push_back(item->m_item);
    }
    HidePurchasePanel();
    // After the loop, so that several items cost one save and are shown off together.
    EquipToCostumeAndSave(clothes);
    ShowOff(clothes);
}

// ---- Leaving

bool WardrobeController::CheckIfItemsPendingPurchase() const {
    // Counts what can't be bought as well, unlike FindItemsToBuy, so a gacha item that was tried
    // on also holds the player back.
    return std::any_of(m_slots.begin(), m_slots.end(), [](const auto& entry) { return entry.second.pending; });
}

// True means that the caller must not go on yet. False means nothing was pending and the saved
// costume is back on.
bool WardrobeController::BuyPendingItems() {
    if (!CheckIfItemsPendingPurchase()) {
        ShowPlayerCostume();
        return false;
    }
    SimplePopupCreator popup;
    popup.SetupPopupForType("<SHOPLIFTER_TITLE>", "<SHOPLIFTER_TEXT>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<SHOPLIFTER_RETURN>", true, Bind<&WardrobeController::OnEquipPrevious>(this)}});
    popup.SetPlayerClosedCallback(Bind<&WardrobeController::OnEquipPrevious>(this));
    // Without a popup nobody would answer, so the items are taken off at once. The result is still
    // true, and the caller has to ask again.
    if (!popup.CreatePopup())
        SwapIntoPrevious();
    return true;
}

void WardrobeController::OnEquipPrevious(Popup&) {
    SwapIntoPrevious();
}

// For a slot that wears A and tries on B, pending is cleared and selected goes from B back to A;
// without A nothing is marked. Slots with nothing pending are left alone, so a second call, after
// both the button and the closing of the popup, finds nothing more to undo.
void WardrobeController::SwapIntoPrevious() {
    for (auto& [key, slot] : m_slots) {
        const bool wasPending = std::exchange(slot.pending, nullptr);
        if (!wasPending)
            continue;
        slot.Mark(false);
        slot.selected = slot.previous;
        slot.Mark(true);
    }
    ShowPlayerCostume();
    HidePurchasePanel();
}

} // namespace game
