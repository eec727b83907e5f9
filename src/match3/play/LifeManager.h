// Lives, or energy in the other mode: what a level costs, and what comes back over time. It also drives their counter in the top
// bar.
#pragma once
#include "engine/canvas/Button.h"
#include "engine/text/Text.h"
#include "framework/Singleton.h"
#include "match3/play/LifeServices.h"

#include <string_view>

namespace game {

class PlayerProfile;
struct LifeModificationData;

class LifeManager final : public SceneSingleton<LifeManager> {
public:
    enum class LifeModification : int32_t { None, RapidRecharge, InfiniteLives };
    using Action = engine::Delegate<>;
    static void Describe(engine::Describer<LifeManager>& type);

    // False: the game runs on energy.
    static inline bool USE_LIFE_SYSTEM = false;

    // All there can be while lives are infinite.
    int GetCurrentLives() const { return HasInfiniteLives() ? m_maxLivesCap : m_currentLifeCount; }
    int GetMaxLivesCap() const { return m_maxLivesCap; }
    LifeModification GetCurrentModification() const { return m_currentModification; }
    // After every change of what the counter shows.
    engine::Event<>& OnLifeCountChanged() { return m_onLifeCountChanged; }

    // Takes what a level costs. When there is too little it offers a refill and gives false; after a purchase it takes the cost,
    // but only if there is something to call then.
    bool ConsumeForMatch3(const Action& onSuccess, const Action& onFailure, TransactionEnvironment environment);
    // For who begins a level with lives that were bought just now: calls once the coins bought along with them have landed.
    void CallWhenCoinsHaveLanded(const Action& call) { StartRoutine(WaitForCoins(call)); }
    bool ReduceLife(int amount, TransactionEnvironment environment, const Action& onSuccess = {}, const Action& onFailure = {});
    void AddLife(int amount, TransactionEnvironment environment, bool restartRegeneration);

    // Offers a refill when it is due, else shows how things stand.
    void RefillLives(const Action& onSuccess = {}, const Action& onFailure = {}) { Refill({onSuccess, onFailure}); }
    // These give false when there is nothing to offer now. Durations are in seconds.
    bool TryPurchaseLivesWithAd(TransactionEnvironment environment);
    bool TryShowInfiniteLivesPopup(int cost, int64_t duration, TransactionEnvironment environment);
    bool TryShowRapidRechargePopup(int64_t duration, TransactionEnvironment environment);
    void ApplyInfiniteLives(int64_t seconds) { Activate(LifeModification::InfiniteLives, seconds); }
    void ApplyRapidRecharge(int64_t seconds) { Activate(LifeModification::RapidRecharge, seconds); }

    // Seconds to the next life, or to the end of infinite lives.
    int64_t GetRemainingTime() const { return HasInfiniteLives() ? SecondsUntilModificationIsOver() : SecondsUntilNewLife(); }
    int64_t GetSecondsUntilLivesFull() const;

    // For who changed the lives in the inventory by a transaction of its own.
    void UpdateLifeCount();
    // For developers who have put the device's clock forward: gives at once what has come back since.
    void MegaTimeCheat() { GetLivesData(); }

    // Texts and icons of offers, for lives or for energy.
    bool IsAdRefill() const { return m_refillWithAd; }
    std::string_view LowOnLifeTerm() const;
    std::string_view TimeToNextLifeTerm() const;
    std::string_view RapidChargeTitle() const;
    std::string_view RapidChargeText() const;
    std::string_view InfiniteLivesTitle() const;
    std::string_view InfiniteLivesText() const;
    const engine::Asset<engine::Sprite>& GetHeartSprite() const { return USE_LIFE_SYSTEM ? m_heartSprite : m_energySprite; }
    const engine::Asset<engine::Sprite>& GetRapidRechargeSprite() const {
        return USE_LIFE_SYSTEM ? m_rapidRechargeSprite : m_energyRapidRechargeSprite;
    }
    const engine::Asset<engine::Sprite>& GetInfiniteLivesSprite() const {
        return USE_LIFE_SYSTEM ? m_infiniteLivesSprite : m_infiniteEnergySprite;
    }
    engine::Image* GetHeartImage() const { return m_lifeImage.Get(); }

