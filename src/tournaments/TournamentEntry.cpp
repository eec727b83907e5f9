// From the page's button into a cup's level, also while the couple still rests from the last one.
#include "backend/BrixoOstrelManager.h"
#include "dance/DanceStepManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryUnlockInfo.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "framework/ParseEnum.h"
#include "match3/play/BoardManager.h"
#include "match3/play/BoardView.h"
#include "match3/rules/BoardProperties.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "services/AudioHandler.h"
#include "services/SceneController.h"
#include "shop/ShopManager.h"
#include "tournaments/TournamentReports.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentTicketsManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tournaments/leaderboards/TournamentLeaderboard.h"
#include "tournaments/level/RecipeGeneratorImpl.h"
#include "tournaments/level/TournamentScoringInterface.h"
#include "ui/PopupManager.h"
#include "ui/SimplePopupCreator.h"
#include "ui/TutorialServices.h"

#include <algorithm>

namespace game {

using engine::Bind;
using engine::NextFrame;
using engine::Routine;

namespace {

constexpr const char* kPlace = "BG_Tournament";
// For a dance that no chapter of the diary has.
constexpr const char* kOtherChapterType = "Classic";

} // namespace

// ---- The way in

void TournamentUIManager::OnPlayButton() {
    // A bonus from a watched advert goes first: that way asks for no price and takes no ticket.
    if (const std::optional<Match3Bonus> earned = GetEarnedBonus()) {
        StartRoutine(BlueShellSkipCooldown(*earned));
        return;
    }
    const std::optional<TournamentDefinition::CurrencyAndAmount> price = GetSkipPrice();
    // Less than a second left counts as rested, here and in the checks further down.
    const bool rests = GetLeaderboardStatus() == LeaderboardStatus::Entered && GetCooldownRemainingTime() >= 1;
    ShopManager* const shop = ShopManager::Instance();
    // Without tickets the skip isn't offered, as the player couldn't enter after paying for it.
    // OnEnterButton leads on to the tickets instead.
    if (!rests || !TournamentTicketsManager::HasTickets() || !shop)
        return OnEnterButton();
    AudioHandler::Play("ui_BRX_button_generic");
    if (!price)
        return ShowCooldown();
    // A currency that can't be read counts as coins; SkipCooldownCoroutine does the same, so that
    // the price asked and the price taken agree.
    shop->PurchaseTournamentSkipCooldown(ParseEnumWithDefault(price->CurrencyType, CurrencyType::Coins), price->Amount,
                                         Bind<&TournamentUIManager::OnSkipCooldown>(this));
}

// Where the rest can't be bought off.
void TournamentUIManager::ShowCooldown() {
    SimplePopupCreator popup;
    popup.SetupPopupForType("<TOURNAMENT_COOLDOWN_TITLE>", "<TOURNAMENT_COOLDOWN_MESSAGE>", {},
                            SimplePopupCreator::PopupType::JustText);
    popup.SetTimerType(TextWithTimer::TimerType::TournamentCooldown);
    popup.AddOKButton();
    popup.CreatePopup();
}

// What the button does depends on the cup's status: ask for the cup again, enter a level, or leave
// a finished cup. While something is loading the press is dropped, since the status may be about
// to change.
void TournamentUIManager::OnEnterButton() {
    AudioHandler::Play("ui_BRX_button_generic");
    if (!ms_leaderboard)
        return Refresh();
    if (IsLoading())
        return;
    switch (ms_leaderboard->Status) {
    case LeaderboardStatus::Unavailable:
        return Refresh();
    case LeaderboardStatus::Available:
    case LeaderboardStatus::Entered:
        return EnterLevel();
    case LeaderboardStatus::Finished:
        StartRoutine(LeaveTournament());
    }
}

void TournamentUIManager::EnterLevel() {
    // Ends here with or without a purchase: the player has to press again once there are tickets.
    // In the tutorial cup a free entry is tried first.
    if (!TournamentTicketsManager::HasTickets()) {
        TournamentTicketsManager* const tickets = TournamentTicketsManager::Instance();
        const bool isFree = IsFtueLeaderboards() && TutorialServices::Get().TryStartFreeTournamentEntryFtue();
        if (!isFree && tickets)
            tickets->PurchaseTickets();
        return;
    }
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    DiaryNarrative* const narrative = DiaryNarrative::Instance();
    // The name is asked for before the first entry, while the cup is just Available. The popup
    // gets the next step as its callback, so both branches go on with PickYourDanceType.
    if (ms_leaderboard->Status == LeaderboardStatus::Available && profile && profile->Name.empty() && narrative)
        narrative->OpenNameEntryPopup(Bind<&TournamentUIManager::PickYourDanceType>(this));
    else
        PickYourDanceType();
}

void TournamentUIManager::PickYourDanceType() {
    const auto& dances = DanceStepManager::Instance().Definitions;
    // The way goes on in OpenDressRecommendation with the dance that was chosen; without a screen
    // or definitions it stops here.
    if (m_screen && dances)
        m_screen->ShowDances(dances->danceDefinitions, Bind<&TournamentUIManager::OpenDressRecommendation>(this));
}

std::string TournamentUIManager::GetChapterType(DanceType dance) {
    const DiaryUnlockInfo* const diary = DiaryManager::UnlockInfo();
    const DiaryChapterListChapter* const chapter = diary ? diary->GetChapterList().GetFirstChapterForDance(dance) : nullptr;
    return chapter ? chapter->ChapterType : kOtherChapterType;
}

// None when there is no board: the definition of the cup may be missing.
std::shared_ptr<BoardGenerator> TournamentUIManager::MakeLevel(const Match3Bonus& bonus) {
    // Dereferences ms_leaderboard, so the caller has to make sure that there is a cup.
    const auto recipe = std::make_shared<RecipeGeneratorImpl>();
    recipe->Setup(*ms_leaderboard);
    auto generator = std::make_shared<BoardGenerator>();
    generator->SetRecipeGenerator(recipe);
    return generator->CompleteSetup(bonus) ? generator : nullptr;
}

void TournamentUIManager::OpenDressRecommendation(DanceType dance) {
    DressRecommendation* const recommendation = DressRecommendation::Instance();
    // Checked again, because time has passed while the player was choosing and the cup may have
    // been loaded anew.
    if (!ms_leaderboard || !recommendation || IsLoading())
        return;
    // Built without a bonus for now. The player's bonus is known once the recommendation closes,
    // and StartLevel then completes the setup again with it.
    const std::shared_ptr<BoardGenerator> generator = MakeLevel({});
    if (!generator)
        return Refresh();
    if (m_screen)
        m_screen->GetTable()->SelectLeaderboardEntry({}, false, false); // she wears her own clothes
    // The entry travels in the callback and shares ownership of the generator, so the level lives
    // on until the recommendation has closed.
    recommendation->Open(generator, GetChapterType(dance), nullptr, RecommendationEnvironment::Tournament,
                         Bind<&TournamentUIManager::EnterWithTicket>(this, Entry{generator, dance}));
}

void TournamentUIManager::EnterWithTicket(const Match3Bonus& bonus, const Entry& entry) {
    StartLevel(entry, bonus, true);
}

void TournamentUIManager::StartLevel(const Entry& entry, const Match3Bonus& bonus, bool takesTicket) {
    SceneController* const scenes = SceneController::Instance();
    // Has to come before everything else: a second call would otherwise overwrite the level that
    // is loading and take another ticket.
    if (!scenes || !scenes->CanLoadNext())
        return; // the level is on its way already
    TournamentScoringInterface::SetTournamentInfo(ms_leaderboard, entry.dance);
    // The game's scene takes the level from static places, so all of them are filled before
    // LoadScene at the end.
    BoardManager::Generator = entry.generator;
    entry.generator->CompleteSetup(bonus);
    // Raises the limit to at least 2 and leaves a higher one alone: 1 becomes 2, 3 stays 3.
    BoardProperties::BonusTileMaxCounter = std::max(BoardProperties::BonusTileMaxCounter, 2);
    LevelBuckets::NextSteps = LevelBuckets::Steps{entry.dance, {}};
    scenes->ChangeEnvironment(kPlace, SceneController::EnvironmentRequestor::TournamentOrReplay);
    if (ShopManager* const shop = ShopManager::Instance())
        shop->ResetRefundable(); // from now on it counts what would be given back
    TournamentTicketsManager* const tickets = TournamentTicketsManager::Instance();
    // No ticket is taken on the catch-up way, nor for the tutorial's cup.
    if (takesTicket && tickets && !TutorialServices::Get().ShouldEnterFtueTournament())
        tickets->SpendTicket();
    scenes->LoadScene("Game");
}

// ---- No rest

// Of the next skip; those after the last one of the list cost as much. None without a list.
std::optional<TournamentDefinition::CurrencyAndAmount> TournamentUIManager::GetSkipPrice() {
    if (!ms_leaderboard || !ms_leaderboard->Definition)
        return {};
    const auto& prices = ms_leaderboard->Definition->Match3CooldownSkipCosts;
    if (prices.empty())
        return {};
    // With three prices, 0 skips give the first, 2 the third, and 5 is held at index 2, the third
    // again. A negative count is treated as 0. The list isn't empty here, so size() - 1 can't wrap
    // around.
    return prices[std::min(size_t(std::max(ms_leaderboard->CooldownsSkipped, 0)), prices.size() - 1)];
}

// Until nobody asks the backend any longer.
Routine TournamentUIManager::WaitBehindSpinner(Patience patience) {
    // The spinner is still on when this ends; the caller has to take it off. If patience ran out,
    // IsLoading may still be true.
    PopupManager::ShowSpinner(true);
    while (IsLoading() && !patience.IsOver())
        co_yield NextFrame();
}

// The answer comes back through the shared outcome, as a routine returns nothing to whoever waits
// for it. The caller's patience is passed on, so the wait before and the request share one limit.
Routine TournamentUIManager::SkipWait(std::string how, std::shared_ptr<OstrelRequestOutcome> outcome, Patience patience) {
    m_otherLoading = true;
    rest::TournamentSkipWaitInput input;
    input.How = std::move(how);
    co_yield BrixoOstrelManager::Instance()->TournamentSkipWait(std::move(input), outcome, patience);
    m_otherLoading = false;
    // Taken off on success as well, and before an error is shown.
    PopupManager::ShowSpinner(false);
    if (!outcome->IsSuccess())
        ShowNetworkError(*outcome);
}

// Brings this side in line once the backend has ended the rest: cup, profile, button and sums. The
// raised count also moves GetSkipPrice to the next price. Returns the sums so that the caller can
// add what the skip cost or brought, or null if there are none. Saving is left to the caller.
TournamentAnalytics* TournamentUIManager::EndCooldown() {
    ++ms_leaderboard->CooldownsSkipped;
    ms_leaderboard->CooldownTime = 0;
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
        profile->TournamentCache.CooldownTime = 0;
    if (m_screen)
        m_screen->SetEnterButtonText(*ms_leaderboard, 0);
    TournamentAnalytics* const sums = BucketId().empty() ? nullptr : TournamentReports::GetCurrent(*ms_leaderboard);
    if (sums)
        ++sums->CooldownsSkipped;
    return sums;
}

void TournamentUIManager::OnSkipCooldown(PurchaseResult result) {
    if (result == PurchaseResult::Success)
        StartRoutine(SkipCooldownCoroutine());
}

// Asks the backend first and takes the money afterwards, so a refused or failed request costs the
// player nothing.
Routine TournamentUIManager::SkipCooldownCoroutine() {
    const Patience patience;
    co_yield WaitBehindSpinner(patience);
    // Read before EndCooldown raises the count; afterwards the price would be that of the next
    // skip.
    const std::optional<TournamentDefinition::CurrencyAndAmount> price = GetSkipPrice();
    const bool isOver = GetCooldownRemainingTime() < 1;
    // If the rest ran out behind the spinner, the player goes in without paying.
    if (isOver || !price) {
        PopupManager::ShowSpinner(false);
        if (isOver)
            OnEnterButton();
        co_return;
    }
    const auto outcome = std::make_shared<OstrelRequestOutcome>();
    co_yield SkipWait("Purchase", outcome, patience);
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // SkipWait has already told the player about a failure.
    if (!outcome->IsSuccess() || !profile)
        co_return;
    const bool isInCoins = ParseEnumWithDefault(price->CurrencyType, CurrencyType::Coins) == CurrencyType::Coins;
    Transaction payment(TransactionType::TournamentSkipCooldown, TransactionEnvironment::Tournament);
    payment.items.emplace_back(isInCoins ? PlayerProfile::ms_SoftCurrencyID : PlayerProfile::ms_HardCurrencyID, 0, price->Amount);
    profile->Inventory.ApplyTransaction(payment);
    AudioHandler::Play("ui_BRX_purchase_basic");
    if (TournamentAnalytics* const sums = EndCooldown())
        TournamentReports::AddSpendInfo(*sums, payment.items, false);
    PlayerManager::SavePlayerProfile();
    // With the cooldown now at 0 this is the usual way in, ticket included.
    OnEnterButton();
}

// ---- Catching up

void TournamentUIManager::BlueShellShowAd(const Match3Bonus& bonus, const engine::Delegate<>& success,
                                          const engine::Delegate<>& failure) {
    if (GetLeaderboardStatus() == LeaderboardStatus::Entered)
        AdvertManager::ShowReward(AdPlacementType::TournamentCooldownSkip,
                                  Bind<&TournamentUIManager::AdvertWatched>(this, CatchUp{bonus, success}), failure);
}

void TournamentUIManager::AdvertWatched(const CatchUp& offer) {
    if (PlayerProfile* const profile = PlayerManager::CurrentProfile()) {
        const Match3Bonus& bonus = offer.bonus;
        // Kept in the profile together with the bucket and saved before the skip is tried. If the
        // skip fails, the next press of the play button finds the bonus through GetEarnedBonus,
        // and no second advert is needed.
        profile->TournamentCache.CatchUp = {BucketId(), bonus.ExtraMoves, bonus.RandomBoosters, bonus.ScoreMultiplier};
        PlayerManager::SavePlayerProfile();
    }
    offer.success();
    StartRoutine(BlueShellSkipCooldown(offer.bonus));
}

std::optional<Match3Bonus> TournamentUIManager::GetEarnedBonus() {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const auto& earned = profile ? profile->TournamentCache.CatchUp : std::nullopt;
    // A bonus belongs to the cup it was earned in: with another bucket, or once the cup is no
    // longer Entered, it isn't given.
    if (!earned || earned->BucketID != BucketId() || GetLeaderboardStatus() != LeaderboardStatus::Entered)
        return {};
    return Match3Bonus{earned->ExtraMoves, earned->RandomBoosters, earned->ScoreMultiplier};
}

void TournamentUIManager::FtueFreeCooldownSkip() {
    // Takes the catch-up way with an empty bonus: no price and no ticket.
    StartRoutine(BlueShellSkipCooldown({}));
}

DanceType TournamentUIManager::GetMyDanceType() {
    const int own = FindOwnPosition();
    // Somebody without an entry in the list has no dance yet, and gets Any.
    return own < 0 ? DanceType::Any : (*ms_leaderboard->Players)[size_t(own)].DanceType;
}

Routine TournamentUIManager::BlueShellSkipCooldown(Match3Bonus bonus) {
    const Patience patience;
    co_yield WaitBehindSpinner(patience);
    // If loading outlasted the patience, the cup shown here may be out of date, so it doesn't
    // count as rested and the backend is asked.
    const bool hasRested = !IsLoading() && GetLeaderboardStatus() == LeaderboardStatus::Entered && GetCooldownRemainingTime() < 1;
    if (!hasRested) {
        const auto outcome = std::make_shared<OstrelRequestOutcome>();
        co_yield SkipWait("BlueShell", outcome, patience);
        // The earned bonus stays in the profile here, for another try.
        if (!outcome->IsSuccess() || !ms_leaderboard)
            co_return;
        if (TournamentAnalytics* const sums = EndCooldown()) {
            ++sums->BlueShellAdsWatched;
            sums->MovesBonus += bonus.ExtraMoves;
            sums->BoostStarting += bonus.RandomBoosters;
            sums->BoostMultiplier += 1;
        }
    }
    PopupManager::ShowSpinner(false);
    // The bonus is used up only when there is a level to play it in; without a board it stays in
    // the profile.
    if (const std::shared_ptr<BoardGenerator> generator = MakeLevel(bonus)) {
        if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
            profile->TournamentCache.CatchUp.reset();
        // Nobody was asked for a dance on this way, so it is the one from the player's entry in
        // the cup.
        StartLevel({generator, GetMyDanceType()}, bonus, false);
    }
    // Reached without a level too, because EndCooldown may have changed the profile.
    PlayerManager::SavePlayerProfile();
}

} // namespace game
