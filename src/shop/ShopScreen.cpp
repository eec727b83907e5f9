/*
 * Turns the offers that ShopManager hands out into cards on the shop page. Opening the page asks
 * for a refresh, and the answer comes back through the listener ShowOffers. That method rebuilds
 * the cards when their kinds or places have changed, fills each card with its offer, shows or
 * hides the sections and then does a scroll that was asked for too early. PanelType decides both
 * template and section, for building as well as for comparing. The steps rely on m_cards having
 * one entry per offer, in the same order, even where an offer gets no card.
 */
#include "shop/ShopScreen.h"

#include "engine/canvas/Layout.h"
#include "engine/canvas/ScrollView.h"
#include "engine/display/Screen.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanel.h"
#include "ui/CameraFitters.h"

#include <algorithm>
#include <array>

namespace game {

using engine::Bind;

namespace {

// Of each kind of offer the one with the highest mark; the earlier one when they are equal.
template <auto Mark>
std::array<const ShopOfferInstance*, 5> FindBest(const ShopOffers& offers) {
    // The offer type is used as the index, so its number has to stay below 5. A type without a
    // leader keeps a null pointer.
    std::array<const ShopOfferInstance*, 5> best{};
    for (const auto& offer : offers) {
        const ShopOfferInstance*& leader = best[size_t(offer->ClientInfo.OfferType)];
        // The bar starts at 0 and has to be beaten, not met. With marks 0, 3, 3 the second offer
        // leads; where all marks are 0 nobody does.
        if ((*offer).*Mark > (leader ? leader->*Mark : 0))
            leader = offer.get();
    }
    return best;
}

// One booster alone, paid for from the inventory. A bundle that has a booster among other items is
// no helper.
bool IsHelper(const ShopOfferInstance& offer) {
    return offer.PurchaseType() == ShopPurchaseType::Inventory && offer.Items.size() == 1 && offer.Items[0].Type == "Booster";
}

bool IsHelperForNow(const std::shared_ptr<ShopOfferInstance>& offer) {
    return IsHelper(*offer) && ShopOfferPanel::GetOfferState(*offer, {}).unlockLevel == 0;
}

bool HasType(const ShopOffers& offers, ShopOfferType type) {
    return std::ranges::any_of(offers, [&](const auto& offer) { return offer->ClientInfo.OfferType == type; });
}

} // namespace

void ShopOfferPanelGroup::Describe(engine::Describer<ShopOfferPanelGroup>& type) {
    type.Field<&ShopOfferPanelGroup::m_section>("m_section")
        .Field<&ShopOfferPanelGroup::m_childContainer>("m_childContainer")
        .Field<&ShopOfferPanelGroup::m_tab>("m_tab");
}

void ShopScreen::Describe(engine::Describer<ShopScreen>& type) {
    type.Base<Component>()
        .Field<&ShopScreen::m_outfitDealTemplate>("m_outfitDealTemplate")
        .Field<&ShopScreen::m_doubleDealTemplate>("m_doubleDealTemplate")
        .Field<&ShopScreen::m_currencyDealTemplate>("m_currencyDealTemplate")
        .Field<&ShopScreen::m_gachaDealTemplate>("m_gachaDealTemplate")
        .Field<&ShopScreen::m_dailyGiftTemplate>("m_dailyGiftTemplate")
        .Field<&ShopScreen::m_packTemplate>("m_packTemplate")
        .Field<&ShopScreen::m_helperTemplate>("m_helperTemplate")
        .Field<&ShopScreen::m_dailyDealsGroup>("m_dailyDealsGroup")
        .Field<&ShopScreen::m_gachaDealsGroup>("m_gachaDealsGroup")
        .Field<&ShopScreen::m_freeGiftGroup>("m_freeGiftGroup")
        .Field<&ShopScreen::m_coinsGroup>("m_coinsGroup")
        .Field<&ShopScreen::m_diamondsGroup>("m_diamondsGroup")
        .Field<&ShopScreen::m_exchangeGroup>("m_exchangeGroup")
        .Field<&ShopScreen::m_noDeals>("m_noDeals")
        .Field<&ShopScreen::m_offlineObjects>("m_offlineObjects")
        .Field<&ShopScreen::m_offlineText>("m_offlineText")
        .Field<&ShopScreen::m_offlineHelpers>("m_offlineHelpers")
        .Action("OnEnterScreen", &ShopScreen::OnEnterScreen);
}

void ShopScreen::WhenStarted() {
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AddShopOffersListener(Bind<&ShopScreen::ShowOffers>(this));
    InstantMessageSystem::AddListener(PlayerManager::OSTREL_ID_AVAILABLE, Bind<&ShopScreen::OstrelIDAvailable>(this));
}

void ShopScreen::WhenDestroyed() {
    if (ShopManager* const shop = ShopManager::Instance())
        shop->RemoveShopOffersListener(Bind<&ShopScreen::ShowOffers>(this));
    InstantMessageSystem::RemoveListener(PlayerManager::OSTREL_ID_AVAILABLE, Bind<&ShopScreen::OstrelIDAvailable>(this));
}

bool ShopScreen::OstrelIDAvailable() {
    OnEnterScreen();
    return true;
}

void ShopScreen::WhenEnabled() {
    // The serial is -1 until the first offers have come, so the page asks for a refresh here only
    // when it is enabled again later.
    if (m_lastShopOfferSerial >= 0)
        OnEnterScreen();
}

void ShopScreen::WhenDisabled() {
    // EachFrame is what keeps this state up to date, so a pause has to be taken back here or the
    // world could stay unrendered after the page is gone.
    CoverWorld(false);
    // Reset here as well, so that the flag doesn't depend on LayOut getting to its last line.
    m_isLayingOut = false;
    m_awaitedSection.reset();
}

// Only asks for offers. They reach the page through ShowOffers, so the cards are still the old
// ones when this returns.
void ShopScreen::OnEnterScreen() {
    if (ShopManager* const shop = ShopManager::Instance())
        shop->RefreshShopOffers();
}

void ShopScreen::EachFrame() {
    CoverWorld(FillsScreen());
    if (ShopManager* const shop = ShopManager::Instance())
        shop->AutoRefresh();
}

bool ShopScreen::FillsScreen() const {
    const MenuController* const menu = MenuController::Instance();
    // Just the horizontal edges are compared, with one pixel of tolerance. On a screen 1080 wide
    // the left edge must lie below 1 and the right one above 1079, so a page that is still sliding
    // in doesn't count.
    const auto corners = GetRect().GetWorldCorners();
    const engine::Vector2 size = engine::Screen::GetSize();
    return menu && menu->IsMenuVisible() && corners[0].x < 1 && corners[2].x > size.x - 1;
}

// Nobody sees the dancers behind the page: drawing them would only cost the battery.
void ShopScreen::CoverWorld(bool covers) {
    // EachFrame calls this every frame, but a message goes out only when the state changes. The
    // flag starts as false, so pause and resume take turns, beginning with a pause.
    if (std::exchange(m_coversWorld, covers) != covers)
        InstantMessageSystem::SendMessage(covers ? CameraStopper::RENDER_PAUSE_MESSAGE : CameraStopper::RENDER_RESUME_MESSAGE);
}

// The result points at members of this screen. That is why two placements can be compared by
// address, in NeedRepopulate and in Show.
ShopScreen::PanelPlacement ShopScreen::PanelType(const ShopOfferInstance& offer) const {
    const ShopPurchaseType purchase = offer.PurchaseType();
    switch (offer.ClientInfo.OfferType) {
    case ShopOfferType::Diamonds:
        return {&m_packTemplate, &m_diamondsGroup};
    case ShopOfferType::Coins:
        if (IsHelper(offer))
            return {&m_helperTemplate, &m_exchangeGroup};
        return {&m_packTemplate, purchase == ShopPurchaseType::IAP ? &m_coinsGroup : &m_exchangeGroup};
    case ShopOfferType::DailyGift:
        return {&m_dailyGiftTemplate, &m_freeGiftGroup};
    case ShopOfferType::DailyDeal:
        // The way of paying is asked before the number of items: a deal for real money gets the
        // gacha card even if it holds one item. The item count matters only for deals paid from
        // the inventory.
        if (purchase == ShopPurchaseType::IAP)
            return {&m_gachaDealTemplate, &m_dailyDealsGroup};
        if (purchase != ShopPurchaseType::Inventory)
            return {&m_gachaDealTemplate, &m_gachaDealsGroup};
        if (offer.Items.size() != 1)
            return {&m_doubleDealTemplate, &m_dailyDealsGroup};
        // Exactly one item is left at this point, so the first one exists.
        return {offer.Items[0].Type == "Currency" ? &m_currencyDealTemplate : &m_outfitDealTemplate, &m_dailyDealsGroup};
    default:
        // Both pointers stay null. AddCard then keeps an entry without a card.
        return {};
    }
}

void ShopScreen::ShowOffers(const ShopOffers& offers, int serial) {
    // The new serial is stored and compared in one step. A list that was already shown is dropped,
    // so after Clear the cards come back only with a list of another serial.
    if (std::exchange(m_lastShopOfferSerial, serial) == serial)
        return;
    // From here on m_cards is as long as the offers, since a different length also counts as a
    // need to rebuild. The loop below indexes both with i because of this.
    if (NeedRepopulate(offers))
        Repopulate(offers);
    const auto popular = FindBest<&ShopOfferInstance::Popularity>(offers);
    const auto bestValue = FindBest<&ShopOfferInstance::Value>(offers);
    for (size_t i = 0; i < offers.size(); ++i) {
        const std::shared_ptr<ShopOfferInstance>& offer = offers[i];
        const size_t type = size_t(offer->ClientInfo.OfferType);
        const bool isNew = ShopManager::Instance()->IsOfferNew(*offer);
        if (!m_cards[i].core)
            continue;
        m_cards[i].core->SetOffer(
            offer, {.mostPopular = popular[type] == offer.get(), .bestValue = bestValue[type] == offer.get(), .isNew = isNew});
    }
    ShowSections(offers);
    // Comes after ShowSections, because the choice between coins and exchange looks at which
    // section is active. The wish is taken out first, so it is fulfilled once and not again with
    // the next list.
    if (const auto section = std::exchange(m_awaitedSection, std::nullopt))
        ScrollToSection(*section);
}

// Compares length, order and placement, not the offers themselves. If two offers with the same
// placement swap, the cards stay and SetOffer gives them their new contents.
bool ShopScreen::NeedRepopulate(const ShopOffers& offers) const {
    return !std::ranges::equal(offers, m_cards,
                               [this](const auto& offer, const Card& card) { return PanelType(*offer) == card.placement; });
}

void ShopScreen::Clear() {
    for (const Card& card : m_cards)
        if (card.core)
            engine::Destroy(&card.core->GetObject());
    m_cards.clear();
}

void ShopScreen::EnableOfflineObjects(bool enable) const {
    GeneralHelpers::Enable(m_offlineObjects, enable);
}

void ShopScreen::Repopulate(const ShopOffers& offers) {
    Clear();
    for (const auto& offer : offers)
        AddCard(*offer);
    if (GetObject().IsActiveInHierarchy()) // offers may come after the player has gone
        StartRoutine(LayOut());
}

void ShopScreen::AddCard(const ShopOfferInstance& offer) {
    const PanelPlacement placement = PanelType(offer);
    // The entry is added before the checks, so an offer without a card still takes its place and
    // later indices don't shift.
    Card& card = m_cards.emplace_back(Card{placement, nullptr});
    if (!placement.group || !*placement.cardTemplate || !placement.group->m_childContainer)
        return;
    engine::SceneObject& object = (*placement.cardTemplate)->Instantiate(&placement.group->m_childContainer->GetObject());
    object.SetActive(true);
    card.core = object.GetComponentInChildren<ShopOfferPanelCore>(true);
}

void ShopScreen::ShowSections(const ShopOffers& offers) {
    const bool isOffline = ShopManager::Instance()->IsOfflineShop();
    const bool hasDeals = HasType(offers, ShopOfferType::DailyDeal);
    const bool hasHelpers = std::ranges::any_of(offers, IsHelperForNow);
    EnableOfflineObjects(isOffline);
    GeneralHelpers::Enable(m_offlineHelpers.Get(), hasHelpers);
    if (m_offlineText)
        m_offlineText->SetText(hasHelpers ? "<SHOP_TODAY_OFFLINE_TEXT>" : "<SHOP_TODAY_OFFLINE_ALONE>");
    // An offline shop has its own objects to explain itself, so the notice about missing deals is
    // kept for a shop that is online.
    GeneralHelpers::Enable(m_noDeals.Get(), !hasDeals && !isOffline);
    const bool hasCoins = HasType(offers, ShopOfferType::Coins); // diamonds only help to get them
    for (const ShopOfferPanelGroup* const group : {&m_dailyDealsGroup, &m_gachaDealsGroup, &m_freeGiftGroup})
        Show(*group, true);
    for (const ShopOfferPanelGroup* const group : {&m_coinsGroup, &m_diamondsGroup, &m_exchangeGroup})
        Show(*group, hasCoins);
}

// A section needs both the permission and at least one real card. Entries without a core don't
// count, so a section never opens empty.
void ShopScreen::Show(const ShopOfferPanelGroup& group, bool mayBeShown) {
    const bool hasCards =
        std::ranges::any_of(m_cards, [&](const Card& card) { return card.core && card.placement.group == &group; });
    GeneralHelpers::EnableObject(group.m_section.Get(), mayBeShown && hasCards);
}

engine::Routine ShopScreen::LayOut() {
    m_isLayingOut = true;
    // The flag holds until the end of the frame in which the cards were made.
    co_yield engine::EndOfFrame();
    m_isLayingOut = false;
}

// Searches the scene below the section, not m_cards. A group without a section gives an empty
// list.
std::vector<ShopOfferPanel*> ShopScreen::GetCards(const ShopOfferPanelGroup& group) {
    return group.m_section ? group.m_section->GetObject().GetComponentsInChildren<ShopOfferPanel>()
                           : std::vector<ShopOfferPanel*>();
}

ShopOfferPanelCore* ShopScreen::GetShopOfferPanel(std::string_view offerID) const {
    for (const Card& card : m_cards)
        if (card.core && card.core->GetOffer() && card.core->GetOffer()->OfferID == offerID)
            return card.core.Get();
    return nullptr;
}

// The card must already hold an offer, because its section is worked out from that offer again.
void ShopScreen::ScrollShopOffer(const ShopOfferPanelCore& card) {
    const PanelPlacement placement = PanelType(*card.GetOffer());
    if (placement.group)
        ScrollTo(placement.group->m_tab.Get(), card.GetRect());
}

void ShopScreen::ScrollToSection(ShopOfferType type) {
    if (m_lastShopOfferSerial < 0) {
        m_awaitedSection = type; // the page opens for the first time
        return;
    }
    // Types that aren't named below, diamonds among them, leave this null and the page stays where
    // it is.
    const ShopOfferPanelGroup* group = nullptr;
    if (type == ShopOfferType::DailyDeal)
        group = &m_dailyDealsGroup;
    else if (type == ShopOfferType::DailyGift)
        group = &m_freeGiftGroup;
    else if (type == ShopOfferType::Coins)
        group = m_coinsGroup.m_section && m_coinsGroup.m_section->GetObject().IsActiveSelf() ? &m_coinsGroup : &m_exchangeGroup;
    if (group && group->m_section)
        ScrollTo(group->m_tab.Get(), *group->m_section);
}

void ShopScreen::ScrollTo(engine::Toggle* tab, const engine::RectTransform& target) {
    // The tab has to be switched before the layout is updated, and the layout before the centring:
    // otherwise the view would be moved by positions from before the switch.
    if (tab)
        tab->SetOn(true);
    engine::UpdateLayout();
    auto* const view = target.GetComponentInParent<engine::ScrollView>();
    if (!view)
        return;
    view->CentreOn(target);
}

} // namespace game
