// What tutorials do with the menu's screens and with popups.
#include "backend/BrixoOstrelManager.h"
#include "backend/NetUtil.h"
#include "dance/SceneryUpgradePopup.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryRewardPopup.h"
#include "diary/DiaryRewardUtils.h"
#include "engine/canvas/ScrollView.h"
#include "engine/canvas/Toggle.h"
#include "engine/core/Clock.h"
#include "fashion/CharacterCustomisation.h"
#include "fashion/TabManager.h"
#include "fashion/WardrobeController.h"
#include "fashion/WardrobeItemContainer.h"
#include "framework/ParseEnum.h"
#include "menu/BottomBarController.h"
#include "menu/MenuController.h"
#include "menu/MultiScroller.h"
#include "player/ItemType.h"
#include "rewards/gacha/GachaPopup.h"
#include "shop/ShopDailyGiftNotification.h"
#include "shop/ShopManager.h"
#include "shop/ShopScreen.h"
#include "tournaments/TournamentDanceDisplay.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentUIManager.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/HardwareBackButton.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>

namespace game {

using engine::Button;
using engine::Delegate;

namespace {

// Once this much frame time has added up, the offer counts as not found, even if the shop becomes
// idle in that very frame.
constexpr float kPatienceForShop = 5; // seconds

// Borrowed pointers, meant for use within one call. None of the three is null, because
// GetWardrobeItems leaves out cells that lack a button or a state, so callers use them without a
// test.
struct Item {
    WardrobeItemContainer* cell;
    Button* button;
    const WardrobeItemState* state;
};

// The cells of the wardrobe that are shown.
std::vector<Item> GetWardrobeItems() {
    // Without a wardrobe the list stays empty, and the loops of the callers simply do nothing.
    std::vector<Item> items;
    if (const WardrobeController* const wardrobe = WardrobeController::Instance())
        for (const engine::Ref<WardrobeItemContainer>& cell : wardrobe->GetContainers())
            if (Button* const button = cell ? cell->GetComponent<Button>() : nullptr; button && cell->GetState())
                items.push_back({cell.Get(), button, cell->GetState()});
    return items;
}

// A negative index, one past the last tab or a missing tab manager all give null. With four tabs,
// 3 is the last index that finds one.
engine::Toggle* FindTab(int index) {
    const TabManager* const tabs = TabManager::Instance();
    const bool isThere = tabs && index >= 0 && size_t(index) < tabs->GetTabs().size();
    return isThere ? tabs->GetTabs()[size_t(index)]->GetToggle() : nullptr;
}

void EnableTabs(bool enable) {
    if (const TabManager* const tabs = TabManager::Instance())
        for (const engine::Ref<Tab>& tab : tabs->GetTabs())
            if (tab && tab->GetToggle())
                tab->GetToggle()->SetInteractable(enable);
}

engine::ScrollView* GetWardrobeList() {
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    return wardrobe ? wardrobe->ScrollRect() : nullptr;
}

// Tells popups apart by the component they carry. A null popup gives null for any kind, so a chain
// of tests can run through without a check of its own.
template <class T>
T* As(Popup* popup) {
    return popup ? popup->GetComponent<T>() : nullptr;
}

} // namespace

// Locks every tab; EnableTabOnWardrobe can then open a single one again.
void FtueHelper::DisbleTabsOnWardrobe() {
    EnableTabs(false);
}

void FtueHelper::EnableTabsOnWardrobe() {
    EnableTabs(true);
}

engine::Toggle* FtueHelper::EnableTabOnWardrobe(int index) {
    engine::Toggle* const tab = FindTab(index);
    if (tab)
        tab->SetInteractable(true);
    return tab;
}

// Raises the change event with true, so the listeners act as for a tab that was switched on. No
// value is written to the toggle here.
void FtueHelper::ToggleWardrobeTab(int index) {
    if (engine::Toggle* const tab = FindTab(index))
        tab->OnChanged().Raise(true);
}

void FtueHelper::EnableWardrobeContent(bool enable) {
    for (const Item& item : GetWardrobeItems())
        item.button->SetEnabled(enable);
}

void FtueHelper::EnableWardrobeHorizontalScroll(bool enable) {
    if (engine::ScrollView* const list = GetWardrobeList())
        if (auto* const scroller = list->GetComponent<MultiScroller>())
            scroller->EnableHorizontalScroll(enable);
}

// Only sets a flag that the wardrobe has to read; this call refreshes no cells itself.
void FtueHelper::HideNotOwnedItems(bool hide) {
    if (WardrobeController* const wardrobe = WardrobeController::Instance())
        wardrobe->ShouldHideNotOwnedItems = hide;
}

// Training clothes are the last resort: they say the least about a dance.
bool FtueHelper::OverrideWardrobeItems(const Delegate<>& action) {
    // Switch everything off first, so that just the buttons offered below react.
    // ShowFingerOnWardrobeItem relies on this state later.
    EnableWardrobeContent(false);
    // Each training outfit overwrites the one before, so the last in the list is kept. With
    // training A and free dresses B and C, B and C get the action and A stays off; with A alone, A
    // gets it.
    Button* fallback = nullptr;
    bool hasItem = false;
    // Enabling and overriding belong together: a button that is enabled without the action would
    // let the player tap it and the step would not hear of it.
    const auto offer = [&](Button& button) {
        button.SetEnabled(true);
        OverrideButton(button, action);
        hasItem = true;
    };
    for (const Item& item : GetWardrobeItems()) {
        const CatalogueItem& thing = *item.state->m_item;
        // Tested before the price, so a training outfit that is free still goes to the fallback
        // and never counts as a proper choice.
        if (thing.m_itemType == ItemType::Outfit && thing.GetSubType() == OutfitType::Training)
            fallback = item.button;
        else if (item.state->IsFreeUnlockedItem() && item.cell->GetObject().IsActiveInHierarchy())
            offer(*item.button);
    }
    if (!hasItem && fallback)
        offer(*fallback);
    return hasItem;
}

void FtueHelper::ShowFingerOnWardrobeItem() {
    const std::vector<Item> items = GetWardrobeItems();
    // Takes the first cell that is both enabled and owned. After OverrideWardrobeItems the enabled
    // ones are those with the action, so the finger points at something that moves the step on.
    const auto found =
        std::ranges::find_if(items, [](const Item& item) { return item.button->IsEnabled() && item.state->GetIfOwned(); });
    engine::ScrollView* const list = GetWardrobeList();
    if (found == items.end() || !list)
        return;
    // Scroll before pointing: scrolling moves the cell, and the finger would be placed by its old
    // position.
    list->CentreOn(found->button->GetRect());
    ShowFingerOnRect(found->button->GetRect(), true);
}

void FtueHelper::ShowFingerPointerInMiddleOfWardrobeContent() {
    if (engine::ScrollView* const list = GetWardrobeList())
        ShowFingerOnRect(list->GetRect(), true);
}

void FtueHelper::ReparentWardrobe() {
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    engine::SceneObject* const items = wardrobe ? wardrobe->GetItemsContainer() : nullptr;
    // ObjectToReparent doubles as the sign that the items are lifted already. A second call would
    // otherwise record m_buttonsRoot as the previous parent, and the return would leave them
    // there.
    if (!items || !m_buttonsRoot || m_reparentedWardrobe.ObjectToReparent)
        return;
    // Record the parent and index before SetParent, which changes both.
    m_reparentedWardrobe = {items->GetParent(), items, items->GetSiblingIndex(), false};
    items->SetParent(m_buttonsRoot.Get());
}

// FtueManager::CompletedStep calls this when a tutorial has run out of steps, so the wardrobe can
// stay lifted over several of them. If a reference is empty nothing is moved, but the record is
// cleared all the same, and ReparentWardrobe can work again.
void FtueHelper::ReturnWardrobeToPreviousParent() {
    if (m_reparentedWardrobe.ObjectToReparent && m_reparentedWardrobe.PreviousParent)
        m_reparentedWardrobe.ObjectToReparent->SetParent(m_reparentedWardrobe.PreviousParent.Get());
    m_reparentedWardrobe = {};
}

void FtueHelper::SaveCosmeticReward(std::string itemId) {
    m_recentRewardId = std::move(itemId);
    // The flag is shared by all rewards, not tied to this id.
    DiaryRewardUtils::EquipRewardsImmediately = false;
}

Button* FtueHelper::GetReceivedItemWardrobeButton() {
    const DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance();
    // An id from SaveCosmeticReward comes first. Without one, the first reward of the level at the
    // number of completed levels is taken, and kept, so later calls look for the same item even if
    // that number has grown.
    if (m_recentRewardId.empty() && levels && DiaryManager::ProgressTracker())
        if (const auto level = levels->GetLevelInfo(DiaryManager::ProgressTracker()->CompletedLevels());
            level && !level->Rewards.empty())
            m_recentRewardId = level->Rewards.front().ItemID;
    // The part before the first underscore must name an item type: "Outfit_x" gives "Outfit". An
    // id without an underscore, or an empty one, leaves npos and ends in null, as does a prefix
    // that is no ItemType.
    const size_t end = m_recentRewardId.find('_');
    const WardrobeController* const wardrobe = WardrobeController::Instance();
    if (end == std::string::npos || !FindEnum<ItemType>(m_recentRewardId.substr(0, end)) || !wardrobe)
        return nullptr;
    const WardrobeItemContainer* const cell = wardrobe->GetVisibleContainerById(m_recentRewardId);
    return cell ? cell->GetComponent<Button>() : nullptr;
}

// Handles four kinds of popup, told apart by As in this order. Any other popup, or none, falls
// through and gives null.
Button* FtueHelper::AddStateChangeToPopupButton(const Delegate<>& action) {
    Popup* const popup = PopupManager::GetActivePopup();
    Button* first = nullptr;
    // Skips null buttons, so the branches below can pass what they find. With an empty action
    // nothing is added, and the call only looks up the first button.
    const auto add = [&](Button* button) {
        if (!button)
            return;
        first = first ? first : button;
        if (action)
            OverrideButton(*button, action);
    };
    if (const auto* const simple = As<SimplePopup>(popup)) {
        // With the close button working, the player could leave the popup without running the
        // action.
        popup->EnableCloseButton(false);
        std::ranges::for_each(simple->GetButtons(), add);
    } else if (const auto* const box = As<GachaPopup>(popup)) {
        popup->EnableCloseButton(false);
        add(box->GetBuyButton());
        // True marks it as a popup, which the clean-up destroys. The reward popup below passes
        // false and is put back instead.
        ReparentToFtueCanvas(popup->GetObject(), true);
    } else if (const auto* const rewards = As<DiaryRewardPopup>(popup)) {
        for (const engine::Ref<DiaryRewardItemUI>& card : rewards->GetRewardCards())
            add(card->GetButton());
        ReparentToFtueCanvas(popup->GetObject(), false);
    } else if (const auto* const scenery = As<SceneryUpgradePopup>(popup)) {
        for (const engine::Ref<SceneryUpgradeChoiceButton>& choice : scenery->GetChoices())
            add(choice ? choice->GetComponent<Button>() : nullptr);
    }
    return first;
}

// Works for the scenery popup alone. Its choices get their action from
// AddStateChangeToPopupButton, its confirm button from here.
Button* FtueHelper::AddStateChangeToPopupConfirm(const Delegate<>& action) {
    const auto* const scenery = As<SceneryUpgradePopup>(PopupManager::GetActivePopup());
    Button* const confirm = scenery ? scenery->GetConfirmButton().Get() : nullptr;
    if (confirm)
        OverrideButton(*confirm, action);
    return confirm;
}

// Locked dances get no action. Null means that there is no screen or that no unlocked dance has a
// button.
Button* FtueHelper::OverrideTournamentDanceDisplayButtons(const Delegate<>& action) {
    const TournamentUIManager* const cups = TournamentUIManager::Instance();
    const engine::Ref<TournamentScreen> screen = cups ? cups->GetScreen() : nullptr;
    Button* last = nullptr;
    if (screen)
        for (const engine::Ref<TournamentDanceDisplay>& dance : screen->GetDanceDisplays())
            if (Button* const button = dance && dance->Unlocked() ? dance->GetComponent<Button>() : nullptr) {
                OverrideButton(*button, action);
                last = button;
            }
    return last;
}

void FtueHelper::ShowDressPopup() {
    const FtueManager* const manager = FtueManager::Instance();
    const FtueDressPopupData* const data = manager ? manager->GetFtueDressData() : nullptr;
    CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale();
    // The player's own costume, not one that SetOutfits has put on the renderer for a step.
    const std::shared_ptr<Costume> costume = heroine ? heroine->GetPlayerCostume() : nullptr;
    if (!data || !costume)
        return;
    const std::string dress = costume->ItemID(CostumeSlot::Outfit);
    // Searched from the back, so of several setups for one dress the last wins: with entries 0 and
    // 3 for it, 3 is shown. A dress without a setup gets no popup.
    const auto setup = std::find_if(data->DressSetups.rbegin(), data->DressSetups.rend(),
                                    [&dress](const FtueDressPopupData::DressSetup& each) { return each.DressId == dress; });
    if (setup == data->DressSetups.rend())
        return;
    SimplePopupCreator popup;
    popup.SetupPopup(data->PopupTitleTerm, data->PopupTextTerm, setup->Image);
    // Gives the text its colour value under the tag from the data. Like the button, it has to be
    // set before CreatePopup.
    popup.SetVariables({{data->PupupColourTag, VariableContext(setup->PopupColourValue)}});
    popup.AddOKButton();
    popup.CreatePopup();
}

// Changes only what the renderers show. The player's costume stays untouched, and WearOwnOutfits
// reads it to undo this.
void FtueHelper::SetOutfits(std::shared_ptr<Costume> female, std::shared_ptr<Costume> male) {
    if (CharacterCustomisation* const heroine = CharacterCustomisation::InstanceFemale())
        heroine->SetRendererCostume(std::move(female), false);
    if (CharacterCustomisation* const partner = CharacterCustomisation::InstanceMale())
        partner->SetRendererCostume(std::move(male), false);
    m_changedOutfit = true;
}

void FtueHelper::WearOwnOutfits() {
    for (CharacterCustomisation* const each : {CharacterCustomisation::InstanceFemale(), CharacterCustomisation::InstanceMale()})
        if (each)
            each->SetRendererCostume(each->GetPlayerCostume(), false);
    m_changedOutfit = false;
}

void FtueHelper::FocusOnOffer(std::string offerId, OnFocus onFocus) {
    StartRoutine(FocusAfterSyncComplete(std::move(offerId), std::move(onFocus)));
}

// Takes its arguments by value, because the routine goes on after FocusOnOffer has returned and
// references to the caller's strings could be dead by then.
engine::Routine FtueHelper::FocusAfterSyncComplete(std::string offerId, OnFocus onFocus) {
    // Looked up anew at each use, since the menu or its shop may come or go between two frames.
    const auto getShop = [] {
        const MenuController* const menu = MenuController::Instance();
        return menu ? menu->GetScreen<ShopScreen>(MenuScreenType::Shop) : nullptr;
    };
    // A manager or screen that isn't there counts as idle, so it never holds up the wait.
    const auto isBusy = [&getShop] {
        const BrixoOstrelManager* const cloud = BrixoOstrelManager::Instance();
        const ShopManager* const offers = ShopManager::Instance();
        const ShopScreen* const shop = getShop();
        return (cloud && cloud->IsCloudLoadingOrSaving()) || (offers && offers->ShopRefreshing()) ||
               (shop && shop->IsLayingOut());
    };
    float waited = 0;
    // Ends for any of three reasons: no network, too long a wait, or an idle shop. If it is idle
    // at the start, no frame is lost.
    while (NetUtil::IsConnectedToNetwork() && waited < kPatienceForShop && isBusy()) {
        co_yield engine::NextFrame();
        waited += engine::Clock::GetDeltaTime();
    }
    // Only an idle shop is a success, so the other two reasons are tested again. A wait of 4.99
    // seconds plus a frame of 0.02 makes 5.01, and the shop is not used.
    ShopScreen* const shop = NetUtil::IsConnectedToNetwork() && waited < kPatienceForShop ? getShop() : nullptr;
    ShopOfferPanelCore* const card = shop ? shop->GetShopOfferPanel(offerId) : nullptr;
    // The first panel alone decides whether the card is available; an empty card is not.
    const bool isAvailable = card && !card->GetOfferPanels().empty() && card->GetOfferPanels().front()->IsAvailable();
    if (isAvailable)
        shop->ScrollShopOffer(*card);
    // Reached on failure too, with null for the card, so the step that waits is not left hanging.
    // The id lives in this routine: a receiver that needs it later must copy it.
    onFocus(isAvailable ? card : nullptr, offerId);
}

void FtueHelper::ModifyInGameElements(bool isFtue) {
    // The gift notification is searched for only while there is a menu.
    if (MenuController::Instance())
        if (auto* const gift = engine::FindComponentOfType<ShopDailyGiftNotification>())
            gift->InFtue(isFtue);
    if (m_hardwareBackButton)
        m_hardwareBackButton->SetEnabled(isFtue);
}

} // namespace game
