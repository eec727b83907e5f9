// Keeps the player's present cup in step with the backend, and leads him through it: entering, dancing again, the ceremony, the
// reward. What he sees of it is TournamentScreen, a page of the menu; this component is there as long as the menu.
//
// Only the backend decides how a cup stands. Each answer replaces the whole record.
#pragma once
#include "backend/Leaderboard.h"
#include "backend/Patience.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "engine/data/Template.h"
#include "match3/levels/BoardGenerator.h"
#include "player/PurchaseResult.h"
#include "player/Transaction.h"

#include <algorithm>
#include <memory>
#include <optional>

namespace game {

class OstrelRequestOutcome;
class TournamentScreen;
struct TournamentAnalytics;

class TournamentUIManager final : public engine::Component {
public:
    static void Describe(engine::Describer<TournamentUIManager>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

    // Of the menu that is loaded; none elsewhere.
    static TournamentUIManager* Instance() { return ms_instance.Get(); }

    // ---- The present cup, from anywhere. Without one it is not available and the answers are 0 or none.
    static const std::shared_ptr<Leaderboard>& GetLeaderboard() { return ms_leaderboard; }
    static LeaderboardStatus GetLeaderboardStatus();
    static std::string BucketId();
    static bool IsFtueLeaderboards(); // the one of the tutorial
    static const std::vector<LeaderboardEntry>* GetLeaderboardEntries();
    // In seconds; below zero once it is over.
    static int64_t GetCooldownRemainingTime();
    static int64_t GetTournamentDuration();
    // The player's own, from 0; -1 when he isn't in the list.
    static int FindOwnPosition();
    // The same, but 0 when he isn't in it.
    static int GetLeaderboardPosition() { return std::max(FindOwnPosition(), 0); }
    // Once the story goes on and the player's rank is high enough.
    static bool AreTournamentsUnlocked();
    static std::string BundleVersion();
    // The player has left a cup, with his place in it: 0 for the first, -1 when he was not in the list.
    static inline engine::Event<int> OnTournamentLeave;

    // ---- For the score of a level, which arrives before or after the menu is there
    // What the backend has answered; none when it hasn't.
    static void SetupStatic(std::shared_ptr<Leaderboard> leaderboard);
    static inline float BlueShellTimer = 0; // seconds until whoever has fallen behind may get an offer

    // Before another player comes. Ends once a waiting score has arrived, or the line doesn't let it, and the cup owes no coins.
    engine::Routine BringScore();

    // ---- The page
    engine::Ref<TournamentScreen> GetScreen() const { return m_screen; }
    bool IsVisible() const { return m_visible; }
    // While the backend is being asked. Nobody else asks it then.
    bool IsLoading() const;
    // Asks how the cup stands, unless somebody is asking already.
    void Refresh();
    void OnEnterScreen();
    void OnLeaveScreen();
    void BumpToRefresh();
    void StrikePose();

    // ---- Dancing
    // The page's button: asks for the price of dancing again while the couple rests.
    void OnPlayButton();
    void OnEnterButton();
    void OpenDressRecommendation(DanceType dance);
    static std::string GetChapterType(DanceType dance);
    // The rest is over, for coins or diamonds.
    void OnSkipCooldown(PurchaseResult result);
    // For who has fallen behind: an advert ends the rest, and the next level begins with a bonus.
    void BlueShellShowAd(const Match3Bonus& bonus, const engine::Delegate<>& success = {},
                         const engine::Delegate<>& failure = {});
    // The same for nothing, in the tutorial.
    void FtueFreeCooldownSkip();

    // ---- Notices
    // Before the player goes on in the menu. At most one opens.
    void MaybeTriggerTournamentPopup();
    void ShowTournamentsUnlockedPopup();
    // What waits behind the lock of the menu's button.
    void ShowLockedPopup() { ShowPopup(m_tournamentPreviewPopup); }
    void GoToTournament();
    void ShowInfoPopup() { ShowPopup(m_infoPopup); }

private:
    bool OnPlayerKnown();
    bool ForgetOthersCup();
    engine::Routine AskForStatus();
    static engine::Routine MeetBackend();
    engine::Routine AskForReward(bool statusIsKnown);
    void Setup(std::shared_ptr<Leaderboard> leaderboard);
    engine::Routine SpawnPlayers(std::shared_ptr<Leaderboard> cup);
    void RememberTimes() const;
    void CountVisit() const;
    bool NeedsAutoRefresh(bool onEnter);
    bool HasEnded(const Leaderboard& cup) const;
    void ShowLoading(const std::string& reason, bool fullPanel);
    engine::Routine QueueLoading(std::string reason, bool fullPanel);
    void UpdateScreen();
    // Looked at, with nothing in front of it.
    bool IsInFront() const;
    bool GiveWhatIsPending();
    void CountBlueShellTimer();
    engine::Routine OfferToCatchUp();
    engine::Routine SendDancersHome();

    // TournamentEntry.cpp
    // Asks for what is missing: a ticket, a name; then for the dance.
    void EnterLevel();
    void PickYourDanceType();
    static void ShowCooldown();
    struct Entry {
        std::shared_ptr<BoardGenerator> generator;
        DanceType dance = DanceType::Any;
    };
    static std::shared_ptr<BoardGenerator> MakeLevel(const Match3Bonus& bonus);
    void EnterWithTicket(const Match3Bonus& bonus, const Entry& entry);
    void StartLevel(const Entry& entry, const Match3Bonus& bonus, bool takesTicket);
    static std::optional<TournamentDefinition::CurrencyAndAmount> GetSkipPrice();
    engine::Routine SkipCooldownCoroutine();
    engine::Routine BlueShellSkipCooldown(Match3Bonus bonus);
    struct CatchUp {
        Match3Bonus bonus;
        engine::Delegate<> success;
    };
    void AdvertWatched(const CatchUp& offer);
    // What an advert has earned, but the player hasn't got yet.
    static std::optional<Match3Bonus> GetEarnedBonus();
    engine::Routine WaitBehindSpinner(Patience patience);
    engine::Routine SkipWait(std::string how, std::shared_ptr<OstrelRequestOutcome> outcome, Patience patience);
    // The sums that it counts in; none outside of a group of players.
    TournamentAnalytics* EndCooldown();
    static DanceType GetMyDanceType();

    // TournamentLeaving.cpp
    engine::Routine LeaveTournament();
    engine::Routine CollectReward(std::shared_ptr<Leaderboard> cup, int position);
    static engine::Routine GiveReward(TournamentDefinition::Reward reward, TransactionType type,
                                      TransactionEnvironment environment);
    void RewardApplied() { m_rewardIsClaimed = true; }
    void ShowRefundPopup();
    void GiveRefund();
    void ShowNetworkError(const OstrelRequestOutcome& outcome) const;

    // TournamentNotices.cpp
    void UpdateMarks();
    void ShowTicketMark();
    void HideMarks();
    bool ShouldShowTicketExlaim() const;
    void MaybeTriggerTournamentOverPopup();
    void DelayShowingUnlockPopup();
    void ShowPopup(const engine::Asset<engine::Template>& popup) const;

    static inline engine::Ref<TournamentUIManager> ms_instance;
    static inline std::string ms_ostrelID; // whose cup it is, and all that waits with it
    static inline std::shared_ptr<Leaderboard> ms_leaderboard;
    static inline std::shared_ptr<Leaderboard> ms_loadedStatic; // an answer that waits for the menu
    static inline std::string ms_lastTournamentCompletePopupTournamentID;

    engine::Ref<TournamentScreen> m_screen;
    engine::Ref<engine::SceneObject> m_bottomBarExclaim;       // something new waits
    engine::Ref<engine::SceneObject> m_bottomBarDownerExclaim; // somebody has passed the player
    engine::Asset<engine::Template> m_infoPopup;
    engine::Asset<engine::Template> m_tournamentPreviewPopup;
    float m_ticketExclaimCooldown = 3600;             // seconds
    int64_t m_delayBeforeShowingPopupUnlocked = 3600; // seconds

    bool m_visible = false;
    bool m_started = false;
    bool m_couldReachCups = true;
    float m_randomRefreshDelay = 5; // seconds after a cup's end, so that not all phones ask at once
    bool m_otherLoading = false;
    std::optional<std::string> m_endedCup; // whose end has brought tickets
    int64_t m_shownSecond = 0;
    bool m_rewardIsClaimed = false;
};

} // namespace game
