#include "fashion/WardrobeController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/ScrollView.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "fashion/CatalogueItemPopup.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeItemContainer.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "player/Transaction.h"
#include "shop/ShopManager.h"

#include <tuple>

namespace game {

using engine::Bind;

namespace {

constexpr int32_t kAnySubType = 0xFFFF;

void SaveProfile() {
    if (PlayerManager* const manager = PlayerManager::Instance())
        manager->SavePlayerProfile();
}

// What the story has opened comes first. Of what is there for nothing the rarest, of the rest the most common.
auto MakeSortKey(const WardrobeItemState& state) {
    const CatalogueItem& item = *state.m_item;
    const auto& visibility = state.GetVisibility();
    const bool isUnlocked =
        visibility && (visibility->Owned || (visibility->UnlockInfo && visibility->UnlockInfo->m_lockType == LockType::Unlocked));
    const bool isAvailable = state.GetIfOwned() || state.CurrentCost() == 0;
    const int group = item.m_itemType == ItemType::Outfit ? item.GetSubType().GetNumber() : 0;
    return std::tuple(group, !isUnlocked, -item.m_wardrobePriority, !isAvailable,
                      isAvailable ? -int(item.m_tier) : int(item.m_tier), std::string_view(item.m_itemID));
}

} // namespace

void WardrobeController::WhenCreated() {
    if (!RegisterInstance() || !m_container || !m_wardrobeItem)
        return;
    m_containersObjectPool.emplace(m_wardrobeItem, *m_container);
}

void WardrobeController::WhenStarted() {
    InstantMessageSystem::AddListener(CatalogueManager::UNLOCKS_CHANGED, Bind<&WardrobeController::UnlocksChanged>(this));
    InstantMessageSystem::AddListener("InventoryChanged", Bind<&WardrobeController::ScheduleResetup>(this));
    InstantMessageSystem::AddListener(WARDROBE_ITEM_NEWICON_UPDATE,
                                      Bind<&WardrobeController::UpdateWardrobeNotificationIcon>(this));
    if (PlayerManager* const manager = PlayerManager::Instance())
        manager->AddOnLoadCallback(Bind<&WardrobeController::SetupWardrobe>(this));
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AddShopOffersListener(Bind<&WardrobeController::UpdateWardrobeByShopOffers>(this));
}

void WardrobeController::WhenDestroyed() {
    InstantMessageSystem::RemoveListener(CatalogueManager::UNLOCKS_CHANGED, Bind<&WardrobeController::UnlocksChanged>(this));
    InstantMessageSystem::RemoveListener("InventoryChanged", Bind<&WardrobeController::ScheduleResetup>(this));
    InstantMessageSystem::RemoveListener(WARDROBE_ITEM_NEWICON_UPDATE,
                                         Bind<&WardrobeController::UpdateWardrobeNotificationIcon>(this));
    if (ShopManager* const shop = engine::FindComponentOfType<ShopManager>())
        shop->RemoveShopOffersListener(Bind<&WardrobeController::UpdateWardrobeByShopOffers>(this));
}

void WardrobeController::EachFrame() {
    PlacePartner();
    if (!(m_needsResetup || m_needsSpawn) || !m_wardrobePanel || !m_wardrobePanel->IsActiveInHierarchy())
        return;
    if (m_needsResetup)
        Resetup();
    if (m_needsSpawn)
        SpawnVisibleItems();
}

// Each of the two has the picture to themselves. A step is finished before the next one.
void WardrobeController::PlacePartner() {
    MenuController* const menu = MenuController::Instance();
    const bool isWanted = menu && menu->GetCurrentScreen() == int(MenuScreenType::Wardrobe);
    if (isWanted == m_partnerIsAside || !menu || menu->IsWardrobeAnimationInProgress())
        return;
    m_partnerIsAside = isWanted;
    if (isWanted)
        menu->WardrobeAnimationStart();
    else
        menu->WardrobeAnimationEnd();
}

// ---- What there is

int32_t WardrobeController::GetUniqueKeyForType(ItemType type, ItemSubType subType) {
    const bool hasSlots = type == ItemType::Head || type == ItemType::Makeup;
    return (int32_t(type) << 16) + (hasSlots ? subType.GetNumber() : 0);
}

void WardrobeController::SetupWardrobe() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    m_isFemaleCustomization = profile->IsFemale;
    MakeStates();
    EnableGenderItems();
    m_needsSpawn = true;
    UpdateWardrobeNotificationIcon();
    if (DressRecommendation* const recommendation = DressRecommendation::Instance())
        recommendation->SetupItemsForRecommendation();
}

