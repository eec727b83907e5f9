/*
 * Keeps a state for each item of the catalogue and fills the wardrobe's grid with cells for those
 * that fit the chosen categories. Messages and category changes mostly just set m_needsResetup or
 * m_needsSpawn; EachFrame does the work once the panel can be seen. Resetup refreshes existing
 * cells, while SpawnVisibleItems returns them to the pool, filters, sorts and lays the grid out
 * again. Cells, slots and the current item point into m_wardrobeItems, so MakeStates must detach
 * them all before it clears the states. The marks for new things are worked out here and read back
 * by the tabs.
 */
#include "fashion/WardrobeController.h"

#include "engine/canvas/Button.h"
#include "engine/canvas/ScrollView.h"
#include "engine/text/Text.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeItemContainer.h"
#include "fashion/WardrobeMenu.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "framework/GeneralHelpers.h"
#include "framework/MakeTerm.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"

#include <tuple>

namespace game {

using engine::Bind;

namespace {

// Stands for a type as a whole in m_itemTypeNotification, next to the numbers of real subtypes, so
// no subtype may have this number.
constexpr int32_t kAnySubType = 0xFFFF;

// What the story has opened comes first. Of what is there for nothing the rarest, of the rest the most common.
auto MakeSortKey(const WardrobeItemState& state) {
    const CatalogueItem& item = *state.m_item;
    const auto& visibility = state.GetVisibility();
    const bool isUnlocked =
        visibility && (visibility->Owned || (visibility->UnlockInfo && visibility->UnlockInfo->m_lockType == LockType::Unlocked));
    const bool isAvailable = state.GetIfOwned() || state.CurrentCost() == 0;
    // Only outfits are grouped by subtype; the other types share group 0.
    const int group = item.m_itemType == ItemType::Outfit ? item.GetSubType().GetNumber() : 0;
    // Compared from left to right. False sorts before true, so the negated flags put unlocked and
    // available items first, and the minus puts a higher priority first. Tiers 1 and 3 give -1 and
    // -3 when available, so 3 leads; otherwise 1 leads. The ID settles ties and keeps the order
    // the same each time. It is a view into the item, so the key must not outlive it.
    return std::tuple(group, !isUnlocked, -item.m_wardrobePriority, !isAvailable,
                      isAvailable ? -int(item.m_tier) : int(item.m_tier), std::string_view(item.m_itemID));
}

} // namespace

void WardrobeController::WhenCreated() {
    if (!RegisterInstance() || !m_container || !m_wardrobeItem)
        return;
    // Without a container or a template there is no pool, and SpawnVisibleItems then lays out
    // nothing.
    m_containersObjectPool.emplace(m_wardrobeItem, *m_container);
}

void WardrobeController::WhenStarted() {
    InstantMessageSystem::AddListener(CatalogueManager::UNLOCKS_CHANGED, Bind<&WardrobeController::UnlocksChanged>(this));
    InstantMessageSystem::AddListener(Inventory::INVENTORY_CHANGED, Bind<&WardrobeController::ScheduleResetup>(this));
    InstantMessageSystem::AddListener(WardrobeTypeMessageParameters::m_messageName,
                                      Bind<&WardrobeController::OnWardrobeTypeMessage>(this));
    InstantMessageSystem::AddListener(WARDROBE_ITEM_NEWICON_UPDATE,
                                      Bind<&WardrobeController::UpdateWardrobeNotificationIcon>(this));
    // Comes before the deals listener, so that with a profile the states are there when the deals
    // arrive.
    SetupWardrobe();
    WardrobeShop::Get().AddDealsListener(Bind<&WardrobeController::UpdateWardrobeByShopOffers>(this));
}

void WardrobeController::WhenDestroyed() {
    // Each listener is removed with the same method and object it was added with; one added in
    // WhenStarted needs its counterpart here, or it would be called on a destroyed object.
    InstantMessageSystem::RemoveListener(CatalogueManager::UNLOCKS_CHANGED, Bind<&WardrobeController::UnlocksChanged>(this));
    InstantMessageSystem::RemoveListener(Inventory::INVENTORY_CHANGED, Bind<&WardrobeController::ScheduleResetup>(this));
    InstantMessageSystem::RemoveListener(WardrobeTypeMessageParameters::m_messageName,
                                         Bind<&WardrobeController::OnWardrobeTypeMessage>(this));
    InstantMessageSystem::RemoveListener(WARDROBE_ITEM_NEWICON_UPDATE,
                                         Bind<&WardrobeController::UpdateWardrobeNotificationIcon>(this));
    WardrobeShop::Get().RemoveDealsListener(Bind<&WardrobeController::UpdateWardrobeByShopOffers>(this));
}

void WardrobeController::EachFrame() {
    // While the panel is hidden the flags stay set, so changes pile up and are dealt with together
    // when it opens.
    if (!(m_needsResetup || m_needsSpawn) || !m_wardrobePanel || !m_wardrobePanel->IsActiveInHierarchy())
        return;
    // Goes first because it may find that new cells are needed, which are then made in the same
    // frame.
    if (m_needsResetup)
        Resetup();
    if (m_needsSpawn)
        SpawnVisibleItems();
}

// ---- What there is

int32_t WardrobeController::GetUniqueKeyForType(ItemType type, ItemSubType subType) {
    const bool hasSlots = type == ItemType::Head || type == ItemType::Makeup;
    // The type fills the upper 16 bits and the subtype the lower. With type 2 and subtype 3 the
    // key is 131075 for heads or makeup, whose subtypes have a key each, but 131072 for other
    // types, which have one key for all. Subtypes must stay below 65536, or they would run into
    // the next type.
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
    // Cells point to states, so they let go before the states are destroyed.
    for (const engine::Ref<WardrobeItemContainer>& cell : m_visibleWardrobeItems)
        if (cell)
            cell->Release();
    m_wardrobeItems.clear();
    // The slots and the items below hold plain pointers to the states as well and would dangle if
    // they were kept.
    m_slots.clear();
    m_currentItem = m_itemToPurchase = nullptr;
    m_itemsToPurchase.clear();
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!handler || !profile)
        return;
    // Asked once before the loop: the loop itself adds seen items, which would change the answer
    // after the first.
    const bool marksAsSeen = !profile->Inventory.AreAnySeenItems(); // a new player finds nothing but new things
    handler->GetCatalogueManager().m_catalogueData.Enumerate([&](const CatalogueItem& item) {
        // Each state has its own allocation, so pointers to it survive when the vector grows or is
        // sorted.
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
    // Compares IDs rather than addresses, so the item passed in needn't be the very object the
    // state refers to.
    for (const std::unique_ptr<WardrobeItemState>& state : m_wardrobeItems[item.m_itemType])
        if (state->m_item->m_itemID == item.m_itemID)
            return state.get();
    return nullptr;
}

int WardrobeController::GetCurrentCost(const CatalogueItem& item) {
    const WardrobeItemState* const state = FindWardrobeItemState(item);
    // Without a state the catalogue's own cost counts.
    return state ? state->CurrentCost() : item.m_cost;
}

bool WardrobeController::ScheduleResetup() {
    // Many changes within a frame lead to only one Resetup.
    m_needsResetup = true;
    return false;
}

bool WardrobeController::UnlocksChanged() {
    // Done at once although Resetup repeats it: Resetup waits for the panel, but the marks outside
    // it should be right while it is closed.
    VisitStates([](WardrobeItemState& state) { state.SetupVisibilityInfo(); });
    UpdateWardrobeNotificationIcon();
    return ScheduleResetup();
}

void WardrobeController::Resetup() {
    // Cleared before the work, so that a request made during it is kept for the next frame.
    m_needsResetup = false;
    VisitStates([this](WardrobeItemState& state) {
        state.SetupVisibilityInfo();
        // An item with a cell is refreshed where it is, which leaves order and scrolling alone.
        // Only an item without one that has become visible calls for a new layout.
        if (state.Container)
            state.Container->Resetup();
        else // something that could not be seen until now
            m_needsSpawn |= state.VisibleByFilter() && state.GetVisibility() && !state.GetVisibility()->Hidden;
    });
    UpdateWardrobeNotificationIcon();
}

// ---- The grid

void WardrobeController::SortItems(States& states) const {
    // Sorted anew for every layout, since owning an item or a change of its cost moves it.
    std::sort(states.begin(), states.end(), [](const auto& a, const auto& b) { return MakeSortKey(*a) < MakeSortKey(*b); });
}

void WardrobeController::SpawnVisibleItems() {
    m_needsSpawn = false;
    if (!m_containersObjectPool)
        return;
    // The member is emptied first and the old cells are walked in the temporary, which lives until
    // the loop ends. Each cell leaves its state before the pool can hand it out again.
    for (const engine::Ref<WardrobeItemContainer>& cell : std::exchange(m_visibleWardrobeItems, {}))
        if (cell) {
            cell->Release();
            m_containersObjectPool->FreeObject(cell.Get());
        }
    // Must come before the loop, which asks each state whether the filter lets it through.
    FilterItems();
    for (auto& [type, states] : m_wardrobeItems) {
        // Sorting happens within a type, so items of different types never mix in the grid.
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
    // Needs the new cells, because it only considers selected items that have one.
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
            // The first selected item that is found is taken, but the current item replaces it
            // whenever it is among them.
            if (!chosen || slot.selected == m_currentItem)
                chosen = slot.selected;
        }
    // With nothing chosen the panel gets null; buying is offered only for what isn't owned.
    SetPurchasePanel(chosen, chosen && !chosen->GetIfOwned());
}

WardrobeItemContainer* WardrobeController::GetVisibleContainerById(std::string_view itemId) const {
    // Only items that have a cell now can be found, not those that are filtered out.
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
    // The brackets mark a term, so HAIR becomes <HAIR>.
    if (m_categoryTitle)
        m_categoryTitle->SetText("<" + term + ">");
}

void WardrobeController::Show(std::vector<Category> categories) {
    m_categories = std::move(categories);
    // Set even for an empty list, so that the grid is cleared; only the menu's movement and the
    // event need a category. The first one stands for all of them there.
    m_needsSpawn = true;
    if (m_categories.empty())
        return;
    WardrobeMenu::Get().SetupWardrobeLerpPositions(m_categories.front().type);
    OnWardrobeSeen.Raise(m_categories.front().type, m_categories.front().subType);
}

void WardrobeController::SetActiveSameTypeItems(bool active, ItemType type) {
    // Removing the type's entries first keeps it from being listed twice when it is switched on
    // again.
    std::erase_if(m_categories, [&](const Category& shown) { return shown.type == type; });
    if (active)
        m_categories.push_back({type, {}});
    m_needsSpawn = true;
}

void WardrobeController::FilterOutItems(ItemType type, std::optional<ItemSubType> subType) {
    SetActiveSameTypeItems(false, type);
    // The entry with true means everything of the type except this subtype. Without a subtype the
    // whole type stays away.
    if (subType)
        m_categories.push_back({type, subType, true});
}

bool WardrobeController::OnWardrobeTypeMessage(const InstantMessageSystem::Parameters* parameters) {
    // The cast also gives null for a message without parameters.
    const auto* const wanted = dynamic_cast<const WardrobeTypeMessageParameters*>(parameters);
    if (!wanted || wanted->m_type != ItemType::Outfit)
        return false;
    if (TabManager* const tabs = TabManager::Instance()) {
        // Going back to the first row before changing means that the back button leads there. Both
        // calls raise the tabs' events, which may choose categories and a title of their own, so
        // the filter and the title are set after them.
        tabs->ClearPreviousStates();
        tabs->ChangeState(TabManager::TabState::Outfit);
    }
    FilterOutfits(OutfitType(wanted->m_subType.GetNumber()));
    if (m_categoryTitle)
        m_categoryTitle->SetText(MakeTerm("WARDROBE_", wanted->m_subType.GetName()));
    return false;
}

void WardrobeController::EnableAllAccessories() {
    Show({{ItemType::Earrings, {}}, {ItemType::MasksGlasses, {}}, {ItemType::Neck, {}}, {ItemType::Wrist, {}}});
}

bool WardrobeController::IsInCategory(const WardrobeItemState& state, const Category& category) const {
    const auto& [type, subType, isLeftOut] = category;
    // The type has to match in every case; the rest only narrows it down.
    if (state.m_item->m_itemType != type)
        return false;
    if (!subType) // where four kinds are shown, four ways to wear nothing only confuse
        return m_categories.size() == 1 || std::ranges::find(m_noAccessories, state.m_item->m_itemID) == m_noAccessories.end();
    const ItemSubType own = state.m_item->GetSubType();
    // Returns before the test for owned items, so ShouldHideNotOwnedItems has no effect on entries
    // that leave a subtype out.
    if (isLeftOut)
        return own != *subType;
    const bool fits = own == *subType || own == OutfitType::Training; // training clothes go with every dance
    return fits && (!ShouldHideNotOwnedItems || state.IsFreeUnlockedItem());
}

void WardrobeController::FilterItems() {
    VisitStates([&](WardrobeItemState& state) {
        // One fitting category is enough, but the item must also be for the character being
        // dressed. With no categories nothing is active.
        state.SetActive(state.m_item->m_femaleItem == m_isFemaleCustomization &&
                        std::ranges::any_of(m_categories, [&](const Category& shown) { return IsInCategory(state, shown); }));
    });
}

// ---- New things

bool WardrobeController::UpdateWardrobeNotificationIcon() {
    m_itemTypeNotification.clear();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    VisitStates([&](const WardrobeItemState& state) {
        // Without a profile nothing is entered, so all marks go out.
        if (!profile || !state.GetIfOwned() || !state.ShouldShowNewIcon(*profile)) // what is for sale calls nobody
            return;
        // Two entries for each new item: shoes of subtype 2 give (Shoes, 2) and (Shoes, 65535), so
        // both the tab for that kind and one for all shoes are marked.
        m_itemTypeNotification.emplace(state.m_item->m_itemType, state.m_item->GetSubType().GetNumber());
        m_itemTypeNotification.emplace(state.m_item->m_itemType, kAnySubType);
    });
    WardrobeMenu::Get().EnableWardrobeNotification(!m_itemTypeNotification.empty());
    // Has to wait until the set is complete, because the tabs ask ShouldShowItemTypeNotification
    // in return.
    if (TabManager* const tabs = TabManager::Instance())
        tabs->RefreshTabNotificationIcons();
    return true;
}

bool WardrobeController::ShouldShowItemTypeNotification(ItemType type, std::optional<ItemSubType> subType) const {
    return m_itemTypeNotification.contains({type, subType ? subType->GetNumber() : kAnySubType});
}

bool WardrobeController::HasItems(ItemType type, std::optional<ItemSubType> subType) const {
    const auto found = m_wardrobeItems.find(type);
    // Before any states exist the answer is yes, so that tabs don't vanish; once they do, a type
    // without an entry has no items.
    if (found == m_wardrobeItems.end())
        return m_wardrobeItems.empty(); // nobody knows yet
    return std::ranges::any_of(found->second, [&](const std::unique_ptr<WardrobeItemState>& state) {
        // Locked and hidden items count as well, since their visibility isn't asked for.
        return state->m_item->m_femaleItem == m_isFemaleCustomization && (!subType || state->m_item->GetSubType() == *subType);
    });
}

// ---- Daily deals

void WardrobeController::UpdateWardrobeByShopOffers(const WardrobeShop::Deals& deals) {
    // The states whose deal holds; all others lose theirs further down.
    std::set<const WardrobeItemState*> cheaper;
    const CatalogueHandler* const handler = CatalogueHandler::Instance();
    for (const WardrobeDeal& deal : deals) {
        const CatalogueItem* const item = handler ? handler->GetCatalogueManager().m_catalogueData.Find(deal.itemID) : nullptr;
        WardrobeItemState* const state = item ? FindWardrobeItemState(*item) : nullptr;
        if (!state)
            continue;
        // A deal needs a price of at least 1 before and now in the same currency. From 500 coins
        // to 300 counts; from 500 coins to nothing, or to diamonds alone, doesn't. An item skipped
        // here also loses an earlier deal.
        if (!(deal.now.Coins >= 1 && deal.before.Coins >= 1) && !(deal.now.Diamonds >= 1 && deal.before.Diamonds >= 1))
            continue;
        // The same offer isn't set up twice, but its state still goes into the set, or the deal
        // would be removed below.
        if (!state->IsDailyDeal() || state->GetDailyDeal()->offer != deal.offer)
            state->SetupDailyDeal(deal);
        cheaper.insert(state);
    }
    VisitStates([&](WardrobeItemState& state) {
        if (!state.IsDailyDeal() || cheaper.contains(&state))
            return;
        state.RemoveDailyDeal();
        // Only an item on show has a cell to refresh.
        if (state.Container)
            state.Container->Resetup();
    });
    // The open panel may show a price that has just changed, so it is filled again for an item
    // that is still pending.
    if (m_currentItem && FindSlot(*m_currentItem->m_item).pending) // what has just been bought may not be theirs yet
        SetPurchasePanel(m_currentItem, true);
}

void WardrobeController::Describe(engine::Describer<WardrobeController>& type) {
    // The cast at ShowInfoPopup picks the overload without parameters, since the bare name would
    // be ambiguous.
    type.Base<Component>()
        .Field<&WardrobeController::m_wardrobeItem>("m_wardrobeItem")
        .Field<&WardrobeController::m_container>("m_container")
        .Field<&WardrobeController::m_itemInfo>("m_itemInfo")
        .Field<&WardrobeController::m_purchasePanel>("m_purchasePanel")
        .Field<&WardrobeController::m_buyButton>("m_buyButton")
        .Field<&WardrobeController::m_howToGetButton>("m_howToGetButton")
        .Field<&WardrobeController::m_price>("m_price")
        .Field<&WardrobeController::m_purchaseText>("m_purchaseText")
        .Field<&WardrobeController::m_buyAllPrice>("m_buyAllPrice")
        .Field<&WardrobeController::m_nothingHere>("m_nothingHere")
        .Field<&WardrobeController::m_wardrobePanel>("m_wardrobePanel")
        .Field<&WardrobeController::m_categoryTitle>("m_categoryTitle")
        .Field<&WardrobeController::m_noAccessories>("m_noAccessories")
        .Field<&WardrobeController::m_femaleMark>("m_femaleMark")
        .Field<&WardrobeController::m_maleMark>("m_maleMark")
        .Action("WardrobeSeen", &WardrobeController::WardrobeSeen)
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
        .Action("FilterAccessories", &WardrobeController::FilterAccessories)
        .Action("FilterOutHairColour", &WardrobeController::FilterOutHairColour)
        .Action("HideAll", &WardrobeController::HideAll);
}

} // namespace game
