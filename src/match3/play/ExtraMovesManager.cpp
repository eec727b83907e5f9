/*
 * Offers more moves for coins or an advert, takes the payment and reports the outcome through
 * callbacks. An offer goes through Begin and Show, and ends in Accept, which calls m_success, or
 * in WhenPopupClosed, which calls m_failure. Both share m_isOpen: the first to clear it settles
 * the offer, so one offer doesn't get both answers. LevelEnded clears it as well after a loss, and
 * then neither is called. The retry offer is separate, with its own popup and pair of callbacks.
 */
#include "match3/play/ExtraMovesManager.h"

#include "engine/animation/Animator.h"
#include "engine/canvas/Image.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LifeManager.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/MoveOfferServices.h"
#include "match3/play/OutOfMovesPopup.h"
#include "match3/rules/BoardProperties.h"
#include "match3/rules/Match3Settings.h"
#include "match3/rules/ObjectiveType.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "services/PurchaseServices.h"
#include "ui/SimplePopupCreator.h"

#include <chrono>

namespace game {

using engine::Bind;
using SimplePopupType = PopupManager::SimplePopupType;

namespace {

constexpr float kCountdownSeconds = 5;
// As a limit on adverts, per level or per day.
constexpr int kNoLimit = -1;

// Of the year, from 1.
int GetDay() {
    // Days are those of UTC. 1 January gives 0 + 1 = 1, and 1 February gives 32.
    const auto today = std::chrono::floor<std::chrono::days>(engine::GetUtcNow());
    const std::chrono::year year = std::chrono::year_month_day(today).year();
    return int((today - std::chrono::sys_days(year / 1 / 1)).count()) + 1;
}

engine::Asset<engine::Sprite> GetSprite(const Match3Objective* objective) {
    return objective ? objective->ObjectiveType->m_sprite : nullptr;
}

} // namespace

void ExtraMovesManager::Describe(engine::Describer<ExtraMovesManager>& type) {
    // The cast picks the overload with the bool, as ResetPricing alone would be ambiguous.
    type.Base<LevelOffers>()
        .Field<&ExtraMovesManager::m_campaignOutOfMovesPopup>("m_campaignOutOfMovesPopup")
        .Field<&ExtraMovesManager::m_tournamentOutOfMovesPopup>("m_tournamentOutOfMovesPopup")
        .Action("ResetPricing", static_cast<void (ExtraMovesManager::*)(bool)>(&ExtraMovesManager::ResetPricing));
}

void ExtraMovesManager::WhenCreated() {
    BoardManager::OnLevelEnd.Add(Bind<&ExtraMovesManager::LevelEnded>(this));
}
void ExtraMovesManager::WhenDestroyed() {
    BoardManager::OnLevelEnd.Remove(Bind<&ExtraMovesManager::LevelEnded>(this));
}

// The player may leave the level while an offer waits below another popup.
void ExtraMovesManager::LevelEnded(bool won) {
    // The flag is cleared before closing, so that WhenPopupClosed finds no open offer and doesn't
    // call m_failure for a level that is gone. After a win the offer stays.
    if (!won && std::exchange(m_isOpen, false) && m_instantiatedPopup)
        m_instantiatedPopup->Close();
}

void ExtraMovesManager::ResetPricing(bool alsoResetWatchedAds) {
    // Price and level count start over on each call; the count of the day is kept in the profile
    // and goes only on request.
    m_currentPriceIndex = 0;
    m_adsThisLevel = 0;
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    if (!alsoResetWatchedAds || !profile)
        return;
    profile->Match3AdCount = 0;
    PlayerManager::SavePlayerProfile();
}

int ExtraMovesManager::GetPricing(const IExtraMovesInfo& info) const {
    const std::vector<int>& prices = info.GetPaidMovesPricing();
    // The last price holds for all further purchases: with 10, 20 and 30, the fourth costs 30 too.
    // Without prices the moves cost 0.
    return prices.empty() ? 0 : prices[std::min(size_t(m_currentPriceIndex), prices.size() - 1)];
}

bool ExtraMovesManager::CanWatchAd(const IExtraMovesInfo& info) const {
    if (info.GetAdMovesMaxPerLevel() != kNoLimit && m_adsThisLevel >= info.GetAdMovesMaxPerLevel())
        return false;
    // Without a daily limit no profile is needed; with one, a missing profile means no advert.
    if (info.GetAdMovesMaxPerDay() == kNoLimit)
        return true;
    const PlayerProfile* profile = PlayerManager::CurrentProfile();
    // The stored count belongs to the stored day, so on another day it is taken as 0.
    const int today = profile && profile->Match3AdDay == GetDay() ? profile->Match3AdCount : 0;
    return profile && today < info.GetAdMovesMaxPerDay();
}

void ExtraMovesManager::Begin(const IExtraMovesInfo& info, Kind kind, PurchaseCallback bought, engine::Delegate<> declined) {
    m_isOpen = true;
    // Only the address is kept, and Buy and Pay read it later, so the info must live as long as
    // the offer.
    m_info = &info;
    m_kind = kind;
    // Otherwise a campaign payment would carry the cup of an earlier offer.
    m_tournamentID.clear();
    m_success = std::move(bought);
    m_failure = std::move(declined);
}

bool ExtraMovesManager::OfferMoves(const IExtraMovesInfo& info, const Match3Objective* objective, PurchaseCallback bought,
                                   engine::Delegate<> declined) {
    // On false no offer was begun and neither callback will be called, so the caller has to go on
    // by itself. The other two offers call declined instead.
    if (!PopupManager::Instance() || !(m_showFreeExtraMoves || m_campaignOutOfMovesPopup))
        return false;
    Begin(info, Kind::OutOfMoves, std::move(bought), std::move(declined));
    // Used up here, so the next offer is a paid one again. Begin has to come before, because
    // accepting the free moves calls m_success.
    if (std::exchange(m_showFreeExtraMoves, false)) {
        OfferFreeMoves(objective);
        return true;
    }
    OutOfMovesPopup& popup = CreatePopup(m_campaignOutOfMovesPopup);
    // The advert must be both allowed by the limits and ready to show; otherwise 0 advert moves
    // are passed on.
    const bool canWatchAd = CanWatchAd(info) && MoveOfferServices::Get().IsAdvertReady();
    popup.SetupPopup(GetSprite(objective), objective ? objective->GetLeftToDo() : 0, kCountdownSeconds,
                     {GetPricing(info), info.GetPaidMovesAmount(), canWatchAd ? info.GetAdMovesAmount() : 0});
    Show(popup);
    return true;
}

void ExtraMovesManager::OfferMovesForStars(const IExtraMovesInfo& info, PurchaseCallback bought, engine::Delegate<> declined) {
    if (!PopupManager::Instance() || !m_campaignOutOfMovesPopup)
        return declined();
    Begin(info, Kind::ForStars, std::move(bought), std::move(declined));
    OutOfMovesPopup& popup = CreatePopup(m_campaignOutOfMovesPopup);
    popup.SetNeedsHiddenDimmer(true);
    // One above the highest priority in use, read before this popup gets its own.
    popup.SetPriority(PopupManager::Instance()->GetHighestPriority() + 1);
    const bool canWatchAd = CanWatchAd(info) && MoveOfferServices::Get().IsAdvertReady();
    popup.SetupContinueForStarsPopup(
        {GetPricing(info), info.GetSoClosePaidMovesAmount(), canWatchAd ? info.GetSoCloseAdMovesAmount() : 0});
    Show(popup);
}

void ExtraMovesManager::OfferTournamentMoves(const IExtraMovesInfo& info, const CupStake& stake, PurchaseCallback bought,
                                             engine::Delegate<> declined) {
    if (!PopupManager::Instance() || !m_tournamentOutOfMovesPopup)
        return declined();
    Begin(info, Kind::Tournament, std::move(bought), std::move(declined));
    // Has to follow Begin, which clears it.
    m_tournamentID = stake.tournamentID;
    OutOfMovesPopup& popup = CreatePopup(m_tournamentOutOfMovesPopup);
    // The 0 stands for the advert moves: a cup offers none.
    popup.SetupTournamentPopup(stake.score, kCountdownSeconds, {GetPricing(info), info.GetPaidMovesAmount(), 0});
    Show(popup);
}

OutOfMovesPopup& ExtraMovesManager::CreatePopup(const engine::Asset<engine::Template>& original) {
    engine::SceneObject* const popups = PopupManager::Instance()->GetPopupsContainer();
    auto& popup = original->InstantiateAs<OutOfMovesPopup>(popups);
    popup.AddCallbackToPurchaseButton(Bind<&ExtraMovesManager::Buy>(this));
    popup.AddCallbackToWatchAdButton(Bind<&ExtraMovesManager::WatchAd>(this));
    return popup;
}

void ExtraMovesManager::Show(Popup& popup) {
    // Stored before the popup is shown, because WatchAd and Accept work on this reference.
    m_instantiatedPopup = &popup;
    popup.PopupClosed.Add(Bind<&ExtraMovesManager::WhenPopupClosed>(this));
    popup.GetObject().SetActive(true);
}

void ExtraMovesManager::OfferFreeMoves(const Match3Objective* objective) {
    SimplePopupCreator creator;
    creator.SetupPopupForType("<GET_FREE_MOVES>", "<ONE_TIME_ONLY_FREE>", GetSprite(objective), SimplePopupType::OutOfMoves);
    // The button is the one way out, so free moves can't be declined by accident.
    creator.HasCloseButton = creator.TapOutsideCloses = false;
    creator.AddButtons({{"<FREE_BUTTON>", false, Bind<&ExtraMovesManager::AcceptFreeMoves>(this)}});
    if (SimplePopup* popup = creator.CreatePopup()) {
        popup->SetAmountText("", objective ? objective->GetLeftToDo() : 0);
        Show(*popup);
    } else {
        // Without a popup there is no button to press, so the moves are given at once.
        AcceptFreeMoves();
    }
}

void ExtraMovesManager::Buy() {
    // Pay works out the price anew, but the index rises only after payment, so both see the same
    // amount.
    MoveOfferServices::Get().Purchase(GetPricing(*m_info), Bind<&ExtraMovesManager::Purchased>(this));
}

void ExtraMovesManager::WatchAd() {
    // Hands along the popup of this moment, by which AdvertShown can tell its own offer from a
    // later one.
    MoveOfferServices::Get().ShowAdvert(Bind<&ExtraMovesManager::AdvertShown>(this, m_instantiatedPopup));
}

// An advert may be long in coming. It pays for the offer that it was asked for, which the player may have turned down by then.
void ExtraMovesManager::AdvertShown(PurchaseResult result, engine::Ref<Popup> offer) {
    if (!m_isOpen || offer != m_instantiatedPopup)
        return;
    // Any result but a cancelled one counts as watched. Closing while m_isOpen is still set leads
    // to WhenPopupClosed and so counts as declining.
    if (result != PurchaseResult::Cancelled)
        Purchased(PurchaseResult::WatchedAd);
    else
        m_instantiatedPopup->Close();
}

// A purchase that was called off leaves the offer open.
void ExtraMovesManager::Purchased(PurchaseResult result) {
    // Pay comes last, since it takes the coins and must not run for a settled or cancelled offer.
    // If it fails, the offer stays open.
    if (!m_isOpen || result == PurchaseResult::Cancelled || !Pay(result))
        return;
    AudioHandler::Play("ui_BRX_purchase_basic");
    // Adverts count towards their limits and leave the price alone; coins raise it. This must
    // follow Pay, which charges the price before the rise.
    if (result == PurchaseResult::WatchedAd)
        CountAdvert();
    else
        ++m_currentPriceIndex;
    Accept(result);
}

bool ExtraMovesManager::Pay(PurchaseResult result) const {
    PlayerProfile* profile = PlayerManager::CurrentProfile();
    if (!profile)
        return false;
    const bool isAdvert = result == PurchaseResult::WatchedAd;
    // Rows follow the order of Kind, and the column is 1 for an advert: ForStars with an advert
    // gives AdForMovesAfterPass. A new Kind needs its own row in the same place.
    const TransactionType types[3][2] = {{TransactionType::BuyMoves, TransactionType::AdForMoves},
                                         {TransactionType::BuyMovesAfterPass, TransactionType::AdForMovesAfterPass},
                                         {TransactionType::TournamentBuyMoves, TransactionType::TournamentAdForMoves}};
    Transaction payment(types[int(m_kind)][isAdvert], BoardProperties::Match3Mode);
    payment.tournamentID = m_tournamentID;
    if (isAdvert) {
        profile->Inventory.ApplyTransaction(payment); // may be refused: what adverts pay for needs no entry
        return true;
    }
    payment.items.emplace_back("coins", 0, GetPricing(*m_info));
    if (!profile->Inventory.ApplyTransaction(payment))
        return false;
    // Entered only once the coins have been taken, and for the same amount.
    PurchaseServices::Get().AddRefundable("coins", GetPricing(*m_info));
    return true;
}

void ExtraMovesManager::Accept(PurchaseResult result) {
    // Cleared before closing, or WhenPopupClosed would report the accepted offer as declined.
    m_isOpen = false;
    if (m_instantiatedPopup)
        m_instantiatedPopup->Close();
    // The member is emptied before the call, so the callback can begin a new offer without its
    // delegate being overwritten afterwards.
    std::exchange(m_success, nullptr)(result);
}

void ExtraMovesManager::WhenPopupClosed() {
    // Runs for every way of closing; a flag that is still set means that nobody accepted.
    if (std::exchange(m_isOpen, false))
        std::exchange(m_failure, nullptr)();
}

void ExtraMovesManager::CountAdvert() {
    ++m_adsThisLevel;
    PlayerProfile* profile = PlayerManager::CurrentProfile();
    if (!profile)
        return;
    const int today = GetDay();
    // A stored count of 4 becomes 5 on the same day and 1 on a new one.
    profile->Match3AdCount = profile->Match3AdDay == today ? profile->Match3AdCount + 1 : 1;
    profile->Match3AdDay = today;
    PlayerManager::SavePlayerProfile();
}

void ExtraMovesManager::OfferRetry(engine::Delegate<> retry, engine::Delegate<> giveUp) {
    m_retry = std::move(retry);
    m_giveUp = std::move(giveUp);
    const LifeManager* lives = LifeManager::Instance();
    // Without a life manager, or with infinite lives, trying again costs nothing, which also
    // decides the button's text and the picture.
    const bool isFree = !lives || lives->GetCurrentModification() == LifeManager::LifeModification::InfiniteLives;
    const char* button = isFree                         ? "<TRY_AGAIN>"
                         : LifeManager::USE_LIFE_SYSTEM ? "<MATCH3_LIFE_RETRY_LEVEL>"
                                                        : "<MATCH3_ENERGY_RETRY_LEVEL>";
    SimplePopupCreator creator;
    creator.SetupPopupForType("<MATCH3_LOSE_LIFE>", "",
                              !lives   ? engine::Asset<engine::Sprite>("heart")
                              : isFree ? lives->GetInfiniteLivesSprite()
                                       : lives->GetHeartSprite(),
                              SimplePopupType::Retry);
    // Negative, as the amount is shown as a loss: a cost of 1 gives -1.
    creator.SetVariables({{"AMOUNT", {int64_t(-Match3Settings::Instance().EnergyRequiredToPlay)}}});
    creator.AddButtons({{button, false, Bind<&ExtraMovesManager::TryAgainClicked>(this)}});
    creator.SetClosedCallback(Bind<&ExtraMovesManager::WhenRetryPopupGone>(this));
    SimplePopup* const popup = creator.CreatePopup();
    m_retryPopup = popup;
    // With no popup nobody could answer, so this counts as giving up.
    if (!popup)
        return WhenRetryPopupGone();
    // The heart breaks only when a life is at stake.
    const engine::Ref<engine::Image> heart = isFree ? nullptr : popup->GetImage();
    if (engine::Animator* const animator = heart ? heart->GetComponent<engine::Animator>() : nullptr)
        animator->SetTrigger("break");
}

// With too few lives their manager offers some.
void ExtraMovesManager::TryAgainClicked() {
    LifeManager* lives = LifeManager::Instance();
    // On true the life is spent and the level restarts now. Otherwise the popup stays open, and
    // LivesPurchased goes on once lives have been bought.
    if (!lives || lives->ConsumeForMatch3(Bind<&ExtraMovesManager::LivesPurchased>(this), {}, BoardProperties::Match3Mode))
        Retry();
}

void ExtraMovesManager::Retry() {
    // Closing the popup runs WhenRetryPopupGone, which would otherwise give up the level that is
    // about to restart.
    m_giveUp = nullptr;
    if (m_retryPopup)
        m_retryPopup->Close();
    std::exchange(m_retry, nullptr)();
}

void ExtraMovesManager::LivesPurchased() {
    m_giveUp = nullptr;
    if (m_retryPopup) {
        m_retryPopup->SetInstantClose(true);
        m_retryPopup->Close();
    }
    // The retry waits until the coins have landed, and m_retry is emptied so that it can't run
    // twice.
    LifeManager::Instance()->CallWhenCoinsHaveLanded(std::exchange(m_retry, nullptr));
}

void ExtraMovesManager::WhenRetryPopupGone() {
    std::exchange(m_giveUp, nullptr)();
}

} // namespace game