void WardrobeController::MakeStates() {
    for (const engine::Ref<WardrobeItemContainer>& cell : m_visibleWardrobeItems)
        if (cell)
            cell->Release();
    m_wardrobeItems.clear();
    m_slots.clear();
    m_currentItem = m_itemToPurchase = nullptr;
    m_itemsToPurchase.clear();
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!handler || !profile)
        return;
    const bool marksAsSeen = !profile->Inventory.AreAnySeenItems(); // a new player finds nothing but new things
    handler->GetCatalogueManager().m_catalogueData.Enumerate([&](const CatalogueItem& item) {
        const auto& state = m_wardrobeItems[item.m_itemType].emplace_back(std::make_unique<WardrobeItemState>(item));
        if (marksAsSeen && state->IsUnlockedAndPotentiallyVisible())
            profile->Inventory.AddSeenItem(item.m_itemID);
        FindSlot(item);
        return true;
    });
}

WardrobeItemState* WardrobeController::FindWardrobeItemState(const CatalogueItem& item) {
    if (m_wardrobeItems.empty()) // the player has not been here yet
        MakeStates();
    for (const std::unique_ptr<WardrobeItemState>& state : m_wardrobeItems[item.m_itemType])
        if (state->m_item->m_itemID == item.m_itemID)
            return state.get();
    return nullptr;
}

int WardrobeController::GetCurrentCost(const CatalogueItem& item) {
    const WardrobeItemState* const state = FindWardrobeItemState(item);
    return state ? state->CurrentCost() : item.m_cost;
}

bool WardrobeController::ScheduleResetup() {
    m_needsResetup = true;
    return false;
}

bool WardrobeController::UnlocksChanged() {
    VisitStates([](WardrobeItemState& state) { state.SetupVisibilityInfo(); });
    UpdateWardrobeNotificationIcon();
    return ScheduleResetup();
}

void WardrobeController::Resetup() {
    m_needsResetup = false;
    VisitStates([this](WardrobeItemState& state) {
        state.SetupVisibilityInfo();
        if (state.Container)
            state.Container->Resetup();
        else // something that could not be seen until now
            m_needsSpawn |= state.VisibleByFilter() && state.GetVisibility() && !state.GetVisibility()->Hidden;
    });
    UpdateWardrobeNotificationIcon();
}

// ---- The grid

void WardrobeController::SortItems(States& states) const {
    std::sort(states.begin(), states.end(), [](const auto& a, const auto& b) { return MakeSortKey(*a) < MakeSortKey(*b); });
}

void WardrobeController::SpawnVisibleItems() {
    m_needsSpawn = false;
    if (!m_containersObjectPool)
        return;
    for (const engine::Ref<WardrobeItemContainer>& cell : std::exchange(m_visibleWardrobeItems, {}))
        if (cell) {
            cell->Release();
            m_containersObjectPool->FreeObject(cell.Get());
        }
    FilterItems();
    for (auto& [type, states] : m_wardrobeItems) {
        SortItems(states);
        for (const std::unique_ptr<WardrobeItemState>& state : states) {
            if (!state->VisibleByFilter() || !state->GetVisibility() || state->GetVisibility()->Hidden)
                continue;
            WardrobeItemContainer& cell = *m_containersObjectPool->GetObject();
            cell.Setup(*state);
            cell.SetSelected(FindSlot(*state->m_item).selected == state.get());
            m_visibleWardrobeItems.emplace_back(&cell);
        }
    }
    GeneralHelpers::Enable(m_nothingHere.Get(), m_visibleWardrobeItems.empty());
    ModifyWardrobeByCurrentType();
    if (engine::ScrollView* const view = ScrollRect())
        view->SetVerticalPosition(1);
}

