#include "boot/GameServices.h"

#include "boot/ShopServices.h"
#include "backend/BackendServices.h"
#include "dance/DanceProgressManager.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "fashion/CatalogueItem.h"
#include "match3/rules/Match3Settings.h"
#include "menu/CloudSyncApplier.h"
#include "menu/LifeManager.h"
#include "player/DiaryServices.h"
#include "player/InventoryServices.h"
#include "shop/ShopManager.h"
#include "services/AnalyticsManager.h"
#include "services/AppVersionInfo.h"
#include "services/TermsAndConditions.h"
#include "tutorials/FtueManager.h"
#include "ui/TextWithTimer.h"

#include <algorithm>

namespace game {

namespace {

class ForInventory final : public InventoryServices {
    LivesRules GetLivesRules() override {
        const Match3Settings& settings = Match3Settings::Instance();
        return {settings.UseLifeSystem, settings.StartMaxLives, settings.EnergyRequiredToPlay};
    }
    std::optional<StoreProduct> LookupIAPProduct(std::string_view id) override {
        const ShopManager* const shop = ShopManager::Instance();
        return shop ? shop->LookupIAPProduct(id) : std::nullopt;
    }
    std::optional<DiaryPosition> GetDiaryPosition() override {
        const DiaryProgressTracker* const progress = DiaryManager::ms_progress;
        if (!progress || !progress->Initialised())
            return {};
        const DiaryDayID today = progress->LatestDayID();
        return DiaryPosition{today.ChapterID, today.DayNumber, progress->CompletedLevels(true)};
    }
};

class ForPlayer final : public DiaryServices {
    bool IsReadyToPlayLevel() override { return DiaryManager::IsInState(DiaryManager::EDiaryManagerState::ReadyToPlayLevel); }
    void Update() override { DiaryManager::UpdateSM(); }
    void StartOver() override {
        if (DiaryManager::ms_progress && DiaryManager::ms_progress->Initialised())
            DiaryManager::ms_progress->MigrateProgressForNewBundleVersion();
    }
};

class ForCatalogue final : public UnlockServices {
    std::optional<UnlockInfo> GetDiaryUnlockInfo(const CatalogueItem& item) override {
        DiaryUnlockInfo* const unlocks = DiaryManager::UnlockInfo();
        return unlocks ? unlocks->GetUnlockInfo(item) : std::nullopt;
    }
};

class ForBackend final : public BackendServices {
    bool IsDiaryVisible() override {
        const DiaryManager* const diary = DiaryManager::Instance();
        return diary && diary->IsDiaryVisible();
    }
    void OnCloudLoad() override {
        if (DiaryManager* const diary = DiaryManager::Instance())
            diary->OnCloudLoad();
    }
    bool ShowCloudSyncResult(const std::shared_ptr<CloudSyncOutcome>& result) override {
        CloudSyncApplier* const applier = CloudSyncApplier::Instance();
        return applier && applier->CloudSyncComplete(result);
    }
    void KeepForMenu(const std::shared_ptr<CloudSyncOutcome>& result) override { CloudSyncApplier::KeepForMenu(result); }

    // Whoever hasn't played a tournament yet begins among beginners.
    std::string GetTournamentDanceStarConfig() override {
        const DanceProgressManager* const progress = DanceProgressManager::Instance();
        const FtueManager* const tutorials = FtueManager::Instance();
        if (!progress)
            return {};
        const RankSettings::Rank* rank = progress->GetCurrentRank();
        if (!tutorials || !tutorials->HasCompletedTournamentFTUE()) {
            const std::vector<RankSettings::Rank>& ranks = progress->GetRankSettings().m_ranks;
            const auto rookie = std::ranges::find(ranks, RankSettings::RankType::Rookie, &RankSettings::Rank::RankType);
            rank = rookie == ranks.end() ? nullptr : &*rookie;
        }
        return rank ? rank->TournamentDanceStarConfig : std::string();
    }

    std::string GetAppVersionTag() override { return AppVersionInfo::Get().GetAppVersionTag(); }
    bool HasAgreedToTerms() override { return TermsAndConditions::HasAgreedToTermsAndConditions(); }
    void BeginAnalytics(const std::string& ostrelID) override {
        if (AnalyticsManager* const analytics = AnalyticsManager::Instance())
            analytics->Begin(ostrelID);
    }
    void ReportNewPlayer() override {
        if (AnalyticsManager* const analytics = AnalyticsManager::Instance())
            analytics->SendNewPlayerEvent();
    }
};

int64_t GetSecondsToNextLife() {
    const LifeManager* const lives = LifeManager::Instance();
    return lives ? lives->GetRemainingTime() : 0;
}

} // namespace

void ConnectGameServices() {
    ConnectShopServices();
    TextWithTimer::SetSource(TextWithTimer::TimerType::Life, engine::Bind<&GetSecondsToNextLife>());
    static ForInventory forInventory;
    InventoryServices::Set(&forInventory);
    static ForPlayer forPlayer;
    DiaryServices::Set(&forPlayer);
    static ForBackend forBackend;
    BackendServices::Set(&forBackend);
    static ForCatalogue forCatalogue;
    UnlockServices::Set(&forCatalogue);
}

} // namespace game
