/*
 * Keeps the story's machine, progress and unlock data in a singleton that outlives the menus, and
 * gives the machine the present menu's manager as its parent. The statics point into that
 * singleton, which the first manager creates. UpdateSM ticks the machine only while it has a
 * parent, but messages from the bus reach it without one. Stars are spent in a chain of claims,
 * where each success starts the next. A day ends with a dance that is prepared, started, ended by
 * a message, and followed by a pause before the interface returns.
 */
#include "diary/DiaryManager.h"

#include "dance/AnimControlDanceSequence.h"
#include "dance/DanceStepManager.h"
#include "diary/DiaryHandler.h"
#include "diary/DiaryInputBlocker.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryPlacement.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryRewardUtils.h"
#include "diary/DiaryStates.h"
#include "diary/DiaryTransitionScreen.h"
#include "diary/DiaryUnlockInfo.h"
#include "diary/OutfitEnvironmentTracker.h"
#include "diary/PlayMenuAudio.h"
#include "engine/canvas/Input.h"
#include "framework/GeneralHelpers.h"
#include "framework/ParseEnum.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AudioHandler.h"
#include "services/SceneController.h"

namespace game {

namespace {

constexpr double kDanceToBeSeen = 2; // before a tap ends it
constexpr double kPauseAfterDance = 1;

// For who fades the menu's interface.
constexpr std::string_view kFadeOut = "FADEOUT_ALL_UI";
constexpr std::string_view kFadeIn = "FADEIN_ALL_UI";

} // namespace

// What stays while menus come and go.
class DiaryManager::StoryOfTheRun final : public Singleton<StoryOfTheRun> {
public:
    static void Describe(engine::Describer<StoryOfTheRun>& type) { type.Base<Component>(); }

    void WhenCreated() override {
        // DiaryManager's statics point into the optionals below. They are set before the machine
        // enters its first state, so its handlers can find them.
        ms_unlockInfo = &m_unlockInfo.emplace();
        ms_progress = &m_progress.emplace();
        LevelStory::Current = ms_progress;
        ms_sm = &m_machine.emplace(nullptr);
        ms_sm->SetStateHandlers(MakeDiaryStates());
        InstantMessageSystem::AddListener(LevelStory::MATCH3_COIN_REWARD_COMPLETE,
                                          engine::Bind<&StoryOfTheRun::RewardComplete>(this));
        InstantMessageSystem::AddListener(LevelStory::MATCH3_REWARD_APPLY_TRANSACTION,
                                          engine::Bind<&StoryOfTheRun::RewardApplied>(this));
        InstantMessageSystem::AddListener(LevelStory::MATCH3_FAILED, engine::Bind<&StoryOfTheRun::LevelFailed>(this));
        ms_sm->SetState(int(EDiaryManagerState::Initial));
        // Comes last because ProfileLoaded uses the tracker and the machine made above.
        PlayerManager::Instance()->AddOnLoadCallback(engine::Bind<&StoryOfTheRun::ProfileLoaded>(this));
    }