// The panel tells of what is worn or tried on in this category.
void WardrobeController::ModifyWardrobeByCurrentType() {
    WardrobeItemState* chosen = nullptr;
    for (const auto& [key, slot] : m_slots)
        if (slot.selected && slot.selected->Container && slot.selected->VisibleByFilter()) {
            slot.selected->Container->SetSelected(true);
            if (!chosen || slot.selected == m_currentItem)
                chosen = slot.selected;
        }
    SetPurchasePanel(chosen, chosen && !chosen->GetIfOwned());
}

WardrobeItemContainer* WardrobeController::GetVisibleContainerById(std::string_view itemId) const {
    for (const engine::Ref<WardrobeItemContainer>& cell : m_visibleWardrobeItems)
        if (cell && cell->GetState() && cell->GetState()->m_item->m_itemID == itemId)
            return cell.Get();
    return nullptr;
}

engine::ScrollView* WardrobeController::ScrollRect() const {
    return m_container ? m_container->GetComponentInParent<engine::ScrollView>() : nullptr;
}

// ---- Categories

void WardrobeController::SetWardrobeTitle(std::string term) {
    if (m_categoryTitle)
        m_categoryTitle->SetText("<" + term + ">");
}

void WardrobeController::Show(std::vector<Category> categories) {
    m_categories = std::move(categories);
    m_needsSpawn = true;
    if (MenuController* const menu = MenuController::Instance())
        menu->SetupWardrobeLerpPositions(m_categories.front().first);
    OnWardrobeSeen.Raise(m_categories.front().first, m_categories.front().second);
}

void WardrobeController::EnableAllAccessories() {
    Show({{ItemType::Earrings, {}}, {ItemType::MasksGlasses, {}}, {ItemType::Neck, {}}, {ItemType::Wrist, {}}});
}

bool WardrobeController::IsInCategory(const WardrobeItemState& state, const Category& category) const {
    const auto& [type, subType] = category;
    if (state.m_item->m_itemType != type)
        return false;
    if (!subType) // where four kinds are shown, four ways to wear nothing only confuse
        return m_categories.size() == 1 || std::ranges::find(m_noAccessories, state.m_item->m_itemID) == m_noAccessories.end();
    const ItemSubType own = state.m_item->GetSubType();
    const bool fits = own == *subType || own == OutfitType::Training; // training clothes go with every dance
    return fits && (!ShouldHideNotOwnedItems || state.IsFreeUnlockedItem());
}

void WardrobeController::FilterItems() {
    VisitStates([&](WardrobeItemState& state) {
        state.SetActive(state.m_item->m_femaleItem == m_isFemaleCustomization &&
                        std::ranges::any_of(m_categories, [&](const Category& shown) { return IsInCategory(state, shown); }));
    });
}

// ---- New things

bool WardrobeController::UpdateWardrobeNotificationIcon() {
    m_itemTypeNotification.clear();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    VisitStates([&](const WardrobeItemState& state) {
        if (!profile || !state.ShouldShowNewIcon(*profile))
            return;
        m_itemTypeNotification.emplace(state.m_item->m_itemType, state.m_item->GetSubType().GetNumber());
        m_itemTypeNotification.emplace(state.m_item->m_itemType, kAnySubType);
    });
    if (MenuController* const menu = MenuController::Instance())
        menu->EnableWardrobeNotification(!m_itemTypeNotification.empty());
    if (TabManager* const tabs = TabManager::Instance())
        tabs->RefreshTabNotificationIcons();
    return true;
}

bool WardrobeController::ShouldShowItemTypeNotification(ItemType type, std::optional<ItemSubType> subType) const {
    return m_itemTypeNotification.contains({type, subType ? subType->GetNumber() : kAnySubType});
}

