/*
 * Runs the diary as a set of states that hand over to one another. The first waits until the scene
 * and the progress are there and picks where to go on; from there it goes through the day's page,
 * the news in the menu and the wait for the play button to the level and its rewards. Once the
 * day's tasks are done, the closing dance leads to the next day and its page. A press of play
 * travels through the rewards in m_pendingPlay, and pearls that the level freezes are freed by
 * whichever state follows the payment.
 */
#include "diary/DiaryStates.h"

#include "backend/NetUtil.h"
#include "dance/AnimControlMain.h"
#include "diary/DiaryChapterList.h"
#include "diary/DiaryFeatures.h"
#include "diary/DiaryHandler.h"
#include "diary/DiaryInputBlocker.h"
#include "diary/DiaryLevelInfoManager.h"
#include "diary/DiaryLevelPearls.h"
#include "diary/DiaryNarrative.h"
#include "diary/DiaryPlayButton.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "framework/InstantMessageSystem.h"
#include "framework/TimeUtil.h"
#include "menu/AppUpgradeManager.h"
#include "menu/MenuController.h"
#include "player/PlayerManager.h"
#include "player/PlayerProfile.h"
#include "services/AdvertManager.h"
#include "services/SceneController.h"
#include "ui/PopupManager.h"
#include "ui/TutorialServices.h"

#include <algorithm>

namespace game {

namespace {

using Diary = engine::Ref<DiaryManager>;
using EState = DiaryManager::EDiaryManagerState;

// Seconds. The news wait this long on entry, and twice as long after something has covered the
// scene.
constexpr float kPauseBeforePopups = 0.5f;

// Coins belong to their counter, not to the next popup.
bool IsRewardOnItsWay() {
    const PopupManager* const popups = PopupManager::Instance();
    return AdvertManager::IsShowingAdvert() || (popups && popups->IsCurrencyFlying());
}

// The task itself is of no interest here, just the flag that the tracker fills in. The tracker has
// to exist.
bool CanCompleteNextTask() {
    bool completable;
    DiaryManager::ProgressTracker()->NextIncompleteTask(completable);
    return completable;
}

void FreezePearls(bool freeze) {
    if (DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance())
        levels->FreezePearls(freeze);
}

// The flag goes first, so that the update already works with the new value.
void HighlightPearl(bool highlight) {
    DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance();
    if (!levels)
        return;
    levels->HighlightPearl(highlight);
    levels->UpdatePearls();
}

DiaryLevelPearls* FindPearls() {
    const DiaryLevelInfoManager* const levels = DiaryLevelInfoManager::Instance();
    return levels ? levels->Pearls() : nullptr;
}

// A menu without pearls has nothing to wait for.
bool ArePearlsAtRest() {
    const DiaryLevelPearls* const pearls = FindPearls();
    return !pearls || !pearls->Busy();
}

// The menu's bars come and go with its shield.
void OpenMenu() {
    DiaryInputBlocker::Disable(DiaryInputBlocker::DiaryManagerStates);
}
void CloseMenu() {
    DiaryInputBlocker::Enable(DiaryInputBlocker::DiaryManagerStates);
}

// Each return in UpdateState is a wait: the checks run again on the next frame, and the first
// frame that passes them all picks the next state.
class InitialState final : public DiaryManagerState {
    void EnterState(Diary) override {
        m_appUpgradeActive = m_isStoryMissing = false;
        CloseMenu();
    }
    void UpdateState(Diary) override {
        DiaryProgressTracker& progress = *DiaryManager::ProgressTracker();
        if (SceneController::IsLoading())
            return;
        if (!progress.Initialised())
            return OpenMenuWithoutStory();
        // The story can be read after all, so the menu that was opened in its absence closes again
        // before anything else happens.
        if (std::exchange(m_isStoryMissing, false))
            CloseMenu();
        if (IsThankingForUpgrade())
            return;
        // A finished day goes before rewards, and rewards go before the page. The page is left for
        // a day that has not been shown yet.
        if (progress.AreAllTasksComplete() && DiaryManager::NewDayIsAvailable())
            SetState(EState::EndOfDayChoreography);
        else if (CanCompleteNextTask())
            SetState(EState::Rewards);
        else
            SetState(IsNewDay(progress.LatestDayID()) ? EState::ShowDiary : EState::SpamPlayerWithPopups);
    }