    void WhenDestroyed() override {
        InstantMessageSystem::RemoveListener(LevelStory::MATCH3_COIN_REWARD_COMPLETE,
                                             engine::Bind<&StoryOfTheRun::RewardComplete>(this));
        InstantMessageSystem::RemoveListener(LevelStory::MATCH3_REWARD_APPLY_TRANSACTION,
                                             engine::Bind<&StoryOfTheRun::RewardApplied>(this));
        InstantMessageSystem::RemoveListener(LevelStory::MATCH3_FAILED, engine::Bind<&StoryOfTheRun::LevelFailed>(this));
        // Otherwise the statics would point at members that are gone. Code that may run later,
        // such as DiaryManager::WhenDestroyed, tests ms_sm for null.
        LevelStory::Current = nullptr;
        ms_sm = nullptr;
        ms_progress = nullptr;
        ms_unlockInfo = nullptr;
    }

private:
    // The story goes on from where it is in this save, and in its own place.
    void ProfileLoaded() {
        m_outfits.Forget();
        m_progress->Initialise();
        if (DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance())
            levels->ResetToNextLevel();
        if (SceneController* const scenes = SceneController::Instance())
            scenes->ChangeEnvironment({}, SceneController::EnvironmentRequestor::TournamentOrReplay);
        // Comes after the tracker is initialised again, so that Initial isn't entered with the
        // progress of the save before.
        m_machine->SetState(int(EDiaryManagerState::Initial));
    }
    // Works even while the machine has no parent and UpdateSM lets it rest, as during a level.
    bool Tell(std::string_view message) {
        m_machine->OnMessage(message);
        return false; // others may care too
    }
    bool RewardComplete() { return Tell(LevelStory::MATCH3_COIN_REWARD_COMPLETE); }
    bool RewardApplied() { return Tell(LevelStory::MATCH3_REWARD_APPLY_TRANSACTION); }
    bool LevelFailed() { return Tell(LevelStory::MATCH3_FAILED); }