bool WardrobeController::HasItems(ItemType type, std::optional<ItemSubType> subType) const {
    const auto found = m_wardrobeItems.find(type);
    if (found == m_wardrobeItems.end())
        return m_wardrobeItems.empty(); // nobody knows yet
    return std::ranges::any_of(found->second, [&](const std::unique_ptr<WardrobeItemState>& state) {
        return state->m_item->m_femaleItem == m_isFemaleCustomization && (!subType || state->m_item->GetSubType() == *subType);
    });
}

// ---- Daily deals

void WardrobeController::UpdateWardrobeByShopOffers(const ShopOffers& offers, int) {
    std::set<const WardrobeItemState*> deals;
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    for (const std::shared_ptr<ShopOfferInstance>& offer : offers) {
        const bool isSingle = handler && offer->PurchaseType() == ShopPurchaseType::Inventory && offer->Items.size() == 1 &&
                              offer->Items.front().ItemTypeEnum() == ShopOfferItem::ItemType::CatalogueItem;
        const CatalogueItem* const item =
            isSingle ? handler->GetCatalogueManager().m_catalogueData.Find(offer->Items.front().ID) : nullptr;
        WardrobeItemState* const state = item ? FindWardrobeItemState(*item) : nullptr;
        if (!state)
            continue;
        const Cost now = offer->GetCost();
        const Cost before = offer->GetBaseCost().GetCost();
        if (!(now.Coins >= 1 && before.Coins >= 1) && !(now.Diamonds >= 1 && before.Diamonds >= 1))
            continue;
        if (state->GetDailyOffers() != offer)
            state->SetupDailyDeal(offer);
        deals.insert(state);
    }
    VisitStates([&](WardrobeItemState& state) {
        if (!state.IsDailyDeal() || deals.contains(&state))
            return;
        state.RemoveDailyDeal();
        if (state.Container)
            state.Container->Resetup();
        if (&state == m_currentItem && !state.GetIfOwned())
            SetPurchasePanel(&state, true);
    });
}

// ---- Wearing and trying on

CharacterCustomisation* WardrobeController::GetCharacter() const {
    return m_isFemaleCustomization ? CharacterCustomisation::InstanceFemale() : CharacterCustomisation::InstanceMale();
}

void WardrobeController::EquipToCostumeAndSave(const std::vector<const CatalogueItem*>& items) {
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    if (!costume)
        return;
    for (const CatalogueItem* item : items)
        costume->Equip(item);
    character->SaveCostume(TransactionEnvironment::Wardrobe);
    SaveProfile();
}

void WardrobeController::ShowPlayerCostume() {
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
    if (!m_characterCostume) {
        m_characterCostume = std::make_shared<Costume>(*costume);
        character->SetRendererCostume(m_characterCostume, false);
    }
    m_characterCostume->Equip(&item);
    character->SwapSingleOutfitWithAnim(*m_characterCostume, item);
}

void WardrobeController::UpdatePreviousItem(WardrobeItemState& state) {
    Slot& slot = FindSlot(*state.m_item);
    if (slot.previous && slot.previous->m_item->m_itemID == state.m_item->m_itemID)
        return;
    slot.previous = &state;
    EquipToCostumeAndSave({state.m_item});
}

void WardrobeController::UpdatePendingItem(WardrobeItemState& state) {
    if (state.m_item->m_cost != 0 || state.GetVisibility()->Locked) {
        FindSlot(*state.m_item).pending = &state;
        return;
    }
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (profile && !profile->CheckIfOwnItem(state.m_item->m_itemID)) {
        Transaction gift(TransactionType::ShopItem, TransactionEnvironment::Wardrobe);
        gift.items = {{state.m_item->m_itemID, 1}};
        profile->Inventory.ApplyTransaction(gift);
    }
    state.OwnItem();
    EquipToCostumeAndSave({state.m_item});
}

// A second tap on what is tried on offers it.
void WardrobeController::MarkAsSelected(WardrobeItemState& state) {
    Slot& slot = FindSlot(*state.m_item);
    if (slot.selected == &state && !state.GetIfOwned())
        ShowInfoPopup(state);
    else if (slot.selected && slot.selected->Container)
        slot.selected->Container->SetSelected(false);
    slot.selected = &state;
    if (state.Container)
        state.Container->SetSelected(true);
}

