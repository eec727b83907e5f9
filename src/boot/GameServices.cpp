/*
 * Joins the lower layers to the rest of the game: each class implements an interface a lower layer
 * calls, and passes the call to the manager or component that does the work. ConnectGameServices
 * creates them and registers their addresses, after connecting the shop and the device services.
 * The adapters hold no data of their own, and look up what they need on each call, because
 * managers and scene components come and go. What a missing manager means differs from method to
 * method, and callers depend on that answer.
 */
#include "boot/GameServices.h"

#include "boot/BootScript.h"
#include "boot/ConnectBackend.h"
#include "boot/DeviceServices.h"
#include "boot/NewPlayer.h"
#include "boot/ShopServices.h"
#include "dance/AnimControlMain.h"
#include "dance/SeasonManager.h"
#include "dance/TimeManager.h"
#include "diary/DiaryFeatures.h"
#include "diary/DiaryInputBlocker.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryPlayButton.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryQuotePage.h"
#include "diary/DiaryUnlockInfo.h"
#include "fashion/CatalogueItem.h"
#include "fashion/CharacterCameraController.h"
#include "fashion/CharacterCostumeSwapper.h"
#include "match3/play/LevelCouple.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "menu/ScreenLocks.h"
#include "player/DiaryServices.h"
#include "player/InventoryServices.h"
#include "rewards/challenges/ChallengesManager.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "services/AnalyticsManager.h"
#include "services/LoadingProgress.h"
#include "services/SceneServices.h"
#include "services/friends/StandInSocialPlatform.h"
#include "shop/InGameRecommendationManager.h"
#include "shop/ShopManager.h"
#include "tournaments/TournamentUIManager.h"
#include "tutorials/FtueHelper.h"
#include "tutorials/FtueManager.h"
#include "ui/I2Tags.h"
#include "ui/LoadingScreenInfo.h"
#include "ui/TextWithTimer.h"
#include "ui/TutorialServices.h"

