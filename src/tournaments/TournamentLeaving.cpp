// The end of a cup: its reward, and the way out. The reward is the backend's; the game books it once and shows it.
#include "backend/BrixoOstrelManager.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "shop/ShopManager.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentReports.h"
#include "tournaments/TournamentScreen.h"
#include "tournaments/TournamentUIManager.h"
#include "ui/BoxOpener.h"
#include "ui/NetworkErrorPopup.h"

namespace game {

using engine::NextFrame;
using engine::Routine;

void TournamentUIManager::ShowNetworkError(const OstrelRequestOutcome& outcome) const {
    SimplePopupCreator popup;
    SetupNetworkErrorPopup(popup, outcome);
    popup.CreatePopup();
}

// Runs in two halves: first the reward is fetched if needed and booked through CollectReward, then
// the backend is asked to leave. Until the reward is settled, a failure hands the same cup back to
// Setup, so the player can try again.
Routine TournamentUIManager::LeaveTournament() {
    co_yield QueueLoading("LeaveTournament", true);
    // A share of its own keeps this cup alive through the waits below, even if ms_leaderboard is
    // replaced meanwhile.
    std::shared_ptr<Leaderboard> cup = ms_leaderboard;
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // A reward in hand from an earlier try, or one marked as claimed, needs no second request.
    if (!cup->Reward && !cup->RewardClaimed) {
        // The backend may count on what the player has done since the last sync.
        if (profile->Inventory.TransactionLogLength() > 0)
            co_yield PlayerManager::Instance()->CloudSync_Coroutine(std::make_shared<CloudSyncResult>(), true);
        const auto reply = std::make_shared<GetTournamentStatusOutput>();
        co_yield BrixoOstrelManager::Instance()->GetTournamentReward(BundleVersion(), reply);
        if (!reply->m_requestOutcome.IsSuccess() || !reply->m_leaderboard) {
            ShowNetworkError(reply->m_requestOutcome);
            Setup(cup);
            co_return;
        }
        cup = reply->m_leaderboard;
        if (cup->Status == LeaderboardStatus::Entered) { // the phone's clock was ahead
            Setup(cup);
            co_return;
        }
    }
    // Counted from 0, as CollectReward adds 1 to it. It is looked up before leaving, because the
    // reply to that brings another leaderboard.
    const int position = cup->FindPosition(PlayerManager::CurrentProfile()->OstrelID);
    if (cup->Reward) {
        co_yield CollectReward(cup, position);
        if (!m_rewardIsClaimed) { // whoever left now would lose it
            Setup(cup);
            co_return;
        }
    }
    const auto next = std::make_shared<GetTournamentStatusOutput>();
    co_yield BrixoOstrelManager::Instance()->LeaveTournament(BundleVersion(), next);
    // By now the reward is settled, so the old cup is not put back as it is after the earlier
    // failures; Setup gets null.
    if (!next->m_requestOutcome.IsSuccess() || !next->m_leaderboard) {
        ShowNetworkError(next->m_requestOutcome);
        Setup(nullptr);
        co_return;
    }
    TournamentReports::SendLeaveTournamentAnalytic(*cup);
    if (m_screen)
        m_screen->EndCeremony();
    Setup(next->m_leaderboard);
    OnTournamentLeave.Raise(position);
}

// Shown also when it was booked before, by a leave that broke off.
Routine TournamentUIManager::CollectReward(std::shared_ptr<Leaderboard> cup, int position) {
    // Cleared first, so that a claim from an earlier cup can't count for this one. Both early
    // exits leave it false, which keeps LeaveTournament in the cup.
    m_rewardIsClaimed = false;
    BoxOpener* const boxes = BoxOpener::Instance();
    const auto reward = Transaction::FromBackend(*cup->Reward, TransactionEnvironment::Tournament);
    if (!boxes || !reward)
        co_return;
    const Inventory& inventory = PlayerManager::CurrentProfile()->Inventory;
    // Either mark is enough: the cup's own flag, or the transaction's id in the player's log. The
    // log covers a reward booked here that the cup doesn't show as claimed yet.
    const bool isClaimed = cup->RewardClaimed || inventory.IsInTransactionLog(reward->id);
    const GachaAssetsManager* const art = GachaAssetsManager::Instance();
    // The prize decides just the look of the box; what is inside comes from the reward. Places
    // count from 1 here, so position 0 asks for the prize of place 1.
    const auto* const prize = cup->Definition ? cup->Definition->GetReward(position + 1, cup->GetPlayerCount()) : nullptr;
    BoxOpener::BoxType look = art ? art->GetDefaultBoxType() : BoxOpener::BoxType::Common;
    if (art && prize && ParseEnum<CurrencyType>(prize->CurrencyType) == CurrencyType::Gacha)
        look = art->GetBoxType(prize->GachaBox);
    // Set before the box opens: for a reward booked earlier the loop below ends at once, and the
    // box is for show, since !isClaimed passes false.
    m_rewardIsClaimed = isClaimed;
    // Started on its own and not awaited, so the booking can go on to the server while the box is
    // still opening. If the opening ends with the flag still false, the caller sees that nothing
    // was booked.
    const engine::RoutineHandle opening = boxes->StartRoutine(boxes->TriggerGacha(
        *reward, TransactionEnvironment::Tournament, !isClaimed, look, engine::Bind<&TournamentUIManager::RewardApplied>(this)));
    // It is booked at once or not at all.
    while (!m_rewardIsClaimed && opening.IsRunning())
        co_yield NextFrame();
    // Also sent when the log had the reward but the cup did not show it as claimed, which is how
    // an earlier leave that broke off catches up.
    if (!cup->RewardClaimed)
        co_yield BrixoOstrelManager::Instance()->FlushToServer(std::make_shared<BrixoOstrelManager::FlushTransactionLogResult>());
}

// ---- A score that was lost

void TournamentUIManager::ShowRefundPopup() {
    // The cache must hold a score when this is called; it is read without a test.
    const TournamentScore& lost = *PlayerManager::CurrentProfile()->TournamentCache.Score;
    std::string text =
        lost.State == ScoreState::TooLate ? "<TOURNAMENT_SCORE_ERROR_TOOLATE>" : "<TOURNAMENT_SCORE_ERROR_GENERIC>";
    if (!lost.Refundable.empty())
        text += "\n<TOURNAMENT_REFUND>";
    SimplePopupCreator popup;
    popup.SetupPopupForType("<TOURNAMENT>", text, {}, SimplePopupCreator::PopupType::JustText);
    popup.AddOKButton();
    // The refund waits for the popup to close. If no popup could be made, that moment never comes,
    // so it is given directly below.
    popup.SetPlayerClosedCallback(engine::Bind<&TournamentUIManager::GiveRefund>(this));
    if (!popup.CreatePopup())
        GiveRefund();
}

void TournamentUIManager::GiveRefund() {
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // A score that is still waiting has to stay in the cache, as it may yet be sent. This also
    // makes the call harmless for BringScore when sending didn't finish.
    if (!profile || !profile->TournamentCache.Score || profile->TournamentCache.Score->State == ScoreState::Waiting)
        return;
    Transaction refund(TransactionType::TournamentRefund, TransactionEnvironment::Tournament);
    // Taking the score out and emptying the cache is one step, so a second call finds nothing to
    // refund. The emptied cache is saved before the items are booked, even when there are no
    // items.
    refund.items = std::exchange(profile->TournamentCache.Score, std::nullopt)->Refundable;
    PlayerManager::SavePlayerProfile();
    if (refund.items.empty())
        return;
    if (ShopManager* const shop = ShopManager::Instance())
        shop->TransactionNotifier(refund);
    profile->Inventory.ApplyTransaction(refund);
    AudioHandler::Play("ui_BRX_purchase_basic");
}

// ---- Rewards

Routine TournamentUIManager::BringScore() {
    if (ScoreSubmission::IsWaiting())
        Refresh();
    // Ends when the score is no longer waiting or when loading stops, so a failed attempt doesn't
    // hold the player here.
    while (ScoreSubmission::IsWaiting() && IsLoading())
        co_yield NextFrame();
    GiveRefund();
    TournamentCachedData& cache = PlayerManager::CurrentProfile()->TournamentCache;
    // A reward with a box stays in the cache. Others are taken out before they are given, so they
    // can't be given twice.
    if (cache.LevelReward && cache.LevelReward->GachaBox.empty()) // nobody could open a box now
        co_yield GiveReward(*std::exchange(cache.LevelReward, std::nullopt), TransactionType::TournamentMatch3Reward,
                            TransactionEnvironment::Tournament);
}

Routine TournamentUIManager::GiveReward(TournamentDefinition::Reward reward, TransactionType type,
                                        TransactionEnvironment environment) {
    CurrencyType currency = CurrencyType::Coins;
    if (!ParseEnum(reward.CurrencyType, currency))
        co_return;
    // These two are booked straight into the inventory; a Gacha reward goes through the box opener
    // further down, and other currencies give nothing.
    if (currency == CurrencyType::Coins || currency == CurrencyType::Diamonds) {
        Transaction gift(type, environment);
        gift.items.emplace_back(
            currency == CurrencyType::Coins ? PlayerProfile::ms_SoftCurrencyID : PlayerProfile::ms_HardCurrencyID, reward.Amount);
        if (ShopManager* const shop = ShopManager::Instance())
            shop->TransactionNotifier(gift);
        if (PlayerProfile* const profile = PlayerManager::CurrentProfile())
            profile->Inventory.ApplyTransaction(gift);
        co_return;
    }
    if (currency != CurrencyType::Gacha)
        co_return;
    PopupManager::ShowSpinner(true);
    // The opener may not exist yet, so the spinner covers the wait for it.
    while (!BoxOpener::Instance())
        co_yield NextFrame();
    PopupManager::ShowSpinner(false);
    OpenGachaParams box;
    box.Gacha = reward.GachaBox;
    box.Source = GetEnumName(type);
    co_yield BoxOpener::Instance()->TriggerGacha(std::move(box), environment);
}

} // namespace game
