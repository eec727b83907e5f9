/*
 * Lets analytics, notifications and content updates ask the game for facts without knowing its
 * managers. ConnectDeviceServices registers one static object per interface, and these stay alive
 * as long as the program because the interfaces are given their addresses. The two adapters
 * defined here keep no state and look up the responsible manager on each call, so a missing one
 * yields an empty or neutral answer.
 */
#include "boot/DeviceServices.h"

#include "match3/play/DynamicDifficulty.h"
#include "match3/play/LifeManager.h"
#include "match3/rules/Match3Settings.h"
#include "services/AnalyticsServices.h"
#include "services/NotificationServices.h"
#include "services/content/BackendContent.h"
#include "shop/ShopManager.h"
#include "tutorials/FtueManager.h"
#include "ui/NotificationRequest.h"

namespace game {

namespace {

class ForAnalytics final : public AnalyticsServices {
    bool IsInStartingTutorial() override {
        const FtueManager* const tutorials = FtueManager::Instance();
        const TutorialData* const current = tutorials ? tutorials->GetCurrentTutorial() : nullptr;
        // A current tutorial can only have come from an existing manager, so testing current
        // covers both pointers.
        return current && tutorials->IsStartingTutorial(current->TutorialId);
    }
    std::string GetTutorialStep() override {
        const FtueManager* const tutorials = FtueManager::Instance();
        return tutorials ? tutorials->GetCurrentTutorialBinding() : std::string();
    }
    std::optional<float> GetDifficulty() override {
        const auto* const difficulty = engine::FindComponentOfType<DynamicDifficulty>();
        // Empty means that there is no DynamicDifficulty at the moment, which is different from a
        // handicap of 0.
        return difficulty ? std::optional(difficulty->GetHandicap()) : std::nullopt;
    }
};

class ForNotifications final : public NotificationServices {
    std::optional<ShopTimes> GetShopTimes() override {
        const ShopManager* const shop = ShopManager::Instance();
        // The three times come together or not at all; without a shop the caller gets no made-up
        // zeros.
        if (!shop)
            return {};
        return ShopTimes{shop->DailyGiftTimer(), shop->DailyDealTimer(), shop->GetTimeBetweenDailyGifts()};
    }
    int64_t GetSecondsUntilLivesFull() override {
        const LifeManager* const lives = LifeManager::Instance();
        // Without a LifeManager the answer is 0, the same as for lives that are already full.
        return lives ? lives->GetSecondsUntilLivesFull() : 0;
    }
    bool HasLives() override { return Match3Settings::Instance().UseLifeSystem; }
    void ShowRequestPopup(int64_t secondsBetweenFreeGifts) override { NotificationRequest::Show(secondsBetweenFreeGifts); }
};

} // namespace

void ConnectDeviceServices() {
    static ForAnalytics forAnalytics;
    AnalyticsServices::Set(&forAnalytics);
    static ForNotifications forNotifications;
    NotificationServices::Set(&forNotifications);
    static BackendContent backendContent;
    ContentBackend::Set(&backendContent);
}

} // namespace game
