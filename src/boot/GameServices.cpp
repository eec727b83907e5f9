#include "boot/GameServices.h"

#include "boot/ConnectBackend.h"
#include "boot/DeviceServices.h"
#include "boot/ShopServices.h"
#include "diary/DiaryManager.h"
#include "diary/DiaryProgressTracker.h"
#include "diary/DiaryUnlockInfo.h"
#include "fashion/CatalogueItem.h"
#include "match3/rules/Match3Settings.h"
#include "menu/LifeManager.h"
#include "player/DiaryServices.h"
#include "player/InventoryServices.h"
#include "rewards/daily/DailyRewardsManager.h"
#include "services/AnalyticsManager.h"
#include "shop/ShopManager.h"
#include "ui/TextWithTimer.h"

namespace game {

namespace {

class ForInventory final : public InventoryServices {
    void RecordEconomyEvent(const EconomyEvent& event) override { AnalyticsManager::SendTransaction(event); }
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
    std::optional<UnlockInfo> GetDailyRewardUnlockInfo(const CatalogueItem& item) override {
        const DailyRewardsManager* const calendar = DailyRewardsManager::Instance();
        return calendar ? calendar->GetUnlockInfo(item) : std::nullopt;
    }
};

int64_t GetSecondsToNextLife() {
    const LifeManager* const lives = LifeManager::Instance();
    return lives ? lives->GetRemainingTime() : 0;
}

} // namespace

void ConnectGameServices() {
    ConnectShopServices();
    ConnectDeviceServices();
    TextWithTimer::SetSource(TextWithTimer::TimerType::Life, engine::Bind<&GetSecondsToNextLife>());
    static ForInventory forInventory;
    InventoryServices::Set(&forInventory);
    static ForPlayer forPlayer;
    DiaryServices::Set(&forPlayer);
    ConnectBackendServices();
    static ForCatalogue forCatalogue;
    UnlockServices::Set(&forCatalogue);
}

} // namespace game
