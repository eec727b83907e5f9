// Decides which tutorial runs and which of its steps is current, and keeps how far the player is.
#pragma once
#include "diary/DiaryRewardUtils.h"
#include "engine/core/Asset.h"
#include "framework/Singleton.h"
#include "player/FtueProgress.h"
#include "tutorials/FtueDressPopupData.h"
#include "tutorials/TutorialData.h"

#include <functional>
#include <string>
#include <string_view>
#include <vector>

namespace game {

class AdaptiveContentBase;
class FtueHelper;
class MenuController;
enum class MenuScreenType;

class FtueManager final : public SceneSingleton<FtueManager> {
public:
    static constexpr std::string_view kTournamentTutorial = "TournamentEnter";
    // Developers who open a scene want to see that scene. It holds from the next manager on.
    static inline bool Enabled = true;

    static void Describe(engine::Describer<FtueManager>& type);
    void WhenCreated() override;
    void WhenStarted() override;
    void WhenDestroyed() override;

    // None while no tutorial runs.
    const TutorialData* GetCurrentTutorial() const { return m_currentTutorial; }
    const TutorialData::Step* GetCurrentStep() const;
    int GetCurrentStepIndex() const { return m_currentStepIndex; }
    // From anywhere.
    static bool IsRunning() {
        const FtueManager* const manager = Instance();
        return manager && manager->GetCurrentTutorial();
    }
    // "Tutorial-STEP" for the current step; empty while no tutorial runs.
    std::string GetCurrentTutorialBinding() const;
    // The same for the steps that only report and run beside the current one.
    std::vector<std::string> GetActiveAnalyticSteps() const;

    bool IsStartingTutorial(std::string_view id) const;
    // The same before there is a manager, for a player's progress: makes it the next one, and tells whether it is.
    static void BeginStartingTutorial(FtueProgress& progress);
    static bool IsInStartingTutorial(const FtueProgress& progress);
    // The player's first cup costs nothing and is played against a table of its own.
    bool ShouldEnterFtueTournament() const { return m_currentTutorial && m_currentTutorial->TutorialId == kTournamentTutorial; }
    bool HasCompleted(std::string_view id) const;
    bool HasCompletedTournamentFTUE() const { return HasCompleted(kTournamentTutorial); }
    // For developers who want to see that one: the next manager begins with it, and knows no other.
    static void ShowOnly(std::string id, FtueProgress& progress);
    // The player's, or the manager's own while no profile is there.
    FtueProgress& GetFtueProgress();
    const FtueProgress& GetFtueProgress() const { return const_cast<FtueManager*>(this)->GetFtueProgress(); }

    // Begins it if its requirements are met and it was not completed before. It takes the place of one that runs.
    bool TryStartTutorial(std::string_view id);
    // For the step content: the current step is over.
    void CompletedStep();
    void CompletedAnalyticStep(std::string_view binding);
    // Step content that no controller of scenes knows. True when its step is current and it begins.
    static bool RegisterAdaptiveContent(AdaptiveContentBase& content);
    static void UnregisterAdaptiveContent(const AdaptiveContentBase& content);

    // Ends the tutorial that runs. If it isn't saved as completed, it may begin again.
    void SkipCurrentTutorial(bool saveTutorialAsCompleted);
    // No tutorial ever again.
    void SkipWholeTutorial();
    // The one for new players with all that follow it.
    void SkipStartingTutorial();
    // Ends the tutorial that runs and records nothing.
    void ResetFtue();

    // The player wants to enter the tutorial's cup a second time. True when a tutorial takes over.
    bool TryStartFreeTournamentEntryFtue();
    // A dance bucket stands full.
    void TriggerUseBucketFtue() { TriggerReminder(TutorialTrigger::RemindToUseBucket); }

    // What draws over the game; none while no overlay is there.
    FtueHelper* GetHelper() const;
    void SetFtueHelper(FtueHelper* helper);
    const FtueDressPopupData* GetFtueDressData() const { return m_ftueDressData.Get(); }
    void SetTutorials(engine::Asset<FtueTutorialsData> tutorials) { m_ftueTutorialsData = std::move(tutorials); }

private:
    using Filter = std::function<bool(const TutorialData&)>;
    bool HasTutorial() { return m_currentTutorial; }

    void OnPlayerProfileSync();
    void StartDefaultFtue();
    void StartStep(std::string_view tutorial, std::string_view step);
    void StartTutorial(const TutorialData& tutorial);
    void Enter(const TutorialData& tutorial, int step);
    static void EnterNewState();
    // The first that is left, passes and may begin. None when there is no such.
    const TutorialData* TryStartFirst(const Filter& filter);

    void LeaveTutorial();
    void MoveToNextStep();
    void Complete(const TutorialData& tutorial);
    bool AddCompleted(std::string_view id); // false when it was there already
    void RemoveRemaining(std::string_view id);
    void SaveTutorialState();
    bool SetFtueProgress(FtueProgress& progress);
    void CleanUpWholeTutorial();
    static void RestoreMenu();

    static void SendFtueAnalytics(std::string_view tutorial, std::string_view step, int stepIndex);
    void SendStepAnalytics() const;

    // The game's events that tutorials begin with: FtueTriggers.cpp.
    void Listen(bool on);
    void HookOpenMenu();
    void OnMenuSceneLoaded();
    void TriggerScreenEnter(MenuScreenType screen);
    engine::Routine ResolveTournamentScreenEnter();
    bool IsInTournamentOfTutorial() const;
    void TriggerPlayMatch3();
    void OnLevelEnd();
    void LevelEnded(bool /*won*/) { OnLevelEnd(); }
    void TriggerTaskSelect(const DiaryRewardUtils::DiaryRewardContext& task);
    void TriggerTaskSelectCompleted(const std::vector<DiaryReward>& rewards);
    void TriggerDressRecommendationOpen();
    void TriggerReminder(TutorialTrigger trigger);
    void TriggerOnMatch3Lose();
    void TriggerLowMovesFtue() { TriggerReminder(TutorialTrigger::RemindLowMoves); }

    static inline std::string ms_wanted;

    engine::Asset<FtueTutorialsData> m_ftueTutorialsData;
    engine::Asset<FtueDressPopupData> m_ftueDressData;
    engine::Ref<FtueHelper> m_ftueHelper;

    const TutorialData* m_currentTutorial = nullptr; // of the table, as those below
    int m_currentStepIndex = 0;
    std::vector<const TutorialData*> m_tutorials; // those that the player has yet to see
    std::string m_lastCompletedTutorial;          // not recorded yet; else empty
    FtueProgress m_ownProgress;
    bool m_isListening = false;
    engine::Ref<MenuController> m_hookedMenu;
};

} // namespace game