const CatalogueItem* WardrobeController::GetSelectedItem(ItemType type, ItemSubType subType) const {
    const auto found = m_slots.find(GetUniqueKeyForType(type, subType));
    return found == m_slots.end() || !found->second.selected ? nullptr : found->second.selected->m_item;
}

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
    SetPreviousToWearing();
    OnWardrobeSeen.Raise(m_categories.front().first, m_categories.front().second);
}

void WardrobeController::UpdateWardrobeWithNewItem(const CatalogueItem& item) {
    WardrobeItemState* const state = FindWardrobeItemState(item);
    if (!state)
        return;
    state->SetupVisibilityInfo();
    FindSlot(item).selected = nullptr; // no question about it
    MarkAsSelected(*state);
    FindSlot(item).previous = state;
}

void WardrobeController::EnableGenderItems() {
    CharacterCustomisation* const character = GetCharacter();
    const std::shared_ptr<Costume> costume = character ? character->GetPlayerCostume() : nullptr;
    for (auto& [key, slot] : m_slots) {
        if (slot.selected && slot.selected->Container)
            slot.selected->Container->SetSelected(false);
        slot = {};
    }
    VisitStates([&](WardrobeItemState& state) {
        if (!costume || !costume->IsEquiped(state.m_item))
            return;
        Slot& slot = FindSlot(*state.m_item);
        slot.selected = slot.previous = &state;
        if (state.Container)
            state.Container->SetSelected(true);
    });
    GeneralHelpers::Enable(m_femaleMark.Get(), m_isFemaleCustomization);
    GeneralHelpers::Enable(m_maleMark.Get(), !m_isFemaleCustomization);
}

void WardrobeController::SwapCharacters() {
    if (BuyPendingItems())
        return;
    m_isFemaleCustomization = !m_isFemaleCustomization;
    EnableGenderItems();
    Show(m_categories);
    TabManager* const tabs = TabManager::Instance();
    if (!tabs)
        return;
    tabs->RefreshTabNotificationIcons();
    if (std::ranges::none_of(m_categories, [&](const Category& shown) { return HasItems(shown.first, shown.second); })) {
        tabs->ClearPreviousStates();
        tabs->ChangeState(TabManager::TabState::Outfit);
    }
}

// ---- Buying

void WardrobeController::SetPurchasePanel(WardrobeItemState* state, bool showBuy) {
    m_currentItem = state;
    const bool isForSale = state && showBuy;
    if (m_itemInfo) {
        m_itemInfo->GetObject().SetActive(state && (isForSale || !state->m_item->m_hideDescription));
        if (state)
            m_itemInfo->Setup(*state->m_item);
        else
            m_itemInfo->Hide();
    }
    GeneralHelpers::Enable(m_purchasePanel.Get(), isForSale);
    GeneralHelpers::EnableObject(m_buyButton.Get(), isForSale);
    if (m_purchaseText && isForSale)
        m_purchaseText->SetText("<LOCKED>");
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
    if (isOwned || !visibility || !visibility->GachaLockVisible || state.IsDailyDeal())
        return ShowPurchaseInfoPopup(state, TransactionEnvironment::Wardrobe, {});
    SimplePopupCreator popup;
    popup.SetupPopupForType("<UNLOCK_ITEMS>", "<WARDROBE_UNLOCK_THROUGH_GIFTS>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<CONTINUE_BUTTON>", true}});
    popup.CreatePopup();
}

void WardrobeController::ShowItemPurchasePopup(const CatalogueItem& item, TransactionEnvironment environment,
                                               PurchaseCallback callback) {
    if (WardrobeItemState* const state = FindWardrobeItemState(item))
        ShowPurchaseInfoPopup(*state, environment, std::move(callback));
    else
        callback(PurchaseResult::Cancelled);
}

