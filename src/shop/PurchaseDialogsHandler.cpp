/*
 * Builds the popups that ask a player to pay, and runs the routines that follow when coins or
 * diamonds fall short. CreateSpendPopup turns a Purchaseable into a Contents record through the
 * GetContents overloads and the Describe helpers, then gives that record, the variables and the
 * buttons to a SimplePopupCreator. The shortage buttons start a NoIAPPopup routine on this
 * component, which searches for a pack and then either sells it or reports that nothing is sold.
 * m_variables is shared by both kinds of popup and keeps its entries, so each value has to be set
 * before SetVariables hands them over. Answers travel back through the caller's delegates.
 */
#include "shop/PurchaseDialogsHandler.h"

#include "fashion/CatalogueHandler.h"
#include "fashion/CatalogueItemInfoDisplay.h"
#include "framework/ParseEnum.h"
#include "match3/play/LifeManager.h"
#include "match3/play/OffBoardBoosterInfo.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "shop/ShopManager.h"
#include "shop/ShopOfferUtils.h"
#include "ui/CurrencyDisplay.h"

#include <fmt/format.h>

namespace game {

using engine::Bind;
using PopupType = SimplePopupCreator::PopupType;
using TimerType = TextWithTimer::TimerType;

namespace {

std::string AsTag(const std::string& term) {
    return "<" + term + ">";
}

// The break goes in front of a line only if there is text already: "A" and then "B" gives "A\nB",
// while an empty text gets no blank first line.
void AppendLine(std::string& text, const std::string& line) {
    text += (text.empty() ? "" : "\n") + line;
}

engine::Asset<engine::Sprite> GetThumbnail(const std::string& name) {
    return CatalogueHandler::Instance()->GetCatalogueManager().m_thumbnailManager.GetThumbnail(name);
}

} // namespace

void PurchaseDialogsHandler::Describe(engine::Describer<PurchaseDialogsHandler>& type) {
    type.Base<Component>()
        .Field<&PurchaseDialogsHandler::m_coinImage>("m_coinImage")
        .Field<&PurchaseDialogsHandler::m_ticketImage>("m_ticketImage");
}

// Works without a buy or watchAd delegate, in which case that button is left out. The result can
// be null when the creator makes no popup, so callers have to check it.
SimplePopup* PurchaseDialogsHandler::CreateSpendPopup(const Purchaseable& item, const Answers& answers) {
    Contents contents = GetContents(item);
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // Without a profile the balance counts as 0 and the whole diamond price is missing. A price of
    // 30 with 20 owned gives 10; with 50 owned it gives -20, and zero or less means the diamonds
    // suffice. Coins are not compared here: PurchaseFlow does that once the buy button is pressed.
    const int missingDiamonds = item.DiamondCost - (profile ? profile->GetHardCurrency() : 0);
    if (missingDiamonds > 0) // the purchase would just end
        AppendLine(contents.text, "<NOT_ENOUGH_DIAMONDS>");
    SimplePopupCreator creator;
    creator.SetupPopupForType(contents.title, contents.text, contents.image, contents.type);
    creator.HasImageAmount = contents.amount;
    creator.SetTimerType(contents.timer);
    creator.SetDiscount(contents.discount);
    creator.SetPlayerClosedCallback(answers.closedByPlayer);
    // The larger cost is the one shown, so for an item with a single currency the 0 of the other
    // drops out: 0 coins and 30 diamonds give 30. Both variables have to be set before
    // SetVariables below, or the popup would get the values of the previous one.
    SetVariable("SPEND_AMOUNT", int64_t(std::max(item.CoinCost, item.DiamondCost)));
    SetVariable("AMOUNT", int64_t(missingDiamonds));
    creator.SetVariables(m_variables);
    std::vector<ButtonParameter> buttons;
    // The price button and the diamond offer exclude each other, so "buy" can't be pressed while
    // diamonds are missing. The old price goes along only with a discount, since DescribeOffer
    // fills it in for offers without one too.
    if (answers.buy && missingDiamonds > 0)
        buttons.push_back(OfferDiamonds(missingDiamonds, answers));
    else if (answers.buy)
        buttons.push_back({GetPrice(item, contents.type), false, answers.buy, contents.discount ? contents.oldPrice : "", true});
    if (answers.watchAd)
        buttons.push_back({"<WATCH_AD_BUTTON>", false, answers.watchAd});
    creator.AddButtons(std::move(buttons));
    SimplePopup* const popup = creator.CreatePopup();
    // The display is switched on or off to match this item, and Setup dereferences the catalogue
    // item, so it runs only when there is one.
    if (auto* const info = popup ? popup->GetComponentInChildren<CatalogueItemInfoDisplay>(true) : nullptr) {
        info->GetObject().SetActive(contents.catalogueItem);
        if (contents.catalogueItem)
            info->Setup(*contents.catalogueItem);
    }
    return popup;
}

// Instead of a price that nobody can pay.
ButtonParameter PurchaseDialogsHandler::OfferDiamonds(int missing, const Answers& answers) {
    // Looks for a pack before promising one. If there is none the button merely says OK and does
    // what closing the popup does, which ends the purchase.
    if (!ShopManager::Instance()->BestHardCurrencyOffer(missing).offer)
        return {"<OK_BUTTON>", false, answers.closedByPlayer};
    // The shortage is stored in the delegate as it stands now. The player's "closed" answer
    // travels along as callOff, so that the routine can end the purchase before the shop takes
    // over.
    return {"<GET_DIAMONDS>", false,
            Bind<&PurchaseDialogsHandler::GetDiamonds>(this, MissingDiamonds{missing, answers.closedByPlayer})};
}

// Both currencies are written out: 5 diamonds and 100 coins give "<DIAMOND_IMAGE>5
// <COIN_IMAGE>100". With diamonds alone the button gets a term. With coins alone a ShopOffer popup
// gets the bare number, such as "100", and other types get a term; an item that costs nothing
// takes this last path as well.
std::string PurchaseDialogsHandler::GetPrice(const Purchaseable& item, PopupType type) const {
    if (item.DiamondCost >= 1 && item.CoinCost >= 1)
        return fmt::format("<DIAMOND_IMAGE>{} <COIN_IMAGE>{}", item.DiamondCost, item.CoinCost);
    if (item.DiamondCost >= 1)
        return "<SPEND_DIAMONDS_BUTTON>";
    return type == PopupType::ShopOffer ? std::to_string(item.CoinCost) : "<SPEND_COINS_BUTTON>";
}

// An Id that names an ActionPurchaseType is settled first, and the literal Ids are compared only
// after that. An Id that matches nothing gives default contents: no title, no text, no image and
// the type Original.
PurchaseDialogsHandler::Contents PurchaseDialogsHandler::GetContents(const Purchaseable& item) const {
    if (const auto action = FindEnum<ActionPurchaseType>(item.Id))
        return GetContents(*action);
    Contents contents;
    if (item.Id == "TournamentSkipCooldown")
        return {.title = "<TOURNAMENT_COOLDOWN_TITLE>",
                .text = "<TOURNAMENT_COOLDOWN_MESSAGE>",
                .type = PopupType::JustText,
                .timer = TimerType::TournamentCooldown};
    if (item.Id == "DiaryReward")
        DescribeDiaryReward(contents, item);
    else if (item.Id == "PurchaseGacha")
        contents = {.title = "Buy Gacha", .text = item.ShopOfferInstanceID};
    else if (item.Id == "PurchaseCoins" || item.Id == "ShopItemsOffer")
        DescribeOffer(contents, item);
    return contents;
}

// The three cases about lives need a LifeManager and give empty contents without one. The popup is
// still built from them, only with nothing to say.
PurchaseDialogsHandler::Contents PurchaseDialogsHandler::GetContents(ActionPurchaseType action) const {
    const LifeManager* const lives = LifeManager::Instance();
    const Match3Settings& settings = Match3Settings::Instance();
    switch (action) {
    case ActionPurchaseType::RefillLife:
        if (!lives)
            return {};
        // A refill by advert and a paid one share title and picture but differ in two places: the
        // advert grants EnergyAdAmount and shows no timer, while the paid one grants
        // EnergyPurchaseAmount and counts down to the next life.
        return {.title = std::string(lives->LowOnLifeTerm()),
                .text = std::string(lives->TimeToNextLifeTerm()),
                .image = lives->GetHeartSprite(),
                .type = PopupType::AmountUnderImage,
                .amount = lives->IsAdRefill() ? settings.EnergyAdAmount : settings.EnergyPurchaseAmount,
                .timer = lives->IsAdRefill() ? TimerType::None : TimerType::Life};
    case ActionPurchaseType::RapidRecharge:
        if (!lives)
            return {};
        return {.title = std::string(lives->RapidChargeTitle()),
                .text = std::string(lives->RapidChargeText()),
                .image = lives->GetRapidRechargeSprite()};
    case ActionPurchaseType::InfiniteLives:
        if (!lives)
            return {};
        return {.title = std::string(lives->InfiniteLivesTitle()),
                .text = std::string(lives->InfiniteLivesText()),
                .image = lives->GetInfiniteLivesSprite()};
    case ActionPurchaseType::PurchaseTournamentTickets:
        return {.title = "<PURCHASE_TICKETS_TITLE>",
                .text = "<PURCHASE_TICKETS_TEXT>",
                .image = m_ticketImage,
                .amount = settings.TournamentTicketsSettings.MaxTickets};
    case ActionPurchaseType::SkipChestTime:
        return {.title = "<PAY_TO_SKIP_TIMER_TITLE>", .text = "<PAY_TO_SKIP_TIMER_TEXT>"};
    case ActionPurchaseType::AddMoreMoves:
        return {.title = "<OUT_OF_MOVES_TITLE>", .text = "<OUT_OF_MOVES_TEXT>", .type = PopupType::OutOfMoves};
    case ActionPurchaseType::ReshuffleDressRecommendationItem:
        return {.title = "<RESHUFFLE_ITEM_TITLE>", .text = "<RESHUFFLE_ITEM_TEXT>", .type = PopupType::JustText};
    default:
        break;
    }
    // Actions that the switch doesn't handle are looked up as off-board boosters. The words and
    // the picture come from the booster's info, but the amount comes from the match-3 settings and
    // stays 0 if these have no entry for its type.
    const OffBoardBoosterInfo::BoosterInfo* const booster = OffBoardBoosterInfo::Instance().GetInfo(action);
    if (!booster)
        return {};
    const OffBoardBoosterPurchase* const purchase = settings.GetOffBoardBoosterPurchase(int(booster->m_boosterType));
    return {.title = AsTag(booster->m_title),
            .text = AsTag(booster->m_description),
            .image = booster->m_sprite,
            .type = PopupType::AmountUnderImage,
            .amount = purchase ? purchase->m_boosterCount : 0};
}

// The ShopOfferInstanceID serves as a catalogue key here, not as the id of an offer. If the
// catalogue doesn't know it, the id itself becomes the text and the type stays Original.
void PurchaseDialogsHandler::DescribeDiaryReward(Contents& contents, const Purchaseable& item) const {
    const CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    contents.title = "<REWARD>";
    contents.catalogueItem = catalogue.m_catalogueData.Find(item.ShopOfferInstanceID);
    if (contents.catalogueItem) {
        contents.image = catalogue.GetSpriteForItem(contents.catalogueItem);
        contents.type = PopupType::ShopOffer;
    } else {
        contents.text = item.ShopOfferInstanceID;
    }
}

// Works in two stages. First come contents that need nothing but the item: 500 coins read
// "<COIN_IMAGE>500" under "Buy Coins". If the ShopManager finds the offer, its own name, type,
// discount and items then replace them; otherwise the first stage is what the player sees.
void PurchaseDialogsHandler::DescribeOffer(Contents& contents, const Purchaseable& item) const {
    const bool isCoins = item.Id == "PurchaseCoins";
    contents.title = isCoins ? "Buy Coins" : "Buy Daily Deal";
    contents.text = isCoins ? "<COIN_IMAGE>" + std::to_string(item.AmountGained) : item.ShopOfferInstanceID;
    contents.amount = item.AmountGained;
    contents.type = isCoins ? PopupType::AmountUnderImage : PopupType::Original;
    const std::shared_ptr<ShopOfferInstance> offer = ShopManager::Instance()->GetOffer(item.ShopOfferInstanceID);
    if (!offer)
        return;

    contents.title = AsTag(offer->ClientInfo.Name);
    // DescribeItems appends lines, so the text of the first stage has to go first or the item
    // names would follow the offer's id. For coins it stays empty, and picture and amount speak
    // for themselves.
    contents.text.clear();
    contents.type = PopupType::AmountUnderImage;
    contents.discount = std::max(offer->InstanceCost.Discount, 0); // a raised price is just a price
    if (!isCoins)
        DescribeItems(contents, item.ShopOfferItems);
    // The icon of the offer only fills a gap. It is needed for a lone currency, for example, for
    // which DescribeItems sets an amount but no picture.
    if (!contents.image)
        contents.image = GetThumbnail(offer->ClientInfo.Icon);
    // Set only if the offer consists of a single catalogue item. A bundle that merely contains one
    // keeps the offer's name and the amount layout.
    if (contents.catalogueItem) {
        contents.title = "<AMAZING_OFFER>";
        contents.type = PopupType::ShopOffer;
    }
    // The type must be final by now, as it decides whether the glyph is written: ShopOffer shows a
    // bare number, in step with GetPrice, which leaves out the coin picture for that type.
    const SingleTypeCost oldPrice = offer->GetBaseCost().GetCost().ToSingleType(false);
    contents.oldPrice =
        (contents.type == PopupType::ShopOffer ? "" : std::string(CurrencyDisplay::CurrencyGlyph(oldPrice.type))) + oldPrice.text;
}

// The first picture counts; several things are named below each other.
void PurchaseDialogsHandler::DescribeItems(Contents& contents, const std::vector<ShopOfferItem>& items) const {
    const CatalogueManager& catalogue = CatalogueHandler::Instance()->GetCatalogueManager();
    const bool isAlone = items.size() == 1;
    // Sets picture and amount together, so that the number belongs to the thing pictured. With 3
    // of a booster followed by a catalogue item, the booster is shown with 3 and the second call
    // changes nothing.
    const auto show = [&](const engine::Asset<engine::Sprite>& image, int amount) {
        if (contents.image)
            return;
        contents.image = image;
        contents.amount = amount;
    };
    // Type and ID have to agree: an ID that is known as a booster but has another Type falls
    // through to the catalogue check, and an item that fits no branch adds nothing.
    for (const ShopOfferItem& item : items) {
        // Alone, a currency needs only its amount, and DescribeOffer adds the picture. In a bundle
        // it becomes a line such as "<COIN_IMAGE>200"; every ID other than "diamonds" gets the
        // coin.
        if (item.Type == "Currency") {
            if (isAlone)
                contents.amount = item.Quantity;
            else
                AppendLine(contents.text,
                           (item.ID == "diamonds" ? "<DIAMOND_IMAGE>" : "<COIN_IMAGE>") + std::to_string(item.Quantity));
        } else if (const auto* const booster = OffBoardBoosterInfo::Instance().GetInfo(item.ID);
                   booster && item.Type == "Booster") {
            show(booster->m_sprite, item.Quantity);
            // A lone booster has room for its description, as its count already stands at the
            // picture. In a bundle each booster is shortened to count and title, such as "3 ×
            // <title>".
            AppendLine(contents.text,
                       isAlone ? AsTag(booster->m_description) : fmt::format("{} × <{}>", item.Quantity, booster->m_title));
        } else if (const auto* const piece = catalogue.m_catalogueData.Find(item.ID); piece && item.Type == "CatalogueItem") {
            show(catalogue.GetSpriteForItem(piece), 1);
            // This pointer is what makes DescribeOffer choose the ShopOffer layout and
            // CreateSpendPopup show the item's details, so a bundle must leave it unset.
            if (isAlone)
                contents.catalogueItem = piece;
            else
                AppendLine(contents.text, piece->NameTag());
        }
    }
}

SimplePopup* PurchaseDialogsHandler::NotEnoughSoftCurrencyPopup(int coinsNeeded, const engine::Delegate<>& tryAgain,
                                                                const engine::Delegate<Popup&>& closedByPlayer) {
    // The best pack may still be too small, or have no offer at all. If 300 coins are needed, a
    // pack of 500 gets the usual text; one of 200 gets the "no pack" text but is still shown with
    // its price. Without an offer the coin picture and the plain layout are used, and the button
    // stays, because GetCoins searches again.
    const CurrencyPack pack = ShopManager::Instance()->BestSoftCurrencyOffer(coinsNeeded);
    SimplePopupCreator creator;
    creator.SetupPopupForType("<NOT_ENOUGH_COINS_TITLE>",
                              pack.amount >= coinsNeeded ? "<NOT_ENOUGH_COINS_TEXT>" : "<NOT_ENOUGH_COINS_NO_PACK>",
                              pack.offer ? GetThumbnail(pack.offer->ClientInfo.Icon) : m_coinImage,
                              pack.offer ? PopupType::NotEnoughCurrency : PopupType::JustText);
    if (pack.offer)
        creator.SetPriceValue(ShopOfferUtils::CalculateCost(*pack.offer).values);
    SetVariable("SPEND_COINS_NEEDED", int64_t(coinsNeeded));
    SetVariable("COIN_AMOUNT", int64_t(pack.amount));
    creator.SetVariables(m_variables);
    creator.SetPlayerClosedCallback(closedByPlayer);
    creator.AddButtons(
        {{"<GET_NOW>", false, Bind<&PurchaseDialogsHandler::GetCoins>(this, MissingCoins{coinsNeeded, tryAgain}), "", true}});
    SimplePopup* const popup = creator.CreatePopup();
    if (popup)
        popup->SetAmountText("<COIN_IMAGE>", pack.amount);
    return popup;
}

// The cast relies on this button being added only to popups that a SimplePopupCreator made here.
// The shortage is moved into the routine, which has to own it after this call has returned.
void PurchaseDialogsHandler::GetCoins(Popup& popup, MissingCoins missing) {
    StartRoutine(NoIAPPopup(static_cast<SimplePopup*>(&popup), std::move(missing)));
}
void PurchaseDialogsHandler::GetDiamonds(Popup& popup, MissingDiamonds missing) {
    StartRoutine(NoIAPPopup(static_cast<SimplePopup*>(&popup), std::move(missing)));
}

engine::Routine PurchaseDialogsHandler::NoIAPPopup(engine::Ref<SimplePopup> popup, MissingCoins missing) {
    const CurrencyPack pack = ShopManager::Instance()->BestSoftCurrencyOffer(missing.coins);
    if (pack.offer)
        co_yield BuyIAP(popup, pack.offer, missing.tryAgain);
    else
        co_yield TellThatNothingIsSold(popup);
}

// The purchase ends here: nobody should pay a price that he hasn't seen.
engine::Routine PurchaseDialogsHandler::NoIAPPopup(engine::Ref<SimplePopup> popup, MissingDiamonds missing) {
    const CurrencyPack pack = ShopManager::Instance()->BestHardCurrencyOffer(missing.diamonds);
    if (!pack.offer) {
        co_yield TellThatNothingIsSold(popup);
        co_return;
    }
    // The purchase is called off before the shop starts, so no pending purchase is left to go on
    // when the diamonds arrive. callOff takes a reference, hence the check that the popup still
    // exists.
    if (popup)
        missing.callOff(*popup);
    ShopManager::Instance()->PurchaseOffer(pack.offer);
}

// Takes its arguments by value because it goes on after waiting: the shared pointer keeps the pack
// alive, and the popup is tested again each time since it may be gone by then.
engine::Routine PurchaseDialogsHandler::BuyIAP(engine::Ref<SimplePopup> popup, std::shared_ptr<ShopOfferInstance> pack,
                                               engine::Delegate<> whenBought) {
    ShopManager& shop = *ShopManager::Instance();
    // Shared with the shop during the transaction; its Success flag is read after the wait and
    // decides how the routine ends.
    const auto purchase = std::make_shared<IAPEvent>();
    purchase->ProductID = pack->InstanceCost.IAP;
    purchase->ShopOfferInstanceID = pack->OfferInstanceID;
    purchase->TransactionEnvironment = TransactionEnvironment::ShortfallFlow;
    purchase->Notifier = Bind<&ShopManager::TransactionNotifier>(&shop);
    co_yield shop.PurchaseItem(purchase);
    if (popup)
        popup->SetPlayerClosed(!purchase->Success); // sending it away calls the purchase off
    // After a failure the popup stays open and whenBought isn't called, so the player can try once
    // more or send it away.
    if (!purchase->Success)
        co_return;
    // The popup closes before whenBought runs. In PurchaseFlow that call checks the balance again,
    // and it may open a new popup of this kind if the coins still don't suffice.
    if (popup)
        popup->Close();
    whenBought();
}

// Waits for the error popup and leaves the one beneath it open. The flag makes closing that one
// count as the player's own decision, which ends the purchase.
engine::Routine PurchaseDialogsHandler::TellThatNothingIsSold(engine::Ref<SimplePopup> popup) {
    co_yield ShopManager::Instance()->ShowErrorPopup(PurchaseFailureReason::PurchasingUnavailable);
    if (popup)
        popup->SetPlayerClosed(true);
}

} // namespace game
