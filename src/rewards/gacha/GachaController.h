// The one way to prize boxes.
#pragma once
#include "rewards/gacha/GachaCard.h"
#include "ui/BoxOpener.h"

#include <vector>

namespace engine {
class Camera;
class RawImage;
} // namespace engine

namespace game {

class GachaFlow;

class GachaController final : public SceneSingleton<GachaController, BoxOpener> {
public:
    static void Describe(engine::Describer<GachaController>& type);
    void WhenDestroyed() override;

    bool IsActive() const override { return m_isActive; }
    engine::Routine TriggerGacha(OpenGachaParams params, TransactionEnvironment environment,
                                 GachaSuccessCallback onSuccess = {}) override;
    engine::Routine TriggerGacha(Transaction transaction, TransactionEnvironment environment, bool needsApply, BoxType boxType,
                                 engine::Delegate<> onApplied = {}) override;
    // The first for a box that the game opens by itself.
    engine::Routine TriggerOfflineGacha(OpenGachaParams params, TransactionEnvironment environment,
                                        GachaSuccessCallback onSuccess = {});
    // A box of this game, or a spin of one of its wheels, for nothing: for scene data and developers.
    engine::Routine OpenBox(std::string gachaId);
    void SpinWheel(std::string wheelId);

    // Adds a line for a reward that the designers named: an inventory id, or a choice of categories such as
    // "Outfit:3,Shoes:Heels:1", out of which the player gets an item that he may wear. One that he owns becomes coins.
    static void AddGachaReward(Transaction& reward, std::string_view rewardText, int amount);
    // The cards of a reward, in the order of its lines. Prices and what only counts have none.
    static std::vector<GachaCard::Item> ExtractGachaItems(const Transaction& transaction);
    static GachaCard::Type GachaItemType(std::string_view itemID);

    // For the opening: the player leaves.
    void FinishGacha();
    // For its button: an advert gives everything once more.
    void WatchAdForDoubleReward();

private:
    using Success = std::shared_ptr<const std::pair<OpenGachaParams, GachaSuccessCallback>>;

    void ReportSuccess(const Success& success);
    static Success MakeSuccess(OpenGachaParams params, const Transaction& transaction, const GachaSuccessCallback& callback);
    bool Apply(Transaction& transaction);
    engine::Routine ShowOpening(const Transaction& transaction, BoxType boxType);
    void HoldCurrency(bool hold);
    void CaptureCameraView();
    void DoubleGachaRewards();
    void AdvertFailed();

    engine::Ref<GachaFlow> m_gachaFlow;
    engine::Ref<engine::SceneObject> m_gachaPopup;
    engine::Ref<engine::SceneObject> m_gacha3DRoot; // the opening lasts as long as it is on
    engine::Ref<engine::RawImage> m_backgroudImage;
    engine::Ref<engine::Camera> m_characterCamera; // else the one that is tagged so

    bool m_isActive = false;
    bool m_holdingCurrency = false;
    TransactionEnvironment m_lastTriggeredGachaEnvironment = TransactionEnvironment::Unknown;
    std::optional<Transaction> m_cachedTransaction;  // that an advert may double
    std::optional<Transaction> m_doubledTransaction; // while its advert runs
};

} // namespace game
