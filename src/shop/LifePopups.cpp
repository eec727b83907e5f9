/*
 * Answers what the game asks about lives with popups, and passes purchases on to the shop. A
 * purchase is translated into the shop's own kinds of action and advert, and the shop's popup then
 * gets the text or amount that suits it. The status popup comes in three forms: endless, filling
 * up and full. The first two are remembered and kept up to date by LifeCountChanged, which Follow
 * ties to the LifeManager's event.
 */
#include "shop/LifePopups.h"

#include "dance/DanceProgressManager.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "menu/UIInteraction.h"
#include "services/AdvertManager.h"
#include "services/AudioHandler.h"
#include "shop/ShopManager.h"
#include "ui/SimplePopupCreator.h"

namespace game {

using engine::Bind;
using PopupType = SimplePopupCreator::PopupType;
using TimerType = TextWithTimer::TimerType;

namespace {

struct Offer {
    ActionPurchaseType action;
    AdPlacementType advert;
};
// Pairs each purchase with the shop's action and the advert that can pay for it. Infinite lives
// have no advert, so for them isForAdvert makes no difference to the advert passed to the shop.
// Anything not named here is treated as a refill.
Offer GetOffer(LifePurchaseType type) {
    switch (type) {
    case LifePurchaseType::RapidRecharge:
        return {ActionPurchaseType::RapidRecharge, AdPlacementType::RapidLifeRecharge};
    case LifePurchaseType::InfiniteLives:
        return {ActionPurchaseType::InfiniteLives, AdPlacementType::None};
    default:
        return {ActionPurchaseType::RefillLife, AdPlacementType::ExtraLife};
    }
}

bool AreEndless(const LifeManager& lives) {
    return lives.GetCurrentModification() == LifeManager::LifeModification::InfiniteLives;
}

void ShowDuration(SimplePopup& offer, const LifePurchase& purchase) {
    const LifeManager& lives = *LifeManager::Instance();
    // Turns seconds into minutes: 1800 shows as 30.
    offer.SetVariables({{"MINS", {purchase.seconds / 60}}});
    offer.SetText(
        std::string(purchase.type == LifePurchaseType::RapidRecharge ? lives.RapidChargeText() : lives.InfiniteLivesText()));
}

} // namespace

bool LifePopups::IsAdvertReady(LifePurchaseType type) {
    return AdvertManager::IsAdvertReady(GetOffer(type).advert);
}

bool LifePopups::PurchaseAction(const LifePurchase& purchase, const PurchaseCallback& whenDone) {
    ShopManager* const shop = ShopManager::Instance();
    // Without a shop the base class decides what happens.
    if (!shop)
        return LifeServices::PurchaseAction(purchase, whenDone);
    const Offer offer = GetOffer(purchase.type);
    SimplePopup* const popup = shop->PurchaseAction({.type = offer.action,
                                                     .cost = purchase.cost,
                                                     .environment = purchase.environment,
                                                     .advert = purchase.isForAdvert ? offer.advert : AdPlacementType::None,
                                                     .whenDone = whenDone});
    const Match3Settings& settings = Match3Settings::Instance();
    // The timed kinds tell how long they last, a refill how much it adds. An advert and a payment
    // may add different amounts, so the number must come from the matching setting.
    if (popup && purchase.type != LifePurchaseType::RefillLife)
        ShowDuration(*popup, purchase);
    else if (popup)
        popup->SetAmountText("+", purchase.isForAdvert ? settings.EnergyAdAmount : settings.EnergyPurchaseAmount);
    // True means only that a popup opened; the shop gets whenDone for the rest.
    return popup;
}

void LifePopups::ShowStatusPopup() {
    LifeManager* const lives = LifeManager::Instance();
    if (!lives)
        return;
    const bool isInfinite = AreEndless(*lives);
    // Endless lives are ruled out first, because then the count says nothing: a player with 2 of 5
    // lives would otherwise be told that they are filling up. Without them, 2 of 5 leads to
    // ShowFilling and 5 of 5 to the full popup.
    if (!isInfinite && lives->GetCurrentLives() < lives->GetMaxLivesCap())
        return ShowFilling(*lives);
    const bool usesLives = LifeManager::USE_LIFE_SYSTEM;
    SimplePopupCreator popup;
    if (isInfinite) {
        popup.SetupPopup(usesLives ? "<LIVES_POPUP_INFINITE_LIVES_TITLE>" : "<ENERGY_POPUP_INFINITE_LIVES_TITLE>",
                         usesLives ? "<LIVES_POPUP_INFINITE_LIVES_TEXT>" : "<ENERGY_POPUP_INFINITE_LIVES_TEXT>",
                         lives->GetInfiniteLivesSprite());
        popup.SetTimerType(TimerType::Life);
    } else {
        popup.SetupPopupForType(usesLives ? "<LIVES_POPUP_FULL_TITLE>" : "<ENERGY_POPUP_FULL_TITLE>",
                                usesLives ? "<LIVES_POPUP_FULL_BODY>" : "<ENERGY_POPUP_FULL_BODY>", lives->GetHeartSprite(),
                                PopupType::AmountUnderImage);
    }
    SimplePopup* const shown = popup.CreatePopup();
    // The full popup isn't followed: it keeps the count from when it was opened. Follow also takes
    // a null popup, which LifeCountChanged then passes over.
    if (isInfinite)
        Follow(m_endless, shown);
    else if (shown)
        shown->SetAmountText("", lives->GetCurrentLives());
}

// Both callers have made sure of a LifeManager, which is needed here. The handler is removed
// before it is added, so it stays registered once however many popups are opened; otherwise each
// opening would add another call per change.
void LifePopups::Follow(engine::Ref<SimplePopup>& place, SimplePopup* popup) {
    place = popup;
    engine::Event<>& changes = LifeManager::Instance()->OnLifeCountChanged();
    changes.Remove(Bind<&LifePopups::LifeCountChanged>(this));
    changes.Add(Bind<&LifePopups::LifeCountChanged>(this));
}

void LifePopups::ShowFilling(LifeManager& lives) {
    const bool isRapid = lives.GetCurrentModification() == LifeManager::LifeModification::RapidRecharge;
    SimplePopupCreator popup;
    popup.SetupPopupForType(isRapid ? "<LIVES_POPUP_RAPID_REFILLING_TITLE>" : "<LIVES_POPUP_REFILLING_TITLE>",
                            std::string(lives.TimeToNextLifeTerm()), lives.GetHeartSprite(), PopupType::AmountUnderImage);
    popup.SetTimerType(TimerType::Life);
    Follow(m_filling, popup.CreatePopup());
    // Fills in the count now; the event would bring it only at the next change.
    LifeCountChanged();
}

void LifePopups::LifeCountChanged() {
    const LifeManager* const lives = LifeManager::Instance();
    if (m_endless && lives && !AreEndless(*lives))
        std::exchange(m_endless, nullptr)->Close();
    if (!m_filling || !lives)
        return;
    m_filling->SetAmountText("", lives->GetCurrentLives());
    // At the cap the open popup is turned into the full one instead of being replaced: with a cap
    // of 5, the fifth life stops the timer and changes title and text.
    if (lives->GetCurrentLives() < lives->GetMaxLivesCap())
        return;
    m_filling->SetTimerType(TimerType::None);
    m_filling->SetTitle("<LIVES_POPUP_FULL_TITLE>");
    m_filling->SetText("<LIVES_POPUP_FULL_BODY>");
}

void LifePopups::CallOffPurchase() {
    if (ShopManager* const shop = ShopManager::Instance())
        shop->CallOffPurchase();
}

void LifePopups::CounterTapped() {
    AudioHandler::Play("ui_BRX_button_generic");
    UIInteraction::SendEvent(UIInteraction::UIAction::Tap, UIInteraction::UILocation::Unknown, "LivesButton",
                             UIInteraction::UIType::Button);
}

// No dance manager and no current rank both give 0.
int LifePopups::GetDanceRank() {
    const auto* const dances = DanceProgressManager::Instance();
    const RankSettings::Rank* const rank = dances ? dances->GetCurrentRank() : nullptr;
    return rank ? int(rank->RankType) : 0;
}

} // namespace game
