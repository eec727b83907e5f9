// Runs the story in the menu: spends stars on the day's tasks, ends the day with a dance, opens the next one, and waits for the
// player in between. A small machine decides, and goes on while a level takes the menu's place.
#pragma once
#include "framework/Singleton.h"
#include "framework/StateMachine.h"

namespace game {

class AnimControlDanceSequence;
class Choreography;
class DiaryHandler;
class DiaryPlacement;
class DiaryProgressTracker;
class DiaryRewardUtils;
class DiaryTransitionScreen;
class DiaryUnlockInfo;
class PlayMenuAudio;
struct DiaryChapterListChapter;
struct DiaryDayWithProgress;

class DiaryManager final : public SceneSingleton<DiaryManager> {
public:
    enum class EDiaryManagerState {
        Initial,
        ShowDiary,
        SpamPlayerWithPopups,
        ReadyToPlayLevel, // waits for the player
        Match3,
        Rewards,
        UpdateStringOfPearls,
        EndOfDayChoreography
    };
    // The menu's manager is none while a level is played.
    using Machine = StateMachine<engine::Ref<DiaryManager>, EDiaryManagerState>;
    static void Describe(engine::Describer<DiaryManager>& type);

    // Told to the machine, not to the bus:
    static constexpr std::string_view START_MATCH3 = "StartMatch3";
    static constexpr std::string_view PLAY_BUTTON_PRESSED = "PlayButtonPressed";

    // None until the first menu; from then on there for the whole run.
    static inline Machine* ms_sm = nullptr;
    static DiaryProgressTracker* ProgressTracker() { return ms_progress; }
    static DiaryUnlockInfo* UnlockInfo() { return ms_unlockInfo; }
    static bool IsInState(EDiaryManagerState state) { return ms_sm && ms_sm->GetCurrentState() == int(state); }
    // Once a frame.
    static void UpdateSM();

    // The chapter of the latest day, or none.
    static const DiaryChapterListChapter* GetLatestChapter();
    static bool NewDayIsAvailable();

    DiaryHandler* GetDiaryHandler() const;
    // The title card of the latest day, before its page.
    void ShowTransition(engine::Delegate<> whenItGoes);
    bool IsDiaryVisible() const;
    bool IsDiaryActive() const;
    // The title card of a new day is there.
    bool IsShowingTransition() const;
    void EnableDiary(bool enable);
    void HideDiary();

    // Pays one task after the other as long as the stars last.
    void AdvanceMetagame(engine::Delegate<> complete, engine::Delegate<> failure);
    void TriggerEndOfDayChoreography();
    bool IsInChoreographyFlow() const { return m_inChoreographyFlow; }

    void WhenCreated() override;
    void WhenDestroyed() override;

    // The player wants a level, and stars are spent first: it then starts by itself.
    bool m_pendingPlay = false;

private:
    class StoryOfTheRun;

    void TaskClaimed();
    void ClaimFailed();
    void BuildChoreography(const AnimControlDanceSequence& dance, const DiaryDayWithProgress& day);
    bool ChoreographyFinished();
    engine::Routine EndChoreographyOnTap(engine::Ref<AnimControlDanceSequence> dance);
    engine::Routine EndChoreography();

    static inline DiaryProgressTracker* ms_progress = nullptr;
    static inline DiaryUnlockInfo* ms_unlockInfo = nullptr;

    engine::Ref<DiaryHandler> m_diaryHandler;
    engine::Ref<engine::SceneObject> m_diary; // with its popup
    engine::Ref<engine::SceneObject> m_diaryBook;
    engine::Ref<DiaryTransitionScreen> m_transitionScreen;
    engine::Ref<PlayMenuAudio> m_menuAudio;
    engine::Ref<DiaryRewardUtils> m_diaryRewardUtils;
    engine::Ref<DiaryPlacement> m_diaryPlacement;

    engine::Delegate<> m_complete; // of the claims that run
    engine::Delegate<> m_failure;
    bool m_inChoreographyFlow = false;
    std::string m_finishedKey;                // that ends the dance
    engine::Ref<Choreography> m_choreography; // made for the day
};

} // namespace game
