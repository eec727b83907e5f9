// The prize wheel: a spin for free, for an advert, for coins and diamonds or for real money. Where it stops is decided before;
// the player only says when.
#pragma once
#include "engine/data/Template.h"
#include "player/PurchaseResult.h"
#include "player/Transaction.h"
#include "rewards/wheel/GachaSpinner.h"
#include "services/AdPlacementType.h"
#include "shop/OfferPopup.h"
#include "shop/ShopOfferInstance.h"

namespace engine {
class Button;
}

namespace game {

class CurrencyDisplay;
class GachaSpinnerFloatyReward;
class SpinnerOddsPopup;

// Setup takes the offer and the callback, and the buttons and routines then work on shared
// members. A routine can last for many frames, so what a callback has to tell it goes through a
// member, as AdvertEnded does with m_stopPressed.
class GachaSpinnerPopup final : public OfferPopup {
public:
    // Sent without parameters whenever the player has got what the wheel gave.
    static constexpr std::string_view SPIN_COMPLETE_MESSAGE = "SPIN_COMPLETE";

    static void Describe(engine::Describer<GachaSpinnerPopup>& type);
    void WhenEnabled() override;
    void WhenDestroyed() override;
    void Close() override;

    void Setup(const ShopOfferInstance& offer, const PurchaseCallback& whenDone) override;

private:
    // Currency stands for coins or diamonds, which RequestSpin passes on as the offer's cost when
    // hasPrice is set. Money stands for a store product, which GiveSpin completes through
    // ShopManager.
    enum class Payment { Free, Advert, Currency, Money };

    void StopButtonPressed();
    void PurchaseButtonPressed();
    void OddsButtonPressed();
    void OddsClosed();
    void RewardAdButtonPressed();
    void RewardCollectButtonPressed();
    void RespinButtonPressed();
    void CloseButtonPressed();

    Payment GetPayment() const;
    void ShowPrice();
    engine::RoutineHandle Start(engine::Routine routine);
    // The wheel turns while the backend decides.
    engine::Routine TurnDuring(engine::RoutineHandle request);
    engine::Routine SpinForFree();
    void SpinWasPaid(const std::string& productID, const Transaction& transaction);
    void GiveWithoutShow(); // what is paid for
    engine::Routine Spin();
    engine::Routine SpinAgain();
    engine::Routine Halt();
    engine::Routine WatchAdvert(AdPlacementType placement);
    // The end of an advert raises the flag named after the stop button, so a set flag is no proof
    // that the player pressed it.
    void AdvertEnded() { m_stopPressed = true; }
    void CurrencySpent(PurchaseResult result);
    void SpinWheel();

    bool UseTransaction(Transaction transaction);
    void ApplySpinnerTransaction();
    void SetupUpgradeAndReward();
    void DoubleReward();
    engine::Routine Collect();
    void Finish();
    void OpenWonBox(const std::string& box);
    void Cancel();
    void Report(PurchaseResult result);
    void HoldCurrency(bool hold);
    void SaveEnergy(bool save);

    engine::Ref<engine::Text> m_title;
    engine::Ref<engine::SceneObject> m_spinnerContainer;
    engine::Ref<engine::SceneObject> m_wheelRoot;
    engine::Ref<engine::SceneObject> m_stopRoot;
    engine::Ref<engine::Text> m_stopText;
    engine::Ref<engine::SceneObject> m_adIcon;
    engine::Ref<engine::SceneObject> m_iapContainer;
    engine::Ref<engine::Button> m_oddsButton;
    engine::Ref<engine::Button> m_purchaseButton;
    engine::Ref<CurrencyDisplay> m_price;
    engine::Ref<engine::SceneObject> m_spinnerRewardContainer;
    engine::Ref<GachaSpinnerFloatyReward> m_floatyReward;
    engine::Ref<engine::SceneObject> m_cardRewardRoot;
    engine::Asset<engine::Template> m_cardTemplate;
    engine::Ref<engine::Button> m_rewardAdButton;
    engine::Ref<engine::Button> m_respinButton;
    engine::Ref<engine::Button> m_rewardCollectButton;
    engine::Ref<engine::SceneObject> m_upgradeHintContainer;
    engine::Ref<SpinnerOddsPopup> m_oddsPopup;
    float m_upgradeTime = 2;
    float m_spinnerSpeed = 360; // degrees a second
    // At 360 degrees a second, three whole turns take three seconds as long as nothing slows them.
    int m_extraRotations = 3;
    float m_slowdownFactor = 2;
    // With eight equal segments of 45 degrees, 0.9 spans 40.5 degrees and leaves 4.5 out, which
    // keeps the pointer from stopping on a border.
    float m_haltRange = 0.9f; // the part of a segment in which the pointer comes to rest
    float m_centreTime = 0.5f;

    // Held by value, because Setup gets only a reference and the routines may run on long after it
    // has returned.
    ShopOfferInstance m_offer;
    std::optional<GachaSpinnerDefinition> m_spinnerDefinition;
    PurchaseCallback m_result;
    // GiveSpin takes an empty product to mean that the spin wasn't bought in the store.
    std::string m_iapProduct;
    engine::Ref<GachaSpinner> m_spinner;
    bool m_hasBegun = false;
    bool m_stopPressed = false;
    float m_angle = 0;
    // GiveSpin changes the transaction it is handed: it may fill in the id or drop the receipt.
    // GiveSpinAgain builds its own id from that one, so it needs the changed transaction and not
    // an earlier copy.
    std::optional<Transaction> m_spinnerTransaction;
    bool m_holdingCurrency = false;
    bool m_pendingUpgrade = false;
    bool m_framerateLocked = false;
    engine::Ref<GachaSpinnerItem> m_rewardVisuals;
    engine::Ref<engine::SceneObject> m_rewardVisualObject;
    bool m_isDuplicate = false;
};

} // namespace game