    // Its files are missing or damaged. The player has the rest of the game until they are there again.
    void OpenMenuWithoutStory() {
        // Without a profile the flag stays unset, because the second half is not evaluated. So the
        // error is logged and the menu opened once, on the first frame that has a profile.
        if (!PlayerManager::CurrentProfile() || std::exchange(m_isStoryMissing, true))
            return;
        engine::LogError("The story can't be told: its chapters or the player's day can't be read");
        OpenMenu();
    }

    // Players who have updated the game get something for it first.
    bool IsThankingForUpgrade() {
        AppUpgradeManager* const upgrades = AppUpgradeManager::Instance();
        const bool isNeeded = upgrades && PopupManager::Instance() && upgrades->UpgradeNeeded();
        // The flag keeps the upgrade from being triggered on every frame, while the state goes on
        // waiting until it is no longer needed.
        if (isNeeded && !std::exchange(m_appUpgradeActive, true))
            upgrades->TriggerUpgrades({});
        return isNeeded;
    }
    // Compares with the day that ShowDiaryState noted when it was left. With {"1", 1} noted, {"1",
    // 2} is new; {"1", 1} itself is not, even if nothing was ever noted.
    static bool IsNewDay(const DiaryDayID& today) {
        const DiarySettings& settings = PlayerManager::CurrentProfile()->DiarySettings;
        return today != DiaryDayID{settings.TransitionShownChapter, settings.TransitionShownDay} && today != DiaryDayID{"1", 1};
    }

    bool m_appUpgradeActive = false;
    bool m_isStoryMissing = false;
};

// The page can be opened by the card's callback or by UpdateState, whichever comes first.
// m_isPageShown is what keeps it from opening twice.
class ShowDiaryState final : public DiaryManagerState, public engine::Object {
    void EnterState(Diary diary) override {
        m_isPageShown = false;
        m_sight = 0;
        InstantMessageSystem::SendMessage("OpenSocial");
        // At the end of the diary there is no card and so no callback; UpdateState then opens the
        // page by itself.
        if (diary && !DiaryManager::ProgressTracker()->EndOfDiary())
            diary->ShowTransition(engine::Bind<&ShowDiaryState::TurnToPage>(this));
    }
    void UpdateState(Diary diary) override {
        // The order matters: IsLookingAround counts its time down when asked, so that time runs
        // only while no popup and no card is in the way.
        if (PopupManager::IsAnyOpen() || diary->IsShowingTransition() || IsLookingAround())
            return;
        if (!std::exchange(m_isPageShown, true))
            return diary->EnableDiary(true);
        // Reached on the first free frame after the page was asked for.
        if (CanCompleteNextTask())
            SetState(EState::Rewards);
        else
            SetNextState();
    }
    // The day is noted on leaving, not on entering. If the stay is cut short, the day still counts
    // as new at the next start.
    void ExitState(Diary) override {
        PlayerProfile* const profile = PlayerManager::CurrentProfile();
        if (!profile)
            return;
        const DiaryDayID today = DiaryManager::ProgressTracker()->LatestDayID();
        profile->DiarySettings.TransitionShownChapter = today.ChapterID;
        profile->DiarySettings.TransitionShownDay = today.DayNumber;
    }

    // The day on which the story comes to a place for the first time.
    static bool IsFirstSight(const DiaryDayID& today) {
        const DiaryChapterListChapter* const chapter = DiaryManager::GetLatestChapter();
        if (!chapter || today.DayNumber != 1)
            return false;
        const auto& chapters = DiaryManager::UnlockInfo()->GetChapterList().Chapters;
        // Finds the first chapter that plays in this scene. If chapters 1 and 3 share a scene, day
        // 1 of chapter 3 finds chapter 1 and is no first sight. The latest chapter has to be part
        // of this list, as the result is used without a check.
        return std::ranges::find(chapters, chapter->EnvironmentScene, &DiaryChapterListChapter::EnvironmentScene)->ChapterID ==
               today.ChapterID;
    }
    // The page comes over the card, so that nothing else is seen between the two.
    void TurnToPage() {
        // LookAround comes first because it starts the tour. If there is a tour or an open popup,
        // the flag stays unset and UpdateState opens the page later.
        if (!LookAround() && !PopupManager::IsAnyOpen() && !std::exchange(m_isPageShown, true))
            DiaryManager::Instance()->EnableDiary(true);
    }
    // In a new place the couple shows the player around before anybody reads.
    bool LookAround() {
        AnimControlMain* const dancers = AnimControlMain::Instance();
        if (!dancers || !IsFirstSight(DiaryManager::ProgressTracker()->LatestDayID()))
            return false;
        m_sight = 3.5f;
        InstantMessageSystem::SendMessage("FADEOUT_ALL_UI");
        dancers->FrontEndIntroAnim();
        return true;
    }
    // The message that brings the UI back goes out once, on the frame in which the time runs out;
    // later calls stop at the first test.
    bool IsLookingAround() {
        if (m_sight <= 0)
            return false;
        m_sight -= engine::Clock::GetDeltaTime();
        if (m_sight <= 0)
            InstantMessageSystem::SendMessage("FADEIN_ALL_UI");
        return m_sight > 0;
    }