    std::optional<DiaryUnlockInfo> m_unlockInfo;
    std::optional<DiaryProgressTracker> m_progress;
    std::optional<Machine> m_machine;
    OutfitEnvironmentTracker m_outfits;
};

void DiaryManager::Describe(engine::Describer<DiaryManager>& type) {
    type.Base<Component>()
        .Field<&DiaryManager::m_diaryHandler>("m_diaryHandler")
        .Field<&DiaryManager::m_diary>("m_diary")
        .Field<&DiaryManager::m_diaryBook>("m_diaryBook")
        .Field<&DiaryManager::m_transitionScreen>("m_transitionScreen")
        .Field<&DiaryManager::m_menuAudio>("m_menuAudio")
        .Field<&DiaryManager::m_diaryRewardUtils>("m_diaryRewardUtils")
        .Field<&DiaryManager::m_diaryPlacement>("m_diaryPlacement")
        .Action("EnableDiary", &DiaryManager::EnableDiary);
}

void DiaryManager::WhenCreated() {
    if (!RegisterInstance())
        return;
    if (!m_menuAudio)
        m_menuAudio = GetComponent<PlayMenuAudio>();
    if (!m_diaryHandler)
        m_diaryHandler = GetComponent<DiaryHandler>();
    // Called for its effect: the first menu creates the story here, and with it ms_sm, which is
    // used below without a test.
    StoryOfTheRun::Instance();
    if (m_diary && m_diary->IsActiveSelf()) {
        HideDiary();
        if (m_diaryHandler)
            m_diaryHandler->EnableInputBlocker(false);
    }
    if (m_diaryPlacement)
        m_diaryPlacement->AllowEnable = true;
    // From here on UpdateSM can tick the machine for this menu, so the references are filled in
    // before.
    ms_sm->SetParent(this);
}

void DiaryManager::WhenDestroyed() {
    // What was going on here can't end any more: the next menu looks again at what is to be done.
    using enum EDiaryManagerState;
    if (ms_sm && (IsInState(Rewards) || IsInState(UpdateStringOfPearls) || IsInState(EndOfDayChoreography)))
        ms_sm->SetState(int(Initial));
    // A claim that still runs can't lift its block on the input once this manager is gone, so it
    // is lifted here.
    DiaryInputBlocker::Disable(DiaryInputBlocker::AdvanceMetagame);
}

void DiaryManager::UpdateSM() {
    if (ms_sm && ms_sm->GetParent())
        ms_sm->Update();
}

const DiaryChapterListChapter* DiaryManager::GetLatestChapter() {
    return ms_progress && ms_progress->Initialised() ? ms_unlockInfo->GetChapter(ms_progress->LatestDayID().ChapterID) : nullptr;
}

bool DiaryManager::NewDayIsAvailable() {
    bool endOfDiary;
    return ms_progress && ms_progress->GetNextDay(ms_progress->LatestDayID(), endOfDiary);
}

DiaryHandler* DiaryManager::GetDiaryHandler() const {
    return m_diaryHandler.Get();
}

bool DiaryManager::IsDiaryVisible() const {
    return GeneralHelpers::IsEnabled(m_diary.Get());
}

bool DiaryManager::IsDiaryActive() const {
    return m_diaryBook && m_diaryBook->IsActiveInHierarchy();
}

bool DiaryManager::IsShowingTransition() const {
    return m_transitionScreen && m_transitionScreen->IsShowingTransition();
}

void DiaryManager::ShowTransition(engine::Delegate<> whenItGoes) {
    if (!m_transitionScreen)
        return;
    m_transitionScreen->GetObject().SetActive(true);
    m_transitionScreen->ShowTransition(0, std::move(whenItGoes));
}

void DiaryManager::EnableDiary(bool enable) {
    if (!enable)
        return HideDiary();
    GeneralHelpers::EnableObject(m_transitionScreen.Get(), IsShowingTransition()); // a card that goes fades below the book
    GeneralHelpers::Enable(m_diary.Get(), true);
}

void DiaryManager::HideDiary() {
    if (Popup* const popup = m_diary ? m_diary->GetComponent<Popup>() : nullptr; popup && popup->IsRegistered())
        popup->Close();
    GeneralHelpers::EnableObject(m_transitionScreen.Get(), false);
    GeneralHelpers::Enable(m_diary.Get(), false);
}

// Pays one task per call: TaskClaimed calls it again until the tracker finds no task that can be
// completed, and then complete runs. If tasks cost 1, 2 and 3 and there are 4 stars, two are
// claimed and one star is left. With nothing to pay, complete runs at once.
void DiaryManager::AdvanceMetagame(engine::Delegate<> complete, engine::Delegate<> failure) {
    bool completable;
    const auto task = ms_progress->NextIncompleteTask(completable);
    if (!completable || !m_diaryRewardUtils)
        return complete();
    m_complete = std::move(complete);
    m_failure = std::move(failure);
    Transaction transaction(TransactionType::DiaryReward, TransactionEnvironment::Diary);
    ms_progress->InitDiaryTaskTransaction(transaction, *task);
    transaction.items.emplace_back(PlayerProfile::ms_StarsID, 0, task->task->Cost);
    // Set before the claim, since an answer given at once would lift the block first and then
    // leave the input blocked.
    DiaryInputBlocker::Enable(DiaryInputBlocker::AdvanceMetagame);
    m_diaryRewardUtils->OnClaimTaskReward(*task, std::move(transaction), engine::Bind<&DiaryManager::TaskClaimed>(this),
                                          engine::Bind<&DiaryManager::ClaimFailed>(this));
}

void DiaryManager::TaskClaimed() {
    DiaryInputBlocker::Disable(DiaryInputBlocker::AdvanceMetagame);
    InstantMessageSystem::SendMessage(DiaryProgressTracker::TODAY_UPDATED);
    // The members are copied into the parameters, so moving those back into the members loses
    // nothing.
    AdvanceMetagame(m_complete, m_failure);
}

// Ends the chain without calling complete; tasks claimed earlier in it stay claimed.
void DiaryManager::ClaimFailed() {
    DiaryInputBlocker::Disable(DiaryInputBlocker::AdvanceMetagame);
    m_failure();
}

void DiaryManager::TriggerEndOfDayChoreography() {
    ms_progress->SendCampaignStepAnalytic("ChoreographyStarted");
    auto* const dance = engine::FindComponentOfType<AnimControlDanceSequence>();
    const DiaryDayWithProgress* const day = ms_progress->LatestDayData();
    // Leaves m_inChoreographyFlow false, so there is no dance to wait for. The interface is faded
    // out only after this test, because EndChoreography wouldn't run to bring it back.
    if (!dance || !day)
        return;
    InstantMessageSystem::SendMessage(kFadeOut);
    const DiaryChapterListChapter* const chapter = GetLatestChapter();
    // On the chapter's last day nothing is built: the null m_choreography is passed to the dance,
    // and later tells ChoreographyFinished which ending this is.
    const bool isLastOfChapter = chapter && !chapter->Days.empty() && chapter->Days.back().Day == day->config->DayNumber;
    if (!isLastOfChapter)
        BuildChoreography(*dance, *day);
    m_inChoreographyFlow = true;
    // Kept because RemoveListener needs the same key later. The listener is in place before the
    // dance starts, so that a quick end isn't missed.
    m_finishedKey = AnimControlDanceSequence::GetFinishedInstantMessageKey(dance->GetID());
    InstantMessageSystem::AddListener(m_finishedKey, engine::Bind<&DiaryManager::ChoreographyFinished>(this));
    if (!dance->BeginDanceSequence(m_choreography.Get())) { // the couple is busy
        // Takes the ordinary end, so the listener is removed and the interface comes back after
        // the pause.
        ChoreographyFinished();
        return;
    }
    if (m_menuAudio)
        m_menuAudio->PlayEndOfDayMusic();
    StartRoutine(EndChoreographyOnTap(dance));
}

engine::Routine DiaryManager::EndChoreographyOnTap(engine::Ref<AnimControlDanceSequence> dance) {
    co_yield engine::Seconds(kDanceToBeSeen);
    // Taps in the first two seconds aren't looked at. The reference is tested every frame, as the
    // dance may go between two of them.
    while (m_inChoreographyFlow && dance && dance->IsSequenceActive() && !engine::Input::WasPressed())
        co_yield engine::NextFrame();
    if (m_inChoreographyFlow && dance)
        dance->SkipSequence();
}

// What the couple learnt today, in a dance of its own.
void DiaryManager::BuildChoreography(const AnimControlDanceSequence& dance, const DiaryDayWithProgress& day) {
    m_choreography = &GetObject().AddComponent<Choreography>();
    std::vector<Choreography::ChoreographyStage>& stages = m_choreography->m_sequence;
    // Copies the stages, so the dance's own intro and outro stay as they are; a missing part adds
    // nothing.
    const auto append = [&](engine::Ref<Choreography> part) {
        if (part)
            stages.insert(stages.end(), part->m_sequence.begin(), part->m_sequence.end());
    };
    append(dance.EndOfDayChoreographyIntro());
    for (const DiaryTaskProgress& task : day.tasks)
        for (const DiaryReward& reward : task.rewards) {
            const DanceStepDefinition* const step =
                reward.Type == "Dance" ? DanceStepManager::Instance().GetDefinition(reward.ItemID) : nullptr;
            // Steps follow the order of tasks and rewards; unknown ones and those of another dance
            // are dropped. If a day gives two steps of its own dance and one of another, the
            // result is intro, two steps, outro.
            if (step && GetEnumName(step->danceType) == day.config->DanceType)
                stages.push_back(Choreography::ChoreographyStage::Step(step->animationStepIndex));
        }
    append(dance.EndOfDayChoreographyOutro());
}

bool DiaryManager::ChoreographyFinished() {
    InstantMessageSystem::RemoveListener(m_finishedKey, engine::Bind<&DiaryManager::ChoreographyFinished>(this));
    // Has to be read before the choreography is cleared below.
    const bool isEndOfChapter = !m_choreography; // whose dance is not made of the day's steps
    engine::Destroy(m_choreography.Get());
    m_choreography = nullptr;
    if (isEndOfChapter)
        AudioHandler::Play("music_chapter_end");
    else if (m_menuAudio)
        m_menuAudio->PlayAudioRequest();
    StartRoutine(EndChoreography());
    return false;
}

engine::Routine DiaryManager::EndChoreography() {
    co_yield engine::Seconds(kPauseAfterDance);
    InstantMessageSystem::SendMessage(kFadeIn);
    ms_progress->SendCampaignStepAnalytic("ChoreographyEnded");
    // Cleared last, so that code polling it goes on only after the pause and the message that
    // brings back the interface.
    m_inChoreographyFlow = false;
}

} // namespace game