void WardrobeController::ShowPurchaseInfoPopup(WardrobeItemState& state, TransactionEnvironment environment,
                                               PurchaseCallback callback) {
    ShopManager* const shop = ShopManager::Instance();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    m_onPurchaseCallback = std::move(callback);
    m_itemToPurchase = &state;
    if (state.IsDailyDeal() && shop)
        return shop->PurchaseInventoryShopOffer(*state.GetDailyOffers(), environment,
                                                Bind<&WardrobeController::OnPurchased>(this));
    SimplePopupCreator popup;
    if (profile && profile->CheckIfOwnItem(state.m_item->m_itemID)) {
        CreatePopupForCatalogueItem(popup, *state.m_item, "<SHOP_OWNED>");
        return;
    }
    m_purchaseEnvironment = environment;
    const std::string price = std::string(CurrencyDisplay::CurrencyGlyph(state.m_item->m_currency)) +
                              GeneralHelpers::FormatWithGroups(state.m_item->m_cost);
    popup.AddButtons({{price, true, Bind<&WardrobeController::OnPurchaseItem>(this)}});
    popup.NeedsCurrency = true;
    CreatePopupForCatalogueItem(popup, *state.m_item, "<PURCHASE>");
}

void WardrobeController::OnPurchaseItem(Popup&) {
    ShopManager* const shop = ShopManager::Instance();
    if (!m_itemToPurchase || !shop)
        return OnPurchased(PurchaseResult::Cancelled);
    shop->PurchaseShopItems({m_itemToPurchase->m_item->m_itemID}, m_purchaseEnvironment,
                            Bind<&WardrobeController::OnPurchased>(this));
}