    bool m_isPageShown = false;
    float m_sight = 0; // seconds that are left of it
};

class SpamPlayerWithPopupsState final : public DiaryManagerState {
public:
    // Since the player was told the news.
    static bool HasNewDayBegun() { return ms_day != GetToday(); }

private:
    // Cut down to midnight, so that 09:15 and 23:50 of one date are equal and 00:05 of the next is
    // not.
    static LocalDateTime GetToday() { return std::chrono::floor<std::chrono::days>(TimeUtil::LocalTime()); }

    void EnterState(Diary diary) override {
        m_subState = 0;
        m_time = 0;
        OpenMenu();
        // m_pendingPlay is left set here; ReadyToPlayLevelState uses it up and starts the level.
        if (diary && diary->m_pendingPlay)
            SetNextState();
    }
    void UpdateState(Diary) override {
        if (PopupManager::IsSceneCovered() || IsRewardOnItsWay()) {
            // Starting below zero makes the wait a full second after the scene is free again: 0.5
            // to get back to zero and 0.5 to reach the limit.
            m_time = -kPauseBeforePopups;
            return;
        }
        // The time isn't reset after a step. One that shows nothing is followed by the next on the
        // very next frame, while one that covers the scene sets the time back above.
        m_time += engine::Clock::GetDeltaTime();
        if (m_time >= kPauseBeforePopups)
            ShowNext();
    }

    // Whoever wants to play doesn't wait for what the menu has to say.
    void OnMessage(Diary diary, std::string_view message) override {
        if (message != DiaryManager::PLAY_BUTTON_PRESSED || !diary)
            return;
        SetNextState();
        // Sent through the machine once more after the change of state, so that the next state
        // gets the press. The other way round it would come back here.
        DiaryManager::ms_sm->OnMessage(message);
    }

    void ShowNext() {
        using enum DiaryFeatures::News;
        // The step is counted before it runs, so none is repeated within one stay.
        switch (m_subState++) {
        case 0:
            // The date is taken at the start of the round. If midnight passes while the news are
            // shown, the new date still differs from the noted one and gets its own round.
            m_day = NetUtil::IsConnectedToNetwork() ? GetToday() : ms_day; // without one there is no present
            return DiaryFeatures::Get().TryShow(DailyReward);
        case 1:
            return DiaryFeatures::Get().TryShow(SeasonalReward);
        case 2:
            return AskForName();
        case 3:
            return DiaryFeatures::Get().TryShow(Offer);
        case 4:
            return DiaryFeatures::Get().TryShow(Cup);
        default:
            // A player who presses play earlier doesn't get this far, so the day stays new and
            // ReadyToPlayLevelState comes back for the rest.
            if (NetUtil::IsConnectedToNetwork()) // or the present may not have come
                ms_day = m_day;
            SetNextState();
        }
    }
    // Asks from the first completed level on, and again in each later round for as long as the
    // name is empty.
    static void AskForName() {
        DiaryNarrative* const narrative = DiaryNarrative::Instance();
        const PlayerProfile* const profile = PlayerManager::CurrentProfile();
        if (narrative && profile && profile->Name.empty() && DiaryManager::ProgressTracker()->CompletedLevels() >= 1)
            narrative->OpenNameEntryPopup();
    }