namespace game {

namespace {

class ForInventory final : public InventoryServices {
    void RecordEconomyEvent(const EconomyEvent& event) override { AnalyticsManager::SendTransaction(event); }
    LivesRules GetLivesRules() override {
        const Match3Settings& settings = Match3Settings::Instance();
        // Read from the settings on each call, so a changed setting takes effect with the next
        // question.
        return {settings.UseLifeSystem, settings.StartMaxLives, settings.EnergyRequiredToPlay};
    }
    std::optional<StoreProduct> LookupIAPProduct(std::string_view id) override {
        const ShopManager* const shop = ShopManager::Instance();
        return shop ? shop->LookupIAPProduct(id) : std::nullopt;
    }
    std::optional<DiaryPosition> GetDiaryPosition() override {
        const DiaryProgressTracker* const progress = DiaryManager::ProgressTracker();
        // A tracker that exists but isn't initialised has no day to report yet, so it counts as no
        // position, just like a missing one.
        if (!progress || !progress->Initialised())
            return {};
        const DiaryDayID today = progress->LatestDayID();
        return DiaryPosition{today.ChapterID, today.DayNumber, progress->CompletedLevels(true)};
    }
};

class ForPlayer final : public DiaryServices {
    bool IsReadyToPlayLevel() override { return DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel); }
    // False only while a tracker exists and isn't initialised. No tracker at all counts as true,
    // the opposite of GetDiaryPosition, which then has nothing to give.
    bool HasProgress() override { return !DiaryManager::ProgressTracker() || DiaryManager::ProgressTracker()->Initialised(); }
    void Update() override { DiaryManager::UpdateSM(); }
    void StartOver() override {
        // Set whether or not there is a tracker, while the migration below needs one that is
        // initialised. The flag is static, so it holds even if no quote page exists yet.
        DiaryQuotePage::ForceShowPoster = true;
        if (DiaryManager::ProgressTracker() && DiaryManager::ProgressTracker()->Initialised())
            DiaryManager::ProgressTracker()->MigrateProgressForNewBundleVersion();
    }
    // Without ms_sm the menu counts as at rest, and the input blocker isn't even asked.
    bool IsMenuAtRest() override { return !DiaryManager::ms_sm || !DiaryInputBlocker::IsBlocking(); }
    bool IsShowingTransition() override {
        const DiaryManager* const diary = DiaryManager::Instance();
        return diary && diary->IsShowingTransition();
    }
    void PlayButtonPressed() override {
        if (auto* const play = engine::FindComponentOfType<DiaryPlayButton>())
            play->OnButtonPressed();
    }
};

class ForCatalogue final : public UnlockServices {
    std::optional<UnlockInfo> GetDiaryUnlockInfo(const CatalogueItem& item) override {
        DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
        return unlocks ? unlocks->GetUnlockInfo(item) : std::nullopt;
    }
    std::optional<UnlockInfo> GetDailyRewardUnlockInfo(const CatalogueItem& item) override {
        const DailyRewardsManager* const calendar = DailyRewardsManager::Instance();
        return calendar ? calendar->GetUnlockInfo(item) : std::nullopt;
    }
    bool IsLockedItemVisible(std::string_view chapterId) override {
        const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
        // Without unlock information a locked item stays hidden.
        return unlocks && unlocks->IsLockedItemVisible(chapterId);
    }
    std::optional<std::string> GetLock(std::string_view chapterType) override {
        const DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
        // The flag, not the text, decides whether there is a lock, so a lock with an empty chapter
        // name still counts. It starts as true, so missing unlock information means no lock.
        // IsDanceStepUnlocked goes the other way and treats missing information as locked.
        bool isUnlocked = true;
        std::string chapter = unlocks ? unlocks->IsChapterTypeLocked(chapterType, isUnlocked) : std::string();
        return isUnlocked ? std::nullopt : std::optional(std::move(chapter));
    }
    bool IsDanceStepUnlocked(std::string_view danceStepId) override {
        DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
        return unlocks && unlocks->IsDanceStepUnlocked(danceStepId);
    }
};

class ForScenes final : public SceneServices {
    // Scene and place ask the same IsPrologueDue, so that "Prologue" goes with "BG_Prologue".
    // Otherwise the base class answers; its name is spelled out because a plain call would come
    // back here without end.
    std::string GetFirstScene() override { return IsPrologueDue() ? "Prologue" : SceneServices::GetFirstScene(); }
    std::string GetFirstPlace() override { return IsPrologueDue() ? "BG_Prologue" : SceneServices::GetFirstPlace(); }
    bool IsBooting() override { return BootScriptStatic::IsBusy(); }
    bool IsLoadingDance() override { return AnimControlMain::Instance() && AnimControlMain::Instance()->LoadingDance(); }
    // A static flag, so it can be set before any swapper exists. Nothing in this class takes it
    // back.
    void AllowCostumeSwaps() override { CharacterCostumeSwapper::Started = true; }
    bool IsSwappingCostumes() override {
        const auto* const swapper = engine::FindComponentOfType<CharacterCostumeSwapper>();
        return swapper && swapper->IsSwapping();
    }
    void EnvironmentChanged(const std::string& /*environment*/) override {
        // The bounds are set up again because those of the previous place need not fit the new
        // one.
        if (CharacterCameraController* const camera = CharacterCameraController::Instance())
            camera->SetupCameraBounds();
    }
    void PrepareEnvironment() override {
        // Time of day first, then the weather. Each has its own check, so a missing TimeManager
        // doesn't keep the season from being set up.
        if (TimeManager* const time = TimeManager::Instance())
            time->CheckTime();
        if (SeasonManager* const season = SeasonManager::Instance())
            season->SetupWeather();
    }
    // Leaving goes out as the message for a failed level, so its listeners can't tell the two
    // apart.
    void TurnBack() override { InstantMessageSystem::SendMessage(LevelStory::MATCH3_FAILED); }
};

class ForLevels final : public LevelCouple {
    DanceType GetCurrentDance() override { return AnimControlMain::GetCurrentDance(); }
};

class ForLoading final : public LoadingProgress {
    void SetProgress(ELoadingBarPhase phase, float progress) override {
        if (LoadingScreenInfo* const info = LoadingScreenInfo::Instance())
            info->SetProgress(phase, progress);
    }
    void SetProgressText(const std::string& text) override {
        if (LoadingScreenInfo* const info = LoadingScreenInfo::Instance())
            info->SetProgressText(text);
    }
    void SetVariable(std::string_view name, const std::string& value) override {
        // The variable belongs to the text object, so both the loading screen and its progress
        // text must exist. Otherwise the value is dropped and not kept for later.
        if (const LoadingScreenInfo* const info = LoadingScreenInfo::Instance(); info && info->GetProgressText())
            I2Tags::Of(*info->GetProgressText()).SetVariable(name, value);
    }
};

class ForTutorials final : public TutorialServices {
    bool IsRunning() override { return FtueManager::IsRunning(); }
    bool ShouldEnterFtueTournament() override {
        const FtueManager* const tutorials = FtueManager::Instance();
        return tutorials && tutorials->ShouldEnterFtueTournament();
    }
    bool TryStartFreeTournamentEntryFtue() override {
        FtueManager* const tutorials = FtueManager::Instance();
        return tutorials && tutorials->TryStartFreeTournamentEntryFtue();
    }
    bool PointAt(engine::RectTransform& place) override {
        FtueHelper* const helper = FtueHelper::Instance();
        // False tells the caller that nothing was pointed at. True means that both the finger and
        // the dimmer are on show, until StopPointing clears them.
        if (!helper)
            return false;
        helper->ShowFingerOnRect(place, false);
        helper->ShowCircleDimmer(place);
        return true;
    }
    void StopPointing() override {
        if (FtueHelper* const helper = FtueHelper::Instance())
            helper->CleanUp(false);
    }
};

class ForDiary final : public DiaryFeatures {
    // One kind of news is tried per call. The manager is tested along with the kind, so news whose
    // manager is missing matches no branch and is dropped without a sign to the caller.
    void TryShow(News news) override {
        DailyRewardsManager* const calendar = DailyRewardsManager::Instance();
        InGameRecommendationManager* const offers = InGameRecommendationManager::Instance();
        TournamentUIManager* const cups = TournamentUIManager::Instance();
        if (news == News::DailyReward && calendar)
            calendar->TryShowDailyRewardsPopup();
        else if (news == News::SeasonalReward && calendar)
            calendar->TryShowSeasonalRewardsPopup();
        else if (news == News::Offer && offers)
            offers->TryShowAfterCampaignRecommendation();
        else if (news == News::Cup && cups)
            cups->MaybeTriggerTournamentPopup();
    }
    int GetNumberOfAllOwnedItems() override {
        ChallengesManager* const challenges = ChallengesManager::Instance();
        return challenges ? challenges->GetNumberOfAllOwnedItems() : 0;
    }
};

class ForMenu final : public ScreenLocks {
    bool TryEnter(MenuScreenType screen) override {
        // Only the tournament screen can be refused; other screens are let through without a
        // further check. The lock is asked through a static function, so it works without a
        // TournamentUIManager. A refusal then just comes without the popup, and the answer is
        // still false.
        if (screen != MenuScreenType::Tournament || TournamentUIManager::AreTournamentsUnlocked())
            return true;
        if (TournamentUIManager* const cups = TournamentUIManager::Instance())
            cups->ShowLockedPopup();
        return false;
    }
};

// Passes a change in the achievements on as FameChanged, so the diary needn't know the
// ChallengesManager.
void TellDiary() {
    DiaryFeatures::FameChanged.Raise();
}

int64_t GetSecondsToNextLife() {
    const LifeManager* const lives = LifeManager::Instance();
    // Without a LifeManager the timer reads 0.
    return lives ? lives->GetRemainingTime() : 0;
}

} // namespace

