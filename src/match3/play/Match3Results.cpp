/*
 * Leads from a won level through banner, bonus phase, score and stars to the menu, where the
 * reward is paid out. The steps are routines linked by messages: ShowPanel starts the first, the
 * end of the bonus the next, and the start of the menu the last. TakeResult copies score, stars
 * and difficulty into members, because the objective set is let go before the menu loads. The
 * object itself is kept across the scene change and destroyed when the reward is complete.
 * ApplyTransaction can be reached by two paths and pays only once.
 */
#include "match3/play/Match3Results.h"

#include "engine/animation/Animator.h"
#include "engine/core/Clock.h"
#include "engine/core/Hash.h"
#include "engine/core/Scene.h"
#include "engine/text/Text.h"
#include "framework/GeneralHelpers.h"
#include "framework/InstantMessageSystem.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/LevelCouple.h"
#include "match3/play/LevelStory.h"
#include "match3/play/LevelTable.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/play/Match3ObjectiveSet.h"
#include "match3/play/Match3ResultsStars.h"
#include "match3/play/StarLevels.h"
#include "match3/play/SuperQuibTime.h"
#include "match3/rules/LevelServices.h"
#include "match3/rules/Match3Settings.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/SceneController.h"

#include <algorithm>
#include <utility>

namespace game {

using engine::Bind;

namespace {

constexpr uint32_t kSuccessSound = engine::HashName("ui_BRX_match3_success");
constexpr uint32_t kBannerSound = engine::HashName("ui_BRX_match3_completeBanner_show");
constexpr uint32_t kSparkleSound = engine::HashName("ui_BRX_match3_completeBanner_sparkle");
constexpr uint32_t kStarSounds[] = {engine::HashName("ui_BRX_victory_star1"), engine::HashName("ui_BRX_victory_star2"),
                                    engine::HashName("ui_BRX_victory_star3")};
// Indexed by the number of filled stars, so none and one share the first title.
constexpr std::string_view kTitles[] = {"<RESULTS_COINS_LABEL>", "<RESULTS_COINS_LABEL>", "<RESULTS_COINS_LABEL2>",
                                        "<RESULTS_COINS_LABEL3>"};

// The comparison is strict: the friends' table appears from the fourth completed level on.
constexpr int kLevelsWithoutFriends = 3;

// A state hash of 0 counts as played, so the wait in ShowStars does not hang on an animator that
// reports no state. Otherwise a normalised time of 1 marks the end of the first run.
bool HasPlayed(engine::Animator* star) {
    const engine::AnimatorStateInfo state = star ? star->GetCurrentState() : engine::AnimatorStateInfo();
    return state.shortNameHash == 0 || state.normalisedTime >= 1;
}

// One friend with a lower saved score is enough. Friends without a score for this level are passed
// over, and an equal score is not overtaken.
bool HasOvertakenAFriend(const PlayerProfile& profile, std::string_view level, int score) {
    return std::ranges::any_of(profile.FriendCache.m_cache, [&](const auto& each) {
        const auto saved = each.second->Scores.find(level);
        return saved != each.second->Scores.end() && saved->second.Score < score;
    });
}

// Of the moves that are left: they count whatever their bombs hit. What those bring depends on how the board falls.
int GetScoreToCome() {
    // With 4 moves left at 500 points each, 2000 are added. TakeResult asks anew each time, so the
    // figure follows the moves that are left at that moment.
    const auto* const moves = engine::FindComponentOfType<Match3MovesCounter>(true);
    return moves && SuperQuibTime::ContainsBoardAction()
               ? moves->GetTotalMovesRemaining() * Match3Settings::Instance().ScorePerMoveRemaining
               : 0;
}

// The level begins anew: what was won before must not be in the next save.
void ForgetPromises() {
    PlayerManager* const players = PlayerManager::Instance();
    for (const TransactionType type : {TransactionType::Match3CompleteReward, TransactionType::StarLevelMilestoneReward})
        if (players)
            players->ForgetPromise(type);
}

} // namespace

void Match3Results::Describe(engine::Describer<Match3Results>& type) {
    type.Base<Component>()
        .Field<&Match3Results::m_rootObject>("m_rootObject")
        .Field<&Match3Results::m_congratsUI>("m_congratsUI")
        .Field<&Match3Results::m_amazingTitle>("m_amazingTitle")
        .Field<&Match3Results::m_scoreText>("m_scoreText")
        .Field<&Match3Results::m_starRoot>("m_starRoot")
        .Field<&Match3Results::m_starAnimator>("m_starAnimator")
        .Field<&Match3Results::m_alreadyGotStars>("m_alreadyGotStars")
        .Field<&Match3Results::m_newStars>("m_newStars")
        .Field<&Match3Results::m_facebookLeaderboard>("m_facebookLeaderboard")
        .Field<&Match3Results::m_completedObjectives>("m_completedObjectives")
        .Field<&Match3Results::m_bannerSparkleSFXDelay>("m_bannerSparkleSFXDelay")
        .Field<&Match3Results::m_didItToObjectivesFade>("m_didItToObjectivesFade")
        .Field<&Match3Results::m_boardLerpToBombs>("m_boardLerpToBombs")
        .Field<&Match3Results::m_bombsToDimmedScreen>("m_bombsToDimmedScreen")
        .Field<&Match3Results::m_scoreTime>("m_scoreTime")
        .Field<&Match3Results::m_alreadyGotStarsInterval>("m_alreadyGotStarsInterval")
        .Field<&Match3Results::m_pauseIfEntirelyNew>("m_pauseIfEntirelyNew")
        .Field<&Match3Results::m_pauseBetweenGotAndNew>("m_pauseBetweenGotAndNew")
        .Field<&Match3Results::m_newStarsInterval>("m_newStarsInterval")
        .Field<&Match3Results::m_preExitToMenuSeconds>("m_preExitToMenuSeconds")
        .Action("PopupPressed", &Match3Results::PopupPressed)
        .Action("ContinuePressed", &Match3Results::ContinuePressed);
}

void Match3Results::WhenDestroyed() {
    // How far the sequence came decides which listeners are still registered, so each one is taken
    // off here, whatever the stage.
    BreakOff();
    InstantMessageSystem::RemoveListener("MenuSceneStart", Bind<&Match3Results::OnMenuSceneStart>(this));
    InstantMessageSystem::RemoveListener(StarLevels::STARLEVEL_END_MESSAGE, Bind<&Match3Results::OnStarLevelEnd>(this));
    InstantMessageSystem::RemoveListener(LevelStory::MATCH3_COIN_REWARD_COMPLETE, Bind<&Match3Results::OnRewardComplete>(this));
}

// Call this before ShowPanel: the reward promised there already contains the diary progress.
void Match3Results::SetRewardProgress(int count) {
    m_appliedTransaction = false;
    m_diaryProgressGained = count;
}

void Match3Results::ShowPanel(bool show, bool wholeSequence) {
    GeneralHelpers::Enable(m_rootObject.Get(), show);
    m_showWholeSequence = wholeSequence;
    // Hiding stops the running sequence and withdraws the promised rewards. CloseResults hides the
    // panel without either, for the regular end.
    if (!show) {
        BreakOff();
        return ForgetPromises();
    }
    m_appliedTransaction = false;
    // The result is taken, and the reward promised, before the first routine starts, so it does
    // not depend on the player watching the sequence.
    TakeResult();
    InstantMessageSystem::SendMessage("FORCE_SUPER_QUIB_DANCE");
    StartRoutine(RunResults());
}

// The objectives go with the level: what the reward needs of them is taken now.
void Match3Results::TakeResult() {
    // The level ID has to be set first, because GetSavedResult and MakeReward look up the saved
    // score by it.
    m_levelIDForScoring = m_objectiveSet->GetLevelIDForScoring();
    const int scoreToCome = GetScoreToCome();
    m_score = m_objectiveSet->GetTotalScore() + scoreToCome;
    m_filledStars = m_objectiveSet->GetFilledStars(scoreToCome);
    const RecipePool::Recipe* const recipe = BoardManager::Generator ? BoardManager::Generator->Recipe() : nullptr;
    m_difficulty = recipe ? recipe->m_difficulty : 0;
    PlayerManager* const players = PlayerManager::Instance();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    m_previousStarsTotal = profile ? profile->GetDanceStars() : 0;
    // With 3 stars filled and 1 saved, 2 are new. A worse run gives a negative number, which
    // RunRewards treats like no new stars.
    m_newlyGainedStars = m_filledStars - GetSavedResult().stars;
    // TakeResult runs before and after the bonus phase, so the reward is promised first with the
    // estimated score and then with the score that was reached.
    if (const Transaction reward = MakeReward(); players && !reward.IsEmpty())
        players->Promise(reward);
    OnStarsWon.Raise(m_previousStarsTotal, m_newlyGainedStars);
}

// The level begins anew: nothing of the results before may reach it.
void Match3Results::BreakOff() {
    // Stopping the routines is not enough: the end of the bonus arrives as a message and would
    // start RunAfterBonus on its own.
    StopAllRoutines();
    InstantMessageSystem::RemoveListener(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE,
                                         Bind<&Match3Results::OnSuperQuibTimeEnded>(this));
}

void Match3Results::CloseResults() {
    GeneralHelpers::Enable(m_rootObject.Get(), false);
    GeneralHelpers::Enable(m_starRoot.Get(), false);
}

engine::Routine Match3Results::TapOrWait(float seconds) {
    // Cleared first, so that an earlier tap does not cut this wait short. With zero seconds the
    // routine ends without waiting.
    m_popupPressed = false;
    for (float waited = 0; waited < seconds && !m_popupPressed; waited += engine::Clock::GetDeltaTime())
        co_yield engine::NextFrame();
}

// Banner, then the bonus phase.
engine::Routine Match3Results::RunResults() {
    // The banner runs beside this routine, so its sparkle delay does not add to the waits below.
    StartRoutine(ShowBanner());
    HideStars();
    LevelServices::Get().PlaySound(kSuccessSound);
    co_yield TapOrWait(m_didItToObjectivesFade);
    InstantMessageSystem::SendMessage("OBJECTIVES_FADEOUT");
    if (SuperQuibTime::ContainsBoardAction())
        co_yield engine::Seconds(m_boardLerpToBombs);
    // Listening starts before the bonus does, so that an end sent while the start message is being
    // handled is not missed.
    InstantMessageSystem::AddListener(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE,
                                      Bind<&Match3Results::OnSuperQuibTimeEnded>(this));
    InstantMessageSystem::SendMessage(SuperQuibTime::SUPERQUIBTIME_START_MESSAGE);
}

engine::Routine Match3Results::ShowBanner() {
    GeneralHelpers::Enable(m_congratsUI.Get(), true);
    LevelServices::Get().PlaySound(kBannerSound);
    co_yield engine::Seconds(m_bannerSparkleSFXDelay);
    LevelServices::Get().PlaySound(kSparkleSound);
}

void Match3Results::HideStars() {
    GeneralHelpers::EnableObject(m_amazingTitle.Get(), false);
    GeneralHelpers::EnableObject(m_scoreText.Get(), false);
    GeneralHelpers::Enable(m_starRoot.Get(), false);
    GeneralHelpers::EnableObject(m_facebookLeaderboard.Get(), false);
    GeneralHelpers::Enable(m_alreadyGotStars, false);
    for (const auto& star : m_newStars)
        GeneralHelpers::EnableObject(star.Get(), false);
}

bool Match3Results::OnSuperQuibTimeEnded() {
    // The listener serves once. Another end message would otherwise start a second run of the
    // sequence.
    InstantMessageSystem::RemoveListener(SuperQuibTime::SUPERQUIBTIME_ENDED_MESSAGE,
                                         Bind<&Match3Results::OnSuperQuibTimeEnded>(this));
    TakeResult();
    StartRoutine(RunAfterBonus());
    return true;
}

// Without a profile or a saved score the result is a default one. It is read from the profile at
// each call, so comparisons with the old result belong before ApplyTransaction.
Match3Results::SavedResult Match3Results::GetSavedResult() const {
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    const SavedLevelScores::LevelScore* const saved = profile ? profile->LevelScores.GetScore(m_levelIDForScoring) : nullptr;
    return saved ? SavedResult{saved->Stars, saved->Score} : SavedResult{};
}

engine::Routine Match3Results::RunAfterBonus() {
    if (SuperQuibTime::ContainsBoardAction()) {
        InstantMessageSystem::SendMessage("BOARD_LERPOUT");
        co_yield engine::Seconds(m_bombsToDimmedScreen);
    }
    const int previousStars = GetSavedResult().stars;
    if (m_amazingTitle) {
        // A star count beyond the titles leaves the text as it is, and the title is still shown.
        if (size_t(m_filledStars) < std::size(kTitles))
            m_amazingTitle->SetText(kTitles[m_filledStars]);
        m_amazingTitle->GetObject().SetActive(true);
    }
    if (m_scoreText) {
        m_scoreText->GetObject().SetActive(true);
        // Not waited for, so the number climbs while the stars appear.
        StartRoutine(ShowScore());
    }
    if (m_starRoot)
        co_yield ShowStars(previousStars);
    // Without the whole sequence it stops at the message. The leaderboard and the way back to the
    // menu then start through ShowLeaderboard.
    if (m_showWholeSequence)
        co_yield RunLeaderboard();
    else
        InstantMessageSystem::SendMessage(REWARD_SEQUENCE_ENDED);
}

// It runs up to its value.
engine::Routine Match3Results::ShowScore() {
    for (float time = 0; time < m_scoreTime; time += engine::Clock::GetDeltaTime()) {
        // The square makes the count slow down towards its end: halfway, a score of 1000 shows
        // 750.
        const float toGo = 1 - time / m_scoreTime;
        m_scoreText->SetText(GeneralHelpers::FormatWithGroups(int(float(m_score) * (1 - toGo * toGo))));
        co_yield engine::NextFrame();
    }
    // Sets the exact value, since the last frame of the loop falls short of it. With a time of
    // zero the loop is skipped, and so is its division.
    m_scoreText->SetText(GeneralHelpers::FormatWithGroups(m_score));
}

// Those that the level had given before, then the new ones.
engine::Routine Match3Results::ShowStars(int previousStars) {
    // The shared animator is off while single stars are switched on; RunLeaderboard enables it
    // again for all of them.
    GeneralHelpers::Enable(m_starAnimator.Get(), false);
    m_starRoot->SetActive(true);
    const size_t previous = size_t(previousStars), filled = size_t(m_filledStars);
    // The limit by the list's size matters when the level gave more stars than there are pictures.
    // The interval lies between stars, so none comes before the first.
    for (size_t i = 0; i < std::min(previous, m_alreadyGotStars.size()); ++i) {
        if (i > 0 && m_alreadyGotStarsInterval > 0)
            co_yield engine::Seconds(m_alreadyGotStarsInterval);
        GeneralHelpers::Enable(m_alreadyGotStars[i].Get(), true);
    }
    if (previous < filled)
        co_yield engine::Seconds(previous > 0 ? m_pauseBetweenGotAndNew : m_pauseIfEntirelyNew);
    else
        co_yield TapOrWait(3 * m_scoreTime); // until the score has been seen
    // New stars keep their own place: with 1 star before and 3 now, entries 1 and 2 light up, with
    // the second and third sound.
    for (size_t i = previous; i < std::min(filled, m_newStars.size()); ++i) {
        if (i > previous)
            co_yield engine::Seconds(m_newStarsInterval);
        LevelServices::Get().PlaySound(kStarSounds[std::min(i, std::size(kStarSounds) - 1)]);
        GeneralHelpers::Enable(m_newStars[i].Get(), true);
        GeneralHelpers::EnableObject(m_newStars[i].Get(), true);
    }
    // Waiting in a loop of its own lets the star animations overlap. Each animator is switched off
    // once it has played.
    for (size_t i = previous; i < std::min(filled, m_newStars.size()); ++i) {
        while (!HasPlayed(m_newStars[i].Get()))
            co_yield engine::NextFrame();
        GeneralHelpers::Enable(m_newStars[i].Get(), false);
    }
}

void Match3Results::ShowLeaderboard() {
    StartRoutine(RunLeaderboard());
}

engine::Routine Match3Results::RunLeaderboard() {
    if (m_starAnimator) {
        m_starAnimator->SetEnabled(true);
        m_starAnimator->SetTrigger("allStarsActive");
    }
    m_hasSeenEnough = false;
    if (m_facebookLeaderboard && LevelStory::Current && LevelStory::Current->CompletedLevels() > kLevelsWithoutFriends)
        co_yield ShowFriends();
    // When the player has seen enough during the friends' table, this last pause is dropped.
    if (!m_hasSeenEnough)
        co_yield TapOrWait(m_preExitToMenuSeconds); // the table stays until the menu has come
    InstantMessageSystem::SendMessage(REWARD_SEQUENCE_ENDED);
    ReturnToMenu();
}

// The player's row climbs to where the new score belongs.
engine::Routine Match3Results::ShowFriends() {
    // The saved score is the old one at this point, since the reward is applied only in the menu.
    // After that the row would have no earlier place to climb from.
    m_facebookLeaderboard->AnimateLeaderboardPositioning(BoardManager::Generator.get(), m_levelIDForScoring, m_score,
                                                         GetSavedResult().score);
    // A tap from before does not count. One during the climb ends the loop, and the animation then
    // jumps to its end.
    m_popupPressed = false;
    while (m_facebookLeaderboard->IsAnimating() && !m_popupPressed)
        co_yield engine::EndOfFrame();
    if (m_facebookLeaderboard->IsAnimating())
        m_facebookLeaderboard->SkipAnimation();
}

// The topmost parent is what is kept across scenes and later destroyed, so all that hangs below it
// shares this fate.
engine::SceneObject& Match3Results::GetRoot() const {
    engine::SceneObject* root = &GetObject();
    while (root->GetParent())
        root = root->GetParent();
    return *root;
}

void Match3Results::ReturnToMenu() {
    // The diary's stars need the objective set, so they receive it before the reference is
    // dropped. From then on only the copied members may be used.
    if (m_completedObjectives && m_completedObjectives->GetResultsStars())
        m_completedObjectives->GetResultsStars()->SetCompletedObjectives(*m_objectiveSet);
    m_objectiveSet = nullptr;
    // Both this listener and the kept root must be in place before the load, or nothing would be
    // left to receive the menu's message.
    InstantMessageSystem::AddListener("MenuSceneStart", Bind<&Match3Results::OnMenuSceneStart>(this));
    engine::KeepAcrossScenes(GetRoot());
    if (SceneController* const scenes = SceneController::Instance())
        scenes->LoadScene("Menu");
}

bool Match3Results::OnMenuSceneStart() {
    InstantMessageSystem::RemoveListener("MenuSceneStart", Bind<&Match3Results::OnMenuSceneStart>(this));
    // Registered before RunRewards starts, because that routine may send this message itself at
    // its end.
    InstantMessageSystem::AddListener(LevelStory::MATCH3_COIN_REWARD_COMPLETE, Bind<&Match3Results::OnRewardComplete>(this));
    StartRoutine(RunRewards());
    return true;
}

engine::Routine Match3Results::RunRewards() {
    GeneralHelpers::Enable(m_starRoot.Get(), false);
    GeneralHelpers::EnableObject(m_amazingTitle.Get(), false);
    while (SceneController::IsLoading())
        co_yield engine::EndOfFrame();
    m_waitingForLevelStars = false;
    if (m_newlyGainedStars > 0) {
        // The end is listened for before the start is sent. What SendMessage returns decides
        // whether there is anything to wait for; without new stars there is not.
        InstantMessageSystem::AddListener(StarLevels::STARLEVEL_END_MESSAGE, Bind<&Match3Results::OnStarLevelEnd>(this));
        const StarLevels::LevelInstantMessageParameters parameters(m_previousStarsTotal, m_newlyGainedStars);
        m_waitingForLevelStars = InstantMessageSystem::SendMessage(StarLevels::STARLEVEL_START_MESSAGE, &parameters);
    }
    // Kept as a copy, because OnStarLevelEnd can clear the flag while the diary star is still
    // flying.
    const bool starLevelsFollow = m_waitingForLevelStars; // they complete the reward themselves
    if (m_diaryProgressGained > 0 && m_completedObjectives)
        co_yield FlyDiaryStar();
    // Does nothing when OnStarLevelEnd has already paid the reward during the flight.
    ApplyTransaction();
    while (m_waitingForLevelStars)
        co_yield engine::NextFrame();
    CloseResults();
    // This must be the last step, as OnRewardComplete answers the message by destroying the whole
    // root.
    if (!starLevelsFollow)
        InstantMessageSystem::SendMessage(LevelStory::MATCH3_COIN_REWARD_COMPLETE);
}

engine::Routine Match3Results::FlyDiaryStar() {
    m_completedObjectives->Initialise();
    while (m_completedObjectives->IsBusy())
        co_yield engine::NextFrame();
    LevelServices::Get().PlaySound(kStarSounds[0]);
}

bool Match3Results::OnRewardComplete() {
    engine::Destroy(&GetRoot());
    return false; // the diary goes on
}

// The diary goes on with what the player has by now, wherever the star is that flies meanwhile.
bool Match3Results::OnStarLevelEnd() {
    InstantMessageSystem::RemoveListener(StarLevels::STARLEVEL_END_MESSAGE, Bind<&Match3Results::OnStarLevelEnd>(this));
    // Paid before the flag is cleared, so RunRewards goes on only when the profile is up to date.
    ApplyTransaction();
    m_waitingForLevelStars = false;
    return true;
}

void Match3Results::ApplyTransaction() {
    // The flag is read and set in one step, so the second of the two callers returns here.
    // ShowPanel and SetRewardProgress arm it again for the next level.
    if (std::exchange(m_appliedTransaction, true))
        return;
    InstantMessageSystem::SendMessage(LevelStory::MATCH3_REWARD_APPLY_TRANSACTION);
    PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The reward is worked out against the old saved result, so it has to be made before it is
    // applied.
    if (const Transaction reward = MakeReward(); profile && !reward.IsEmpty())
        profile->Inventory.ApplyTransaction(reward);
    OnMatch3Success.Raise(m_levelIDForScoring, m_score);
    if (profile && HasOvertakenAFriend(*profile, m_levelIDForScoring, m_score))
        profile->ChallengesData.OvertookFriendOnFbLeaderboards = true;
    // The save follows every change to the profile, the overtaken friend included, and the message
    // that stars were updated comes after it.
    PlayerManager::SavePlayerProfile();
    InstantMessageSystem::SendMessage(Inventory::STARS_UPDATED);
}

// Stars count from 0 here, and those the level had given before bring nothing. A difficulty or
// star beyond its table takes the last entry, and an empty table gives 0.
int Match3Results::PiggyBankScoreForStar(int star, int previousStars) const {
    const std::vector<PiggyBankLevel>& levels = Match3Settings::Instance().PiggyBankLevels;
    if (star < previousStars || levels.empty())
        return 0;
    const std::vector<int>& amounts = levels[std::min(size_t(m_difficulty), levels.size() - 1)].m_currencyForStar;
    return amounts.empty() ? 0 : amounts[std::min(size_t(star), amounts.size() - 1)];
}
// With amounts 10, 20 and 30, one star before and three now, stars 1 and 2 bring 20 + 30 = 50.
int Match3Results::PiggyBankTotalScore(int previousStars) const {
    int total = 0;
    for (int star = previousStars; star < m_filledStars; ++star)
        total += PiggyBankScoreForStar(star, previousStars);
    return total;
}

Transaction Match3Results::MakeReward() const {
    Transaction reward(TransactionType::Match3CompleteReward, TransactionEnvironment::Match3Reward);
    if (m_diaryProgressGained > 0)
        reward.items.emplace_back("stars", m_diaryProgressGained);
    const SavedResult saved = GetSavedResult();
    const PlayerProfile* const profile = PlayerManager::CurrentProfile();
    // The bank is filled only up to its cap: with a cap of 100 and 80 inside, 50 earned coins
    // become 20. A full bank or a missing profile leaves no room, and no item is added.
    const int room = profile ? Match3Settings::Instance().PiggyBankCap - profile->GetPiggyBank() : 0;
    if (const int coins = std::min(PiggyBankTotalScore(saved.stars), room); coins > 0)
        reward.items.emplace_back(std::string(PlayerProfile::ms_piggyBankID), coins);
    // More stars or a higher score is enough for a record. A run that improves neither adds none,
    // nor does a level without an ID, so the reward can end up empty.
    if (!m_levelIDForScoring.empty() && (saved.stars < m_filledStars || saved.score < m_score)) {
        reward.levelScore.emplace();
        reward.levelScore->Level = m_levelIDForScoring;
        reward.levelScore->Score = m_score;
        reward.levelScore->Stars = m_filledStars;
        reward.levelScore->Metadata = SavedLevelScores::CurrentMetadata(LevelCouple::Get().GetCurrentDance());
    }
    return reward;
}

} // namespace game