    static inline LocalDateTime ms_day;
    LocalDateTime m_day; // whose news are being told
    int m_subState = 0;
    float m_time = 0;
};

// The place where the menu rests. Scrolling and the menu's bars are switched on at entry and off
// again at exit.
class ReadyToPlayLevelState final : public DiaryManagerState {
    void EnterState(Diary diary) override {
        DiaryLevelPearls::ms_allowScroll = true;
        if (DiaryNarrative* const narrative = DiaryNarrative::Instance())
            narrative->CheckForNewTaskNarrative();
        OpenMenu();
        const PlayerProfile* const profile = PlayerManager::CurrentProfile();
        // The exchange uses the press up, so it starts one level and not another at the next
        // visit. The cloud sync is left for visits that don't go straight into a level, and needs
        // something in the log to send.
        if (diary && std::exchange(diary->m_pendingPlay, false))
            DiaryPlayButton::TriggerMatch3();
        else if (profile && profile->Inventory.TransactionLogLength() > 0)
            PlayerManager::Instance()->CloudSync(false);
    }
    // Who only looks in each evening finds the day's presents too, on whatever page, once there is a network for them.
    void UpdateState(Diary) override {
        // Ends once the news state has noted today's date. It does so with a network, which is why
        // the network is asked for here too; otherwise the two states would send the player back
        // and forth.
        if (SpamPlayerWithPopupsState::HasNewDayBegun() && MenuController::IsFree() && !TutorialServices::Get().IsRunning() &&
            NetUtil::IsConnectedToNetwork())
            SetState(EState::SpamPlayerWithPopups);
    }
    void ExitState(Diary) override {
        DiaryLevelPearls::ms_allowScroll = false;
        CloseMenu();
    }
    // The button alone doesn't leave this state for the level; START_MATCH3 does.
    void OnMessage(Diary diary, std::string_view message) override {
        if (message == DiaryManager::START_MATCH3)
            SetNextState();
        else if (message == DiaryManager::PLAY_BUTTON_PRESSED && diary)
            PlayButtonPressed(*diary);
    }

    // A task that can be completed goes first, and the press is kept for afterwards. With open
    // tasks that can't be paid yet, or at the end of the diary, a level starts at once. What
    // remains is a finished day with another to come, which gets its closing dance.
    void PlayButtonPressed(DiaryManager& diary) {
        const DiaryProgressTracker& progress = *DiaryManager::ProgressTracker();
        diary.m_pendingPlay = CanCompleteNextTask();
        if (diary.m_pendingPlay)
            SetState(EState::Rewards);
        else if (!progress.AreAllTasksComplete() || progress.EndOfDiary())
            DiaryPlayButton::TriggerMatch3();
        else
            SetState(EState::EndOfDayChoreography);
    }
};

class Match3State final : public DiaryManagerState {
    void OnMessage(Diary, std::string_view message) override {
        // Frozen from here on, so that the pearls don't run ahead of the rewards. They stay frozen
        // on the way into the rewards and are freed below if there are none.
        if (message == LevelStory::MATCH3_REWARD_APPLY_TRANSACTION)
            return FreezePearls(true);
        if (message == LevelStory::MATCH3_FAILED)
            return SetState(EState::SpamPlayerWithPopups);
        if (message != LevelStory::MATCH3_COIN_REWARD_COMPLETE)
            return;
        const PlayerProfile* const profile = PlayerManager::CurrentProfile();
        // Two phones that win the last level at the same time leave a star that nothing costs any more.
        if (profile && profile->GetStars() >= 1 && !DiaryManager::ProgressTracker()->EndOfDiary())
            return SetNextState();
        FreezePearls(false);
        SetState(EState::SpamPlayerWithPopups);
    }
};

// Its steps are called back, possibly at once. Each asks whether it is still its turn.
class RewardsState final : public DiaryManagerState, public engine::Object {
    // PearlsAtRest and PayTasks are worked off by UpdateState; CompletePearl and Paying wait for a
    // callback.
    enum class Step { PearlsAtRest, CompletePearl, PayTasks, Paying };

    void EnterState(Diary) override {
        m_step = Step::PearlsAtRest;
        // What the story gives belongs to its own place: the player may have danced an old level somewhere else.
        if (SceneController* const scenes = SceneController::Instance(); scenes && CanCompleteNextTask())
            scenes->ChangeEnvironment({}, SceneController::EnvironmentRequestor::TournamentOrReplay);
    }
    // A callback that comes after the exit finds neither CompletePearl nor Paying and does
    // nothing.
    void ExitState(Diary) override { m_step = Step::PearlsAtRest; }
    void UpdateState(Diary diary) override {
        if (m_step == Step::PearlsAtRest && !SceneController::IsLoading() && ArePearlsAtRest()) {
            // Set before the call, since the callback may come at once. It would be ignored in the
            // old step, and the state would wait forever.
            m_step = Step::CompletePearl;
            if (DiaryLevelPearls* const pearls = FindPearls())
                pearls->MarkCurrentLevelAsCompleted(engine::Bind<&RewardsState::PearlIsComplete>(this));
            else
                PearlIsComplete();
        } else if (m_step == Step::PayTasks) {
            // Moved on first for the same reason, and so that the next frame doesn't start a
            // second payment.
            m_step = Step::Paying;
            diary->AdvanceMetagame(engine::Bind<&RewardsState::Complete>(this), engine::Bind<&RewardsState::Fail>(this));
        }
    }