void WardrobeController::OnPurchased(PurchaseResult result) {
    WardrobeItemState* const state = std::exchange(m_itemToPurchase, nullptr);
    if (state && result == PurchaseResult::Success) {
        state->OwnItem();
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
    if (!slot.pending)
        return;
    SetPurchasePanel(&state, false);
    slot.pending = nullptr;
    slot.previous = &state;
    EquipToCostumeAndSave({state.m_item});
}

// What only prize boxes hold, or the story hasn't brought yet, can be tried on but not bought.
std::vector<WardrobeItemState*> WardrobeController::FindItemsToBuy() const {
    std::vector<WardrobeItemState*> items;
    for (const auto& [key, slot] : m_slots) {
        const bool isForSale = slot.pending && !slot.pending->GetIfOwned() && slot.pending->GetVisibility() &&
                               (slot.pending->IsDailyDeal() || !slot.pending->GetVisibility()->PricePanelText.empty());
        if (isForSale)
            items.push_back(slot.pending);
    }
    return items;
}

void WardrobeController::ShowBuyAll() {
    const std::vector<WardrobeItemState*> items = FindItemsToBuy();
    const auto isPaidInCoins = [](const WardrobeItemState* item) {
        const CurrencyType currency = item->IsDailyDeal() ? item->GetDisplayValues().m_newCurrency : item->Currency();
        return currency == CurrencyType::Coins;
    };
    const bool isShown = items.size() > 1 && std::ranges::all_of(items, isPaidInCoins); // one sum, one currency
    if (!m_buyAllPrice)
        return;
    if (engine::SceneObject* const button = m_buyAllPrice->GetObject().GetParent())
        button->SetActive(isShown);
    int cost = 0;
    for (const WardrobeItemState* item : items)
        cost += item->CurrentCost();
    if (isShown)
        SetupPriceText(*m_buyAllPrice, CurrencyType::Coins, GeneralHelpers::FormatWithGroups(cost));
}

void WardrobeController::BuyItems() {
    ShopManager* const shop = ShopManager::Instance();
    m_itemsToPurchase = FindItemsToBuy();
    if (!shop || m_itemsToPurchase.empty())
        return;
    std::vector<std::string> items;
    ShopOffers offers;
    for (const WardrobeItemState* item : m_itemsToPurchase)
        if (item->IsDailyDeal())
            offers.push_back(item->GetDailyOffers());
        else
            items.push_back(item->m_item->m_itemID);
    shop->PurchaseShopItems(items, TransactionEnvironment::Wardrobe, Bind<&WardrobeController::PurchaseFinishedCallback>(this),
                            offers);
}

void WardrobeController::PurchaseFinishedCallback(PurchaseResult result) {
    const std::vector<WardrobeItemState*> items = std::exchange(m_itemsToPurchase, {});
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
    EquipToCostumeAndSave(clothes);
}

// ---- Leaving

bool WardrobeController::CheckIfItemsPendingPurchase() const {
    return std::any_of(m_slots.begin(), m_slots.end(), [](const auto& entry) { return entry.second.pending; });
}

bool WardrobeController::BuyPendingItems() {
    if (!CheckIfItemsPendingPurchase()) {
        ShowPlayerCostume();
        return false;
    }
    SimplePopupCreator popup;
    popup.SetupPopupForType("<SHOPLIFTER_TITLE>", "<SHOPLIFTER_TEXT>", {}, SimplePopupCreator::PopupType::JustText);
    popup.AddButtons({{"<SHOPLIFTER_RETURN>", true, Bind<&WardrobeController::OnEquipPrevious>(this)}});
    popup.SetPlayerClosedCallback(Bind<&WardrobeController::OnEquipPrevious>(this));
    if (!popup.CreatePopup())
        SwapIntoPrevious();
    return true;
}

void WardrobeController::OnEquipPrevious(Popup&) {
    SwapIntoPrevious();
}

void WardrobeController::SwapIntoPrevious() {
    for (auto& [key, slot] : m_slots) {
        const bool wasPending = std::exchange(slot.pending, nullptr);
        if (!wasPending)
            continue;
        if (slot.selected && slot.selected->Container)
            slot.selected->Container->SetSelected(false);
        slot.selected = slot.previous;
        if (slot.selected && slot.selected->Container)
            slot.selected->Container->SetSelected(true);
    }
    ShowPlayerCostume();
    HidePurchasePanel();
}

void WardrobeController::Describe(engine::Describer<WardrobeController>& type) {
    type.Base<Component>()
        .Field<&WardrobeController::m_wardrobeItem>("m_wardrobeItem")
        .Field<&WardrobeController::m_container>("m_container")
        .Field<&WardrobeController::m_itemInfo>("m_itemInfo")
        .Field<&WardrobeController::m_purchasePanel>("m_purchasePanel")
        .Field<&WardrobeController::m_buyButton>("m_buyButton")
        .Field<&WardrobeController::m_purchaseText>("m_purchaseText")
        .Field<&WardrobeController::m_buyAllPrice>("m_buyAllPrice")
        .Field<&WardrobeController::m_nothingHere>("m_nothingHere")
        .Field<&WardrobeController::m_wardrobePanel>("m_wardrobePanel")
        .Field<&WardrobeController::m_categoryTitle>("m_categoryTitle")
        .Field<&WardrobeController::m_noAccessories>("m_noAccessories")
        .Field<&WardrobeController::m_femaleMark>("m_femaleMark")
        .Field<&WardrobeController::m_maleMark>("m_maleMark")
        .Action("WardrobeSeen", &WardrobeController::WardrobeSeen)
        .Action("BuyPendingItems", &WardrobeController::BuyPendingItems)
        .Action("BuyItems", &WardrobeController::BuyItems)
        .Action("HidePurchasePanel", &WardrobeController::HidePurchasePanel)
        .Action("SwapCharacters", &WardrobeController::SwapCharacters)
        .Action("ShowInfoPopup", static_cast<void (WardrobeController::*)()>(&WardrobeController::ShowInfoPopup))
        .Action("SetWardrobeTitle", &WardrobeController::SetWardrobeTitle)
        .Action("EnableAll", &WardrobeController::EnableAll)
        .Action("EnableAllHair", &WardrobeController::EnableAllHair)
        .Action("EnableAllAccessories", &WardrobeController::EnableAllAccessories)
        .Action("FilterOutfits", &WardrobeController::FilterOutfits)
        .Action("FilterShoes", &WardrobeController::FilterShoes)
        .Action("FilterHead", &WardrobeController::FilterHead)
        .Action("FilterMakeup", &WardrobeController::FilterMakeup)
        .Action("FilterHair", &WardrobeController::FilterHair)
        .Action("FilterHairColour", &WardrobeController::FilterHairColour)
        .Action("FilterAccessories", &WardrobeController::FilterAccessories);
}

} // namespace game
