// What happens in the game that tutorials begin with.
#include "dance/DanceBucket.h"
#include "fashion/recommendation/DressRecommendation.h"
#include "framework/NumberText.h"
#include "framework/ParseEnum.h"
#include "match3/levels/BoardGenerator.h"
#include "match3/play/BoardManager.h"
#include "match3/play/ExtraMovesManager.h"
#include "match3/play/LevelStory.h"
#include "match3/play/Match3MovesCounter.h"
#include "match3/rules/BoardProperties.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "tournaments/ScoreSubmission.h"
#include "tournaments/TournamentUIManager.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"

#include <algorithm>

namespace game {

using engine::Bind;

void FtueManager::Listen(bool on) {
    // A repeated call with the same value changes nothing, so no listener is added twice.
    if (on == m_isListening)
        return;
    m_isListening = on;
    // One list serves both directions, so what is added and what is removed can't drift apart. A
    // new event needs one more line below.
    const auto join = [on](auto& event, auto listener) { on ? event.Add(listener) : event.Remove(listener); };
    join(MenuController::OnInstantiated(), Bind<&FtueManager::OnMenuSceneLoaded>(this));
    join(BoardManager::OnLevelStart, Bind<&FtueManager::TriggerPlayMatch3>(this));
    join(BoardManager::OnLevelEnd, Bind<&FtueManager::LevelEnded>(this));
    join(BoardManager::OnOutOfMoves, Bind<&FtueManager::TriggerOnMatch3Lose>(this));
    join(Match3MovesCounter::OnLowMovesRemaining, Bind<&FtueManager::TriggerLowMovesFtue>(this));
    join(DanceBucket::OnLeftUnused, Bind<&FtueManager::TriggerUseBucketFtue>(this));
    join(DiaryRewardUtils::OnTaskSelect, Bind<&FtueManager::TriggerTaskSelect>(this));
    join(DiaryRewardUtils::OnTaskCompleted, Bind<&FtueManager::TriggerTaskSelectCompleted>(this));
    join(DressRecommendation::OnDressRecommendationOpen, Bind<&FtueManager::TriggerDressRecommendationOpen>(this));
}

// A menu that came before the player did.
void FtueManager::HookOpenMenu() {
    MenuController* const menu = MenuController::Instance();
    // A menu that is hooked already must not get a second listener on its screens.
    if (!menu || menu == m_hookedMenu)
        return;
    OnMenuSceneLoaded();
    // A menu that has yet to start will tell of its first screen, and a step that the player comes back to goes on.
    if (!m_currentTutorial && menu->GetCurrentScreen() == MenuController::SCREEN_HOME)
        TriggerScreenEnter(MenuScreenType::Play);
}

// The menu enters its first screen right after this.
void FtueManager::OnMenuSceneLoaded() {
    // Remembered so that HookOpenMenu leaves this menu alone from now on.
    m_hookedMenu = MenuController::Instance();
    // The binding carries the screen's type, which lets one handler serve all the screens.
    for (MenuController::ScreenController& screen : MenuController::Instance()->GetScreenEvents())
        screen.EnterEvent.Add(Bind<&FtueManager::TriggerScreenEnter>(this, screen.ScreenType));
    // Reaching the menu counts as the end of a level too, for a tutorial that must not outlive
    // one.
    OnLevelEnd();
}

void FtueManager::TriggerScreenEnter(MenuScreenType screen) {
    // The cup's screen has to wait for the score and the leaderboard, hence a routine instead of
    // an immediate search.
    if (screen == MenuScreenType::Tournament) {
        StartRoutine(ResolveTournamentScreenEnter());
        return;
    }
    // The tutorials name their screen by its enumerator, so renaming one in code cuts off the
    // tutorials that wait for it.
    const std::string name = GetEnumName(screen);
    TryStartFirst([&name](const TutorialData& tutorial) {
        return tutorial.Trigger == TutorialTrigger::MenuSceneEnter && tutorial.Paramater == name;
    });
}

// A tutorial made for this very level comes before those that wait for any level from some number on.
void FtueManager::TriggerPlayMatch3() {
    // No tutorial begins in a cup's level. One about levels or dresses that still runs is dropped
    // here; other running ones go on.
    if (BoardProperties::Match3Mode == TransactionEnvironment::Tournament) {
        const bool isAboutLevels = m_currentTutorial && (m_currentTutorial->Trigger == TutorialTrigger::Match3Tutorial ||
                                                         m_currentTutorial->Trigger == TutorialTrigger::DressTutorial);
        if (isAboutLevels)
            ResetFtue();
        return;
    }
    // Null without a generator or when the level isn't from the diary; then nothing begins.
    const DiaryLevelInfo* const level = BoardManager::Generator ? BoardManager::Generator->DiaryLevel() : nullptr;
    if (!level)
        return;
    const auto isForThisLevel = [level](const TutorialData& tutorial) {
        return tutorial.Trigger == TutorialTrigger::Match3Tutorial && !tutorial.Dynamic &&
               tutorial.Paramater == level->LevelIDForScoring;
    };
    // The comparison is strict: a Paramater of "10" passes on displayed level 11 but not on 10.
    // Text that is no number never passes. This uses the displayed number, while the exact match
    // above uses the scoring ID.
    const auto isForLaterLevels = [level](const TutorialData& tutorial) {
        const std::optional<int> before = ParseInt(tutorial.Paramater);
        return tutorial.Trigger == TutorialTrigger::Match3Tutorial && tutorial.Dynamic && before &&
               *before < level->DisplayedLevelNumber;
    };
    // The second search runs only if the first began nothing, so one level start begins one
    // tutorial at most.
    if (!TryStartFirst(isForThisLevel))
        TryStartFirst(isForLaterLevels);
}

void FtueManager::OnLevelEnd() {
    // Passing false leaves the tutorial uncompleted, so it may begin again.
    if (m_currentTutorial && m_currentTutorial->ShouldSkipOnLevelEnd())
        SkipCurrentTutorial(false);
}

// The first time that moves run out, a few more are a gift.
void FtueManager::TriggerOnMatch3Lose() {
    auto* const offers = engine::FindComponentOfType<ExtraMovesManager>();
    if (!offers || BoardProperties::Match3Mode == TransactionEnvironment::Tournament)
        return;
    // This tutorial has no steps to run; its record alone limits the gift to one time.
    // AddCompleted must stay last in the condition, because it writes: placed earlier, it would
    // mark tutorials that don't match as completed.
    for (const TutorialData& tutorial : m_ftueTutorialsData->Tutorials)
        if (tutorial.Trigger == TutorialTrigger::Match3Loss && tutorial.Paramater == "freeMovesPopup" &&
            AddCompleted(tutorial.TutorialId)) {
            offers->SetNextExtraMovesFree();
            PlayerManager::SavePlayerProfile();
        }
}

void FtueManager::TriggerTaskSelect(const DiaryRewardUtils::DiaryRewardContext& task) {
    const std::vector<DiaryReward>& rewards = task.DiaryTask.task->Rewards;
    // Only a task with two or more rewards, scenery first, counts. The size check also keeps
    // front() off an empty list.
    if (rewards.size() < 2 || FindEnum<EDiaryRewardType>(rewards.front().Type) != EDiaryRewardType::Scenery)
        return;
    TryStartFirst([](const TutorialData& tutorial) { return tutorial.Trigger == TutorialTrigger::SceneryUpgrade; });
}

void FtueManager::TriggerTaskSelectCompleted(const std::vector<DiaryReward>& rewards) {
    const auto isCosmetic = [](const DiaryReward& reward) {
        return FindEnum<EDiaryRewardType>(reward.Type) == EDiaryRewardType::Cosmetic;
    };
    // The first cosmetic reward decides; later ones in the list are not looked at.
    const auto reward = std::ranges::find_if(rewards, isCosmetic);
    if (reward == rewards.end())
        return;
    const std::string& item = reward->ItemID;
    // Part of the item's ID is enough: a Paramater of "hat" passes for "red_hat_2". An empty
    // Paramater would pass for every item.
    const bool starts = TryStartFirst([&item](const TutorialData& tutorial) {
        return tutorial.Trigger == TutorialTrigger::CosmeticReward && item.find(tutorial.Paramater) != std::string::npos;
    });
    // The helper gets the item only when a tutorial began.
    if (FtueHelper* const helper = GetHelper(); helper && starts)
        helper->SaveCosmeticReward(item);
}

void FtueManager::TriggerDressRecommendationOpen() {
    constexpr int kLevelsBeforeFirst = 4;
    // With exactly 4 completed levels both triggers below pass, and the order of the remaining
    // tutorials decides between them. With 3 or 5, or without a story, only FreeEnergy is left.
    const bool isFirst = LevelStory::Current && LevelStory::Current->CompletedLevels() == kLevelsBeforeFirst;
    TryStartFirst([isFirst](const TutorialData& tutorial) {
        return (isFirst && tutorial.Trigger == TutorialTrigger::FirstDressRecommendation) ||
               tutorial.Trigger == TutorialTrigger::FreeEnergy;
    });
}

engine::Routine FtueManager::ResolveTournamentScreenEnter() {
    // A score on its way could still change the standing, so the status and the place are read
    // after it is in.
    while (ScoreSubmission::SubmittingScore())
        co_yield engine::NextFrame();
    co_yield engine::EndOfFrame();
    const LeaderboardStatus status = TournamentUIManager::GetLeaderboardStatus();
    if (!TournamentUIManager::IsFtueLeaderboards()) {
        // Outside the tutorial's leaderboards only the invitation to enter can begin, and not for
        // a player who has entered already.
        const bool canEnter = status == LeaderboardStatus::Unavailable || status == LeaderboardStatus::Available;
        TryStartFirst([&](const TutorialData& tutorial) {
            // The tutorial that the progress names as current is passed over, so coming back to
            // this screen doesn't begin it anew.
            return canEnter && tutorial.Trigger == TutorialTrigger::TournamentEnter &&
                   tutorial.TutorialId != GetFtueProgress().CurrentTutorialId;
        });
        co_return;
    }
    // A reference into the progress: the first bucket seen here is written once and kept.
    // IsInTournamentOfTutorial compares later buckets with it, so a later cup isn't taken for the
    // tutorial's.
    std::string& enteredBucket = GetFtueProgress().EnteredTournamentBucketId;
    if (enteredBucket.empty()) {
        enteredBucket = TournamentUIManager::BucketId();
        PlayerManager::SavePlayerProfile();
    }
    if (!IsInTournamentOfTutorial() || !TournamentUIManager::Instance() || status != LeaderboardStatus::Entered)
        co_return;
    // The position counts from 0 and the tutorials from 1: position 2 is place 3 and matches a
    // Paramater of "3". Text that is no number becomes 0, below the first place.
    const int place = TournamentUIManager::GetLeaderboardPosition() + 1;
    TryStartFirst([place](const TutorialData& tutorial) {
        return tutorial.Trigger == TutorialTrigger::TournamentLeaderboardEntered ||
               (tutorial.Trigger == TutorialTrigger::TournamentLeaderboardPosition &&
                ParseInt(tutorial.Paramater).value_or(0) == place);
    });
}

bool FtueManager::IsInTournamentOfTutorial() const {
    const std::string& bucket = GetFtueProgress().EnteredTournamentBucketId;
    // Without the check for empty, a missing record and an empty BucketId would count as the same
    // cup.
    return !bucket.empty() && bucket == TournamentUIManager::BucketId();
}

// It gives the rest away. Who has rested needs a ticket.
bool FtueManager::TryStartFreeTournamentEntryFtue() {
    const bool rests = TournamentUIManager::GetCooldownRemainingTime() > 0;
    // The search comes last because it starts what it finds; both conditions must hold before
    // that.
    return rests && IsInTournamentOfTutorial() && TryStartFirst([](const TutorialData& tutorial) {
               return tutorial.Trigger == TutorialTrigger::TournamentLeaderboardFreeEntry;
           });
}

void FtueManager::TriggerReminder(TutorialTrigger trigger) {
    const TransactionEnvironment mode = BoardProperties::Match3Mode;
    // A reminder doesn't push aside a tutorial that runs, and it comes only in normal or replayed
    // levels.
    if (m_currentTutorial || (mode != TransactionEnvironment::Match3 && mode != TransactionEnvironment::ReplayMatch3))
        return;
    TryStartFirst([trigger](const TutorialData& tutorial) { return tutorial.Trigger == trigger; });
}

} // namespace game