void ConnectGameServices() {
    ConnectShopServices();
    ConnectDeviceServices();
    // The timers are given functions rather than numbers, so a text can fetch the remaining time
    // whenever it needs it.
    TextWithTimer::SetSource(TextWithTimer::TimerType::Life, engine::Bind<&GetSecondsToNextLife>());
    TextWithTimer::SetSource(TextWithTimer::TimerType::TournamentCooldown,
                             engine::Bind<&TournamentUIManager::GetCooldownRemainingTime>());
    TextWithTimer::SetSource(TextWithTimer::TimerType::TournamentDuration,
                             engine::Bind<&TournamentUIManager::GetTournamentDuration>());
    // Like the other services here, a static local: it is built when this line is first reached
    // and keeps its address until the program ends, which Set relies on.
    static StandInSocialPlatform accounts;
    SocialPlatform::Set(&accounts);
    static ForInventory forInventory;
    InventoryServices::Set(&forInventory);
    static ForPlayer forPlayer;
    DiaryServices::Set(&forPlayer);
    ConnectBackendServices();
    static ForCatalogue forCatalogue;
    UnlockServices::Set(&forCatalogue);
    static ForScenes forScenes;
    SceneServices::Set(&forScenes);
    static ForTutorials forTutorials;
    TutorialServices::Set(&forTutorials);
    static ForDiary forDiary;
    DiaryFeatures::Set(&forDiary);
    // Added to a list of listeners, where the Set calls around it each name one provider. Running
    // this function twice would add TellDiary again, one reason to call it only once.
    ChallengesManager::AchievementsChanged.Add(engine::Bind<&TellDiary>());
    static ForMenu forMenu;
    ScreenLocks::Set(&forMenu);
    static ForLevels forLevels;
    LevelCouple::Set(&forLevels);
    static ForLoading forLoading;
    LoadingProgress::Set(&forLoading);
}

} // namespace game
