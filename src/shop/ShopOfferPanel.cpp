/*
 * Shows one offer, or one item of it, on a card in the shop. GetOfferState boils the offer down to
 * a plain value that holds everything visible, and SetOffer passes it to Show only when it differs
 * from the value on display, so refreshing the list doesn't rebuild unchanged cards. After that,
 * EachFrame keeps the countdown running and watches whether a new offer has been seen. Clicks are
 * answered from the stored state, and a purchase is handed on to the card's ShopOfferPanelCore.
 */
#include "shop/ShopOfferPanel.h"

#include "engine/core/Clock.h"
#include "engine/display/Screen.h"
#include "fashion/CatalogueHandler.h"
#include "fashion/TierSettings.h"
#include "framework/GeneralHelpers.h"
#include "match3/play/OffBoardBoosterManager.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "shop/IAPCatalogue.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferPanelCore.h"
#include "shop/ShopOfferUtils.h"
#include "shop/WheelServices.h"
#include "ui/GachaAssetsManager.h"
#include "ui/I2Tags.h"
#include "ui/SimplePopupCreator.h"

#include <algorithm>
#include <fmt/format.h>

namespace game {

namespace {

using OfferState = ShopOfferPanel::OfferState;

// An empty term stays empty rather than becoming "<>".
std::string AsTag(const std::string& term) {
    return term.empty() ? "" : "<" + term + ">";
}

CurrencyDisplay::Values MakeContent(CurrencyType currency, int32_t now, int32_t before) {
    const std::string old = std::to_string(before);
    // The old amount goes along only if there is one and it differs: 120 after 100 carries "100",
    // while 100 after 100, or anything after 0, carries none.
    return {currency, std::to_string(now), currency, before != 0 && before != now ? std::optional(old) : std::nullopt};
}

// Writes one line per item, such as "3 × <title>" for a booster. What isn't a known booster is
// written as currency, with the diamond image for "diamonds" and the coin image otherwise.
void ListContents(OfferState& state, const IAPCatalogue::IAP& bundle) {
    for (const IAPCatalogue::Item& item : bundle.Items) {
        const OffBoardBoosterInfo::BoosterInfo* const booster = OffBoardBoosterInfo::Instance().GetInfo(item.ID);
        const std::string amount = std::to_string(item.Quantity);
        if (!state.contents.empty())
            state.contents += '\n';
        if (booster)
            state.contents += fmt::format("{} × <{}>", amount, booster->m_title);
        else
            state.contents += (item.ID == "diamonds" ? "<DIAMOND_IMAGE>" : "<COIN_IMAGE>") + amount;
    }
}

// What a pack brings, against the pack that it is better than.
void ShowPack(OfferState& state, const ShopOfferInstance& offer) {
    const IAPCatalogue& catalogue = IAPCatalogue::Instance();
    const IAPCatalogue::IAP* const product = catalogue.Get(offer.InstanceCost.IAP);
    // With the same product in both prices there is nothing to compare with, so the other pack
    // stays null and counts as size 0.
    const IAPCatalogue::IAP* const other =
        offer.BaseCost.IAP == offer.InstanceCost.IAP ? nullptr : catalogue.Get(offer.BaseCost.IAP);
    if (!product)
        return;
    const bool isDiamonds = product->IsAutoDiamondPack() > 0;
    // One size function serves both packs, so diamonds are compared with diamonds and coins with
    // coins.
    const auto getSize = isDiamonds ? &IAPCatalogue::IAP::IsAutoDiamondPack : &IAPCatalogue::IAP::IsAutoCoinPack;
    const int32_t size = (product->*getSize)();
    const int32_t otherSize = other ? (other->*getSize)() : 0;
    // A pack with neither a diamond nor a coin size is a bundle, whose contents are listed instead
    // of one big amount.
    if (size == 0)
        return ListContents(state, *product);
    // A pack of 1200 against one of 1000 shows 1000 as the old amount; against one of 1500 it
    // shows none, as the comparison would speak against it.
    state.currencyContent =
        MakeContent(isDiamonds ? CurrencyType::Diamonds : CurrencyType::Coins, size, otherSize < size ? otherSize : 0);
    state.extraFree = ShopOfferUtils::ExtraFree(otherSize, size);
}

void ShowCurrency(OfferState& state, const ShopOfferInstance& offer, const ShopOfferItem& item) {
    const CurrencyType currency = item.ID == "diamonds" ? CurrencyType::Diamonds : CurrencyType::Coins;
    // The quantity without the extra percentage serves as the old amount, so it appears only when
    // the extra changes the number.
    state.currencyContent =
        MakeContent(currency, ShopOfferUtils::AdjustedQuantity(item.Quantity, offer.ExtraFree), item.Quantity);
    state.extraFree = offer.ExtraFree;
}

// Fills in what depends on the kind of item, over the defaults from the offer. An ID that the
// look-up doesn't find leaves those defaults standing.
void ShowItem(OfferState& state, const ShopOfferInstance& offer, const ShopOfferItem& item) {
    const CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    if (item.Type == "Currency") {
        ShowCurrency(state, offer, item);
        if (offer.Items.size() > 1) // the offer's picture shows all its things
            state.image = CurrencyDisplay::CurrencyImage(item.ID == "diamonds" ? CurrencyType::Diamonds : CurrencyType::Coins);
    } else if (const auto* const booster = OffBoardBoosterInfo::Instance().GetInfo(item.ID); booster && item.Type == "Booster") {
        state.name = AsTag(booster->m_title);
        state.description = AsTag(booster->m_description);
        if (!OffBoardBoosterManager::IsUnlocked(*booster)) {
            // A level above 0 marks the card as locked: Show then writes the level in place of the
            // timer, and OnClickPurchase does nothing.
            state.unlockLevel = booster->m_unlockLevel;
            state.hasPrice = state.hasTimer = false;
        }
        state.image = booster->m_sprite;
        state.itemQuantity = ShopOfferUtils::AdjustedQuantity(item.Quantity, offer.ExtraFree);
        state.extraFree = offer.ExtraFree;
    } else if (const auto* const piece = catalogue.m_catalogueData.Find(item.ID); piece && item.Type == "CatalogueItem") {
        const PlayerProfile* const profile = PlayerManager::CurrentProfile();
        state.name = piece->NameTag();
        state.item = piece;
        state.image = catalogue.GetSpriteForItem(piece);
        // Can only take availability away, so a sold-out offer stays sold out. Without a profile
        // nobody can tell what is owned, and the item counts as unavailable.
        state.isAvailable = state.isAvailable && profile && !profile->CheckIfOwnItem(item.ID);
    }
}

void ShowDailyGift(OfferState& state, const ShopOfferInstance& offer) {
    // Replaces what the purchase limit said: for a gift only the cooldown decides.
    state.isAvailable = state.hasPrice = !offer.InCooldown;
    state.hasTimer = offer.InCooldown && !offer.DisableTimer;
    if (offer.VideoAd && !offer.InCooldown)
        state.price = {CurrencyType::Real, offer.PurchaseType() == ShopPurchaseType::GachaSpinner ? "<SPIN>" : "<FREE>", {}, {}};
}

// The rest is for the popup of the box.
std::string GetPromise(const ShopOfferInstance& offer) {
    const auto coins = std::ranges::find(offer.GachaSummary, "Coins", &rest::GachaSummaryItem::Type);
    // Coins are promised only when the box is certain to hold at least one. A range of 50 to 200
    // reads "50–200", and one of 50 to 50 just "50".
    if (coins == offer.GachaSummary.end() || coins->Gmin.value_or(0) < 1)
        return "";
    const std::string least = std::to_string(*coins->Gmin);
    const std::string most = std::to_string(coins->Gmax.value_or(0));
    return "<COIN_IMAGE>" + least + (most == least ? "" : "–" + most) + "\n<BOX_PROMISE>";
}

void ShowBox(OfferState& state, const ShopOfferInstance& offer) {
    const GachaAssetsManager* const boxes = GachaAssetsManager::Instance();
    if (!boxes || offer.PurchaseType() != ShopPurchaseType::Gacha)
        return;
    // Items[0] exists, because PurchaseType answers Gacha only for offers with a first item.
    const GachaAssetsManager::BoxType box = boxes->GetBoxType(offer.Items[0].ID);
    // Without a picture for the box, the offer's thumbnail stays.
    if (const engine::Asset<engine::Sprite> image = boxes->GetImage(box))
        state.image = image;
    state.headerColour = boxes->GetGachaColor(box);
    state.tagIcon = boxes->GetTagTypeIcon(boxes->GetGachaTagType(offer.Items[0].ID));
    state.tagColour = boxes->GetTagColour(offer.Items[0].ID);
    state.contents = GetPromise(offer);
}

// Unlike PurchaseType, this also recognises a wheel that is sold for real money.
bool IsWheel(const ShopOfferInstance& offer) {
    return !offer.Items.empty() && offer.Items[0].Type == "GachaSpinner";
}
// Builds a key that changes whenever the wheel would look different. Upgrades {0, 2, 1} on a wheel
// "w" give "w,1,2,2,1": index 1 with 2, then index 2 with 1. ShowWheel compares these keys.
std::string GetWheel(const ShopOfferInstance& offer) {
    std::string wheel = offer.Items[0].ID;
    for (size_t i = 0; i < offer.SpinnerUpgrades.size(); ++i)
        if (offer.SpinnerUpgrades[i] > 0)
            wheel += fmt::format(",{},{}", i, offer.SpinnerUpgrades[i]);
    return wheel;
}

// A percentage on a badge, which is hidden with it.
void ShowBadge(engine::Text* label, int percent, const std::string& text) {
    if (!label)
        return;
    // A percentage below 0 hides the badge just as 0 does.
    if (engine::SceneObject* const badge = label->GetObject().GetParent())
        badge->SetActive(percent > 0);
    I2Tags::Of(*label).SetVariable("PERCENT", percent);
    label->SetText(text);
}

} // namespace

// Fields that are missing from this list, such as m_offer and m_state, are filled while the card
// is in use.
void ShopOfferPanel::Describe(engine::Describer<ShopOfferPanel>& type) {
    type.Base<Component>()
        .Field<&ShopOfferPanel::m_itemIndex>("m_itemIndex")
        .Field<&ShopOfferPanel::m_image>("m_image")
        .Field<&ShopOfferPanel::m_headerBackground>("m_headerBackground")
        .Field<&ShopOfferPanel::m_boxTagIcon>("m_boxTagIcon")
        .Field<&ShopOfferPanel::m_boxTag>("m_boxTag")
        .Field<&ShopOfferPanel::m_tierFrame>("m_tierFrame")
        .Field<&ShopOfferPanel::m_spinnerHolder>("m_spinnerHolder")
        .Field<&ShopOfferPanel::m_text>("m_text")
        .Field<&ShopOfferPanel::m_extraText>("m_extraText")
        .Field<&ShopOfferPanel::m_itemQuantity>("m_itemQuantity")
        .Field<&ShopOfferPanel::m_contents>("m_contents")
        .Field<&ShopOfferPanel::m_price>("m_price")
        .Field<&ShopOfferPanel::m_currencyContent>("m_currencyContent")
        .Field<&ShopOfferPanel::m_catalogueItemInfo>("m_catalogueItemInfo")
        .Field<&ShopOfferPanel::m_reductionText>("m_reductionText")
        .Field<&ShopOfferPanel::m_extraFreeText>("m_extraFreeText")
        .Field<&ShopOfferPanel::m_popularImage>("m_popularImage")
        .Field<&ShopOfferPanel::m_bestValueImage>("m_bestValueImage")
        .Field<&ShopOfferPanel::m_ownedImage>("m_ownedImage")
        .Field<&ShopOfferPanel::m_notPurchasable>("m_notPurchasable")
        .Field<&ShopOfferPanel::m_exclamation>("m_exclamation")
        .Field<&ShopOfferPanel::m_bought>("m_bought")
        .Action("OnClickPurchase", &ShopOfferPanel::OnClickPurchase);
}

// Works in layers, each overwriting the one before: defaults from the offer, then what its
// purchase type needs, and finally the look of something sold out or owned. It touches no widget,
// which allows SetOffer to compare states first.
OfferState ShopOfferPanel::GetOfferState(const ShopOfferInstance& offer, const Marks& marks, int itemIndex) {
    const ShopOfferUtils::Price price = ShopOfferUtils::CalculateCost(offer);
    OfferState state;
    state.image = CatalogueHandler::Instance()->GetCatalogueManager().m_thumbnailManager.GetThumbnail(offer.ClientInfo.Icon);
    state.name = AsTag(offer.ClientInfo.Name);
    state.price = price.values;
    state.discount = price.discount;
    state.marks = marks;
    state.isAvailable = !offer.PurchaseLimitReached();
    // What costs real money doesn't leave with the day: a clock would only press.
    state.hasTimer = offer.ClientInfo.OfferType == ShopOfferType::DailyDeal && offer.PurchaseType() != ShopPurchaseType::IAP;
    switch (offer.PurchaseType()) {
    case ShopPurchaseType::IAP:
        if (IsWheel(offer))
            state.contents = "<WHEEL_PROMISE>";
        else
            ShowPack(state, offer);
        break;
    case ShopPurchaseType::Inventory:
        // A valid index picks that item. Otherwise a single item stands for the whole offer, while
        // an offer of several keeps its own name and picture.
        if (itemIndex >= 0 && itemIndex < int(offer.Items.size()))
            ShowItem(state, offer, offer.Items[size_t(itemIndex)]);
        else if (offer.Items.size() == 1)
            ShowItem(state, offer, offer.Items[0]);
        break;
    default:
        if (offer.IsDailyGift())
            ShowDailyGift(state, offer);
        // A gift that has been taken no longer advertises its box.
        if (!offer.IsDailyGift() || offer.PurchaseCount == 0)
            ShowBox(state, offer);
        break;
    }
    // Stands outside the switch because a wheel can be priced as IAP or as GachaSpinner.
    if (IsWheel(offer))
        state.wheel = GetWheel(offer);
    // Has to come last, as ShowItem may only just have found that the item is owned. Daily gifts
    // are left out because they come back and need their timer.
    if (!state.isAvailable && !offer.IsDailyGift()) {
        state.price = {CurrencyType::Real, state.item ? "<SHOP_OWNED>" : "<COMPLETED>", {}, {}};
        state.discount = 0;
        state.hasTimer = false;
    }
    return state;
}

void ShopOfferPanel::SetOffer(std::shared_ptr<ShopOfferInstance> offer, const Marks& marks) {
    m_visibleTime = 0;
    // Must run before m_offer is replaced, since it compares the new offer with the old one.
    CelebratePurchase(*offer);
    m_offer = std::move(offer);
    OfferState state = GetOfferState(*m_offer, marks, m_itemIndex);
    // The first call always shows, even if the state happens to equal a default one. Later calls
    // stop here when nothing visible changed, though m_offer already points to the new instance.
    if (std::exchange(m_hasState, true) && state == m_state)
        return;
    m_state = std::move(state);
    Show(m_state);
}

void ShopOfferPanel::CelebratePurchase(const ShopOfferInstance& offer) {
    const bool isSameOffer = m_offer && m_offer->OfferInstanceID == offer.OfferInstanceID;
    // The exchange comes first in the condition so that the new count is stored in every case.
    // Going from 1 to 2 on the same offer celebrates; a different offer with a higher count
    // doesn't, nor does the first offer a card gets.
    if (std::exchange(m_purchaseCount, offer.PurchaseCount) >= offer.PurchaseCount || !isSameOffer || !m_bought)
        return;
    // Switching it off first makes it start afresh if it is still on from the purchase before.
    m_bought->SetActive(false);
    m_bought->SetActive(true);
}

// Puts a state on the widgets. A card may lack any of those that are checked here, and that part
// is then skipped.
void ShopOfferPanel::Show(const OfferState& state) {
    ShowPicture(state);
    ShowWheel(state.wheel);
    GeneralHelpers::SetAndEnableText(m_text.Get(), state.name);
    GeneralHelpers::SetAndEnableText(m_itemQuantity.Get(), state.itemQuantity > 0 ? fmt::format("x{}", state.itemQuantity) : "");
    GeneralHelpers::SetAndEnableText(m_contents.Get(), state.contents);
    if (m_itemQuantity)
        GeneralHelpers::Enable(m_itemQuantity->GetObject().GetParent(), state.itemQuantity > 0);
    if (m_price) {
        m_price->Config(state.price);
        m_price->GetObject().SetActive(state.hasPrice);
        if (engine::Button* const button = GetOfferBuyButton())
            button->SetInteractable(state.isAvailable);
    }
    if (m_currencyContent) {
        GeneralHelpers::EnableObject(m_currencyContent.Get(), state.currencyContent.has_value());
        if (state.currencyContent)
            m_currencyContent->Config(*state.currencyContent);
    }
    if (m_catalogueItemInfo) {
        m_catalogueItemInfo->GetObject().SetActive(state.item || !state.description.empty());
        if (state.item)
            m_catalogueItemInfo->Setup(*state.item);
        else
            m_catalogueItemInfo->Setup(state.name, state.description);
    }
    ShowMarks(state);
    // ShowTimer's values are never below 0, so -1 makes it write its text anew.
    m_shownTime = -1;
    GeneralHelpers::EnableObject(m_extraText.Get(), state.hasTimer || state.unlockLevel > 0);
    if (m_extraText && state.unlockLevel > 0) {
        // The text gets the level before the unlocking one: a booster that unlocks at 10 passes 9.
        I2Tags::Of(*m_extraText).SetVariable("LEVEL", state.unlockLevel - 1);
        m_extraText->SetText("<LOCKED_DIARY>");
    }
    // Has to be the last step: when the gift is ready, ShowTimer calls SetOffer, which replaces
    // the very m_state that "state" refers to.
    ShowTimer();
}

void ShopOfferPanel::ShowPicture(const OfferState& state) {
    if (m_image)
        m_image->SetSprite(state.image);
    if (m_headerBackground && state.headerColour)
        m_headerBackground->SetColour(*state.headerColour);
    GeneralHelpers::Enable(m_boxTag.Get(), bool(state.tagIcon));
    if (m_boxTagIcon) {
        m_boxTagIcon->SetSprite(state.tagIcon);
        m_boxTagIcon->SetColour(state.tagColour);
    }
    if (m_tierFrame && state.item)
        m_tierFrame->SetSprite(TierSettings::Get(state.item->m_tier).Frame);
}

void ShopOfferPanel::ShowWheel(const std::string& wheel) {
    // The same key keeps the wheel that is there. The first key on record is empty, so a card
    // without a wheel returns here too and its image is left alone.
    if (!m_spinnerHolder || std::exchange(m_shownWheel, wheel) == wheel)
        return;
    if (m_spinner)
        engine::Destroy(m_spinner.Get());
    m_spinner = wheel.empty() ? nullptr : WheelServices::Get().Show(*m_offer, *m_spinnerHolder);
    // The picture gives way only to a wheel that was really made.
    GeneralHelpers::EnableObject(m_image.Get(), !m_spinner);
}

void ShopOfferPanel::ShowMarks(const OfferState& state) {
    ShowBadge(m_reductionText.Get(), state.discount, "<SHOP_DISCOUNT>");
    ShowBadge(m_extraFreeText.Get(), state.extraFree, fmt::format("+{}%", state.extraFree));
    GeneralHelpers::Enable(m_popularImage.Get(), state.marks.mostPopular);
    GeneralHelpers::Enable(m_bestValueImage.Get(), state.marks.bestValue);
    GeneralHelpers::Enable(m_exclamation.Get(), state.marks.isNew);
    GeneralHelpers::Enable(m_ownedImage.Get(), !state.isAvailable);
    // The extra mark is for boxes, wheels and real-money offers; what is sold from the inventory
    // gets only the owned one.
    const bool isForSale = m_offer->PurchaseType() == ShopPurchaseType::Inventory;
    GeneralHelpers::Enable(m_notPurchasable.Get(), !state.isAvailable && !isForSale);
}

void ShopOfferPanel::EachFrame() {
    // A panel that shows a single item of an offer leaves the clock and the seen mark to the panel
    // for the whole offer.
    if (!m_offer || m_itemIndex >= 0)
        return;
    if (m_state.hasTimer)
        ShowTimer();
    if (m_state.marks.isNew)
        WatchWhetherSeen();
}

// "1:30"; the colon comes and goes with the seconds.
void ShopOfferPanel::ShowTimer() {
    ShopManager* const shop = ShopManager::Instance();
    if (!m_state.hasTimer || !m_extraText || !shop)
        return;
    const bool isGift = m_offer->IsDailyGift();
    const int minutes = isGift ? shop->DailyGiftTimer() : shop->DailyDealTimer();
    if (minutes < 0) { // the gift is there
        // Clearing the cooldown first gives the new state no timer, so the nested SetOffer doesn't
        // end up here again. The flag belongs to the shared offer, so others who hold it see the
        // change as well.
        m_offer->InCooldown = false;
        return SetOffer(m_offer, {});
    }
    const double now = engine::Clock::GetRealTime();
    const bool showsColon = now - std::floor(now) >= 0.5;
    // Packs minutes and colon into one number, so the text is written only when one of them
    // changes: 90 minutes give 181 with the colon and 180 without.
    if (std::exchange(m_shownTime, 2 * minutes + showsColon) == 2 * minutes + showsColon)
        return;
    constexpr int kHour = 60;
    // 65 minutes become "1:05". The hidden colon is still written, only fully transparent, so the
    // digits don't jump.
    I2Tags::Of(*m_extraText)
        .SetVariable("TIMER",
                     fmt::format("{}{}{:02}", minutes / kHour, showsColon ? ":" : "<alpha=#00>:<alpha=#ff>", minutes % kHour));
    m_extraText->SetText(isGift ? "<OFFER_AGAIN>" : "<OFFER_TIMER>");
}

// A card counts as seen once it was whole on the screen for a second.
void ShopOfferPanel::WatchWhetherSeen() {
    // Leaving the screen, even by one corner, starts the count again from 0.
    m_visibleTime = IsOnScreen() ? m_visibleTime + engine::Clock::GetDeltaTime() : 0;
    if (m_visibleTime <= 1)
        return;
    ShopManager::Instance()->MarkOfferSeen(*m_offer);
    // Changing the stored state stops the watching and keeps m_state equal to what the card
    // displays, which SetOffer relies on when it compares.
    m_state.marks.isNew = false;
    GeneralHelpers::Enable(m_exclamation.Get(), false);
}

bool ShopOfferPanel::IsOnScreen() const {
    const engine::Vector2 size = engine::Screen::GetSize();
    const engine::Rect screen{0, 0, size.x, size.y};
    return std::ranges::all_of(GetRect().GetWorldCorners(), [&](const engine::Vector3& corner) {
        return screen.Contains({corner.x, corner.y});
    });
}

// The order of the checks counts: a locked booster can still be marked available, so the lock is
// tested first. What remains after the gift is either owned or sold out, and a notice says which.
void ShopOfferPanel::OnClickPurchase() {
    AudioHandler::Play("ui_BRX_button_generic");
    if (m_state.unlockLevel > 0)
        return; // the card says from when on
    if (m_state.isAvailable)
        return OpenPurchaseDialog();
    if (m_offer->IsDailyGift())
        return; // the card says when it comes again
    const bool isToWear = m_state.item;
    SimplePopupCreator notice;
    notice.SetupPopupForType(isToWear ? "<SHOP_ALREADY_OWNED>" : "<COMPLETED>",
                             isToWear ? "<SHOP_ALREADY_OWNED_TEXT>" : "<SHOP_SOLD_OUT_TEXT>", {},
                             SimplePopupCreator::PopupType::JustText);
    // Only something to wear can be found in the wardrobe, so only its notice offers the way
    // there.
    if (isToWear)
        notice.AddButtons({{"<MENU_WARDROBE>", true, engine::Bind<&ShopOfferPanel::OpenWardrobe>(this)}});
    notice.CreatePopup();
}

void ShopOfferPanel::OpenWardrobe(Popup&) {
    if (MenuController* const menu = MenuController::Instance())
        menu->LerpToScreen(MenuScreenType::Wardrobe);
}

void ShopOfferPanel::OpenPurchaseDialog() {
    // The purchase belongs to the whole offer, so the surrounding card starts it, even if a single
    // item was clicked. Without such a card nothing happens.
    if (auto* const card = GetComponentInParent<ShopOfferPanelCore>())
        card->OnClickPurchase();
}

} // namespace game
