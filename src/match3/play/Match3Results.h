// The results of a won campaign level, and its reward. The reward is applied in the menu, but promised at once: who leaves before
// has it too. The object at the top of the scene that holds the results moves to where it survives the level, and is destroyed
// when all is done.
#pragma once
#include "engine/core/Component.h"
#include "engine/core/Event.h"

#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Animator;
class Text;
} // namespace engine

namespace game {

class CompletedObjectives;
class LevelTable;
class Match3ObjectiveSet;
struct Transaction;

class Match3Results final : public engine::Component {
public:
    static void Describe(engine::Describer<Match3Results>& type);
    void WhenDestroyed() override;

    static constexpr std::string_view REWARD_SEQUENCE_ENDED = "STARS_SHOWM";
    static inline engine::Event<const std::string&, int64_t> OnMatch3Success; // the level's id for scores, the score
    // Long before they are shown: how many stars the player had, and how many are new.
    static inline engine::Event<int, int> OnStarsWon;

    // Shown for the whole sequence, it goes on to the menu by itself; else it sends REWARD_SEQUENCE_ENDED once the stars are
    // shown.
    void ShowPanel(bool show, bool wholeSequence);
    void SetObjectiveSet(engine::Ref<Match3ObjectiveSet> objectives) { m_objectiveSet = objectives; }
    // The stars for the diary that this win gives.
    void SetRewardProgress(int count);
    // The last part: friends, then the menu.
    void ShowLeaderboard();
    void CloseResults();
    void ReturnToMenu();
    // At most once for each result shown.
    void ApplyTransaction();
    // What a star puts into the piggy bank; those that the level had given before put nothing.
    int PiggyBankScoreForStar(int star, int previousStars) const;
    int PiggyBankTotalScore(int previousStars) const;
    // The player taps beside the results: what is waited for is over.
    void PopupPressed() { m_popupPressed = true; }
    // Whoever has seen enough goes to the menu, whatever still moves.
    void ContinuePressed() { m_popupPressed = m_hasSeenEnough = true; }

    int GetScore() const { return m_score; }
    int GetFilledStars() const { return m_filledStars; }
    int GetSavedStars() const { return GetSavedResult().stars; } // of the level when it was danced before

private:
    struct SavedResult {
        int stars = 0;
        int score = 0;
    };

    engine::Routine RunResults();
    engine::Routine ShowBanner();
    engine::Routine RunAfterBonus();
    engine::Routine ShowScore();
    engine::Routine ShowStars(int previousStars);
    engine::Routine RunLeaderboard();
    engine::Routine ShowFriends();
    engine::Routine RunRewards();
    engine::Routine FlyDiaryStar();
    engine::Routine TapOrWait(float seconds);
    bool OnSuperQuibTimeEnded();
    bool OnMenuSceneStart();
    bool OnStarLevelEnd();
    bool OnRewardComplete();
    void TakeResult();
    Transaction MakeReward() const;
    void BreakOff();
    engine::SceneObject& GetRoot() const;
    void HideStars();
    SavedResult GetSavedResult() const;

    engine::Ref<engine::SceneObject> m_rootObject;
    engine::Ref<engine::SceneObject> m_congratsUI; // the banner "level complete"
    engine::Ref<engine::Text> m_amazingTitle;
    engine::Ref<engine::Text> m_scoreText;
    engine::Ref<engine::SceneObject> m_starRoot;
    engine::Ref<engine::Animator> m_starAnimator;
    std::vector<engine::Ref<engine::SceneObject>> m_alreadyGotStars; // by position
    std::vector<engine::Ref<engine::Animator>> m_newStars;
    engine::Ref<LevelTable> m_facebookLeaderboard;
    engine::Ref<CompletedObjectives> m_completedObjectives; // the star for the diary flies to its counter
    float m_bannerSparkleSFXDelay = 0.18f;
    float m_didItToObjectivesFade = 3;
    float m_boardLerpToBombs = 5;
    float m_bombsToDimmedScreen = 1;
    float m_scoreTime = 0; // in which the score runs up
    float m_alreadyGotStarsInterval = 0;
    float m_pauseIfEntirelyNew = 0.4f;
    float m_pauseBetweenGotAndNew = 0.4f;
    float m_newStarsInterval = 0.4f;
    float m_preExitToMenuSeconds = 2;

    engine::Ref<Match3ObjectiveSet> m_objectiveSet;
    std::string m_levelIDForScoring;
    int m_diaryProgressGained = 0;
    int m_score = 0;
    int m_filledStars = 0;
    int m_difficulty = 0;
    int m_previousStarsTotal = 0; // of all levels
    int m_newlyGainedStars = 0;
    bool m_popupPressed = false;
    bool m_hasSeenEnough = false;
    bool m_appliedTransaction = false;
    bool m_waitingForLevelStars = false;
    bool m_showWholeSequence = false;
};

} // namespace game