    void WhenCreated() override;
    void WhenStarted() override;
    void EachFrame() override;
    void WhenDestroyed() override;

private:
    // What follows a refill.
    struct AfterPurchase {
        Action onSuccess;
        Action onFailure;
        int cost = 0; // lives that are taken first
        TransactionEnvironment environment = TransactionEnvironment::Unknown;
    };

    bool HasInfiniteLives() const { return m_currentModification == LifeModification::InfiniteLives; }
    int64_t SecondsUntilNewLife() const;
    int64_t SecondsUntilModificationIsOver() const;

    void GetLivesData();
    void FocusChanged(bool hasFocus);
    bool RankUp();
    void UpdateEnergyCap();
    void CountDown();
    void Regenerate(PlayerProfile& profile);
    void RemoveOverflow(PlayerProfile& profile);
    void SaveRegenerationTime(int64_t start);
    void SaveLifeChangeInfo(int64_t gained, int64_t spent, TransactionEnvironment environment);
    void Spend(int amount, TransactionEnvironment environment);

    void CounterTapped();
    void Refill(const AfterPurchase& afterwards);
    void OpenRefill(const LifePurchase& purchase, const AfterPurchase& afterwards);
    void Offer(const LifePurchase& purchase, int enoughLives, const PurchaseCallback& whenDone);
    void EndNeedlessOffer();
    void PurchaseComplete(LifePurchase::Result result, AfterPurchase afterwards);
    static engine::Routine WaitForCoins(Action call);
    void InfiniteLivesBought(LifePurchase::Result result, int64_t seconds);
    void RapidRechargeBought(LifePurchase::Result result, int64_t seconds);
    void Activate(LifeModification modification, int64_t seconds);
    void SaveModificationActivation(LifeModificationData& data, LifeModification modification, int64_t seconds);
    void ApplyModification(LifeModificationData& data, LifeModification modification);
    void StartInfiniteLives(int64_t endTime);
    void StartRapidRecharge(int64_t endTime);
    void EndModification(LifeModificationData& data);

    void ShowLifeCount();
    void ShowTime(int64_t seconds);
    void ShowFull();
    void ShowIcon(const engine::Asset<engine::Sprite>& sprite);

    engine::Asset<engine::Sprite> m_heartSprite;
    engine::Asset<engine::Sprite> m_energySprite;
    engine::Asset<engine::Sprite> m_rapidRechargeSprite;
    engine::Asset<engine::Sprite> m_energyRapidRechargeSprite;
    engine::Asset<engine::Sprite> m_infiniteLivesSprite;
    engine::Asset<engine::Sprite> m_infiniteEnergySprite;
    engine::Ref<engine::SceneObject> m_speedUpCircle; // shows during rapid recharge
    engine::Ref<engine::Image> m_lifeImage;
    engine::Ref<engine::Text> m_livesCountText;
    engine::Ref<engine::Text> m_timeRemainingText;
    engine::Ref<engine::Button> m_refillButton;
    engine::Ref<engine::Button> m_refillPlusButton;

    bool m_awaitsInventory = true; // of a new player
    int m_maxLivesCap = 0;
    int m_currentLifeCount = 0;
    int64_t m_regenerationRate = 0; // seconds that a life takes now
    int64_t m_regenStartTime = 0;   // of the next life; 0 until there is one to come
    LifeModification m_currentModification = LifeModification::None;
    int64_t m_modificationEndTime = 0;
    int64_t m_shownTime = -1; // in the label; -1: something else
    bool m_showsFull = false;
    engine::Event<> m_onLifeCountChanged;

    int m_enoughLives = 0; // with which the open offer has no reason any more; 0: none is open
    bool m_refillWithAd = false;
};

} // namespace game