    void PearlIsComplete() {
        if (m_step == Step::CompletePearl)
            m_step = Step::PayTasks;
    }
    // With tasks left, a kept press of play stays valid and starts the level after the pearls. At
    // the end of the day it is dropped, because the dance and the new page come first.
    void Complete() {
        if (m_step != Step::Paying)
            return;
        if (!DiaryManager::ProgressTracker()->AreAllTasksComplete())
            return SetState(EState::UpdateStringOfPearls);
        ForgetPlay();
        SetState(EState::EndOfDayChoreography);
    }
    void Fail() {
        if (m_step != Step::Paying)
            return;
        ForgetPlay();
        // This way leads past UpdateStringOfPearlsState, so the pearls have to be freed here.
        FreezePearls(false);
        SetState(EState::SpamPlayerWithPopups);
    }
    static void ForgetPlay() {
        if (DiaryManager* const diary = DiaryManager::Instance())
            diary->m_pendingPlay = false;
    }

    Step m_step = Step::PearlsAtRest;
};

// Frees the pearls without highlight, waits until they have come to rest, and then highlights
// again.
class UpdateStringOfPearlsState final : public DiaryManagerState {
    void EnterState(Diary) override {
        DiaryLevelPearls::ms_allowScroll = true;
        FreezePearls(false);
        HighlightPearl(false);
    }
    void UpdateState(Diary) override {
        if (!ArePearlsAtRest())
            return;
        HighlightPearl(true);
        SetState(EState::SpamPlayerWithPopups);
    }
};

// Takes at most one step per frame. So the dance is asked whether it is still running on the frame
// after it was triggered at the earliest.
class EndOfDayChoreographyState final : public DiaryManagerState {
    enum class Step { Reward, Dance, Page, ReadPage, NextDay };

    void EnterState(Diary) override {
        m_step = Step::Reward;
        // RewardsState may come here directly with the pearls still frozen.
        FreezePearls(false);
        HighlightPearl(true);
    }
    void UpdateState(Diary diary) override {
        const DiaryDayWithProgress* const day = DiaryManager::ProgressTracker()->LatestDayData();
        if (m_step == Step::Reward && !IsRewardOnItsWay()) { // the stage darkens for the dance
            m_step = Step::Dance;
            diary->TriggerEndOfDayChoreography();
        } else if (m_step == Step::Dance && !diary->IsInChoreographyFlow()) {
            m_step = Step::Page;
        } else if (m_step == Step::Page) {
            // A day without closing text, or a menu without a handler, skips the page. ReadPage is
            // therefore entered only with a handler at hand.
            const bool hasPage = day && !day->HasNoOutroText() && diary->GetDiaryHandler();
            if (hasPage) {
                diary->GetDiaryHandler()->SetShowOutroText(true);
                diary->EnableDiary(true);
            }
            m_step = hasPage ? Step::ReadPage : Step::NextDay;
        } else if (m_step == Step::ReadPage && !(diary->IsDiaryVisible() && PopupManager::IsAnyOpen())) {
            // The next card covers it as it goes.
            diary->GetDiaryHandler()->SetShowOutroText(false);
            m_step = Step::NextDay;
        } else if (m_step == Step::NextDay) {
            // The day has to change before the state does, because ShowDiaryState shows the card
            // of the latest day as it is entered.
            DiaryManager::ProgressTracker()->StartNextDiaryDay();
            SetState(EState::ShowDiary);
        }
    }

    Step m_step = Step::Reward;
};

template <class... States>
std::vector<std::unique_ptr<DiaryManagerState>> MakeStates() {
    // The pointers can't be copied out of an initializer list, so they are pushed one by one. The
    // fold runs from left to right and keeps the order of the template arguments.
    std::vector<std::unique_ptr<DiaryManagerState>> states;
    (states.push_back(std::make_unique<States>()), ...);
    return states;
}

} // namespace

// A new state needs the same position here as in the enum, or the states after it answer to the
// wrong value.
std::vector<std::unique_ptr<DiaryManagerState>> MakeDiaryStates() {
    return MakeStates<InitialState, ShowDiaryState, SpamPlayerWithPopupsState, ReadyToPlayLevelState, Match3State, RewardsState,
                      UpdateStringOfPearlsState, EndOfDayChoreographyState>();
}

} // namespace game
